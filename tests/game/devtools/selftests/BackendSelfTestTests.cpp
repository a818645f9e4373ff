#include "game/devtools/selftests/BackendSelfTest.h"

#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "tests/game/diagnostics/RealProgram.h"
#include "tests/game/support/NetGuest.h"
#include "tests/game/support/RunningGame.h"
#include "tools/apiserver/ApiServer.h"

#include <gtest/gtest.h>
#include <thread>

namespace {
// Runs the self test and returns its report.
std::string Play(std::vector<std::string> options) {
    TemporaryFolder folder;
    RunningGame game(std::move(options));
    game.Director().Arrive(GameBootstrap::Flow::Menu);
    const Task<> run = BackendSelfTest::Run(folder / "pictures/a.png");
    while (!run.Done()) {
        game.Screen.Frame(1, 0.05f);
        Tasks::RunAfterPicture();
        std::this_thread::sleep_for(std::chrono::microseconds(300)); // the server needs real time to answer
    }
    ImageFile::FinishSaving(); // the folder is deleted next
    return folder.Text("pictures/api_check.txt");
}
} // namespace

TEST(BackendSelfTest, EndsAtOnceWithoutAServer) {
    EXPECT_EQ(Play({"-offline"}), "FAIL boot: signed in to the API as this device's guest (Offline)\n"
                                  "RESULT: FAIL (1 of 1)\n");
}

TEST(BackendSelfTest, WritesNoPasswords) {
    const Log::Recorder log;
    ApiServer server({.ServerToken = "of servers", .AdminToken = "of its owners"});
    const std::string report =
        Play({"-api", server.Address(), "-servertoken", "of servers", "-admintoken", "of its owners"});
    for (const char* area : {"boot", "net ping", "link", "friends", "boards", "tokens", "delete"}) {
        EXPECT_NE(report.find(std::string("PASS ") + area), std::string::npos) << area;
        EXPECT_EQ(report.find(std::string("FAIL ") + area), std::string::npos) << area;
    }
    EXPECT_EQ(report.find("unexpected exception"), std::string::npos);
    EXPECT_NE(report.find("delete: "), std::string::npos); // the test continues after a failure

    for (const char* where : {"/api/auth/register", "/api/auth/link/password", "/api/auth/login"})
        for (const ApiRequest& request : server.Received(where)) {
            const std::string password = (*Json::Parse(request.Body))["password"].Text();
            EXPECT_EQ((log.All() + report).find(password), std::string::npos) << where;
        }
}

namespace {
struct SelfTestOfTheProgram : testing::TestWithParam<bool> {};
} // namespace

// The room's match is played on a game server, which is a separate program, or without one. The self test must pass
// both ways.
TEST_P(SelfTestOfTheProgram, PassesCompletely) {
    const bool hasGameServer = GetParam();
    const TemporaryFolder folder;
    const ApiServer api({.ServerToken = "of servers", .AdminToken = "of its owners"});
    const std::vector<std::string> server{"-server",      "-port",      std::to_string(FreePort()),
                                          "-statusport",  "0",          "-publichost",
                                          "127.0.0.1",    "-api",       api.Address(),
                                          "-servertoken", "of servers", "-servermodes",
                                          "sumo"};
    std::vector<std::string> game{
        "-norbleshot", folder / "a.png", "-norbleshotapi", "-api",  api.Address(), "-servertoken", "of servers",
        "-admintoken", "of its owners",  "-autoplay",      "-size", "320x180",     "-quality",     "low"};
    std::optional<RealProgram> gameServer;
    if (hasGameServer) {
        gameServer.emplace(folder / "server", server);
        game.emplace_back("-apiroomserver");
    }
    RealProgram player(folder / "player", game);
    const int code = player.Wait();
    if (player.Log().find("there is nothing to show the game on") != std::string::npos) GTEST_SKIP() << "no graphics";
    EXPECT_EQ(code, 0) << player.Log();
    const std::string report = folder.Text("api_check.txt");
    EXPECT_NE(report.find(hasGameServer ? "PASS (50 checks)" : "PASS (48 checks)"), std::string::npos) << report;
}

INSTANTIATE_TEST_SUITE_P(Rooms, SelfTestOfTheProgram, testing::Bool(),
                         [](const auto& param) { return param.param ? "OnAGameServer" : "WithoutOne"; });
