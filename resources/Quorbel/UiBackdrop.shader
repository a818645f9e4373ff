// Background of screens: violet light above three slowly moving waves of jelly. It can have a round hole that shows the
// game behind.
Shader Quorbel/UiBackdrop
Queue Canvas
Blend Alpha
Faces Both
Number _Aspect 1.7778      // picture width divided by height
Number _Phase 0            // animation time in seconds
Vector _HoleCenter 0.5 0.5 0 0
Number _HoleRadius 0       // radius in picture heights; 0 for no hole

Fragment
vec3 Wave(vec3 behind, vec2 at, float crest, vec3 water) {
    float below = crest - at.y;
    vec3 color = mix(behind, water * mix(vec3(1.0), vec3(0.62, 0.5, 0.78), clamp(below * 6.0, 0.0, 1.0)),
                     clamp(below * 450.0 + 1.0, 0.0, 1.0));
    // Add the wave's bright rim.
    return mix(color, vec3(0.80, 0.62, 1.0), 0.5 * clamp(1.0 - abs(below * 180.0 - 1.0), 0.0, 1.0));
}

vec4 Shade() {
    vec2 at = vec2((Uv.x - 0.5) * _Aspect, Uv.y); // position in picture heights
    float off = length((at - vec2(0.0, 0.6)) * vec2(0.72, 1.0));
    vec3 color = mix(vec3(0.66, 0.44, 1.0), vec3(0.40, 0.19, 0.90), smoothstep(0.0, 0.42, off));
    color = mix(color, vec3(0.20, 0.07, 0.56), smoothstep(0.34, 0.95, off));
    vec3 sway = 0.024 * sin(at.x * vec3(7.8, 6.7, 6.0) + vec3(0.0, 2.1, 4.2) + _Phase * vec3(0.5, -0.4, 0.32)) +
                0.013 * sin(at.x * 16.7 + vec3(0.0, 1.3, 2.6) - _Phase * vec3(0.7, -0.5, 0.4));
    color = Wave(color, at, 0.30 + sway.x, vec3(0.46, 0.24, 0.94));
    color = Wave(color, at, 0.205 + sway.y, vec3(0.37, 0.17, 0.84));
    color = Wave(color, at, 0.11 + sway.z, vec3(0.27, 0.10, 0.68));

    float fromHole = length((Uv - _HoleCenter.xy) * vec2(_Aspect, 1.0)) - _HoleRadius;
    // Bright rim of the hole.
    color = mix(color, vec3(0.92, 0.80, 1.0), 0.7 * smoothstep(0.02, 0.0, fromHole) * step(0.0001, _HoleRadius));
    float cover = _HoleRadius > 0.0 ? smoothstep(0.0, 1.5 * fwidth(fromHole), fromHole) : 1.0;
    return vec4(color, cover) * Tint;
}
