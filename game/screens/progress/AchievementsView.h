#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/progress/Achievements.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class Label;
class ProgressionPage;
class UiBadge;
class UiButton;

// The list of achievements: claimable ones first, then those closest to their next tier, completed ones last.
class AchievementsView final : public Component {
public:
    static AchievementsView& Build(RectTransform& root, ProgressionPage& page);

    bool ClaimFirstReady(); // claims the first reward that is ready; returns false if there is none
    void ClaimAll();

    void Update() override;

private:
    struct Card {
        const AchievementDef* Def = nullptr;
        Ref<RectTransform> Root;
        UiSpring Pop{1};
        bool Claimable = false;
    };

    void BuildHeader(RectTransform& face);
    void BuildFooter(RectTransform& face);
    void Rebuild();
    Card BuildCard(const AchievementDef& def, std::size_t index);
    void AddTexts(RectTransform& face, const AchievementDef& def, float x);
    void AddReward(RectTransform& face, const AchievementDef& def, std::size_t index);
    void RefreshHeader();

    void Claim(Card& card);
    void Celebrate(const RewardDef::Granted& granted, int bestTier, const RectTransform& from);

    Ref<ProgressionPage> page;
    std::vector<Card> cards; // the achievements' cards, in the order on the screen
    Ref<RectTransform> content;
    Ref<Label> pointsLabel, tiersLabel, levelLabel, hint, readyLabel;
    Ref<UiButton> claimAll;
    Ref<UiBadge> claimAllBadge;
    float cardWidth = 0;
    float clock = 0;                 // seconds since the cards were built
    bool busy = false, dirty = true; // busy: rewards are flying, and the list is rebuilt afterwards
};
