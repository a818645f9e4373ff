#pragma once

#include "game/hud/tournament/TournamentPieces.h"

#include <vector>

class Tournament;

// The rounds in a row: behind one, now, and ahead.
class TournamentTrack {
public:
    explicit TournamentTrack(RectTransform& parent, const UiPlace& place);
    RectTransform& Root() const { return *root; }
    void Fill(const Tournament& tournament);

    // "8 to 5", for the round of that number
    static std::function<std::string()> NameOf(int round);

private:
    RectTransform* root;
    std::vector<TournamentPieces::Chip> chips;
};
