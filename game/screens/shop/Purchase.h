#pragma once

#include "game/player/Price.h"
#include "game/ui/text/Loc.h"

#include <functional>
#include <string>
#include <string_view>

class MainMenu;

// Questions that the player must answer before paying.
namespace Purchase {
struct Offer {
    std::string_view MessageKey; // text key of the question, with the thing and the price as arguments
    LocArg Thing;
    std::string_view ConfirmKey = "shop.buy";
    std::function<::Price()> Price; // returns the current price
    std::function<void()> Pay;
};
// Asks before paying. If the price has changed by the time the player agrees, asks again with the new one.
void Ask(MainMenu& menu, const Offer& offer);
// Tells the player that they can't afford it, and offers to open the shop where the currency is sold.
void NotEnough(MainMenu& menu, Currency currency);

std::string TextOf(Price price);   // "500 Drops"
std::string Discount(int percent); // "-25%"
} // namespace Purchase
