/*
 * Reads and changes the two balances in the current player's profile. TrySpend() and Add() work
 * out a new balance and pass it to Set(), the one place that writes, saves and then raises
 * Changed. Without a profile, balances read as 0 and changes are ignored.
 */
#include "game/player/PlayerWallet.h"

#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/ui/text/Loc.h"

Event<Currency, int, int> PlayerWallet::Changed;

namespace {
// Returns a reference, so Set() can write through it.
int& Balance(PlayerProfile& profile, Currency currency) {
    return currency == Currency::Kristal ? profile.Kristal : profile.Damla;
}

const Statics::Entry reset{&PlayerWallet::ResetStatics};
} // namespace

int PlayerWallet::Get(Currency currency) {
    PlayerProfile* profile = GuestAccount::Current();
    return profile ? std::max(Balance(*profile, currency), 0) : 0;
}

bool PlayerWallet::CanAfford(Price price) { return price.IsFree() || Get(price.Currency) >= price.Amount; }

bool PlayerWallet::TrySpend(Price price) {
    if (price.IsFree()) return true;
    if (!CanAfford(price)) return false;
    // CanAfford() has passed, so the difference can't be negative.
    Set(price.Currency, Get(price.Currency) - price.Amount);
    return true;
}

void PlayerWallet::Add(Currency currency, int amount) {
    // The sum stays between 0 and MaxBalance: 9,999,990 plus 50 gives 9,999,999. A negative amount
    // takes money away, down to 0.
    if (amount != 0) Set(currency, ClampedSum(Get(currency), amount, 0, MaxBalance));
}

// Stores the value as it is; limits are up to the caller.
void PlayerWallet::Set(Currency currency, int value) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    const int before = Balance(*profile, currency);
    if (value == before) return;
    Balance(*profile, currency) = value;
    GuestAccount::Persist();
    Changed(currency, before, value);
}

UiIcon PlayerWallet::IconOf(Currency currency) { return Price{currency}.Icon(); }

std::string PlayerWallet::NameKey(Currency currency) {
    return currency == Currency::Kristal ? "currency.crystals" : "currency.drops";
}

std::string PlayerWallet::Format(int amount) {
    constexpr int Million = 1'000'000;
    if (amount < Million) return Loc::Culture().Show(amount, "N0");
    const float millions = static_cast<float>(amount) / Million;
    // Amounts above MaxBalance lose their decimal: 2,500,000 shows as 2.5M, but 12,000,000 as 12M.
    return Loc::Culture().Show(millions, amount > MaxBalance ? "0" : "0.#") + "M";
}

std::string PlayerWallet::FormatGain(int amount) { return "+" + Format(amount); }

void PlayerWallet::ResetStatics() { Changed.Clear(); }
