/*
 * Lists the fields of the player's saved records. Each Describe() hands its fields to a
 * RecordFields one by one, as a name and the member itself. PlayerProfile::Describe() is the root,
 * and the records in its lists, such as friends and challenges, have a Describe() of their own. A
 * new member is not part of the record until it gets a line here.
 */
#include "game/player/PlayerProfile.h"

#include "engine/store/Record.h"

// These names are used in the players' saved files: add fields, but never rename one.

void NorbleEntry::Describe(RecordFields& field) {
    field("Id", Id);
    field("Counts", Counts);
    field("Variant", Variant);
    field("Seen", Seen);
}

void FriendEntry::Describe(RecordFields& field) {
    field("Name", Name);
    field("NameKey", NameKey);
    field("Code", Code);
    field("Style", Style);
    field("Color", Color);
    field("Pending", Pending);
    field("AddedUtc", AddedUtc);
}

void RecentPlayer::Describe(RecordFields& field) {
    field("NameKey", NameKey);
    field("Style", Style);
    field("Color", Color);
}

void BlockedPlayer::Describe(RecordFields& field) {
    field("PlayerId", PlayerId);
    field("Name", Name);
    // Counted in 100-nanosecond ticks, while FriendEntry::AddedUtc is in Unix seconds; the two
    // can't be compared directly.
    field("AtUtc", AtUtc);
}

void StatEntry::Describe(RecordFields& field) {
    field("Key", Key);
    field("Value", Value);
}

void ChallengeState::Describe(RecordFields& field) {
    // Done() is not stored because it follows from the numbers: a target of 5 with a progress of 5
    // is done. Claimed is stored, as it can't be derived.
    field("Id", Id);
    field("Target", Target);
    field("Progress", Progress);
    field("Claimed", Claimed);
}

void LeftSeason::Describe(RecordFields& field) {
    // Holds the same five values that PlayerProfile keeps for the current season under names that
    // begin with "Season".
    field("Id", Id);
    field("Points", Points);
    field("Premium", Premium);
    field("ClaimedFree", ClaimedFree);
    field("ClaimedPremium", ClaimedPremium);
}

void PlayerProfile::Describe(RecordFields& field) {
    field("Version", Version);
    field("Id", Id);
    field("Name", Name);
    field("CreatedUtc", CreatedUtc);
    field("LastPlayedUtc", LastPlayedUtc);
    field("Sessions", Sessions);
    field("NameChanges", NameChanges);
    field("Damla", Damla);
    field("Kristal", Kristal);
    field("Xp", Xp);
    field("Matches", Matches);
    field("Wins", Wins);
    field("WeekWins", WeekWins);
    // Tells which week WeekWins belongs to. At 1,700,000,000 Unix seconds the week is
    // 1,700,000,000 / 604,800 = 2810, rounded down.
    field("WeekId", WeekId);
    field("Tournaments", Tournaments);
    field("Crowns", Crowns);
    field("Podiums", Podiums);
    field("BestPlacement", BestPlacement);
    field("Style", Style);
    field("Color", Color);
    // Like Friends below, filled only in profiles of old versions; without this line their content
    // could not be read.
    field("OwnedStyles", OwnedStyles);
    field("Mode", Mode);
    field("DailyDay", DailyDay);
    field("DailyStreak", DailyStreak);
    field("Friends", Friends);
    field("Recent", Recent);
    field("Norbles", Norbles);
    field("ChestDay", ChestDay);
    field("Hatches", Hatches);
    field("Merges", Merges);
    field("Cosmetics", Cosmetics);
    field("NewCosmetics", NewCosmetics);
    field("Hat", Hat);
    field("Accessory", Accessory);
    field("Eyes", Eyes);
    field("Mouth", Mouth);
    field("Skin", Skin);
    field("Stats", Stats);
    // The current season's values are separate fields here. Earlier seasons are in LeftSeasons,
    // which is left out on purpose.
    field("SeasonId", SeasonId);
    field("SeasonPoints", SeasonPoints);
    field("SeasonPremium", SeasonPremium);
    field("SeasonClaimedFree", SeasonClaimedFree);
    field("SeasonClaimedPremium", SeasonClaimedPremium);
    field("ChallengeDay", ChallengeDay);
    field("ChallengeWeek", ChallengeWeek);
    field("DailyChallenges", DailyChallenges);
    field("WeeklyChallenges", WeeklyChallenges);
    field("RerollDay", RerollDay);
    field("DailyBonusDay", DailyBonusDay);
    field("AchievementsClaimed", AchievementsClaimed);
    field("AdDay", AdDay);
    field("AdDoubleCount", AdDoubleCount);
    field("AdKristalCount", AdKristalCount);
    field("AdsWatched", AdsWatched);
    field("Blocked", Blocked);
}
