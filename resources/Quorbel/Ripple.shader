// Rings that run over the water: foam, steep in front and torn into lace behind, the more the older it is. The first
// texture coordinate leads from the inner edge to the outer one.
Shader Quorbel/Ripple
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _QZ_WaterNoise Gray
Texture _Cells Quorbel/WaterCells Data
Choice _QZ_Plain 0

Fragment
#include "Quorbel/Waves"

vec4 Shade() {
    vec4 color = Tint * _Color;
    float web = WebAt(World.xz * 1.7, WavesAt(World.xz));
    float age = Clamp01(1.15 - color.a), crest = smoothstep(0.35 + 0.5 * web, 1.0, Uv.x);
    float lace = smoothstep(0.80, 0.10, web) * (1.5 - 0.5 * Uv.x);
    return vec4(color.rgb, color.a * Clamp01(mix(max(crest, lace * 0.8), lace, age)));
}
