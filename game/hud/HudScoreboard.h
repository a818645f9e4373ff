#pragma once

#include "game/core/Minigame.h"
#include "game/hud/HudPieces.h"
#include "game/hud/HudView.h"

#include <array>

class CanvasGroup;

// The standings during a round: the best four and the player, or the goals of two teams. Hidden in games where the last
// one standing wins.
class HudScoreboard final : public MatchScoreboard {
public:
    static constexpr int MaxRows = 5;

    HudScoreboard(RectTransform& root, HudView& view);
    void Configure(Minigame& game, const NorbleList& participants, NorbleBody* player) override;
    void Refresh(Minigame& game, const NorbleList& participants, const NorbleList& eliminated) override;
    void Hide() override { Show(false, false); }

    void MakeRoom(bool on);                       // hides the team scores while the results card covers them
    void Tick(float dt, float clock, float rise); // rise: how far the team scores move up, see HudHeadline

private:
    struct Row {
        RectTransform* Root = nullptr;
        CanvasGroup* Fade = nullptr;
        Image *Art = nullptr, *Badge = nullptr, *Dot = nullptr, *ScoreIcon = nullptr;
        Label *Rank = nullptr, *Name = nullptr, *Score = nullptr;
        float Lift = 0;

        Ref<NorbleBody> Shown;
        int ShownRank = -1;
        bool Mine = false, Used = false, HasScore = false;
        // Bump: animation after a change of the score, runs from 1 to 0. Target: the y position to which the row
        // slides.
        float Bump = 0, Target = 0;
    };
    struct Team {
        RectTransform* Pill = nullptr;
        Label *Name = nullptr, *Score = nullptr;
        int Shown = -1;
        float Bump = 0; // animation after a goal: runs from 1 to 0
    };

    void BuildRow(int number);
    void BuildTeam(int number);
    void Show(bool list, bool teams);
    void RefreshTeams(Minigame& game);
    Row& RowFor(const NorbleBody& body);
    void Fill(Row& row, NorbleBody& body, int rank, Minigame& game);
    void Dress(Row& row, bool mine);
    float CoverOf(const Row& row) const;

    HudView* hud;
    RectTransform *list, *teamLine;
    std::array<Row, MaxRows> rows;
    std::array<Team, 2> teams;
    NorbleList order;             // the latest ranking
    NorbleBody* player = nullptr; // not dereferenced unless it is in the ranking: the body may be gone
    bool listOn = false, teamsOn = false, makesRoom = false;
    // Right margin of the scores in layout units, and how much a row jumps when its score changes.
    float scoreEnd = 47, bumpSize = 1;
};
