// The sea: clear over a sandy shelf, deep blue outside, foam along the island's shore.
Shader Quorbel/Water
Queue Far
Texture _QZ_WaterNoise Gray
Vector _QZ_Island 0 0 0 0 // centre, half size of the inner rectangle
Number _QZ_IslandRadius 0

Fragment
#include "Quorbel/Haze"

vec4 Shade() {
    vec3 toEye = Eye.xyz - World;
    float far = length(toEye);
    toEye /= far;
    vec2 place = World.xz;
    vec2 off = place - _QZ_Island.xy;
    off -= clamp(off, -_QZ_Island.zw, _QZ_Island.zw);
    float shore = length(off) - _QZ_IslandRadius;

    // Three layers of waves.
    vec4 slow = texture(_QZ_WaterNoise, place * 0.085 + Eye.w * vec2(0.011, 0.007));
    vec4 other = texture(_QZ_WaterNoise, vec2(place.y, -place.x) * 0.055 - Eye.w * vec2(0.008, 0.012));
    vec4 small = texture(_QZ_WaterNoise, place * vec2(0.19, 0.23) + Eye.w * vec2(-0.016, 0.021));
    vec2 slope = slow.xy + other.xy - 1.0 + (small.xy - 0.5) * 0.8;
    float height = slow.a + other.a - 1.0 + (small.a - 0.5) * 0.5;
    vec3 normal = normalize(vec3(slope.x * 0.4, 1.0, slope.y * 0.4));

    // Sand is seen through the water, less the deeper it lies.
    float shelf = shore + height * 2.6;
    float depth = 0.22 + 0.50 * smoothstep(-0.2, 2.2, shelf) + 2.4 * smoothstep(1.2, 8.0, shelf);
    vec3 clearness = exp(-vec3(2.3, 0.36, 0.26) * depth * 1.5);
    vec3 deep = mix(vec3(0.0, 0.33, 0.42), vec3(0.0, 0.115, 0.36), smoothstep(1.0, 9.5, shelf));
    vec3 color = vec3(0.78, 0.66, 0.45) * clearness * 0.92 + deep * (1.0 - clearness);
    color *= 1.0 + 0.6 * dot(slope, ToSun.xz) + 0.22 * height;

    // A web of light on the sand, and lace of foam that breaks up outward from a solid line.
    float web = abs(slow.a - other.a + (small.a - 0.5) * 0.6);
    color += vec3(0.70, 0.95, 0.80) * clearness * Square(smoothstep(0.07, 0.0, web)) * 0.35 * smoothstep(5.5, 0.5, shelf);
    float past = shore - 0.26 - 0.22 * (other.a - 0.35) - 0.07 * sin(Eye.w * 1.1 + other.a * 9.0);
    float reach = Square(1.0 - Clamp01(past / 1.05));
    float foam = max(smoothstep(0.10 * reach, 0.03 * reach, web) * smoothstep(0.02, 0.16, reach) * 0.85,
                     smoothstep(0.10, -0.02, past));

    float mirror = 0.02 + 0.98 * pow(1.0 - Clamp01(dot(normal, toEye)), 5.0);
    color = mix(color, mix(Haze, vec3(0.09, 0.3, 0.85), 0.35), mirror);
    vec3 sun = mix(vec3(0.4, 0.5, 0.65), vec3(1.0), SunAt(World));
    color = mix(color, vec3(0.78, 0.86, 0.90) * (0.86 + 0.28 * slow.a), Clamp01(foam)) * sun;
    return vec4(mix(color, Haze, smoothstep(30.0, 90.0, far) * 0.97), 1.0);
}
