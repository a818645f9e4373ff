// Last step of the bloom effect: adds each smaller level of the glow to the next larger one.
Shader Engine/Spread
Queue Screen
Blend Add
Texture Source Black
Number Scatter 0.7

Fragment
vec4 Shade() { return vec4(Around(Source, Uv, 0.5).rgb * Scatter, 1.0); }
