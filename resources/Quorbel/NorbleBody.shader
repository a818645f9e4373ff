// Jelly: the island is seen through it, bent; richer where it is thick, bright along the rim.
Shader Quorbel/NorbleBody
Queue Blended
Depth Write
Reads Picture
Color _BaseColor 1 0.3 0.4 1
Color _DeepColor 0.35 0.1 0.14 1
Color _RimColor 1 0.7 0.75 1
Color _GlossColor 1 1 1 1
Color _PatternColorA 1 1 1 1
Color _PatternColorB 1 1 1 1
Number _Opacity 0.38
Number _Refraction 0.06
Number _Reflect 0.06
Number _Metal 0
Number _Smoothness 0.9
Number _EnvRim 0.55
Number _SpecPower 160
Number _SpecIntensity 2
Number _GlossSpot 1.1
Number _RimPower 2.6
Number _RimIntensity 0.55
Number _Iridescence 0
Number _InnerGlow 0.7
Number _Pattern 0
Number _PatternScale 1
Number _PatternSpeed 1
Number _Flash 0
Number _Size 0.75 // radius in the world, for what is seen through it
Texture _QZ_EnvMap White

Fragment
#include "Quorbel/Surroundings"

vec4 Shade() {
    vec3 normal = normalize(Normal), toEye = normalize(Eye.xyz - World);
    float facing = Clamp01(dot(normal, toEye)), edge = 1.0 - facing;
    vec3 base = _BaseColor.rgb;

    // The body as a ball of radius 1: a ray enters here, bends and leaves at the far side.
    vec3 bent = normalize(mix(-toEye, -normal, min(_Refraction * 5.0, 0.45)));
    float way = max(-2.0 * dot(normal, bent), 0.0), thick = way * 0.5;
    vec3 leaves = normal + bent * way;

    // Seen through. A dark sea behind must not make dark jelly, so brightness is evened out.
    vec3 behind = BehindPicture(World + bent * way * _Size);
    float brightness = Brightness(behind);
    behind = mix(behind / (brightness + 0.02), vec3(1.0), 0.78) * pow(brightness / (brightness + 0.34), 1.35) * 1.32;
    float dense = min(1.0, pow(_Opacity * 2.63, 3.0));
    behind *= pow(base * 0.98 + 0.02, vec3(0.08 + thick * 0.85 * dense)) * mix(1.6, 1.0, thick * thick);

    // Scattered inside, and sunlight gathered on the floor side.
    float lit = Clamp01(dot(normal, ToSun.xyz) * 0.55 + 0.45);
    vec3 inside = mix(base, _DeepColor.rgb, thick * thick * (0.8 - 0.5 * lit)) *
                  (Sunlight.rgb * (0.10 + 0.42 * lit) + Ambient(normal) * 0.4);
    vec3 color = mix(behind, inside, _Opacity);
    float gathered = pow(Clamp01(dot(leaves, -ToSun.xyz)), 6.0);
    color += (base * 1.05 + 0.06 * _RimColor.rgb) * Sunlight.rgb * (gathered * 0.95 + 0.05) * _InnerGlow;

    // Reflections.
    vec3 mirrored = reflect(-toEye, normal);
    vec3 around = Surroundings(mirrored, (1.0 - _Smoothness) * 14.0);
    vec3 hue = 0.5 + 0.5 * cos(6.2832 * (vec3(0.0, 0.33, 0.67) + facing * 1.15 + normal.y * 0.35 + normal.x * 0.2));
    color = mix(color, color * (0.62 + 0.75 * hue), _Iridescence);
    vec3 metal = mix(_DeepColor.rgb, base * 1.15, Clamp01(Brightness(around) * 1.7));
    metal = mix(metal, _RimColor.rgb * 1.4, smoothstep(0.42, 1.1, Brightness(around)));
    float open = Clamp01(normal.y * 1.2 + 1.0); // the foot sees only the floor
    float shine = Clamp01(_Reflect * mix(_Reflect * 1.1, 1.7, _Metal) + pow(edge, 5.0) * 0.3 * open);
    color = mix(color, mix(around, metal, _Metal), shine);

    // A bright rim, one crisp highlight and a broad one.
    color += _RimColor.rgb * pow(edge, _RimPower) * _RimIntensity * (0.35 + 0.65 * Clamp01(normal.y * 0.6 + 0.5)) * 1.3 * open;
    color += mix(GroundLight.rgb, SkyLight.rgb * 1.5, Clamp01(mirrored.y * 0.8 + 0.4)) * mix(base, vec3(1.0), 0.4) *
             _EnvRim * pow(edge, 3.0) * 0.6 * open;
    float glint = pow(Clamp01(dot(normal, normalize(toEye + ToSun.xyz))), _SpecPower);
    color += _GlossColor.rgb * _SpecIntensity * (smoothstep(0.25, 0.75, glint) * 0.9 + glint * 0.35);
    float cap = dot(normal, normalize(toEye * 0.75 + vec3(-0.34, 1.1, -0.15)));
    color += _GlossColor.rgb * mix(SkyLight.rgb * 1.6, vec3(1.0), 0.5) * _GlossSpot * 0.25 * smoothstep(0.78, 0.96, cap) *
             Clamp01((normal.y - 0.25) * 1.3) * (0.25 + 0.75 * sqrt(Clamp01(dot(base, vec3(0.5)))));
    return vec4(mix(color, vec3(1.4), _Flash), 1.0);
}

Shadow
// Clear bodies leave a glowing spot of their own colour in their shadow.
vec3 LetThrough() {
    vec3 normal = normalize(Normal);
    vec3 axis = normalize(ToSun.xyz - vec3(ToSun.x, 0.0, ToSun.z) * 0.6);
    return (_BaseColor.rgb * 1.6 + 0.05) * pow(Clamp01(dot(normal, axis)), 6.0) * Clamp01(1.1 - _Opacity * 1.15);
}
