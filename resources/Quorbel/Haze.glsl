// Where the sea and the sky meet.
const vec3 Haze = vec3(0.62, 0.81, 0.98);
