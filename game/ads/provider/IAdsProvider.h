#pragma once

#include "engine/base/Event.h"

#include <string>
#include <string_view>

enum class AdsStatus { NotStarted, Initializing, Ready, Unavailable }; // of the provider, not of an advertisement

// How one ended. Only the first one earns a reward.
enum class AdOutcome { Rewarded, Skipped, NotReady, Failed, Disabled };

struct AdsOptions {
    std::string AppKeyAndroid, AppKeyIos;
    std::string RewardedAdUnitId;
    std::string UserId; // stands for the player; nobody can tell who he is
    bool PersonalizedAds = false, ChildDirected = false;
    bool TestMode = false;
    bool MockFail = false; // pretended ones never load
    float MockSeconds = 5; // that a pretended one runs
    float MockLoadSeconds = 1.2f;
};

// Whoever delivers advertisements. Every one that he is asked to show ends with RewardedFinished, also at once.
class IAdsProvider {
public:
    virtual ~IAdsProvider() = default;

    virtual std::string_view Name() const = 0;
    virtual bool IsMock() const = 0;
    virtual AdsStatus Status() const = 0;
    virtual bool RewardedReady() const = 0; // one is loaded
    Event<> StatusChanged;
    Event<std::string_view, AdOutcome> RewardedFinished; // the placement, as it was asked for

    virtual void Initialize(const AdsOptions& options) = 0;
    virtual void LoadRewarded() = 0; // unless one is loaded, loading or showing
    virtual void ShowRewarded(std::string_view placement) = 0;
    virtual void SetConsent(bool personalizedAds) = 0;
    virtual void Tick(float dt) = 0;
    virtual void Shutdown() = 0;
};
