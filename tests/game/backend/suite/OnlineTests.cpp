// Things that only other players or the server can do to a player.
#include "tests/game/backend/suite/BackendSuite.h"
#include "tests/game/backend/suite/OnlineRealm.h"

#include <fmt/format.h>

namespace {
struct Online : testing::Test {
    Online() { realm.Start(); }
    IBackendProvider& Backend() { return realm.Backend(); }
    std::string MyId() { return Backend().Auth().Account()->PlayerId; }

    // Lets the player join a new room of this host. Returns the room as the server describes it.
    JsonValue Visit(const OnlineRealm::Player& host) {
        JsonValue room = realm.Ask(host, "POST", "/api/rooms",
                                   JsonValue::Object{{"name", "Lokum"},
                                                     {"maxPlayers", 8},
                                                     {"data", JsonValue::Object{{"state", "waiting"}}},
                                                     {"member", JsonValue::Object()}})["room"];
        realm.Get(Backend().Lobbies().JoinByCodeAsync(room["code"].Text(), {{"ready", "0"}}));
        return room;
    }

    OnlineRealm realm;
};
} // namespace

TEST_F(Online, AGuestLearnsWhyTheRoomIsGone) {
    const OnlineRealm::Player host = realm.NewPlayer();
    std::string why;
    Backend().Lobbies().Left.Add([&](std::string_view reason) { why = reason; });

    JsonValue room = Visit(host);
    realm.Ask(host, "POST", fmt::format("/api/rooms/{}/kick", room["id"].Text()), JsonValue::Object{{"id", MyId()}});
    EXPECT_TRUE(realm.Until([&] { return !Backend().Lobbies().InLobby(); }));
    EXPECT_EQ(why, "kicked");

    room = Visit(host);
    realm.Ask(host, "POST", fmt::format("/api/rooms/{}/leave", room["id"].Text()));
    EXPECT_TRUE(realm.Until([&] { return !Backend().Lobbies().InLobby(); }));
    EXPECT_EQ(why, "closed");
}

TEST_F(Online, ABlockedPlayerCannotSendRequests) {
    const OnlineRealm::Player pest = realm.NewPlayer("Pest");
    const JsonValue ask = JsonValue::Object{{"id", MyId()}};
    realm.Ask(pest, "POST", "/api/friends", ask);
    realm.Get(Backend().Friends().RefreshAsync());
    realm.Get(Backend().Friends().AcceptAsync(pest.Id));

    realm.Get(Backend().Friends().SyncBlocksAsync({{pest.Id, "Pest"}}));
    EXPECT_TRUE(realm.Ask(pest, "GET", "/api/friends")["friends"].Items().empty());
    EXPECT_EQ(realm.Server.Ask("POST", "/api/friends", ask, pest.Token).Status, 404);
    realm.Get(Backend().Friends().SyncBlocksAsync({}));
    realm.Ask(pest, "POST", "/api/friends", ask);
}

// The request uses a connection that is already open. When such a connection breaks, an HTTP client may assume that the
// server never saw the request, and send it again.
TEST_F(Online, ARequestThatTheServerHandledIsNotRepeated) {
    realm.Server.Fail({.Where = "/api/matches/solo", .Kind = ApiTrouble::Cut, .Acts = true});
    const SoloMatchReport won{.Mode = "sumo", .Placement = 1, .Players = 8, .Seconds = 60};
    EXPECT_THROW(realm.Get(Backend().Leaderboards().ReportSoloMatchAsync(won)), BackendException);
    EXPECT_EQ(realm.Get(Backend().Leaderboards().ReportSoloMatchAsync(won)).Total, 2);
}
