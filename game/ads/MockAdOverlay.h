#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

class BootMascot;
class CanvasGroup;
class Image;
class MockAds;
class UiButton;
class UiPopup;
class UiProgressBar;

// A pretended advertisement over the whole screen. Whoever stays to the end may claim his reward; who closes it before
// is asked whether he means it. There is one at most.
class MockAdOverlay final : public Component {
public:
    // Tells the provider how it ended, once; without one nobody hears.
    static MockAdOverlay& Open(MockAds* provider);
    static bool IsOpen() { return Current() != nullptr; } // also while it fades away
    static MockAdOverlay* Current();

    bool RewardReady() const { return !finished && elapsed >= seconds; }
    void Claim();      // nothing before its time
    void PressClose(); // as its button does

    void Update() override;
    void Destroyed() override;
    static void ResetStatics();

private:
    void Build();
    void BuildCard(RectTransform& root);
    void BuildCorner(RectTransform& root);
    void ShowSecondsLeft();
    void OfferReward();
    void Rock();
    void End(bool watchedToEnd);

    Ref<MockAds> mock;
    Ref<CanvasGroup> group;
    Ref<RectTransform> corner, card, countdown;
    Ref<Image> glow;
    Ref<BootMascot> mascot;
    Ref<UiProgressBar> bar;
    Ref<UiButton> claim;
    Ref<UiPopup> question; // whether to leave early
    float seconds = 5, elapsed = 0;
    float fade = 0, clock = 0;
    bool finished = false;
    int shownSeconds = -1;
};
