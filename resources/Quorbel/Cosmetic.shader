// Toys and things to wear: colours from the vertices, their alpha tells the surface. 1 is plastic, 0.75 felt,
// 0.5 metal, 0.25 glass, 0 glows.
Shader Quorbel/Cosmetic
Color _Tint 1 1 1 1
Number _Flash 0
Texture _QZ_EnvMap White

Fragment
vec4 Shade() {
    vec3 normal = normalize(Normal), toEye = normalize(Eye.xyz - World), color = Tint.rgb * _Tint.rgb;
    vec4 kind = max(1.0 - abs(Tint.a - vec4(1.0, 0.75, 0.5, 0.25)) * 4.0, 0.0); // plastic, felt, metal, glass
    float glow = Clamp01(1.0 - Tint.a * 4.0), edge = 1.0 - Clamp01(dot(normal, toEye));

    float facing = dot(normal, ToSun.xyz), sun = Clamp01(facing * 0.7 + 0.3);
    vec3 shadow = SunAt(World);
    vec3 shaded = color * (Sunlight.rgb * sun * shadow + Ambient(normal) * 0.9);

    vec3 mirrored = reflect(-toEye, normal);
    vec2 turn = vec2(atan(mirrored.x, mirrored.z) * 0.1591549 + 0.5, mirrored.y * 0.42 + 0.5);
    vec3 around = min(textureLod(_QZ_EnvMap, turn, 3.0).rgb, vec3(2.0));
    shaded = mix(shaded, color * (around * 1.5 + 0.15), kind.z * 0.8);
    shaded += around * (kind.x * 0.08 + kind.w * 0.35) * (0.3 + Square(edge));
    shaded += color * kind.y * Square(edge) * 0.35; // felt is fuzzy against the light

    float glint = pow(Clamp01(dot(normal, normalize(toEye + ToSun.xyz))), mix(38.0, 120.0, kind.z + kind.w));
    shaded += Sunlight.rgb * shadow * glint * (kind.x * 0.45 + kind.z * 1.1 + kind.w * 1.2);
    shaded = mix(shaded, color * 1.9, glow);
    return vec4(mix(shaded, vec3(1.3), _Flash), 1.0);
}
