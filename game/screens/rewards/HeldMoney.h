#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/player/Price.h"
#include "game/scene/sound/Sfx.h"

#include <memory>

class CurrencyPill;
class MainMenu;

// Money that the wallet has already, and that the player has yet to see coming. Its counter stays at the amount from
// before until the last one lets go of this: flights and reveals that are cut short free it as well.
//     HeldMoney::Hold(menu, {Currency::Damla, 35})->Fly(menu, from, 8);
class HeldMoney : public std::enable_shared_from_this<HeldMoney> {
public:
    static std::shared_ptr<HeldMoney> Hold(const MainMenu& menu, Price gain);
    ~HeldMoney();
    HeldMoney(const HeldMoney&) = delete;
    HeldMoney& operator=(const HeldMoney&) = delete;

    // The point is one of the menu's layer for flights. Every piece that lands adds its share, and may be heard.
    void Fly(const MainMenu& menu, Vec2 from, int pieces, SfxId sound = SfxId::None);

private:
    HeldMoney(CurrencyPill& pill, Price gain);

    Ref<CurrencyPill> pill;
    Price gain;
};
