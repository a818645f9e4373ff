#pragma once

#include "game/player/Price.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"

#include <functional>
#include <string>
#include <string_view>

class ScrollView;

// A short text with an icon on a pill: {UiIcon::Clock, "modes.free", UiArt::Dark, 24}
struct UiChip {
    UiIcon Icon = UiIcon::None;
    std::string_view Key; // text key; leave it empty to set the text afterwards
    UiArt::PillStyle Style = UiArt::Dark;
    float FontSize = 24;
};

// A large button with a picture and a name.
struct UiTile {
    std::string_view Key;
    UiArt::PillStyle Style = UiArt::Navy;
    UiIcon Icon = UiIcon::None;
    std::string_view Art; // a coloured picture in place of the icon, see UiIconArt
};

// Widgets for the pages of the menu, in addition to those of Ui.
namespace MenuUi {
// Return pictures of white gradients, to be tinted. Their alpha changes smoothly from one edge to the other.
Sprite* VerticalFade(float bottom, float top);
Sprite* HorizontalFade(float left, float right);

// Return the styles for cards and for smaller tiles in the colour of another style.
UiArt::PillStyle CardOf(const UiArt::PillStyle& color);
UiArt::PillStyle TileOf(const UiArt::PillStyle& color);

struct ChipParts {
    RectTransform& Root;
    Label& Text;
    Image* Icon; // the chip's icon, or null
};
ChipParts Chip(std::string name, RectTransform& parent, const UiChip& chip, const UiPlace& place);

// Returns the alignment of a centred name right above a chip or a bar. Arabic letters reach far below their line, so
// Arabic names are centred by their drawn letters, which keeps their dots visible.
TextPlace NameAlignment();

RectTransform& Panel(std::string name, RectTransform& parent, const UiArt::PillStyle& style, const UiPlace& place);
UiButton& Tile(std::string name, RectTransform& parent, const UiTile& tile, const UiPlace& place);

UiButton& PriceButton(std::string name, RectTransform& parent, Price price, const UiArt::PillStyle& style,
                      const UiPlace& place);
void SetPrice(UiButton& button, Price price);

// A list that scrolls vertically. Add rows to the content from its top edge down, then set the height of the content.
struct ScrollParts {
    ScrollView& View;
    RectTransform& Content;
};
ScrollParts ScrollList(std::string name, RectTransform& parent, const UiPlace& place);

// A rounded window with a thin rim. Returns the rectangle for its pictures; `floor` is the colour behind them.
RectTransform& PictureWindow(std::string name, RectTransform& parent, float topRadius, float bottomRadius, Color floor,
                             const UiPlace& place);
// Return the sprites of a PictureWindow. They are painted on first use; call these earlier to avoid a hitch.
Sprite* WindowMask(float topRadius, float bottomRadius);
Sprite* WindowFrame(float topRadius, float bottomRadius);
// Shrinks the window, so that a PictureWindow of the new size fills the old one together with its rim.
UiKit::FaceWindow InsetForRim(UiKit::FaceWindow window);

// Adds a diagonal ribbon with a text across the card's upper right corner.
void CornerRibbon(RectTransform& card, std::string_view key, const UiArt::PillStyle& style);

// Updates the text of the label four times a second, and when the language changes.
Label& LiveText(Label& label, std::function<std::string()> build);
void ResetStatics();
} // namespace MenuUi
