#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/progress/Challenges.h"
#include "game/ui/effects/UiAnim.h"

#include <array>
#include <string>
#include <vector>

class CanvasGroup;
class Image;
class Label;
class ProgressionPage;
class UiButton;
class UiProgressBar;

// The daily and weekly challenges, and the bonus for finishing all three daily ones.
class ChallengesView final : public Component {
public:
    static ChallengesView& Build(RectTransform& root, ProgressionPage& page);

    void Refresh();
    bool ClaimFirstReady(); // claims the first reward that is ready; returns false if there is none

    void Update() override;

private:
    struct Row {
        ChallengePeriod Period = ChallengePeriod::Daily;
        int Index = 0;
        std::string Id; // id of the challenge that the row shows
        Ref<RectTransform> Root, Chips, Done;
        Ref<CanvasGroup> Group;
        Ref<Image> Disc, Icon;
        Ref<Label> Name;
        Ref<UiProgressBar> Bar;
        Ref<UiButton> Claim, Reroll; // Reroll: button that replaces the challenge; null in weekly rows
        UiSpring Pop{1};
        bool Claimable = false;
    };

    Row BuildRow(RectTransform& card, ChallengePeriod period, int index, Vec2 position, Vec2 size);
    void BuildBonus(RectTransform& card, float width);
    void Dress(Row& row, const ChallengeDef& def, const ChallengeState& state) const;
    void Bind(Row& row, const ChallengeState* state);
    void RefreshBonus();

    void Claim(Row& row);
    void ClaimBonus();
    void AskToReroll(const Row& row) const;
    void Celebrate(const ChallengeReward& reward, const RectTransform& from);

    Ref<ProgressionPage> page;
    std::vector<Row> rows; // one row for each challenge, daily and weekly ones alternately
    Ref<UiButton> bonusButton;
    Ref<RectTransform> bonusChips, bonusDone;
    std::array<Ref<Image>, Challenges::PerPeriod> bonusDots;
    Ref<Label> rerollHint;
    float clock = 0; // seconds that the view has been visible
    bool busy = false;
};
