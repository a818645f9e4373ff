/*
 * Plays whole tours of the game from launch to exit and judges them by the text reports they leave
 * in a temporary folder. Play starts the game with the tour's options, runs the application loop
 * until the tour ends it, and returns the report. Matches then picks the interesting lines out of
 * that text. Each test also looks for a closing line or verdict, because a report that breaks off
 * early could otherwise look faultless.
 */
#include "engine/app/Application.h"
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/BlindWindow.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <regex>
#include <set>

// Runs the game's automatic tours without a screen and checks the reports they write.
namespace {
// PollEvents returns the same value each time, so the window cannot be what ends the run; the tour
// has to do it.
struct Blind final : BlindWindow {
    bool PollEvents() override { return true; }
};

// Milliseconds; a Wednesday without special events.
constexpr std::int64_t Noon = (std::int64_t{20740} * 24 + 12) * 3600 * 1000;

// The folder is declared before the game and so outlives it, and the report is read before both
// go. The size is set again after the game is built, so that it holds for the tour even if the
// launch changed it.
std::string Play(std::vector<std::string> options, const char* report, Int2 size = {1600, 900}) {
    const TemporaryFolder folder;
    options.insert(options.end(), {"-norbleshot", folder / "t.png", "-adsfast", "-autoplay"});
    Display::SetSize(size.x, size.y);
    const RunningGame game(std::move(options), RunningGame::Beginning::Launch);
    Display::SetSize(size.x, size.y);
    Clock::SetCaptureRate(60);
    Clock::FreezeUtc(Noon);
    Blind window;
    EXPECT_EQ(Application::Run(&window), 0);
    return folder.Text(report);
}

// Returns the first group of each match, so a pattern needs one pair of brackets. In multiline
// mode ^ and $ also match at inner line ends: "PASS Home/Play -> ok" yields "Home/Play" for the
// button pattern.
std::vector<std::string> Matches(const std::string& text, const char* pattern) {
    const std::regex wanted(pattern, std::regex::ECMAScript | std::regex::multiline);
    std::vector<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), wanted); match != std::sregex_iterator(); ++match)
        found.push_back((*match)[1]);
    return found;
}
} // namespace

TEST(AuditTour, EveryButtonKeepsTheMenuWorking) {
    const std::string report = Play({"-norbleshotaudit"}, "audit.txt");
    EXPECT_EQ(Matches(report, "^(FAIL.*)$"), std::vector<std::string>());
    EXPECT_NE(report.find("AUDIT OK"), std::string::npos) << report;
    // A tour that found hardly any buttons would have no failures either.
    EXPECT_GE(Matches(report, "^PASS (.*/.*) ->").size(), 100u) << report;
}

namespace {
struct ScreenAudit : testing::TestWithParam<const char*> {};

// All screens that a player can open.
const std::set<std::string> Screens{
    "home_lobby",           "shop_featured",     "shop_style",       "shop_eggs",        "shop_currency",
    "wardrobe_tab0",        "wardrobe_tab1",     "wardrobe_tab2",    "wardrobe_tab3",    "wardrobe_tab4",
    "norbles_page",         "events_page",       "tournament_page",  "modes_page",       "pass_track",
    "quests_list",          "achievements_list", "settings_general", "settings_audio",   "settings_graphics",
    "settings_privacy",     "settings_about",    "confirm_popup",    "levelup_popup",    "achievements_claimall",
    "achievements_claimed", "pause_popup",       "results_card",     "leaderboard_page", "friends_page",
    "room_intro",           "findroom_list",     "room_lobby_host",  "room_seatmenu",    "room_invite",
    "room_settings",        "room_lobby_guest",  "profile_popup",    "account_popup",    "toast_reward"};
} // namespace

TEST_P(ScreenAudit, FindsNoLayoutFaults) {
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590)}) {
        const std::string report = Play({"-norbleshotuiaudit", "-lang", GetParam()}, "audit_t.txt", size);
        const std::vector<std::string> shot = Matches(report, "^== (\\w+)");
        // As sets, repeated visits and their order do not matter, but a screen missing from either
        // side fails. A new screen in the tour must therefore be added to the list.
        EXPECT_EQ(std::set(shot.begin(), shot.end()), Screens);
        std::vector<std::string> findings = Matches(report, "^  ([A-Z]+ .*)$");
        // The seats of a room are narrow and cut long names on purpose.
        std::erase_if(findings, [](const std::string& finding) {
            return finding.find("Bg/Face/Name - truncated") != std::string::npos;
        });
        EXPECT_EQ(findings, std::vector<std::string>()) << size.x;
        EXPECT_NE(report.find("TOTAL findings: "), std::string::npos) << "it did not come to its end";
    }
}

INSTANTIATE_TEST_SUITE_P(Languages, ScreenAudit, testing::ValuesIn(Languages), NameOfLanguage);

// The tour plays a whole tournament by itself, whether the player stays in it or is knocked out.
TEST(TournamentTour, ReachesThePodium) {
    // The second option merely takes the place of the first, so that one run goes without the
    // carry.
    for (const char* option : {"-tournamentcarry", "-nosound"})
        EXPECT_NE(Play({"-norbleshottourflow", option}, "tourflow_log.txt").find("RESULT: PASS"), std::string::npos)
            << option;
}
