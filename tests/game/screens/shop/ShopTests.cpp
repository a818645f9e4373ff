/*
 * Plays a player who spends money in the shop, claims gifts, dresses up and follows the
 * tournament, and compares the screen with the saved profile. Most tests open a page, tap through
 * it by object path, answer the question that pops up and then look at both the wallet and the
 * page. The wallet changes at once, while the counters on the home screen may be held back until a
 * reveal is over, so they are compared only after some time has run. The clock is frozen, and
 * tests set it forward by whole days to see deals and gifts change.
 */
#include "engine/base/Clock.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "game/backend/rest/ApiClient.h"
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomePlaces.h"
#include "game/menu/home/HomeScreen.h"
#include "game/online/TournamentFeed.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiTabs.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
// Milliseconds; the same time as in ScreenPlayer.
constexpr std::int64_t Noon = (std::int64_t{20740} * 24 + 12) * 3600 * 1000;
// Adding this to Noon leads to the same time on the next day, far from midnight on either side.
constexpr std::int64_t Day = std::int64_t{24} * 3600 * 1000;

// A player with some money, on the pages where it can be spent.
struct SpendingOnScreen : testing::Test {
    SpendingOnScreen() {
        PlayerWallet::Set(Currency::Damla, 5000);
        PlayerWallet::Set(Currency::Kristal, 500);
        menu.Show(true);
    }

    // The cast is unchecked and relies on Open having made the shop the current page.
    ShopPage& Shop(ShopPage::Tab tab) {
        ShopPage::Open(menu, tab);
        stage.Run(1);
        return *static_cast<ShopPage*>(menu.CurrentPage());
    }
    // For objects that must exist. Use Shows for those that may be missing, because this one
    // dereferences the result unchecked.
    SceneObject& Find(const std::string& path) { return *menu.CurrentPage()->Object().Find("Frame/" + path); }
    // A missing object and a hidden one both count as not shown, so a page is free to do either.
    bool Shows(const std::string& path) {
        const SceneObject* found = menu.CurrentPage()->Object().Find("Frame/" + path);
        return found && found->IsActive();
    }
    void Tap(const std::string& path) {
        // The object is looked up at the moment of the tap, so the path must exist by then; the
        // half second after it lets the page react.
        stage.Tap(Find(path));
        stage.Run(0.5f);
    }
    // Answers yes, which is the right button.
    void Answer() {
        // A failed ASSERT leaves only this helper, and the test itself goes on.
        ASSERT_TRUE(UiPopups::Top());
        stage.Tap(*UiPopups::Top()->Object().FindDeep("Button1"));
        stage.Run(0.5f);
    }
    void LeaveReveal() {
        ASSERT_TRUE(NorbleReveal::Current());
        // At most 40 taps, or about 12 seconds, so that a reveal that gets stuck fails the test
        // instead of hanging it.
        for (int tap = 0; tap < 40 && !NorbleReveal::Current()->ShowingResult(); ++tap) {
            NorbleReveal::Current()->OnTap();
            stage.Run(0.3f);
        }
        stage.Run(1);
        NorbleReveal::Current()->Back();
        // Leaves time for the reveal to close and for rewards to fly to their counters.
        stage.Run(4);
        EXPECT_FALSE(NorbleReveal::Current());
    }
    // Waits until the counters have stopped moving. The small tolerance is there because they
    // count in fractions.
    void ExpectCountersToBeRight() {
        stage.Run(3);
        for (const Currency currency : {Currency::Damla, Currency::Kristal})
            EXPECT_NEAR(menu.Home().PillOf(currency).Shown(), PlayerWallet::Get(currency), 0.1f);
    }

    ScreenPlayer stage;
    // Has to stay below the stage, which must exist before the menu is created. The constructor
    // body then runs after both.
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
};
} // namespace

TEST_F(SpendingOnScreen, NamesPricesWithTheRightPlural) {
    Loc::SetLanguage("ru", false);
    // Russian has three forms for whole numbers: 51 ends in 1 and takes the singular, 52 ends in 2
    // and takes the form for a few, and 300 takes the form for many.
    EXPECT_EQ(Purchase::TextOf(Price::Kristal(51)), "51 кристалл");
    EXPECT_EQ(Purchase::TextOf(Price::Kristal(52)), "52 кристалла");
    EXPECT_EQ(Purchase::TextOf(Price::Damla(300)), "300 капель");
}

TEST_F(SpendingOnScreen, TabsCanBeOpenedByNumber) {
    ShopPage& shop = Shop(ShopPage::EggsTab);
    const UiTabs& tabs = *Find("Tabs").Get<UiTabs>();
    EXPECT_EQ(tabs.Selected(), 2);
    shop.ShowTab(1); // ignored, because no tab has this number
    EXPECT_EQ(tabs.Selected(), 2);
    shop.ShowTab(ShopPage::CurrencyTab);
    // The numbers of the tabs have a gap at 1, so they must not be taken for positions.
    EXPECT_EQ(tabs.Selected(), 3);
}

TEST_F(SpendingOnScreen, GiftOpensOnceADay) {
    Shop(ShopPage::FeaturedTab);
    const int before = PlayerWallet::Damla();
    Tap("Featured/Chest/Open");
    ASSERT_TRUE(NorbleReveal::Current());
    EXPECT_GT(PlayerWallet::Damla(), before);
    // The gift is already in the wallet, but the counter is held at the old number until the
    // reveal is over.
    EXPECT_EQ(menu.Home().PillOf(Currency::Damla).Shown(), before) << "its drops have yet to fly";
    LeaveReveal();
    ExpectCountersToBeRight();
    EXPECT_FALSE(Shows("Featured/Chest/Open"));
    EXPECT_TRUE(Shows("Featured/Chest/Wait"));
    // On the next day the open page has to offer the gift again by itself, without being reopened.
    Clock::FreezeUtc(Noon + Day);
    stage.Run(1.5f);
    EXPECT_TRUE(Shows("Featured/Chest/Open"));
}

TEST_F(SpendingOnScreen, CountersAreReleasedWhenAMatchEndsTheReveal) {
    Shop(ShopPage::FeaturedTab);
    Tap("Featured/Chest/Open");
    // Ends the reveal before its drops could fly, which is the moment when a counter could stay
    // held forever. After hiding and showing the menu, both counters must match the wallet.
    NorbleReveal::CloseImmediate();
    menu.Hide();
    stage.Run(1);
    menu.Show(true);
    ExpectCountersToBeRight();
}

TEST_F(SpendingOnScreen, AnEggHasThePriceInTheQuestion) {
    Shop(ShopPage::FeaturedTab);
    const EggDef& egg = *NorbleCollection::DealEgg();
    // Egg and deal are remembered before the clock moves, because the next day has another deal.
    const Price deal = NorbleCollection::DealPrice(egg);
    const std::string card = "Featured/Egg_" + egg.Id;
    // The two prices must differ, or the test could not tell which of them was paid.
    ASSERT_LT(deal.Amount, egg.PriceAmount);
    const int before = PlayerWallet::Get(deal.Currency);
    Tap(card + "/Buy");
    // The day changes while the question is still open with the deal's price in it.
    Clock::FreezeUtc(Noon + Day);
    // This yes was given to a price that is no longer valid, so nothing may be paid. A new
    // question follows, and the second yes pays the full price.
    Answer();
    EXPECT_EQ(PlayerWallet::Get(deal.Currency), before) << "the deal was yesterday's: it asks again";
    EXPECT_FALSE(NorbleReveal::Current());
    Answer();
    EXPECT_EQ(PlayerWallet::Get(deal.Currency), before - egg.PriceAmount);
    LeaveReveal();
    EXPECT_FALSE(Shows(card + "/Deal"));
    EXPECT_FALSE(Shows(card + "/Badge"));
    EXPECT_FALSE(Shows("Featured/Copy/Badge"));
    ExpectCountersToBeRight();
}

TEST_F(SpendingOnScreen, PacksArePaidAndCreditedInOneSave) {
    PlayerWallet::Set(Currency::Kristal, 100);
    Shop(ShopPage::CurrencyTab);
    int saves = 0;
    // The listener refers to a local variable, so it has to be removed before the test ends.
    // Removing it right after the purchase also keeps later saves out of the count.
    const int listener = GuestAccount::Saved.Add([&] { ++saves; });
    Tap("Currency/Section_shop.damla_packs/Pack1/Buy");
    Answer();
    GuestAccount::Saved.Remove(listener);
    // The pack costs 65 crystals and brings 1500 drops: 100 - 65 = 35 and 5000 + 1500 = 6500.
    EXPECT_EQ(PlayerWallet::Kristal(), 35);
    EXPECT_EQ(PlayerWallet::Damla(), 6500);
    // With a single save, no saved profile can have the crystals gone but the drops missing.
    EXPECT_EQ(saves, 1);
    ExpectCountersToBeRight();

    // The 35 crystals left do not cover the 65 needed, so a different popup appears, and its yes
    // leads to the tab with currency.
    Tap("Currency/Section_shop.damla_packs/Pack1/Buy");
    ASSERT_TRUE(UiPopups::Top());
    EXPECT_EQ(UiPopups::Top()->Object().Name(), "NotEnough");
    Answer();
    EXPECT_EQ(PlayerWallet::Kristal(), 35);
    EXPECT_EQ(Find("Tabs").Get<UiTabs>()->Selected(), 3);
}

TEST_F(SpendingOnScreen, ABoughtCopyCountsTowardTheMerge) {
    Shop(ShopPage::FeaturedTab);
    const NorbleClassDef& def = NorbleCollection::CopyOfTheDay();
    // Both numbers are read before the purchase. Only level 1 copies are counted, because that is
    // the level a bought copy has.
    const int copies = NorbleCollection::CountAt(def.Id, 1), before = PlayerWallet::Damla();
    Tap("Featured/Copy/Buy");
    Answer();
    EXPECT_EQ(NorbleCollection::CountAt(def.Id, 1), copies + 1);
    EXPECT_EQ(PlayerWallet::Damla(), before - NorbleClasses::Config().CopyPriceOf(def.Rarity).Amount);
}

TEST_F(SpendingOnScreen, ItemsCanBeTriedOnBeforeBuying) {
    const CosmeticDef& item = *PlayerCosmetics::Showcase().front();
    // The item may cost either currency, so the one it needs is filled up.
    PlayerWallet::Set(item.Price.Currency, 5000);
    Shop(ShopPage::CosmeticsTab);
    const std::string card = "Showcase/Item_" + item.Id;
    Tap(card + "/Try");
    // Trying on opens another page. The checked cast gives null if the shop is still the current
    // one.
    const auto* wardrobe = dynamic_cast<WardrobePage*>(menu.CurrentPage());
    ASSERT_TRUE(wardrobe);
    // The preview wears the item, but trying it on must not give it to the player.
    EXPECT_EQ(wardrobe->PreviewLook().Get(item.Slot), item.Id);
    EXPECT_FALSE(PlayerCosmetics::Owns(&item));
    menu.ClosePage();
    Shop(ShopPage::CosmeticsTab);

    // Asked before buying, so the expected balance rests on the price that was valid at that
    // moment.
    const int price = PlayerCosmetics::PriceOf(item).Amount;
    Tap(card + "/Buy");
    Answer();
    // A bought item is put on right away, without a visit to the wardrobe.
    EXPECT_TRUE(PlayerCosmetics::IsEquipped(item));
    EXPECT_EQ(PlayerWallet::Get(item.Price.Currency), 5000 - price);
    EXPECT_TRUE(Shows(card + "/Owned"));
    EXPECT_FALSE(Shows(card + "/Buy"));
}

TEST_F(SpendingOnScreen, ItemsCanBePutOnAndTakenOff) {
    const CosmeticDef& hat = *CosmeticCatalog::Find("hat.party");
    PlayerCosmetics::Grant(&hat, true);
    WardrobePage& page = *menu.OpenPage<WardrobePage>();
    stage.Run(1.5f);
    // Opening the wardrobe is not enough to make the hat lose its mark as new; it has to be
    // selected first.
    EXPECT_TRUE(PlayerCosmetics::IsNew(hat));
    page.ShowItem(&hat);
    stage.Run(0.5f);
    EXPECT_FALSE(PlayerCosmetics::IsNew(hat));
    Tap("Panel/Info/Wear");
    EXPECT_TRUE(PlayerCosmetics::IsEquipped(hat));
    // A hat that is on offers a button to remove it instead of the note that it is worn.
    EXPECT_FALSE(Shows("Panel/Info/Worn"));
    Tap("Panel/Info/Remove");
    EXPECT_FALSE(PlayerCosmetics::IsEquipped(hat));
    EXPECT_TRUE(Shows("Panel/Info/Worn")) << "nothing is what is worn";

    page.ShowSlot(CosmeticSlot::Eyes); // creatures always have eyes, so there is no button to remove them
    stage.Run(0.5f);
    EXPECT_TRUE(Shows("Panel/Info/Worn"));
    EXPECT_FALSE(Shows("Panel/Info/Remove"));
    // Rolls many times, because a single random look could consist of owned items by chance. Slots
    // left empty are skipped below.
    for (int roll = 0; roll < 20; ++roll) stage.Tap(*page.Object().FindDeep("Random"));
    for (const CosmeticSlot slot : CosmeticCatalog::Slots)
        if (const std::string worn = PlayerCosmetics::Equipped(slot); !worn.empty())
            EXPECT_TRUE(PlayerCosmetics::Owns(worn)) << worn;
}

// A profile may arrive from the cloud while a page is open. The page must then look as if it was opened again.
TEST_F(SpendingOnScreen, PagesShowTheProfileThatComesFromAnotherDevice) {
    // Puts the parent's name in front of each text, so that a difference tells where on the screen
    // it is.
    const auto texts = [this] {
        std::vector<Label*> labels;
        menu.Object().Collect(labels, false);
        std::vector<std::string> all;
        for (const Label* label : labels) all.push_back(label->Object().Parent()->Name() + ": " + label->Text());
        return all;
    };
    // Runs before the first copy is made, so that whatever it sets up is part of both profiles.
    Progression::Init();
    // A copy, not a reference: the lines below change the current profile.
    const PlayerProfile before = *GuestAccount::Current();
    Price gift;
    DailyRewards::TryClaim(gift);
    GuestAccount::Current()->ChestDay = DailyRewards::Today();
    for (const CosmeticDef* item : PlayerCosmetics::Showcase()) PlayerCosmetics::Grant(item, true);
    SeasonPass::AddPoints(100);
    PlayerStats::Count(Stat::Matches, 30);
    // Changes the states in place, so every daily challenge is complete in the second profile.
    for (ChallengeState& state : Challenges::Of(ChallengePeriod::Daily)) state.Progress = state.Target;
    const PlayerProfile after = *GuestAccount::Current();
    for (const HomePlace place : {HomePlace::Events, HomePlace::Challenges, HomePlace::Season, HomePlace::Shop,
                                  HomePlace::Norbles, HomePlace::Wardrobe}) {
        // Each page starts from the old profile again, because the round before ended with the new
        // one.
        GuestAccount::Replace(before);
        HomePlaces::Open(menu, place);
        stage.Run(3);
        // The profile changes under the open page. What it shows after settling is then compared
        // with the same page opened afresh.
        GuestAccount::Replace(after);
        stage.Run(8);
        const std::vector<std::string> followed = texts();
        menu.ClosePage();
        stage.Run(1);
        HomePlaces::Open(menu, place);
        // As long as the wait above, so that both lists are taken after all counting has ended.
        stage.Run(8);
        EXPECT_EQ(followed, texts()) << menu.AuditState();
        menu.ClosePage();
        stage.Run(1);
    }
}

TEST_F(SpendingOnScreen, CalendarGivesOneGiftADay) {
    menu.OpenPage<EventsPage>();
    stage.Run(1);
    // Eight days for seven rewards: day 7 gives 7 % 7 + 1 = 1, so the calendar has to begin again
    // at its first card.
    for (int day = 0; day < 8; ++day) {
        Clock::FreezeUtc(Noon + day * Day);
        stage.Run(0.1f); // until the page has noticed the new day
        const std::string card = "Daily/Day" + std::to_string(day % 7 + 1);
        EXPECT_TRUE(Shows(card + "/Today")) << day;
        const Price gift = DailyRewards::Rewards[static_cast<std::size_t>(day % 7)];
        const int before = PlayerWallet::Get(gift.Currency);
        Tap("Daily/Claim");
        EXPECT_TRUE(Shows("Daily/Sparkles")) << "they outlive the button";
        EXPECT_EQ(PlayerWallet::Get(gift.Currency), before + gift.Amount);
        EXPECT_TRUE(Shows(card + "/Card/Claimed"));
        EXPECT_TRUE(Shows("Daily/Next"));
        // The button is gone after the claim, so a second gift on the same day is not on offer.
        EXPECT_FALSE(Shows("Daily/Claim"));
        ExpectCountersToBeRight();
    }
    menu.ClosePage();
    stage.Run(1);
    EXPECT_TRUE(menu.IsHome());
}

TEST_F(SpendingOnScreen, TheOnlineTournamentReplacesTheOneAgainstBots) {
    std::string schedule = "{}";
    ApiClient::Configure("http://api.test", false);
    // The answer refers to the local schedule, so changing that string changes what the next
    // request gets.
    HttpClient::AnswerWith([&](const HttpRequest&) { return Finished(HttpAnswer{200, schedule}); });
    menu.OpenPage<EventsPage>();
    stage.Run(1);
    EXPECT_TRUE(Shows("Teaser"));
    EXPECT_FALSE(Shows("Tournament"));

    const auto about = [&] { return Find("Tournament/Card/Desc").Get<Label>()->Text(); };
    // The text gives the interval in steps: 3 minutes are called 5, up to 90 they stay minutes,
    // and longer ones become whole hours, so 150 minutes are 2 hours.
    for (const auto& [minutes, said] :
         {std::pair(3, "5 minutes"), {30, "30 minutes"}, {90, "90 minutes"}, {150, "2 hours"}, {180, "3 hours"}}) {
        // Doubled braces stand for single ones in the result; only the lone pair is replaced by
        // the minutes.
        schedule =
            fmt::format(R"({{"next":{{"id":"b","startsIn":600}},"everyMin":{},"prize":{{"kristal":60}}}})", minutes);
        TournamentFeed::Refresh(true);
        stage.Run(1);
        EXPECT_THAT(about(), testing::HasSubstr(said));
    }
    EXPECT_FALSE(Shows("Teaser"));
    // The card as a whole and its own button must both lead to the tournament page.
    Tap("Tournament");
    EXPECT_EQ(menu.CurrentPage()->Object().Name(), "TournamentPage");
    menu.ClosePage();
    stage.Run(1);
    Tap("Tournament/Card/Play");
    EXPECT_EQ(menu.CurrentPage()->Object().Name(), "TournamentPage");
    // Takes the answer away while the schedule it refers to still exists.
    HttpClient::AnswerWith({});
}
