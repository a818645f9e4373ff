#pragma once

#include "engine/base/Task.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

// How long a server takes to answer, summed up.
struct LatencySummary {
    std::string_view Target; // "api", or "gs" for a game server
    std::string Server;
    double Median = 0, Average = 0, P95 = 0; // milliseconds
    int Samples = 0;
    std::string_view Transport; // "https", "https-uwr" or "udp"
    std::string Network;        // "cellular", "wifi", "lan" or "unknown"
};

// What the game learns about how it is played: how often something happened, from players who agreed to be counted.
//     Analytics::Track("player_report", {{"reason", reason}, {"ok", isSent}});
namespace Analytics {
inline constexpr float FlushSeconds = 60;
inline constexpr std::size_t MaxCounters = 200, MaxPings = 8;

void Start(); // once the player is known
bool Started();
bool Enabled(); // the player agreed

// Only the name is counted. The details are for the log of -analyticsdebug. Every event is also a breadcrumb.
using Detail = std::pair<std::string_view, std::variant<bool, int, std::string_view>>;
void Track(std::string_view event, std::initializer_list<Detail> details = {});
void Screen(std::string_view name);
void MatchStart(std::string_view mode, bool online, int players, bool tournament);
void MatchEnd(std::string_view mode, int placement, int total, bool won, float seconds, bool online);
void Ad(std::string_view placement, std::string_view outcome);
void RecordPing(const LatencySummary& ping);

void Tick(float seconds);
void Flush(); // the program may end at any moment
// True when the server took what there was.
Task<bool> FlushNowAsync();
void RequestDeletion(); // forgets what nobody has been told

int EventsThisSession();
int PendingPings();
std::string LastPingReply(); // "accepted 1, rejected 0, TR / Europe/Istanbul"
float SessionSeconds();

void ResetStatics();
} // namespace Analytics
