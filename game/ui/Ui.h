#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/UiTheme.h"
#include "game/ui/art/PillStyle.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"

#include <string>
#include <string_view>

class UiButton;

// Where a widget sits in its parent: Position leads from the anchor point to the widget's pivot. Anchor and Pivot are
// fractions of the parent's and the widget's size, from the bottom left; Position and Size are in layout units.
struct UiPlace {
    Vec2 Anchor{0.5f}, Pivot{0.5f};
    Vec2 Position{0.0f}, Size{0.0f};
};

// How a text is aligned in its rectangle.
struct TextPlace {
    TextAlign Align = TextAlign::Center;
    TextAnchor Anchor = TextAnchor::Capline;
};

// Font look, size and alignment of a label: {UiTheme::PillLook(), 32}
struct UiText {
    TextLook Look;
    float Size = UiTheme::TextBody; // font size in layout units
    TextPlace Lies = {};            // alignment; without a value, centred by the height of the capitals
    float Least = 1;                // text that does not fit shrinks down to this fraction of its size
    bool Wraps = false;
};

// What a button shows: {"menu.play", UiArt::Green, UiIcon::Play}
struct UiButtonFace {
    std::string_view Key; // text key of the label; names of players are set with SetLabel
    UiArt::PillStyle Style = UiArt::Green;
    UiIcon Icon = UiIcon::None;
    float FontSize = 0; // enlarges the label, which otherwise follows the button's height
};

// A floating picture with its name below.
struct UiFloatItem {
    std::string_view Art, Key; // name of the picture, see UiIconArt; text key of the name
    float IconSize = UiTheme::FloatIcon, LabelSize = UiTheme::FloatLabel;
    float Gap = 4;
};

// Builds screens in code: each function creates a named object under its parent. Images and labels let touches through.
// Labels show markup tags as plain text unless their style enables markup.
//     UiButton& play = Ui::CreateButton("Play", page, {"menu.play", UiArt::Green, UiIcon::Play},
//                                       Ui::At(Ui::BottomRight, {-40, 36}, {300, 66}));
//     play.Clicked = [] { ... };
namespace Ui {
// Corners, edge centres and centre of a rectangle, as fractions of its size. For anchors and pivots.
inline constexpr Vec2 TopLeft{0, 1}, Top{0.5f, 1}, TopRight{1, 1}, Left{0, 0.5f}, Center{0.5f, 0.5f}, Right{1, 0.5f},
    BottomLeft{0, 0}, Bottom{0.5f, 0}, BottomRight{1, 0};

// Attaches a point of the widget to the same point of its parent: its top left corner to the parent's, for example.
constexpr UiPlace At(Vec2 point, Vec2 position, Vec2 size = Vec2(0.0f)) { return {point, point, position, size}; }
// Centres the widget on a position relative to the middle of the parent's top or bottom edge.
constexpr UiPlace AtTopEdge(Vec2 position, Vec2 size) { return {.Anchor = Top, .Position = position, .Size = size}; }
constexpr UiPlace AtBottomEdge(Vec2 position, Vec2 size) {
    return {.Anchor = Bottom, .Position = position, .Size = size};
}

// Alignments for the text of labels. Labels side by side share a baseline when all are aligned on their capitals. A
// label on its own looks best when its drawn letters are centred vertically (LeftOfCenter).
inline constexpr TextPlace OnCapitals{TextAlign::Center, TextAnchor::Capline},
    LeftOnCapitals{TextAlign::Left, TextAnchor::Capline}, RightOnCapitals{TextAlign::Right, TextAnchor::Capline},
    Centered{TextAlign::Center, TextAnchor::Middle}, LeftOfCenter{TextAlign::Left, TextAnchor::Geometry},
    FromTop{TextAlign::Center, TextAnchor::Top}, LeftFromTop{TextAlign::Left, TextAnchor::Top};

RectTransform& CreateRect(std::string name, RectTransform& parent, const UiPlace& place);
// Makes a rectangle fill its parent, and reach past every side by the outset.
void Stretch(RectTransform& rect, float outset = 0);

// Creates an image, which draws nothing when the sprite is null.
Image& CreateImage(std::string name, RectTransform& parent, Sprite* art, Color tint, const UiPlace& place);
Image& CreateFillImage(std::string name, RectTransform& parent, Sprite* art, Color tint, float outset = 0);
// Creates a rectangle filled with one colour.
Image& CreatePlain(std::string name, RectTransform& parent, Color color, const UiPlace& place);

// Creates an icon, centred and sized by its visible pixels: the pictures have margins of different widths, and icons
// side by side should look equally large.
Image& CreateIcon(std::string name, RectTransform& parent, UiIcon icon, const UiPlace& place,
                  Color tint = Color::White);
// Width and centre of an icon's visible part, in layout units.
struct IconInk {
    float Width = 0;
    Vec2 Center{0.0f}; // centre of the visible part, relative to the image's centre
};
// Shows another icon or picture, scaled so that its visible part has this height. Very wide pictures come out a little
// lower, and coloured ones larger, to make up for their outline.
IconInk ShowIcon(Image& image, UiIcon icon, float height);
IconInk ShowArt(Image& image, Sprite* art, float height);

// Makes a rectangle receive touches, including those up to this many layout units outside.
void CatchPointers(RectTransform& rect, float padding);

// Creates a label that shows the text as it is, so it is safe for text that other players wrote.
Label& CreateLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters,
                   const UiPlace& place);
Label& CreateFillLabel(std::string name, RectTransform& parent, std::string_view text, const UiText& letters);
// Creates a label that shows the text of a key, and updates it when the language changes.
Label& CreateLocLabel(std::string name, RectTransform& parent, std::string_view key, const UiText& letters,
                      const UiPlace& place);
// Shrinks text that does not fit, down to this fraction of its size.
void AutoSize(Label& label, float least);
void SetFontSize(Label& label, float size, float least);
void Wrap(Label& label);

// Plates, pills and discs in a style's colours. Their shadow reaches past the rectangle.
struct ArtRect {
    RectTransform& Root;
    Image& Art;
};
ArtRect CreatePill(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
ArtRect CreatePanel(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
Image& CreateDisc(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
// Creates a sunken background ("well") for other widgets.
Image& CreateInset(std::string name, RectTransform& parent, bool dark, float cornerRadius, const UiPlace& place);

struct Ribbon {
    RectTransform& Root;
    Label& Title;
};
// Creates a ribbon with a title, both drawn at 0.78 of the given size.
Ribbon CreateRibbon(std::string name, RectTransform& parent, std::string_view titleKey, const UiArt::PillStyle& style,
                    const UiPlace& place, float fontSize);

// The flat area inside a card's border, as a parent for content. Created once per card. Returns the card itself when it
// has no card art.
RectTransform& Face(RectTransform& card, float padding = 0);

// Creates a button with a jelly body, as large as the place.
UiButton& CreateButton(std::string name, RectTransform& parent, const UiButtonFace& face, const UiPlace& place);
// Size of a standard button in a slot of this width: it fills 0.9 of the slot.
Vec2 ButtonArea(UiButtonSize size, float slotWidth);
// Creates a round button, drawn at 0.78 of the diameter. It also takes touches a little outside its art.
UiButton& CreateIconButton(std::string name, RectTransform& parent, UiIcon icon, const UiArt::PillStyle& style,
                           float diameter, const UiPlace& place);
// Creates a button that is only a floating picture, without a body.
UiButton& CreateArtButton(std::string name, RectTransform& parent, std::string_view art, float diameter,
                          const UiPlace& place);
// Creates a button made of a floating picture and its name, which determine its size.
UiButton& CreateFloatItem(std::string name, RectTransform& parent, const UiFloatItem& item, const UiPlace& place);
} // namespace Ui
