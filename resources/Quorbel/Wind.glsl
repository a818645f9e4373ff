// Makes plants sway in the wind. Uv.x is how far a vertex moves.
void Sway() {
    float gust = sin(Eye.w * 1.7 + World.x * 0.9 + World.z * 0.7) + 0.5 * sin(Eye.w * 3.1 + World.x * 2.3);
    World.xz += Uv.x * 0.12 * gust * vec2(0.8, 0.5);
}
