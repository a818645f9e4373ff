// Plants, rocks and wood. Colours come from the vertices. Vertex alpha tells the surface: 1 is dull, 0.5 metal, and 0
// glows. Uv.x is how far a plant sways in the wind. Uv.y is 1 for stone.
Shader Quorbel/LitVertex
Color _Tint 1 1 1 1
Number _Flash 0
Texture _QZ_WaterNoise Gray
Choice _QZ_Plain 0

Vertex
#include "Quorbel/Wind"
void Place() { Sway(); }

Fragment
vec4 Shade() {
    vec3 normal = normalize(Normal), color = Tint.rgb * _Tint.rgb;
    float stone = Uv.y, height = 0.5;
#if !_QZ_Plain
    vec4 grain = texture(_QZ_WaterNoise, World.xz * 0.42 + World.y * vec2(0.31, 0.43));
    height = grain.a;
    normal = normalize(normal + vec3(grain.x - 0.5, 0.0, grain.y - 0.5) * stone * 0.45);
#endif
    color *= mix(0.85 + 0.3 * height, 0.82 + 0.46 * height, stone);
    // Darken stone near the sea, where it is wet.
    color *= mix(vec3(1.0), vec3(0.42, 0.47, 0.42), stone * smoothstep(-0.28, -0.52, World.y + 0.10 * height));

    // Light wraps around wood. Leaves all face upward: only with steeper light do they have a sunny side.
    float facing = dot(normal, ToSun.xyz), leaf = Clamp01(Uv.x * 4.0 - 0.4);
    float lit = Clamp01(mix(facing * 0.75 + 0.25, facing * 0.9 + 0.1, stone));
    lit = mix(lit, Clamp01(facing * 1.9 - 0.65) * 1.15, leaf);
    color *= mix(vec3(1.0), vec3(1.3, 1.05, 0.7), leaf * lit * 0.8);
    vec3 light = Sunlight.rgb * lit * SunAt(World) * 1.1 + Ambient(normal) * 0.85;
    vec3 shaded = mix(color * light, color * 1.6, Square(Clamp01(1.0 - Tint.a * 4.0)));
    return vec4(mix(shaded, vec3(1.2), _Flash), 1.0);
}
