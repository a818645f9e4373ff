// Rings of foam that spread over the water. They have a steep front, and break up behind it as they get older. Uv.x
// runs from the inner edge (0) to the outer one (1).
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
    float across = Uv.x + 0.5 * (web - 0.45); // waves make both edges irregular
    float age = Clamp01(1.15 - color.a), crest = smoothstep(0.35 + 0.5 * web, 1.0, across);
    float lace = smoothstep(0.80, 0.10, web) * (1.5 - 0.5 * Uv.x), front = smoothstep(1.0, 0.75, across);
    return vec4(color.rgb, color.a * front * Clamp01(mix(max(crest, lace * 0.8), lace, age)));
}
