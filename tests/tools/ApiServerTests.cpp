/*
 * Checks the rules for accounts, rooms, matches, leaderboards and tournaments by sending requests
 * to a server object inside the test. Guests play the players: their access tokens go along as the
 * bearer, while the game server's requests carry the fixed token given to the server. Steps that
 * must succeed go through Ask, which throws on a refusal; Status and direct calls of Server.Ask
 * serve where the refusal is what matters. PassTime moves the server's clock ahead, so expiry is
 * tested without waiting, but it also ages the tokens handed out before.
 */
#include "tools/apiserver/ApiServer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <stdexcept>

namespace {
using Object = JsonValue::Object;

// GoogleTest builds this anew for each test, so each one starts with its own server object and
// counts its guests from zero.
struct ApiServerTest : testing::Test {
    ApiServer Server{{.ServerToken = "of servers"}};

    // An exception fails the test that it leaves, so a refused step cannot go unnoticed and
    // callers can use the body at once. The message names the request, since the exception does
    // not tell which line sent it.
    JsonValue Ask(const std::string& bearer, std::string_view verb, const std::string& path, JsonValue body = {}) {
        const ApiAnswer answer = Server.Ask(verb, path, std::move(body), bearer);
        if (!answer.Ok()) throw std::runtime_error(fmt::format("{} {}: {}", verb, path, answer.Reason()));
        return answer.Body;
    }
    int Status(const std::string& bearer, std::string_view verb, const std::string& path, JsonValue body = {}) {
        return Server.Ask(verb, path, std::move(body), bearer).Status;
    }
    std::string Guest() {
        // Pads the number with zeros to 32 characters. The counter makes each secret differ from
        // the ones before, so that each call yields a separate player.
        const std::string secret = fmt::format("{:032}", ++guests);
        return Ask("", "POST", "/api/auth/guest", Object{{"deviceSecret", secret}})["accessToken"].Text();
    }
    // Takes an access token, not an id. It must be called while the token still works, thus before
    // the account is deleted.
    std::string IdOf(const std::string& player) {
        return Ask(player, "GET", "/api/me/summary")["summary"]["id"].Text();
    }

    // A room with a host and one guest.
    struct Company {
        std::string Host, Guest, Path, Code;
    };
    Company OpenRoom() {
        // Path and Code stay empty until the server's answer supplies them.
        Company room{Guest(), Guest()};
        const JsonValue made = Ask(room.Host, "POST", "/api/rooms",
                                   Object{{"name", "Den"},
                                          {"data", Object{{"mode", "race"}, {"state", "waiting"}}},
                                          {"member", Object()},
                                          {"seats", JsonValue::List{"open", "open", "open", "bot"}}})["room"];
        room.Path = "/api/rooms/" + made["id"].Text();
        room.Code = made["code"].Text();
        // The join goes by code, so the code must be filled in first. After it the room has two
        // members, two open seats and one bot, which the reservation in the match test counts on.
        Join(room, room.Guest);
        return room;
    }
    // Goes through Ask, so a refused join throws. Tests that expect a refusal send the request
    // themselves.
    JsonValue Join(const Company& room, const std::string& player) {
        return Ask(player, "POST", "/api/rooms/join", Object{{"code", room.Code}, {"member", Object()}});
    }
    // Sends a game server's heartbeat and returns the answer.
    JsonValue Beat(Object more = {}) {
        JsonValue beat = Object{{"id", "eu-1"},     {"host", "auto"}, {"port", 7777},
                                {"state", "lobby"}, {"players", 0},   {"capacity", 8}};
        // These come after the defaults so that they win: {"state", "playing"} takes the place of
        // "lobby". The loop may move the values out because the parameter is the method's own
        // copy.
        for (auto& [key, value] : more) beat.Set(key, std::move(value));
        return Ask("of servers", "POST", "/api/servers/heartbeat", std::move(beat));
    }

    int guests = 0;
};
} // namespace

TEST_F(ApiServerTest, ARefreshTokenWorksOnce) {
    const JsonValue first = Ask("", "POST", "/api/auth/guest", Object{{"deviceSecret", std::string(32, 'x')}});
    // Sends no bearer: the refresh token alone identifies the session. It accepts the body of any
    // answer that holds one, from a first sign-in or from an earlier renewal.
    const auto renew = [&](const JsonValue& session) {
        return Server.Ask("POST", "/api/auth/refresh", Object{{"refreshToken", session["refreshToken"].Text()}});
    };
    const ApiAnswer second = renew(first);
    EXPECT_EQ(second["accountId"].Text(), first["accountId"].Text());
    const std::string token = second["accessToken"].Text();
    EXPECT_EQ(Status(token, "GET", "/api/friends"), 200);
    EXPECT_EQ(renew(first).Reason(), "token_reused"); // a reused token may be stolen, so the whole session ends
    // The second refresh token was never used, yet it is refused too, as is the access token that
    // worked a moment ago.
    EXPECT_EQ(renew(second.Body).Status, 401);
    EXPECT_EQ(Status(token, "GET", "/api/friends"), 401);

    // This needs a new guest. The session above has already ended, so a 401 for it would say
    // nothing about time.
    const std::string late = Guest();
    Server.PassTime(901);
    EXPECT_EQ(Status(late, "GET", "/api/friends"), 401);
}

TEST_F(ApiServerTest, ARoomIsOpenToItsMembersOnly) {
    const Company room = OpenRoom();
    // The version must stay the same when somebody reads the room and grow when a member changes
    // data. Both members have to see the same number.
    const int before = Ask(room.Host, "GET", room.Path)["room"]["version"].Int();
    EXPECT_EQ(Ask(room.Guest, "GET", room.Path)["room"]["version"].Int(), before);
    Ask(room.Guest, "POST", room.Path + "/member", Object{{"data", Object{{"ready", "1"}}}});
    EXPECT_GT(Ask(room.Host, "GET", room.Path)["room"]["version"].Int(), before);

    // A stranger may not even read the room, and a member who is not the host may not start it.
    EXPECT_EQ(Status(Guest(), "GET", room.Path), 403);
    EXPECT_EQ(Status(room.Guest, "POST", room.Path + "/start", Object()), 403);
    Ask(room.Host, "POST", room.Path + "/kick", Object{{"id", IdOf(room.Guest)}});
    EXPECT_EQ(Server.Ask("GET", room.Path, {}, room.Guest)["why"].Text(), "kicked");
    // Ask would throw on a refusal, so this also checks that a kicked player may come back. The
    // guest must be a member again for the last step to report "closed" instead of "kicked".
    Join(room, room.Guest);

    // The room closes along with its host's account. The guest's own session goes on, so the guest
    // can still ask and learn the reason.
    Ask(room.Host, "POST", "/api/me/delete");
    const ApiAnswer closed = Server.Ask("GET", room.Path, {}, room.Guest);
    EXPECT_EQ(closed.Status, 410);
    EXPECT_EQ(closed["why"].Text(), "closed");
}

TEST_F(ApiServerTest, AStartedRoomAdmitsOnlyItsMembers) {
    const Company room = OpenRoom();
    Ask(room.Host, "POST", room.Path + "/start", Object());
    EXPECT_EQ(
        Server.Ask("POST", "/api/rooms/join", Object{{"code", room.Code}, {"member", Object()}}, Guest()).Reason(),
        "room_started");
    // Joining again is allowed to a member even after the start and adds no second entry: host and
    // guest still make two.
    EXPECT_EQ(Join(room, room.Guest)["room"]["members"].Items().size(), 2u);
}

TEST_F(ApiServerTest, AMatchRunsOnAnIdleServerOrElseAtTheHostOrElseOffline) {
    const Company room = OpenRoom();
    // Starts the room, offering the given address for a direct connection, and returns the kind of
    // match and its address with a space between. A local match has no address, hence the space at
    // the end of "local ".
    const auto start = [&](const char* direct) {
        const JsonValue data = Ask(room.Host, "POST", room.Path + "/start", Object{{"direct", direct}})["room"]["data"];
        return data["net"].Text() + " " + data["addr"].Text();
    };
    EXPECT_EQ(start(""), "local ");
    // The port of the offer is kept, but the address becomes 127.0.0.1.
    EXPECT_EQ(start("192.168.7.7:7779"), "direct 127.0.0.1:7779");
    // This heartbeat makes the server known. The room's earlier starts ran without a server, so
    // nothing is reserved yet; the next start finds the server idle and takes it.
    EXPECT_FALSE(Beat().Find("reservation"));
    EXPECT_EQ(start("192.168.7.7:7779"), "server 127.0.0.1:7777");

    const JsonValue reserved = Beat()["reservation"];
    EXPECT_EQ(reserved["room"].Text(), room.Code);
    EXPECT_EQ(reserved["mode"].Text(), "race");
    // Two members are expected, and the one bot comes from the fourth seat. The epoch is 3 because
    // this room has been started three times by now.
    EXPECT_EQ(reserved["expected"].Int(), 2);
    EXPECT_EQ(reserved["bots"].Int(), 1);
    EXPECT_EQ(reserved["epoch"].Int(), 3);
    EXPECT_EQ(reserved["id"].Text(), Ask(room.Host, "GET", room.Path)["room"]["data"]["match"].Text());

    const Company second = OpenRoom(); // another room: the only server is reserved for the first
    EXPECT_EQ(Ask(second.Host, "POST", second.Path + "/start", Object())["room"]["data"]["net"].Text(), "local");
    // The reservation outlasts the start of play and ends when the server reports its id as done.
    // That second heartbeat says "lobby" again, so the next start can have the server.
    EXPECT_TRUE(Beat({{"state", "playing"}, {"room", room.Code}}).Find("reservation"));
    EXPECT_FALSE(Beat({{"done", reserved["id"].Text()}}).Find("reservation"));
    EXPECT_EQ(start(""), "server 127.0.0.1:7777");

    Ask(room.Host, "POST", room.Path + "/data",
        Object{{"data", Object{{"state", "waiting"}}}}); // the host cancels the start
    EXPECT_FALSE(Beat().Find("reservation"));
    // The clock counts from the heartbeat just above, which was the server's last.
    Server.PassTime(46);
    EXPECT_EQ(start(""), "local "); // the server has sent no heartbeat for too long
}

TEST_F(ApiServerTest, CountsAServersResultOnceForEachTicket) {
    const std::string winner = Guest(), other = Guest();
    const auto ticket = [&](const std::string& player) {
        return Ask(player, "POST", "/api/matches/ticket", Object())["ticket"].Text();
    };
    // The third entry has a ticket that the server never issued, so two of the three can count.
    const JsonValue players = JsonValue::List{Object{{"ticket", ticket(winner)}, {"placement", 1}},
                                              Object{{"ticket", ticket(other)}, {"placement", 2}},
                                              Object{{"ticket", "forged"}, {"placement", 1}}};
    const auto report = [&](const char* match) {
        return Object{{"matchId", match}, {"serverId", "eu-1"}, {"mode", "sumo"}, {"players", players}};
    };
    // A player's token is not enough to report a result, even for a match with valid tickets.
    EXPECT_EQ(Status(winner, "POST", "/api/matches/result", report("m1")), 401);
    EXPECT_EQ(Ask("of servers", "POST", "/api/matches/result", report("m1"))["counted"].Int(), 2);
    // The same match reported twice adds nothing, while the same tickets count again under another
    // match id. The winner thus has two wins, from m1 and m2.
    EXPECT_EQ(Ask("of servers", "POST", "/api/matches/result", report("m1"))["counted"].Int(), 0);
    EXPECT_EQ(Ask("of servers", "POST", "/api/matches/result", report("m2"))["counted"].Int(), 2);

    // Reads the top row, which is the winner's because nobody else has won. An empty board gives
    // 0.
    const auto wins = [&](const char* board) {
        const JsonValue rows = Ask(winner, "GET", fmt::format("/api/leaderboards/{}", board))["rows"];
        return rows.Items().empty() ? 0 : rows[0]["score"].Int();
    };
    EXPECT_EQ(wins("wins_weekly"), 2);
    Server.PassTime(7 * 86'400);
    const std::string later = Guest(); // the access tokens of the others have expired
    // After a week the weekly board is empty, but the lasting one still lists its one winner. Here
    // "total" is the number of players listed, not of wins.
    EXPECT_EQ(Ask(later, "GET", "/api/leaderboards/wins_weekly")["total"].Int(), 0);
    EXPECT_EQ(Ask(later, "GET", "/api/leaderboards/wins_total")["total"].Int(), 1);
}

TEST_F(ApiServerTest, NothingIsLeftOfADeletedAccount) {
    const std::string gone = Guest(), left = Guest();
    // The id must be fetched now, since the token stops working with the account.
    const std::string id = IdOf(gone);
    Ask(gone, "POST", "/api/auth/link/password", Object{{"username", "anna"}, {"password", "vanilla42"}});
    // The friend request and the solo result leave traces where another player could see them,
    // which is what the loop at the end looks for.
    Ask(gone, "POST", "/api/friends", Object{{"id", IdOf(left)}});
    Ask(gone, "POST", "/api/matches/solo", Object{{"mode", "sumo"}, {"placement", 1}, {"players", 8}});
    Ask(gone, "POST", "/api/me/delete");
    EXPECT_EQ(Status(gone, "GET", "/api/friends"), 401);
    EXPECT_EQ(Status("", "POST", "/api/auth/login", Object{{"username", "anna"}, {"password", "vanilla42"}}), 401);
    // Searches the whole answer as text, so the id is found in whatever field it might remain.
    for (const char* path : {"/api/friends", "/api/leaderboards/solo_total", "/api/players/search?q=norble"})
        EXPECT_EQ(Json::Write(Ask(left, "GET", path)).find(id), std::string::npos) << path;
}

TEST_F(ApiServerTest, FriendsAppearOfflineWithoutPresenceUpdates) {
    const std::string one = Guest(), other = Guest();
    // The other player has to accept before the list holds a friend whose presence can be read.
    Ask(one, "POST", "/api/friends", Object{{"id", IdOf(other)}});
    Ask(other, "POST", "/api/friends/" + IdOf(one) + "/accept");
    const auto presence = [&] { return Ask(one, "GET", "/api/friends")["friends"][0]["presence"].Text(); };
    EXPECT_EQ(presence(), "offline");
    Ask(other, "POST", "/api/presence", Object{{"status", "busy"}, {"activity", "a match"}});
    // The status still holds after 100 seconds but not after 200. Both steps together stay well
    // below the 901 seconds at which the first test finds an access token expired.
    Server.PassTime(100);
    EXPECT_EQ(presence(), "busy");
    Server.PassTime(100);
    EXPECT_EQ(presence(), "offline");
}

TEST_F(ApiServerTest, ATournamentRanksItsPlayersByTheirBestPlace) {
    const JsonValue next = Ask("", "GET", "/api/tournaments/schedule")["next"];
    // Moves to a minute after the start, so that the tournament announced as next is the current
    // one, under the same id.
    Server.PassTime(next["startsIn"].Int() + 60);
    const JsonValue live = Ask("", "GET", "/api/tournaments/schedule")["current"];
    EXPECT_EQ(live["state"].Text(), "live");
    EXPECT_EQ(live["id"].Text(), next["id"].Text());

    // These guests sign in after the clock has moved, since older tokens might have expired by
    // then.
    const std::string path = "/api/tournaments/" + live["id"].Text() + "/results", one = Guest(), other = Guest();
    const auto post = [&](const std::string& player, int placement) {
        const JsonValue answer = Ask(player, "POST", path,
                                     Object{{"name", "Deniz"},
                                            {"placement", placement},
                                            {"rounds", 3},
                                            {"champion", placement == 1},
                                            {"modes", JsonValue::List{"Sumo", "Race", "Soccer"}}});
        return std::pair(answer["rank"].Int(), answer["players"].Int());
    };
    // The first player leads alone with place 2, then falls behind a place 1. A second result from
    // the same player leaves the number of players at two.
    EXPECT_EQ(post(one, 2), std::pair(1, 1));
    EXPECT_EQ(post(other, 1), std::pair(1, 2));
    EXPECT_EQ(post(one, 5), std::pair(2, 2));
    Server.PassTime(3600);
    // An hour later the tournament takes no more results. The guest is new so that the refusal is
    // a 409 and not a 401 for an expired token.
    EXPECT_EQ(Status(Guest(), "POST", path, Object{{"placement", 1}}), 409);
}

TEST_F(ApiServerTest, RefusesToStartOnAPortInUse) {
    // The fixture's server already listens on this port and lives until the test ends. The port is
    // whatever follows the last colon of its address.
    const int port = std::stoi(Server.Address().substr(Server.Address().rfind(':') + 1));
    EXPECT_THROW(ApiServer({.Port = port}), std::runtime_error);
}
