#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerWallet.h"

#include <array>
#include <cstdint>
#include <string>

// The seven-day calendar, and the game's day number.
namespace DailyRewards {
extern const std::array<Price, 7> Rewards;

int Today();                    // UTC days since 1970
std::int64_t UntilNext();       // seconds to the next UTC midnight
std::int64_t UntilDay(int day); // seconds to its beginning, 0 when it has begun
bool CanClaim();
int TodaySlot();
bool IsClaimed(int slot);
bool TryClaim(Price& reward);
extern Event<> Changed;
void ResetStatics();
} // namespace DailyRewards

// The double-experience event.
namespace LiveEvents {
extern bool ForceDoubleXp;

bool DoubleXpActive();
std::int64_t DoubleXpCountdown(); // seconds until it ends, or until it begins
std::string FormatShort(std::int64_t seconds);
std::string FormatCountdown(std::int64_t seconds);
void ResetStatics();
} // namespace LiveEvents
