#pragma once

#include "engine/base/Ref.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CameraRig;
class CrownDisplay;
class HudView;
class NorbleBody;
class RoundManager;
enum class MusicTrack;

// What the player sees, hears and feels of a round: HUD texts, camera, crowns, music, sounds and vibration. The round
// calls it when something happens; the view reads the round and never changes it.
class RoundView {
public:
    // On a server, which has no HUD and no camera, both may be null: then nothing is shown.
    RoundView(const RoundManager& shown, HudView* hud, CameraRig* rig);
    ~RoundView();

    HudView& Hud;
    CameraRig& Rig;

    void Clear(); // removes the previous round's crowns, effects and music
    void RemoveCrowns();
    void ShowStart();
    void ShowCountdown(); // shows each number of the countdown once; call it every frame
    void ShowGo();
    void ShowTimeUp();
    void ShowElimination(NorbleBody& norble, std::string_view feedLine);
    void ShowFall(NorbleBody& norble);
    void ShowRespawn(const NorbleBody& norble);
    void ShowEnding(bool playerWon);
    void ShowResults(int placement, bool playerWon);
    // Updates the timer and the counter. Call it every frame: the scoreboard follows every ScoreRefresh seconds, or at
    // once when forced.
    void UpdateHud(bool force);

    // Returns a line for the event feed: the text youKey for the local player, or otherKey with the name for anyone
    // else. Without keys, the line says that they fell.
    static std::string FeedLine(const NorbleBody& norble, std::string_view youKey, std::string_view otherKey);

private:
    const RoundManager& round;
    std::vector<Ref<CrownDisplay>> crowns;
    std::optional<MusicTrack> musicBefore; // the music track to return to after sudden death
    int shownDigit = -1;                   // the number of the countdown that was shown last
    float scoreTimer = 0;                  // seconds until the scoreboard is refreshed
};
