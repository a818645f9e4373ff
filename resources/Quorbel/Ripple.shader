// Rings that run over the water: foam, which tears into lace as it fades.
Shader Quorbel/Ripple
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _QZ_WaterNoise Gray
Texture _Cells Quorbel/WaterCells Data

Fragment
#include "Quorbel/Waves"

vec4 Shade() {
    vec4 color = Tint * _Color;
    float web = WebAt(World.xz * 1.7, WavesAt(World.xz));
    return vec4(color.rgb, color.a * mix(1.0, smoothstep(0.75, 0.05, web) * 1.5, Clamp01(1.15 - color.a)));
}
