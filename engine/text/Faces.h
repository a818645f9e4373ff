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

// One font file. It is opened when its first letter is needed.
class Face {
public:
    Face(std::string name, float scale, float grow) : name(std::move(name)), scale(scale), grow(grow) {}
    ~Face();
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    const std::string& Name() const { return name; }
    float Scale() const { return scale; } // factor that enlarges fonts that look small beside the others
    float Grow() const { return grow; }   // ems by which strokes are made thicker on every side
    // The font for the text shaper; null when the file is missing.
    hb_font_t* Shaper();
    std::uint32_t GlyphFor(char32_t letter); // number of the letter's glyph; 0 when the font lacks the letter
    // Ems per unit of the font file, with the scale applied.
    float Unit() const { return unit; }
    std::span<const std::uint8_t> File();

private:
    std::string name;
    float scale, grow, unit = 0.001f;
    bool opened = false;
    hb_blob_t* blob = nullptr;
    hb_font_t* font = nullptr;
};

// All font files of the game. Tells which of them draws a letter.
class FontLibrary {
public:
    static FontLibrary& Current();
    static void Reset();

    Font& Get(FontRole role);
    Face& At(int face) { return *faces[face]; }
    // Identifies the set of fonts, to tell whether stored glyph pictures were painted from it.
    std::uint32_t Fingerprint() const { return fingerprint; }
    int Count() const { return static_cast<int>(faces.size()); }
    // Fonts for a text, in the order in which they are tried for each letter.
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
