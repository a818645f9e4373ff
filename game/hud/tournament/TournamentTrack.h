#pragma once

#include "game/hud/tournament/TournamentPieces.h"

#include <vector>

class Tournament;

// All rounds of the tournament in a row, marked as done, current or still to come.
class TournamentTrack {
public:
    explicit TournamentTrack(RectTransform& parent, const UiPlace& place);
    RectTransform& Root() const { return *root; }
    void Fill(const Tournament& tournament);

    // Returns the text for a round (counted from 1): "8 to 5" are the players before and after it.
    static std::function<std::string()> NameOf(int round);

private:
    RectTransform* root;
    std::vector<TournamentPieces::Chip> chips;
};
