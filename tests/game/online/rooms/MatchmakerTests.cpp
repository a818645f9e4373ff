/*
 * Runs the search for a match against a small waiting server, with real frames of the game in
 * between. ConfigureDedicated sets the address, or the API server provides one, and Begin starts
 * the search. It reaches Waiting once the server has let the player in, and from there Connecting
 * when the match starts, or Failed when the server is gone. AfterMatch and Cancel end it.
 */
#include "game/online/rooms/Matchmaker.h"

#include "engine/base/Parse.h"
#include "game/backend/rest/ApiClient.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/online/rooms/WaitingServer.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <functional>
#include <gtest/gtest.h>

namespace {
struct ServerSearch : testing::Test {
    bool Until(const std::function<bool()>& condition) {
        // The search moves on with the frames, so waiting has to run them.
        return WaitFor(condition, [this] { stage.Frame(); });
    }
    bool Reaches(MatchmakingState state) {
        return Until([=] { return Matchmaker::State() == state; });
    }
    void Wait() {
        // The blanks around the address have to be trimmed, or the connection would fail.
        Matchmaker::ConfigureDedicated(" " + server.Address() + " ", false);
        Matchmaker::Begin(ModeCatalog::Selected());
        ASSERT_TRUE(Reaches(MatchmakingState::Waiting));
    }

    ScreenPlayer stage;
    WaitingServer server;
};
} // namespace

TEST_F(ServerSearch, WaitsWithOthersUntilTheServerStarts) {
    NetSession::JoinMatch = "m_over"; // left over from a room that could not be joined
    Wait();
    // Begin has to drop the old match id, or the server would be asked for a room that is over.
    EXPECT_EQ(server.Joined.Match, "");
    EXPECT_EQ(server.Joined.Player.Name, "Wobbles");
    server.Seat({.ClientId = 41, .PlayerId = "p1", .Name = "Pudding"});
    server.Seat({.ClientId = 42});
    // The player takes the first seat and the two others follow. The one without a name and id is
    // shown as Norble and has no account.
    ASSERT_TRUE(Until([] { return Matchmaker::Seats().size() == 3; }));
    EXPECT_TRUE(Matchmaker::Seats().front().IsMe);
    EXPECT_TRUE(Matchmaker::Seats()[1].HasAccount());
    EXPECT_EQ(Matchmaker::Seats()[2].Name, "Norble");
    EXPECT_FALSE(Matchmaker::Seats()[2].HasAccount());

    // The state of the server, the countdown that follows from it, and the text that the player sees.
    const struct {
        ServerLobby Told;
        // Seconds count during the countdown and do not go below 0, so -0.2 gives 0. The other
        // phases here give -1 although 5 seconds are sent.
        float Countdown;
        // The text rounds up, so 2.1 seconds are shown as 3.
        const char* Status;
    } cases[] = {{{"countdown", 2.1f, 3, 8}, 2.1f, "Starting in 3"},
                 {{"countdown", -0.2f, 3, 8}, 0, "Starting in 0"},
                 {{"playing", 5, 3, 8}, -1, "They're finishing a match"},
                 {{"lobby", 5, 3, 1}, -1, "Everybody is here"}, // a match needs at least two seats
                 {{"lobby", 5, 3, 255}, -1, "Waiting for more players"}};
    for (const auto& [told, countdown, status] : cases) {
        server.Tell(told);
        // The text shows that the new state has arrived. Comparing the countdown earlier could
        // still read the one from the case before.
        EXPECT_TRUE(Until([wanted = status] { return Matchmaker::StatusText() == wanted; })) << status;
        EXPECT_FLOAT_EQ(Matchmaker::Countdown(), countdown) << status;
    }
    server.Tell({.Phase = "starting", .Capacity = 8});
    EXPECT_TRUE(Reaches(MatchmakingState::Connecting));
    Matchmaker::AfterMatch();
    EXPECT_FALSE(NetSession::IsActive());
}

TEST_F(ServerSearch, FallsBackToBotsWhenTheServerDisappears) {
    Wait();
    server.Close();
    EXPECT_TRUE(Reaches(MatchmakingState::Failed));
    // The failed search also gives up the dedicated server, and the error key tells the player
    // about the bots.
    EXPECT_FALSE(Matchmaker::UsesDedicated());
    EXPECT_EQ(Matchmaker::LastErrorKey(), "match.bots_note");
    Matchmaker::Begin(ModeCatalog::Selected()); // the server is gone
    // No frame has run since Begin, so the attempt is still open when it is cancelled. Its failure
    // must not turn Idle into Failed.
    Matchmaker::Cancel();
    stage.Run(12); // a late answer must not change anything
    EXPECT_EQ(Matchmaker::State(), MatchmakingState::Idle);
}

TEST_F(ServerSearch, AsksForTheAddressOfAGameServer) {
    ApiServer api{{.ServerToken = "servers"}};
    ApiClient::Configure(api.Address(), false);
    Matchmaker::Begin(ModeCatalog::Selected());
    EXPECT_TRUE(Reaches(MatchmakingState::Failed)); // there is no game server yet
    // The port is the part of the address after the colon. An unreadable one gives 0, and the
    // search below would then fail.
    const int port = Parse::Int(server.Address().substr(server.Address().find(':') + 1)).value_or(0);
    // With the host "auto", the API server has to find out the host by itself. The last check
    // shows that it arrives at the address of the waiting server.
    const JsonValue beat = JsonValue::Object{{"id", "s1"},       {"host", "auto"}, {"port", port},
                                             {"state", "lobby"}, {"players", 0},   {"capacity", 8}};
    // The token has to be the ServerToken from above, because this request comes from a game
    // server and not from a player.
    ASSERT_TRUE(api.Ask("POST", "/api/servers/heartbeat", beat, "servers").Ok());
    Matchmaker::Begin(ModeCatalog::Selected());
    EXPECT_TRUE(Reaches(MatchmakingState::Waiting));
    EXPECT_EQ(Matchmaker::DedicatedAddress(), server.Address());
}

TEST_F(ServerSearch, NeedsAKnownServer) {
    EXPECT_FALSE(Matchmaker::Available()); // no address is known, and there is no server that could provide one
    Matchmaker::ConfigureDedicated("10.0.0.5", false);
    EXPECT_TRUE(Matchmaker::Available());
    // The second argument switches the search off even though an address is known.
    Matchmaker::ConfigureDedicated("10.0.0.5", true);
    EXPECT_FALSE(Matchmaker::Available());
}
