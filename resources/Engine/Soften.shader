// Blurs the shadow picture along one axis.
Shader Engine/Soften
Queue Screen
Texture Source Black
Vector Step 0 0 0 0

Fragment
vec4 Shade() {
    return texture(Source, Uv) * 0.2270 +
           (texture(Source, Uv + Step.xy * 1.385) + texture(Source, Uv - Step.xy * 1.385)) * 0.3162 +
           (texture(Source, Uv + Step.xy * 3.231) + texture(Source, Uv - Step.xy * 3.231)) * 0.0703;
}
