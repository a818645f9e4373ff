#include "game/diagnostics/CrashReporter.h"

#include "engine/app/Device.h"
#include "engine/app/Lifecycle.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Unicode.h"
#include "engine/net/HttpClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/online/Privacy.h"
#include "game/ui/UiPopup.h"
#include "game/ui/text/Loc.h"
#include "tests/game/online/OnlineGame.h"
#include "tests/game/support/UiStage.h"

#include <atomic>
#include <fmt/format.h>

namespace {
class CrashReports : public testing::Test {
protected:
    void Start(std::vector<std::string> options = {}) {
        CommandLine::Set(std::move(options));
        CrashReporter::Start();
    }
    static void Throw(const std::string& message) {
        try {
            throw std::runtime_error(message);
        } catch (...) {
            Log::Exception("[Test]", "  at Somewhere");
        }
    }
    // Raises an error, late enough after the last one to be reported.
    void Fail(const std::string& message) {
        Clock::Advance(CrashReporter::MinSecondsBetweenReports + 1);
        Throw(message);
        CrashReporter::Tick(0.1f);
        Files::Flush();
    }
    std::vector<JsonValue> Reports() const {
        std::vector<JsonValue> reports;
        const Files::Path folder = Files::PersistentFolder() / "crashes";
        for (const std::string& name : Files::List(folder, "crash_*.json"))
            reports.push_back(ApiJson::Parse(*Files::Read(folder / name).Text));
        return reports;
    }

    OnlineGame game{true};
};
} // namespace

TEST(Breadcrumbs, TellWhatThePlayerDidLast) {
    const UiStage stage;
    const double before = Clock::RealTime();
    UiPopups::Alert("settings.title", "settings.title");
    CrashReporter::Breadcrumb("");
    ASSERT_EQ(CrashReporter::Breadcrumbs().size(), 1u);
    const std::string crumb = CrashReporter::Breadcrumbs().front();
    EXPECT_TRUE(crumb.ends_with(" popup:Alert")) << crumb;
    EXPECT_GT(std::stod(crumb), before - 0.1); // seconds since the start, in tenths
    EXPECT_LT(std::stod(crumb), Clock::RealTime() + 0.1);
    for (std::size_t index = 0; index < CrashReporter::MaxBreadcrumbs; ++index)
        CrashReporter::Breadcrumb(std::to_string(index));
    EXPECT_EQ(CrashReporter::Breadcrumbs().size(), CrashReporter::MaxBreadcrumbs);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().front().ends_with(" 0"));
}

TEST_F(CrashReports, ReportEachErrorOnceAndNotTooOften) {
    Start();
    CrashReporter::SetCurrentScreen("ShopPage");
    CrashReporter::Breadcrumb("tapped");
    Fail(std::string(2500, 'x') + "\xff");
    Throw("right after it");
    CrashReporter::Tick(0.1f);
    Fail("right after it"); // not reported again, because the error was already seen
    Fail("later");
    const std::vector<JsonValue> reports = Reports();
    ASSERT_EQ(reports.size(), 2);
    EXPECT_EQ(reports[0]["message"].Text().size(), 2000);
    EXPECT_EQ(reports[0]["screen"].Text(), "ShopPage");
    EXPECT_EQ(reports[0]["playerHash"].Text(), Privacy::PlayerHash());
    EXPECT_TRUE(reports[0]["breadcrumbs"][1].Text().ends_with(" tapped"));
    EXPECT_EQ(reports[1]["message"].Text(), "[Test] later");
    EXPECT_EQ(reports[1]["stack"].Text(), "  at Somewhere");
    for (int second = 10; second < 25; ++second) // reports left behind by earlier runs that crashed
        Files::Write(Files::PersistentFolder() / fmt::format("crashes/crash_20200101_0000{}_000.json", second), "{}");
    for (std::size_t number = 0; number < CrashReporter::MaxPending; ++number) Fail(fmt::format("number {}", number));
    EXPECT_EQ(CrashReporter::PendingCount(), CrashReporter::MaxPending);
    EXPECT_EQ(Reports().front()["message"].Text(), "[Test] number 0");
}

TEST_F(CrashReports, StayOnTheDeviceUntilTheServerTakesOrRefusesThem) {
    Start();
    Fail("before the player agreed");
    for (int frame = 0; frame < 20; ++frame) game.Frame();
    EXPECT_EQ(game.Server.Received("POST /api/crash").size(), 0);
    Privacy::SetDiagnosticsConsent(true);
    game.Server.Fail({.Where = "POST /api/crash", .Status = 503});
    Fail("while the server is ill");
    EXPECT_TRUE(game.Until([&] { return game.Server.Received("POST /api/crash").size() == 1; }));
    EXPECT_TRUE(game.Until([] { return HttpClient::UnderWay() == 0; }));
    EXPECT_EQ(CrashReporter::PendingCount(), 2);
    Clock::Advance(61);
    game.Server.Fail({.Where = "POST /api/crash", .Status = 400});
    const Log::Recorder log;
    Fail("later");
    EXPECT_TRUE(game.Until([] { return CrashReporter::PendingCount() == 0; }));
    EXPECT_TRUE(game.Until([&] { return log.Count("Çökme raporu gönderildi: crash_") == 2; }));
    EXPECT_EQ(game.Server.Received("POST /api/crash").size(), 4);
}

TEST_F(CrashReports, AreDeletedWithThePlayersData) {
    game.Start();
    Start();
    Fail("written");
    Throw("caught");
    const Privacy::DeleteOutcome outcome = game.Get(Privacy::DeleteAllDataAsync());
    ASSERT_TRUE(outcome.Ok) << outcome.Reason;
    EXPECT_EQ(CrashReporter::PendingCount(), 0);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().empty());
    Fail("of nobody");
    ASSERT_EQ(Reports().size(), 1);
    EXPECT_EQ(Reports()[0]["playerHash"].Text("none"), "");
}

TEST_F(CrashReports, DoNotCountAPhoneEndingTheGameInTheBackground) {
    const auto playAndVanish = [this](bool isOutOfSight) {
        DeviceFacts phone;
        phone.IsMobile = true;
        Device::SetFacts(phone);
        Start();
        Lifecycle::Pause();
        Lifecycle::Resume();
        if (isOutOfSight) Lifecycle::Pause();
        CrashReporter::ResetStatics();
        Lifecycle::ResetStatics();
    };
    playAndVanish(true);
    playAndVanish(false);
    Start();
    CrashReporter::Tick(0.1f);
    EXPECT_EQ(CrashReporter::PendingCount(), 1);
}

// The server refuses reports that are not valid UTF-8, and refused reports are deleted.
TEST_F(CrashReports, StayValidWithDamagedBreadcrumbs) {
    Start();
    CrashReporter::ResetStatics(); // the game ends without a normal shutdown
    Files::WriteNow(Files::PersistentFolder() / "crashes/breadcrumbs.txt", "Shop\xc3\n0.5 tapped\xff");
    Start();
    CrashReporter::Tick(0.1f);
    Files::Flush();
    const Files::Path folder = Files::PersistentFolder() / "crashes";
    const std::vector<std::string> names = Files::List(folder, "crash_*.json");
    ASSERT_EQ(names.size(), 1);
    const std::string report = *Files::Read(folder / names.front()).Text;
    EXPECT_TRUE(Unicode::IsValid(report)) << report;
    EXPECT_NE(report.find("0.5 tapped"), std::string::npos) << report;
}

TEST_F(CrashReports, CanBeSwitchedOffByOption) {
    Start({"-nocrashreport"});
    Privacy::SetDiagnosticsConsent(true);
    Fail("unseen");
    EXPECT_EQ(CrashReporter::PendingCount(), 0);
    EXPECT_FALSE(CrashReporter::Enabled());
}

TEST_F(CrashReports, SurviveErrorsOnEightThreadsAtOnce) {
    constexpr int threadCount = 8, failures = 1250;
    Start();
    CrashReporter::SetCurrentScreen("a page with a rather long name");
    std::atomic<int> running = threadCount;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < threadCount; ++thread)
        threads.emplace_back([thread, &running] {
            for (int failure = 0; failure < failures; ++failure) Throw(fmt::format("{} in {}", failure, thread));
            --running;
        });
    for (int round = 0; running > 0; ++round) {
        Loc::SetLanguage(round % 2 ? "tr" : "en", false);
        CrashReporter::SetCurrentScreen(fmt::format("a page with a rather long name, number {}", round));
        CrashReporter::RefreshFacts();
        CrashReporter::Tick(0.1f);
    }
    for (std::thread& thread : threads) thread.join();
    Files::Flush();
    ASSERT_EQ(Reports().size(), 1); // all errors came within the minimum time between two reports
    EXPECT_TRUE(Reports()[0]["screen"].Text().starts_with("a page with"));
}
