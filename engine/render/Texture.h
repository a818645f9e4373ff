#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

enum class PixelFormat : std::uint8_t {
    Rgba8,    // four bytes per pixel, see Color32
    RgbaHalf, // four half floats per pixel
    R8,       // one byte per pixel, which shaders read as red
};

std::size_t PixelSize(PixelFormat format); // bytes per pixel

struct TextureSettings {
    PixelFormat Format = PixelFormat::Rgba8;
    bool IsData = false;     // holds numbers instead of colours, so it is never converted to light
    bool Mips = false;       // adds smaller versions (mip levels), so that it looks smooth when drawn small
    bool Repeat = false;     // tiles the texture; otherwise its edge pixels continue
    bool AcrossOnly = false; // with Repeat: tiles it horizontally only
    bool Smooth = true;
    bool Slanted = false; // seen at a flat angle, like the ground: graphics cards keep it sharp
    // Filled piece by piece with Texture::Write. Only the graphics card keeps the pixels, so they must be written again
    // when it loses them (see Renderer::Contexts). For Rgba8 textures on canvases only.
    bool InParts = false;
};

// Pixels in main memory; row 0 is the bottom row. The renderer copies them to the graphics card when the texture is
// first drawn, and again after Changed.
class Texture final : public Referable {
public:
    Texture(std::string name, int width, int height, TextureSettings settings = {});

    const std::string& Name() const { return name; }
    int Width() const { return width; }
    int Height() const { return height; }
    const TextureSettings& Settings() const { return settings; }

    std::span<Color32> Pixels(); // the pixels of an Rgba8 texture
    std::span<const Color32> Pixels() const;
    std::span<std::uint16_t> Halves(); // the pixels of an RgbaHalf texture, four values each
    std::span<std::uint8_t> Bytes();
    std::span<const std::uint8_t> Bytes() const;

    // Call this after writing pixels.
    void Changed();
    // Grows with every call of Changed, so that copies can be kept up to date.
    std::uint32_t Version() const { return version; }

    // Frees the pixels of an Rgba8 texture. The next access loads them again with the reader and waits for it, unless
    // Restore was called before.
    using Reader = std::function<std::vector<Color32>()>;
    void Release(Reader readAgain);
    bool IsReleased() const { return reader != nullptr; }
    void Restore(std::span<const Color32> pixels) const;

    // Fills a rectangle of a texture with the setting InParts. Paint is called when the texture is next drawn, and gets
    // transparent pixels, row by row. Corner and size must be multiples of PartCell: then the three mip levels, all
    // that such a texture has, don't depend on neighbouring parts.
    static constexpr int PartCell = 8;
    struct Part {
        Int2 Corner, Size;
        std::function<void(std::span<Color32>)> Paint;
    };
    void Write(Part part) { copy.Parts.push_back(std::move(part)); }
    void ForgetParts() { copy.Parts.clear(); } // drops parts that were not drawn yet

    // For the renderer: which copy it has, and what changed since.
    struct Copy {
        std::uint32_t Slot = 0;
        bool IsStale = false;
        std::vector<Part> Parts;
    };
    Copy& RendererCopy() const { return copy; }

private:
    std::string name;
    int width, height;
    TextureSettings settings;
    mutable std::vector<std::uint8_t> bytes;
    mutable Reader reader; // loads the pixels again; empty unless they are released
    std::uint32_t version = 0;
    mutable Copy copy;
};
