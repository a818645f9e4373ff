#pragma once

#include "engine/render/Texture.h"
#include "engine/render/gl/GlFunctions.h"

#include <vector>

// Copies of textures on the graphics card. The scene reads colours as light, but canvases read them as display colours,
// so a texture that both use has two copies.
class GlTextures {
public:
    // Without blendsMips, only the nearest mip level of a texture is read, which takes half as long.
    GlTextures(const GlFunctions& gl, bool blendsMips) : gl(&gl), blendsMips(blendsMips) {}

    // Brings the copy up to date and binds it to the active texture unit.
    void Bind(const Texture& texture, bool asLight);
    // Frees the copies of destroyed textures.
    void Sweep();
    void Release();

private:
    struct Entry {
        Ref<const Texture> Source;
        GLuint Plain = 0, Light = 0;
    };
    Entry& EntryOf(const Texture& texture);
    GLuint Create(const Texture& texture, bool asLight) const;
    // Uploads pixels to the copy that is bound at the moment.
    void Write(const Texture& texture, bool asLight) const;
    void Write(const Texture& texture, Int2 corner, Int2 size, std::span<const std::uint8_t> pixels,
               bool asLight) const;
    void Delete(Entry& entry) const;

    const GlFunctions* gl;
    bool blendsMips;
    std::vector<Entry> entries; // a texture with slot n is at index n - 1
};
