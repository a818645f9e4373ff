#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <string>
#include <vector>

class RectTransform;
class UiButton;
class UiPopup;

// What the host does with a seat: leave it open, give it to a bot, lock it, or invite somebody. Or with all of them.
class SeatMenu final : public Component {
public:
    // None for a seat that does not exist, or where somebody sits.
    static UiPopup* Open(int seat, std::function<void()> invite = {});
    // All: every seat but the first in which nobody sits or is expected.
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
