#pragma once

#include "engine/render/TextureMips.h"
#include "engine/render/gl/GlFunctions.h"

#include <vector>

// The graphics card's copies of textures. The scene reads colours as light and canvases read them as they are,
// so one that both show has two.
class GlTextures {
public:
    // Without blended mips a texture is read from the nearest one alone, which takes half as long.
    GlTextures(const GlFunctions& gl, bool blendsMips) : gl(&gl), blendsMips(blendsMips) {}

    // Brings the copy up to date and binds it to the active texture unit.
    void Bind(const Texture& texture, bool asLight);
    // Frees the copies of textures that are gone.
    void Sweep();
    void Release();

private:
    struct Copy {
        GLuint Name = 0;
        TextureMips Mips;
    };
    struct Entry {
        Ref<const Texture> Source;
        Copy Plain, Light;
    };
    void Create(const Texture& texture, bool asLight, Copy& copy) const;
    // To the bound copy.
    void Write(const Texture& texture, bool asLight, Copy& copy, int firstRow, int endRow) const;
    void Delete(Entry& entry) const;

    const GlFunctions* gl;
    bool blendsMips;
    std::vector<Entry> entries; // a texture's slot counts from 1
};
