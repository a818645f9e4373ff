// A glow around an object. It is drawn before the object, with the same mesh slightly enlarged, and fades toward its
// outline.
Shader Quorbel/Halo
Queue Blended
Blend Alpha
Color _Color 1 1 1 1

Fragment
vec4 Shade() {
    float facing = Clamp01(dot(normalize(Normal), normalize(Eye.xyz - World)));
    return vec4(_Color.rgb, _Color.a * smoothstep(0.05, 0.65, facing));
}
