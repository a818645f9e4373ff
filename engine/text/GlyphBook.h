#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

struct hb_blob_t;

// Glyph pictures that were painted when the game was built, mapped from one file.
class GlyphBook {
public:
    struct Picture {
        std::uint64_t Key;
        std::span<const std::uint8_t> Distance;
    };

    // A book that was made for other fonts or in another way stays shut.
    explicit GlyphBook(std::uint32_t fingerprint);
    ~GlyphBook();
    GlyphBook(const GlyphBook&) = delete;
    GlyphBook& operator=(const GlyphBook&) = delete;

    // Empty unless there is a picture of this size.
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
    static constexpr std::uint32_t Kind = 0x32424751; // "QGB2"

    hb_blob_t* blob = nullptr;
    std::span<const std::uint8_t> bytes;
    std::span<const Entry> entries; // sorted by key
};
