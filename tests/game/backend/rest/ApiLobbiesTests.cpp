/*
 * Plays the life of a room against FakeApi, which answers each request with a prepared text. The
 * Lobby fixture joins a room, moves the simulated time on and collects the Updated and Left events
 * in one string, so a test can compare what happened and in which order. The tests cover reading a
 * room, the bodies of the requests, polling, losing the connection, and answers that arrive after
 * the room has changed or been left.
 */
#include "game/backend/rest/ApiLobbies.h"

#include "game/backend/rest/ApiJson.h"
#include "tests/game/backend/FakeApi.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// The doubled braces are how fmt writes a single one. More goes in directly after the version, so
// it must be empty or begin with a comma.
std::string RoomOf(std::string_view id, int version, std::string_view more = "") {
    return fmt::format(R"({{"room":{{"id":"{}","version":{}{}}}}})", id, version, more);
}

// Hands out the same token and the player id "me" without any request, so no sign-in traffic mixes
// with that of the room.
struct Guard final : IApiTokens {
    Task<ApiToken> TokenAsync(bool) override { return Finished(ApiToken{"token", "me"}); }
};

struct Lobby : testing::Test {
    Lobby() {
        ApiClient::TokenSource = Tokens;
        Rooms.Updated.Add([this](const LobbyInfo& room) { Heard += "updated " + room.Name + ";"; });
        Rooms.Left.Add([this](std::string_view why) {
            // The room must already be gone when Left is raised. If it were not, the extra words
            // would appear in Heard and the comparisons would fail.
            Heard += fmt::format("left {}{};", why, Rooms.InLobby() ? ", still there" : "");
        });
    }
    void Enter(std::string_view id = "r1") {
        Api.Say("POST /api/rooms/join", RoomOf(id, 1));
        Api.Get(Rooms.JoinByCodeAsync("CODE", {}));
        // Forgets what joining itself may have raised, so that Heard holds only what comes after
        // it.
        Heard.clear();
    }
    // Moves on in tenths of a second, because one big step would give polling no chance to send,
    // receive and react in turn. The answers of a step arrive before the lobby's own tick.
    void Live(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            Api.Step(0.1f);
            Rooms.Tick(0.1f);
        }
    }

    FakeApi Api;
    Guard Tokens;
    ApiLobbies Rooms;
    std::string Heard;
};
} // namespace

// The seat 7 and the member "nobody" are no objects and are skipped. The first real seat has no
// index and gets 1, its place in the array. "Public" with a capital is not recognised, so the room
// counts as private.
TEST_F(Lobby, ReadsARoomWithMissingOrInvalidParts) {
    Api.Say("POST /api/rooms/join", RoomOf("r1", 3, R"(,"visibility":"Public","data":{"mode":"sumo","n":3},
        "seats":[7,{"state":"invited","invite":{"id":"i","expiresIn":30}},{"index":5}],
        "members":[{"id":"me","host":true,"data":{"ready":null}},"nobody"])"));
    // The clock is set in milliseconds and the expiry is in seconds: 1,000,000 ms is second 1000,
    // and an invitation lasting 30 seconds ends at 1030.
    Clock::FreezeUtc(1'000'000);
    const LobbyInfo room = Api.Get(Rooms.JoinByCodeAsync(" code ", {{"name", "Deniz"}}));
    EXPECT_EQ(*Api.Sent.back().Body, R"({"code":" code ","member":{"name":"Deniz"}})");
    EXPECT_EQ(room.MaxPlayers, 8);
    EXPECT_TRUE(room.IsPrivate);
    EXPECT_EQ(room.Fill, "mode");
    EXPECT_EQ(room.Data, (TextMap{{"mode", "sumo"}, {"n", "3"}}));
    ASSERT_EQ(room.Seats.size(), 2);
    EXPECT_EQ(room.Seats[0].Index, 1);
    EXPECT_EQ(room.Seats[0].InviteExpiresUtc, 1030);
    EXPECT_EQ(room.Seats[1].Index, 5);
    ASSERT_EQ(room.Members.size(), 1);
    // A null value is kept as an empty text. If the entry were missing, the fallback "?" would
    // come back.
    EXPECT_EQ(room.Members[0].Get("ready", "?"), "");
}

TEST_F(Lobby, SendsOnlyTheChosenSettings) {
    Enter();
    Api.Say("POST /api/rooms", RoomOf("r1", 1));
    Api.Get(Rooms.CreateAsync("Den", 6, true, {}, {}, std::nullopt));
    // Without options the visibility is not sent, even though the room was asked to be private.
    EXPECT_EQ(*Api.Sent.back().Body, R"({"name":"Den","maxPlayers":6,"data":{},"member":{}})");
    Api.Get(Rooms.CreateAsync("Den", 6, true, {}, {}, RoomCreateOptions{.Seats = {"bot", "", "locked"}}));
    const JsonValue body = ApiJson::Parse(*Api.Sent.back().Body);
    // The list is filled up to eight seats, although the room holds six players, and an empty
    // entry becomes "open".
    EXPECT_EQ(ApiJson::Write(body["seats"]), R"(["bot","open","locked","open","open","open","open","open"])");
    EXPECT_EQ(body["visibility"].Text(), "private");

    Api.Say("POST /api/rooms/r1/invite", RoomOf("r1", 2));
    Api.Get(Rooms.InviteAsync("x", 0));
    EXPECT_EQ(*Api.Sent.back().Body, R"({"id":"x"})");
    Api.Say("POST /api/rooms/r1/start", RoomOf("r1", 3));
    Api.Get(Rooms.StartAsync(""));
    EXPECT_EQ(*Api.Sent.back().Body, "{}");
}

TEST_F(Lobby, FollowsTheRoomUntilItIsGone) {
    struct Case {
        int Status;
        std::string Body, Heard;
    };
    // Enter leaves the room at version 1, so the same version changes nothing, while a different
    // one is taken over even if it is lower. A 403 or 404 ends the room only with a JSON body,
    // since a web page may come from something between the game and the server.
    const Case cases[] = {
        {200, RoomOf("r1", 1, R"(,"name":"same")"), ""},
        {200, RoomOf("r1", 2, R"(,"name":"new")"), "updated new;"},
        {200, RoomOf("r1", 0, R"(,"name":"older")"), "updated older;"},
        {200, "<html>", ""},
        {200, "{}", ""},
        {429, "{}", ""},
        {403, "<html>", ""},
        {404, "<html>", ""},
        {403, "{}", "left closed;"},
        {404, "{}", "left closed;"},
        {410, R"({"why":"kicked"})", "left kicked;"},
        {410, R"({"why":"left"})", "left closed;"},
        {410, "{}", "left closed;"},
    };
    for (const Case& one : cases) {
        Enter();
        Api.Say("GET /api/rooms/r1", one.Body, one.Status);
        Live(1.8f);
        EXPECT_EQ(Heard, one.Heard) << one.Status << one.Body;
    }
}

// The poll was sent before the change, so its version 1 must not replace version 2. The test above
// shows that a lower version from a later poll is accepted.
TEST_F(Lobby, AnOlderAnswerDoesNotUndoAChange) {
    Enter();
    Api.Hold("GET /api/rooms/r1");
    Live(1.6f);
    Api.Say("POST /api/rooms/r1/member", RoomOf("r1", 2, R"(,"name":"ready")"));
    Api.Get(Rooms.UpdateMemberDataAsync({{"ready", "1"}}));
    Api.Release("GET /api/rooms/r1", RoomOf("r1", 1));
    EXPECT_EQ(Heard, "updated ready;");
    EXPECT_EQ(Rooms.Current()->Name, "ready");
}

TEST_F(Lobby, IsLostAfterTwentySecondsWithoutAnAnswer) {
    Enter();
    Api.Fall("GET /api/rooms/r1");
    Live(19);
    // The failures last 19 and 21 seconds, 40 in all, so the room would be lost too early if this
    // good answer did not restart the count.
    Api.Say("GET /api/rooms/r1", RoomOf("r1", 1));
    Live(2);
    Api.Fall("GET /api/rooms/r1"); // the twenty seconds until the room is lost start again
    Live(21);
    EXPECT_EQ(Heard, "");
    Live(3);
    EXPECT_EQ(Heard, "left connection;");
}

TEST_F(Lobby, LateAnswersDoNotBringThePlayerBackAfterLeaving) {
    Enter();
    Api.Hold("POST /api/rooms/r1/member");
    Api.Hold("POST /api/rooms/r1/start");
    Api.Hold("GET /api/rooms/r1");
    // These three are started while the player is still in the room, and their answers are held
    // back until after leaving.
    const Task<> ready = Rooms.UpdateMemberDataAsync({{"ready", "1"}});
    const Task<LobbyInfo> start = Rooms.StartAsync("");
    const Task<std::optional<LobbyInfo>> refresh = Rooms.RefreshAsync();
    Api.Get(Rooms.LeaveAsync()); // the server refuses, but the player leaves anyway
    Api.Release("POST /api/rooms/r1/member", RoomOf("r1", 2));
    Api.Release("POST /api/rooms/r1/start", RoomOf("r1", 3));
    Api.Release("GET /api/rooms/r1", RoomOf("r1", 3));
    // The change of member data ends quietly and the refresh gives no room, but the start must
    // fail, because its caller would go on into a match.
    Api.Get(ready);
    EXPECT_EQ(Api.CodeOf(start), BackendErrorCode::NotFound); // the late answer starts no match either
    EXPECT_EQ(Api.Get(refresh), std::nullopt);
    EXPECT_FALSE(Rooms.InLobby());
    EXPECT_EQ(Heard, "");
    EXPECT_EQ(Api.CodeOf(Rooms.KickAsync("x")), BackendErrorCode::NotFound);
}
