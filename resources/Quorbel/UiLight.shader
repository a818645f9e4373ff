// Light on a canvas: what lies below it gets brighter, not paler.
Shader Quorbel/UiLight
Queue Canvas
Blend Add
Faces Both

Fragment
vec4 Shade() { return Painted(); }
