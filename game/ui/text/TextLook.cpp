/*
 * Turns text looks into fonts, spacing, colours and shared materials for labels. Apply derives
 * everything from one look: the spacing comes from StrokeGrowthEm, and the material from
 * MaterialFor, which makes a new one only when no earlier look fits. The materials stay in one
 * list until ResetStatics, and MaterialFor hands out references to them. Fill colour is set on the
 * label instead, so looks that differ only there need no second material.
 */
#include "game/ui/text/TextLook.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/ui/Label.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <memory>
#include <vector>

namespace {
const PropertyId FaceDilate("_FaceDilate"), OutlineColor("_OutlineColor"), OutlineWidth("_OutlineWidth"),
    UnderlayColor("_UnderlayColor"), UnderlayOffsetX("_UnderlayOffsetX"), UnderlayOffsetY("_UnderlayOffsetY"),
    UnderlayDilate("_UnderlayDilate"), UnderlaySoftness("_UnderlaySoftness");

struct Styled {
    TextLook Look; // the first look that needed this material
    std::string Key;
    // Held by pointer so that the references from MaterialFor stay valid when the list grows.
    std::unique_ptr<Material> Made;
};
std::vector<Styled> materials; // materials for text looks, a few dozen at most
bool checked = false;
const Statics::Entry reset{&UiFonts::ResetStatics};

void CheckFonts() {
    // The flag is set before the check, so missing fonts are reported at most once until
    // ResetStatics.
    if (std::exchange(checked, true)) return;
    if (!Font::Get(FontRole::Display).IsComplete() || !Font::Get(FontRole::Body).IsComplete())
        Log::Error("[Quorbel] Arayüz yazı tipleri eksik (Resources/Quorbel/UiFonts): ./play onları hazırlar. "
                   "Şimdilik eldeki yazı tipleri kullanılıyor.");
}

std::unique_ptr<Material> Make(const TextLook& look) {
    const Font& font = UiFonts::Get(look.Font);
    // The list's size numbers the name. It is read before the new entry is added, so the first
    // material gets 0.
    auto made = std::make_unique<Material>(fmt::format("{} Fx {}", font.Name(), materials.size()), font.OwnMaterial());
    made->SetKeyword("OUTLINE_ON", true);
    made->SetKeyword("UNDERLAY_ON", true);
    made->Set(FaceDilate, look.Dilate);
    made->Set(OutlineColor, look.Outline);
    made->Set(OutlineWidth, look.OutlineWidth);
    made->Set(UnderlayColor, look.Shadow);
    made->Set(UnderlayOffsetX, look.ShadowOffset.x);
    made->Set(UnderlayOffsetY, look.ShadowOffset.y);
    made->Set(UnderlayDilate, look.Shadow.A > 0 ? look.ShadowDilate : 0.0f);
    made->Set(UnderlaySoftness, look.ShadowSoftness);
    return made;
}
} // namespace

TextLook TextLook::Plain(UiFont font, Color color) { return {.Font = font, .Face = color, .FaceBottom = color}; }

TextLook TextLook::Stroked(UiFont font, Color stroke, float width) {
    return {.Font = font, .Dilate = width, .Outline = stroke, .OutlineWidth = width};
}

TextLook TextLook::Candy(Color stroke, float width, float shadowDrop) {
    // The stroke's colour is first paled, then mixed into white at 16 percent: a black stroke
    // gives a bottom colour near (0.92, 0.91, 0.94).
    const Color tint = Lerp(stroke, {0.8f, 0.75f, 1}, 0.6f);
    return {.Font = UiFont::Display,
            .FaceBottom = Lerp(Color::White, tint, 0.16f),
            .Gradient = true,
            .Dilate = width,
            .Outline = stroke,
            .OutlineWidth = width,
            .Shadow = {0.55f * stroke.R, 0.55f * stroke.G, 0.55f * stroke.B, 0.72f},
            .ShadowOffset = {0, -shadowDrop},
            .ShadowDilate = 1.45f * width,
            .ShadowSoftness = 0.24f};
}

TextLook TextLook::WithFace(Color color) const {
    TextLook look = *this;
    look.Face = look.FaceBottom = color;
    look.Gradient = false;
    return look;
}

TextLook TextLook::WithGradient(Color top, Color bottom) const {
    TextLook look = *this;
    look.Face = top;
    look.FaceBottom = bottom;
    look.Gradient = true;
    return look;
}

TextLook TextLook::WithFont(UiFont font) const {
    TextLook look = *this;
    look.Font = font;
    return look;
}

bool TextLook::NeedsFx() const { return OutlineWidth > 0 || Shadow.A > 0 || std::abs(Dilate) > 0.0001f; }

// Rounding to three decimals makes widths of 0.2 and 0.2001 share a key, though operator== tells
// them apart. That is why MaterialFor tries the key after the direct comparison fails.
std::string TextLook::MaterialKey() const {
    return fmt::format("{}|{}|{}|{:.3f}|{:.3f}|{:.3f},{:.3f}|{:.3f}|{:.3f}", static_cast<int>(Font), ToHex(Outline),
                       ToHex(Shadow), OutlineWidth, Dilate, ShadowOffset.x, ShadowOffset.y, ShadowDilate,
                       ShadowSoftness);
}

Font& UiFonts::Get(UiFont font) {
    CheckFonts();
    return Font::Get(font == UiFont::Body ? FontRole::Body : FontRole::Display);
}

Material& UiFonts::MaterialFor(const TextLook& look) {
    if (!look.NeedsFx()) return Get(look.Font).OwnMaterial();
    // Most labels share a few looks: find those without building a key string.
    const TextLook bare = look.WithFace(Color::White);
    for (const Styled& known : materials)
        if (known.Look == bare) return *known.Made;
    const std::string key = look.MaterialKey();
    for (const Styled& known : materials)
        if (known.Key == key) return *known.Made;
    return *materials.emplace_back(Styled{bare, key, Make(look)}).Made;
}

// Takes the larger reach of outline and shadow, not their sum. The shadow's vertical offset is
// left out, so only its sideways reach counts. With padding at a tenth of the point size, and
// Dilate and OutlineWidth both 0.2, the result is 0.1 * 0.4 * 0.5 = 0.02.
float UiFonts::StrokeGrowthEm(const TextLook& look) {
    const Font& font = Get(look.Font);
    if (!look.NeedsFx() || font.PointSize() <= 0) return 0;
    const float letters = std::max(look.Dilate, 0.0f) + std::max(look.OutlineWidth, 0.0f);
    const float shadow = look.Shadow.A > 0 ? std::max(look.ShadowDilate, 0.0f) + std::abs(look.ShadowOffset.x) : 0.0f;
    return font.AtlasPadding() / font.PointSize() * std::max(letters, shadow) * 0.5f;
}

void UiFonts::Apply(Label& label, const TextLook& look) {
    constexpr float FreeReach = 0.035f; // outline width in ems that fits between letters at normal spacing
    const float reach = StrokeGrowthEm(look);
    label.Restyle([&](TextStyle& style) {
        style.Face = Get(look.Font);
        // A reach of 0.02 needs no extra letter spacing; 0.06 gives 2.5, with a word spacing of
        // 9.6.
        style.CharacterSpacing = std::max(0.0f, (reach - FreeReach) * 100);
        style.WordSpacing = reach * 160;
    });
    label.SetLook(MaterialFor(look));
    // With a gradient the tint stays white, so the fill colour is not applied twice.
    label.SetTint(look.Gradient ? Color::White : look.Face);
    if (look.Gradient)
        label.SetGradient(TextGradient{look.Face, look.Face, look.FaceBottom, look.FaceBottom});
    else
        label.SetGradient(std::nullopt);
}

// Destroys the materials, so references from MaterialFor must not be used afterwards. The next Get
// checks the fonts again.
void UiFonts::ResetStatics() {
    materials.clear();
    checked = false;
}
