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

// What the player owns of a currency. It counts toward the wallet instead of jumping. While a reward that the wallet
// already has flies home, it is held at the amount from before, and every piece that lands adds its share.
class CurrencyPill final : public Component {
public:
    static constexpr float Height = 54; // layout units

    // As wide as the place; the height is always the same.
    static CurrencyPill& Create(std::string name, RectTransform& parent, ::Currency currency, const UiPlace& place);

    ::Currency Currency = ::Currency::Damla;
    Ref<UiButton> PlusButton;
    Ref<RectTransform> IconTarget; // where flights land

    void Hold(int value);
    void AddHeld(float amount); // nothing while it isn't held
    void Release();             // it counts on to what the wallet holds
    double Shown() const { return shown; }

    void Update() override;

private:
    void ShowAmount();
    void OnWalletChanged(int before, int now);

    Ref<Label> label;
    Ref<UiFloatIcon> floater;
    double shown = 0, held = -1; // below 0: it follows the wallet. A float stands still shortly before ten million
    int written = 0;             // on the label
    UiSpring bump{1};
};
