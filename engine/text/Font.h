#pragma once

#include "engine/base/Ref.h"
#include "engine/render/Material.h"

#include <memory>
#include <string>

enum class FontRole { Display, Body }; // headlines and numbers; running text

// A role's faces, the first that has a letter draws it.
class Font final : public Referable {
public:
    static Font& Get(FontRole role);

    const std::string& Name() const { return name; }
    FontRole Role() const { return role; }
    // False when its first face is missing: then the others draw, or boxes.
    bool IsComplete() const { return complete; }
    // Size of an em in the glyph pictures, and how far their distance field reaches, both in their pixels.
    // A reach of v shader units is v x 0.5 x AtlasPadding / PointSize ems.
    float PointSize() const { return pointSize; }
    float AtlasPadding() const { return atlasPadding; }
    float CapHeight() const { return capHeight; } // ems
    float Ascent() const { return ascent; }       // ems above the baseline
    float Descent() const { return descent; }     // ems below it, positive
    float LineHeight() const { return lineHeight; }

    // Plain text: no stroke, no shadow. Copies of it carry effects.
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
