#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/home/HomePlaces.h"

#include <initializer_list>
#include <vector>

class UiBadge;
class UiButton;

// A column of buttons at the side of the home screen, each a picture with its name. The widest one touches the edge of
// the column, and the others are centred below each other.
class NavColumn final : public Component {
public:
    enum class Side { Left, Right };
    struct Item {
        const char *Name, *Art, *Key;
        HomePlace Place;
    };
    static NavColumn& Create(MainMenu& menu, RectTransform& parent, Side side, float top,
                             std::initializer_list<Item> items);

    UiBadge& BadgeOf(std::size_t item) const;
    void Update() override;

private:
    float HalfWidth() const; // half the visible width of the widest button

    Side side = Side::Left;
    std::vector<Ref<UiButton>> items;
    bool stale = true; // true if a name has changed, so that the buttons must be placed again
};
