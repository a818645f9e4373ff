#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerProfile.h"
#include "game/player/norbles/NorbleClasses.h"

#include <optional>
#include <string_view>

struct HatchResult {
    const EggDef* Egg = nullptr;
    const NorbleClassDef* Class = nullptr;
    bool IsNew = false;
    int Copies = 0, Level = 0;
    int Damla = 0; // amount of bonus currency from the daily chest
};

struct MergeResult {
    const NorbleClassDef* Class = nullptr;
    int FromLevel = 0, ToLevel = 0;
    bool LevelUp = false;
    float BonusBefore = 0, BonusAfter = 0;
};

// The player's creature collection: copies of each class by level, eggs, and merging copies into a higher level.
namespace NorbleCollection {
NorbleEntry* Entry(std::string_view id);
NorbleEntry* Entry(PlayerProfile& profile, std::string_view id);
NorbleEntry& GetOrAdd(PlayerProfile& profile, std::string_view id);
int LevelOf(std::string_view id); // highest level of the player's copies of a creature class; 0 if they own none
int LevelIn(const NorbleEntry* entry);
bool Owns(std::string_view id);
int CountAt(std::string_view id, int level);
int OwnedCount();
int MergeableLevel(std::string_view id);
bool CanMerge(std::string_view id);
void MergeProgress(std::string_view id, int& have, int& need, int& level);
bool AnyMergeable();
bool IsNew(std::string_view id);
int AttentionCount();
bool WearsVariant(std::string_view id);
bool DailyChestReady();
const EggDef* DealEgg();
Price DealPrice(const EggDef& egg);
const NorbleClassDef& CopyOfTheDay();

void MarkSeen(std::string_view id);
bool SetVariant(std::string_view id, bool on);
bool Equip(std::string_view id);
std::optional<HatchResult> AddCopy(std::string_view id);
std::optional<MergeResult> Merge(std::string_view id);
std::optional<HatchResult> Hatch(const EggDef* egg);
std::optional<HatchResult> HatchFree(const EggDef* egg);
std::optional<HatchResult> BuyCopy(std::string_view id, Price price);
HatchResult Open(const EggDef& egg);
void MigrateStyles(PlayerProfile& profile);
void Repair(PlayerProfile& profile);
extern Event<> Changed;
void ResetStatics();
} // namespace NorbleCollection
