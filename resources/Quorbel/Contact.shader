// The dim spot on the ground under a creature: dense out to where its body ends, so that it stands there.
Shader Quorbel/Contact
Queue Blended
Blend Alpha
Faces Both
Color _Color 0.02 0.04 0.12 0.5
Texture _MainTex White

Fragment
vec4 Shade() {
    float near = texture(_MainTex, Uv.xy).a;
    return vec4(_Color.rgb * Tint.rgb, _Color.a * Tint.a * 1.35 * near / (near + 0.35));
}
