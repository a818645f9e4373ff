#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>
#include <string_view>
#include <vector>

enum class FriendState;
struct FriendRow;
struct RecentPlayer;

enum class FriendAddResult { Added, Invalid, Self, Duplicate, Full, NotFound, Offline, Failed };

// The player's friends and friend requests, and the player's own friend code.
namespace FriendsHub {
// All rows of the friend list: received requests first, then friends online, friends offline and sent requests, each
// with the newest first. Copy what you keep: the list is replaced on every change.
const std::vector<FriendRow>& Rows();
const FriendRow* Find(std::string_view playerId);
const FriendRow* FindByCode(std::string_view rawCode);
int Count(FriendState state);
int FriendCount();
int IncomingCount();
int OutgoingCount();
int OnlineCount();
bool IsRecentAdded(const RecentPlayer& player);

bool Offline(); // true if there are no other players, real or simulated
bool Busy();    // true while the friend list is being loaded
bool Loaded();
extern Event<> Changed; // raised when the friend list or its loading state changes

std::string MyCodeRaw();
std::string MyCode(); // the player's own friend code, formatted for display

Task<> RefreshAsync();
Task<FriendAddResult> AddAsync(std::string input); // adds a friend by username or by friend code, in any spelling
Task<FriendAddResult> AddRecentAsync(RecentPlayer player);
// Accept or remove a friend request, or remove a friend. If this fails, the player sees a message.
Task<bool> AcceptAsync(FriendRow row);
Task<bool> RemoveAsync(FriendRow row); // removes a friend, or a request sent or received

void OnReady(); // call when another provider is in use or another account signed in
void OnBlockListChanged();
void ResetStatics();
} // namespace FriendsHub
