Shader Engine/Sprite
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White

Fragment
vec4 Shade() { return texture(_MainTex, Uv.xy) * Tint * _Color; }
