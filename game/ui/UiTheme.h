#pragma once

#include "game/ui/art/PillStyle.h"
#include "game/ui/text/TextLook.h"

enum class UiButtonSize { Small, Medium, Large };

// Colours, sizes and text looks that all screens share. Sizes are layout units of the 1600 x 900 reference picture.
namespace UiTheme {
inline constexpr Color Purple{0.5f, 0.3f, 0.95f}, PurpleDark{0.24f, 0.07f, 0.5f}, PurpleDeep{0.12f, 0.04f, 0.3f},
    Lavender{0.9f, 0.86f, 1}, Ink{0.14f, 0.15f, 0.36f}, InkSoft{0.36f, 0.33f, 0.56f}, Accent{1, 0.82f, 0.22f},
    Danger{1, 0.32f, 0.38f}, Warning{1, 0.6f, 0.22f}, Success{0.36f, 0.86f, 0.38f}, Info{0.32f, 0.66f, 1},
    Backdrop{0.06f, 0.02f, 0.18f, 0.62f}, LabelInk{0.04f, 0.04f, 0.16f};

inline constexpr float TextHero = 104, TextTitle = 46, TextHeading = 30, TextButton = 24, TextBody = 23,
                       TextCaption = 19;
inline constexpr float Gap = 16, GapLarge = 24, ScreenMargin = 24;
inline constexpr float MinTouch = 56; // smallest side of a touch target
inline constexpr float Compact = 0.78f;
inline constexpr float CandyStroke = 0.25f, CandyDrop = 0.4f;
inline constexpr float FloatIcon = 100, FloatLabel = 21, BadgeSize = 40;
inline constexpr float ButtonLabelRatio = 0.56f; // label size as a fraction of the button's height
inline constexpr float MinLabel = 20;

float ButtonHeight(UiButtonSize size);
float ButtonFont(UiButtonSize size);
float ButtonWidth(UiButtonSize size);

TextLook CandyLook(Color stroke);
TextLook TitleLook();
TextLook PunchLook();
TextLook FloatLabelLook();
TextLook HeadingOnCard();
TextLook PillLook();
TextLook BodyOnDark();
TextLook BodyOnLight();
TextLook CaptionOnLight();
TextLook InkDisplay();
TextLook HeadingOnLight();
// Look of the label on a button of this style.
TextLook ButtonLook(const UiArt::PillStyle& style);
} // namespace UiTheme
