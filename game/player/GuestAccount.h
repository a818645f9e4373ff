#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerProfile.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// The local player's profile. Services read Current, change its fields in place and call Persist.
// Hold it for one operation only: Replace and UseSlot swap it.
// Of several copies of the game the first one has the profile; the others play with it as it is, and save nothing as
// long as that one is there.
namespace GuestAccount {
inline constexpr std::string_view FilePrefix = "guest_profile";
inline constexpr std::string_view PrefPrefix = "Quorbel.GuestProfile";
inline constexpr int StartDamla = 250;
inline constexpr int StartKristal = 20;

// Loads on first use; none when there is no profile.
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
// False when something could not be deleted, or another copy of the game would write it again. The profile is
// forgotten all the same.
bool Delete();
bool IsSaved(); // false in a second copy of the game

// Saves, or leaves it to the end of the outermost batch.
void Persist();
void BeginBatch();
void EndBatch();
void Save();

// Whatever belongs together is saved together.
class Batch {
public:
    Batch() { BeginBatch(); }
    ~Batch() { EndBatch(); }
    Batch(const Batch&) = delete;
    Batch& operator=(const Batch&) = delete;
};

extern Event<> Changed; // another profile, or another name
extern Event<> Saved;
extern Event<std::string_view> Warned; // from the session's begin on: the key of a text that the player should read

std::int64_t Now(); // Unix seconds, UTC
std::string ValidOrRandom(std::string_view name);
std::optional<PlayerProfile> Parse(std::string_view json);
std::string ToJson(const PlayerProfile& profile, bool indented);
void Upgrade(PlayerProfile& profile);
void ResetStatics();
} // namespace GuestAccount
