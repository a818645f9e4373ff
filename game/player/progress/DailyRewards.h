#pragma once

#include "engine/base/Event.h"
#include "game/player/Price.h"

#include <array>
#include <cstdint>
#include <string>

// The seven-day calendar of login rewards, and the day number used by everything daily.
namespace DailyRewards {
extern const std::array<Price, 7> Rewards;

int Today();                    // number of today: UTC days since 1970
std::int64_t UntilNext();       // seconds to the next UTC midnight
std::int64_t UntilDay(int day); // seconds until the day begins, 0 if it has begun
bool CanClaim();
int TodaySlot();
bool IsClaimed(int slot);
bool TryClaim(Price& reward);
extern Event<> Changed;
void ResetStatics();
} // namespace DailyRewards

// The event that doubles experience points, on weekends for example.
namespace LiveEvents {
extern bool ForceDoubleXp;

bool DoubleXpActive();
std::int64_t DoubleXpCountdown(); // seconds until the event ends, or until it begins if it is not running
std::string FormatShort(std::int64_t seconds);
std::string FormatCountdown(std::int64_t seconds);
void ResetStatics();
} // namespace LiveEvents
