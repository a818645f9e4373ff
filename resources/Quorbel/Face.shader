// A creature's face. A pale halo around what is painted keeps it readable on dark bodies; on light ones it is not seen.
Shader Quorbel/Face
Queue Blended
Blend Alpha
Color _Color 1 1 1 1
// Bodies and faces are drawn in turn. What bodies use keeps its place here, so that no texture changes in between.
Texture _QZ_EnvMap White
Texture _QZ_WaterNoise Gray
Texture _Cells Quorbel/WaterCells Data
Texture _SkinTex White
Texture _MainTex White

Fragment
const vec3 Halo = vec3(0.80, 0.84, 1.0);

vec4 Shade() {
    vec4 painted = texture(_MainTex, Uv.xy) * Tint * _Color;
    float around = smoothstep(0.22, 0.72, textureLod(_MainTex, Uv.xy, 2.7).a) * 0.6 * Tint.a;
    float cover = painted.a + around * (1.0 - painted.a);
    return vec4(mix(Halo, painted.rgb, painted.a / max(cover, 0.001)), cover);
}
