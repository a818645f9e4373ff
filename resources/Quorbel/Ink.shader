// A puddle of ink: nearly black, wet, with the sky in it and light in its thin edge.
Shader Quorbel/Ink
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White
Texture _QZ_WaterNoise Gray

Fragment
vec4 Shade() {
    vec4 painted = texture(_MainTex, Uv.xy);
    float edge = smoothstep(0.95, 0.45, textureLod(_MainTex, Uv.xy, 3.2).a);
    vec4 waves = texture(_QZ_WaterNoise, World.xz * 0.11 + Eye.w * vec2(0.012, -0.008));
    vec3 color = _Color.rgb * (0.10 + 0.55 * edge);
    color += SkyLight.rgb * (0.22 * Square(smoothstep(0.48, 0.72, waves.a)) + 0.9 * smoothstep(0.46, 0.75, painted.g));
    float clear = 1.0 - painted.a * _Color.a;
    return vec4(color, 1.0 - clear * clear * clear);
}
