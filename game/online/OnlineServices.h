#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <exception>
#include <string>
#include <string_view>

class TextMap;
enum class BackendStatus;
struct AccountInfo;

// The game's access to the backend. Screens ask here for the online status, the signed-in account and other players'
// names.
namespace OnlineServices {
extern bool ForceOffline;  // whether to play without any server
extern bool SimulateWorld; // whether to simulate other players when no server is available
extern float MockSpeed;    // speed at which the simulated players act, 1 is normal

// Reads -api, -noapi, -offline, -mockworld, -mocklinks and -fastmock. Runs that take screenshots always use simulated
// players.
void ApplyCommandLine();

// Connects to the backend. Call once per run. Ends as soon as a provider, online or offline, is in use, at the latest
// after eight seconds.
Task<> StartAsync();
Task<> RetryAsync();  // tries the server again, also after an offline start
void LookForServer(); // tries the server again if there are no other players

bool IsOnline();
bool IsReady();         // whether a backend provider, online or offline, is in use
bool HasOtherPlayers(); // whether there are other players, real or simulated
BackendStatus Status();
std::string_view StatusName(); // the server connection's status, for the log
std::string StatusKey();
Color StatusColor();
std::string PlayerId();       // the signed-in player's id, or empty
const AccountInfo* Account(); // the signed-in account; valid until the next change
extern Event<> Changed;       // raised when the connection or the signed-in account changes

// Sets what friends see the player doing: "menu" or "match".
void SetActivity(std::string_view mode);
TextMap MyLookMap(); // the player's name, creature, level and outfit
std::string MyMetadataJson();

// Another player's name as shown on this device: blocked players and offensive names get a neutral one.
std::string DisplayName(std::string_view backendName);
std::string DisplayName(std::string_view backendName, std::string_view playerId);
std::string BotPlayerId(std::string_view nameKey);

std::string Message(const std::exception_ptr& error); // describes an error for the log
void LogTrouble(std::string_view what); // call inside a catch block: logs `what` together with the exception
std::string ErrorKey(const std::exception_ptr& error);
void ToastError(const std::exception_ptr& error);
void ShowMotdOnce(); // shows the message of the day, once per run

void ResetStatics();
} // namespace OnlineServices
