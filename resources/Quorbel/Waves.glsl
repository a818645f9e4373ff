// Surface, light patterns and foam of the sea. Shaders that include this file must declare the textures _QZ_WaterNoise
// and _Cells.
struct Waves {
    vec2 Slope;
    float Height;
    float Patch, Blur; // two slowly moving noise patterns, 0 to 1
};

// Adds two layers of waves that move across each other. The low quality tier has only one.
Waves WavesAt(vec2 place) {
    vec4 slow = texture(_QZ_WaterNoise, place * 0.085 + Eye.w * vec2(0.011, 0.007));
#if _QZ_Plain
    return Waves(slow.xy * 1.4 - 0.7, slow.a * 1.4 - 0.7, slow.a, slow.x);
#else
    vec4 quick = texture(_QZ_WaterNoise, vec2(place.y, -place.x) * 0.055 - Eye.w * vec2(0.008, 0.012));
    return Waves(slow.xy + quick.xy - 1.0, slow.a + quick.a - 1.0, slow.a, quick.a);
#endif
}

// Distance to the web of light, 0 on its lines. The lines are the borders of moving cells. The texture holds four
// stages of this movement, which are blended into each other.
float WebAt(vec2 place, Waves waves) {
#if _QZ_Plain
    vec4 moments = textureLod(_Cells, place * 0.115 + waves.Slope * 0.06, 0.0);
#else
    vec4 moments = texture(_Cells, place * 0.115 + waves.Slope * 0.06);
#endif
    vec4 share = max(1.0 - abs(mod(Eye.w * 0.35 + vec4(0.0, 3.0, 2.0, 1.0), 4.0) - 2.0), 0.0);
    return dot(moments, share) + (waves.Patch - 0.5) * 0.30;
}

// Amount of foam at this distance from a shore: a solid, moving line that breaks up into lace farther out.
float FoamAt(float shore, float web, Waves waves) {
    float past = shore - 0.26 - 0.22 * (waves.Blur - 0.35);
#if !_QZ_Plain
    past -= 0.07 * sin(Eye.w * 1.1 + waves.Blur * 9.0);
#endif
    float reach = Square(1.0 - Clamp01(past / 1.05)) * 0.52;
    return max(smoothstep(reach, reach - 0.15, web) * smoothstep(0.02, 0.16, reach) * 0.85,
               smoothstep(0.13, -0.02, past + web * 0.1));
}

vec3 FoamColor(Waves waves) { return vec3(0.78, 0.86, 0.90) * (0.86 + 0.28 * waves.Patch); }
vec3 SeaShadow(vec3 sun) { return mix(vec3(0.40, 0.52, 0.68), vec3(1.0), sun); }
