// First step of the bloom effect: keeps the light above the threshold, at a quarter of the scene's resolution.
Shader Engine/Bright
Queue Screen
Texture Source Black
Number Threshold 1

Fragment
vec4 Shade() {
    vec3 light = Around(Source, Uv, 1.0).rgb;
    float most = max(light.r, max(light.g, light.b));
    return vec4(min(light * max(most - Threshold, 0.0) / max(most, 0.001), vec3(8.0)), 1.0);
}
