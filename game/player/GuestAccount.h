#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerProfile.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// The local player's profile. Services change the fields of Current() in place and then call Persist().
// Don't keep the pointer from Current(): Replace() and UseSlot() put another profile in its place.
// When several copies of the game run, only the first one saves. The others play with the profile they loaded and save
// nothing while the first one is running.
namespace GuestAccount {
inline constexpr std::string_view FilePrefix = "guest_profile";
inline constexpr std::string_view PrefPrefix = "Quorbel.GuestProfile";
inline constexpr int StartDamla = 250;
inline constexpr int StartKristal = 20;

// Loads the profile on first use. Null if there is none.
PlayerProfile* Current();
bool HasProfile();
std::string DisplayName();
std::string Slot();
void UseSlot(std::string_view name);
std::filesystem::path FilePath();
std::string PrefKey();

void EnsureLoaded();
PlayerProfile& Create(std::string_view name);
void BeginSession();
void Rename(std::string_view name);
void Replace(PlayerProfile profile);
// Deletes the profile. Returns false if a file could not be deleted, or if another running copy of the game would save
// the profile again. The profile in memory is dropped either way.
bool Delete();
bool SavesHere(); // whether this copy of the game saves the profile; false while another copy does

// Saves the profile now, or at the end of the outermost batch if one is open.
void Persist();
void BeginBatch();
void EndBatch();
void Save();

// While a Batch lives, Persist() only marks the profile. The end of the outermost batch saves once, so changes that
// belong together are never saved one without the other.
class Batch {
public:
    Batch() { BeginBatch(); }
    ~Batch() { EndBatch(); }
    Batch(const Batch&) = delete;
    Batch& operator=(const Batch&) = delete;
};

extern Event<> Changed; // raised when the profile was created, replaced, renamed or deleted
extern Event<> Saved;
extern Event<std::string_view> Warned; // raised to warn the player, but not before BeginSession(); passes a text key

std::int64_t Now(); // the current time in Unix seconds
std::string ValidOrRandom(std::string_view name);
std::optional<PlayerProfile> Parse(std::string_view json);
std::string ToJson(const PlayerProfile& profile, bool indented);
void Upgrade(PlayerProfile& profile);
void ResetStatics();
} // namespace GuestAccount
