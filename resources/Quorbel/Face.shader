// A creature's face. A pale halo around what is painted keeps it readable on dark bodies; on light ones it is not seen.
Shader Quorbel/Face
Queue Blended
Blend Alpha
Color _Color 1 1 1 1
Texture _MainTex White

Fragment
const vec3 Halo = vec3(0.80, 0.84, 1.0);

vec4 Shade() {
    vec4 painted = texture(_MainTex, Uv.xy) * Tint * _Color;
    float around = smoothstep(0.14, 0.62, textureLod(_MainTex, Uv.xy, 2.7).a) * 0.85 * Tint.a;
    float cover = painted.a + around * (1.0 - painted.a);
    return vec4(mix(Halo, painted.rgb, painted.a / max(cover, 0.001)), cover);
}
