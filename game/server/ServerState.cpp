/*
 * Translates the server's phase, mode and start time into the values that the backend and the
 * status page show.
 */
#include "game/server/ServerState.h"

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "game/player/ModeCatalog.h"

std::string_view ServerState::PhaseName() const {
    // Indexed by ServerPhase, so the names must keep the order of its values.
    constexpr std::string_view names[] = {"lobby", "countdown", "starting", "playing", "results"};
    return names[static_cast<std::size_t>(Phase)];
}

std::string_view ServerState::ApiState() const {
    if (Phase == ServerPhase::Lobby) return "lobby";
    // The backend knows fewer phases: Starting still counts as "countdown", and Results as
    // "playing".
    return Phase == ServerPhase::Countdown || Phase == ServerPhase::Starting ? "countdown" : "playing";
}

std::string ServerState::ModeId() const { return Mode ? Mode->Id : std::string(); }

int ServerState::Uptime() const { return RoundToInt(Clock::RealTime() - StartedAt); }
