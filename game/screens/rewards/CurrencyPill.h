#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/Price.h"
#include "game/ui/effects/UiAnim.h"

#include <string>

class Label;
class UiButton;
class UiFloatIcon;
struct UiPlace;

// A counter that shows how much the player has of a currency, and counts to a new amount instead of jumping. Rewards
// are credited to the wallet before their icons fly to the counter. Until they land, the counter holds the old amount,
// and each icon adds its share.
class CurrencyPill final : public Component {
public:
    static constexpr float Height = 54; // height of the counter, in layout units

    // Creates a counter as wide as the place. Its height is always the same.
    static CurrencyPill& Create(std::string name, RectTransform& parent, ::Currency currency, const UiPlace& place);

    ::Currency Currency = ::Currency::Damla;
    Ref<UiButton> PlusButton;
    Ref<RectTransform> IconTarget; // the counter's icon, where the icons of rewards land

    void Hold(int value);
    void AddHeld(float amount); // adds to the held amount; does nothing unless the counter is held
    void Release();             // ends Hold: the counter counts to the amount in the wallet
    double Shown() const { return shown; }

    void Update() override;

private:
    void ShowAmount();
    void OnWalletChanged(int before, int now);

    Ref<Label> label;
    Ref<UiFloatIcon> floater;
    // Displayed amount, and the held amount (-1: follows the wallet). A float would be too coarse for millions.
    double shown = 0, held = -1;
    int written = 0; // the amount that the label shows
    UiSpring bump{1};
};
