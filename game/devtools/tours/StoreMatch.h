#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

class RoundManager;

// Matches for pictures that are to sell the game: they need a player who is still in.
namespace StoreMatch {
// Sees whether the player's creature falls or goes out in a round.
class PlayerDownWatch : public Referable {
public:
    explicit PlayerDownWatch(RoundManager* round); // none: it never does
    ~PlayerDownWatch() = default;
    bool Down() const { return down; }

private:
    bool down = false;
};

// From wherever the game is. The player's creature plays by itself.
Task<> Start(std::string mode, bool passCountdown);
bool IsPlayerOut();
void ShowPodium();  // the player won
void ClearScreen(); // of whatever would stand in the picture
void End();         // of that
} // namespace StoreMatch
