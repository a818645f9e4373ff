// A puddle of ink: dark violet and glossy, with a raised round edge that reflects the sun.
Shader Quorbel/Ink
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White
Texture _QZ_WaterNoise Gray

Vertex
void Place() {
    // A puddle is flat and needs no normal. Normal holds a texture offset instead: a tenth of a unit toward the sun.
    vec3 across = vec3(PlaceX.x, PlaceY.x, PlaceZ.x), up = vec3(PlaceX.y, PlaceY.y, PlaceZ.y);
    Normal = vec3(dot(across, ToSun.xyz) / dot(across, across), dot(up, ToSun.xyz) / dot(up, up), 0.0) * 0.1;
}

Fragment
const vec3 Violet = vec3(0.42, 0.12, 1.0);

// Thickness of the ink: the texture's alpha, blurred.
float Thickness(vec2 place) { return textureLod(_MainTex, place, 3.4).a; }

vec4 Shade() {
    vec4 painted = texture(_MainTex, Uv.xy);
    vec4 waves = texture(_QZ_WaterNoise, World.xz * 0.07 + Eye.w * vec2(0.010, -0.007));
    float thick = Thickness(Uv.xy), slope = thick - Thickness(Uv.xy + Normal.xy);
    float rim = smoothstep(0.90, 0.50, thick);

    vec3 color = _Color.rgb * 0.10 + Violet * (0.015 + 0.16 * Square(smoothstep(0.42, 0.75, waves.a)));
    color = mix(color, _Color.rgb * 0.3 + Violet * 0.8, rim * rim);
    color *= 1.0 + 1.5 * clamp(slope, -0.4, 0.0); // the edge that faces away from the sun is in shade
    // A broad sheen with a sharp highlight along the edge that faces the sun, and the highlights of the texture.
    float crest = smoothstep(0.62, 0.72, thick) * smoothstep(0.90, 0.80, thick);
    color += (Violet * 0.4 + 0.05) * smoothstep(0.0, 0.25, slope);
    color += vec3(1.2) * crest * smoothstep(0.14, 0.20, slope);
    color += vec3(0.9, 0.85, 1.0) * smoothstep(0.46, 0.75, painted.g);
    float clear = 1.0 - painted.a * _Color.a;
    return vec4(color, 1.0 - clear * clear * clear);
}
