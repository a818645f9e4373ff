#pragma once

#include "engine/base/Event.h"
#include "game/ads/provider/IAdsProvider.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct MatchReward;

namespace AdPlacement {
// Id of the advertisement in the shop that pays free currency.
inline constexpr std::string_view FreeKristal = "free_kristal";
// Id of the advertisement after a match that doubles the reward.
inline constexpr std::string_view DoubleRewards = "double_rewards";
} // namespace AdPlacement

// Rewards for watching advertisements, with a daily limit for each placement. The day changes at 00:00 UTC.
namespace AdService {
void Start(); // call once, after the player's profile is loaded
void Tick(float dt);

bool Started();
bool Disabled(); // whether advertisements are switched off: by -noads, or by remote configuration for all players
bool Busy();     // whether an advertisement is showing
bool CanOffer(std::string_view placement); // whether to show the button for an advertisement; it may still have to load
bool Ready();
int UsedToday(std::string_view placement);
int DailyCap(std::string_view placement);
bool CapReached(std::string_view placement);
int FreeKristalAmount();

// Shows an advertisement. `done` is called exactly once with the result, immediately if none can be shown. Rewards
// granted in `done` are saved together with the daily count.
void Show(std::string_view placement, std::function<void(AdOutcome)> done = {});
int GrantFreeKristal(); // pays the free currency for an advertisement; returns the amount
void GrantDouble(const std::shared_ptr<MatchReward>& reward); // doubles a match reward; works once per reward

bool IsMock();
std::string_view ProviderName();
AdsStatus Status();
extern Event<> Changed; // raised when the advertisements on offer may have changed
void ResetStatics();
} // namespace AdService
