// Foam around what stands in the water. The first texture coordinate is the way out from it, in world units.
Shader Quorbel/Foam
Queue Blended
Blend Alpha
Texture _QZ_WaterNoise Gray
Texture _Cells Quorbel/WaterCells Data
Choice _QZ_Plain 0

Fragment
#include "Quorbel/Waves"

vec4 Shade() {
    Waves waves = WavesAt(World.xz);
    float foam = FoamAt(Uv.x, WebAt(World.xz, waves), waves);
    return vec4(FoamColor(waves) * SeaShadow(SunAt(World)), foam * Tint.a);
}
