// Unlit colours, for markers, faces, particles and trails.
Shader Quorbel/Unlit
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Number _Near 0 // moves it this many units toward the camera, in front of what it touches
Texture _MainTex White

Vertex
void Place() { World += normalize(Eye.xyz - World) * _Near; }

Fragment
vec4 Shade() { return texture(_MainTex, Uv.xy) * Tint * _Color; }
