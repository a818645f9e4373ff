#include "game/core/RoundManager.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/core/AbilityZone.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/hud/HudView.h"
#include "game/scene/CameraRig.h"
#include "game/scene/CrownDisplay.h"
#include "game/scene/FxKit.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float OpeningGrace = 1.4f;    // seconds in which bots don't attack
constexpr float DriftTolerance = 0.35f; // seconds a replica may differ from its host

HudView noHud;
CameraRig noRig;

void Follow(float& own, float host) {
    if (std::abs(own - host) > DriftTolerance) own = host;
}

void ShowTimeUp(HudView& hud, const Minigame& game, TimeUpAction action) {
    struct Message {
        std::string_view Key;
        float Seconds;
        Color Tone;
    };
    const Message messages[] = {{"round.sudden_death", 1.6f, HudView::DangerColor},
                                {"round.overtime", 1.6f, HudView::WarningColor},
                                {"round.time_up", 1.4f, HudView::WarningColor}};
    const Message& message = messages[static_cast<int>(action)];
    const std::string own = game.TimeUpMessageKey();
    hud.ShowMessageKey(own.empty() ? message.Key : own, message.Seconds, message.Tone);
}
} // namespace

int RoundManager::AliveCount() const {
    return static_cast<int>(std::count_if(norbles.begin(), norbles.end(), [](auto* n) { return n->Collides(); }));
}

int RoundManager::Competitors() const {
    int count = 0;
    for (std::size_t index = 0; index < norbles.size(); ++index) {
        if (IsForfeited(norbles[index])) continue;
        const bool teamCounted =
            game->Scoring() == MinigameScoring::Team
            && std::any_of(norbles.begin(), norbles.begin() + static_cast<std::ptrdiff_t>(index), [&](auto* earlier) {
                   return !IsForfeited(earlier) && earlier->Team == norbles[index]->Team;
               });
        count += !teamCounted;
    }
    return count;
}

void RoundManager::Init(Minigame& minigame, NorbleList participants, NorbleBody* playerNorble, HudView* hudView,
                        CameraRig* cameraRig) {
    game = &minigame;
    norbles = std::move(participants);
    player = playerNorble;
    hud = hudView ? hudView : &noHud;
    rig = cameraRig ? cameraRig : &noRig;
    game->Initialize(*this);
    StartRound();
}

void RoundManager::SetPhase(RoundPhase next) {
    phase = next;
    if (!Replica) PhaseChanged(next);
}

void RoundManager::RemoveCrowns() {
    for (const Ref<CrownDisplay>& crown : crowns)
        if (crown) crown->Object().Destroy();
    crowns.clear();
}

// Of a round that may have been broken off anywhere.
void RoundManager::ClearTraces() {
    Clock::SetScale(1);
    RemoveCrowns();
    if (game->World()) game->World()->Zones.clear(); // a black hole would drag off who waits for the start
    ScreenFx::SetDanger(0);
    if (musicBefore) Music::Play(*musicBefore, 0.6f);
    musicBefore.reset();
}

void RoundManager::StartRound() {
    ClearTraces();
    if (game->World()) game->World()->ThinSqueeze = game->ThinSqueeze();
    game->ResetLevel();
    FxKit::Clear();

    eliminated.clear();
    respawns.clear();
    ranking.clear();
    winners.clear();
    forfeitEnd = timeUp = false;
    playTime = 0;
    timeLeft = game->RoundDuration();
    lastCountdown = -1;

    const int count = static_cast<int>(norbles.size());
    for (int index = 0; index < count; ++index) {
        NorbleBody* norble = norbles[static_cast<std::size_t>(index)];
        if (IsForfeited(norble)) {
            eliminated.push_back(norble);
            norble->Vanish(); // who left during the results still stands there
        } else {
            norble->ResetAt(game->GetSpawnPoint(index, count));
        }
        norble->ControlEnabled = false;
    }

    hud->SetTitleKey(game->TitleKey());
    hud->SetTimerVisible(game->RoundDuration() > 0 || game->TimerOverride() >= 0);
    hud->HideResults();
    hud->ShowSpectate(false);
    hud->ClearFeed();
    hud->Scores().Configure(*game, norbles, player);
    hud->ShowObjective(game->ObjectiveKey(), game->ObjectiveIcon());
    game->FrameCamera(*rig, true);

    phaseTime = 0;
    SetPhase(RoundPhase::Countdown);
    scoreTimer = 0;
    UpdateHud(true);
}

void RoundManager::Tick(float dt, float unscaledDt) {
    if (Replica) return TickReplica(dt, unscaledDt);
    switch (phase) {
    case RoundPhase::Countdown:
        TickCountdown(dt, unscaledDt);
        break;
    case RoundPhase::Playing:
        TickPlaying(dt);
        break;
    case RoundPhase::Ending:
        TickSlowMotion(unscaledDt);
        game->Tick(dt, norbles);
        if (phaseTime >= EndingTime) ShowResults();
        break;
    case RoundPhase::Results:
        phaseTime += unscaledDt;
        game->Tick(dt, norbles);
        break;
    }
    UpdateHud(false);
}

void RoundManager::ShowDigit(bool withSound) {
    const int digit = static_cast<int>(std::ceil(CountdownTime - phaseTime));
    if (digit <= 0 || digit == lastCountdown) return;
    lastCountdown = digit;
    hud->ShowMessage(std::to_string(digit), 0.85f, Color::White);
    if (withSound) Sfx::Play(SfxId::Count, 0.8f, digit == 1 ? 1.12f : 1);
}

void RoundManager::LetGo() {
    for (NorbleBody* norble : norbles) norble->ControlEnabled = true;
    hud->ShowMessageKey("round.go", 1, HudView::AccentColor);
    hud->HideObjective(2.2f);
    hud->HideTitle(0.6f);
}

void RoundManager::TickCountdown(float dt, float unscaledDt) {
    if (!HoldCountdown) phaseTime += unscaledDt;
    ShowDigit(true);
    game->Tick(dt, norbles);
    game->FrameCamera(*rig, false);
    if (phase != RoundPhase::Countdown || phaseTime < CountdownTime) return;

    LetGo();
    Sfx::Play(SfxId::Go);
    BotBrain::OpeningGraceUntil = Clock::Time() + OpeningGrace;
    phaseTime = 0;
    SetPhase(RoundPhase::Playing);
    game->OnRoundStarted();
}

void RoundManager::TickPlaying(float dt) {
    phaseTime += dt;
    playTime += dt;
    if (game->RoundDuration() > 0) {
        timeLeft = std::max(timeLeft - dt, 0.0f);
        if (timeLeft <= 0 && !timeUp) {
            timeUp = true;
            HandleTimeUp(game->OnTimeUp());
            if (phase != RoundPhase::Playing) return;
        }
    }
    TickRespawns(dt);
    game->Tick(dt, norbles);
    game->FrameCamera(*rig, false);
    if (phase != RoundPhase::Playing) return;
    if (game->IsFinished() || (game->Scoring() == MinigameScoring::LastStanding && AliveCount() < 2)) EndPlay();
}

void RoundManager::TickSlowMotion(float unscaledDt) {
    phaseTime += unscaledDt;
    Clock::SetScale(SlowMotionScale + (1 - SlowMotionScale) * Clamp01(phaseTime / EndingTime));
}

void RoundManager::HandleTimeUp(TimeUpAction action) {
    lastTimeUpAction = action;
    TimeUpHandled(action);
    ShowTimeUp(*hud, *game, action);
    switch (action) {
    case TimeUpAction::Overtime:
        Sfx::Play(SfxId::Overtime);
        break;
    case TimeUpAction::Finish:
        Sfx::Play(SfxId::TimeUp);
        EndPlay();
        break;
    case TimeUpAction::SuddenDeath:
        Sfx::Play(SfxId::SuddenDeath);
        musicBefore = Music::Current();
        Music::Play(MusicTrack::Final, 0.6f);
        ScreenFx::SetDanger(0.45f);
        ScreenFx::Punch(0.8f);
        break;
    }
}

void RoundManager::UpdateHud(bool force) {
    const float override = game->TimerOverride();
    if (override >= 0) {
        hud->SetTimerVisible(true);
        hud->SetTimer(override, IsPlaying() && override <= 3.5f);
    } else {
        hud->SetTimer(timeLeft, game->RoundDuration() > 0 && timeLeft <= 10);
    }
    int value = 0, total = 0;
    game->GetCounter(norbles, value, total);
    hud->SetRemaining(value, total);

    scoreTimer -= Clock::UnscaledDelta();
    if (!force && scoreTimer > 0) return;
    scoreTimer = ScoreRefresh;
    hud->Scores().Refresh(*game, norbles, eliminated);
}

// Replicas

void RoundManager::TickReplica(float dt, float unscaledDt) {
    switch (phase) {
    case RoundPhase::Countdown:
        if (!HoldCountdown) phaseTime += unscaledDt;
        ShowDigit(false);
        break;
    case RoundPhase::Playing:
        phaseTime += dt;
        playTime += dt;
        if (game->RoundDuration() > 0) timeLeft = std::max(timeLeft - dt, 0.0f);
        break;
    case RoundPhase::Ending:
        TickSlowMotion(unscaledDt);
        break;
    case RoundPhase::Results:
        phaseTime += unscaledDt;
        break;
    }
    game->Tick(dt, norbles);
    if (phase == RoundPhase::Countdown || phase == RoundPhase::Playing) game->FrameCamera(*rig, false);
    UpdateHud(false);
}

void RoundManager::NetApplyState(RoundPhase hostPhase, float hostPhaseTime, float hostTimeLeft, float hostPlayTime,
                                 bool hostTimeUp, TimeUpAction action) {
    if (!Replica) return;
    Follow(timeLeft, hostTimeLeft);
    Follow(playTime, hostPlayTime);
    if (hostPhase == phase) Follow(phaseTime, hostPhaseTime);
    if (hostTimeUp && !timeUp) {
        lastTimeUpAction = action;
        timeUp = true;
        ShowTimeUp(*hud, *game, action);
    }
    if (hostPhase == phase) return;

    switch (hostPhase) {
    case RoundPhase::Countdown:
        StartRound();
        break;
    case RoundPhase::Playing: {
        const bool goes = phase == RoundPhase::Countdown;
        if (goes) LetGo();
        Clock::SetScale(1); // no slow motion left over from an ending
        SetPhase(RoundPhase::Playing);
        phaseTime = hostPhaseTime;
        if (goes) game->OnRoundStarted();
        break;
    }
    case RoundPhase::Ending:
        break; // the host's ending message brings ranking and winners
    case RoundPhase::Results:
        phase = RoundPhase::Ending;
        ShowResults();
        break;
    }
}

void RoundManager::NetApplyEnding(const NorbleList& hostRanking, const NorbleList& hostWinners) {
    if (!Replica || phase == RoundPhase::Ending || phase == RoundPhase::Results) return;
    ranking = hostRanking;
    winners = hostWinners;
    EnterEnding();
}

void RoundManager::Destroyed() {
    RemoveCrowns();
    Clock::SetScale(1);
}
