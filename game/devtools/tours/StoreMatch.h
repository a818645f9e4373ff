#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

class RoundManager;

// Matches for the screenshots and videos in app stores, in which the player should not be knocked out.
namespace StoreMatch {
// Notices when the player's norble falls or is eliminated in a round.
class PlayerDownWatch : public Referable {
public:
    explicit PlayerDownWatch(RoundManager* round); // with null, Down() stays false
    ~PlayerDownWatch() = default;
    bool Down() const { return down; }

private:
    bool down = false;
};

// Starts a match from any screen. A bot steers the player's norble.
Task<> Start(std::string mode, bool passCountdown);
bool IsPlayerOut();
void ShowPodium();  // shows a podium with the player as the winner
void ClearScreen(); // removes popups, toasts and hints, and holds back new toasts
void End();         // lets toasts appear again
} // namespace StoreMatch
