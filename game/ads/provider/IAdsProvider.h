#pragma once

#include "engine/base/Event.h"

#include <string>
#include <string_view>

// Status of the advertisement provider, not of a single advertisement.
enum class AdsStatus { NotStarted, Initializing, Ready, Unavailable };

// How an advertisement ended. Only Rewarded earns a reward.
enum class AdOutcome { Rewarded, Skipped, NotReady, Failed, Disabled };

struct AdsOptions {
    std::string AppKeyAndroid, AppKeyIos;
    std::string RewardedAdUnitId;
    std::string UserId; // anonymous id of the player
    bool PersonalizedAds = false, ChildDirected = false;
    bool TestMode = false;
    bool MockFail = false; // for tests: whether test advertisements fail to load
    float MockSeconds = 5; // length of a test advertisement, in seconds
    float MockLoadSeconds = 1.2f;
};

// An advertisement network. Every call of ShowRewarded() ends with one RewardedFinished event, possibly during the
// call.
class IAdsProvider {
public:
    virtual ~IAdsProvider() = default;

    virtual std::string_view Name() const = 0;
    virtual bool IsMock() const = 0;
    virtual AdsStatus Status() const = 0;
    virtual bool RewardedReady() const = 0; // whether an advertisement is loaded and can be shown
    Event<> StatusChanged;
    // Raised when an advertisement has ended; passes the placement given to ShowRewarded(), and how it ended.
    Event<std::string_view, AdOutcome> RewardedFinished;

    virtual void Initialize(const AdsOptions& options) = 0;
    virtual void LoadRewarded() = 0; // loads an advertisement, unless one is already loaded, loading or showing
    virtual void ShowRewarded(std::string_view placement) = 0;
    virtual void SetConsent(bool personalizedAds) = 0;
    virtual void Tick(float dt) = 0;
    virtual void Shutdown() = 0;
};
