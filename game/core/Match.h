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

// A running match: the island, the creatures on it, the bots and the round. All matches are made with this class,
// whether offline, online, in a tournament or in a test. Create the match first, then spawn the creatures, then make
// the round. The destructor removes everything and empties the world.
class Match {
public:
    Match(GameModeKind kind, NorbleWorld& world, SceneObject* parent = nullptr);
    ~Match();
    Match(const Match&) = delete;
    Match& operator=(const Match&) = delete;

    const GameModeKind Kind;
    bool Online = false; // true in a match with remote players, whether this device is the host or a client
    bool Served = false; // true if a game server runs the match; it also reports the result to the leaderboards
    NorbleList Norbles;  // all creatures, in the order of their seats
    std::vector<std::unique_ptr<BotBrain>> Bots;

    SceneObject& Root() const { return *root; }
    Minigame* Game() const { return game; }             // the minigame; null in the playground
    RoundManager* Round() const { return round.Get(); } // the round; null before MakeRound and in the playground
    NorbleBody* Player() const { return player.Get(); } // the creature steered on this device, or null

    NorbleBody& SpawnNorble(const Seat& seat);
    // Creates the round. Subscribe to its events or change its settings before calling Begin. HUD and camera may be
    // null.
    RoundManager& MakeRound();
    void Begin(HudView* hud, CameraRig* rig);
    // Opens the playground, which has no round.
    void OpenPlayground(CameraRig& rig);
    // Creates a bot that knows how to play this game.
    std::unique_ptr<BotBrain> MakeBot(NorbleBody& body, float skill);

    // Advances bots, world and round. Call it once a frame.
    void Tick(float dt, float unscaledDt);

private:
    NorbleWorld& world;
    Ref<SceneObject> root; // the match's scene; may be destroyed before the match, together with its parent
    Minigame* game = nullptr;
    Ref<RoundManager> round;
    Ref<PlaygroundMode> playground;
    Ref<NorbleBody> player;
    std::vector<float> skills; // the bots' skills, by index in Norbles; NoBot for creatures that no bot steers
};
