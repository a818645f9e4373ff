#pragma once

#include "engine/text/Font.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct hb_blob_t;
struct hb_font_t;

// One font file. It is mapped when the first letter asks for it.
class Face {
public:
    Face(std::string name, float scale, float grow) : name(std::move(name)), scale(scale), grow(grow) {}
    ~Face();
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    const std::string& Name() const { return name; }
    float Scale() const { return scale; } // evens out faces that look small beside the others
    float Grow() const { return grow; }   // ems that strokes gain on every side
    // None when the file is missing.
    hb_font_t* Shaper();
    std::uint32_t GlyphFor(char32_t letter); // 0 for none
    // Ems for a unit of the font file, its scale included.
    float Unit() const { return unit; }
    std::span<const std::uint8_t> File();

private:
    std::string name;
    float scale, grow, unit = 0.001f;
    bool opened = false;
    hb_blob_t* blob = nullptr;
    hb_font_t* font = nullptr;
};

// The faces of the game, and who draws what.
class FontLibrary {
public:
    static FontLibrary& Current();
    static void Reset();

    Font& Get(FontRole role);
    Face& At(int face) { return *faces[face]; }
    // Tells whether pictures were painted from the same fonts.
    std::uint32_t Fingerprint() const { return fingerprint; }
    int Count() const { return static_cast<int>(faces.size()); }
    // Faces for a text, in the order in which they are asked for a letter.
    std::span<const int> Order(FontRole role, std::string_view language) const;

private:
    FontLibrary();
    void Read(std::string_view list);
    void MixIn(std::string_view text);
    int Find(std::string_view name) const;

    struct Sequence {
        FontRole Role;
        std::string Language;
        std::vector<int> Faces;
    };
    std::vector<std::unique_ptr<Face>> faces;
    std::vector<Sequence> sequences;
    std::unique_ptr<Font> fonts[2];
    std::uint32_t fingerprint = 2166136261u;
};
