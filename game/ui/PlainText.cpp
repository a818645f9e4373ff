/*
 * Creates labels in the display font that all use one outlined material, built at first use and
 * dropped by ResetStatics.
 */
#include "game/ui/PlainText.h"

#include "engine/base/Statics.h"

#include <memory>

namespace {
constexpr Color Ink(0.09f, 0.1f, 0.3f);
const PropertyId FaceDilate("_FaceDilate"), OutlineWidth("_OutlineWidth"), OutlineColor("_OutlineColor");

std::unique_ptr<Material> look;
const Statics::Entry reset{&PlainText::ResetStatics};

// After ResetStatics the next call builds the material anew. The outline is set on this one, not
// on the font's own.
Material& Look() {
    if (!look) {
        look = std::make_unique<Material>("PlainText", Font::Get(FontRole::Display).OwnMaterial());
        look->SetKeyword("OUTLINE_ON", true);
        look->Set(FaceDilate, 0.25f);
        look->Set(OutlineWidth, 0.25f);
        look->Set(OutlineColor, Ink);
    }
    return *look;
}
} // namespace

Label& PlainText::Add(RectTransform& parent, std::string name, float size, TextAlign align) {
    Label& label = RectTransform::Create(std::move(name), parent).Object().Add<Label>();
    // Sets no language or reading direction; a label that needs them can get them by being bound
    // through LocalizedText.
    label.SetStyle({.Face = Font::Get(FontRole::Display), .Size = size, .CharacterSpacing = 3, .Align = align, .Anchor = TextAnchor::Capline});
    label.SetLook(Look());
    return label;
}

void PlainText::ResetStatics() { look.reset(); }
