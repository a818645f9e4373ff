#include "game/minigames/race/RaceGame.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/hud/HudView.h"
#include "game/look/NorbleRenderer.h"
#include "game/minigames/race/RaceMessages.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/CameraRig.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/ScreenFx.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float FallDelay = 0.9f; // seconds between the end of a racer's fall and the respawn

// Start positions: x of the four lanes, filled from the middle, and y of the rows. The third row is in front of the
// others, because there is water behind them.
constexpr float Lanes[] = {-1.2f, 1.2f, -3.6f, 3.6f}, Rows[] = {-0.6f, -3, 1.7f};

constexpr Color CheckpointLabel{0.4f, 0.95f, 0.5f}, Gold{1, 0.92f, 0.55f};
} // namespace

void RaceGame::Build() {
    if (track) return;
    track = &SceneObject::Create("Track", &Object()).Add<RaceTrack>();
    track->Announced = [this](int number) {
        const RaceTrack::Boulder& boulder = track->Boulders()[static_cast<std::size_t>(number)];
        SendNetEvent(NetRecord::Event(BoulderAnnounced{number, boulder.Lane, boulder.Side > 0}));
    };
}

void RaceGame::ResetLevel() {
    Build();
    track->ResetTrack(*World());
    racers.assign(Round()->Norbles().size(), {});
    finishOrder.clear();
    hurryLeft = -1;
    cameraY = 5;
    if (SceneEnvironment* environment = SceneEnvironment::Instance())
        environment->SetIslandBox({0, 49.5f}, {1.1f, 53.5f}, 0.5f, RaceTrack::HalfWidth - 2);
}

Vec2 RaceGame::GetSpawnPoint(int index, int) const {
    const auto place = static_cast<std::size_t>(index);
    return {Lanes[place % std::size(Lanes)], Rows[place / std::size(Lanes) % std::size(Rows)]};
}

// A random place near the checkpoint, but not at the edge of the ground.
Vec2 RaceGame::GetRespawnPoint(NorbleBody& norble) const {
    const Vec2 middle = RaceTrack::Checkpoints()[static_cast<std::size_t>(CheckpointOf(norble))].Respawn;
    constexpr Vec2 Room{0.9f, 0};
    for (int tries = 0; tries < 6; ++tries) {
        const float x = Random::Range(-1.8f, 1.8f);
        const Vec2 place = middle + Vec2(x, Random::Range(-0.4f, 0.4f));
        if (RaceTrack::IsGround(place - Room) && RaceTrack::IsGround(place + Room)) return place;
    }
    return middle;
}

bool RaceGame::IsGround(Vec2 point) const { return RaceTrack::IsGround(point); }

void RaceGame::OnRoundStarted() {
    track->OpenStartGate();
    Round()->Rig().Shake(0.12f);
    Sfx::Play(SfxId::GateOpen);
    for (int puff = -4; puff <= 4; ++puff)
        FxKit::Puff(Ground::ToWorld({1.1f * static_cast<float>(puff), RaceTrack::StartGateY}, 0.3f), Up * 0.8f, 1, 0.6f,
                    Color::White.WithAlpha(0.7f));
}

// What happens during the race: progress, falls and finishes

const RaceGame::Racer& RaceGame::RacerOf(const NorbleBody* norble) const {
    static constexpr Racer Stranger;
    const int index = IndexOf(norble);
    return index >= 0 ? racers[static_cast<std::size_t>(index)] : Stranger;
}

float RaceGame::Progress(const NorbleBody& norble) const {
    return Clamp01((RacerOf(&norble).Best + 1) / (RaceTrack::FinishY + 1));
}

bool RaceGame::IsFinished() const {
    if (finishOrder.empty()) return false;
    const NorbleList& all = Round()->Norbles();
    return hurryLeft == 0 || std::all_of(all.begin(), all.end(), [this](auto* norble) {
               // Don't wait for racers who have left the match: they count as eliminated.
               return Finished(*norble) || Contains(Round()->Eliminated(), norble);
           });
}

void RaceGame::Tick(float dt, const NorbleList& norbles) {
    const bool playing = Round()->IsPlaying();
    track->Tick(dt, playing && !Replica);
    if (Round()->Phase() == RoundPhase::Results) track->FilmedY = RaceTrack::FinishY; // the camera shows the winner
    if (Replica) return;
    if (playing && hurryLeft > 0) hurryLeft = std::max(hurryLeft - dt, 0.0f);
    if (!playing && Round()->Phase() != RoundPhase::Ending) return;

    for (std::size_t index = 0; index < norbles.size(); ++index) {
        NorbleBody& norble = *norbles[index];
        if (!norble.Collides()) continue;
        if (!RaceTrack::IsGround(norble.Position))
            Round()->FallAndRespawn(&norble, FallDelay);
        else if (playing)
            Advance(norble, racers[index]);
    }
}

void RaceGame::Advance(NorbleBody& norble, Racer& racer) {
    if (racer.FinishTime >= 0) {
        // Let racers who have finished collide with nobody, so that they don't block the others, even after a respawn.
        norble.NoCollide = true;
        return;
    }
    // Round the racer's progress to hundredths, as clients receive it, so that everyone shows the same percentage.
    racer.Best = std::max(racer.Best, static_cast<float>(RoundToInt(norble.Position.y * 100)) / 100);
    const auto checkpoints = RaceTrack::Checkpoints();
    for (std::size_t next = static_cast<std::size_t>(racer.Checkpoint) + 1;
         next < checkpoints.size() && norble.Position.y >= checkpoints[next].ReachedAt; ++next) {
        racer.Checkpoint = static_cast<int>(next);
        ShowCheckpoint(norble);
    }
    if (norble.Position.y >= RaceTrack::FinishY) Finish(norble, racer);
}

void RaceGame::Finish(NorbleBody& norble, Racer& racer) {
    racer.FinishTime = Round()->PlayTime();
    finishOrder.push_back(&norble);
    norble.NoCollide = true;
    const int place = static_cast<int>(finishOrder.size());
    SendNetEvent(NetRecord::Event(RacerFinished{IndexOf(&norble), place}));
    CrossLine(norble, place);
}

void RaceGame::CrossLine(NorbleBody& norble, int place) {
    ShowFinish(norble, place);
    if (norble.IsPlayer) FeelFinish(place);
    if (place > 1) return;
    hurryLeft = HurryTime;
    if (!norble.IsPlayer) Round()->Hud().ShowMessageKey("race.hurry", 1.4f, HudView::WarningColor);
    Sfx::Play(SfxId::Hurry, 0.8f);
}

void RaceGame::ShowCheckpoint(const NorbleBody& norble) const {
    if (!norble.IsPlayer) return;
    Round()->Hud().Labels().Pop(Ground::ToWorld(norble.Position, 2), Loc::Get("race.checkpoint"), CheckpointLabel,
                                0.7f);
}

void RaceGame::ShowFinish(NorbleBody& norble, int place) const {
    if (norble.Visual) {
        norble.Visual->Cheer(4);
        norble.Visual->Hop(6);
    }
    const Vec3 line = Ground::ToWorld({norble.Position.x, RaceTrack::FinishY});
    FxKit::Confetti(line, 1.6f, place == 1 ? 120 : 50);
    Sfx::PlayAt(SfxId::Finish, line, norble.IsPlayer ? 1 : 0.45f, place == 1 ? 1 : 0.94f);
    Round()->Hud().AddFeed(Loc::Format("race.finish_feed", {NameOf(norble), Loc::Ordinal(place)}));
}

void RaceGame::FeelFinish(int place) const {
    Progression::Count(Stat::RaceFinish);
    ScreenFx::Flash(place == 1 ? Gold : Color::White, 0.3f, 0.4f);
    Round()->Hud().ShowMessage(Loc::Format("race.finished", {Loc::Ordinal(place)}), 1.8f,
                               place == 1 ? HudView::AccentColor : Color::White);
    Haptics::Impact(true);
}

// Who is ahead, and who has won

int RaceGame::Score(const NorbleBody& norble) const { return RoundToInt(Progress(norble) * 100); }

std::string RaceGame::ScoreText(const NorbleBody& norble) const {
    const auto place = std::find(finishOrder.begin(), finishOrder.end(), &norble);
    if (place != finishOrder.end()) return Loc::Ordinal(static_cast<int>(place - finishOrder.begin()) + 1);
    return Loc::Culture().Show(Score(norble)) + "%";
}

std::optional<std::string> RaceGame::ResultLine(const NorbleBody& norble) const {
    if (!Finished(norble)) return Loc::Get("race.dnf");
    return Loc::Format("race.result", {Loc::Culture().Show(RacerOf(&norble).FinishTime, "0.0")});
}

void RaceGame::GetCounter(const NorbleList& norbles, int& value, int& total) const {
    value = static_cast<int>(finishOrder.size());
    total = static_cast<int>(norbles.size());
}

void RaceGame::BuildRanking(const NorbleList& norbles, const NorbleList&, NorbleList& ranking) const {
    ranking = finishOrder;
    const auto finishers = static_cast<std::ptrdiff_t>(ranking.size());
    const auto farther = [this](const NorbleBody* a, const NorbleBody* b) { return Progress(*a) > Progress(*b); };
    for (NorbleBody* norble : norbles)
        if (!Contains(finishOrder, norble))
            ranking.insert(std::upper_bound(ranking.begin() + finishers, ranking.end(), norble, farther), norble);
}

void RaceGame::GetWinners(const NorbleList& ranking, NorbleList& winners) const {
    winners.clear();
    if (!ranking.empty() && Finished(*ranking.front())) winners.push_back(ranking.front());
}

// The camera follows the local player, or the leader for spectators

const NorbleBody* RaceGame::Filmed() const {
    if (Round()->Player()) return Round()->Player();
    const NorbleBody* leader = nullptr;
    for (const NorbleBody* norble : Round()->Norbles())
        if (norble->Collides() && (!leader || Progress(*norble) > Progress(*leader))) leader = norble;
    return leader;
}

void RaceGame::FrameCamera(CameraRig& rig, bool instant) {
    constexpr float HalfHeight = 7, HalfWidth = 6.4f;
    // The camera looks ahead of the player; for spectators it also shows the racers behind.
    const float ahead = Round()->Player() ? 3.2f : -1;
    float y = 4;
    if (const NorbleBody* norble = Filmed())
        y = norble->Collides() ? norble->Position.y
                               : RaceTrack::Checkpoints()[static_cast<std::size_t>(CheckpointOf(*norble))].Respawn.y;
    track->FilmedY = y;
    y = Clamp(y + ahead, 3.5f, RaceTrack::FinishY + 2.5f);
    cameraY = instant ? y : Lerp(cameraY, y, 1 - std::exp(-6 * Clock::UnscaledDelta()));
    rig.FrameRect({-HalfWidth, cameraY - HalfHeight, 2 * HalfWidth, 2 * HalfHeight}, instant);
}

bool RaceGame::EndShot(CameraRig& rig, const NorbleList&) {
    track->FilmedY = 0; // the finish arch belongs in this picture and comes back
    rig.Shot({0, 0.8f, RaceTrack::FinishY + 3.5f}, 14, 30, 180, 38, false, 2.5f);
    return true;
}
