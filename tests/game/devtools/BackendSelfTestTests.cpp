/*
 * Runs the backend self-test inside a game and reads the report it writes, once offline and once
 * against an API server living in the same process. The self-test is a task that needs frames to
 * advance, so Play keeps drawing them until it is done. The online test also makes sure that no
 * password reaches the log or the report.
 */
#include "game/devtools/selftests/BackendSelfTest.h"

#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "tests/game/support/RunningGame.h"
#include "tools/apiserver/ApiServer.h"

#include <gtest/gtest.h>
#include <thread>

namespace {
// What it has written when it is done.
std::string Play(std::vector<std::string> options) {
    TemporaryFolder folder;
    RunningGame game(std::move(options));
    game.Director().Arrive(GameBootstrap::Flow::Menu);
    const Task<> run = BackendSelfTest::Run(folder / "pictures/a.png");
    // Nothing else drives the game here: each round advances it by one frame and then resumes the
    // tasks that wait for a finished picture.
    while (!run.Done()) {
        game.Screen.Frame(1, 0.05f);
        Tasks::RunAfterPicture();
        std::this_thread::sleep_for(std::chrono::microseconds(300)); // the server needs a moment too
    }
    ImageFile::FinishSaving(); // the folder goes
    return folder.Text("pictures/api_check.txt");
}
} // namespace

TEST(BackendSelfTest, EndsAtOnceWithoutAServer) {
    EXPECT_EQ(Play({"-offline"}), "FAIL boot: signed in to the API as this device's guest (Offline)\n"
                                  "RESULT: FAIL (1 of 1)\n");
}

TEST(BackendSelfTest, PlaysThroughAllThatTheGameCanDoByNow) {
    // Recording starts before the server and the game, so messages from their start are searched
    // as well.
    const Log::Recorder log;
    ApiServer server({.ServerToken = "of servers", .AdminToken = "of its owners"});
    const std::string report =
        Play({"-api", server.Address(), "-servertoken", "of servers", "-admintoken", "of its owners"});
    for (const char* area : {"boot", "net ping", "link", "friends", "boards", "tokens", "delete"}) {
        EXPECT_NE(report.find(std::string("PASS ") + area), std::string::npos) << area;
        EXPECT_EQ(report.find(std::string("FAIL ") + area), std::string::npos) << area;
    }
    EXPECT_EQ(report.find("unexpected exception"), std::string::npos);
    EXPECT_NE(report.find("delete: "), std::string::npos); // it goes on after a failure

    for (const char* where : {"/api/auth/register", "/api/auth/link/password", "/api/auth/login"})
        for (const ApiRequest& request : server.Received(where)) {
            // The passwords are taken from the requests the server received, so the test needs no
            // knowledge of how they were chosen.
            const std::string password = (*Json::Parse(request.Body))["password"].Text();
            EXPECT_EQ((log.All() + report).find(password), std::string::npos) << where;
        }
}
