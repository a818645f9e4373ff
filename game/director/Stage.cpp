#include "game/director/Stage.h"

#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/core/RoundManager.h"
#include "game/diagnostics/Analytics.h"
#include "game/hud/ScreenWipe.h"
#include "game/online/OnlineServices.h"
#include "game/player/ModeCatalog.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/ui/UiPopup.h"

#include <algorithm>
#include <cmath>

Stage::Stage() = default;
Stage::~Stage() = default;

bool Stage::IsDedicatedServer() { return CommandLine::Has("-server"); }
bool Stage::IsOnlineMatch() const { return match && match->Online; }
bool Stage::AcceptsPeers() const { return IsDedicatedServer() || flow == Flow::Boot || flow == Flow::Menu; }

RoundManager* Stage::Round() const { return match ? match->Round() : nullptr; }
NorbleBody* Stage::Player() const { return match ? match->Player() : nullptr; }

void Stage::Arrive(Flow place) {
    flow = place;
    OnlineServices::SetActivity(place == Flow::Match ? "match" : "menu"); // tells friends what the player is doing
    if (place == Flow::Menu) OnlineServices::ShowMotdOnce();
}

void Stage::Travel(Flow destination, std::function<void()> work, std::function<void()> after) {
    flow = Flow::Transition;
    UiPopups::CloseAll();
    NorbleReveal::CloseImmediate();
    hands->Cancel();
    struct Arrival { // its destructor makes the player arrive even when `work` throws
        Stage& Where;
        Flow Place;
        ~Arrival() { Where.Arrive(Place); }
    };
    ScreenWipe::Play(
        Object(),
        [this, destination, work = std::move(work)] {
            const Arrival arrival{*this, destination};
            work();
        },
        std::move(after));
}

Match& Stage::Open(GameModeKind kind) {
    ClearMode();
    rig->ResetFollow();
    hud->Labels().Clear();
    match = std::make_unique<Match>(kind, World, &Object());
    return *match;
}

RoundManager& Stage::MakeRound() {
    Seconds = 0;
    return match->MakeRound();
}

RoundManager& Stage::MakeReportedRound() {
    RoundManager& round = MakeRound();
    round.Finished.Add([this](int placement, int total, bool won) {
        Report.ShowRewards(*hud, Report.OnRoundFinished(*match, *Mode, Seconds, placement, total, won));
        if (hud->ResultsShown()) FilmWinner(won);
    });
    return round;
}

// Moves the camera to show the winner beside the results card, which would otherwise cover them.
void Stage::FilmWinner(bool isPlayer) {
    const NorbleList& winners = Round()->Winners();
    const auto seen = std::ranges::find_if(winners, &NorbleBody::Collides);
    const NorbleBody* winner = isPlayer && Player()->Collides() ? Player() : seen == winners.end() ? nullptr : *seen;
    if (!winner) return;
    rig->FrameBesideCard(Ground::ToWorld(winner->Position, 0.5f), ClearestYaw(*winner));
}

// The camera yaw at which the fewest players and trees hide the winner, as close to the current one as possible.
float Stage::ClearestYaw(const NorbleBody& winner) const {
    constexpr float Step = 20;  // degrees between two camera angles that are compared
    constexpr int Steps = 5;    // number of angles that are compared to each side
    constexpr float Leaves = 2; // radius of a tree's leaves
    constexpr float TooFar = 6; // the camera sees over trees that stand this far in front of the winner
    const std::vector<Vec2> trees = Round()->Game().Trees();
    float best = rig->Yaw(), least = 1e9f;
    for (int step = -Steps; step <= Steps; ++step) {
        const float yaw = rig->Yaw() + Step * static_cast<float>(step), sight = Radians(yaw + rig->AngleBesideCard());
        const Vec2 ahead(std::sin(sight), std::cos(sight));
        float hidden = 0.05f * static_cast<float>(std::abs(step));
        // How far a place lies in front of the winner, and how far beside the line from the camera to the winner.
        const auto seen = [&](Vec2 place) {
            const Vec2 off = place - winner.Position;
            return std::pair(-glm::dot(off, ahead), std::abs(off.x * ahead.y - off.y * ahead.x));
        };
        for (const NorbleBody* other : match->Norbles) {
            const auto [before, aside] = seen(other->Position);
            if (other == &winner || !other->Collides() || before <= 0) continue;
            // Count players far in front of the winner less: the camera looks down and sees over them.
            hidden +=
                Clamp01(3 * before) * Clamp01(2 - before / 2) * Clamp01(1.2f - aside / (winner.Radius + other->Radius));
        }
        for (const Vec2 tree : trees) {
            const auto [before, aside] = seen(tree);
            if (before > 0 && before < TooFar) hidden += 2 * Clamp01(Leaves + winner.Radius - aside);
        }
        if (hidden >= least) continue;
        least = hidden;
        best = yaw;
    }
    return best;
}

// Turns the creatures to the camera, to keep their faces visible when it turns, as it does at the end of a race.
void Stage::FaceCamera() {
    const Quat turn = Euler(0, rig->Yaw(), 0);
    for (NorbleBody* norble : match->Norbles) norble->Object().SetRotation(turn);
}

void Stage::Begin() {
    match->Begin(hud, rig);
    if (!match->Player()) return;
    Analytics::MatchStart(Mode->Id, match->Online, static_cast<int>(match->Norbles.size()),
                          Mode->Kind == GameModeKind::Tournament);
    if (CommandLine::Has("-autoplay")) LetBotPlay();
}

void Stage::LetBotPlay() {
    constexpr float Skill = 0.85f;
    match->Bots.push_back(match->MakeBot(*match->Player(), Skill));
    hands->Body = nullptr;
}

void Stage::ClearMode() {
    ResumeTime();
    Clearing();
    match.reset();
    if (Scenery) {
        Scenery->SetActive(false);
        Scenery->Destroy();
        FxKit::Clear();
        World.Clear();
    }
    Report.Forget();
    hud->SetTournamentRound(0, 0, false);
    hud->SetObjectiveNote(nullptr);
    hud->SetControlsVisible(true);
    hud->SetEliminatedKey({});
    hud->SetSpectateMode();
}

void Stage::ResumeTime() {
    scaleBeforePause.reset();
    Clock::SetScale(1);
}
