#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>

class IRemoteConfigService;
class TextMap;

// Values that can be changed for all players at once, without a new version. Each has its default, and bounds that no
// change can lead it out of.
namespace GameConfig {
const TextMap& Defaults();
IRemoteConfigService* Config(); // none until somebody answers
Task<> FetchAsync();
extern Event<> Updated;

bool DoubleXpForced();
bool DoubleXpWeekend();
std::string Motd(); // the message of the day in the player's language; mostly empty
bool Maintenance();
std::string LeaderboardWeekly();
std::string LeaderboardTotal();
std::string LeaderboardSoloWeekly();
std::string LeaderboardSoloTotal();
int RoomMaxPlayers();
int FriendsMax();
int PremiumPrice();
std::string GameServer();
int TournamentPrizeKristal();
int TournamentPrizeDamla();
bool AdsEnabled();
std::string AdsAppKeyAndroid();
std::string AdsAppKeyIos();
std::string AdsRewardedUnit();
int AdsFreeKristal();
int AdsFreeKristalDaily();
int AdsDoubleDaily();

void ResetStatics();
} // namespace GameConfig
