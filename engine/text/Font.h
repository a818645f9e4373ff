#pragma once

#include "engine/base/Ref.h"
#include "engine/render/Material.h"

#include <memory>
#include <string>

enum class FontRole { Display, Body }; // Display for headlines and numbers, Body for running text

// The font files of one role. Each letter is drawn by the first file that has it.
class Font final : public Referable {
public:
    static Font& Get(FontRole role);

    const std::string& Name() const { return name; }
    FontRole Role() const { return role; }
    // False when the font's first file is missing: then the other files draw the text, or boxes appear.
    bool IsComplete() const { return complete; }
    // Pixels per em in the glyph pictures, and how many pixels their distance fields reach. A width of v units in the
    // text shader is v x 0.5 x AtlasPadding / PointSize ems.
    float PointSize() const { return pointSize; }
    float AtlasPadding() const { return atlasPadding; }
    float CapHeight() const { return capHeight; } // height of the capitals in ems
    float Ascent() const { return ascent; }       // highest point of the letters, in ems above the baseline
    float Descent() const { return descent; }     // lowest point of the letters, in ems below the baseline, positive
    float LineHeight() const { return lineHeight; }

    // Material for plain text without outline or shadow. Materials with effects are copies of it.
    Material& OwnMaterial() const { return *ownMaterial; }

    static void ResetStatics();

private:
    friend class FontLibrary;
    Font(std::string name, FontRole role);

    std::string name;
    FontRole role;
    bool complete = false;
    float pointSize = 64, atlasPadding = 15.36f;
    float capHeight = 0.7f, ascent = 1.0f, descent = 0.3f, lineHeight = 1.3f;
    std::unique_ptr<Material> ownMaterial;
};
