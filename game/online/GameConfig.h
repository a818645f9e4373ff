#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>

class IRemoteConfigService;
class TextMap;

// Settings that can be changed on the server for all players at once, without a new version of the game. Each has a
// default and is clamped to safe limits.
namespace GameConfig {
const TextMap& Defaults();
IRemoteConfigService* Config(); // the settings from the server; null until a backend provider is in use
Task<> FetchAsync();
extern Event<> Updated;

bool DoubleXpForced();
bool DoubleXpWeekend();
std::string Motd(); // message of the day in the player's language; usually empty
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
