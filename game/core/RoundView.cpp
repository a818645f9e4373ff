#include "game/core/RoundView.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/scene/CameraRig.h"
#include "game/scene/CrownDisplay.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MatchFeedback.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <cmath>

namespace {
constexpr float MusicFade = 0.6f; // time to fade between music tracks, in seconds

HudView noHud;
CameraRig noRig;

std::string ResultTitle(const RoundManager& round, bool won) {
    const NorbleBody* winner = round.Winner();
    if (round.Game().Scoring() == MinigameScoring::Team) {
        if (!winner) return Loc::Get("results.draw");
        if (won) return Loc::Get("results.team_won");
        return Loc::Format("results.team_winner", {Loc::ToUpper(Loc::Get(round.Game().TeamNameKey(winner->Team)))});
    }
    if (won) return Loc::Get("results.crown_yours");
    if (!winner) return Loc::Get("results.draw");
    return Loc::Format("results.winner", {Loc::ToUpper(winner->DisplayName())});
}

std::string ResultSubtitle(const RoundManager& round, bool won, int placement) {
    const Minigame& game = round.Game();
    std::string text;
    if (game.Scoring() == MinigameScoring::Team)
        text = Loc::Format("results.team_score", {Loc::Get(game.TeamNameKey(0)), game.TeamScore(0), game.TeamScore(1),
                                                  Loc::Get(game.TeamNameKey(1))});
    else if (won)
        text = Loc::Format("results.champion", {LocKey{game.TitleKey()}});
    else
        text = Loc::Format("results.placement", {Loc::Ordinal(placement), static_cast<int>(round.Norbles().size())});
    if (const auto line = game.ResultLine(*round.Player())) text += "\n" + *line;
    return text;
}
} // namespace

RoundView::RoundView(const RoundManager& shown, HudView* hud, CameraRig* rig)
    : Hud(hud ? *hud : noHud), Rig(rig ? *rig : noRig), round(shown) {}
RoundView::~RoundView() = default;

void RoundView::RemoveCrowns() {
    for (const Ref<CrownDisplay>& crown : crowns)
        if (crown) crown->Object().Destroy();
    crowns.clear();
}

void RoundView::Clear() {
    RemoveCrowns();
    ScreenFx::SetDanger(0);
    if (musicBefore) Music::Play(*musicBefore, MusicFade);
    musicBefore.reset();
    FxKit::Clear();
}

void RoundView::ShowStart() {
    Minigame& game = round.Game();
    shownDigit = -1;
    Hud.SetTitleKey(game.TitleKey());
    Hud.SetTimerVisible(game.RoundDuration() > 0 || game.TimerOverride() >= 0);
    Hud.HideResults();
    Hud.ShowSpectate(false);
    Hud.ClearFeed();
    Hud.Scores().Configure(game, round.Norbles(), round.Player());
    Hud.ShowObjective(game.ObjectiveKey(), game.ObjectiveIcon());
    game.FrameCamera(Rig, true);
}

void RoundView::ShowCountdown() {
    const int digit = static_cast<int>(std::ceil(round.CountdownTime - round.PhaseTime()));
    if (digit <= 0 || digit == shownDigit) return;
    shownDigit = digit;
    Hud.ShowMessage(std::to_string(digit), 0.85f, Color::White);
    if (!round.Replica) Sfx::Play(SfxId::Count, 0.8f, digit == 1 ? 1.12f : 1);
}

void RoundView::ShowGo() {
    Hud.ShowMessageKey("round.go", 1, HudView::AccentColor);
    Hud.HideObjective(2.2f);
    Hud.HideTitle(0.6f);
    if (!round.Replica) Sfx::Play(SfxId::Go);
}

void RoundView::ShowTimeUp() {
    struct Message {
        std::string_view Key;
        float Seconds;
        Color Tone;
        SfxId Sound;
    };
    const Message messages[] = {{"round.sudden_death", 1.6f, HudView::DangerColor, SfxId::SuddenDeath},
                                {"round.overtime", 1.6f, HudView::WarningColor, SfxId::Overtime},
                                {"round.time_up", 1.4f, HudView::WarningColor, SfxId::TimeUp}};
    const Message& message = messages[static_cast<int>(round.LastTimeUpAction())];
    const std::string own = round.Game().TimeUpMessageKey();
    Hud.ShowMessageKey(own.empty() ? message.Key : own, message.Seconds, message.Tone);
    if (round.Replica) return;

    Sfx::Play(message.Sound);
    if (round.LastTimeUpAction() != TimeUpAction::SuddenDeath) return;
    musicBefore = Music::Current();
    Music::Play(MusicTrack::Final, MusicFade);
    ScreenFx::SetDanger(0.45f);
    ScreenFx::Punch(0.8f);
}

std::string RoundView::FeedLine(const NorbleBody& norble, std::string_view youKey, std::string_view otherKey) {
    if (otherKey.empty())
        return norble.IsPlayer ? Loc::Get("feed.you_fell") : Loc::Format("feed.fell", {norble.DisplayName()});
    if (norble.IsPlayer && !youKey.empty()) return Loc::Get(youKey);
    return Loc::Format(otherKey, {norble.DisplayName()});
}

void RoundView::ShowElimination(NorbleBody& norble, std::string_view feedLine) {
    Hud.AddFeed(feedLine);
    Rig.Shake(0.2f);
    MatchFeedback::Eliminated(norble, norble.IsPlayer);
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    if (round.IsPlaying() && round.AliveCount() > 1) Hud.ShowEliminated();
}

void RoundView::ShowFall(NorbleBody& norble) {
    MatchFeedback::Fell(norble, norble.IsPlayer);
    Hud.AddFeed(FeedLine(norble, {}, {}));
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    Rig.Shake(0.15f);
}

void RoundView::ShowRespawn(const NorbleBody& norble) {
    Sfx::PlayAt(SfxId::Respawn, Ground::ToWorld(norble.Position, 0.5f), norble.IsPlayer ? 0.9f : 0.5f, Sfx::Vary(60));
}

void RoundView::ShowEnding(bool playerWon) {
    const NorbleList& winners = round.Winners();
    const bool alone = winners.size() == 1;
    Vec2 middle{0.0f};
    int standing = 0;
    for (NorbleBody* winner : winners) {
        if (!winner->Collides()) continue;
        if (winner->Visual) crowns.push_back(CrownDisplay::Spawn(*winner));
        FxKit::Confetti(Ground::ToWorld(winner->Position), alone ? 4 : 2.5f, alone ? 160 : 70);
        middle += winner->Position;
        ++standing;
    }
    if (!round.Game().EndShot(Rig, winners) && standing > 0) {
        const Vec3 point = Ground::ToWorld(middle / static_cast<float>(standing), 0.5f);
        if (standing == 1)
            Rig.FrameBelowMessage(point);
        else
            Rig.Focus(point, 15);
    }

    const bool draw = round.Game().Scoring() == MinigameScoring::Team && winners.empty();
    Hud.EndPlay();
    Hud.ShowSpectate(false);
    Hud.ShowMessageKey(playerWon ? "round.you_won" : draw ? "results.draw" : "round.over", 1.4f, HudView::AccentColor);
    Sfx::Play(SfxId::RoundOver);
    Music::Duck(0.35f, 5);
    ScreenFx::SetDanger(0);
    if (!playerWon) return;
    Haptics::Impact(true);
    ScreenFx::Flash({1, 0.92f, 0.55f}, 0.4f, 0.5f);
}

void RoundView::ShowResults(int placement, bool playerWon) {
    const NorbleBody* player = round.Player();
    Sfx::Play(playerWon ? SfxId::Win : SfxId::Lose);
    if (playerWon) {
        Haptics::Play(Haptics::Kind::Success);
        if (player->Collides()) FxKit::Confetti(Ground::ToWorld(player->Position), 5, 120);
    }
    if (!round.ShowResultCard || !player) return;
    // The round as the results card shows it. May become null: the card can stay on screen after the round is
    // destroyed.
    const Ref<const RoundManager> shown(&round);
    Hud.ShowResults(
        [shown, playerWon] { return shown ? ResultTitle(*shown, playerWon) : std::string(); },
        [shown, playerWon, placement] { return shown ? ResultSubtitle(*shown, playerWon, placement) : std::string(); },
        playerWon);
}

void RoundView::UpdateHud(bool force) {
    Minigame& game = round.Game();
    const float override = game.TimerOverride();
    if (override >= 0) {
        Hud.SetTimerVisible(true);
        Hud.SetTimer(override, round.IsPlaying() && override <= 3.5f);
    } else {
        Hud.SetTimer(round.TimeLeft(), game.RoundDuration() > 0 && round.TimeLeft() <= 10);
    }
    int value = 0, total = 0;
    game.GetCounter(round.Norbles(), value, total);
    Hud.SetRemaining(value, total);

    scoreTimer -= Clock::UnscaledDelta();
    if (!force && scoreTimer > 0) return;
    scoreTimer = round.ScoreRefresh;
    Hud.Scores().Refresh(game, round.Norbles(), round.Eliminated());
}
