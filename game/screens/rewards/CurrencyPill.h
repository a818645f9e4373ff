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

// Displays how much the player has of a currency, and counts to a new amount instead of jumping. Rewards are credited
// to the wallet before their icons fly to the counter. Until they land, the counter holds the old amount, and each icon
// adds its share.
class CurrencyPill final : public Component {
public:
    static constexpr float Height = 54; // layout units

    // Takes the place's width, but always has the same height.
    static CurrencyPill& Create(std::string name, RectTransform& parent, ::Currency currency, const UiPlace& place);

    ::Currency Currency = ::Currency::Damla;
    Ref<UiButton> PlusButton;
    Ref<RectTransform> IconTarget; // where the icons of rewards land

    void Hold(int value);
    void AddHeld(float amount); // does nothing unless the counter is held
    void Release();             // counts to the amount in the wallet
    double Shown() const { return shown; }

    void Update() override;

private:
    void ShowAmount();
    void OnWalletChanged(int before, int now);

    Ref<Label> label;
    Ref<UiFloatIcon> floater;
    double shown = 0, held = -1; // held: -1 to follow the wallet. A float would be too coarse for millions
    int written = 0;             // the amount on the label
    UiSpring bump{1};
};
