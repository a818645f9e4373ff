// The last pass over the scene: applies the effects of PostProcessing and converts light to display colours.
Shader Engine/Final
Queue Screen
Texture Source Black
Texture Glow Black
Choice IsSameSize 0 // the target has the scene's resolution: one texel is one pixel
Choice IsSmoothed 0 // Engine/Smooth follows, and reads each pixel's brightness from alpha
Choice HasGlow 0
Number GlowIntensity 0
Choice HasCurve 0
Choice HasGrading 0
Vector Filter 1 1 1 1        // colour filter times the exposure
Vector Grading 1 1 0 0       // factors for contrast and saturation
Choice HasAberration 0
Number Aberration 0
Choice HasVignette 0
Vector Vignette 0 0 0 0      // colour and intensity of the vignette
Number VignetteSmoothness 0.2

Fragment
// Approximates the sRGB curve, with an error of a third of an 8-bit step. Square roots are cheaper than powers.
vec3 ToDisplay(vec3 light) {
    vec3 root = sqrt(light), root4 = sqrt(root), root8 = sqrt(root4);
    return 0.662002687 * root + 0.684122060 * root4 - 0.323583601 * root8 - 0.0225411470 * light;
}

vec4 Shade() {
#if HasAberration
    vec2 apart = (Uv - 0.5) * dot(Uv - 0.5, Uv - 0.5) * Aberration * 0.1;
    vec3 color = vec3(texture(Source, Uv - apart).r, texture(Source, Uv).g, texture(Source, Uv + apart).b);
#elif IsSameSize
    vec3 color = texelFetch(Source, ivec2(gl_FragCoord.xy), 0).rgb;
#else
    vec3 color = texture(Source, Uv).rgb;
#endif
#if HasGlow
    color += texture(Glow, Uv).rgb * GlowIntensity;
#endif
#if HasGrading
    color *= Filter.rgb;
#endif
#if HasVignette
    vec2 off = abs(Uv - 0.5) * Vignette.a * 3.0;
    color *= mix(Vignette.rgb, vec3(1.0), pow(clamp(1.0 - dot(off, off), 0.0, 1.0), VignetteSmoothness * 5.0));
#endif
#if HasCurve
    // Unchanged up to 0.65, then a soft curve that ends at white.
    vec3 over = max(color - 0.65, 0.0);
    color = min(color, vec3(0.65)) + min(0.455 * over / (over + 0.455), 0.35);
#endif
    color = ToDisplay(clamp(color, 0.0, 1.0));
#if HasCurve
    // A little more contrast and saturation.
    color = mix(color, color * color * (3.0 - 2.0 * color), 0.12);
    color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, 1.06);
#endif
#if HasGrading
    color = (color - 0.5) * Grading.x + 0.5;
    color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, Grading.y);
#endif
#if IsSmoothed
    return vec4(color, dot(color, vec3(0.3, 0.6, 0.1)));
#else
    return vec4(color, 1.0);
#endif
}
