#pragma once

#include "engine/base/Event.h"

#include <optional>
#include <string>
#include <string_view>

enum class GameModeKind;
struct PlayerProfile;

// Keys of the statistics counters.
namespace Stat {
inline constexpr std::string_view Matches = "matches", Wins = "wins", Tournaments = "tournaments", Podiums = "podiums",
                                  Crowns = "crowns", Hatches = "hatches", Merges = "merges", Level = "level",
                                  Friends = "friends", NorblesOwned = "norbles_owned",
                                  CosmeticsOwned = "cosmetics_owned", Sessions = "sessions";
inline constexpr std::string_view Top3 = "top3", Rounds = "rounds", Drops = "drops", GoldenDrops = "golden_drops",
                                  Goals = "goals", RaceFinish = "race_finish", KothPoints = "koth_points",
                                  PotatoPass = "potato_pass", PotatoSurvive = "potato_survive",
                                  HexSurvive = "hex_survive", Knockouts = "knockouts", Dashes = "dashes",
                                  Abilities = "abilities", Chests = "chests", CosmeticsBought = "cosmetics_bought",
                                  Outfits = "outfits", DailyClaims = "daily_claims", FriendsAdded = "friends_added",
                                  RoomsCreated = "rooms_created", RoomMatches = "room_matches",
                                  Challenges = "challenges", Tiers = "tiers";

std::string_view ModeKey(GameModeKind kind);
std::string MatchesIn(GameModeKind kind);
std::string WinsIn(GameModeKind kind);
std::optional<std::string_view> ModeOf(std::string_view key);
// True for counters computed from other profile data instead of being stored.
bool IsDerived(std::string_view key);
} // namespace Stat

// The player's statistics: adds to the counters and reads them.
namespace PlayerStats {
inline constexpr int MaxValue = 1'000'000'000;

void Count(std::string_view key, int amount = 1);
int Get(std::string_view key);
void Flush();
bool HasUnsaved();
void MarkSaved();
void Repair(PlayerProfile& profile);
extern Event<std::string_view, int, int> Changed; // passes the counter's key, the amount added and the new value
void ResetStatics();
} // namespace PlayerStats
