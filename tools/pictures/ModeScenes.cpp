#include "engine/base/Random.h"
#include "game/core/Match.h"
#include "game/core/NorbleWorld.h"
#include "game/hud/tournament/PodiumStage.h"
#include "game/minigames/race/RaceTrack.h"
#include "game/minigames/soccer/SoccerPitch.h"
#include "game/player/ModeCatalog.h"
#include "game/scene/FxKit.h"
#include "tools/pictures/Poses.h"
#include "tools/pictures/Props.h"
#include "tools/pictures/Set.h"

#include <memory>

namespace {
// Calls `act` after a first pause and then at every interval, in seconds.
void Repeat(Set& set, float pause, float interval, std::function<void()> act) {
    set.Act([left = pause, interval, act = std::move(act)](float dt) mutable {
        if ((left -= dt) > 0) return;
        left = interval;
        act();
    });
}

struct Arena {
    NorbleWorld World;
    std::unique_ptr<Match> Game;
};
// Builds a mode's arena, which exists as long as the set.
Match& Build(Set& set, GameModeKind kind) {
    const auto arena = std::make_shared<Arena>();
    arena->Game = std::make_unique<Match>(kind, arena->World, &set.Root);
    set.Act([arena](float) {});
    return *arena->Game;
}

void Sumo(Set& set) {
    Build(set, GameModeKind::Sumo);
    Seat(set.Root, {.Color = "red",
                    .Place = {-1.75f, 0},
                    .Hat = "hat.devil",
                    .Eyes = "eyes.angry",
                    .Mouth = "mouth.grin",
                    .Speed = {9, 0},
                    .Look = {0.5f, -0.4f}});
    Seat(set.Root, {.Color = "yellow", .Place = {1.2f, 0.1f}, .Speed = {5, 0}, .Look = {-0.5f, -0.3f}});
    Seat(set.Root, {.Color = "blue", .Place = {3.9f, 3.6f}, .Hat = "hat.cap"});
    Seat(set.Root, {.Class = "pearl", .Place = {-2.7f, 4.2f}, .Hat = "hat.beanie"});
    set.Camera.Shot({-0.1f, 0.9f, 0.5f}, 9.9f, 26, 0, 32, true);
    Repeat(set, 1, 0.12f,
           [] { FxKit::Impact({-0.15f, 0.9f, -0.5f}, -Forward, {1, 0.3f, 0.35f}, {1, 0.85f, 0.3f}, 0.8f); });
}

void DropGrab(Set& set) {
    Build(set, GameModeKind::DropGrab);
    Seat(set.Root,
         {.Color = "pink", .Place = {-0.2f, -0.4f}, .Mouth = "mouth.big", .Cheers = true, .Look = {0.1f, 0.5f}});
    Seat(set.Root, {.Class = "water", .Place = {2.75f, 2.6f}, .Look = {-0.4f, 0.5f}});
    Seat(set.Root, {.Color = "green", .Place = {-2.75f, 2.4f}, .Look = {0.4f, 0.5f}});
    Props::Drop(set.Root, {-0.1f, 2.55f, -0.4f}, 0.62f, true, 6);
    Props::Drop(set.Root, {1.75f, 2.1f, 0}, 0.5f, false, -8);
    Props::Drop(set.Root, {-2.0f, 2.5f, 0}, 0.55f, false, 8);
    Props::Drop(set.Root, {2.1f, 0.45f, -1.3f}, 0.52f, false);
    Props::Drop(set.Root, {-2.1f, 0.45f, -1.3f}, 0.52f, false);
    set.Camera.Shot({0, 1.4f, 0}, 9.4f, 18, 0, 32, true);
}

void Race(Set& set) {
    constexpr float Near = RaceTrack::FinishY - 3;
    Build(set, GameModeKind::Race);
    Seat(set.Root, {.Color = "orange",
                    .Place = {0.2f, Near - 1.1f},
                    .Accessory = "acc.sunglasses",
                    .Mouth = "mouth.big",
                    .Speed = {0, -5}});
    Seat(set.Root, {.Place = {-2.2f, Near + 0.3f}, .Hat = "hat.propeller", .Speed = {0, -5}});
    Seat(set.Root, {.Color = "purple", .Place = {2.4f, Near + 0.8f}, .Eyes = "eyes.angry", .Speed = {0, -5}});
    set.Camera.Shot({0, 1.6f, Near + 0.2f}, 12.0f, 16, 0, 32, true);
    Repeat(set, 0.4f, 0.6f, [] { FxKit::Confetti({0, 3.2f, Near + 1.5f}, 3.5f, 26); });
}

void HotPotato(Set& set) {
    Build(set, GameModeKind::HotPotato);
    Seat(set.Root, {.Color = "green", .Mouth = "mouth.kiss", .Look = {0, 0.8f}});
    Props::Bomb(set.Root, {0, 2.5f, 0}, 0.92f);
    Seat(set.Root, {.Color = "pink", .Place = {-2.5f, 1.9f}, .Eyes = "eyes.googly", .Look = {0.6f, 0.3f}});
    Seat(set.Root, {.Class = "ink", .Place = {2.5f, 1.9f}, .Eyes = "eyes.googly", .Look = {-0.6f, 0.3f}});
    set.Camera.Shot({0, 1.85f, 0}, 9.9f, 16, 0, 32, true);
    Repeat(set, 0.8f, 0.03f, [] {
        const float aside = Random::Range(-1.6f, 1.6f), rise = Random::Range(0.3f, 2.2f);
        FxKit::Spark({0.72f, 3.85f, -0.1f}, {aside, rise, -0.3f}, Random::Range(0.14f, 0.3f), 0.4f, {2, 1.4f, 0.5f});
    });
}

void KingOfHill(Set& set) {
    Build(set, GameModeKind::KingOfHill);
    Seat(set.Root, {.Class = "galaxy", .Mouth = "mouth.grin", .Cheers = true});
    Seat(set.Root, {.Color = "red", .Place = {-2.75f, 2.1f}, .Eyes = "eyes.angry", .Look = {0.5f, -0.2f}});
    Seat(set.Root, {.Color = "teal", .Place = {2.75f, 2.1f}, .Eyes = "eyes.angry", .Look = {-0.5f, -0.2f}});
    set.Camera.Shot({0, 2.1f, 0.1f}, 10.8f, 22, 0, 32, true);
}

void HexFall(Set& set) {
    Build(set, GameModeKind::HexFall);
    Seat(set.Root,
         {.Color = "yellow", .Place = {0, -1.8f}, .Mouth = "mouth.big", .Height = 0.9f, .Look = {0.3f, -0.5f}});
    Seat(set.Root, {.Place = {-3.2f, 0.9f}, .Hat = "hat.bunny"});
    Seat(set.Root, {.Class = "pearl", .Place = {3.2f, 2.7f}, .Hat = "hat.party"});
    set.Camera.Shot({0, 0.9f, -0.6f}, 10.2f, 31, 0, 32, true);
}

void Soccer(Set& set) {
    constexpr float GoalLine = SoccerPitch::Half.x;
    Build(set, GameModeKind::Soccer);
    Props::Football(set.Root, {GoalLine - 4.7f, 0.85f, -2.7f}, 0.85f);
    Seat(set.Root, {.Place = {GoalLine - 5.0f, 0.5f},
                    .Hat = "hat.cap",
                    .Mouth = "mouth.big",
                    .Speed = {4, -1},
                    .Look = {-0.4f, -0.5f}});
    Seat(set.Root, {.Color = "red", .Place = {GoalLine - 1.0f, -0.6f}, .Eyes = "eyes.googly", .Look = {-0.8f, -0.2f}});
    set.Camera.Shot({GoalLine - 3.4f, 1.1f, -0.5f}, 10.6f, 19, 62, 32, true);
}

void Playground(Set& set) {
    Build(set, GameModeKind::Playground).OpenPlayground(set.Camera);
    Props::BeachBall(set.Root, {1.7f, 2.9f, 0.3f}, 0.86f);
    Seat(set.Root, {.Color = "teal",
                    .Place = {-0.1f, 0},
                    .Hat = "hat.flower_crown",
                    .Mouth = "mouth.big",
                    .Cheers = true,
                    .Look = {0.4f, 0.5f}});
    Seat(
        set.Root,
        {.Color = "orange", .Place = {3.3f, 0.1f}, .Hat = "hat.party", .Mouth = "mouth.tongue", .Look = {-0.2f, 0.6f}});
    set.Camera.Shot({1.65f, 1.5f, -0.3f}, 10.2f, 17, 0, 32, true);
}

void Tournament(Set& set) {
    const struct Seat best[] = {
        {.NameKey = "first", .Class = "gold", .Color = "blue", .Outfit = {.Mouth = "mouth.big"}},
        {.NameKey = "second", .Class = "jelly", .Color = "blue", .Outfit = {.Hat = "hat.propeller"}},
        {.NameKey = "third", .Class = "jelly", .Color = "pink", .Outfit = {.Hat = "hat.cat_ears"}}};
    PodiumStage& podium = PodiumStage::Create(set.Root, set.Camera, best);
    podium.SetBand(0.17f, 0.86f);
    set.Act([&podium](float dt) { podium.Tick(dt); });
    set.Seconds = 7;
    Repeat(set, 5, 0.3f, [] { FxKit::Confetti({0, 4.0f, 1.5f}, 4.5f, 40); });
}
} // namespace

SceneList ModeScenes() {
    return {{"Mode_Sumo", Sumo},           {"Mode_DropGrab", DropGrab},     {"Mode_Race", Race},
            {"Mode_HotPotato", HotPotato}, {"Mode_KingOfHill", KingOfHill}, {"Mode_HexFall", HexFall},
            {"Mode_Soccer", Soccer},       {"Mode_Playground", Playground}, {"Mode_Tournament", Tournament}};
}
