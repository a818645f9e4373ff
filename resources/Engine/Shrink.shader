Shader Engine/Shrink
Queue Screen
Texture Source Black
Number Reach 1

Fragment
vec4 Shade() { return Around(Source, Uv, Reach); }
