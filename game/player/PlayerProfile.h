#pragma once

#include <cstdint>
#include <string>
#include <vector>

class RecordFields;

// The player's copies of one creature class, counted by level: Counts[0] is level 1.
struct NorbleEntry {
    std::string Id;
    std::vector<int> Counts;
    bool Variant = false; // whether the player wears this class in its variant colours
    bool Seen = false;

    void Describe(RecordFields& field);
};

struct FriendEntry {
    std::string Name, NameKey, Code, Style, Color;
    bool Pending = false;
    std::int64_t AddedUtc = 0; // when the friend was added, in Unix seconds

    void Describe(RecordFields& field);
};

struct RecentPlayer {
    std::string NameKey; // text key of the player's name, or "=" followed by a literal name
    std::string Style, Color;

    void Describe(RecordFields& field);
};

struct BlockedPlayer {
    std::string PlayerId, Name;
    std::int64_t AtUtc = 0; // time of blocking, in 100-nanosecond ticks since the year 1

    void Describe(RecordFields& field);
};

struct StatEntry {
    std::string Key;
    int Value = 0;

    void Describe(RecordFields& field);
};

struct ChallengeState {
    std::string Id;
    int Target = 0, Progress = 0;
    bool Claimed = false;

    bool Done() const { return Progress >= Target; }
    void Describe(RecordFields& field);
};

// The player's points and claimed rewards in a season other than the current one.
struct LeftSeason {
    int Id = 0, Points = 0;
    bool Premium = false;
    std::vector<int> ClaimedFree, ClaimedPremium;

    void Describe(RecordFields& field);
};

// Everything the local player owns and has done. The profile file stores these fields under these names, in this order.
struct PlayerProfile {
    static constexpr int CurrentVersion = 6;

    int Version = CurrentVersion;
    std::string Id; // player id: "g_" and 32 hexadecimal digits; never changes
    std::string Name;
    std::int64_t CreatedUtc = 0, LastPlayedUtc = 0; // when the profile was created and last played, in Unix seconds
    int Sessions = 0, NameChanges = 0;
    int Damla = 0, Kristal = 0;
    int Xp = 0;
    int Matches = 0, Wins = 0, WeekWins = 0;
    int WeekId = 0; // the week that WeekWins counts: Unix seconds / 604,800
    int Tournaments = 0, Crowns = 0, Podiums = 0, BestPlacement = 0;
    std::string Style, Color;             // creature class and colour the player wears
    std::vector<std::string> OwnedStyles; // creature classes owned; only in profiles of old versions
    std::string Mode;
    int DailyDay = 0, DailyStreak = 0; // UTC day of the last daily reward, and how many days in a row
    std::vector<FriendEntry> Friends;  // friend list; only in profiles of old versions
    std::vector<RecentPlayer> Recent;
    std::vector<NorbleEntry> Norbles;
    int ChestDay = 0, Hatches = 0, Merges = 0;
    std::vector<std::string> Cosmetics, NewCosmetics;
    std::string Hat, Accessory, Eyes, Mouth, Skin;
    std::vector<StatEntry> Stats;
    int SeasonId = 0, SeasonPoints = 0;
    bool SeasonPremium = false;
    std::vector<int> SeasonClaimedFree, SeasonClaimedPremium;
    int ChallengeDay = 0, ChallengeWeek = 0;
    std::vector<ChallengeState> DailyChallenges, WeeklyChallenges;
    int RerollDay = 0, DailyBonusDay = 0;
    std::vector<std::string> AchievementsClaimed; // claimed achievement tiers, such as "wins:0"
    int AdDay = 0, AdDoubleCount = 0, AdKristalCount = 0, AdsWatched = 0;
    std::vector<BlockedPlayer> Blocked;

    // Seasons other than the current one, the last one left at the end. Not part of Describe(): only the file on this
    // device stores them, after the other fields.
    std::vector<LeftSeason> LeftSeasons;

    void Describe(RecordFields& field);
};
