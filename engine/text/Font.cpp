/*
 * Sets up a font with its own material and passes lookups on to the library.
 */
#include "engine/text/Font.h"

#include "engine/text/Faces.h"
#include "engine/text/GlyphStore.h"
#include "engine/text/ShapedText.h"

Font::Font(std::string name, FontRole role)
    : name(std::move(name)),
      role(role),
      pointSize(GlyphStore::PointSize),
      atlasPadding(GlyphStore::Padding),
      ownMaterial(std::make_unique<Material>(this->name, Shader::Find("Engine/Ui"))) {}

Font& Font::Get(FontRole role) { return FontLibrary::Current().Get(role); }

void Font::ResetStatics() {
    // Glyph jobs point into font files, so the fonts go last.
    ShapedText::ForgetAll();
    GlyphStore::Reset();
    FontLibrary::Reset();
}
