// The sky: haze at the horizon, deep blue above, and clouds in between.
Shader Quorbel/Sky
Queue Sky
Texture _Clouds Quorbel/Clouds

Fragment
#include "Quorbel/Haze"

vec4 Shade() {
    vec3 way = normalize(World - Eye.xyz);
    float height = max(way.y + 0.012, 0.0);
    vec3 color = mix(Haze, vec3(0.20, 0.52, 0.95), smoothstep(0.0, 0.17, height));
    color = mix(color, vec3(0.045, 0.23, 0.76), smoothstep(0.06, 0.60, height));

    // The cloud texture covers 30 degrees upward and repeats three times around the horizon. It is placed a little
    // lower, because the drawn sea ends below the real horizon.
    float rise = asin(clamp(way.y, -1.0, 1.0));
    vec4 clouds = textureLod(_Clouds, vec2(atan(way.x, way.z) * 0.4774648 + 0.02 + Eye.w * 0.0006, (rise + 0.03) * 1.9098593), 0.0);
    return vec4(mix(color, clouds.rgb, clouds.a * smoothstep(0.49, 0.42, rise)), 1.0);
}
