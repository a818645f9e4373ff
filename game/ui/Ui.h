#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/UiArt.h"
#include "game/ui/UiIcon.h"
#include "game/ui/UiTheme.h"

#include <string>
#include <string_view>

class UiButton;

// Where a widget hangs in its parent, in layout units.
struct UiPlace {
    Vec2 Anchor{0.5f}, Pivot{0.5f};
    Vec2 Position{0.0f}, Size{0.0f};
};

// How a text lies in its rectangle.
struct TextPlace {
    TextAlign Align;
    TextAnchor Anchor;
};

// Screens are built with these, in code: each makes a named object below its parent. Images and labels let pointers
// through; labels show markup as it is written, unless their style says otherwise.
//     UiButton& play = Ui::CreateButton("Play", page, "menu.play", UiArt::Green, UiButtonSize::Large, 300, {});
//     play.Clicked = [] { ... };
namespace Ui {
inline constexpr TextPlace Centered{TextAlign::Center, TextAnchor::Middle};
inline constexpr TextPlace LeftOfCenter{TextAlign::Left, TextAnchor::Geometry};  // the drawn letters are in the middle
inline constexpr TextPlace LeftOnCapitals{TextAlign::Left, TextAnchor::Capline}; // texts side by side share a line
inline constexpr TextPlace OnCapitals{TextAlign::Center, TextAnchor::Capline};   // headlines, buttons, numbers

RectTransform& CreateRect(std::string name, RectTransform& parent, const UiPlace& place);
void Stretch(RectTransform& rect, float outset = 0); // over its parent, and past every side

// Art that is missing draws nothing. Sliced art needs the density it was painted with, 1.5 for that of UiArt.
Image& CreateImage(std::string name, RectTransform& parent, Sprite* art, Color tint, const UiPlace& place,
                   bool sliced = false, float density = 1);
Image& CreateFillImage(std::string name, RectTransform& parent, Sprite* art, Color tint, float outset = 0,
                       bool sliced = false);
// Shows an icon at the size at which what one sees of it is so high, or so wide: pictures have margins of many kinds.
// Coloured ones get a little more, for their outline.
struct IconInk {
    float Width = 0;
    Vec2 Center{0.0f}; // from the middle of its rectangle
};
IconInk ShowIcon(Image& image, UiIcon icon, float inkSize);
IconInk ShowArt(Image& image, Sprite* art, float inkSize);
// Lets fingers hit a rectangle, and so many layout units around it.
void CatchPointers(RectTransform& rect, float padding);
// A rectangle in one colour.
Image& CreatePlain(std::string name, RectTransform& parent, Color color, const UiPlace& place);

// The text is shown as it is, whoever wrote it.
Label& CreateLabel(std::string name, RectTransform& parent, std::string_view text, const TextLook& look, float fontSize,
                   const UiPlace& place, TextPlace lies = OnCapitals);
Label& CreateFillLabel(std::string name, RectTransform& parent, std::string_view text, const TextLook& look,
                       float fontSize, TextPlace lies = OnCapitals);
// Follows the language.
Label& CreateLocLabel(std::string name, RectTransform& parent, std::string_view key, const TextLook& look,
                      float fontSize, const UiPlace& place, TextPlace lies = OnCapitals);
// A text that does not fit shrinks, down to this share of its size.
void AutoSize(Label& label, float minFraction);
void SetFontSize(Label& label, float size, float minFraction);
void Wrap(Label& label);

struct ArtRect {
    RectTransform& Root;
    Image& Art;
};
ArtRect CreatePill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
ArtRect CreatePanel(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
Image& CreateInset(std::string name, RectTransform& parent, bool dark, float cornerRadius, const UiPlace& place);

struct Ribbon {
    RectTransform& Root;
    Label& Title;
};
// It becomes 0.78 of the place's size.
Ribbon CreateRibbon(std::string name, RectTransform& parent, std::string_view titleKey, const UiArt::PillStyle& style,
                    const UiPlace& place, float fontSize);

// The flat part of a card, for what lies on it: made once. The card itself when it has no such art.
RectTransform& Face(RectTransform& card, float padding = 0);

// It becomes 0.9 of the width, and as high as its size says.
UiButton& CreateButton(std::string name, RectTransform& parent, std::string_view labelKey,
                       const UiArt::PillStyle& style, UiButtonSize size, float width, const UiPlace& place,
                       UiIcon icon = UiIcon::None);
// Of exactly the place's size; the label is no key.
UiButton& CreateFreeButton(std::string name, RectTransform& parent, std::string_view label, float fontSize,
                           const UiArt::PillStyle& style, const UiPlace& place, UiIcon icon = UiIcon::None);
// Round ones become 0.78 of the diameter.
UiButton& CreateIconButton(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                           float diameter, const UiPlace& place);
UiButton& CreateArtButton(std::string name, RectTransform& parent, std::string_view art, const UiArt::PillStyle& style,
                          float diameter, const UiPlace& place);
// A floating picture over its name.
UiButton& CreateFloatItem(std::string name, RectTransform& parent, std::string_view art, std::string_view labelKey,
                          const UiArt::PillStyle& style, float iconSize, float labelSize, const UiPlace& place,
                          float gap = 4);
} // namespace Ui
