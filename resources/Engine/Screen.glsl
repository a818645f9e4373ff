// The beginning of every shader that draws over the whole picture.
precision highp float;
precision highp sampler2D;

#ifdef VERTEX
out vec2 Uv;

void Place();

void Run() {
    Uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    Place();
    gl_Position = vec4(Uv * 2.0 - 1.0, 0.0, 1.0);
}

#else
in vec2 Uv;
layout(location = 0) out vec4 Result;

// The mean of 16 texels around a position, read in four steps.
vec4 Around(sampler2D picture, vec2 uv, float reach) {
    vec2 step = reach / vec2(textureSize(picture, 0));
    return (texture(picture, uv - step) + texture(picture, uv + step) + texture(picture, uv + vec2(step.x, -step.y)) +
            texture(picture, uv + vec2(-step.x, step.y))) * 0.25;
}

vec4 Shade();

void Run() { Result = Shade(); }
#endif
