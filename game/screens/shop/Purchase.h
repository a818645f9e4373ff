#pragma once

#include "game/player/Price.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>

class MainMenu;

// Questions that stand before a payment.
namespace Purchase {
struct Offer {
    std::string_view MessageKey; // of the question; its arguments are the thing and the price
    LocArg Thing;
    std::string_view ConfirmKey = "shop.buy";
    std::function<::Price()> Price; // what it costs at this moment
    std::function<void()> Pay;
};
// Nobody pays another price than the one he agreed to: when it has changed since, it asks again.
void Ask(MainMenu& menu, const Offer& offer);
// Leads to where one gets more.
void NotEnough(MainMenu& menu, Currency currency);

std::string TextOf(Price price);   // "500 Drops"
std::string Discount(int percent); // "-25%"
} // namespace Purchase
