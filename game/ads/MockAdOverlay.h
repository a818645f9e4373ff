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

// A full-screen test advertisement. The player can claim the reward after the countdown; closing it earlier asks for
// confirmation. At most one is open.
class MockAdOverlay final : public Component {
public:
    // `provider` is told once how the advertisement ended; it may be null.
    static MockAdOverlay& Open(MockAds* provider);
    // Whether a test advertisement is on the screen, also while it fades out.
    static bool IsOpen() { return Current() != nullptr; }
    static MockAdOverlay* Current();

    bool RewardReady() const { return !finished && elapsed >= seconds; }
    void Claim();      // claims the reward; does nothing before the countdown has ended
    void PressClose(); // does the same as a tap on the advertisement's close button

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
    Ref<UiPopup> question; // the confirmation dialog for closing early
    float seconds = 5, elapsed = 0;
    float fade = 0, clock = 0;
    bool finished = false;
    int shownSeconds = -1;
};
