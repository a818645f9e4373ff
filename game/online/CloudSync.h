#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <cstdint>
#include <optional>
#include <string>

struct CloudRecord;
struct PlayerProfile;

// The profile follows its owner to his next device: the account keeps a copy, and the one with more progress wins.
namespace CloudSync {
inline constexpr float PushDelay = 4; // seconds after the last save on this device

bool Syncing();
std::int64_t LastSyncUtc();         // 0 for never
const std::string& LastResultKey(); // of the text that tells how it went; empty before the first
extern Event<> Changed;             // any of these

// Whether the account holds the profile as it is now. PushAsync may also fail.
Task<bool> PushAsync();
// Before another account is signed in: fails when this one's own progress could not be stored, which would then be
// lost. False when there is nothing of it to store.
Task<bool> FlushNowAsync();
void Flush(); // at once, if something waits

void OnReady();     // somebody else answers, or another account is signed in
void ForgetStamp(); // as if this device had never met the account

std::int64_t Progress(const PlayerProfile& profile);
std::optional<PlayerProfile> ProfileOf(const CloudRecord& record); // none when it can't be read

void Tick(float seconds);
void ResetStatics();
} // namespace CloudSync
