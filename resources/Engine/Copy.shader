// Copies the scene at half its resolution, for materials that show what is behind them.
Shader Engine/Copy
Queue Screen
Texture Source Black

Fragment
vec4 Shade() { return texture(Source, Uv); }
