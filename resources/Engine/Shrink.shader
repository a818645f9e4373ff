Shader Engine/Shrink
Queue Screen
Texture Source Black

Fragment
vec4 Shade() { return Around(Source, Uv, 1.0); }
