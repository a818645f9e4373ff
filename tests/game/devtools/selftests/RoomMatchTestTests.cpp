#include "game/devtools/selftests/RoomMatchTest.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "game/player/GuestAccount.h"
#include "tests/game/support/RunningGame.h"
#include "tools/apiserver/ApiServer.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

// A friend who invites the player, simulated by requests to the server.
class Friend {
public:
    explicit Friend(ApiServer& place) : server(place) {
        const ApiAnswer session =
            server.Ask("POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", Crypto::Guid()}});
        token = session["accessToken"].Text();
        const JsonValue member = JsonValue::Object{{"name", "Lokum"}, {"ready", "1"}};
        const JsonValue data = JsonValue::Object{{"mode", "sumo"}, {"state", "waiting"}};
        room = Ask("",
                   JsonValue::Object{
                       {"name", "Lokum"}, {"maxPlayers", 8}, {"data", data}, {"member", member}})["room"]["id"]
                   .Text();
    }
    void Invite(const std::string& id) {
        Ask("/" + room + "/invite", JsonValue::Object{{"id", id}, {"playerId", id}, {"seat", 1}});
    }
    void StartMatch() { Ask("/" + room + "/start", JsonValue::Object()); }

private:
    ApiAnswer Ask(const std::string& what, JsonValue body) {
        ApiAnswer answer = server.Ask("POST", "/api/rooms" + what, std::move(body), token);
        EXPECT_TRUE(answer.Ok()) << what << ": " << answer.Reason();
        return answer;
    }

    ApiServer& server;
    std::string token, room;
};
} // namespace

TEST(RoomMatchTest, PlaysTheRequestedModes) {
    const struct {
        std::vector<std::string> Options;
        std::vector<std::string> Modes;
    } cases[] = {
        {{}, {"sumo"}},
        {{"-roomtestgames", "abc", "-roomtestmode", "koth"}, {"koth"}},
        {{"-roomtestgames", "0"}, {"sumo"}},
        {{"-roomtestgames", "9"}, {6, "sumo"}},
        {{"-roomtestgames", "3", "-roomtestmodes", " sumo, race", "-roomtestmode", "koth"}, {"sumo", "race", "race"}},
        {{"-roomtestgames", "3", "-roomtestmodes", "race,,"}, {"race", "", ""}},
    };
    for (const auto& [options, modes] : cases) {
        CommandLine::Set(options);
        EXPECT_EQ(RoomMatchTest::Modes(RoomMatchTest::Games()), modes) << testing::PrintToString(options);
    }
    CommandLine::ResetStatics();
}

// Without a game server, the match is still played to its end, but the run counts as failed.
TEST(RoomMatchTest, ReportsFailuresAndCleansUp) {
    const Log::Recorder log;
    const TemporaryFolder shared;
    shared.Put("guest_id.txt", "u_of_an_earlier_run");
    ApiServer server;
    RunningGame game(
        {"-api", server.Address(), "-autoplay", "-roomtest", "guest", "-roomtestdir", shared.Path().string()},
        RunningGame::Beginning::Menu);
    const auto tells = [&](std::string_view what) {
        const auto isThere = [&] { return log.All().find(what) != std::string::npos; };
        for (int frame = 0; frame < 20 * 400 && !isThere(); ++frame) {
            game.Screen.Frame(1, 0.05f);
            std::this_thread::sleep_for(std::chrono::microseconds(300)); // the server needs real time to answer
        }
        return isThere();
    };
    ASSERT_TRUE(tells("[RoomTest] account"));
    Friend host(server);
    host.Invite(shared.Text("guest_id.txt"));
    ASSERT_TRUE(tells("invite accepted"));
    host.StartMatch();
    EXPECT_TRUE(tells("results reached"));
    EXPECT_TRUE(tells("RESULT: FAIL (the match did not run on the dedicated server (net local, online False))"));
    EXPECT_EQ(shared.Text("guest_id.txt"), "");
    EXPECT_EQ(server.Received("POST /api/me/delete").size(), 1);
    EXPECT_FALSE(GuestAccount::HasProfile());
}
