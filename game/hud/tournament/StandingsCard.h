#pragma once

#include "game/hud/tournament/TournamentPieces.h"

#include <vector>

class CanvasGroup;
class NorbleAvatar;
class Tournament;
struct TournamentEntry;

enum class StandingsMode { Intro, Round, PlayerOut };

// Everybody in a tournament, the best first. Who fell just now gets a stamp.
class StandingsCard {
public:
    static constexpr Vec2 Size{760, 462};

    explicit StandingsCard(RectTransform& parent, const UiPlace& place);
    RectTransform& Root() const { return *card; }

    void Fill(const Tournament& tournament, StandingsMode mode);
    // Rows slide in, then the stamps fall.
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
        float Time = 0, StampTime = 0; // seconds; the second one since the stamp hit
        bool Falls = false, IsMine = false;
    };

    RectTransform* card;
    std::vector<Row> rows;
};
