#pragma once

#include <GLES3/gl3.h>

class Window;

// The functions of the graphics library, looked up at run time, so that the game also starts on machines without one.
// clang-format off
#define EACH_GL_FUNCTION(F) \
    F(ActiveTexture) F(AttachShader) F(BindBuffer) F(BindBufferBase) F(BindFramebuffer) F(BindRenderbuffer) \
    F(BindTexture) F(BindVertexArray) F(BlendFunc) F(BlendFuncSeparate) F(BlitFramebuffer) F(BufferData) \
    F(BufferSubData) F(CheckFramebufferStatus) F(Clear) F(ClearColor) F(CompileShader) F(CreateProgram) \
    F(CreateShader) F(CullFace) F(DeleteBuffers) F(DeleteFramebuffers) F(DeleteProgram) F(DeleteRenderbuffers) \
    F(DeleteShader) F(DeleteTextures) F(DeleteVertexArrays) F(DepthFunc) F(DepthMask) F(Disable) \
    F(DisableVertexAttribArray) F(DrawArrays) F(DrawElements) F(DrawElementsInstanced) F(Enable) \
    F(EnableVertexAttribArray) F(Flush) F(FramebufferRenderbuffer) F(FramebufferTexture2D) F(FrontFace) \
    F(GenBuffers) F(GenFramebuffers) F(GenRenderbuffers) F(GenTextures) F(GenVertexArrays) F(GetError) \
    F(GetIntegerv) F(GetInternalformativ) F(GetProgramInfoLog) F(GetProgramiv) F(GetShaderInfoLog) F(GetShaderiv) \
    F(GetString) F(GetStringi) F(GetUniformBlockIndex) F(GetUniformLocation) F(InvalidateFramebuffer) F(LinkProgram) \
    F(PixelStorei) F(ReadPixels) F(RenderbufferStorage) F(RenderbufferStorageMultisample) F(ShaderSource) \
    F(TexParameteri) F(TexStorage2D) F(TexSubImage2D) F(Uniform1f) F(Uniform1i) F(Uniform2f) F(Uniform2fv) \
    F(Uniform4fv) F(UniformBlockBinding) F(UniformMatrix3x2fv) F(UseProgram) F(VertexAttrib3f) F(VertexAttrib4f) \
    F(VertexAttribDivisor) F(VertexAttribPointer) F(Viewport)
// clang-format on

struct GlFunctions {
#define DECLARE(name) decltype(&::gl##name) name = nullptr;
    EACH_GL_FUNCTION(DECLARE)
#undef DECLARE

    // Returns false and logs an error if a function is missing.
    bool Load(const Window& window);
    bool HasExtension(const char* name) const;
};
