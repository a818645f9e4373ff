#pragma once

#include "game/player/Price.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"

#include <functional>
#include <string>
#include <string_view>

class ScrollView;

// A fact on a pill: {UiIcon::Clock, "modes.free", UiArt::Dark, 24}
struct UiChip {
    UiIcon Icon = UiIcon::None;
    std::string_view Key; // or set Text afterwards
    UiArt::PillStyle Style = UiArt::Dark;
    float FontSize = 24;
};

// A large button for one thing: a picture and its name.
struct UiTile {
    std::string_view Key;
    UiArt::PillStyle Style = UiArt::Navy;
    UiIcon Icon = UiIcon::None;
    std::string_view Art; // a coloured picture in place of the icon, see UiIconArt
};

// What the menu's pages are made of, on top of Ui.
namespace MenuUi {
// White, with an alpha that runs smoothly from one edge to the other: to be tinted.
Sprite* VerticalFade(float bottom, float top);
Sprite* HorizontalFade(float left, float right);

// A style for cards, and for smaller tiles, in the colour of another style.
UiArt::PillStyle CardOf(const UiArt::PillStyle& color);
UiArt::PillStyle TileOf(const UiArt::PillStyle& color);

struct ChipParts {
    RectTransform& Root;
    Label& Text;
    Image* Icon; // none without one
};
ChipParts Chip(std::string name, RectTransform& parent, const UiChip& chip, const UiPlace& place);

RectTransform& Panel(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
UiButton& Tile(std::string name, RectTransform& parent, const UiTile& tile, const UiPlace& place);

UiButton& PriceButton(std::string name, RectTransform& parent, Price price, const UiArt::PillStyle& style,
                      const UiPlace& place);
void SetPrice(UiButton& button, Price price);

// Rows go into the content, from its upper edge down; give it the height that they take.
struct ScrollParts {
    ScrollView& View;
    RectTransform& Content;
};
ScrollParts ScrollList(std::string name, RectTransform& parent, const UiPlace& place);

// A window with a thin rim. Pictures go into the rectangle that it returns, and the floor shows where there are none.
RectTransform& PictureWindow(std::string name, RectTransform& parent, float topRadius, float bottomRadius, Color floor,
                             const UiPlace& place);
// What it paints the first time, for who wants that done before.
Sprite* WindowMask(float topRadius, float bottomRadius);
Sprite* WindowFrame(float topRadius, float bottomRadius);
// The room inside such a rim, in a window that fills all of this one.
UiKit::FaceWindow InsetForRim(UiKit::FaceWindow window);

// A band across a card's upper right corner.
void CornerRibbon(RectTransform& card, std::string_view key, const UiArt::PillStyle& style);

// Writes the label anew four times a second, and with every change of language.
Label& LiveText(Label& label, std::function<std::string()> build);
void ResetStatics();
} // namespace MenuUi
