/*
 * Stands between a buy button and the payment. Ask sends players who can't afford the price to
 * NotEnough, and shows the others a question that quotes it. The offer's Pay runs only if the
 * price is still the same when they agree.
 */
#include "game/screens/shop/Purchase.h"

#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/UiArt.h"

#include <fmt/format.h>

void Purchase::Ask(MainMenu& menu, const Offer& offer) {
    const Price price = offer.Price();
    if (!PlayerWallet::CanAfford(price)) return NotEnough(menu, price.Currency);
    UiPopups::Confirm("shop.confirm_title", offer.MessageKey, {offer.Thing, TextOf(price)}, offer.ConfirmKey,
                      [menu = Ref(menu), offer, price] {
                          if (!menu) return;
                          if (offer.Price() == price)
                              offer.Pay();
                          else
                              Ask(*menu, offer);
                      });
}

void Purchase::NotEnough(MainMenu& menu, Currency currency) {
    UiPopup& popup = UiPopup::Open("NotEnough", "shop.not_enough_title", UiArt::Paper, {640, 380}, 90);
    popup.AddMessage(currency == Currency::Kristal ? "shop.not_enough_kristal" : "shop.not_enough_damla");
    popup.AddFooterButtons({{"common.close", UiArt::White, {}},
                            {"shop.get_more", UiArt::Green,
                             [menu = Ref(menu)] {
                                 if (menu) ShopPage::Open(*menu, ShopPage::CurrencyTab);
                             },
                             true, PlayerWallet::IconOf(currency)}});
}

std::string Purchase::TextOf(Price price) {
    return PlayerWallet::Format(price.Amount) + " "
           + Loc::Format(PlayerWallet::NameKey(price.Currency), {price.Amount});
}

std::string Purchase::Discount(int percent) {
    // The pattern is chosen at run time, so it needs fmt::runtime to pass fmt's compile-time
    // check. For 25, Turkish gives "-%25" and other languages "-25%".
    return fmt::format(fmt::runtime(Loc::CurrentCode() == "tr" ? "-%{}" : "-{}%"), percent);
}
