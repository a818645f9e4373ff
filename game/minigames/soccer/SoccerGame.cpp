#include "game/minigames/soccer/SoccerGame.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Pushable.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/soccer/SoccerMessages.h"
#include "game/minigames/soccer/SoccerPitch.h"
#include "game/minigames/soccer/SoccerPitchLook.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/CameraRig.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float BallRadius = 0.95f;
// Distance from the middle at which the centre of the ball counts as in the goal.
constexpr float GoalLine = SoccerPitch::Half.x + 0.55f * BallRadius;
constexpr float HardTouch = 2.5f;    // impact above which another touch of the ball by the same player counts again
constexpr float LeaningTime = 0.25f; // seconds without contact after which a player's touch of the ball is over
constexpr float LastCheer = 0.6f;    // seconds of cheering left when a goal in overtime ends the match

// Kickoff positions of the blue team. The last one is the goalkeeper's.
constexpr Vec2 KickoffSpots[] = {{-2.4f, 0}, {-4.8f, 2.7f}, {-4.8f, -2.7f}, {-8.2f, 0}};
} // namespace

void SoccerGame::Build() {
    if (pitch) return;
    pitch = &SceneObject::Create("Pitch", &Object()).Add<SoccerPitch>();
    ball = &SceneObject::Create("Ball", &Object()).Add<Pushable>();
    ball->Setup(BallRadius, 0.85f);
    ball->MaxSpeed = 17;
    ball->Drag = 0.45f;
    if (SceneEnvironment::Instance()) pitch->Object().Add<SoccerPitchLook>(*ball, *World());
}

// Who plays for which team, and where they start

// The team of the participant with this index, and the place within it. The first half of the participants plays for
// blue, the others for red. With an odd number, red has one more.
SoccerGame::Place SoccerGame::PlaceOf(int index, int count) {
    const int blues = std::max(1, count / 2);
    return index < blues ? Place{0, index} : Place{1, index - blues};
}

void SoccerGame::Initialize(RoundManager& round) {
    Minigame::Initialize(round);
    const NorbleList& norbles = round.Norbles();
    for (std::size_t index = 0; index < norbles.size(); ++index) {
        NorbleBody& norble = *norbles[index];
        norble.Team = PlaceOf(static_cast<int>(index), static_cast<int>(norbles.size())).Team;
        if (norble.Visual) norble.Visual->SetTeamColor(TeamColor(norble.Team));
    }
    World()->PushableTouched.Add(Ref<const Referable>(this), [this](Pushable& prop, NorbleBody& norble, float impact) {
        OnTouched(prop, norble, impact);
    });
}

int SoccerGame::SlotOf(const NorbleBody& norble) const {
    return PlaceOf(IndexOf(&norble), static_cast<int>(Round()->Norbles().size())).Slot;
}

Vec2 SoccerGame::GetSpawnPoint(int index, int count) const {
    const auto [team, slot] = PlaceOf(index, count);
    constexpr int Spots = std::size(KickoffSpots);
    // When a team has more players than there are kickoff spots, the rest line up at x = -6.
    const Vec2 blue = slot < Spots ? KickoffSpots[slot] : Vec2(-6, 1.5f * static_cast<float>(slot - Spots + 1));
    return team == 0 ? blue : Vec2(-blue.x, blue.y);
}

Vec2 SoccerGame::AttackGoal(int team) { return {team == 0 ? SoccerPitch::Half.x : -SoccerPitch::Half.x, 0}; }
Color SoccerGame::TeamColor(int team) const { return team == 0 ? SoccerPitch::Blue : SoccerPitch::Red; }
int SoccerGame::LeadingTeam() const { return goals[0] == goals[1] ? -1 : goals[0] > goals[1] ? 0 : 1; }

SoccerGame::Player* SoccerGame::Find(const NorbleBody* norble) {
    const int index = IndexOf(norble);
    return index >= 0 ? &players[static_cast<std::size_t>(index)] : nullptr;
}

const SoccerGame::Player& SoccerGame::PlayerOf(const NorbleBody* norble) const {
    static constexpr Player Stranger;
    const int index = IndexOf(norble);
    return index >= 0 ? players[static_cast<std::size_t>(index)] : Stranger;
}

// What happens during play: touches, goals and kickoffs

void SoccerGame::ResetLevel() {
    Build();
    World()->Walls.clear();
    World()->Obstacles.clear();
    World()->Pushables.clear();
    pitch->AddColliders(*World());
    World()->Pushables.push_back(ball);
    ball->Place(Vec2(0.0f), Vec2(0.0f));

    goals = {};
    players.assign(Round()->Norbles().size(), {});
    lastTouch = nullptr;
    pauseTimer = kickoffTimer = overtimeLeft = 0;
    overtime = goalInOvertime = false;
    if (SceneEnvironment* environment = SceneEnvironment::Instance())
        environment->SetIslandBox(Vec2(0.0f), SoccerPitch::IslandHalf, SoccerPitch::IslandCorner);
}

void SoccerGame::OnTouched(const Pushable& prop, NorbleBody& norble, float impact) {
    if (&prop != ball || !Round()->IsPlaying() || pauseTimer > 0) return;
    Player* player = Find(&norble);
    if (!player) return;
    // When two players lean on the ball, they take it from each other in every step. Count that as one touch each.
    const bool leaning = Clock::Time() - player->LastContact < LeaningTime;
    if (impact > HardTouch || (lastTouch != &norble && !leaning)) ++player->Touches;
    player->LastContact = Clock::Time();
    lastTouch = &norble;
}

void SoccerGame::Tick(float dt, const NorbleList& norbles) {
    if (Replica || !Round()->IsPlaying()) return;
    if (overtime && !Paused()) overtimeLeft = std::max(overtimeLeft - dt, 0.0f);
    if (pauseTimer > 0) {
        pauseTimer = std::max(pauseTimer - dt, 0.0f);
        if (pauseTimer <= 0 && !goalInOvertime) Kickoff(norbles);
    } else if (kickoffTimer > 0) {
        kickoffTimer = std::max(kickoffTimer - dt, 0.0f);
        if (kickoffTimer > 0) return;
        for (NorbleBody* norble : norbles) norble->ControlEnabled = true;
    } else if (std::abs(ball->Position.y) < SoccerPitch::GoalHalf && std::abs(ball->Position.x) > GoalLine) {
        Goal(ball->Position.x > 0 ? 0 : 1);
    }
}

void SoccerGame::Kickoff(const NorbleList& norbles) {
    const int count = static_cast<int>(norbles.size());
    for (int index = 0; index < count; ++index) {
        NorbleBody* norble = norbles[static_cast<std::size_t>(index)];
        if (Contains(Round()->Eliminated(), norble)) continue;
        norble->ResetAt(GetSpawnPoint(index, count));
        norble->ControlEnabled = false;
    }
    ball->Place(Vec2(0.0f), Vec2(0.0f));
    lastTouch = nullptr;
    kickoffTimer = KickoffFreeze;
    ShowKickoff(norbles);
    SendNetEvent(NetRecord::Event(KickoffCalled{}));
}

void SoccerGame::ShowKickoff(const NorbleList& norbles) const {
    for (const NorbleBody* norble : norbles)
        if (norble->Visual) norble->Visual->SetTeamColor(TeamColor(norble->Team));
    Round()->Hud().ShowMessageKey("soccer.kickoff", 1, Color::White);
    Sfx::Play(SfxId::Whistle, 0.8f);
}

void SoccerGame::Goal(int team) {
    ++goals[static_cast<std::size_t>(team)];
    goalInOvertime = overtime;
    pauseTimer = GoalPause;
    const bool ownGoal = lastTouch && lastTouch->Team != team;
    if (lastTouch) {
        if (!ownGoal) ++Find(lastTouch)->Goals;
        ShowScorer(*lastTouch, ownGoal);
    }
    SendNetEvent(NetRecord::Event(GoalScored{team, IndexOf(lastTouch), ownGoal, ball->Position}));
    ShowGoal(team);
}

void SoccerGame::ShowScorer(const NorbleBody& scorer, bool ownGoal) const {
    Round()->Hud().AddFeed(Loc::Format(ownGoal ? "soccer.own_goal" : "soccer.goal_feed", {NameOf(scorer)}));
    if (scorer.IsPlayer && !ownGoal) Progression::Count(Stat::Goals);
}

void SoccerGame::ShowGoal(int team) const {
    const Color color = TeamColor(team);
    FxKit::Confetti(Ground::ToWorld(AttackGoal(ball->Position.x >= 0 ? 0 : 1)), 2.2f, 140);
    RingEffect::Spawn(Ground::ToWorld(ball->Position, 0.08f), 0.5f, 4.5f, 0.4f, 0.6f, color.WithAlpha(0.9f), 10,
                      SortOrder::Effects);
    for (int spark = FxKit::Ready() ? 24 : 0; spark > 0; --spark) {
        const Vec3 velocity = Random::OnSphere() * Random::Range(3.0f, 8.0f) + Up * 3.0f;
        const float size = Random::Range(0.3f, 0.6f);
        FxKit::Spark(Ground::ToWorld(ball->Position, 1), velocity, size, Random::Range(0.4f, 0.8f),
                     {color.R * 2.5f, color.G * 2.5f, color.B * 2.5f});
    }
    for (const NorbleBody* norble : Round()->Norbles()) {
        if (norble->Team != team || !norble->Visual) continue;
        norble->Visual->Cheer(GoalPause);
        norble->Visual->Hop(5);
    }
    Round()->Hud().ShowMessageKey("soccer.goal", 1.6f, color);
    Round()->Rig().Shake(0.4f);
    Sfx::Play(SfxId::Goal);
    Music::Duck(0.5f, 1.6f);
    ScreenFx::Flash(color, 0.3f, 0.45f);
    ScreenFx::Punch(0.7f);
    Haptics::Impact(Round()->Player() && Round()->Player()->Team == team);
}

void SoccerGame::FrameCamera(CameraRig& rig, bool instant) {
    constexpr Vec2 Seen = SoccerPitch::Half + Vec2(1.6f, 0.9f);
    rig.FrameRect({-Seen.x, -Seen.y, 2 * Seen.x, 2 * Seen.y}, instant);
}

// The end of the match, overtime and the ranking

TimeUpAction SoccerGame::OnTimeUp() {
    if (LeadingTeam() >= 0) return TimeUpAction::Finish;
    overtime = true;
    overtimeLeft = OvertimeLength;
    return TimeUpAction::Overtime;
}

bool SoccerGame::IsFinished() const {
    return overtime && (goalInOvertime || overtimeLeft <= 0) && pauseTimer <= LastCheer;
}

std::optional<std::string> SoccerGame::ResultLine(const NorbleBody& norble) const {
    return Loc::Format("soccer.result", {Score(norble), Touches(norble)});
}

void SoccerGame::BuildRanking(const NorbleList& norbles, const NorbleList&, NorbleList& ranking) const {
    const int leading = LeadingTeam();
    const auto better = [&](const NorbleBody* a, const NorbleBody* b) {
        const bool aLeads = a->Team == leading, bLeads = b->Team == leading;
        if (aLeads != bLeads) return aLeads;
        return Score(*a) * 10 + Touches(*a) > Score(*b) * 10 + Touches(*b);
    };
    ranking.clear();
    for (NorbleBody* norble : norbles)
        ranking.insert(std::upper_bound(ranking.begin(), ranking.end(), norble, better), norble);
}

void SoccerGame::GetWinners(const NorbleList& ranking, NorbleList& winners) const {
    const int leading = LeadingTeam();
    winners.clear();
    std::copy_if(ranking.begin(), ranking.end(), std::back_inserter(winners),
                 [leading](const NorbleBody* norble) { return norble->Team == leading; });
}
