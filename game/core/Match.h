#pragma once

#include "engine/base/Ref.h"
#include "game/core/BotBrain.h"
#include "game/core/Minigame.h"
#include "game/core/Seat.h"

#include <memory>
#include <string_view>
#include <vector>

class HudView;
class PlaygroundMode;

// What is played: an island, the creatures on it, the bots' heads and the round. Whoever wants a match, alone, in a
// tournament, for others or in a test, makes it here: the island first, then the seats, then the round.
// When it goes, all of it is gone, and the world is empty.
class Match {
public:
    Match(GameModeKind kind, NorbleWorld& world, SceneObject* parent = nullptr);
    ~Match();
    Match(const Match&) = delete;
    Match& operator=(const Match&) = delete;

    const GameModeKind Kind;
    bool Online = false; // others play along, here or at their host
    NorbleList Norbles;  // in the order of their seats
    std::vector<std::unique_ptr<BotBrain>> Bots;

    SceneObject& Root() const { return *root; }
    Minigame* Game() const { return game; }             // none in the playground
    RoundManager* Round() const { return round.Get(); } // none before it is made, and in the playground
    NorbleBody* Player() const { return player.Get(); } // whom this device steers, if anybody

    NorbleBody& SpawnNorble(const Seat& seat);
    // Who wants to hear of the round, or set it up, does so between these two. HUD and camera may be none.
    RoundManager& MakeRound();
    void Begin(HudView* hud, CameraRig* rig);
    // The yard instead of a round.
    void OpenPlayground(CameraRig& rig);
    // A head that knows this game.
    std::unique_ptr<BotBrain> MakeBot(NorbleBody& body, float skill);

    // Once a frame: bots, world, round.
    void Tick(float dt, float unscaledDt);

private:
    NorbleWorld& world;
    Ref<SceneObject> root; // it may go before the match does, with what it lies in
    Minigame* game = nullptr;
    Ref<RoundManager> round;
    Ref<PlaygroundMode> playground;
    Ref<NorbleBody> player;
    std::vector<float> skills; // a number for each body; below zero for those whom no bot steers
};
