#pragma once

#include "engine/base/Event.h"
#include "game/player/Price.h"

#include <string>

enum class UiIcon;

// The player's money: Damla, which players know as drops, and Kristal, which they know as crystals.
namespace PlayerWallet {
inline constexpr int MaxBalance = 9'999'999;

int Get(Currency currency);
inline int Damla() { return Get(Currency::Damla); }
inline int Kristal() { return Get(Currency::Kristal); }
bool CanAfford(Price price);
bool TrySpend(Price price);
void Add(Currency currency, int amount);
inline void Add(Price price) { Add(price.Currency, price.Amount); }
void Set(Currency currency, int value);

UiIcon IconOf(Currency currency);
std::string NameKey(Currency currency);
std::string Format(int amount);     // short form of an amount: "1,250", "2.5M"
std::string FormatGain(int amount); // an amount with its sign: "+1,250"

// Raised when a balance changes; passes the currency, the old and the new balance.
extern Event<Currency, int, int> Changed;
void ResetStatics();
} // namespace PlayerWallet
