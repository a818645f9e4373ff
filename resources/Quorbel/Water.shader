// The sea: clear over a sandy shelf, deep blue outside, a web of light on the sand and foam along the shore.
Shader Quorbel/Water
Queue Far
Texture _QZ_WaterNoise Gray
Texture _Cells Quorbel/WaterCells Data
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

    // Two layers of waves that cross.
    vec4 slow = texture(_QZ_WaterNoise, place * 0.085 + Eye.w * vec2(0.011, 0.007));
    vec4 quick = texture(_QZ_WaterNoise, vec2(place.y, -place.x) * 0.14 - Eye.w * vec2(0.012, 0.017));
    vec2 slope = slow.xy + quick.xy - 1.0;
    float height = slow.a + quick.a - 1.0;
    vec3 normal = normalize(vec3(slope.x * 0.4, 1.0, slope.y * 0.4));

    // Sand is seen through the water, less the deeper it lies.
    float shelf = shore + height * 2.6;
    float depth = 0.22 + 0.50 * smoothstep(-0.2, 2.2, shelf) + 2.4 * smoothstep(1.2, 8.0, shelf);
    vec3 clearness = exp(-vec3(3.45, 0.54, 0.39) * depth);
    vec3 deep = mix(vec3(0.0, 0.33, 0.42), vec3(0.0, 0.115, 0.36), smoothstep(1.0, 9.5, shelf));
    vec3 color = mix(deep, vec3(0.72, 0.61, 0.41), clearness);
    color *= 1.0 + 0.6 * dot(slope, ToSun.xz) + 0.22 * height;

    // The borders of wandering cells: four moments of one round, faded into each other.
    vec4 moments = texture(_Cells, place * 0.085 + slope * 0.05);
    vec4 share = max(1.0 - abs(mod(Eye.w * 0.35 + vec4(0.0, 3.0, 2.0, 1.0), 4.0) - 2.0), 0.0);
    float web = dot(moments, share) + (slow.a - 0.5) * 0.25;
    color += vec3(0.70, 0.95, 0.80) * clearness * Square(smoothstep(0.24, 0.0, web)) * 0.42 * smoothstep(5.5, 0.5, shelf);

    // Lace of foam that thins outward from a solid, wobbling line.
    float past = shore - 0.24 - 0.22 * (quick.a - 0.35) - 0.07 * sin(Eye.w * 1.1 + slow.a * 9.0);
    float reach = Square(1.0 - Clamp01(past / 1.15)) * 0.62;
    float foam = max(smoothstep(reach, reach - 0.16, web) * smoothstep(0.02, 0.16, reach) * 0.85,
                     smoothstep(0.13, -0.02, past + web * 0.1));

    float mirror = 0.02 + 0.98 * pow(1.0 - Clamp01(dot(normal, toEye)), 5.0);
    color = mix(color, mix(Haze, vec3(0.09, 0.3, 0.85), 0.35), mirror);
    color = mix(color, vec3(0.78, 0.86, 0.90) * (0.86 + 0.28 * slow.a), foam);
    color *= mix(vec3(0.40, 0.52, 0.68), vec3(1.0), SunAt(World));
    return vec4(mix(color, Haze, smoothstep(30.0, 90.0, far) * 0.97), 1.0);
}
