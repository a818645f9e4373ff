/*
 * Builds the server's settings by starting from the defaults in ServerConfig and overwriting those
 * for which an option is given. The Take overloads do this for texts, whole numbers and fractions,
 * and ReadRotation turns a list of names into modes. Some steps depend on earlier ones, so their
 * order matters.
 */
#include "game/server/ServerConfig.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <cstdlib>

namespace {
constexpr int HighestPort = 65535;

void Take(std::string_view option, std::string& into) {
    if (const auto text = CommandLine::Value(option)) into = *text;
}

// A missing or unreadable number leaves the default in place, while one out of range is moved to
// the nearest limit: "-maxplayers 1" gives 2.
void Take(std::string_view option, int& into, int lowest, int highest) {
    if (const auto number = Parse::Int(CommandLine::Value(option).value_or("")))
        into = std::clamp(*number, lowest, highest);
}

void Take(std::string_view option, float& into, float lowest, float highest) {
    if (const auto number = Parse::Float(CommandLine::Value(option).value_or("")))
        into = std::clamp(*number, lowest, highest);
}

std::vector<const ModeDef*> ReadRotation(std::string_view names) {
    std::vector<const ModeDef*> rotation;
    while (!names.empty()) {
        // Without another comma, the name reaches to the end. For "sumo,race" the first round
        // removes 5 characters, and the second takes "race" and empties the text.
        const std::size_t comma = std::min(names.find(','), names.size());
        const ModeDef* const mode = ModeCatalog::Find(Unicode::Trim(names.substr(0, comma)));
        // Unknown modes and those without quick play are skipped. A mode that is named twice is
        // also played twice per rotation.
        if (mode && mode->SupportsQuickPlay()) rotation.push_back(mode);
        names.remove_prefix(std::min(comma + 1, names.size()));
    }
    return rotation;
}

std::vector<const ModeDef*> WholeRotation() {
    std::vector<const ModeDef*> rotation;
    for (const ModeDef& mode : ModeCatalog::Modes())
        if (mode.SupportsQuickPlay()) rotation.push_back(&mode);
    return rotation;
}
} // namespace

ServerConfig ServerConfig::ReadServerConfig() {
    ServerConfig config;
    // An invalid port is ignored instead of clamped to the valid range: nobody would look for the server on the clamped
    // one.
    const auto port = Parse::Int(CommandLine::Value("-port").value_or(""));
    if (port && *port > 0 && *port <= HighestPort) config.Port = *port;
    Take("-maxplayers", config.MaxPlayers, 2, NetSession::MaxPeers);
    // Must follow -maxplayers, whose result is the upper limit here: with 4 there, "-minplayers 6"
    // gives 4.
    Take("-minplayers", config.MinPlayers, 1, config.MaxPlayers);
    Take("-lobbyseconds", config.LobbySeconds, 3, 120);
    Take("-statusport", config.StatusPort, 0, HighestPort);
    Take("-serverid", config.Id);
    Take("-servername", config.Name);
    Take("-region", config.Region);
    Take("-publichost", config.PublicHost);
    Take("-api", config.Api);
    if (const char* const token = std::getenv(TokenVariable)) config.Token = token;
    // Read after the environment variable, so the option wins if both are set.
    Take("-servertoken", config.Token);
    config.Rotation = ReadRotation(CommandLine::Value("-servermodes").value_or(""));
    if (config.Rotation.empty()) config.Rotation = WholeRotation();
    return config;
}
