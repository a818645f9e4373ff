// Rings that spread over the ground: a bright crest with a transparent slope behind it. Uv.x runs from the inner edge
// (0) to the outer one (1). Drops that fly ahead of the ring use texture coordinates from (2, 2) to (3, 3).
Shader Quorbel/Shockwave
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1

Fragment
vec4 Shade() {
    vec4 color = Tint * _Color;
    float isDrop = step(1.5, Uv.x);
    vec2 place = Uv.xy * 2.0 - 5.0, toGlint = place - vec2(-0.3, 0.35);
    float crest = smoothstep(0.55, 0.80, Uv.x) * smoothstep(1.0, 0.88, Uv.x);
    float glint = smoothstep(0.10, 0.03, dot(toGlint, toGlint));
    color.rgb = mix(color.rgb, mix(color.rgb * 1.35 + 0.4, vec3(1.5), isDrop), mix(crest * 0.85, glint, isDrop));
    color.a *= mix(0.42 + 0.45 * Uv.x + 0.3 * crest, 0.65 + 0.35 * dot(place, place) + glint, isDrop);
    return vec4(color.rgb, min(color.a, 1.0));
}
