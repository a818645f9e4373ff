/*
 * Builds the plates, chips and ribbons that the HUD is made of, and supplies its text style for
 * coloured messages and a smoothing step. Sizes inside a widget are derived from the size it is
 * given, so that size must be the real one.
 */
#include "game/hud/HudPieces.h"

#include "game/ui/UiKit.h"
#include "game/ui/effects/UiAnim.h"

#include <algorithm>
#include <cmath>

using namespace HudPieces;

Pill HudPieces::AddPill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place) {
    const auto [root, art] = Ui::CreatePill(std::move(name), parent, style, place);
    const KitShape shape = UiKit::ColorOf(style) == "Ink" ? KitShape::Field : KitShape::Pill;
    return {root, art, UiKit::FaceLift(shape, place.Size)};
}

Chip HudPieces::AddChip(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                        float fontSize, const UiPlace& place) {
    const Pill pill = AddPill(std::move(name), parent, style, place);
    // At a height of 50, the icon is 31 wide and starts 15 from the left. The text then begins at
    // 15 + 31 + 8 = 54 and ends 15 before the right edge.
    const float height = place.Size.y, side = 0.62f * height, left = 0.3f * height;
    Image& picture = Ui::CreateIcon("Icon", pill.Root, icon,
                                    {.Anchor = Ui::Left, .Position = {left + side / 2, pill.Lift}, .Size = Vec2(side)});
    Label& text =
        Ui::CreateFillLabel("Text", pill.Root, {}, {.Look = UiTheme::PillLook(), .Size = fontSize, .Least = 0.6f});
    text.Rect().SetOffsets({left + side + 8, pill.Lift + 1}, {-0.3f * height, pill.Lift + 1});
    return {pill.Root, picture, text};
}

Banner::Banner(RectTransform& parent, const UiArt::PillStyle& style, float fontSize, float least)
    : art(&Ui::CreateImage("Art", parent, nullptr, Color::White, {})) {
    // The parent needs its final size here, since the title is not laid out again later.
    const Vec2 size = parent.SizeDelta();
    title = &Ui::CreateLabel(
        "Title", parent, {}, {.Look = UiTheme::TitleLook(), .Size = fontSize, .Least = least},
        {.Position = {0, UiKit::FaceLift(KitShape::Pill, size)}, .Size = {size.x - 0.8f * size.y, size.y}});
    SetStyle(style);
}

void Banner::SetStyle(const UiArt::PillStyle& style) {
    UiKit::Banner(*art, style, art->Rect().ParentRect()->SizeDelta());
    UiFonts::Apply(*title, UiTheme::ButtonLook(style));
}

TextLook HudPieces::Shout(Color color, Color stroke, float lighter) {
    // Nearly white colours have no visible gradient towards white, so they get the title look.
    if (std::min({color.R, color.G, color.B}) > 0.95f) return UiTheme::TitleLook();
    // The outline's alpha is set to 1, so it stays opaque even for a translucent colour.
    return UiTheme::CandyLook((color * stroke).WithAlpha(1)).WithGradient(Lerp(color, Color::White, lighter), color);
}

float HudPieces::Settle(float value, float target, float sharpness, float dt) {
    constexpr float Unseen = 0.0005f;
    // The snap lets a value reach its target exactly instead of creeping on by tiny steps.
    return std::abs(value - target) < Unseen ? target : UiAnim::Damp(value, target, sharpness, dt);
}
