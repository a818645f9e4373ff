/*
 * Plays egg and merge reveals on a simulated screen and checks when their phases change, what they
 * cost and what they report. Time moves only through the stage, so each test alternates between
 * running it for some seconds and tapping, calling the current reveal directly or looking at it.
 * The reveal on screen is reached through NorbleReveal::Current(), which is null again once it has
 * closed. Results arrive in a list shared by the test and its callbacks, so the list's size tells
 * how often a reveal reported its end.
 */
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/reveals/MergeSequence.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

namespace {
constexpr Vec2 Beside{60, 450}; // a point on the dimmed background, beside everything else

// The button spans the whole page, so a tap that the reveal fails to catch is counted wherever it
// lands.
struct Reveals : testing::Test {
    Reveals() {
        // A button below the reveal, to notice taps that get through.
        UiButton& below = Ui::CreateButton("Below", UiStage::Page(), {{}, UiArt::Red}, {.Size = {1600, 900}});
        below.Clicked = [this] { ++hitsBelow; };
        PlayerWallet::Set(Currency::Damla, 5000);
    }

    // The id must name an existing egg, because the pointer is dereferenced unchecked.
    static const EggDef& Egg(std::string_view id) { return *NorbleClasses::FindEgg(id); }
    // The egg is hatched and paid for before the reveal starts; the reveal only shows a result
    // that is already settled. If nothing could be hatched, value() throws and the test fails.
    HatchSequence& Hatch(const EggDef& egg, HatchSequence::Again again = {}) {
        return HatchSequence::Play(NorbleCollection::Hatch(&egg).value(), std::move(again),
                                   [this](const HatchResult& result) { done.push_back(result); });
    }
    // Null means either that no reveal is open or that it has no such child. A test that expects
    // null therefore has to know which of the two it is looking at.
    static SceneObject* Find(const std::string& path) {
        return NorbleReveal::Current() ? NorbleReveal::Current()->Stage().Object().Find(path) : nullptr;
    }
    // Sets the number of level 1 copies rather than adding to it, so giving 2 and later 3 leaves
    // 3, not 5.
    static void Give(std::string_view id, int copies) {
        NorbleCollection::GetOrAdd(*GuestAccount::Current(), id).Counts[0] = copies;
    }

    ScreenPlayer stage;
    int hitsBelow = 0;
    std::vector<HatchResult> done;
};
} // namespace

TEST_F(Reveals, EggHatchesByItselfAndSoonerWhenTapped) {
    HatchSequence& egg = Hatch(Egg("common"));
    // This adds up to 3.85 seconds, when the egg is still cracking. The next 0.35 seconds lead to
    // 4.2, by which time it must have burst.
    stage.Run(0.75f + 1.1f + 2 * 0.85f + 0.3f);
    EXPECT_EQ(egg.CurrentPhase(), HatchSequence::Phase::Crack);
    stage.Run(0.35f);
    EXPECT_EQ(egg.CurrentPhase(), HatchSequence::Phase::Burst);
    stage.Run(2);
    ASSERT_TRUE(egg.ShowingResult());
    stage.Tap(*Find("Buttons/Ok"));
    stage.Run(0.5f);
    EXPECT_FALSE(NorbleReveal::Current());
    ASSERT_EQ(done.size(), 1u);

    HatchSequence& tapped = Hatch(Egg("common"));
    stage.Tap(Beside); // ignored, because the egg is still appearing
    EXPECT_EQ(tapped.CurrentPhase(), HatchSequence::Phase::Intro);
    stage.Run(0.3f);
    // Without taps the egg is still cracking after 3.85 seconds. With six taps it must have burst
    // half a second later, so each tap has to shorten the wait.
    for (int tap = 0; tap < 6; ++tap) stage.Tap(Beside);
    stage.Run(0.5f);
    EXPECT_EQ(tapped.CurrentPhase(), HatchSequence::Phase::Burst);
    EXPECT_EQ(hitsBelow, 0);
}

TEST_F(Reveals, AnotherEggCostsTheShownPriceOnceDespiteManyTaps) {
    const EggDef& egg = Egg("common");
    const auto again = [&egg] { return NorbleCollection::Hatch(&egg); };
    Hatch(egg, again);
    NorbleReveal::Current()->Back();
    stage.Run(6);
    // Read after the first egg was paid for, so the difference below is the price of the second
    // one alone.
    const int before = PlayerWallet::Damla(), price = NorbleCollection::DealPrice(egg).Amount;
    // The position is taken once, because the button disappears with the old reveal and looking it
    // up again during the taps would give null.
    const Vec2 button = UiStage::MiddleOf(*Find("Buttons/Again"));
    for (int tap = 0; tap < 12; ++tap) stage.Tap(button); // keeps tapping while the next egg replaces the old one
    stage.Run(0.1f);
    EXPECT_EQ(PlayerWallet::Damla(), before - price);
    // Only the first egg has reported; the second is still playing, as the next lines check.
    EXPECT_EQ(done.size(), 1u);
    ASSERT_TRUE(NorbleReveal::Current());
    EXPECT_FALSE(NorbleReveal::Current()->ShowingResult());
    EXPECT_EQ(hitsBelow, 0);
}

TEST_F(Reveals, APriceThatChangedOvernightIsShownFirst) {
    const EggDef& egg = *NorbleCollection::DealEgg();
    PlayerWallet::Set(egg.PriceCurrency, 5000);
    int asked = 0;
    // Returns no result, so nothing is hatched or paid and only the number of requests is counted.
    Hatch(egg, [&]() -> std::optional<HatchResult> {
        ++asked;
        return std::nullopt;
    });
    stage.Run(6);
    const auto label = [] { return Find("Buttons/Again")->Get<UiButton>()->Label->Text(); };
    const std::string cheap = label();
    // 86,400,000 milliseconds are one day, after which the deal that gave the cheap price is over.
    Clock::FreezeUtc(Clock::UtcMilliseconds() + std::int64_t{86'400'000});
    ASSERT_NE(NorbleCollection::DealPrice(egg).Amount, 0);
    // This tap must only replace the outdated price on the button. The second tap, made with the
    // new price in view, is the one that asks for an egg.
    stage.Tap(*Find("Buttons/Again"));
    EXPECT_EQ(asked, 0);
    EXPECT_EQ(label(), PlayerWallet::Format(egg.PriceAmount));
    EXPECT_NE(label(), cheap);
    stage.Tap(*Find("Buttons/Again"));
    EXPECT_EQ(asked, 1);
}

TEST_F(Reveals, BackKeySkipsAheadAndAMatchEndsItSilently) {
    HatchSequence& egg = Hatch(Egg("rare"));
    stage.Run(0.9f);
    // Each call skips one step of the cracking, as a tap would.
    for (int crack = 0; crack < 3; ++crack) egg.Back();
    stage.Run(0.5f);
    egg.Back();
    EXPECT_TRUE(egg.ShowingResult());
    stage.Run(1);
    EXPECT_FALSE(Find("Top")); // the halves of the egg must be removed, not just hidden
    // The first call closes the result and the second arrives while it is closing. The end must
    // still be reported once.
    egg.Back();
    egg.Back();
    stage.Run(0.5f);
    EXPECT_EQ(done.size(), 1u);

    const Camera& island = SceneObject::Create("Island").Add<Camera>();
    Hatch(Egg("rare"));
    stage.Run(1);
    EXPECT_FALSE(island.IsActive()); // the reveal covers it completely
    // Closing at once gives the screen back without reporting a result, so the count stays at the
    // 1 from the first egg.
    NorbleReveal::CloseImmediate();
    EXPECT_EQ(Camera::Main(), &island);
    stage.Run(1);
    EXPECT_FALSE(NorbleReveal::Current());
    EXPECT_EQ(done.size(), 1u);
}

TEST_F(Reveals, HoldBackToastsUntilTheyEnd) {
    Hatch(Egg("common"));
    EXPECT_TRUE(UiToasts::Held());
    NorbleReveal::Current()->Close({});
    // No time has run since Close, so toasts are let go when closing begins and not when its
    // animation is over.
    EXPECT_FALSE(UiToasts::Held());
    stage.Run(1);
    Hatch(Egg("common"));
    EXPECT_TRUE(UiToasts::Held());
    NorbleReveal::CloseImmediate();
    stage.Run(0.1f);
    EXPECT_FALSE(UiToasts::Held());
}

TEST_F(Reveals, AHatchedCreatureCanBePlayedAtOnce) {
    // The result is built by hand, so the creature is known in advance and nothing is paid.
    const HatchResult found{.Egg = NorbleClasses::DailyChest(),
                            .Class = NorbleClasses::Find("lava"),
                            .IsNew = true,
                            .Copies = 1,
                            .Level = 1,
                            .Damla = 50};
    Give("lava", 1);
    HatchSequence::Play(found, [&] { return std::optional(found); });
    stage.Run(6);
    // No button for another one appears, although a callback for it was passed.
    EXPECT_FALSE(Find("Buttons/Again"));
    stage.Tap(*Find("Buttons/Use"));
    EXPECT_EQ(PlayerLook::StyleId(), "lava");
    stage.Run(0.5f);
    EXPECT_FALSE(NorbleReveal::Current());

    HatchSequence::Play(found);
    stage.Run(6);
    EXPECT_FALSE(Find("Buttons/Use")); // the player already uses this creature
}

TEST_F(Reveals, ThreeCopiesBecomeOneOfTheNextLevel) {
    const NorbleClassDef& chrome = *NorbleClasses::Find("chrome");
    Give("chrome", 2);
    // Two copies are too few. The call must then report failure and open nothing.
    EXPECT_FALSE(MergeSequence::Play(chrome));
    EXPECT_FALSE(NorbleReveal::Current());

    Give("chrome", 3);
    int level = 0;
    ASSERT_TRUE(MergeSequence::Play(chrome, [&](const MergeResult& result) { level = result.ToLevel; }));
    EXPECT_EQ(NorbleCollection::LevelOf("chrome"), 2); // saved before the player sees it
    stage.Run(1.35f + 1 + 1);
    ASSERT_TRUE(NorbleReveal::Current()->ShowingResult());
    EXPECT_FALSE(Find("Copy0"));
    EXPECT_EQ(Find("Stars/Star1")->Get<Image>()->Tint(), Color::White);
    stage.Tap(*Find("Ok"));
    stage.Run(0.5f);
    EXPECT_EQ(level, 2);
}

// A reward that contains an egg ends only after the egg was opened.
TEST_F(Reveals, CelebrationWaitsForTheEgg) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    const RewardDef::Granted granted = RewardDef::Egg("common").Grant();
    bool over = false;
    ProgressionUi::Celebrate(&menu, granted, Vec2(0.0f), [&] { over = true; });
    // Long enough for the egg to show its result, but nobody has closed it yet, so the celebration
    // has to be waiting still.
    stage.Run(6);
    EXPECT_FALSE(over);
    ASSERT_TRUE(NorbleReveal::Current());
    NorbleReveal::Current()->Back();
    stage.Run(0.5f);
    EXPECT_TRUE(over);
}
