#include "game/ads/provider/MockAds.h"

#include <algorithm>
#include <utility>

namespace {
constexpr float ShortestLoad = 0.05f; // shortest simulated loading time of an advertisement, in seconds
} // namespace

void MockAds::Initialize(const AdsOptions& settings) {
    options = settings;
    status = AdsStatus::Initializing;
    LoadRewarded();
    StatusChanged();
}

void MockAds::Tick(float dt) {
    if (loadTimer < 0) return;
    loadTimer -= dt;
    if (loadTimer > 0) return;
    loadTimer = -1;
    ready = !options.MockFail;
    status = AdsStatus::Ready; // the provider is ready even if MockFail keeps advertisements from loading
    StatusChanged();
}

void MockAds::LoadRewarded() {
    if (!ready && loadTimer < 0 && !showing) loadTimer = std::max(ShortestLoad, options.MockLoadSeconds);
}

void MockAds::ShowRewarded(std::string_view placement) {
    if (showing) return;
    if (std::exchange(ready, false) && !options.MockFail) {
        showing = placement;
        if (ShowRequested.HasListeners())
            ShowRequested(placement);
        else
            Finish(true);
        return;
    }
    LoadRewarded();
    RewardedFinished(placement, options.MockFail ? AdOutcome::Failed : AdOutcome::NotReady);
}

void MockAds::Finish(bool watchedToEnd) {
    if (!showing) return;
    const std::string placement = *std::exchange(showing, std::nullopt);
    LoadRewarded();
    RewardedFinished(placement, watchedToEnd ? AdOutcome::Rewarded : AdOutcome::Skipped);
}

void MockAds::Shutdown() {
    showing.reset();
    ready = false;
    loadTimer = -1;
    status = AdsStatus::NotStarted;
}
