/*
 * Starts the real program as a process of its own on a temporary data folder and judges it by what
 * it leaves behind: the exit code, the log and the files in the crash folder. The fixture points
 * the file functions of the test process at the same folder, so both sides read and write the same
 * reports and settings. Runs that should end in order go through Play, while tests that kill the
 * game or expect another ending hold a RealProgram themselves. Reports has to be called before the
 * last report is examined, because it reads the folder anew and refills that field.
 */
#include "engine/store/Files.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/rest/ApiJson.h"
#include "game/online/Privacy.h"
#include "tests/game/diagnostics/RealProgram.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <chrono>
#include <csignal>
#include <gtest/gtest.h>
#include <thread>

namespace {
const std::vector<std::string> ShortGame{"-frames", "200"}, EndlessGame{"-frames", "100000000"};

class RealProgramOfAPlayer : public testing::Test {
protected:
    // Members are constructed before this body runs, so the folder exists here although it is
    // declared further down.
    RealProgramOfAPlayer() { Files::SetPersistentFolder(folder / "Quorbel"); }

    int Play(std::vector<std::string> options) {
        RealProgram game(folder.Path(), std::move(options));
        const int code = game.Wait();
        EXPECT_EQ(code, 0) << game.Log();
        return code;
    }
    // The kinds of all reports, the oldest first.
    std::vector<std::string> Reports() {
        std::vector<std::string> kinds;
        for (const std::string& name : Files::List(folder / "Quorbel/crashes", "crash_*.json")) {
            // Each round overwrites this, so afterwards it holds the newest report. When the
            // folder has no reports, it keeps what an earlier call left.
            last = ApiJson::Parse(folder.Text("Quorbel/crashes/" + name));
            kinds.push_back(last["kind"].Text("unreadable"));
        }
        return kinds;
    }
    bool IsThere(std::string_view name) const { return std::filesystem::exists(folder / "Quorbel/crashes" / name); }
    // Polls for about 30 seconds at most (6000 times 5 ms). Tests that kill the game wait for this
    // file first, so that the next start has a trail to report.
    bool WaitForTrail() const {
        for (int moment = 0; moment < 6000 && !IsThere("breadcrumbs.txt"); ++moment)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return IsThere("breadcrumbs.txt");
    }

    TemporaryFolder folder;
    JsonValue last; // report
};
using Kinds = std::vector<std::string>;
} // namespace

TEST_F(RealProgramOfAPlayer, TellsOnceThatItWasKilledAndAfterWhat) {
    RealProgram killed(folder.Path(), EndlessGame);
    ASSERT_TRUE(WaitForTrail());
    killed.Kill();
    EXPECT_EQ(killed.Wait(), -SIGKILL);
    // A killed process cannot write a report any more. The next start finds what was left and
    // writes it.
    EXPECT_EQ(Reports(), Kinds());
    Play(ShortGame);
    EXPECT_EQ(Reports(), Kinds{"abnormal_exit"});
    EXPECT_TRUE(last["message"].Text().starts_with("Previous session did not end cleanly (started 20"));
    EXPECT_TRUE(last["breadcrumbs"][0].Text().ends_with(" boot"));
    Play(ShortGame);
    // Still one report: the run before has used up the marker and the trail, so this start finds
    // nothing to tell.
    EXPECT_EQ(Reports().size(), 1);
    EXPECT_FALSE(IsThere("session.lock") || IsThere("breadcrumbs.txt"));
}

TEST_F(RealProgramOfAPlayer, ReportsWhatAFrameThrowsAndPlaysOn) {
    // Play expects exit code 0, so this also checks that the exception did not end the program.
    Play({"-frames", "300", "-crashtest"});
    EXPECT_EQ(Reports(), Kinds{"exception"});
    EXPECT_NE(last["message"].Text().find("Quorbel crash test"), std::string::npos);
#if !__has_feature(address_sanitizer) // which sees to throws itself, and keeps no stack
    EXPECT_NE(last["stack"].Text().find("LaunchRunner"), std::string::npos) << last["stack"].Text();
#endif
}

TEST_F(RealProgramOfAPlayer, ReportsWhatEndsItOnAnotherThread) {
    RealProgram game(folder.Path(), {"-frames", "300", "-crashtest", "thread"});
    // An exception that leaves a thread's function ends the whole process through std::terminate,
    // hence the abort signal. The report must be written before that, and the next start adds its
    // own about the unclean end.
    EXPECT_EQ(game.Wait(), -SIGABRT);
    EXPECT_EQ(Reports(), Kinds{"exception"});
    Play(ShortGame);
    EXPECT_EQ(Reports(), (Kinds{"exception", "abnormal_exit"}));
}

TEST_F(RealProgramOfAPlayer, SaysWhyThereIsNoReportOnAFullDisk) {
    RealProgram game(folder.Path(), {"-frames", "300", "-crashtest"}, {.IsDiskFull = true});
    EXPECT_EQ(game.Wait(), 0);
    EXPECT_NE(game.Log().find("Çökme raporu yazılamadı"), std::string::npos) << game.Log();
    EXPECT_EQ(Reports(), Kinds());
    Play(ShortGame);
    EXPECT_EQ(Reports(), Kinds()); // it ended in order
}

TEST_F(RealProgramOfAPlayer, LeavesTheMarkerOfASecondCopyAlone) {
    RealProgram first(folder.Path(), EndlessGame);
    ASSERT_TRUE(WaitForTrail());
    Play({"-frames", "300", "-crashtest"});
    EXPECT_EQ(Reports(), Kinds{"exception"}); // the first one still runs
    EXPECT_TRUE(IsThere("session.lock"));
    first.Kill();
    // The first copy must really have ended before the next start, which would otherwise still
    // find it running.
    first.Wait();
    Play(ShortGame);
    EXPECT_EQ(Reports(), (Kinds{"exception", "abnormal_exit"}));
}

TEST_F(RealProgramOfAPlayer, IsCountedHoweverShortlyItRan) {
    Privacy::SetAnalyticsConsent(true);
    // The game is another process and can learn of the consent only from the saved file.
    SettingsStore::SaveNow();
    ApiServer server{{.AdminToken = "admin"}};
    Play({"-frames", "30", "-api", server.Address()});
    ApiAnswer counted;
    const auto hasArrived = [&] { // the server may be behind
        // Keeps the latest answer outside the lambda, so the checks below look at the same counts
        // that ended the waiting. They ask for exactly 1, because the wait would also end on a
        // double count.
        counted = server.Ask("GET", "/api/admin/analytics/events", {}, "admin");
        return counted["session_start"].Int() > 0;
    };
    EXPECT_TRUE(WaitFor(hasArrived, [] {}));
    EXPECT_EQ(counted["session_start"].Int(), 1);
    EXPECT_EQ(counted["match_start"].Int(), 1);
}

TEST_F(RealProgramOfAPlayer, EndsSoonWhenTheServerNeverAnswers) {
    Privacy::SetAnalyticsConsent(true);
    SettingsStore::SaveNow();
    ApiServer server;
    const std::string lastWords = "/api/analytics";
    server.Fail({.Where = lastWords, .Kind = ApiTrouble::Silence, .Count = 0});
    RealProgram game(folder.Path(), {"-frames", "30", "-api", server.Address()});
    EXPECT_EQ(game.Wait(), 0);
    EXPECT_TRUE(WaitFor([&] { return server.Received(lastWords).size() == 1; }, [] {}));
    // It hangs up by itself. A request that runs into its time-out is logged.
    EXPECT_EQ(game.Log().find(lastWords), std::string::npos) << game.Log();
}
