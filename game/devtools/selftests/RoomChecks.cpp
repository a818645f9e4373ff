/*
 * Takes a custom room through its whole life: create, list, join, start, play, leave. CheckRooms
 * does the common part and branches on onLiveServer: CheckMatchOnServer follows a real server
 * match to its results, while CheckMatchAlone expects the game to carry on without a server. Both
 * wait in UntilMatch, which keeps the friend's requests going. The friend's account must exist
 * beforehand, and roomCode and roomId carry the room between the steps.
 */
#include "engine/base/Clock.h"
#include "game/backend/rest/ApiJson.h"
#include "game/core/RoundManager.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/devtools/selftests/Until.h"
#include "game/diagnostics/Analytics.h"
#include "game/diagnostics/NetPing.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/NetFlow.h"
#include "game/menu/MainMenu.h"
#include "game/net/session/NetSession.h"
#include "game/online/Privacy.h"
#include "game/online/rooms/RoomSession.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr int OpenSeats = 2;                         // number of seats in the test room, including the host's
constexpr const char* TestServer = "127.0.0.1:7790"; // address of a game server that doesn't exist

// Dereferences without a test, so the bootstrap must exist before a helper here is called.
GameBootstrap& Director() { return *GameBootstrap::Instance(); }
bool InMatch() { return Director().CurrentFlow() == GameBootstrap::Flow::Match; }
bool InMenu() { return Director().InMenu(); }
// The round is tested first because there may be none, for instance in the menu.
bool IsAtResults() { return Director().Round() && Director().Round()->Phase() == RoundPhase::Results; }

std::string Tell(std::string_view key, const std::string& missing) {
    // The fallback stands for having no room at all, so a failed creation shows up as "-" in the
    // report.
    return RoomSession::Current() ? RoomSession::Current()->Get(key) : missing;
}

// Host and port must spell the same address as TestServer, which the start check compares with the
// room's address.
JsonValue::Object Heartbeat(const std::string& serverId) {
    return {{"id", serverId},   {"host", "127.0.0.1"}, {"port", 7790},
            {"state", "lobby"}, {"players", 0},        {"capacity", 8}};
}
} // namespace

// Tests rooms: opens one for two and starts its match. The match runs on a real game server, or on one that is
// announced but doesn't exist, so that the game must play without it.
Task<> BackendSelfTest::CheckRooms() {
    const std::string serverId = "e2e-" + suffix;
    if (onLiveServer) {
        bool listed = false;
        // Asks about once a second for up to 40 seconds, as the real server may still be starting.
        // Unscaled time keeps the limit independent of the game's time scale.
        for (const double end = Clock::UnscaledTime() + 40; !listed && Clock::UnscaledTime() < end;) {
            const ApiResult servers = co_await Ask("GET", "/api/servers");
            listed = servers.Ok && !ApiJson::Array(servers.Json, "servers").Items().empty();
            if (!listed) co_await RealSeconds(1);
        }
        Check(listed, "rooms: a live dedicated server is registered with the API");
    } else {
        const ApiResult beat = co_await Ask("POST", "/api/servers/heartbeat", Heartbeat(serverId), serverToken);
        Check(beat.Ok, fmt::format("rooms: a game server registered ({})", beat.Status));
    }

    MainMenu::Instance()->OpenPage<CustomRoomPage>();
    co_await RealSeconds(0.8f);
    RoomCreateOptions options = RoomSession::DefaultOptions();
    // Keeps the first two seats for people and gives the rest to bots. With 8 seats that makes 6
    // bots, the number checked below; the options must hold at least two seats.
    std::fill(options.Seats.begin() + OpenSeats, options.Seats.end(), "bot");
    const bool created = co_await RoomSession::CreateAsync(options);
    roomCode = RoomSession::Current() ? RoomSession::Current()->Code : "";
    Check(created && roomCode.size() == 6, fmt::format("rooms: created {}", roomCode));

    co_await RoomSession::SetSettingsAsync(true, 0, 0);
    const ApiResult open = co_await Ask("GET", "/api/rooms/public", {}, friendly.Access);
    // The listed capacity counts the seats for people, not those of bots, so it must be 2 and not
    // 8.
    const bool listed = std::ranges::any_of(ApiJson::Array(open.Json, "rooms").Items(), [this](const JsonValue& room) {
        return ApiJson::String(room, "code") == roomCode && ApiJson::Int(room, "capacity") == OpenSeats;
    });
    Check(open.Ok && listed && RoomSession::IsPublic() && RoomSession::Current()->BotSeats() == 6,
          "rooms (R1): public room listed in Find Room (1 open seat, 6 bot seats)");

    // The friend joins already marked as ready, so no second request is needed before the start.
    const JsonValue member = JsonValue::Object{{"name", "Bubbles"}, {"ready", "1"}};
    const ApiResult joined = co_await Ask("POST", "/api/rooms/join",
                                          JsonValue::Object{{"code", roomCode}, {"member", member}}, friendly.Access);
    roomId = ApiJson::String(ApiJson::Object(joined.Json, "room"), "id");
    Check(joined.Ok, fmt::format("rooms: the friend joined by code ({})", joined.Status));
    // The size is tested too, since a host alone in the room could also count as everybody being
    // ready.
    const auto complete = [] {
        return RoomSession::Current() && RoomSession::Current()->Members.size() > 1 && RoomSession::AllReady();
    };
    Check(co_await Until(complete, 8), "rooms: both members, everybody ready");
    co_await RealSeconds(0.8f);
    UiToasts::Clear();
    co_await Picture("room");

    // Remembered so that the player's own choice can be restored after the server match.
    const bool consent = Privacy::AnalyticsConsent();
    // Give the player's consent first: without it, the match would not measure its latency.
    if (onLiveServer) Privacy::SetAnalyticsConsent(true);
    co_await RoomSession::StartAsync();
    const std::string net = Tell("net", "-"), address = Tell("addr", "-");
    // A real server may have any address, so it just has to be there. The announced one must be
    // exactly TestServer.
    Check(net == "server" && (onLiveServer ? !address.empty() : address == TestServer),
          fmt::format("rooms: start reserved the game server ({} {})", net, address));
    if (onLiveServer) {
        co_await CheckMatchOnServer();
        Privacy::SetAnalyticsConsent(consent);
    } else {
        // A reservation reaches a game server in the reply to its heartbeat, so this one has to
        // come after StartAsync.
        const ApiResult beat = co_await Ask("POST", "/api/servers/heartbeat", Heartbeat(serverId), serverToken);
        const JsonValue& reservation = ApiJson::Object(beat.Json, "reservation");
        // The test for an empty code matters: if the room was not created and the reply has no
        // reservation, two empty strings could otherwise match.
        Check(!roomCode.empty() && ApiJson::String(reservation, "room") == roomCode,
              "rooms: the server learns the reservation from its heartbeat");
        co_await CheckMatchAlone();
    }

    co_await RealSeconds(1.2f);
    co_await RoomSession::LeaveAsync();
    // Without a room id there is nothing to ask; status 0 then fails the check, which wants 410
    // (Gone).
    const int status = roomId.empty() ? 0 : (co_await Ask("GET", "/api/rooms/" + roomId, {}, friendly.Access)).Status;
    Check(status == 410, fmt::format("rooms: the host left, the room is closed for the friend ({})", status));
    // Signs off the announced server, so that it isn't offered to later matches.
    if (!onLiveServer) co_await Ask("POST", "/api/servers/bye", JsonValue::Object{{"id", serverId}}, serverToken);
    MainMenu::Instance()->ClosePage();
    co_await RealSeconds(0.5f);
}

// Waits until the room's match has begun. Meanwhile the friend keeps polling the room, like a real client.
Task<bool> BackendSelfTest::UntilMatch(float seconds) {
    for (const double end = Clock::UnscaledTime() + seconds; Clock::UnscaledTime() < end;) {
        if (InMatch() && (!onLiveServer || Director().IsOnlineMatch())) co_return true;
        if (!roomId.empty()) co_await Ask("GET", "/api/rooms/" + roomId, {}, friendly.Access);
        co_await RealSeconds(1.5f);
    }
    co_return false;
}

Task<> BackendSelfTest::CheckMatchOnServer() {
    const bool began = co_await UntilMatch(75);
    Check(began && Director().Net().IsClient() && RoomSession::PlayedOnServer,
          "rooms: the room plays on the dedicated server (admitted with the room code)");
    co_await RealSeconds(4);
    co_await Picture("room_match");
    // The wait also ends if the match is left early, which saves the rest of the 240 seconds. The
    // check below therefore tests for the results again.
    const bool over = co_await Until([] { return !InMatch() || IsAtResults(); }, 240);
    Check(over && IsAtResults(), "rooms: the server match reached its results");
    co_await RealSeconds(1.5f);
    co_await Picture("room_results");
    co_await Until(&InMenu, 30);
    // The session may close later than the menu appears, so it gets a wait of its own.
    co_await Until([] { return !NetSession::IsActive(); }, 10);
    Check(InMenu() && !NetSession::IsActive() && RoomSession::InRoom(),
          "rooms: back in the room, server session closed");

    const std::string ping = NetPing::LastSummary();
    // The prefix tells a measurement to the game server from other summaries. Without it nothing
    // is sent and the check fails.
    const bool measured = ping.starts_with("gs ");
    const bool sent = measured && co_await SendPings();
    // Exactly one accepted ping is expected: "accepted 1, ..." passes, while "accepted 10, ..."
    // fails because of the comma.
    Check(sent && Analytics::LastPingReply().starts_with("accepted 1,"),
          fmt::format("net ping: in-match RTT to the game server sent at match end ({}; {})", ping,
                      Analytics::LastPingReply()));
}

Task<> BackendSelfTest::CheckMatchAlone() {
    const bool began = co_await UntilMatch(30);
    // The match must have begun and must not be online; a timeout in UntilMatch fails the check as
    // well.
    Check(began && !Director().IsOnlineMatch(), "rooms: game server unreachable -> the match runs with stand-ins");
    co_await RealSeconds(3);
    co_await Picture("room_match");
    // Leaves the match without playing to the results. CheckRooms continues from the menu and
    // closes the room.
    Director().Matches().ReturnToMenu();
    co_await Until(&InMenu, 15);
}
