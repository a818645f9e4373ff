// Flat colours: markers, faces, particles, trails.
Shader Quorbel/Unlit
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Number _Near 0 // world units that it steps toward the eye, to be seen before what it touches
Texture _MainTex White

Vertex
void Place() { World += normalize(Eye.xyz - World) * _Near; }

Fragment
vec4 Shade() { return texture(_MainTex, Uv.xy) * Tint * _Color; }
