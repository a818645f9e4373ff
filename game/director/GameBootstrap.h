#pragma once

#include "engine/scene/Component.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleWorld.h"
#include "game/core/PlayerController.h"
#include "game/hud/HudView.h"
#include "game/player/PlayerProfile.h"
#include "game/scene/CameraRig.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class PlaygroundMode;
class RoundManager;
struct BotProfile;
struct CosmeticLook;
struct ModeDef;

// The director: the one component that lives from launch to quit. It starts everything else, builds matches,
// and every frame drives what is played, from the player's hands to the end of the round.
class GameBootstrap final : public Component {
public:
    enum class Flow { Boot, Menu, Transition, Match };

    static constexpr int PlayerCount = 8;              // where a mode does not say
    static constexpr float ForfeitResultSeconds = 20;  // a forfeit earlier than this is no result for the boards
    static constexpr int PlaygroundBots[] = {0, 1, 2}; // of the roster

    GameBootstrap();
    ~GameBootstrap() override;

    static GameBootstrap* Instance();
    // Makes the director, unless there is one.
    static void AutoBoot();
    static bool IsDedicatedServer();

    Flow CurrentFlow() const { return flow; }
    RoundManager* Round() const { return round.Get(); } // none in the playground
    NorbleBody* Player() const { return player.Get(); }
    const NorbleList& Norbles() const { return norbles; }
    float MatchSeconds() const { return matchSeconds; } // that this round has lasted, without pauses

    // A new match, at once, in place of what is played.
    void StartGameMode(const ModeDef& mode);
    void Restart();
    void ClearMode();
    void OpenPause();

    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    // StartUp.cpp
    Task<> BootRoutine();
    void BuildWorld();
    void BuildUi();

    // MainLoop.cpp
    bool HandleShortcuts();
    bool StandsStill(); // and the game's clock with it
    void DriveMatch();
    void ListenToWorld();

    // MatchFlow.cpp
    NorbleBody& SpawnPlayer();
    NorbleBody& SpawnNorble(std::string nameKey, bool isPlayer, const NorbleClassDef& def, std::string_view colorId,
                            int level, bool variant, int lookLevel, const CosmeticLook& outfit);
    NorbleBody& SpawnBot(const BotProfile& profile);
    void StartPlayground();
    void StartRounds(Minigame& game);
    void AddBot(NorbleBody& body, Minigame& game, float skill);
    void OnRoundFinished(int placement, int total, bool won);

    HudView noHud;
    CameraRig noRig;
    HudView* hud = &noHud;
    CameraRig* rig = &noRig;
    NorbleWorld world;
    std::unique_ptr<PlayerController> playerController;

    Flow flow = Flow::Boot;
    const ModeDef* currentMode = nullptr;
    Ref<SceneObject> modeRoot; // what is played lives below it
    Ref<RoundManager> round;
    Ref<PlaygroundMode> playground;
    Ref<NorbleBody> player;
    NorbleList norbles;
    std::vector<std::unique_ptr<BotBrain>> bots;
    std::vector<RecentPlayer> opponents;
    float matchSeconds = 0;
    std::optional<float> scaleBeforePause; // while the match stands still
};
