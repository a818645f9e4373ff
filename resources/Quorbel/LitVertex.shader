// Plants, rocks, wood: colours from the vertices. Their alpha tells the surface: 1 is dull, 0.5 metal, 0 glows.
Shader Quorbel/LitVertex
Color _Tint 1 1 1 1
Number _Flash 0

Vertex
#include "Quorbel/Wind"
void Place() { Sway(); }

Fragment
vec4 Shade() {
    vec3 normal = normalize(Normal), color = Tint.rgb * _Tint.rgb;
    float facing = dot(normal, ToSun.xyz);
    // Light wraps around: leaves and small stones have no hard dark side.
    float lit = Clamp01(facing * 0.75 + 0.25);
    vec3 light = Sunlight.rgb * lit * SunAt(World) + Ambient(normal);
    vec3 shaded = mix(color * light, color * 1.6, Square(Clamp01(1.0 - Tint.a * 4.0)));
    return vec4(mix(shaded, vec3(1.2), _Flash), 1.0);
}
