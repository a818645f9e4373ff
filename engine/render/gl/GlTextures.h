#pragma once

#include "engine/render/Texture.h"
#include "engine/render/gl/GlFunctions.h"

#include <vector>

// The graphics card's copies of textures. The scene reads colours as light and canvases read them as they are,
// so one that both show has two.
class GlTextures {
public:
    // Without blended mips a texture is read from the nearest one alone, which takes half as long.
    GlTextures(const GlFunctions& gl, bool hasHalfTargets, bool blendsMips)
        : gl(&gl), hasHalfTargets(hasHalfTargets), blendsMips(blendsMips) {}

    // Brings the copy up to date and binds it to the active texture unit.
    void Bind(const Texture& texture, bool asLight);
    // Frees the copies of textures that are gone.
    void Sweep();
    void Release();

private:
    struct Entry {
        Ref<const Texture> Source;
        GLuint Plain = 0, Light = 0;
    };
    GLuint Create(const Texture& texture, bool asLight) const;
    void Write(const Texture& texture, int firstRow, int endRow) const;
    bool HasMips(const Texture& texture) const;

    const GlFunctions* gl;
    bool hasHalfTargets, blendsMips;
    std::vector<Entry> entries; // a texture's slot counts from 1
};
