#pragma once

#include "engine/base/Math.h"
#include "engine/render/gl/GlFunctions.h"

// A picture in the graphics card's memory that can be drawn into.
struct GlTarget {
    GLuint Frame = 0;
    GLuint Texture = 0; // none with several samples: it is resolved into another target
    GLuint Samples = 0, Depth = 0;
    Int2 Size{0};

    struct Kind {
        GLenum Format = GL_RGBA8;
        bool HasDepth = false;
        int SampleCount = 1;
        bool operator==(const Kind&) const = default;
    };
    // Does nothing when it is like that already.
    void Make(const GlFunctions& gl, Int2 size, Kind kind);
    void Begin(const GlFunctions& gl) const;
    // Both of one size. Several samples become one.
    void CopyInto(const GlFunctions& gl, const GlTarget& other, GLbitfield buffers) const;
    void Release(const GlFunctions& gl);

private:
    Kind kind;
};
