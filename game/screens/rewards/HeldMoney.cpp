/*
 * Freezes a currency counter at the balance before a gain and unfreezes it in the destructor. Fly
 * gives the flight's landing callback a shared reference, so the hold lasts at least as long as
 * that callback, even if the caller drops its own reference.
 */
#include "game/screens/rewards/HeldMoney.h"

#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/ui/art/UiIcons.h"

HeldMoney::HeldMoney(CurrencyPill& counter, Price amount) : pill(counter), gain(amount) {
    counter.Hold(PlayerWallet::Get(gain.Currency) - gain.Amount);
}

HeldMoney::~HeldMoney() {
    if (pill) pill->Release();
}

std::shared_ptr<HeldMoney> HeldMoney::Hold(const MainMenu& menu, Price gain) {
    // The constructor is private, so std::make_shared can't call it.
    return std::shared_ptr<HeldMoney>(new HeldMoney(menu.PillOf(gain.Currency), gain));
}

void HeldMoney::Fly(const MainMenu& menu, Vec2 from, int pieces, SfxId sound) {
    constexpr float PieceSize = 56; // layout units
    if (!pill) return;
    // `pieces` must be above zero. Shares can be fractions: 35 in 8 pieces is 4.375 each.
    const float share = static_cast<float>(gain.Amount) / static_cast<float>(pieces);
    RewardFlight::Launch(menu.FlightLayer(), {UiIcons::Get(gain.Icon()), pieces, PieceSize}, from, *pill->IconTarget,
                         [held = shared_from_this(), share, sound, landed = 0]() mutable {
                             if (held->pill) held->pill->AddHeld(share);
                             Sfx::Play(sound, 0.8f, 1 + 0.05f * static_cast<float>(++landed));
                         });
}
