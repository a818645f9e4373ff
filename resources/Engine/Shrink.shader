Shader Engine/Shrink
Queue Screen
Texture Source Black

Fragment
vec4 Shade() { return vec4(Around(Source, Uv, 1.0), 1.0); }
