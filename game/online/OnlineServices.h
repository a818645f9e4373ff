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

// Brings the game into touch with others: it starts the backend with what the game knows of its player, and tells
// what every screen wants to know of it.
namespace OnlineServices {
extern bool ForceOffline;  // asks no server
extern bool SimulateWorld; // pretended players, where no server answers
extern float MockSpeed;    // of theirs

// -api, -noapi, -offline, -mockworld, -mocklinks, -fastmock. Runs that take pictures stay among pretended players.
void ApplyCommandLine();

// Once in a run; done as soon as somebody answers, at the latest after eight seconds.
Task<> StartAsync();
Task<> RetryAsync();  // the server, also after a start without it
void LookForServer(); // the same when nobody answers so far

bool IsOnline();
bool IsReady();         // somebody answers, be it this device alone
bool HasOtherPlayers(); // real ones, or pretended ones
BackendStatus Status();
std::string_view StatusName(); // for the log
std::string StatusKey();
Color StatusColor();
std::string PlayerId();       // of whoever is signed in; else empty
const AccountInfo* Account(); // until the next change
extern Event<> Changed;       // any of these

// What the player is doing, for his friends to see: "menu" or "match".
void SetActivity(std::string_view mode);
TextMap MyLookMap(); // name, creature, level and outfit
std::string MyMetadataJson();

// How another player is called on this screen.
std::string DisplayName(std::string_view backendName);
std::string DisplayName(std::string_view backendName, std::string_view playerId);
std::string BotPlayerId(std::string_view nameKey);

std::string Message(const std::exception_ptr& error); // for the log
void LogTrouble(std::string_view what);               // and why, where an exception is caught
std::string ErrorKey(const std::exception_ptr& error);
void ToastError(const std::exception_ptr& error);
void ShowMotdOnce(); // the message of the day

void ResetStatics();
} // namespace OnlineServices
