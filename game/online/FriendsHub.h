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

// The player's friends, and the code by which others find him.
namespace FriendsHub {
// Requests to him first, then who is online; among them the newest first. Copy what must outlast the next change.
const std::vector<FriendRow>& Rows();
const FriendRow* Find(std::string_view playerId);
const FriendRow* FindByCode(std::string_view rawCode);
int Count(FriendState state);
int FriendCount();
int IncomingCount();
int OutgoingCount();
int OnlineCount();
bool IsRecentAdded(const RecentPlayer& player);

bool Offline(); // there are no others
bool Busy();    // the list is on its way
bool Loaded();
extern Event<> Changed; // any of these

std::string MyCodeRaw();
std::string MyCode(); // as it is shown

Task<> RefreshAsync();
Task<FriendAddResult> AddAsync(std::string input); // a code, however it is typed, or a username
Task<FriendAddResult> AddRecentAsync(RecentPlayer player);
// What fails is told to the player.
Task<bool> AcceptAsync(FriendRow row);
Task<bool> RemoveAsync(FriendRow row); // also a request in either direction

void OnReady(); // somebody else answers, or another account is signed in
void OnBlockListChanged();
void ResetStatics();
} // namespace FriendsHub
