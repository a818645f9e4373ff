// Clouds of spray, dust and fire with ragged edges. The tops are sunlit, the undersides blue, or red for fire.
Shader Quorbel/Mist
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White
Texture _QZ_WaterNoise Gray

Fragment
vec4 Shade() {
    vec4 color = texture(_MainTex, Uv.xy) * Tint * _Color;
    float ragged = texture(_QZ_WaterNoise, Uv.xy * 0.35 + World.xz * 0.06).a;
    float lit = Clamp01(0.55 + dot(Uv.xy - 0.5, vec2(-0.7, 1.1)) + (ragged - 0.5) * 1.2);
    vec3 under = mix(vec3(0.42, 0.66, 0.90), vec3(1.05, 0.50, 0.40), Clamp01((color.r - color.b) * 2.0 - 0.4));
    color.rgb *= mix(under, vec3(1.08), lit);
    return vec4(color.rgb, color.a * smoothstep(0.05, 0.55, color.a + (ragged - 0.45) * 1.1));
}
