#include "game/diagnostics/Analytics.h"

#include "engine/app/Lifecycle.h"
#include "engine/net/HttpClient.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/diagnostics/NetPing.h"
#include "game/online/Privacy.h"
#include "game/player/progress/PlayerLevel.h"
#include "tests/game/online/OnlineGame.h"

#include <fmt/format.h>

namespace {
class AnalyticsAtServer : public testing::Test {
protected:
    AnalyticsAtServer() {
        Privacy::Answer(true);
        Analytics::Start();
    }
    int Counted(std::string_view event) {
        return game.Server.Ask("GET", "/api/admin/analytics/events", {}, "admin")[event].Int();
    }
    bool Send() { return game.Get(Analytics::FlushNowAsync()); }
    std::size_t Letters() { return game.Server.Received("POST /api/analytics").size(); }

    OnlineGame game{true};
};
constexpr double Minute = 61; // seconds until a server that failed is contacted again
} // namespace

TEST_F(AnalyticsAtServer, CountsEachEventOnceWhateverTheServerDoes) {
    const std::vector<ApiFault> faults{{.Kind = ApiTrouble::Status, .Status = 400},
                                       {.Kind = ApiTrouble::Status, .Status = 503},
                                       {.Kind = ApiTrouble::Cut},
                                       {.Kind = ApiTrouble::WebPage}};
    for (ApiFault fault : faults) {
        Analytics::Track("pressed");
        EXPECT_TRUE(Send());
        Analytics::Track("pressed");
        fault.Where = "POST /api/analytics";
        game.Server.Fail(fault);
        const Task<bool> lost = Analytics::FlushNowAsync();
        Analytics::Track("pressed"); // an event while the others are being sent
        EXPECT_FALSE(game.Get(lost));
        Clock::Advance(Minute);
    }
    EXPECT_TRUE(Send());
    EXPECT_EQ(Counted("pressed"), 3 * faults.size());
    EXPECT_EQ(Counted("session_start"), 1);
    const std::size_t letters = Letters();
    EXPECT_FALSE(Send()); // there is nothing to send
    EXPECT_EQ(Letters(), letters);
}

TEST_F(AnalyticsAtServer, SendsTheRestWhenTheProgramEndsDuringAnUpload) {
    Analytics::Track("early");
    const Task<bool> underWay = Analytics::FlushNowAsync();
    Analytics::Track("late");
    Lifecycle::Quit();
    Analytics::Flush();
    EXPECT_TRUE(game.Get(underWay));
    EXPECT_TRUE(game.Until([&] { return Counted("late") == 1; }));
    EXPECT_EQ(Counted("early"), 1);
}

TEST_F(AnalyticsAtServer, ForgetsEverythingWhenConsentIsWithdrawn) {
    Analytics::Track("secret");
    game.Server.Fail({.Where = "POST /api/analytics"});
    const Task<bool> lost = Analytics::FlushNowAsync();
    Analytics::Track("secret");
    Privacy::SetAnalyticsConsent(false);
    EXPECT_FALSE(game.Get(lost));
    Analytics::Track("secret");
    Privacy::SetAnalyticsConsent(true);
    Analytics::Track("public");
    Clock::Advance(Minute);
    EXPECT_TRUE(Send());
    EXPECT_EQ(Counted("public"), 1);
    EXPECT_EQ(Counted("secret"), 0);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().back().ends_with(" public"));
}

TEST_F(AnalyticsAtServer, KeepsCountingKnownEventsWhenThereAreTooMany) {
    for (std::size_t number = 0; number <= Analytics::MaxCounters; ++number)
        Analytics::Track(fmt::format("e{}", number));
    Analytics::Track("e0");
    EXPECT_TRUE(Send());
    EXPECT_EQ(Counted("e0"), 2);
    EXPECT_EQ(Counted(fmt::format("e{}", Analytics::MaxCounters)), 0);
    PlayerLevel::AddXp(100'000); // reaches several levels at once
    Analytics::MatchEnd("sumo", 1, 8, true, 30, false);
    Analytics::MatchEnd("-", 1, 8, true, 30, false);
    EXPECT_TRUE(Send());
    EXPECT_EQ(Counted("level_up"), 1);
    EXPECT_EQ(Counted("match_mode_sumo"), 1);
    EXPECT_EQ(Counted("match_mode_-"), 0);
    EXPECT_EQ(Counted("match_end"), 2);
}

TEST_F(AnalyticsAtServer, MeasuresTheServerOnceInARun) {
    const auto pings = [&] { return game.Server.Received("GET /api/ping").size(); };
    const auto pass = [](int seconds) {
        for (int step = 0; step < seconds * 10; ++step) NetPing::Tick(0.1f);
    };
    game.Server.Fail({.Where = "GET /api/ping", .Count = 0});
    pass(19);
    EXPECT_EQ(pings(), 0);
    pass(2);
    EXPECT_TRUE(game.Until([&] { return pings() == 2; })); // a failed first measurement is not continued
    EXPECT_TRUE(game.Until([] { return HttpClient::UnderWay() == 0; }));
    EXPECT_EQ(NetPing::LastSummary(), "");
    game.Server.Heal();
    pass(119);
    EXPECT_EQ(pings(), 2);
    pass(2);
    EXPECT_TRUE(game.Until([] { return !NetPing::LastSummary().empty(); }));
    EXPECT_TRUE(NetPing::LastSummary().starts_with("api ")) << NetPing::LastSummary();
    EXPECT_TRUE(NetPing::LastSummary().ends_with("https, 5 samples, lan)")) << NetPing::LastSummary();
    pass(500);
    EXPECT_EQ(pings(), 8);
    EXPECT_EQ(Analytics::PendingPings(), 1);
    EXPECT_TRUE(Send());
    EXPECT_TRUE(Analytics::LastPingReply().starts_with("accepted 1, rejected 0, ")) << Analytics::LastPingReply();
    EXPECT_EQ(Analytics::PendingPings(), 0);
}

TEST(NetPing, ComputesQuantilesAndNamesServers) {
    EXPECT_DOUBLE_EQ(NetPing::Quantile({10, 20, 30, 40}, 0.5), 25);
    EXPECT_DOUBLE_EQ(NetPing::Quantile({10, 20, 30, 40}, 0.95), 38.5);
    EXPECT_DOUBLE_EQ(NetPing::Quantile({7}, 0.95), 7);
    const std::vector<std::pair<std::string, std::string>> names{{"https://API.example:443/v1", "api.example"},
                                                                 {"http://api.example:8080", "api.example:8080"},
                                                                 {"https://name:word@api.example/", "api.example"},
                                                                 {" 10.0.0.5:7777 ", "10.0.0.5:7777"},
                                                                 {"http://[::1]:80", "-"},
                                                                 {"my_server", "-"},
                                                                 {"", "-"},
                                                                 {std::string(65, 'a'), "-"}};
    for (const auto& [address, name] : names) EXPECT_EQ(NetPing::ServerIdOf(address), name) << address;
}
