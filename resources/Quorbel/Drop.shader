// Flying drops of water and jelly: round, transparent at the edge, with a highlight at the top and light that gathers
// at the bottom.
Shader Quorbel/Drop
Queue Blended
Blend Alpha
Color _Color 1 1 1 1
Texture _MainTex White

Fragment
vec4 Shade() {
    vec2 place = Uv.xy * 2.0 - 1.0;
    float out2 = dot(place, place), gathered = Clamp01(dot(place, vec2(0.5, -0.8)) * 0.8 + 0.25);
    float glint = dot(place - vec2(-0.32, 0.38), place - vec2(-0.32, 0.38));
    vec3 color = Tint.rgb * _Color.rgb;
    color = color * (0.62 + 0.55 * gathered * gathered) + 0.22 * Square(out2) * (0.3 + color);
    color += vec3(1.4) * smoothstep(0.085, 0.03, glint);
    float cover = (0.80 + 0.20 * out2) * smoothstep(0.96, 0.80, out2);
    return vec4(color, cover * Tint.a * _Color.a);
}
