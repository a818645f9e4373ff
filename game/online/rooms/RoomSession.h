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

// The room in which the player and his friends gather before a match. What the others change arrives by itself.
namespace RoomSession {
// Names and values in a room's data. Servers and other versions know them.
inline constexpr std::string_view KeyMode = "mode", KeyState = "state", KeySeed = "seed", KeyReady = "ready",
                                  KeyNet = "net", KeyAddr = "addr", KeyFill = "fill", KeyBots = "bots",
                                  KeyMatch = "match", KeyEpoch = "epoch";
inline constexpr std::string_view StateWaiting = "waiting", StateStarting = "starting";
inline constexpr std::string_view NetServer = "server", NetDirect = "direct", NetLocal = "local";
inline constexpr int SeatCount = 8;
inline constexpr double LateStartSeconds = 18; // a start that nobody could take for so long is over

const LobbyInfo* Current(); // until the next change; none outside a room
bool InRoom();
bool Busy(); // buttons wait
std::string Code();
bool IsHost();
std::string ModeId();
bool IsStarting();
int MaxPlayers();
bool HasSeats();
bool IsPublic();
int BotSeats();
int Competitors();
std::vector<RoomMember> Members(); // the host first
int ReadyCount();
bool AllReady();
bool MyReady();
bool IsInvited(std::string_view playerId);
bool StartedOnNetwork();
bool MissedStart();                  // the room plays without the player
extern Event<> Changed;              // any of these
extern Event<std::string_view> Left; // why
extern Event<const std::string& /*name*/, const std::string& /*outcome*/> InviteAnswered; // for the host

// False when it did not happen; the player has been told why.
RoomCreateOptions DefaultOptions();
Task<bool> CreateAsync(RoomCreateOptions options = DefaultOptions());
Task<bool> JoinAsync(std::string code);
Task<bool> AcceptInviteAsync(RoomInvite invite);
Task<> LeaveAsync();
Task<bool> SetReadyAsync(bool ready);
// The host's.
Task<bool> SetModeAsync(std::string modeId);
Task<bool> SetSeatAsync(int index, std::string state);
Task<bool> SetSettingsAsync(bool isPublic, int levelMin, int levelMax);
Task<bool> InviteAsync(std::string playerId, int seat);
Task<bool> KickAsync(std::string playerId);
Task<bool> StartAsync();
void KeepBlockedOut();

// Whoever plays the room's match. False when he can't take it now: he is asked again.
extern std::function<bool(const RoomStart&)> StartHandler;
extern bool PlayedOnServer; // the match that runs; its player sets it
void MarkMissed();          // the match can't be joined any more
Task<> ResetAfterMatchAsync();
void Tick();

std::string LevelLabel(int levelMin, int levelMax);
std::string TeamSplit(const ModeDef& mode, int count); // "3v2"; empty where there are no teams
std::vector<std::string> RoomModeIds();

void ResetStatics();
} // namespace RoomSession
