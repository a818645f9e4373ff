#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <string>
#include <vector>

class RectTransform;
class UiButton;
class UiPopup;

// The host's menu for a seat: open it, give it to a bot, lock it, or invite a player. The choice can apply to all free
// seats.
class SeatMenu final : public Component {
public:
    // Opens the menu for a seat. Returns null if the seat does not exist or is taken by a player.
    static UiPopup* Open(int seat, std::function<void()> invite = {});
    // Sets the state of a seat or, with `all`, of every seat except the first one and those with a player or an open
    // invitation.
    static Task<> ApplyAsync(int seat, std::string state, bool all);

private:
    void Build(RectTransform& body);
    void AddTile(RectTransform& body, int index, bool isCurrent);
    void Refresh();

    int seat = 0;
    std::function<void()> invite;
    bool all = false;
    Ref<UiPopup> popup;
    Ref<UiButton> allButton, inviteTile;
};
