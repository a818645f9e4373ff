/*
 * Creates a column of picture buttons at one side of the screen and places them by what is visible
 * of them, not by their rectangles. Create makes the buttons without final positions; Update lays
 * them out when the column is marked stale, which happens whenever one of the labels changes, as
 * translated names differ in width.
 */
#include "game/menu/home/NavColumn.h"

#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
// Distances in layout units. Edge: from the side of the screen; Gap: between buttons.
constexpr float Width = 170, Edge = 16, Gap = 12;
} // namespace

NavColumn& NavColumn::Create(MainMenu& menu, RectTransform& parent, Side side, float top,
                             std::initializer_list<Item> items) {
    const bool isLeft = side == Side::Left;
    const Vec2 corner = isLeft ? Ui::TopLeft : Ui::TopRight;
    RectTransform& column = Ui::CreateRect(isLeft ? "LeftColumn" : "RightColumn", parent,
                                           Ui::At(corner, {isLeft ? Edge : -Edge, -top}, {Width, 0}));
    NavColumn& nav = column.Object().Add<NavColumn>();
    nav.side = side;
    for (const Item& item : items) {
        UiButton& button = Ui::CreateFloatItem(item.Name, column, {item.Art, item.Key, 96, 24, -10},
                                               {.Anchor = corner, .Pivot = Ui::Top});
        button.Label->Rect().SetSizeDelta({Width, button.Label->Rect().SizeDelta().y});
        Ui::AutoSize(*button.Label, 0.8f);
        button.Clicked = [&menu, place = item.Place] { HomePlaces::Open(menu, place); };
        LocalizedText::Of(*button.Label).Changed.Add(&nav, [&nav](Label&) { nav.stale = true; });
        UiBadge::AttachNav(button.Icon->Rect(), Vec2(0.84f));
        nav.items.push_back(Ref(button));
    }
    return nav;
}

// The index is the position in the list given to Create and is not checked.
UiBadge& NavColumn::BadgeOf(std::size_t item) const { return *items[item]->Badge; }

float NavColumn::HalfWidth() const {
    float half = 0;
    for (const Ref<UiButton>& item : items) {
        if (const Sprite* picture = item->Icon->Art()) {
            const Rect ink = UiIcons::InkOf(*picture);
            // Ink is measured as a share of the picture. If it runs from 0.1 to 0.8 in a picture
            // 100 wide, it reaches 40 to the left of the centre and 30 to the right, so 40 counts.
            half = std::max(half, item->Icon->Rect().Size().x * std::max(0.5f - ink.X, ink.XMax() - 0.5f));
        }
        const Rect name = item->Label->InkBounds();
        half = std::max(half, std::max(-name.X, name.XMax()) + 2);
    }
    return std::ceil(half);
}

void NavColumn::Update() {
    if (!std::exchange(stale, false)) return;
    // All items share one centre line, just far enough in that the widest one stays inside the
    // column's outer edge.
    const float x = side == Side::Left ? HalfWidth() : -HalfWidth();
    float down = 0;
    for (const Ref<UiButton>& item : items) {
        item->Root().SetPosition({x, -down});
        // Buttons 120 high would start at 0, 132 and 264 below the top.
        down += item->Root().Size().y + Gap;
    }
}
