/*
 * Photographs the norble collection, a merge, two hatchings and finally the abilities in a match.
 * The tour drives the real pages through their own methods and hands each reveal to SnapRevealed,
 * which must finish before the next page or reveal is started. The match part comes last and uses
 * FireAbilities once the countdown is over.
 */
#include "game/core/Match.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/menu/MainMenu.h"
#include "game/player/PlayerWallet.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/reveals/MergeSequence.h"
#include "game/screens/shop/ShopPage.h"

namespace {
Task<> SnapRevealed(Tour& tour) {
    // The wait also ends when there is no reveal at all, so a merge or hatching that didn't start
    // can't hold up the tour.
    co_await Tour::WaitFor("the new creature",
                           [] { return !NorbleReveal::Current() || NorbleReveal::Current()->ShowingResult(); });
    co_await tour.Snap(0.9f);
    // Asked again, because the reveal may have closed during the picture's delay.
    if (NorbleReveal* reveal = NorbleReveal::Current()) reveal->Back();
    co_await RealSeconds(0.8f);
}

// All norbles use their abilities at once, aimed at the centre of the arena.
void FireAbilities() {
    const Match* match = Tour::Director().Matches().Current();
    for (NorbleBody* body : match ? match->Norbles : NorbleList()) {
        // A norble exactly at the centre is skipped, since a vector of length zero can't be
        // normalized.
        if (body->State != NorbleState::Active || !body->Ability || glm::length(body->Position) <= 0) continue;
        // Recharging comes first, so that an ability still cooling down can fire too. The negated
        // position points from the norble to the centre: at (3, 0) the aim is (-1, 0).
        body->Ability->Recharge();
        body->TryAbility(-glm::normalize(body->Position));
    }
}
} // namespace

// The norble collection: collecting, merging and hatching, and the norbles' abilities.
Task<> Tours::Collection(Tour tour) {
    MainMenu& menu = Tour::Menu();
    co_await RealSeconds(3.2f);
    co_await Tour::ClearToasts();
    co_await tour.Snap(0);

    auto* norbles = menu.OpenPage<NorblesPage>();
    co_await tour.Snap(1.8f);
    for (const char* name : {"jelly", "lava", "ink"}) {
        if (norbles) norbles->ShowClass(name);
        co_await tour.Snap(1.1f);
    }
    if (norbles) norbles->ShowClass("jelly");
    co_await RealSeconds(0.4f);
    MergeSequence::Play(*NorbleClasses::Find("jelly"));
    co_await tour.Snap(1.75f);
    co_await SnapRevealed(tour);
    if (norbles) norbles->ShowColors();
    co_await tour.Snap(0.9f);
    co_await Tour::ClosePage();

    // The balances are set before the shop opens, so its pictures don't depend on what the player
    // owned.
    PlayerWallet::Set(Currency::Kristal, 400);
    PlayerWallet::Set(Currency::Damla, 3000);
    if (auto* shop = menu.OpenPage<ShopPage>()) {
        co_await tour.Snap(1.5f);
        shop->ShowTab(ShopPage::EggsTab);
        co_await tour.Snap(0.9f);
        shop->Hatch(*NorbleClasses::FindEgg("legend"));
        co_await tour.Snap(2.2f);
        co_await tour.Snap(1.45f);
        co_await SnapRevealed(tour);
        shop->ShowTab(ShopPage::FeaturedTab);
        co_await RealSeconds(0.6f);
        // Hatching may yield nothing; then no sequence is played and SnapRevealed goes on without
        // a reveal.
        if (const auto gift = NorbleCollection::Hatch(NorbleClasses::DailyChest())) HatchSequence::Play(*gift);
        co_await SnapRevealed(tour);
        co_await Tour::ClosePage();
    }

    co_await Tour::EnterMatch();
    co_await Tour::PassCountdown();
    co_await RealSeconds(0.7f);
    FireAbilities();
    co_await tour.Snap(0.32f);
    co_await tour.Snap(0.6f);
    co_await tour.End();
}
