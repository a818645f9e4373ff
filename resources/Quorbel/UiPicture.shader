// For large pictures. What every other one shares with letters reads five texels a pixel where the processor draws.
Shader Quorbel/UiPicture
Queue Canvas
Blend Alpha
Faces Both

Fragment
vec4 Shade() { return Tint * texture(Picture, Uv); }
