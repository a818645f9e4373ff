// The trail behind a dashing creature: a soft band with a few bright streaks.
Shader Quorbel/Trail
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White

Fragment
vec4 Shade() {
    // Both halves are mirrored, so that they match at the round front end.
    vec2 off = abs(vec2(0.0, 0.32) - abs(Uv.y - 0.5));
    float shown = 1.25 * Tint.a / (Tint.a + 0.15); // keeps the far end visible longer, because the body hides the rest
    float streak = smoothstep(0.08, 0.0, min(off.x, off.y)) * shown;
    float band = texture(_MainTex, Uv.xy).a * shown;
    return vec4(mix(Tint.rgb, vec3(1.0), streak), Clamp01(band + streak * 0.8)) * _Color;
}
