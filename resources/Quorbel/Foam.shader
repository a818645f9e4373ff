// Foam around objects that stand in the water. Uv.x is the distance from the object in units.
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
