Shader Engine/Ui
Queue Canvas
Blend Alpha
Faces Both

Fragment
vec4 Shade() { return Painted(); }
