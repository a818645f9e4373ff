// Looks up the light from a direction in the environment map, which shows the world around the island.
vec3 Surroundings(vec3 way, float blur) {
    vec2 turn = vec2(atan(way.x, way.z) * 0.1591549 + 0.5, asin(clamp(way.y, -1.0, 1.0)) * 0.3183099 + 0.5);
    return textureLod(_QZ_EnvMap, turn, blur).rgb;
}
