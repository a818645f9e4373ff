#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

struct hb_blob_t;

// Glyph pictures that were painted when the game was built, read from one file.
class GlyphBook {
public:
    struct Picture {
        std::uint64_t Key;
        std::span<const std::uint8_t> Distance;
    };

    // Opens the file of glyph pictures. Ignores one that was made from other fonts or in another format.
    explicit GlyphBook(std::uint32_t fingerprint);
    ~GlyphBook();
    GlyphBook(const GlyphBook&) = delete;
    GlyphBook& operator=(const GlyphBook&) = delete;

    // The glyph picture with this key and size; empty if there is none.
    std::span<const std::uint8_t> Find(std::uint64_t key, std::size_t size) const;

    static bool Write(const std::filesystem::path& file, std::uint32_t fingerprint, std::vector<Picture> pictures);

private:
    struct Entry {
        std::uint64_t Key;
        std::uint32_t Start, Size;
    };
    struct Head {
        std::uint32_t Kind, Fingerprint, Count, Unused;
    };
    static constexpr std::uint32_t Kind = 0x32424751; // file type mark: "QGB2"

    hb_blob_t* blob = nullptr;
    std::span<const std::uint8_t> bytes;
    std::span<const Entry> entries; // the glyph pictures, sorted by key
};
