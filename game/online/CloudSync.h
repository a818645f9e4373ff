#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <cstdint>
#include <optional>
#include <string>

struct CloudRecord;
struct PlayerProfile;

// Keeps a copy of the player's profile in their account, so that it follows them to other devices. If the two copies
// differ, the one with more progress wins.
namespace CloudSync {
inline constexpr float PushDelay = 4; // seconds from a save on this device to the upload

bool Syncing();
std::int64_t LastSyncUtc();         // time of the last cloud sync in Unix seconds; 0 if there was none
const std::string& LastResultKey(); // text key for the result of the last cloud sync; empty before the first one
extern Event<> Changed;             // raised when the time or the result of the last cloud sync changes

// Uploads the profile. Returns whether the account now holds the current profile. May also throw.
Task<bool> PushAsync();
// Uploads the profile before the player switches accounts. Throws if the upload fails, because the progress would be
// lost with the switch. Returns false if there is nothing to upload.
Task<bool> FlushNowAsync();
void Flush(); // uploads the profile at once if an upload is waiting

void OnReady();     // call when another provider is in use or another account signed in
void ForgetStamp(); // forgets the account and the cloud save that this device synced with last

std::int64_t Progress(const PlayerProfile& profile);
// Reads a profile from a cloud save; none if it is damaged.
std::optional<PlayerProfile> ProfileOf(const CloudRecord& record);

void Tick(float seconds);
void ResetStatics();
} // namespace CloudSync
