/*
 * Creates and frees the framebuffers that the renderer draws into. With one sample per pixel the
 * colour goes into a texture that later passes can read; with several it goes into a renderbuffer,
 * which has to be merged through CopyInto first. Make must come before Begin or CopyInto.
 */
#include "engine/render/gl/GlTarget.h"

#include "engine/base/Log.h"

#include <fmt/format.h>

void GlTarget::Make(const GlFunctions& gl, Int2 size, Kind wanted) {
    // This path binds nothing, so callers can't rely on Make and need Begin before drawing.
    if (Frame && Size == size && kind == wanted) return;
    Release(gl);
    // Set after Release, which resets every field.
    Size = size;
    kind = wanted;
    gl.GenFramebuffers(1, &Frame);
    gl.BindFramebuffer(GL_FRAMEBUFFER, Frame);
    const auto addBuffer = [&](GLuint& buffer, GLenum format, GLenum place) {
        gl.GenRenderbuffers(1, &buffer);
        gl.BindRenderbuffer(GL_RENDERBUFFER, buffer);
        if (kind.SampleCount > 1)
            gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, kind.SampleCount, format, size.x, size.y);
        else
            gl.RenderbufferStorage(GL_RENDERBUFFER, format, size.x, size.y);
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    if (kind.SampleCount > 1) {
        addBuffer(Samples, kind.Format, GL_COLOR_ATTACHMENT0);
    } else {
        gl.GenTextures(1, &Texture);
        gl.ActiveTexture(GL_TEXTURE0); // use texture unit 0, which every pass binds anew
        gl.BindTexture(GL_TEXTURE_2D, Texture);
        gl.TexStorage2D(GL_TEXTURE_2D, 1, kind.Format, size.x, size.y);
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Texture, 0);
    }
    if (kind.HasDepth) addBuffer(Depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    // A failure is only logged. The target keeps its names, so the next Make with the same size
    // and kind returns early.
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error(fmt::format("[Render] no picture of {} x {} to draw into", size.x, size.y));
}

void GlTarget::Begin(const GlFunctions& gl) const {
    gl.BindFramebuffer(GL_FRAMEBUFFER, Frame);
    gl.Viewport(0, 0, Size.x, Size.y);
}

// Merging samples requires equal rectangles and formats, and copying depth requires GL_NEAREST.
// Reading and drawing stay bound to different framebuffers afterwards.
void GlTarget::CopyInto(const GlFunctions& gl, const GlTarget& other, GLbitfield buffers) const {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, Frame);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, other.Frame);
    gl.BlitFramebuffer(0, 0, Size.x, Size.y, 0, 0, Size.x, Size.y, buffers, GL_NEAREST);
}

// Works on an empty target too, since OpenGL ignores the name 0 when deleting.
void GlTarget::Release(const GlFunctions& gl) {
    gl.DeleteFramebuffers(1, &Frame);
    gl.DeleteTextures(1, &Texture);
    gl.DeleteRenderbuffers(1, &Samples);
    gl.DeleteRenderbuffers(1, &Depth);
    *this = {};
}
