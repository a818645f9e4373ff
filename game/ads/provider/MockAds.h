#pragma once

#include "engine/base/Ref.h"
#include "game/ads/provider/IAdsProvider.h"

#include <optional>

// Provider of test advertisements. It simulates loading; the game draws them.
class MockAds final : public IAdsProvider, public Referable {
public:
    // Asks a listener to show the advertisement and to call Finish() at the end. Without listeners it counts as watched
    // at once.
    Event<std::string_view> ShowRequested;
    void Finish(bool watchedToEnd);
    float AdSeconds() const { return options.MockSeconds; }
    bool Showing() const { return showing.has_value(); }

    std::string_view Name() const override { return "MockAds"; }
    bool IsMock() const override { return true; }
    AdsStatus Status() const override { return status; }
    bool RewardedReady() const override { return ready; }

    void Initialize(const AdsOptions& settings) override;
    void LoadRewarded() override;
    void ShowRewarded(std::string_view placement) override;
    void SetConsent(bool personalizedAds) override { options.PersonalizedAds = personalizedAds; }
    void Tick(float dt) override;
    void Shutdown() override;

private:
    AdsOptions options;
    AdsStatus status = AdsStatus::NotStarted;
    bool ready = false;
    float loadTimer = -1;               // seconds until the advertisement is loaded; negative if none is loading
    std::optional<std::string> showing; // placement of the advertisement that is showing
};
