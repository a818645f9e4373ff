/*
 * Takes cosmetic items through the menu, the shop, a level reward and a match, with pictures at
 * each stop. On the way it changes the player's balances, owned items and equipped look, and does
 * not put them back. The look has to be equipped before play is pressed, so that the match shows
 * it.
 */
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/screens/progress/LevelUpPopup.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"

// Cosmetic items: tried on in the wardrobe, sold in the shop, won with a level, worn in the menu and in a match.
Task<> Tours::Wardrobe(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);

    // The balances are set and not added to, so the amounts in the pictures do not depend on
    // earlier play.
    PlayerWallet::Set(Currency::Kristal, 400);
    PlayerWallet::Set(Currency::Damla, 3000);
    auto* wardrobe = menu.OpenPage<WardrobePage>();
    co_await tour.Snap(1.8f);
    for (const char* item : {"hat.crown", "hat.propeller", "acc.sunglasses", "eyes.googly", "mouth.shark",
                             "skin.hearts", "skin.rainbow"}) {
        // If the page did not open, the seven pictures are still taken.
        if (wardrobe) wardrobe->ShowItem(CosmeticCatalog::Find(item));
        co_await tour.Snap(1.3f);
    }
    co_await Tour::ClosePage();
    ShopPage::Open(menu, ShopPage::CosmeticsTab);
    co_await tour.Snap(1.6f);
    co_await Tour::ClosePage();
    // Shows the reward for level 10, whatever level the player has reached.
    LevelUpPopup::Open(PlayerLevel::RewardFor(10));
    co_await tour.Snap(1.1f);
    co_await Tour::ClosePopups();

    // Granted before the look below puts them on, so both lists must name the same items.
    for (const char* item : {"hat.wizard", "acc.star_glasses", "skin.stars"})
        PlayerCosmetics::Grant(CosmeticCatalog::Find(item), false);
    PlayerCosmetics::EquipLook({.Hat = "hat.wizard",
                                .Accessory = "acc.star_glasses",
                                .Eyes = "eyes.classic",
                                .Mouth = "mouth.big",
                                .Skin = "skin.stars"});
    co_await RealSeconds(1.4f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);
    menu.PressPlay();
    co_await tour.Snap(1.5f);
    co_await Tour::EnterMatch();
    co_await Tour::PassCountdown();
    co_await tour.Snap(0.4f);
    co_await tour.Snap(0.9f);
    // Throwing the bots out brings the results without playing the whole match.
    Tour::ThrowBotsOut();
    co_await Tour::ReachResults();
    // Hidden only once the results are reached, so that the last picture shows the scene without
    // the HUD.
    Tour::Director().Hud().Hidden = true;
    co_await tour.Snap(1.2f);
    co_await tour.End();
}
