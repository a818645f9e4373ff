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
    Rgba8,    // Color32
    RgbaHalf, // four half floats; drawn from 8 bits where the device has none
    R8,       // one channel, read as red
};

std::size_t PixelSize(PixelFormat format); // in bytes

struct TextureSettings {
    PixelFormat Format = PixelFormat::Rgba8;
    bool IsData = false;     // numbers, not display colours: never converted to light
    bool Mips = false;       // with them, smaller sizes blend smoothly (trilinear)
    bool Repeat = false;     // else the edge goes on
    bool AcrossOnly = false; // with Repeat: upward the edge still goes on
    bool Smooth = true;
    bool Slanted = false; // seen from a flat angle, as grounds are: graphics cards keep it sharp
    // Filled with Texture::Write. Only the graphics card keeps the pixels, so they must be written again when it loses
    // them (see Renderer::Contexts). Rgba8, for canvases only.
    bool InParts = false;
};

// A picture in memory; row 0 is the bottom row. The renderer copies it to the graphics card when it is first drawn, and
// again after Changed.
class Texture final : public Referable {
public:
    Texture(std::string name, int width, int height, TextureSettings settings = {});

    const std::string& Name() const { return name; }
    int Width() const { return width; }
    int Height() const { return height; }
    const TextureSettings& Settings() const { return settings; }

    std::span<Color32> Pixels(); // Rgba8
    std::span<const Color32> Pixels() const;
    std::span<std::uint16_t> Halves(); // RgbaHalf, four a pixel
    std::span<std::uint8_t> Bytes();
    std::span<const std::uint8_t> Bytes() const;

    // Call it after writing.
    void Changed();
    // Grows with every Changed, for those who keep copies.
    std::uint32_t Version() const { return version; }

    // Frees the pixels of an Rgba8 texture. Whoever asks for them next waits until they are read again, unless they
    // were restored in time.
    using Reader = std::function<std::vector<Color32>()>;
    void Release(Reader readAgain);
    bool IsReleased() const { return reader != nullptr; }
    void Restore(std::span<const Color32> pixels) const;

    // For textures in parts: paints a rectangle when the texture is next drawn, on transparent pixels, row by row. Its
    // corner and size are multiples of PartCell, so that the first three mip levels of a part don't depend on its
    // neighbours. There are no others.
    static constexpr int PartCell = 8;
    struct Part {
        Int2 Corner, Size;
        std::function<void(std::span<Color32>)> Paint;
    };
    void Write(Part part) { copy.Parts.push_back(std::move(part)); }
    void ForgetParts() { copy.Parts.clear(); } // that were not drawn yet

    // For the renderer: its own copy, and what has changed since it was made.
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
    mutable Reader reader; // while the pixels are released
    std::uint32_t version = 0;
    mutable Copy copy;
};
