#pragma once

#include "game/hud/tournament/TournamentPieces.h"

#include <vector>

class CanvasGroup;
class NorbleAvatar;
class Tournament;
struct TournamentEntry;

enum class StandingsMode { Intro, Round, PlayerOut };

// The list of all entrants of a tournament, the best first. Those who were eliminated in the last round get a stamp.
class StandingsCard {
public:
    static constexpr Vec2 Size{760, 462};

    explicit StandingsCard(RectTransform& parent, const UiPlace& place);
    RectTransform& Root() const { return *card; }

    void Fill(const Tournament& tournament, StandingsMode mode);
    // Slides the rows in, then drops the stamps.
    void Tick(float dt, TournamentPieces::StarBursts& bursts);

private:
    struct Row {
        Row(RectTransform& list, int index);
        void Show(const TournamentEntry& entry, const Tournament& tournament, StandingsMode mode);
        void ShowStatus(const TournamentEntry& entry, const Tournament& tournament, StandingsMode mode);
        void Tick(float dt, TournamentPieces::StarBursts& bursts);
        void Stamp(float dt, TournamentPieces::StarBursts& bursts);
        void Dim(float art, float name);

        int Index;
        RectTransform* Root;
        CanvasGroup* Group;
        Image* Art;
        TournamentPieces::Badge Rank;
        NorbleAvatar* Avatar;
        Label* Name;
        TournamentPieces::Chip Status;
        RectTransform* StampRoot;
        Label* StampText;
        // Seconds since the row was filled, and since its stamp dropped (negative: not yet).
        float Time = 0, StampTime = 0;
        bool Falls = false, IsMine = false;
    };

    RectTransform* card;
    std::vector<Row> rows;
};
