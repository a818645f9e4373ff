#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/backend/ILobbyService.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct ModeDef;
struct RoomMember;
struct RoomStart;

// The room where the player and their friends gather before a match. Changes by other members arrive automatically.
namespace RoomSession {
// Keys and values of a room's data. Never change them: servers and other versions of the game use them, too.
inline constexpr std::string_view KeyMode = "mode", KeyState = "state", KeySeed = "seed", KeyReady = "ready",
                                  KeyNet = "net", KeyAddr = "addr", KeyFill = "fill", KeyBots = "bots",
                                  KeyMatch = "match", KeyEpoch = "epoch";
inline constexpr std::string_view StateWaiting = "waiting", StateStarting = "starting";
inline constexpr std::string_view NetServer = "server", NetDirect = "direct", NetLocal = "local";
inline constexpr int SeatCount = 8;
// Time the player has to join the room's match after its start; later, the match counts as missed.
inline constexpr double LateStartSeconds = 18;

const LobbyInfo* Current(); // the player's room, valid until the next change; null if there is none
bool InRoom();
bool Busy(); // whether a request about the room is in progress; its buttons are disabled meanwhile
std::string Code();
bool IsHost();
std::string ModeId();
bool IsStarting();
int MaxPlayers();
bool HasSeats();
bool IsPublic();
int BotSeats();
int Competitors();
std::vector<RoomMember> Members(); // the room's members, the host first
int ReadyCount();
bool AllReady();
bool MyReady();
bool IsInvited(std::string_view playerId);
bool StartedOnNetwork();
bool MissedStart();                  // whether the room's match runs without the player
extern Event<> Changed;              // raised when the room, or the player's part in it, changes
extern Event<std::string_view> Left; // raised when the player has left the room; passes the reason
// Raised for the host when a player has answered an invitation.
extern Event<const std::string& /*name*/, const std::string& /*outcome*/> InviteAnswered;

// Create, enter or leave a room, or get ready. They return false if they fail, after showing the player why.
RoomCreateOptions DefaultOptions();
Task<bool> CreateAsync(RoomCreateOptions options = DefaultOptions());
Task<bool> JoinAsync(std::string code);
Task<bool> AcceptInviteAsync(RoomInvite invite);
Task<> LeaveAsync();
Task<bool> SetReadyAsync(bool ready);
// Actions for the room's host only.
Task<bool> SetModeAsync(std::string modeId);
Task<bool> SetSeatAsync(int index, std::string state);
Task<bool> SetSettingsAsync(bool isPublic, int levelMin, int levelMax);
Task<bool> InviteAsync(std::string playerId, int seat);
Task<bool> KickAsync(std::string playerId);
Task<bool> StartAsync();
void KeepBlockedOut();

// Set by the code that plays the room's match. If it returns false, it can't start the match right now and is called
// again.
extern std::function<bool(const RoomStart&)> StartHandler;
extern bool PlayedOnServer; // whether the running match is played on a server; set by the code that plays it
void MarkMissed();          // call when the player can no longer join the room's match
Task<> ResetAfterMatchAsync();
void Tick();

std::string LevelLabel(int levelMin, int levelMax);
std::string TeamSplit(const ModeDef& mode, int count); // team sizes such as "3v2"; empty for modes without teams
std::vector<std::string> RoomModeIds();

void ResetStatics();
} // namespace RoomSession
