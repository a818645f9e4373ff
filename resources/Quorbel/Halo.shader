// A shell of light around a thing of the same shape, so that it stands out before others of its colour. It fades outward,
// and the thing itself covers its middle.
Shader Quorbel/Halo
Queue Blended
Blend Alpha
Color _Color 1 1 1 1

Fragment
vec4 Shade() {
    float facing = Clamp01(dot(normalize(Normal), normalize(Eye.xyz - World)));
    return vec4(_Color.rgb, _Color.a * smoothstep(0.05, 0.65, facing));
}
