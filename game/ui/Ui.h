#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/UiTheme.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

#include <string>
#include <string_view>

class UiButton;

// Where a widget hangs in its parent: its pivot lies at the position, counted from the anchor. Anchor and pivot are
// shares of the parent's and of its own size, the rest is in layout units.
struct UiPlace {
    Vec2 Anchor{0.5f}, Pivot{0.5f};
    Vec2 Position{0.0f}, Size{0.0f};
};

// How a text lies in its rectangle.
struct TextPlace {
    TextAlign Align = TextAlign::Center;
    TextAnchor Anchor = TextAnchor::Capline;
};

// How a text is set: {UiTheme::PillLook(), 32}
struct UiText {
    TextLook Look;
    float Size = UiTheme::TextBody; // layout units
    TextPlace Lies = {};            // in the middle, by its capitals
    float Least = 1;                // what does not fit shrinks down to this share of its size
    bool Wraps = false;
};

// What a button shows: {"menu.play", UiArt::Green, UiIcon::Play}
struct UiButtonFace {
    std::string_view Key; // of its label; names of people are set with SetLabel
    UiArt::PillStyle Style = UiArt::Green;
    UiIcon Icon = UiIcon::None;
    float FontSize = 0; // for labels larger than the button's height asks for
};

// A picture over its name.
struct UiFloatItem {
    std::string_view Art, Key; // of the picture, see UiIconArt, and of the name
    float IconSize = UiTheme::FloatIcon, LabelSize = UiTheme::FloatLabel;
    float Gap = 4;
};

// Screens are built with these, in code: each makes a named object below its parent. Images and labels let pointers
// through; labels show markup as it is written, unless their style says otherwise.
//     UiButton& play = Ui::CreateButton("Play", page, {"menu.play", UiArt::Green, UiIcon::Play},
//                                       Ui::At(Ui::BottomRight, {-40, 36}, {300, 66}));
//     play.Clicked = [] { ... };
namespace Ui {
// Points of a rectangle, for anchors and pivots.
inline constexpr Vec2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1}, Left{0, 0.5f}, Center{0.5f, 0.5f}, Right{1, 0.5f},
    BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};

// A place that hangs from a point of the parent by the same point of its own.
constexpr UiPlace At(Vec2 point, Vec2 position, Vec2 size = Vec2(0.0f)) { return {point, point, position, size}; }
// Centred on a point that is counted from the middle of the parent's top or bottom edge.
constexpr UiPlace AtTopEdge(Vec2 position, Vec2 size) { return {.Anchor = Top, .Position = position, .Size = size}; }
constexpr UiPlace AtBottomEdge(Vec2 position, Vec2 size) {
    return {.Anchor = Bottom, .Position = position, .Size = size};
}

// Texts side by side share a line when both lie on their capitals. One alone is centred by what is drawn of it.
inline constexpr TextPlace OnCapitals{TextAlign::Center, TextAnchor::Capline},
    LeftOnCapitals{TextAlign::Left, TextAnchor::Capline}, RightOnCapitals{TextAlign::Right, TextAnchor::Capline},
    Centered{TextAlign::Center, TextAnchor::Middle}, LeftOfCenter{TextAlign::Left, TextAnchor::Geometry},
    FromTop{TextAlign::Center, TextAnchor::Top}, LeftFromTop{TextAlign::Left, TextAnchor::Top};

RectTransform& CreateRect(std::string name, RectTransform& parent, const UiPlace& place);
void Stretch(RectTransform& rect, float outset = 0); // over its parent, and past every side

// Art that is missing draws nothing.
Image& CreateImage(std::string name, RectTransform& parent, Sprite* art, Color tint, const UiPlace& place);
Image& CreateFillImage(std::string name, RectTransform& parent, Sprite* art, Color tint, float outset = 0);
// A rectangle in one colour.
Image& CreatePlain(std::string name, RectTransform& parent, Color color, const UiPlace& place);

// What one sees of it lies in the middle of its place and is as high: the pictures have margins of different widths,
// and icons side by side should look alike in size.
Image& CreateIcon(std::string name, RectTransform& parent, UiIcon icon, const UiPlace& place,
                  Color tint = Color::White);
// The part of an icon that one sees, in layout units.
struct IconInk {
    float Width = 0;
    Vec2 Center{0.0f}; // from the middle of the image
};
// Gives an image another icon, or any picture, whose visible part is so high. Wide ones become a little lower, and
// coloured ones larger, to make up for their outline.
IconInk ShowIcon(Image& image, UiIcon icon, float height);
IconInk ShowArt(Image& image, Sprite* art, float height);

// Lets fingers hit a rectangle, and so many layout units around it.
void CatchPointers(RectTransform& rect, float padding);

// The text is shown as it is, whoever wrote it.
Label& CreateLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters,
                   const UiPlace& place);
Label& CreateFillLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters);
// Follows the language.
Label& CreateLocLabel(std::string name, RectTransform& parent, std::string_view key, const UiText& letters,
                      const UiPlace& place);
// A text that does not fit shrinks, down to this share of its size.
void AutoSize(Label& label, float least);
void SetFontSize(Label& label, float size, float least);
void Wrap(Label& label);

// Plates, pills and discs in the colour of a style. The art reaches past the rectangle by its shadow.
struct ArtRect {
    RectTransform& Root;
    Image& Art;
};
ArtRect CreatePill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
ArtRect CreatePanel(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
Image& CreateDisc(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
// A well that things lie in.
Image& CreateInset(std::string name, RectTransform& parent, bool dark, float cornerRadius, const UiPlace& place);

struct Ribbon {
    RectTransform& Root;
    Label& Title;
};
// Drawn at 0.78 of the size, letters too.
Ribbon CreateRibbon(std::string name, RectTransform& parent, std::string_view titleKey, const UiArt::PillStyle& style,
                    const UiPlace& place, float fontSize);

// The flat part of a card, for what lies on it: made once. The card itself when it has no such art.
RectTransform& Face(RectTransform& card, float padding = 0);

// A jelly button of the place's size.
UiButton& CreateButton(std::string name, RectTransform& parent, const UiButtonFace& face, const UiPlace& place);
// The size of a usual button in a slot of that width: 0.9 of it.
Vec2 ButtonArea(UiButtonSize size, float slotWidth);
// Round buttons are drawn at 0.78 of the diameter; fingers hit all of it.
UiButton& CreateIconButton(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                           float diameter, const UiPlace& place);
// Just a floating picture.
UiButton& CreateArtButton(std::string name, RectTransform& parent, std::string_view art, float diameter,
                          const UiPlace& place);
// As large as its picture and name.
UiButton& CreateFloatItem(std::string name, RectTransform& parent, const UiFloatItem& item, const UiPlace& place);
} // namespace Ui
