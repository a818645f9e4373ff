/*
 * Maps button sizes to their measures and builds the shared text looks from the colours and stroke
 * widths in the header, some looks being defined through others so that they change together.
 */
#include "game/ui/UiTheme.h"

#include "game/ui/art/UiArt.h"

namespace {
struct ButtonMetrics {
    float Height, Font, Width;
};

// Each row holds height, font and width. The font stays close to ButtonLabelRatio times the
// height, as 37 is to 66. Medium takes the default row.
constexpr ButtonMetrics MetricsOf(UiButtonSize size) {
    switch (size) {
    case UiButtonSize::Small:
        return {44, 25, 160};
    case UiButtonSize::Large:
        return {66, 37, 300};
    default:
        return {54, 30, 220};
    }
}
} // namespace

float UiTheme::ButtonHeight(UiButtonSize size) { return MetricsOf(size).Height; }
float UiTheme::ButtonFont(UiButtonSize size) { return MetricsOf(size).Font; }
float UiTheme::ButtonWidth(UiButtonSize size) { return MetricsOf(size).Width; }

TextLook UiTheme::CandyLook(Color stroke) { return TextLook::Candy(stroke, CandyStroke, CandyDrop); }
TextLook UiTheme::TitleLook() { return CandyLook(LabelInk); }
TextLook UiTheme::PunchLook() { return CandyLook(LabelInk); }
TextLook UiTheme::FloatLabelLook() { return PunchLook(); }
TextLook UiTheme::HeadingOnCard() { return TextLook::Candy(LabelInk, 0.24f, 0.34f); }
TextLook UiTheme::PillLook() { return TextLook::Candy(LabelInk, 0.22f, 0.3f).WithFace(Color::White); }
TextLook UiTheme::BodyOnDark() { return TextLook::Stroked(UiFont::Body, {0.04f, 0.02f, 0.14f, 0.7f}, 0.15f); }
TextLook UiTheme::BodyOnLight() { return TextLook::Plain(UiFont::Body, Ink); }
TextLook UiTheme::CaptionOnLight() { return TextLook::Plain(UiFont::Body, InkSoft); }
TextLook UiTheme::InkDisplay() { return TextLook::Plain(UiFont::Display, Ink); }
TextLook UiTheme::HeadingOnLight() { return TextLook::Plain(UiFont::Display, PurpleDark); }

// The label's stroke takes the outline colour of the button itself. Light buttons get dark letters
// without a stroke instead, with a pale shadow slightly below them.
TextLook UiTheme::ButtonLook(const UiArt::PillStyle& style) {
    if (!style.IsLight()) return CandyLook(UiArt::OutlineColors(style).Outline);
    TextLook look = TextLook::Plain(UiFont::Display, {0.2f, 0.21f, 0.45f});
    look.Shadow = {1, 1, 1, 0.9f};
    look.ShadowOffset = {0, -0.35f};
    look.ShadowDilate = 0.05f;
    return look;
}
