// Colour of the haze at the horizon, for sea and sky.
const vec3 Haze = vec3(0.62, 0.81, 0.98);
