/*
 * Plays the rewards of a match on the home screen, one step after another. Begin creates the
 * object below the menu and starts Run, a coroutine that holds the counters back, shows a banner
 * and sends icons flying from it to the counters. The counters go up as these icons land.
 * Afterwards Run releases the counters, reports completed challenges, shows the level popups and
 * destroys the object. End breaks the show off early and does its own tidying up.
 */
#include "game/menu/RewardShow.h"

#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomeScreen.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/screens/progress/LevelUpPopup.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/RewardBanner.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/art/UiIcons.h"

#include <algorithm>

RewardShow& RewardShow::Begin(MainMenu& menu, std::shared_ptr<MatchReward> reward) {
    RewardShow& show = SceneObject::Create("RewardShow", &menu.Object()).Add<RewardShow>();
    show.menu = menu;
    show.reward = std::move(reward);
    // Run uses the menu and the reward from its first line, so both must be set before this.
    show.Run().Detach();
    return show;
}

// Removes what the show may have left on the screen and releases the counters, which would
// otherwise stay held. Unlike Run, it does not touch MatchRewards::Unshown.
void RewardShow::End() {
    RewardFlight::ClearAll(menu->FlightLayer());
    if (popup) popup->Close();
    Home().ReleaseCounters();
    Object().Destroy();
}

HomeScreen& RewardShow::Home() const { return menu->Home(); }

Task<> RewardShow::Run() {
    // Comes before the first pause, so that the home screen does not give away the new totals
    // ahead of the flights.
    Home().HoldCounters(*reward);
    co_await RealSeconds(0.55f);
    if (LobbyStage* lobby = menu->Lobby(); lobby && reward->Won) lobby->Confetti();
    banner = RewardBanner::Show(menu->FlightLayer(), *reward);
    co_await RealSeconds(0.75f);
    FlyDamla();
    // A reward without Kristal skips the pause as well, so the XP stars follow 0.35 s after the
    // drops.
    if (reward->Kristal > 0) {
        co_await RealSeconds(0.25f);
        FlyKristal();
    }
    co_await RealSeconds(0.35f);
    FlyXp();
    if (reward->SeasonPoints > 0) {
        co_await RealSeconds(0.3f);
        FlySeasonPoints();
    }
    // Waits until the counters have finished.
    co_await RealSeconds(2.2f + 0.45f * static_cast<float>(reward->Levels.size()));
    if (banner) banner->Dismiss();
    Home().ReleaseCounters();
    TellOfChallenges();
    co_await ShowLevels();
    // Clears the reward once all of it has been shown, unless another one has taken its place in
    // the meantime.
    if (MatchRewards::Unshown == reward) MatchRewards::Unshown = nullptr;
    Object().Destroy();
}

void RewardShow::FlyDamla() {
    CurrencyPill& pill = Home().PillOf(Currency::Damla);
    // One drop for every 6 Damla, but 5 to 12 in all. For 100 Damla, 12 drops fly and each adds
    // 8.33 to the pill, which makes 100 together.
    const int count = std::clamp(reward->Damla / 6, 5, 12);
    const float share = static_cast<float>(reward->Damla) / static_cast<float>(count);
    RewardFlight::Launch(menu->FlightLayer(), {UiIcons::Get(UiIcon::Drop), count, 58}, banner->DamlaPoint(),
                         *pill.IconTarget, [pill = Ref(pill), share, landed = 0]() mutable {
                             ++landed;
                             pill->AddHeld(share);
                             Haptics::Selection();
                             Sfx::Play(SfxId::Coin, 0.85f, 1 + 0.035f * static_cast<float>(landed));
                         });
}

void RewardShow::FlyKristal() {
    CurrencyPill& pill = Home().PillOf(Currency::Kristal);
    // One gem for each Kristal up to 6; beyond that, each gem counts for more: 9 Kristal make 6
    // gems of 1.5.
    const int count = std::clamp(reward->Kristal, 1, 6);
    const float share = static_cast<float>(reward->Kristal) / static_cast<float>(count);
    RewardFlight::Launch(menu->FlightLayer(), {UiIcons::Get(UiIcon::Gem), count, 54}, banner->KristalPoint(),
                         *pill.IconTarget, [pill = Ref(pill), share, landed = 0]() mutable {
                             // Counted before the sound plays, so the first gem uses 1.05 and the
                             // sixth 1.3.
                             ++landed;
                             pill->AddHeld(share);
                             Sfx::Play(SfxId::Gem, 0.8f, 1 + 0.05f * static_cast<float>(landed));
                         });
}

// Lets stars fly to the XP counter, which starts to count when the first one lands.
void RewardShow::FlyXp() {
    ProfileChip& chip = Home().Profile();
    // Each level gained adds 0.45 s, here and in the pause in Run, which therefore stays longer
    // than the count: with two levels, 2.0 s against 3.1 s.
    const float seconds = 1.1f + 0.45f * static_cast<float>(reward->Levels.size());
    RewardFlight::Launch(menu->FlightLayer(), {UiArt::Star(), 7, 52}, banner->XpPoint(), chip.XpTarget(),
                         [chip = Ref(chip), seconds, before = reward->XpBefore, first = true]() mutable {
                             if (std::exchange(first, false)) chip->AnimateFrom(before, seconds);
                             Sfx::Play(SfxId::Xp, 0.7f, Sfx::Vary(90));
                         });
}

void RewardShow::FlySeasonPoints() {
    SeasonBanner& season = Home().Season();
    // 40 points make 5 tickets. The number is just for show: the tickets carry no share, and the
    // first to land starts the banner's animation, which lasts 1.7 s for two new tiers.
    const int count = std::clamp(reward->SeasonPoints / 8, 3, 7);
    const float seconds = 0.9f + 0.4f * static_cast<float>(reward->SeasonTierAfter - reward->SeasonTierBefore);
    RewardFlight::Launch(menu->FlightLayer(), {UiIcons::Get(UiIcon::Ticket), count, 50}, banner->SeasonPoint(),
                         *season.IconTarget,
                         [season = Ref(season), seconds, before = reward->SeasonPointsBefore, first = true]() mutable {
                             if (std::exchange(first, false)) season->AnimateFrom(before, seconds);
                         });
}

void RewardShow::TellOfChallenges() const {
    // Completed challenges whose definition is not found are passed over without a message.
    for (const ChallengeState& done : Challenges::TakeCompleted())
        if (const ChallengeDef* challenge = Challenges::Find(done.Id))
            UiToasts::ShowKey("challenges.completed", ToastKind::Success,
                              {Loc::Format(challenge->NameKey(), {done.Target})});
}

Task<> RewardShow::ShowLevels() {
    constexpr float Glad = 1.5f, Between = 0.2f; // seconds for which the hero cheers, and between two popups
    for (const LevelReward& level : reward->Levels) {
        // The reference becomes null when the popup is gone, which ends the wait below and lets
        // the next level follow. End uses the same field to close a popup that is still open.
        popup = LevelUpPopup::Open(level);
        if (LobbyStage* lobby = menu->Lobby()) {
            lobby->Confetti();
            lobby->Celebrate(Glad);
        }
        while (popup) co_await NextFrame();
        co_await RealSeconds(Between);
    }
}
