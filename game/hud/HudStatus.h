#pragma once

#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

// The pills in the upper corners: the round of a tournament, and the quality of the network connection.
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
    float tournamentBump = 0; // animation after the round has changed: runs from 1 to 0
    float refreshIn = 0;      // seconds until the network pill updates
};
