#pragma once

#include "game/hud/tournament/TournamentPieces.h"

#include <optional>

class Tournament;
class UiButton;
enum class GameModeKind;

// The panel beside the standings: the next game, and the countdown until it starts.
class NextGamePanel {
public:
    static constexpr Vec2 Size{340, 462};

    NextGamePanel(RectTransform& parent, const UiPlace& place);
    RectTransform& Root() const { return *card; }
    UiButton& Button() const { return *button; }
    TournamentPieces::WaitClock& Clock() { return *clock; }

    void Fill(const Tournament& tournament, GameModeKind game);

private:
    RectTransform* card;
    Label *stage, *name;
    std::optional<TournamentPieces::ModePicture> picture;
    std::optional<TournamentPieces::WaitClock> clock;
    UiButton* button;
};
