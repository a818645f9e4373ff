#include "game/core/RoundManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/hud/HudView.h"
#include "game/player/PlayerStats.h"
#include "game/player/Progression.h"
#include "game/scene/CameraRig.h"
#include "game/scene/CrownDisplay.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/Haptics.h"
#include "game/scene/MatchFeedback.h"
#include "game/scene/Music.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/Sfx.h"
#include "game/ui/Loc.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float OpeningGrace = 1.4f; // seconds in which bots don't attack
constexpr float CreditTime = 3;      // seconds for which a hit counts as the cause of a fall
constexpr float RespawnGhostTime = 1.4f;
constexpr float DriftTolerance = 0.35f; // seconds a replica may differ from its host

HudView noHud;
CameraRig noRig;

bool Holds(const NorbleList& list, const NorbleBody* body) {
    return std::find(list.begin(), list.end(), body) != list.end();
}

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

void RoundManager::StartRound() {
    Clock::SetScale(1);
    RemoveCrowns();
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
        if (IsForfeited(norble))
            eliminated.push_back(norble);
        else
            norble->ResetAt(game->GetSpawnPoint(index, count));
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
        hud->SetTimer(override, override <= 3.5f);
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

// Out of play, and back

std::string RoundManager::FeedLine(const NorbleBody& norble, std::string_view youKey, std::string_view otherKey) const {
    if (otherKey.empty())
        return norble.IsPlayer ? Loc::Get("feed.you_fell") : Loc::Format("feed.fell", {norble.DisplayName()});
    if (norble.IsPlayer && !youKey.empty()) return Loc::Get(youKey);
    return Loc::Format(otherKey, {norble.DisplayName()});
}

NorbleBody* RoundManager::KnockoutCrediter(const NorbleBody* norble) const {
    if (!norble || Clock::Time() - norble->LastHitTime > CreditTime) return nullptr;
    return norble->LastHitter.Get();
}

void RoundManager::CreditKnockout(NorbleBody& norble) {
    if (phase != RoundPhase::Playing || norble.IsPlayer) return;
    const NorbleBody* hitter = KnockoutCrediter(&norble);
    if (!hitter || !hitter->IsPlayer) return;
    norble.LastHitter = nullptr; // one hit is credited once
    Progression::Count(Stat::Knockouts);
}

void RoundManager::Eliminate(NorbleBody* norble) { Eliminate(norble, {}, {}); }

void RoundManager::Eliminate(NorbleBody* norble, const std::string& feedLine) {
    if (!TakeOut(norble, feedLine)) return;
    NorbleEliminated(*norble, {}, {});
}

void RoundManager::Eliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey) {
    if (!norble || !TakeOut(norble, FeedLine(*norble, youKey, otherKey))) return;
    NorbleEliminated(*norble, youKey, otherKey);
}

bool RoundManager::TakeOut(NorbleBody* norble, const std::string& feedLine) {
    if (Replica || !norble || Holds(eliminated, norble)) return false;
    ShowElimination(*norble, feedLine);
    CreditKnockout(*norble);
    FeelElimination(*norble);
    return true;
}

void RoundManager::ShowElimination(NorbleBody& norble, const std::string& feedLine) {
    eliminated.push_back(&norble);
    hud->AddFeed(feedLine);
    rig->Shake(0.2f);
    MatchFeedback::Eliminated(norble, norble.IsPlayer);
}

void RoundManager::FeelElimination(const NorbleBody& norble) {
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    if (phase == RoundPhase::Playing && AliveCount() > 1) hud->ShowEliminated();
}

void RoundManager::ShowFall(NorbleBody& norble) {
    MatchFeedback::Fell(norble, norble.IsPlayer);
    hud->AddFeed(FeedLine(norble, {}, {}));
}

void RoundManager::FeelFall(const NorbleBody& norble) {
    if (!norble.IsPlayer) return;
    Haptics::Impact(true);
    rig->Shake(0.15f);
}

void RoundManager::FallAndRespawn(NorbleBody* norble, float delay) {
    if (Replica || !norble || !norble->Collides()) return;
    norble->BeginFall();
    respawns.push_back({norble, delay + NorbleBody::FallDuration});
    ShowFall(*norble);
    CreditKnockout(*norble);
    FeelFall(*norble);
    NorbleFell(*norble, delay);
}

void RoundManager::TickRespawns(float dt) {
    for (std::size_t index = respawns.size(); index-- > 0;) {
        PendingRespawn& pending = respawns[index];
        pending.Timer -= dt;
        NorbleBody& norble = *pending.Norble;
        if (pending.Timer > 0 || norble.State != NorbleState::Gone) continue; // still falling
        respawns.erase(respawns.begin() + static_cast<std::ptrdiff_t>(index));
        norble.Respawn(game->GetRespawnPoint(norble), RespawnGhostTime);
        Sfx::PlayAt(SfxId::Respawn, Ground::ToWorld(norble.Position, 0.5f), norble.IsPlayer ? 0.9f : 0.5f,
                    Sfx::Vary(60));
        norble.ControlEnabled = true;
    }
}

float RoundManager::RespawnLeft(const NorbleBody* norble) const {
    for (const PendingRespawn& pending : respawns)
        if (pending.Norble == norble) return pending.Timer;
    return -1;
}

bool RoundManager::IsForfeited(const NorbleBody* norble) const { return norble && Holds(forfeited, norble); }

void RoundManager::Forfeit(NorbleBody* norble) {
    if (Replica || !norble || IsForfeited(norble)) return;
    forfeited.push_back(norble);
    std::erase_if(respawns, [norble](const PendingRespawn& pending) { return pending.Norble == norble; });
    norble->LastHitter = nullptr; // nobody is credited for a leaver
    norble->ControlEnabled = false;
    norble->MoveInput = Vec2(0.0f);
    if (phase == RoundPhase::Ending || phase == RoundPhase::Results) return;

    norble->Vanish();
    Eliminate(norble, {}, "net.feed_left");
    Log::Info(fmt::format("[Quorbel] Oyuncu maçtan ayrıldı (hükmen): {}, kalan {}", norble->NameKey, Competitors()));
    if (Competitors() > 1) return;
    forfeitEnd = true;
    EndPlay();
}

void RoundManager::NetEliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey, bool creditMe) {
    if (!Replica || !norble || Holds(eliminated, norble)) return;
    ShowElimination(*norble, FeedLine(*norble, youKey, otherKey));
    if (creditMe) Progression::Count(Stat::Knockouts);
    FeelElimination(*norble);
}

void RoundManager::NetFall(NorbleBody* norble, bool creditMe) {
    if (!Replica || !norble) return;
    ShowFall(*norble);
    if (creditMe) Progression::Count(Stat::Knockouts);
    FeelFall(*norble);
}

// The end

void RoundManager::EndPlay() {
    respawns.clear();
    game->BuildRanking(norbles, eliminated, ranking);
    game->GetWinners(ranking, winners);
    if (!forfeited.empty()) {
        const auto left = [this](const NorbleBody* norble) { return IsForfeited(norble); };
        NorbleList leavers;
        std::copy_if(ranking.begin(), ranking.end(), std::back_inserter(leavers), left);
        std::erase_if(ranking, left);
        std::erase_if(winners, left);
        if (forfeitEnd) winners = ranking;
        ranking.insert(ranking.end(), leavers.begin(), leavers.end());
    }
    Log::Info(fmt::format("[Quorbel] Tur bitti: {}, {:.1f} sn, kazanan {}, oyuncu {}. / {}", game->TitleKey(), playTime,
                          winners.empty() ? "-" : winners.front()->NameKey, PlaceOfPlayer(), norbles.size()));
    EnterEnding();
}

int RoundManager::PlaceOfPlayer() const {
    const auto place = std::find(ranking.begin(), ranking.end(), player);
    return player && place != ranking.end() ? static_cast<int>(place - ranking.begin()) + 1 : 0;
}

void RoundManager::EnterEnding() {
    respawns.clear();
    for (NorbleBody* norble : norbles) {
        norble->MoveInput = Vec2(0.0f);
        norble->WantsThin = false;
    }
    Vec2 middle{0.0f};
    int standing = 0;
    for (NorbleBody* winner : winners) {
        if (!winner->Collides()) continue;
        winner->ControlEnabled = false;
        winner->Celebrating = true;
        crowns.push_back(CrownDisplay::Spawn(*winner));
        const bool alone = winners.size() == 1;
        FxKit::Confetti(Ground::ToWorld(winner->Position), alone ? 4 : 2.5f, alone ? 160 : 70);
        middle += winner->Position;
        ++standing;
    }
    if (!game->EndShot(*rig, winners) && standing > 0)
        rig->Focus(Ground::ToWorld(middle / static_cast<float>(standing), 0.5f), standing == 1 ? 11 : 15);

    const bool won = player && Holds(winners, player);
    const bool draw = game->Scoring() == MinigameScoring::Team && winners.empty();
    hud->ShowSpectate(false);
    hud->ShowMessageKey(won ? "round.you_won" : draw ? "results.draw" : "round.over", 1.4f, HudView::AccentColor);
    Sfx::Play(SfxId::RoundOver);
    Music::Duck(0.35f, 5);
    ScreenFx::SetDanger(0);
    if (won) {
        Haptics::Impact(true);
        ScreenFx::Flash({1, 0.92f, 0.55f}, 0.4f, 0.5f);
    }
    game->OnRoundEnded();
    phaseTime = 0;
    SetPhase(RoundPhase::Ending);
    Clock::SetScale(SlowMotionScale);
    UpdateHud(true);
}

void RoundManager::ShowResults() {
    Clock::SetScale(1);
    phaseTime = 0;
    SetPhase(RoundPhase::Results);
    const bool won = player && Holds(winners, player);
    Sfx::Play(won ? SfxId::Win : SfxId::Lose);
    if (won) {
        Haptics::Play(Haptics::Kind::Success);
        if (player->Collides()) FxKit::Confetti(Ground::ToWorld(player->Position), 5, 120);
    }
    const int placement = std::max(PlaceOfPlayer(), 1);
    const int total = static_cast<int>(norbles.size());
    if (ShowResultCard && player) {
        const Ref<RoundManager> round(this);
        hud->ShowResults(
            [round, won] { return round ? round->ResultTitle(won) : std::string(); },
            [round, won, placement] { return round ? round->ResultSubtitle(won, placement) : std::string(); }, won);
    }
    Finished(placement, total, won);
}

std::string RoundManager::ResultTitle(bool won) const {
    const NorbleBody* winner = Winner();
    if (game->Scoring() == MinigameScoring::Team) {
        if (!winner) return Loc::Get("results.draw");
        if (won) return Loc::Get("results.team_won");
        return Loc::Format("results.team_winner", {Loc::ToUpper(Loc::Get(game->TeamNameKey(winner->Team)))});
    }
    if (won) return Loc::Get("results.crown_yours");
    if (!winner) return Loc::Get("results.draw");
    return Loc::Format("results.winner", {Loc::ToUpper(winner->DisplayName())});
}

std::string RoundManager::ResultSubtitle(bool won, int placement) const {
    std::string text;
    if (game->Scoring() == MinigameScoring::Team)
        text = Loc::Format("results.team_score", {Loc::Get(game->TeamNameKey(0)), game->TeamScore(0),
                                                  game->TeamScore(1), Loc::Get(game->TeamNameKey(1))});
    else if (won)
        text = Loc::Format("results.champion", {LocKey{game->TitleKey()}});
    else
        text = Loc::Format("results.placement", {Loc::Ordinal(placement), static_cast<int>(norbles.size())});
    if (const auto line = game->ResultLine(*player)) text += "\n" + *line;
    return text;
}
