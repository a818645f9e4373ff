// Haze at the horizon, deep blue above, soft clouds between.
Shader Quorbel/Sky
Queue Sky
Texture _QZ_WaterNoise Gray

Fragment
#include "Quorbel/Haze"

vec4 Shade() {
    vec3 way = normalize(World - Eye.xyz);
    float height = max(way.y + 0.012, 0.0);
    vec3 color = mix(Haze, vec3(0.20, 0.52, 0.95), smoothstep(0.0, 0.17, height));
    color = mix(color, vec3(0.045, 0.23, 0.76), smoothstep(0.06, 0.60, height));

    vec2 place = way.xz / (height + 0.14);
    float puffs = texture(_QZ_WaterNoise, place * 0.045 + Eye.w * 0.0006).a * 0.7 +
                  texture(_QZ_WaterNoise, place * 0.16 - Eye.w * 0.0004).a * 0.3;
    float cloud = smoothstep(0.50, 0.62, puffs) * smoothstep(0.02, 0.12, height);
    vec3 white = mix(vec3(0.72, 0.82, 0.95), vec3(1.0), smoothstep(0.52, 0.70, puffs));
    return vec4(mix(color, white, cloud * 0.9), 1.0);
}
