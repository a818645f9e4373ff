#pragma once

#include "engine/base/Task.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

// Summary of a server's response times.
struct LatencySummary {
    std::string_view Target; // what was measured: "api", or "gs" for a game server
    std::string Server;
    double Median = 0, Average = 0, P95 = 0; // response times in milliseconds
    int Samples = 0;
    std::string_view Transport; // protocol of the measured connection: "https", "https-uwr" or "udp"
    std::string Network;        // the player's network: "cellular", "wifi", "lan" or "unknown"
};

// Counts how often things happen in the game, only for players who have agreed. The counts are sent to the game's
// server.
//     Analytics::Track("player_report", {{"reason", reason}, {"ok", isSent}});
namespace Analytics {
inline constexpr float FlushSeconds = 60;
inline constexpr std::size_t MaxCounters = 200, MaxPings = 8;

void Start(); // call once, after the player's profile is loaded
bool Started();
bool Enabled(); // whether the player has agreed to analytics

// Counts an event by its name. The details only appear in the log, with -analyticsdebug. Events are also added to the
// crash reporter's breadcrumbs.
using Detail = std::pair<std::string_view, std::variant<bool, int, std::string_view>>;
void Track(std::string_view event, std::initializer_list<Detail> details = {});
void Screen(std::string_view name);
void MatchStart(std::string_view mode, bool online, int players, bool tournament);
void MatchEnd(std::string_view mode, int placement, int total, bool won, float seconds, bool online);
void Ad(std::string_view placement, std::string_view outcome);
void RecordPing(const LatencySummary& ping);

void Tick(float seconds);
void Flush(); // sends all counts now; for when the program may end at any moment
// Sends all counts now. Returns true if the server has accepted them.
Task<bool> FlushNowAsync();
void RequestDeletion(); // deletes the event counts that were not sent yet

int EventsThisSession();
int PendingPings();
// The server's answer to the last ping report: "accepted 1, rejected 0, TR / Europe/Istanbul".
std::string LastPingReply();
float SessionSeconds();

void ResetStatics();
} // namespace Analytics
