// A black hole on the ground: bright spiral arms on a dark disc. The texture's alpha holds the arms.
Shader Quorbel/Vortex
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White

Fragment
const vec3 Darkness = vec3(0.030, 0.004, 0.085);

vec4 Shade() {
    float arms = texture(_MainTex, Uv.xy).a, out2 = length(Uv.xy * 2.0 - 1.0);
    float hole = smoothstep(1.0, 0.70, out2) * smoothstep(0.24, 0.36, out2) * 0.86; // the centre shows the layer below
    vec3 light = _Color.rgb * mix(vec3(0.55, 0.22, 1.0), vec3(1.0), smoothstep(0.5, 0.95, arms));
    return vec4(mix(Darkness, light, smoothstep(0.12, 0.75, arms)), max(hole, arms) * _Color.a);
}
