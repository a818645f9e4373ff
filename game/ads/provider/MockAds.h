#pragma once

#include "engine/base/Ref.h"
#include "game/ads/provider/IAdsProvider.h"

#include <optional>

// Pretended advertisements: they load for a while, and somebody else shows them.
class MockAds final : public IAdsProvider, public Referable {
public:
    // Shows one, and calls Finish when it is over. When nobody listens, it counts as watched at once.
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
    float loadTimer = -1;               // seconds left; below 0 nothing loads
    std::optional<std::string> showing; // the placement
};
