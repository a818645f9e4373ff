#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/home/HomePlaces.h"

#include <initializer_list>
#include <vector>

class UiBadge;
class UiButton;

// Pictures with names below each other at an edge of the screen: the widest one touches it.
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
    float HalfWidth() const; // of what one sees of the widest one

    Side side = Side::Left;
    std::vector<Ref<UiButton>> items;
    bool stale = true; // a name became another one
};
