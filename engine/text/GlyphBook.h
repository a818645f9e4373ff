#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

struct hb_blob_t;

// Glyph pictures that were painted when the game was built, read from one file. It stores each pixel as the difference
// from the pixel in the previous row, which compresses better.
class GlyphBook {
public:
    struct Picture {
        std::uint64_t Key;
        std::span<const std::uint8_t> Distance;
        int Width; // pixels in a row
    };

    // Opens the file of glyph pictures. Ignores one that was made from other fonts or in another format.
    explicit GlyphBook(std::uint32_t fingerprint);
    ~GlyphBook();
    GlyphBook(const GlyphBook&) = delete;
    GlyphBook& operator=(const GlyphBook&) = delete;

    // The glyph picture with this key and size; empty if there is none.
    std::vector<std::uint8_t> Find(std::uint64_t key, int width, int height) const;

    static bool Write(const std::filesystem::path& file, std::uint32_t fingerprint, std::vector<Picture> pictures);

private:
    struct Entry {
        std::uint64_t Key;
        std::uint32_t Start, Size;
    };
    struct Head {
        std::uint32_t Kind, Fingerprint, Count, Unused;
    };
    static constexpr std::uint32_t Kind = 0x33424751; // file type mark: "QGB3"

    hb_blob_t* blob = nullptr;
    std::span<const std::uint8_t> bytes;
    std::span<const Entry> entries; // the glyph pictures, sorted by key
};
