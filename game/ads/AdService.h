#pragma once

#include "engine/base/Event.h"
#include "game/ads/provider/IAdsProvider.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct MatchReward;

namespace AdPlacement {
inline constexpr std::string_view FreeKristal = "free_kristal";     // in the shop
inline constexpr std::string_view DoubleRewards = "double_rewards"; // after a match
} // namespace AdPlacement

// What the player gets for watching an advertisement, and how often a day. Days turn at 00:00 UTC.
namespace AdService {
void Start(); // once, when the player is known
void Tick(float dt);

bool Started();
bool Disabled();                           // by -noads, or for everybody
bool Busy();                               // one is showing
bool CanOffer(std::string_view placement); // it may still have to load
bool Ready();
int UsedToday(std::string_view placement);
int DailyCap(std::string_view placement);
bool CapReached(std::string_view placement);
int FreeKristalAmount();

// Done hears how it ended, exactly once; of a refusal at once. What it grants is saved together with the count.
void Show(std::string_view placement, std::function<void(AdOutcome)> done = {});
int GrantFreeKristal();                                       // how much that was
void GrantDouble(const std::shared_ptr<MatchReward>& reward); // once for each reward

bool IsMock();
std::string_view ProviderName();
AdsStatus Status();
extern Event<> Changed; // any of these answers may be another one
void ResetStatics();
} // namespace AdService
