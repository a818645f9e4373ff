// Colours the edges of the screen, for warnings and hits. Where red is thin it turns pink and violet, because a mix
// of red and turquoise water would look grey.
Shader Quorbel/UiEdge
Queue Canvas
Blend Alpha
Faces Both

Fragment
vec4 Shade() {
    float cover = smoothstep(0.1, 0.9, texture(Picture, Uv).a) * Tint.a;
    float red = clamp(Tint.r - max(Tint.g, Tint.b), 0.0, 1.0) * smoothstep(0.85, 0.5, cover);
    vec3 thin = mix(vec3(0.55, 0.12, 1.0), vec3(1.0, 0.02, 0.62), smoothstep(0.05, 0.35, cover));
    return vec4(mix(Tint.rgb, thin, red), cover);
}
