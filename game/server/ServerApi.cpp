/*
 * Connects a game server to its backend through coroutines that post JSON. The heartbeat loop
 * sends the server's state, hands the reservation in the answer to state.Room, and then waits for
 * a time that depends on the result and on how busy the server is. For match results,
 * CaptureServerTickets must run at the start of a match, since ReportServerMatch uses the match id
 * and tickets stored there. Results and the goodbye are sent detached, so their callers don't wait
 * for the backend.
 */
#include "game/server/ServerApi.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Unicode.h"
#include "game/backend/BackendClock.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/director/MatchReport.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/session/NetSession.h"
#include "game/server/ServerState.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// All times below are in seconds. These are timeouts for requests to the backend.
constexpr float HeartbeatTimeout = 5, ResultTimeout = 8, GoodbyeTimeout = 2;
// Time until the next heartbeat: after a failed one, in an idle server, and otherwise.
constexpr double AfterFailure = 20, WhileIdle = 3, Usually = 10;
constexpr double AtLeast = 1; // shortest time between two heartbeats

constexpr int LongestId = 24; // longest server id that is used in a match id, in characters

std::string WhyNot(const ApiResult& answer) { return answer.Unreachable ? "ulaşılamıyor" : answer.Reason(); }

// A player's place in the results that are sent to the backend: 1 for all winners, and 0 for players who are not in the
// ranking.
int PlacementOf(NorbleBody* body, const RoundManager& round) {
    // Winners are looked up first, so several of them can share place 1.
    if (std::ranges::find(round.Winners(), body) != round.Winners().end()) return 1;
    const NorbleList& ranking = round.Ranking();
    const auto place = std::ranges::find(ranking, body);
    // Place 1 is kept for winners: a body at index 0 of the ranking that didn't win gets max(1, 2)
    // = 2, and one at index 3 gets 4.
    return place == ranking.end() ? 0 : std::max(static_cast<int>(place - ranking.begin()) + 1, 2);
}
} // namespace

Task<> ServerApi::ServerHeartbeatRoutine() {
    if (state.Config.Api.empty()) co_return;
    ApiClient::Configure(state.Config.Api, false);
    for (;;) {
        // Cleared before the request is sent, so that a wish made while the answer is under way is
        // kept and shortens the next wait.
        HeartbeatNow = false;
        const double sentAt = Clock::RealTime();
        const ApiResult answer = co_await ApiClient::PostAsync("/api/servers/heartbeat", HeartbeatJson(),
                                                               state.Config.Token, HeartbeatTimeout);
        // The phase is read after the wait for the answer, because it may have changed since the
        // request was sent.
        if (answer.Ok)
            state.Room.ApplyReservation(ApiJson::Object(answer.Json, "reservation"), state.Phase == ServerPhase::Lobby,
                                        state.Phase == ServerPhase::Countdown, state.Config.MaxPlayers);
        else
            Log::Info("[Quorbel] Sunucu kalp atışı reddedildi: " + WhyNot(answer));

        // Checked after the reservation was applied: a server that has just been given a room is
        // no longer idle and waits 10 seconds instead of 3.
        const bool isIdle =
            state.Phase == ServerPhase::Lobby && !state.Room.Held() && NetSession::RemotePeers().empty();
        const double due = Clock::RealTime() + (!answer.Ok ? AfterFailure : isIdle ? WhileIdle : Usually);
        // An early heartbeat needs a successful one before it. If that was sent at 100.0 and a
        // wish comes at 100.5, the next goes out at about 101. After a failure the full 20 seconds
        // pass, whatever HeartbeatNow says.
        const auto isWanted = [&] { return HeartbeatNow && answer.Ok && Clock::RealTime() >= sentAt + AtLeast; };
        while (Clock::RealTime() < due && !isWanted()) co_await NextFrame();
    }
}

std::string ServerApi::HeartbeatJson() const {
    const ServerConfig& config = state.Config;
    const auto& room = state.Room.Held();
    JsonValue::Object beat{{"id", config.Id},
                           {"name", config.Name},
                           {"host", config.PublicHost},
                           {"port", config.Port},
                           {"region", config.Region},
                           {"state", state.ApiState()},
                           {"mode", state.ModeId()},
                           {"players", NetSession::RemotePeers().size()},
                           {"capacity", config.MaxPlayers},
                           {"uptime", state.Uptime()},
                           {"version", Device::Facts().Version},
                           {"room", room ? room->Code : std::string()}};
    // Sent with each heartbeat from the end of the first reservation on, so a lost request doesn't
    // lose the news.
    if (!state.Room.Done().empty()) beat.emplace_back("done", state.Room.Done());
    return ApiJson::Write(beat);
}

void ServerApi::CaptureServerTickets(const NetMatchHost& match) {
    // The id "local-1" with a tick count of 255 and 3 matches gives "local-1.ff.3". SafeId removes
    // dots, so the three parts stay distinct.
    matchId = fmt::format("{}.{:x}.{}", SafeId(state.Config.Id), BackendClock::NowTicks(), state.Matches);
    // Client ids from the previous match must not keep their old tickets.
    tickets.clear();
    for (const auto& [client, body] : match.PeerNorbles())
        if (std::string ticket = NetSession::TicketOf(client); !ticket.empty()) tickets[client] = std::move(ticket);
}

void ServerApi::ReportServerMatch(const NetMatchHost& match, const RoundManager& round) {
    if (state.Config.Api.empty() || state.Config.Token.empty()) return;
    if (round.EndedByForfeit() && round.PlayTime() < MatchReport::ForfeitResultSeconds) {
        Log::Info(fmt::format("[Quorbel] Sunucu: maç hükmen bitti ({:.0f} sn), sonuç bildirilmiyor", round.PlayTime()));
        return;
    }
    JsonValue::List players;
    for (const auto& [client, body] : match.PeerNorbles()) {
        const auto ticket = tickets.find(client);
        const int placement = PlacementOf(body, round);
        // Players without a ticket, or with placement 0 because they are not ranked, are left out.
        // If nobody remains, no request is sent.
        if (ticket != tickets.end() && placement > 0)
            players.emplace_back(JsonValue::Object{{"ticket", ticket->second}, {"placement", placement}});
    }
    if (players.empty()) return;
    const int count = static_cast<int>(players.size());
    JsonValue::Object result{{"matchId", matchId}, {"serverId", state.Config.Id}, {"mode", match.Setup().ModeId}};
    // The room must still be held here, so a report made after EndReservation would lack its
    // "roomMatch".
    if (const auto& room = state.Room.Held()) result.emplace_back("roomMatch", room->Match);
    // The total also counts norbles that are not in the list of players, so it can be higher than
    // count.
    result.emplace_back("total", std::clamp(static_cast<int>(round.Norbles().size()), count, NetProtocol::MostSeats));
    result.emplace_back("players", std::move(players));
    // The text is complete before the request starts, so match and round don't have to outlive it.
    SendResult(ApiJson::Write(result), count).Detach();
}

// The body is taken by value because the coroutine goes on after its caller has returned; a
// reference could dangle by then.
Task<> ServerApi::SendResult(std::string body, int players) {
    const ApiResult answer =
        co_await ApiClient::PostAsync("/api/matches/result", std::move(body), state.Config.Token, ResultTimeout);
    if (answer.Ok)
        Log::Info(fmt::format("[Quorbel] Sunucu: maç sonucu bildirildi ({} oyuncu, sayılan {})", players,
                              ApiJson::Int(answer.Json, "counted")));
    else
        Log::Info(fmt::format("[Quorbel] Sunucu: maç sonucu bildirilemedi ({})", WhyNot(answer)));
}

// Needs only a backend address, while match results need a token too.
void ServerApi::SayGoodbye() {
    if (state.Config.Api.empty()) return;
    ApiClient::PostAsync("/api/servers/bye", ApiJson::Write(JsonValue::Object{{"id", state.Config.Id}}),
                         state.Config.Token, GoodbyeTimeout)
        .Detach();
}

std::string ServerApi::SafeId(const std::string& id) {
    std::string safe;
    int letters = 0;
    // Goes through code points rather than bytes, so a letter of several bytes counts once and is
    // never cut apart. Dropped characters don't count towards the limit: "EU west #1" becomes
    // "EUwest1", with 7 letters.
    for (const char32_t point : Unicode::Points(id)) {
        if (!Unicode::IsLetter(point) && !Unicode::IsDigit(point) && point != U'_' && point != U'-') continue;
        Unicode::Append(safe, point);
        if (++letters == LongestId) break;
    }
    // The fallback keeps a match id from starting with a dot.
    return safe.empty() ? "server" : safe;
}
