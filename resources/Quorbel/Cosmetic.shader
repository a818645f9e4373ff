// Hats, crowns, props: colours from the vertices, whose alpha tells what they are made of.
Shader Quorbel/Cosmetic
Color _Tint 1 1 1 1
Number _Flash 0
Texture _QZ_EnvMap Gray

Fragment
#include "Quorbel/Surroundings"

// How much of a material with this alpha is here; they lie a quarter apart.
float Made(float alpha) { return Clamp01(1.0 - abs(Tint.a - alpha) * 4.0); }

vec4 Shade() {
    float plastic = Made(1.0), felt = Made(0.75), metal = Made(0.5), glass = Made(0.25), glowing = Made(0.0);
    vec3 normal = normalize(Normal), toEye = normalize(Eye.xyz - World), color = Tint.rgb * _Tint.rgb;
    float edge = 1.0 - Clamp01(dot(normal, toEye)), facing = dot(normal, ToSun.xyz);
    vec3 sun = Sunlight.rgb * SunAt(World);
    vec3 shaded = color * (sun * mix(Clamp01(facing), Clamp01(facing * 0.6 + 0.4), felt) + Ambient(normal));
    shaded += color * SkyLight.rgb * pow(edge, 2.0) * 0.6 * felt; // fluff catches the sky

    vec3 around = Surroundings(reflect(-toEye, normal), 3.0);
    shaded = mix(shaded, color * around * 1.5 + around * 0.1, metal * 0.75);
    shaded = mix(shaded, color * 0.7 + around * (0.15 + 0.85 * pow(edge, 3.0)), glass * 0.7);
    shaded = mix(shaded, color * 1.6, glowing);
    float glint = pow(Clamp01(dot(normal, normalize(toEye + ToSun.xyz))), 80.0);
    shaded += sun * smoothstep(0.2, 0.8, glint) * (0.5 * plastic + metal + glass);
    return vec4(mix(shaded, vec3(1.2), _Flash), 1.0);
}
