/*
 * Runs rewarded advertisements, one at a time, from the request to the player's reward. Start
 * connects the provider's events once. Show either refuses at once or fills the shared state and
 * hands over to the provider, whose finish event leads to OnFinished; that clears the state,
 * counts the advertisement and calls the caller's function with the outcome. Granting a reward is
 * a separate call, and Tick keeps asking for new advertisements in the meantime.
 */
#include "game/ads/AdService.h"

#include "engine/app/Device.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "game/ads/MockAdOverlay.h"
#include "game/ads/provider/Ads.h"
#include "game/ads/provider/MockAds.h"
#include "game/diagnostics/Analytics.h"
#include "game/online/GameConfig.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Music.h"
#include "game/ui/UiToasts.h"

#include <array>
#include <fmt/format.h>
#include <utility>

Event<> AdService::Changed;

namespace {
constexpr float ReloadSeconds = 15;
constexpr float FastAdSeconds = 1.5f;
constexpr float MusicLevel = 0.15f;
// Longest advertisement, and how long the music takes to fade in again afterwards, in seconds.
constexpr float LongestAd = 3600, MusicReturns = 0.8f;

// Placement and Done belong to the running advertisement: Show fills them when it sets Busy, and
// OnFinished empties them again.
struct State {
    bool Started = false, Disabled = false;
    bool Busy = false;
    std::string Placement; // where the current advertisement was started, see AdPlacement
    std::function<void(AdOutcome)> Done;
    float ReloadTimer = 0; // seconds since the provider was last asked to load an advertisement
} state;
// Stands below Changed and state because statics in one file are constructed in order, and
// ResetStatics uses both.
const Statics::Entry reset{&AdService::ResetStatics};

// The names are indexed by the enumerator's value without a range check, so their order and number
// must match AdOutcome. They also go to the analytics.
std::string_view NameOf(AdOutcome outcome) {
    constexpr std::array Names{"rewarded", "skipped", "notready", "failed", "disabled"};
    return Names[static_cast<std::size_t>(outcome)];
}
std::string_view NameOf(AdsStatus status) {
    constexpr std::array Names{"NotStarted", "Initializing", "Ready", "Unavailable"};
    return Names[static_cast<std::size_t>(status)];
}

// Today's number of advertisements watched for a placement. Resets the counts when a new day has begun.
int& CountOf(PlayerProfile& profile, std::string_view placement) {
    constexpr std::int64_t SecondsADay = 86400;
    // Whole days by integer division: 86399 seconds are day 0, 86400 are day 1. Even a mere query
    // through UsedToday can therefore reset the counts in the profile.
    if (const int today = static_cast<int>(GuestAccount::Now() / SecondsADay); profile.AdDay != today) {
        profile.AdDay = today;
        profile.AdKristalCount = profile.AdDoubleCount = 0;
    }
    // Every placement other than FreeKristal shares the second count. The reference points into
    // the profile, so CountWatched can raise the count through it.
    return placement == AdPlacement::FreeKristal ? profile.AdKristalCount : profile.AdDoubleCount;
}

void CountWatched(std::string_view placement) {
    PlayerProfile* profile = GuestAccount::Current();
    if (!profile) return;
    CountUp(CountOf(*profile, placement));
    CountUp(profile->AdsWatched);
    GuestAccount::Persist();
}

// Rewarded and Disabled show nothing here. Refused requests don't come this way, as Refusal shows
// its own messages.
void Tell(AdOutcome outcome) {
    if (outcome == AdOutcome::Skipped) UiToasts::ShowKey("ads.skipped", ToastKind::Warning);
    if (outcome == AdOutcome::NotReady || outcome == AdOutcome::Failed)
        UiToasts::ShowKey("ads.failed", ToastKind::Error);
}

// Called by the provider when an advertisement has ended. Ignored if none is showing.
void OnFinished(AdOutcome outcome) {
    // Clearing Busy first makes a second report of the same advertisement harmless, for instance
    // when the provider reports an end and then throws inside Show.
    if (!std::exchange(state.Busy, false)) return;
    Music::Duck(1, MusicReturns);
    const std::string placement = std::exchange(state.Placement, {});
    // Moved out before the call below, so that the function may start the next advertisement
    // without its new state being overwritten.
    const auto done = std::exchange(state.Done, {});
    Analytics::Ad(placement, NameOf(outcome));
    Tell(outcome);
    const GuestAccount::Batch batch; // saves the daily count of advertisements and the reward together
    // Counted before Changed is raised, so that listeners already see the new daily count.
    if (outcome == AdOutcome::Rewarded) CountWatched(placement);
    AdService::Changed();
    // Comes last but within the lifetime of batch, so a reward that is granted in here is saved
    // along with the count.
    if (done) done(outcome);
}

AdsOptions OptionsOfPlayer() {
    AdsOptions options;
    options.AppKeyAndroid = GameConfig::AdsAppKeyAndroid();
    options.AppKeyIos = GameConfig::AdsAppKeyIos();
    options.RewardedAdUnitId = GameConfig::AdsRewardedUnit();
    options.UserId = Privacy::PlayerHash();
    options.PersonalizedAds = Privacy::PersonalizedAds();
    options.TestMode = Device::Facts().IsDevelopmentBuild;
    options.MockFail = CommandLine::Has("-adsfail");
    if (CommandLine::Has("-adsfast")) options.MockSeconds = FastAdSeconds;
    return options;
}

// Returns why no advertisement can be shown now, or none if one can.
std::optional<AdOutcome> Refusal(std::string_view placement) {
    // Comes first because the provider is used further down without a null check. A reached cap
    // also counts as Disabled, but with a message for the player.
    if (!state.Started || AdService::Disabled() || !Ads::Started()) return AdOutcome::Disabled;
    if (state.Busy) return AdOutcome::NotReady;
    if (AdService::CapReached(placement)) {
        UiToasts::ShowKey("ads.cap_reached", ToastKind::Warning);
        return AdOutcome::Disabled;
    }
    if (!Ads::RewardedReady()) {
        // Asks for an advertisement right away instead of waiting for Tick, so a later attempt may
        // succeed.
        Ads::Provider()->LoadRewarded();
        UiToasts::ShowKey("ads.not_ready");
        return AdOutcome::NotReady;
    }
    return std::nullopt;
}
} // namespace

void AdService::Start() {
    // A second call would add all the handlers again and report each event twice.
    if (std::exchange(state.Started, true)) return;
    state.Disabled = CommandLine::Has("-noads");
    if (state.Disabled) return Log::Info("[Quorbel] Reklamlar kapalı (-noads).");
    Ads::Changed.Add([] { Changed(); });
    Privacy::Changed.Add([] {
        // Passes on a choice made while the game runs; OptionsOfPlayer only covers the one at the
        // start.
        if (IAdsProvider* provider = Ads::Provider()) provider->SetConsent(Privacy::PersonalizedAds());
    });
    Ads::Start(OptionsOfPlayer(), !Device::Facts().IsMobile || CommandLine::Has("-mockads"));
    // The provider is fetched after Ads::Start, and its events can only be connected from here on.
    IAdsProvider& provider = *Ads::Provider();
    provider.RewardedFinished.Add([](std::string_view, AdOutcome outcome) { OnFinished(outcome); });
    if (auto* mock = dynamic_cast<MockAds*>(&provider))
        mock->ShowRequested.Add([mock](std::string_view) { MockAdOverlay::Open(mock); });
    Log::Info(fmt::format("[Quorbel] Reklam sağlayıcısı: {} ({})", provider.Name(), NameOf(provider.Status())));
}

void AdService::Tick(float dt) {
    if (!state.Started || Disabled() || !Ads::Started()) return;
    state.ReloadTimer += dt;
    if (state.ReloadTimer <= ReloadSeconds) return;
    // Set to 0 rather than reduced by ReloadSeconds, so a single frame of 40 seconds leads to one
    // request, not two.
    state.ReloadTimer = 0;
    Ads::Provider()->LoadRewarded();
}

bool AdService::Started() { return state.Started; }
// The configuration is asked on each call, so it can turn advertisements off or on after Start.
bool AdService::Disabled() { return state.Disabled || !GameConfig::AdsEnabled(); }
bool AdService::Busy() { return state.Busy; }
bool AdService::Ready() { return state.Started && !Disabled() && !state.Busy && Ads::RewardedReady(); }

// Unlike Ready, this doesn't need a loaded advertisement, so an offer can be visible while one is
// still loading. Show then answers NotReady.
bool AdService::CanOffer(std::string_view placement) {
    return state.Started && !Disabled() && GuestAccount::HasProfile() && !CapReached(placement) && !state.Busy
           && Ads::Status() != AdsStatus::Unavailable;
}

int AdService::UsedToday(std::string_view placement) {
    PlayerProfile* profile = GuestAccount::Current();
    return profile ? CountOf(*profile, placement) : 0;
}

int AdService::DailyCap(std::string_view placement) {
    return placement == AdPlacement::FreeKristal ? GameConfig::AdsFreeKristalDaily() : GameConfig::AdsDoubleDaily();
}

// With a cap of 3, the third advertisement is still allowed and the fourth is not. A cap of 0
// turns the placement off.
bool AdService::CapReached(std::string_view placement) { return UsedToday(placement) >= DailyCap(placement); }
int AdService::FreeKristalAmount() { return GameConfig::AdsFreeKristal(); }

void AdService::Show(std::string_view placement, std::function<void(AdOutcome)> done) {
    if (const std::optional<AdOutcome> refusal = Refusal(placement)) {
        if (done) done(*refusal);
        return;
    }
    // The state must be complete before ShowRewarded, since OnFinished ignores any report that
    // arrives while Busy is false.
    state.Busy = true;
    state.Placement = placement;
    state.Done = std::move(done);
    Music::Duck(MusicLevel, LongestAd); // keep the music quiet until the advertisement ends
    Changed();
    Analytics::Track("ad_start", {{"placement", placement}});
    try {
        Ads::Provider()->ShowRewarded(placement);
    } catch (const std::exception& error) {
        Ads::Warn(error.what());
        // Without this, Busy would stay set after an exception: further requests would be refused,
        // the music would stay quiet and done would never be called.
        OnFinished(AdOutcome::Failed);
    }
}

// Doesn't look at the outcome or the cap; call it only for an advertisement that ended as
// Rewarded.
int AdService::GrantFreeKristal() {
    const int amount = FreeKristalAmount();
    PlayerWallet::Add(Price::Kristal(amount));
    GuestAccount::Persist();
    Analytics::Track("ad_reward", {{"placement", AdPlacement::FreeKristal}, {"kristal", amount}});
    return amount;
}

void AdService::GrantDouble(const std::shared_ptr<MatchReward>& reward) {
    // A match reward that is already marked as doubled is left alone, so a repeated call has no
    // effect on it.
    if (!reward || reward->Doubled) return;
    MatchRewards::Double(reward);
    Analytics::Track("ad_reward",
                     {{"placement", AdPlacement::DoubleRewards}, {"damla", reward->Damla}, {"xp", reward->Xp}});
}

bool AdService::IsMock() { return Ads::IsMock(); }
std::string_view AdService::ProviderName() { return Ads::ProviderName(); }
AdsStatus AdService::Status() { return Ads::Status(); }

void AdService::ResetStatics() {
    // Drops a waiting Done without calling it.
    state = {};
    Changed.Clear();
}
