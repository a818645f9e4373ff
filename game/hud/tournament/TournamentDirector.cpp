#include "game/hud/tournament/TournamentDirector.h"

#include "engine/base/Log.h"
#include "game/core/InputBridge.h"
#include "game/core/Match.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/online/TournamentFeed.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Music.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Durations in seconds.
constexpr float StandingsWait = 5, PlayerOutWait = 6; // time on the standings, if the player does not press Continue
constexpr float KeyDelay = 0.8f; // key presses before this are ignored: they were still meant for the round
constexpr float RouletteHold = 1.9f, RoundHold = 1.4f;
} // namespace

TournamentDirector::TournamentDirector(SceneObject& parent, Tournament& tournament, HudView& hud)
    : tournament(tournament), hud(hud), overlay(TournamentOverlay::Create(parent)) {
    overlay->Continue = [this] { Skip(); };
    overlay->Leave = [this] {
        if (Leave) Leave();
    };
}

TournamentDirector::~TournamentDirector() {
    if (overlay) overlay->Object().Destroy();
}

void TournamentDirector::Note(const std::string& step) const {
    if (Trace) Trace(step);
}

void TournamentDirector::Skip() { skipped = true; }

bool TournamentDirector::RewardsAtStake() const {
    return !reward && state != TournamentState::Podium && state != TournamentState::Aborted;
}

void TournamentDirector::Enter(TournamentState entered, const std::string& step) {
    state = entered;
    time = 0;
    skipped = false;
    if (state != TournamentState::Round) hud.Hidden = true;
    Note(step);
}

void TournamentDirector::Begin() {
    overlay->ShowStandings(tournament, StandingsMode::Intro);
    Enter(TournamentState::Intro, "intro");
}

void TournamentDirector::Abort() {
    tournament.Forfeit();
    state = TournamentState::Aborted;
}

void TournamentDirector::Tick(float dt) {
    if (state == TournamentState::Aborted) return;
    overlay->Tick(dt);
    switch (state) {
    case TournamentState::Roulette:
        if (overlay->SinceLanding() >= RouletteHold) PlayRound();
        break;
    case TournamentState::Round:
        WatchRound(dt);
        break;
    case TournamentState::Podium:
    case TournamentState::Aborted:
        break;
    default:
        if (IsWaitOver(dt)) GoOn();
    }
}

bool TournamentDirector::IsWaitOver(float dt) {
    const float most = state == TournamentState::PlayerOut ? PlayerOutWait : StandingsWait;
    time += dt;
    overlay->ShowWait(Clamp01(time / most), std::max(most - time, 0.0f));
    const bool pressed = time > KeyDelay && InputBridge::ConfirmPressed();
    if (!skipped && !pressed && time < most) return false;
    if (state == TournamentState::PlayerOut)
        Note(fmt::format("player out screen done ({})", skipped || pressed ? "tap" : "auto"));
    else
        Note(fmt::format("  continued ({}, {:.1f} s)", skipped ? "button" : pressed ? "tap" : "auto", time));
    return true;
}

void TournamentDirector::GoOn() {
    if (state == TournamentState::PlayerOut) {
        spectating = true;
        UiToasts::ShowKey("tournament.spectating_toast");
    }
    if (!tournament.Finished()) return DrawGame();
    Enter(TournamentState::Podium, "podium");
    if (ShowPodium) ShowPodium();
}

void TournamentDirector::DrawGame() {
    game = next ? *next : tournament.DrawGame();
    next.reset();
    overlay->ShowRoulette(tournament, game);
    Enter(TournamentState::Roulette,
          fmt::format("roulette {} -> {}", tournament.RoundNumber(), ModeCatalog::Of(game).Name));
}

void TournamentDirector::PlayRound() {
    const bool playerPlays = tournament.Player().Alive() && !spectating;
    round = StartRound ? StartRound(game, playerPlays) : nullptr;
    Enter(TournamentState::Round,
          fmt::format("round {} starts ({})", tournament.RoundNumber(), ModeCatalog::Of(game).Name));
    overlay->Hide();
    if (round) SetUpHud(playerPlays);
}

void TournamentDirector::SetUpHud(bool playerPlays) const {
    const TournamentStage& stage = tournament.Stage();
    const int number = tournament.RoundNumber(), count = Tournament::RoundCount();
    hud.SetTournamentRound(number, count, stage.IsFinal());
    Music::Play(stage.IsFinal() ? MusicTrack::Final : MusicTrack::Arena, 0.8f);
    hud.SetObjectiveNote([isFinal = stage.IsFinal(), leavers = std::max(tournament.AliveCount() - stage.Survivors, 0)] {
        return isFinal ? Loc::Get("tournament.note_final") : Loc::Format("tournament.note_out", {leavers});
    });
    hud.SetEliminatedKey("tournament.out_of_round");
    hud.SetControlsVisible(playerPlays);
    if (playerPlays) return hud.SetSpectateMode("tournament.wait_round", false);
    hud.SetAbility(nullptr);
    hud.SetSpectateMode([number, count] { return Loc::Format("tournament.spectating_bar", {number, count}); }, false);
    hud.ShowSpectate(true);
}

void TournamentDirector::WatchRound(float dt) {
    if (!round) {
        Log::Error("[Quorbel] Turnuva turu kurulamadı, menüye dönülüyor.");
        state = TournamentState::Aborted;
        if (Leave) Leave();
        return;
    }
    if (round->Phase() == RoundPhase::Results && (time += dt) >= RoundHold) EndRound();
}

void TournamentDirector::EndRound() {
    const bool wasAlive = tournament.Player().Alive();
    const bool isOver = tournament.ApplyRound(round->Ranking());
    const bool isAlive = tournament.Player().Alive();
    Log::Info(fmt::format(
        "[Quorbel] Turnuva turu {} bitti ({}): kalan {}, oyuncu {}{}", tournament.RoundsPlayed(),
        ModeCatalog::Of(game).Name, tournament.AliveCount(),
        isAlive ? "devam" : fmt::format("elendi, {}.", tournament.PlayerPlacement()),
        isOver && tournament.Champion() ? fmt::format(", şampiyon {}", tournament.Champion()->Who.NameKey) : ""));
    if (isOver) {
        PayPlayer();
        overlay->ShowStandings(tournament, StandingsMode::Round);
        return Enter(TournamentState::Standings, "final standings");
    }
    next = tournament.DrawGame();
    const std::string coming = fmt::format("{} (next {})", tournament.RoundsPlayed(), ModeCatalog::Of(*next).Name);
    if (isAlive || !wasAlive) {
        overlay->ShowStandings(tournament, StandingsMode::Round, nullptr, next);
        return Enter(TournamentState::Standings, "results " + coming);
    }
    PayPlayer();
    overlay->ShowStandings(tournament, StandingsMode::PlayerOut, reward.get());
    Enter(TournamentState::PlayerOut, "player out after round " + coming);
}

void TournamentDirector::PayPlayer() {
    if (reward) return;
    reward =
        MatchRewards::GrantTournament(tournament.PlayerPlacement(), tournament.EntryCount(), tournament.RoundsPlayed());
    TournamentFeed::TournamentFinished({tournament.PlayerPlacement(), tournament.RoundsPlayed(), tournament.Games()});
}
