/*
 * Tests the path from a request for an ad to its single answer: the service asks a provider, the
 * mock provider opens an overlay, and claiming, leaving or destroying that overlay decides the
 * outcome. The fixture starts the service, moves time on by hand and collects the outcomes. Begin
 * must come before the first request, because it sets the options and waits for an ad. The last
 * tests replace the provider's behaviour or the provider itself.
 */
#include "game/ads/AdService.h"

#include "engine/base/CommandLine.h"
#include "game/ads/MockAdOverlay.h"
#include "game/ads/provider/Ads.h"
#include "game/ads/provider/MockAds.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Music.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>
#include <random>

namespace {
constexpr std::int64_t Day = std::int64_t{24} * 3600 * 1000; // milliseconds

struct WatchingAds : testing::Test {
    void Begin(std::vector<std::string> options = {}) {
        // The program name comes first, as on a real command line.
        options.insert(options.begin(), "quorbel");
        CommandLine::Set(std::move(options));
        AdService::Start();
        stage.Run(1.4f); // until an ad is loaded
    }
    void Show(std::string_view placement = AdPlacement::FreeKristal) {
        AdService::Show(placement, [this](AdOutcome outcome) { outcomes.push_back(outcome); });
    }
    // Sees one ad through: 5.2 seconds bring it to its end, where a claim counts, and the last 1.4
    // seconds give the next ad time to load, as in Begin.
    void Watch() {
        Show();
        stage.Run(5.2f);
        MockAdOverlay::Current()->Claim();
        stage.Run(1.4f);
    }
    void Tap(const char* name) { stage.Tap(*MockAdOverlay::Current()->Object().FindDeep(name)); }

    ScreenPlayer stage;
    // In the order of the answers, not of the requests: a second request during an open ad is
    // answered first.
    std::vector<AdOutcome> outcomes;
};

TEST_F(WatchingAds, PaysForCompleteAdsUpToADailyLimit) {
    Begin();
    for (int number = 1; number <= 3; ++number) {
        ASSERT_TRUE(AdService::CanOffer(AdPlacement::FreeKristal));
        Watch();
        EXPECT_EQ(AdService::UsedToday(AdPlacement::FreeKristal), number);
    }
    EXPECT_FALSE(AdService::CanOffer(AdPlacement::FreeKristal));
    EXPECT_TRUE(AdService::CanOffer(AdPlacement::DoubleRewards));
    // The fourth request of the day is answered at once with Disabled and opens no ad.
    Show();
    EXPECT_EQ(outcomes,
              (std::vector{AdOutcome::Rewarded, AdOutcome::Rewarded, AdOutcome::Rewarded, AdOutcome::Disabled}));
    Clock::FreezeUtc(Clock::UtcMilliseconds() + Day / 2); // the next day begins
    EXPECT_TRUE(AdService::CanOffer(AdPlacement::FreeKristal));
    // A reference into the account, so that it shows later changes and can plant a value.
    int& watched = GuestAccount::Current()->AdsWatched;
    EXPECT_EQ(watched, 3);
    watched = std::numeric_limits<int>::max(); // as in a damaged file
    Watch();
    // The count must stop at the largest int, since one more would overflow.
    EXPECT_EQ(watched, std::numeric_limits<int>::max());
}

TEST_F(WatchingAds, LeavingEarlyAsksFirstAndPaysNothing) {
    Begin({"-adsfast"});
    Show();
    Show(); // ignored, because an ad is already open
    stage.Run(0.6f);
    MockAdOverlay::Current()->Claim(); // claiming before the end of the ad has no effect
    Tap("Install");
    // Tapping the ad's install button neither closes it nor gives an answer.
    EXPECT_TRUE(AdService::Busy());
    Tap("Close");
    ASSERT_TRUE(UiPopups::AnyOpen());
    stage.Run(2); // the ad's time runs out while the question is open
    // This button confirms leaving. The outcome is Skipped even though the ad's time has passed
    // meanwhile.
    UiPopups::Top()->Object().FindDeep("Button1")->Get<UiButton>()->Click();
    stage.Run(1);
    EXPECT_EQ(outcomes, (std::vector{AdOutcome::NotReady, AdOutcome::Skipped}));
    EXPECT_FALSE(MockAdOverlay::IsOpen());
    // An ad left early does not use up one of the day's offers.
    EXPECT_EQ(AdService::UsedToday(AdPlacement::FreeKristal), 0);

    // Time for the next ad to load.
    stage.Run(1);
    Show();
    stage.Run(1.6f);
    Tap("Close"); // the ad is over, so closing it claims the reward
    EXPECT_EQ(outcomes.back(), AdOutcome::Rewarded);
}

TEST_F(WatchingAds, AnswersAtOnceWhenThereIsNothingToShow) {
    Begin({"-adsfail"});
    EXPECT_TRUE(AdService::CanOffer(AdPlacement::FreeKristal)); // an ad may still get loaded
    EXPECT_FALSE(AdService::Ready());
    Show();
    // Service and provider both keep static state, so both are reset before the second start. The
    // outcomes belong to the fixture and survive, which leaves one answer from each start.
    AdService::ResetStatics();
    Ads::ResetStatics();
    Begin({"-noads"});
    EXPECT_FALSE(AdService::CanOffer(AdPlacement::FreeKristal));
    Show();
    EXPECT_EQ(outcomes, (std::vector{AdOutcome::NotReady, AdOutcome::Disabled}));
}

// A provider that answers before the call to show an ad has returned, and then answers again.
TEST_F(WatchingAds, CountsOnlyTheFirstAnswerOfAProvider) {
    Begin();
    auto& provider = dynamic_cast<MockAds&>(*Ads::Provider());
    // Removes the listener that would open the overlay. The new one answers while Show is still
    // running, so the service must be ready for an answer before it calls the provider.
    provider.ShowRequested.Clear();
    provider.ShowRequested.Add([&](std::string_view placement) {
        provider.Finish(true);
        provider.RewardedFinished(placement, AdOutcome::Failed);
    });
    Show();
    EXPECT_EQ(outcomes, std::vector{AdOutcome::Rewarded});
    EXPECT_FALSE(AdService::Busy());
}

TEST_F(WatchingAds, TheNextAdCanStartWhileTheLastOneFades) {
    Begin({"-adsfast"});
    Show();
    stage.Run(1.6f);
    MockAdOverlay& last = *MockAdOverlay::Current();
    last.Claim();
    // Moves only the provider's time on. The stage stands still, so the claimed overlay still
    // exists when the next one opens, and comparing their addresses is meaningful.
    Ads::Tick(2); // the next ad has been loaded
    Show();
    EXPECT_NE(MockAdOverlay::Current(), &last);
    stage.Run(1.6f);
    MockAdOverlay::Current()->Claim();
    EXPECT_EQ(outcomes, (std::vector{AdOutcome::Rewarded, AdOutcome::Rewarded}));
    Ads::Tick(2);
    Show();
    MockAdOverlay::Current()->Object().Destroy(); // as if anything else destroyed the ad
    // An overlay that vanishes without a claim still has to answer, or the service would stay busy
    // for good.
    EXPECT_EQ(outcomes.back(), AdOutcome::Skipped);
    EXPECT_FALSE(AdService::Busy());
}

TEST_F(WatchingAds, MusicStaysLowUntilTheEnd) {
    // Records each change of the music's volume as a level and a time in seconds.
    struct : Music::Output {
        std::vector<std::pair<float, float>> Ducks;
        void Play(MusicTrack, float) override {}
        void Duck(float level, float seconds) override { Ducks.emplace_back(level, seconds); }
        void SetMuffled(bool) override {}
    } music;
    Music::Attach(&music);
    Begin();
    Watch();
    // One call lowers the music for the ad and one restores it. The first asks for more than a
    // minute, far longer than the ad takes, so the music can't come back by itself.
    ASSERT_EQ(music.Ducks.size(), 2u);
    EXPECT_LT(music.Ducks[0].first, 0.5f);
    EXPECT_GT(music.Ducks[0].second, 60);
    EXPECT_EQ(music.Ducks[1].first, 1);
    // The output is a local object, so it must be detached before it goes out of scope.
    Music::Attach(nullptr);
}

TEST_F(WatchingAds, DoublesARewardOnce) {
    Begin();
    const std::shared_ptr<MatchReward> reward = MatchRewards::Grant(1, 8, true);
    // The balance is read after the grant. With a reward of 30, the three calls below may add 30
    // in total, not 60.
    const int paid = reward->Damla, before = PlayerWallet::Damla();
    AdService::GrantDouble(reward);
    AdService::GrantDouble(reward);
    AdService::GrantDouble(nullptr);
    EXPECT_EQ(PlayerWallet::Damla(), before + paid);
}

// Random taps, early exits, claims, back keys, long frames, day changes and provider failures.
TEST_F(WatchingAds, PaysOncePerAdWhateverHappens) {
    Begin({"-adsfast"});
    // A fixed seed makes each run take the same steps, so a failure can be repeated from its step
    // number.
    std::mt19937 random(7);
    const auto number = [&](unsigned below) { return random() % below; };
    // Requests, their answers, kristal granted, complete ads, and complete ads since the last
    // change of day.
    int asked = 0, answered = 0, paid = 0, watched = 0, today = 0;
    const int before = PlayerWallet::Kristal();
    std::int64_t now = Clock::UtcMilliseconds();
    for (int step = 0; step < 10'000; ++step) {
        MockAdOverlay* ad = MockAdOverlay::Current();
        // Of 14 equally likely numbers, two request an ad, five disturb it in some way and the
        // other seven, half of all steps, let a frame pass.
        switch (number(14)) {
        case 0:
        case 1:
            ++asked;
            AdService::Show(AdPlacement::FreeKristal, [&](AdOutcome outcome) {
                ++answered;
                if (outcome != AdOutcome::Rewarded) return;
                ++watched;
                ++today;
                // Adds what the call says it granted, so the final check of the wallet doesn't
                // depend on the size of a reward.
                paid += AdService::GrantFreeKristal();
            });
            break;
        case 2:
            if (ad) ad->Claim();
            break;
        case 3:
            if (ad) ad->PressClose();
            break;
        case 4:
            // An open question is answered with yes half of the time. Otherwise the top popup is
            // closed, which is also tried when there is none.
            if (UiPopup* question = UiPopups::Top(); question && number(2) == 0)
                question->Object().FindDeep("Button1")->Get<UiButton>()->Click();
            else
                UiPopups::CloseTop();
            break;
        case 5:
            // One step in 280 on average, so about 36 changes of day in the whole run.
            if (number(20) == 0) {
                Clock::FreezeUtc(now += Day);
                today = 0;
            }
            break;
        case 6:
            if (number(20) == 0 && ad) ad->Object().Destroy();
            // An answer for a placement that was never requested, which may arrive while a real ad
            // is open.
            if (number(20) == 0) Ads::Provider()->RewardedFinished("nobody's", AdOutcome::Failed);
            break;
        default:
            // A quarter of the frames last 3 seconds, long enough to jump over much of an ad.
            stage.Frame(1, number(4) == 0 ? 3.0f : 0.1f);
        }
        // Each request is answered exactly once, and at most one is still open: after 5 requests
        // there are 5 answers, or 4 while the service is busy.
        ASSERT_EQ(answered + (AdService::Busy() ? 1 : 0), asked) << step;
        ASSERT_EQ(AdService::UsedToday(AdPlacement::FreeKristal), today) << step;
    }
    // Ends an ad that is still open, so that the last request gets its answer too.
    if (MockAdOverlay* ad = MockAdOverlay::Current()) ad->Object().Destroy();
    stage.Run(1);
    EXPECT_FALSE(AdService::Busy());
    EXPECT_EQ(answered, asked);
    // Makes sure that the run really completed ads; without any, the sums would agree trivially.
    EXPECT_GT(watched, 20);
    EXPECT_EQ(PlayerWallet::Kristal(), before + paid);
    EXPECT_EQ(GuestAccount::Current()->AdsWatched, watched);
}

TEST(AdsProvider, IsRealOnlyWithAnAppKey) {
    const UiStage stage;
    // Static, because a local class can't use the function's ordinary variables. It is set in a
    // separate statement, so that a repeated run of the test begins with true again.
    static bool isBroken;
    isBroken = true;
    // Fails when it is created, started or shut down, yet claims to have an ad ready.
    struct Broken final : IAdsProvider {
        Broken() {
            if (isBroken) throw std::runtime_error("no network library");
        }
        std::string_view Name() const override { return "Real"; }
        bool IsMock() const override { return false; }
        AdsStatus Status() const override { return AdsStatus::Unavailable; }
        bool RewardedReady() const override { return true; }
        void Initialize(const AdsOptions&) override { throw std::runtime_error("refused"); }
        void LoadRewarded() override {}
        void ShowRewarded(std::string_view) override {}
        void SetConsent(bool) override {}
        void Tick(float) override {}
        void Shutdown() override { throw std::runtime_error("never began"); }
    };
    const auto start = [](std::string key, bool forceMock) {
        Ads::ResetStatics();
        Ads::Start({.AppKeyIos = std::move(key)}, forceMock);
        return std::string(Ads::ProviderName());
    };
    // The factory runs at each start and not here, so changing the flag between starts takes
    // effect.
    Ads::RegisterProvider([] { return std::make_unique<Broken>(); });
    EXPECT_EQ(start("key", false), "MockAds"); // the real provider could not be created
    isBroken = false;
    EXPECT_EQ(start("", false), "MockAds");
    EXPECT_EQ(start("key", true), "MockAds");
    // The real provider stays in place although its initialization throws.
    EXPECT_EQ(start("key", false), "Real");
    EXPECT_FALSE(Ads::RewardedReady()); // whatever the real provider reports
    // Takes the broken provider away again, so that later starts don't create it.
    Ads::RegisterProvider({});
}
} // namespace
