// The soap bubble of a pearl shield. The texture holds its film, which turns with the bubble. The two highlights stay at
// the top left and at the bottom right, where they don't cover the creature's face.
Shader Quorbel/Bubble
Queue Blended
Blend Alpha
Faces Both
Color _Color 1 1 1 1
Texture _MainTex White

Vertex
void Place() {
    // The bubble is flat and needs no normal. Normal holds the position in the bubble instead, as the camera sees it:
    // from -1 to 1, to the right and up.
    vec3 corner = ToWorld(MeshPosition) * 2.0 / length(vec3(PlaceX.x, PlaceY.x, PlaceZ.x));
    Normal = vec3(dot(corner, normalize(ViewRight.xyz)), dot(corner, normalize(ViewUp.xyz)), 0.0);
}

Fragment
// An ellipse with a soft edge.
float Glint(vec2 middle, vec2 size) { return smoothstep(1.15, 0.85, length((Normal.xy - middle) / size)); }

vec4 Shade() {
    vec4 film = texture(_MainTex, Uv.xy);
    float glint = max(0.85 * Glint(vec2(-0.38, 0.42), vec2(0.24, 0.13)), 0.7 * Glint(vec2(0.47, -0.45), vec2(0.066)));
    return vec4(mix(film.rgb, vec3(1.0), glint), max(film.a, glint)) * _Color;
}
