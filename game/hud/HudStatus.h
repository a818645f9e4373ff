#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

// In the upper corners: which round of a tournament this is, and how the connection to the others does.
class HudStatus {
public:
    explicit HudStatus(RectTransform& root);

    void SetTournamentRound(int round, int rounds, bool final);
    void SetNetwork(bool online, bool host);
    void Tick(float dt, float clock, const std::function<HudView::NetworkFigures()>& figures);

private:
    void RefreshNetwork(const HudView::NetworkFigures& figures);

    RectTransform *tournament, *network;
    Label *tournamentText, *networkText;
    Image* networkIcon;
    int shownRound = 0, shownRounds = 0;
    bool shownFinal = false, isHost = false, isFresh = false;
    HudView::NetworkFigures shownFigures;
    float tournamentBump = 0; // 1 when the round has just changed
    float refreshIn = 0;      // seconds
};
