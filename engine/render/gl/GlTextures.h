#pragma once

#include "engine/render/Texture.h"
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
    struct Entry {
        Ref<const Texture> Source;
        GLuint Plain = 0, Light = 0;
    };
    Entry& EntryOf(const Texture& texture);
    GLuint Create(const Texture& texture, bool asLight) const;
    // To the bound copy.
    void Write(const Texture& texture, bool asLight) const;
    void Write(const Texture& texture, Int2 corner, Int2 size, std::span<const std::uint8_t> pixels,
               bool asLight) const;
    void Delete(Entry& entry) const;

    const GlFunctions* gl;
    bool blendsMips;
    std::vector<Entry> entries; // a texture's slot counts from 1
};
