#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/effects/UiAnim.h"

#include <vector>

class Image;
class Label;
class ProgressionPage;
class ScrollView;
class UiBadge;
class UiButton;
class UiProgressBar;

// The season pass: the player's tier, and a track with two rewards for each tier. The upper row is free, the lower row
// needs the premium track.
class SeasonTrackView final : public Component {
public:
    static constexpr float ArtSize = 80; // size of the rewards' pictures, in layout units
    static SeasonTrackView& Build(RectTransform& root, ProgressionPage& page);

    void ClaimTier(int tier, bool premium); // claims the tier's reward, like a tap on its card
    void ClaimAll();
    void OpenPremiumPopup();
    bool Busy() const { return busy; } // true while a claimed reward is celebrated

    void Update() override;

private:
    struct TierCard {
        int Tier = 0;
        bool Premium = false;
        Ref<RectTransform> Root, Claimed, Lock, ClaimPill;
        Ref<Image> Glow;
        UiSpring Pop{1};
        bool Claimable = false;
    };
    struct Node {
        Ref<Image> Disc;
        bool Reached = false;
    };

    void BuildAll(); // builds the view for the current season
    void BuildSeasonCard(float height);
    void BuildTrack(Vec2 size);
    void BuildRail(int tiers);
    void AddNode(int tier, float x);
    TierCard BuildCard(int tier, bool premium, Vec2 position);

    void Refresh();
    void RefreshCard(TierCard& card);
    void RefreshRail(int tier, float fraction);
    void RefreshPremiumButton();
    void ScrollToCurrent();
    void ShowCardsInSight();

    void Tap(TierCard& card);
    void Claim(TierCard& card);
    void ShowNext(std::vector<const CosmeticDef*> items, std::vector<HatchResult> hatches);
    void BuyPremium();

    Ref<ProgressionPage> page;
    int number = 0;              // number of the season that the view was built for
    std::vector<TierCard> cards; // cards of the rewards, two for each tier, the free one first
    std::vector<Node> nodes;
    Ref<ScrollView> scroll;
    Ref<RectTransform> content, railFill, medallion, premiumChip;
    Ref<Label> tierNumber;
    Ref<UiProgressBar> bar;
    Ref<UiButton> premiumButton, claimAll;
    Ref<UiBadge> claimAllBadge;
    UiSpring medallionPop{1};
    float clock = 0; // seconds that the view has been visible
    bool busy = false;
};
