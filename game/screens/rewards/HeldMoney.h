#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/player/Price.h"
#include "game/scene/sound/Sfx.h"

#include <memory>

class CurrencyPill;
class MainMenu;

// Keeps a currency counter at the old amount after a reward, until the reward's icons have flown to it. The counter is
// released when the last reference to this object is gone, so a flight or reveal that is cut short releases it too.
//     HeldMoney::Hold(menu, {Currency::Damla, 35})->Fly(menu, from, 8);
class HeldMoney : public std::enable_shared_from_this<HeldMoney> {
public:
    static std::shared_ptr<HeldMoney> Hold(const MainMenu& menu, Price gain);
    ~HeldMoney();
    HeldMoney(const HeldMoney&) = delete;
    HeldMoney& operator=(const HeldMoney&) = delete;

    // Starts icons at a point of the menu's flight layer. Each one that lands adds its share and plays the sound.
    void Fly(const MainMenu& menu, Vec2 from, int pieces, SfxId sound = SfxId::None);

private:
    HeldMoney(CurrencyPill& pill, Price gain);

    Ref<CurrencyPill> pill;
    Price gain;
};
