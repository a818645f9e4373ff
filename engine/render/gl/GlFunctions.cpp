/*
 * Fills the table of function pointers by asking the window for each name, and searches the
 * context's extension list.
 */
#include "engine/render/gl/GlFunctions.h"

#include "engine/app/Window.h"
#include "engine/base/Log.h"

#include <cstring>
#include <fmt/format.h>

bool GlFunctions::Load(const Window& window) {
    const char* missing = nullptr;
// The search goes on after a failure, so the error names the last function not found.
#define FIND(name)                                                                                                     \
    name = reinterpret_cast<decltype(name)>(window.GraphicsFunction("gl" #name));                                      \
    if (!name) missing = #name;
    EACH_GL_FUNCTION(FIND)
#undef FIND
    if (missing) Log::Error(fmt::format("[Render] the graphics library lacks gl{}", missing));
    return !missing;
}

bool GlFunctions::HasExtension(const char* name) const {
    // These calls go through the table, so Load has to succeed first.
    GLint count = 0;
    GetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint index = 0; index < count; ++index) {
        const GLubyte* extension = GetStringi(GL_EXTENSIONS, static_cast<GLuint>(index));
        if (extension && std::strcmp(reinterpret_cast<const char*>(extension), name) == 0) return true;
    }
    return false;
}
