// Additive light on a canvas. It brightens what is below without making it paler.
Shader Quorbel/UiLight
Queue Canvas
Blend Add
Faces Both

Fragment
vec4 Shade() { return Painted(); }
