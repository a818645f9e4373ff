#pragma once

#include "engine/base/Math.h"
#include "engine/render/gl/GlFunctions.h"

// An image on the graphics card to draw into.
struct GlTarget {
    GLuint Frame = 0;
    GLuint Texture = 0; // 0 if there are several samples per pixel: CopyInto merges them into another target
    GLuint Samples = 0, Depth = 0;
    Int2 Size{0};

    struct Kind {
        GLenum Format = GL_RGBA8;
        bool HasDepth = false;
        int SampleCount = 1;
        bool operator==(const Kind&) const = default;
    };
    // Does nothing if the target already has this size and kind.
    void Make(const GlFunctions& gl, Int2 size, Kind kind);
    void Begin(const GlFunctions& gl) const;
    // Copies to a target of the same size. Several samples per pixel are merged into one.
    void CopyInto(const GlFunctions& gl, const GlTarget& other, GLbitfield buffers) const;
    void Release(const GlFunctions& gl);

private:
    Kind kind;
};
