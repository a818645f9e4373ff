/*
 * Drives a whole game, started with `-server`, from inside the test, with an in-process backend on
 * one side and simulated players on the other. The fixture starts the backend first and then the
 * game that reports to it, and Until draws frames until a condition holds, which is how the server
 * gets on with its work. Guests join over the game's port, with a ticket or a room code where a
 * test needs one, and the tests compare the server's state, the messages to guests and the
 * requests the backend received. Two tests replace the backend with scripted answers. The last two
 * tests leave the fixture out: one checks a pure function, the other starts two real processes.
 */
#include "game/server/DedicatedServer.h"

#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/Unicode.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/SceneObject.h"
#include "game/director/NetFlow.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/match/NetProtocol.h"
#include "game/online/rooms/ServerLobby.h"
#include "tests/game/diagnostics/RealProgram.h"
#include "tests/game/support/NetGuest.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
using Flow = GameBootstrap::Flow;
using Object = JsonValue::Object;

// Runs the game as a dedicated server, with a backend that knows it. Players are simulated by the test.
struct DedicatedServerTest : testing::Test {
    // The token has to equal the `-servertoken` option below. The order of these three members
    // matters too: Game's options read Api and Port, so both must be initialised before it, and
    // Game is destroyed before the backend it talks to.
    ApiServer Api{{.ServerToken = "of servers", .TokenSeconds = 24 * 3600}};
    int Port = FreePort();
    RunningGame Game{{"-server", "-port", std::to_string(Port), "-statusport", "0", "-api", Api.Address(),
                      "-servertoken", "of servers", "-servermodes", "sumo,race", "-lobbyseconds", "5"},
                     RunningGame::Beginning::Menu};

    const ServerState& State() const { return Game.Director().Object().Get<DedicatedServer>()->State(); }

    // The game's time stands still while the backend answers.
    bool Until(const std::function<bool()>& condition) {
        // A step of zero still draws a frame, so requests make progress, but a slow answer does
        // not use up the lobby's seconds or other game time.
        return WaitFor(condition,
                       [this] { Game.Screen.Frame(1, HttpClient::UnderWay() > 0 ? 0 : TouchScreen::FrameTime); });
    }
    bool Until(ServerPhase phase) {
        return Until([&] { return State().Phase == phase; });
    }

    // A refusal is reported with EXPECT, because ASSERT works only in functions that return void.
    // The test therefore goes on with the body of the refusal, and fields read from it may be
    // missing.
    JsonValue Ask(const std::string& bearer, const std::string& path, JsonValue body = Object()) {
        const ApiAnswer answer = Api.Ask("POST", path, std::move(body), bearer);
        EXPECT_TRUE(answer.Ok()) << path << " " << answer.Reason();
        return answer.Body;
    }
    // The number is padded with zeros to 32 digits, so 1 becomes 31 zeros and a 1. The same number
    // sends the same secret again, which lets Ticket(1) and Account(1) stand for one device.
    std::string Account(int number) {
        return Ask("", "/api/auth/guest", Object{{"deviceSecret", fmt::format("{:032}", number)}})["accessToken"]
            .Text();
    }
    std::string Ticket(int account) { return Ask(Account(account), "/api/matches/ticket")["ticket"].Text(); }

    // The guest must have received a lobby message already, since the result of Last is
    // dereferenced unchecked. Callers test Last first.
    static ServerLobby LobbyOf(const NetGuest& guest) {
        NetReader message(*guest.Last(ServerLobby::Message));
        return NetRecord::Read<ServerLobby>(message);
    }
    // Eliminates everybody except this client's creature.
    void LetWin(std::uint64_t client) {
        // Throws if the client has no creature in this match, so call it after the match has been
        // set up.
        NorbleBody* const winner = Game.Director().Net().Host()->PeerNorbles().at(client);
        // Goes over a copy of the list, so the loop stays valid even if Eliminate changes the
        // round's own list.
        for (NorbleBody* body : NorbleList(Game.Round().Norbles()))
            if (body != winner) Game.Round().Eliminate(body);
    }
};

// Follows one server through a full cycle: countdown, match, results, the countdown of the next
// match, an empty lobby and the farewell to the backend.
TEST_F(DedicatedServerTest, HostsSeveralMatchesInARow) {
    ASSERT_TRUE(Until([] { return NetSession::IsHost(); }));
    NetGuest ada("Ada"), bo("Bo");
    // Ada alone gets a ticket. Bo plays without one, which is why the result further down lists a
    // single player although two took part.
    ada.Request.Ticket = Ticket(1);
    ASSERT_TRUE(ada.Join(Port));
    ASSERT_TRUE(Until(ServerPhase::Countdown));
    ASSERT_TRUE(bo.Join(Port));
    // Bo joined during the countdown, so this waits for a lobby message that already says so
    // before its other fields are compared.
    ASSERT_TRUE(Until([&] { return bo.Last(ServerLobby::Message) && LobbyOf(bo).Phase == "countdown"; }));
    EXPECT_EQ(LobbyOf(bo).Connected, 2);
    EXPECT_EQ(LobbyOf(bo).Mode, "sumo");

    ASSERT_TRUE(Until(ServerPhase::Playing));
    // The server has no player of its own. Its two guests are brought up to eight creatures by
    // bots.
    EXPECT_FALSE(Game.Director().Player());
    EXPECT_EQ(Game.Round().Norbles().size(), 8u);
    ASSERT_TRUE(Until([&] { return Game.Round().IsPlaying(); }));
    EXPECT_TRUE(ada.Last(NetProtocol::Setup));
    // Ends the round at once with a known winner, so that Ada's placement of 1 can be checked.
    LetWin(ada.Line.LocalId());
    ASSERT_TRUE(Until(ServerPhase::Results));
    ASSERT_TRUE(Until([&] { return Api.Received("POST /api/matches/result").size() == 1; }));
    const JsonValue result = *Json::Parse(Api.Received("POST /api/matches/result")[0].Body);
    ASSERT_EQ(result["players"].Items().size(), 1u) << "who has no ticket is not counted";
    EXPECT_EQ(result["players"][0]["placement"].Int(), 1);
    EXPECT_EQ(result["total"].Int(), 8);
    EXPECT_TRUE(result["matchId"].Text().starts_with("local-1."));
    // The fallback text comes back, so no room match is named: this match was not reserved by a
    // room.
    EXPECT_EQ(result["roomMatch"].Text("none"), "none");

    ASSERT_TRUE(Until(ServerPhase::Countdown)); // the players stay for the next match
    EXPECT_EQ(State().Matches, 1);
    // The rotation `sumo,race` has moved on by one after the first match.
    EXPECT_EQ(State().ModeId(), "race");
    EXPECT_TRUE(bo.Last(NetProtocol::End));
    // With both guests gone there is nobody to count down for, so the server falls back from
    // Countdown to Lobby.
    ada.Line.Close();
    bo.Line.Close();
    ASSERT_TRUE(Until(ServerPhase::Lobby));

    // Quitting is not immediate here: frames must go on until the farewell has reached the
    // backend, and the session has ended by then.
    Lifecycle::Quit();
    EXPECT_TRUE(Until([&] { return Api.Received("POST /api/servers/bye").size() == 1; }));
    EXPECT_FALSE(NetSession::IsActive());
}

// Takes a room from its creation on the backend to the end of its match, and checks who is let in
// before, during and after the reservation.
TEST_F(DedicatedServerTest, ReservesAMatchForTheMembersOfARoom) {
    ASSERT_TRUE(Until([&] {
        return !Api.Received("POST /api/servers/heartbeat").empty() && HttpClient::UnderWay() == 0;
    })) << "the backend knows the server only once it has answered";
    const std::string host = Account(1), friendOfHost = Account(2);
    // Two seats for people and one for a bot. The friend takes the second seat on the backend but
    // never connects to the game server.
    const JsonValue room = Ask(host, "/api/rooms",
                               Object{{"name", "Den"},
                                      {"data", Object{{"mode", "hexfall"}, {"state", "waiting"}}},
                                      {"member", Object()},
                                      {"seats", JsonValue::List{"open", "open", "bot"}}})["room"];
    const std::string code = room["code"].Text();
    Ask(friendOfHost, "/api/rooms/join", Object{{"code", code}, {"member", Object()}});
    const JsonValue data = Ask(host, "/api/rooms/" + room["id"].Text() + "/start")["room"]["data"];
    // The backend has chosen a dedicated server for the match. Its id is what the reservation, the
    // member's request and the later heartbeat have in common.
    ASSERT_EQ(data["net"].Text(), "server");
    const std::string match = data["match"].Text();

    NetGuest stranger("Eve"), member("Ada");
    ASSERT_TRUE(stranger.Join(Port)) << "the server does not know yet";
    ASSERT_TRUE(Until([&] { return State().Room.IsFor(match); }));
    // The reservation also applies to guests who are already inside: the stranger is sent away
    // with the reason `room`, and the next attempt to join fails.
    EXPECT_TRUE(Until([&] { return stranger.End == "room"; }));
    EXPECT_FALSE(stranger.Join(Port));
    // The code is sent in lower case to show that the server accepts it whatever its case.
    member.Request.Room = Unicode::ToLower(code);
    member.Request.Match = match;
    ASSERT_TRUE(member.Join(Port));

    ASSERT_TRUE(Until(ServerPhase::Playing)) << "without the one who does not come";
    // The room's mode wins over the rotation, which contains just sumo and race.
    EXPECT_EQ(State().ModeId(), "hexfall");
    EXPECT_EQ(Game.Director().Net().Host()->Setup().Match, match);
    EXPECT_EQ(Game.Round().Norbles().size(), 2u) << "he and the room's bot";

    member.Line.Close();
    ASSERT_TRUE(Until(ServerPhase::Lobby)) << "nobody is left to play for";
    const int matches = State().Matches; // on a busy machine, the stranger may have played one before the reservation
    EXPECT_FALSE(State().Room.Held());
    // Being a member no longer helps once the match is over. The refusal names `room_over`, so a
    // client can tell it from a wrong room.
    EXPECT_FALSE(member.Join(Port));
    EXPECT_EQ(member.End, "room_over");
    // The latest heartbeat must name the finished match, which is how the backend learns that the
    // reservation is done.
    EXPECT_TRUE(Until([&] {
        return (*Json::Parse(Api.Received("POST /api/servers/heartbeat").back().Body))["done"].Text() == match;
    }));
    // Without a match id the join itself succeeds and the guest is removed afterwards. The
    // unchanged number of matches shows that this visit started none.
    member.Request.Match.clear(); // claims to belong to a room without a match
    ASSERT_TRUE(member.Join(Port));
    EXPECT_TRUE(Until([&] { return member.End == "room_over"; }));
    EXPECT_EQ(State().Matches, matches);
}

// A second room's reservation arrives while a player of the first is in the countdown. The newer
// one must win, and the server must then wait for its players instead of starting.
TEST_F(DedicatedServerTest, WaitsForAnotherRoomThatReservesTheServer) {
    std::string offer = R"({"ok":true,"reservation":{"id":"m1","room":"ROOMA1"}})";
    // The answer is built from `offer`, captured by reference, so assigning a new text below
    // changes what the next heartbeat brings. These answers replace the real backend for the whole
    // test.
    HttpClient::AnswerWith(
        [&](HttpRequest) -> Task<HttpAnswer> { co_return HttpAnswer{.Status = 200, .Body = offer}; });
    ASSERT_TRUE(Until([&] { return State().Room.IsFor("m1"); }));
    offer = R"({"ok":true,"reservation":{"id":"m2","room":"ROOMB2"}})";
    // Waits until about two seconds before the next heartbeat. Ada then joins just in time for the
    // five-second countdown to be running when the reservation m2 arrives.
    const double nextHeartbeat = State().Room.Held()->Since + 10;
    ASSERT_TRUE(Until([&] { return Clock::RealTime() > nextHeartbeat - 2; }));
    NetGuest ada("Ada");
    ada.Request.Room = "ROOMA1";
    ASSERT_TRUE(ada.Join(Port));
    ASSERT_TRUE(Until(ServerPhase::Countdown));
    ASSERT_TRUE(Until([&] { return ada.End == "room"; }));
    // Runs 300 more frames before looking, since Until would be content with a state that holds
    // for a single frame.
    Game.Screen.Frame(60 * 5);
    EXPECT_TRUE(State().Room.IsFor("m2")) << "its players are on their way";
    EXPECT_EQ(State().Phase, ServerPhase::Lobby);
}

TEST_F(DedicatedServerTest, EndsAMatchThatAllItsPlayersHaveLeft) {
    ASSERT_TRUE(Until([] { return NetSession::IsHost(); }));
    NetGuest ada("Ada"), late("Late");
    ASSERT_TRUE(ada.Join(Port));
    ASSERT_TRUE(Until(ServerPhase::Playing));
    // Late connects once the match is running, so he is not one of its players and cannot keep it
    // alive. He is also why the server goes on to Countdown and not to Lobby.
    ASSERT_TRUE(late.Join(Port));
    Game.Round().CountdownTime = 60; // otherwise the bots would play on for long
    ada.Line.Close();
    const double left = Clock::RealTime();
    ASSERT_TRUE(Until(ServerPhase::Countdown)) << "he waits for the next one";
    // Well below the 60 seconds set above, so the match was ended because its player left and did
    // not run its course.
    EXPECT_LT(Clock::RealTime() - left, 15);
}

// A guest who names a room the server does not know is sent away after a while, and may come back
// at once. Ada must get her match all the same.
TEST_F(DedicatedServerTest, PlayersOfAnUnknownRoomDoNotBlockOthers) {
    ASSERT_TRUE(Until([] { return NetSession::IsHost(); }));
    NetGuest ada("Ada"), pest("Pest");
    pest.Request.Room = "NOROOM";
    ASSERT_TRUE(pest.Join(Port));
    ASSERT_TRUE(ada.Join(Port));
    int visits = 1;
    EXPECT_TRUE(Until([&] {
        // Join yields a bool, so each successful return adds one. A count above 1 proves that the
        // guest really was removed and came back; without that the test would show nothing.
        if (pest.End) visits += pest.Join(Port);
        return State().Phase == ServerPhase::Playing;
    }));
    EXPECT_GT(visits, 1);
}

TEST_F(DedicatedServerTest, TellsTheBackendSoonThatItIsEmptyAgain) {
    // Looks at the latest heartbeat alone, so an older one with the same number of players does
    // not count.
    const auto isTold = [this](int players) {
        const auto heartbeats = Api.Received("POST /api/servers/heartbeat");
        return !heartbeats.empty() && (*Json::Parse(heartbeats.back().Body))["players"].Int() == players;
    };
    ASSERT_TRUE(Until([] { return NetSession::IsHost(); }));
    NetGuest ada("Ada");
    ada.Request.Room = "NOROOM"; // the server waits in its lobby for a reservation
    ASSERT_TRUE(ada.Join(Port));
    ASSERT_TRUE(Until([&] { return isTold(1); }));
    ada.Line.Close();
    const double left = Clock::RealTime();
    ASSERT_TRUE(Until([&] { return isTold(0); }));
    // Three seconds is less than the usual pause between heartbeats, so a change in the number of
    // players must bring the next one forward.
    EXPECT_LT(Clock::RealTime() - left, 3);
}

// A guest joins and leaves again and again, which gives the server constant reasons to report. The
// three recorded times must still lie at least a second apart.
TEST_F(DedicatedServerTest, SendsAtMostOneHeartbeatASecond) {
    std::vector<double> heartbeats;
    HttpClient::AnswerWith([&](HttpRequest request) -> Task<HttpAnswer> {
        if (request.Url.ends_with("/heartbeat")) heartbeats.push_back(Clock::RealTime());
        co_return HttpAnswer{.Status = 200, .Body = R"({"ok":true})"};
    });
    NetGuest pest("Pest");
    pest.Request.Room = "NOROOM";
    ASSERT_TRUE(Until([&] {
        if (NetSession::IsHost() && pest.Join(Port)) pest.Line.Close();
        return heartbeats.size() == 3;
    }));
    for (std::size_t next = 1; next < heartbeats.size(); ++next) EXPECT_GE(heartbeats[next] - heartbeats[next - 1], 1);
}

// Unwanted characters are dropped, not replaced, while hyphens, underscores and letters such as ğ
// stay. An id with nothing left becomes `server`, and 30 letters are cut to 24.
TEST(ServerApi, RemovesSpecialCharactersFromItsId) {
    EXPECT_EQ(ServerApi::SafeId("eu west #1"), "euwest1");
    EXPECT_EQ(ServerApi::SafeId("ağ_1-b"), "ağ_1-b");
    EXPECT_EQ(ServerApi::SafeId("#/ "), "server");
    EXPECT_EQ(ServerApi::SafeId(std::string(30, 'a')), std::string(24, 'a'));
}

TEST(DedicatedServer, EndsWhenItsPortIsInUse) {
    const TemporaryFolder folder;
    const std::vector<std::string> options{"-server", "-statusport", "0", "-port", std::to_string(FreePort())};
    RealProgram first(folder / "first", options);
    // The first process must have the port before the second starts, or the second could win it.
    // The folders differ, so the port is what the two compete for.
    ASSERT_TRUE(first.Logs("dinliyor"));
    RealProgram second(folder / "second", options);
    EXPECT_EQ(second.Wait(), DedicatedServer::PortTaken);
    EXPECT_NE(second.Log().find("dinlenemedi"), std::string::npos);
}
} // namespace
