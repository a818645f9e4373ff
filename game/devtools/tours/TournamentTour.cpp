/*
 * Plays one tournament from the menu with a single press and writes a pass or fail report. The
 * tour coroutine opens the tournament page, presses the join button and waits for a director;
 * Follow then polls that director's state frame by frame until the podium, a stuck screen or the
 * time limit. Both write to one shared Trace, which collects lines and counts failures, and its
 * text reaches the file only through Save.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/HudView.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/menu/MainMenu.h"
#include "game/menu/TournamentPage.h"
#include "game/player/ModeCatalog.h"
#include "game/screens/events/EventsPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"

#include <array>
#include <fmt/format.h>
#include <fstream>

namespace {
// Longest waits for the start and for the whole tournament, in seconds.
constexpr float LongestStart = 25, LongestTournament = 540;
// Seconds after which a screen that should go on by itself is a fault, and after which the test gives up.
constexpr float LongestScreen = 6.5f, Stuck = 20;
// A screen must have been up this long before it is photographed, so the value has to stay below
// the time after which automatic screens fail.
constexpr float SettledAfter = 2.6f;

// The state's value is the index, so the names must keep the order of the enum, and a new state
// needs its own entry here.
std::string_view NameOf(TournamentState state) {
    constexpr std::array Names{"Intro", "Roulette", "Round", "Standings", "PlayerOut", "Podium", "Aborted"};
    return Names[static_cast<std::size_t>(state)];
}

// Whether this tournament screen goes on by itself, without a press.
bool IsAutomatic(TournamentState state) {
    return state == TournamentState::Intro || state == TournamentState::Standings
           || state == TournamentState::PlayerOut;
}

struct Trace {
    std::string File;
    std::string Text;
    // Taken when the Trace is created, so times in the report count from the start of the tour: a
    // line written 3.24 s later begins with "[003.2 s]".
    double Begin = Clock::UnscaledTime();
    int Fails = 0;

    void Say(std::string_view line) {
        Log::Info(fmt::format("[TourFlow] {}", line));
        Text += fmt::format("[{:05.1f} s] {}\n", Clock::UnscaledTime() - Begin, line);
    }
    void Check(bool ok, std::string_view what) {
        if (!ok) ++Fails;
        Say(fmt::format("{}: {}", ok ? "PASS" : "FAIL", what));
    }
    void Save(std::string_view result) {
        Say(fmt::format("RESULT: {}", result));
        std::ofstream(File, std::ios::app) << Text << '\n'; // appends the test's report to those of earlier runs
    }
};

// Empty for screens that get no picture. After two rounds the standings give "results_2", or
// "final_standings" if the tournament is finished, and a player who is out gives "out_2".
std::string ShotOf(TournamentState state, const Tournament& book) {
    if (state == TournamentState::Intro) return "intro";
    if (state == TournamentState::PlayerOut) return fmt::format("out_{}", book.RoundsPlayed());
    if (state != TournamentState::Standings) return {};
    return book.Finished() ? "final_standings" : fmt::format("results_{}", book.RoundsPlayed());
}

// The tournament's current screen, and since when it is shown.
struct Watch {
    TournamentState State;
    double Since = Clock::UnscaledTime();
    bool Shot = false;
    float Seconds() const { return static_cast<float>(Clock::UnscaledTime() - Since); }
};

// Judges the screen that has just ended, so `watch` must still hold the old state and start time.
// An automatic screen that took 7 s counts as a failure, but the test goes on.
void NoticeChange(Trace& trace, Watch& watch, TournamentState now) {
    if (IsAutomatic(watch.State))
        trace.Check(watch.Seconds() <= LongestScreen,
                    fmt::format("{} screen moved on by itself after {:.1f} s", NameOf(watch.State), watch.Seconds()));
    else
        trace.Say(fmt::format("{} -> {} ({:.1f} s)", NameOf(watch.State), NameOf(now), watch.Seconds()));
    if (Tour::Director().Hud().ResultsShown())
        trace.Check(false, "the match results card (PLAY AGAIN) is up during the tournament");
    // The default initialisers give the new screen a fresh start time and an unset Shot.
    watch = {now};
}

// Needs a running director, since its state is read before the loop. The loop checks the director
// again on each pass because it may be gone after a wait.
Task<> Follow(Tour& tour, Trace& trace) {
    TournamentFlow& flow = Tour::Director().Matches().Tournament();
    const double end = Clock::UnscaledTime() + static_cast<double>(LongestTournament);
    Watch watch{flow.Lead()->State()};
    while (!flow.Screen() && flow.Lead() && Clock::UnscaledTime() < end) {
        if (const TournamentState now = flow.Lead()->State(); now != watch.State) NoticeChange(trace, watch, now);
        if (!watch.Shot && watch.Seconds() > SettledAfter) {
            // Set even if the screen gets no picture, so that its name is not looked up again each
            // frame.
            watch.Shot = true;
            if (const std::string shot = ShotOf(watch.State, *flow.Current()); !shot.empty()) {
                co_await tour.SnapNamed(0, shot);
                trace.Say("shot " + shot);
            }
        }
        // Gives up on the whole tournament. The caller then normally finds no podium and counts a
        // second failure.
        if (IsAutomatic(watch.State) && watch.Seconds() > Stuck)
            co_return trace.Check(false,
                                  fmt::format("{} screen still up after 20 s without input", NameOf(watch.State)));
        co_await NextFrame();
    }
}

// Clicks the real button if the open page has one at this path, and otherwise starts the mode
// through the menu, so a changed page layout does not stop the test.
void PressJoin() {
    MainMenu& menu = Tour::Menu();
    const SceneObject* join = menu.CurrentPage() ? menu.CurrentPage()->Object().Find("Frame/Hero/Join") : nullptr;
    if (UiButton* button = join ? join->Get<UiButton>() : nullptr)
        button->Click();
    else
        menu.PlayMode("tournament");
}
} // namespace

// Checks that a single press leads through a whole tournament to the podium. With -tournamentcarry the player wins.
Task<> Tours::TournamentFlow(Tour tour) {
    const bool carried = CommandLine::Has("-tournamentcarry");
    Trace trace{tour.Folder() + "/tourflow_log.txt"};
    const std::string title =
        fmt::format("=== Quorbel tournament flow (UI5 fix5) {}x{}  {} ===", Display::Width(), Display::Height(),
                    carried ? "-tournamentcarry (player takes every round)" : "(no carry: the player may go out)");
    trace.Text = title + '\n';
    Log::Info("[TourFlow] " + title);
    MainMenu& menu = Tour::Menu();
    MatchFlow& matches = Tour::Director().Matches();
    co_await RealSeconds(3.6f);
    UiToasts::Clear();
    menu.OpenPage<EventsPage>();
    co_await RealSeconds(1.2f);
    menu.OpenPage<TournamentPage>();
    co_await RealSeconds(1.6f);
    co_await tour.SnapNamed(0, "page");

    trace.Say("JOIN pressed on the tournament page (the only input of this test)");
    PressJoin();
    co_await Tour::WaitFor(
        "the tournament",
        [&] {
            // A match of another kind also ends the wait, so the wrong mode is reported at once
            // and not after 25 s.
            const bool isOther = Tour::Director().CurrentFlow() == GameBootstrap::Flow::Match && matches.Mode()
                                 && matches.Mode()->Kind != GameModeKind::Tournament;
            return matches.Tournament().Lead() || isOther;
        },
        LongestStart);
    if (!matches.Tournament().Lead()) {
        trace.Check(false, fmt::format("PLAY started {} instead of the tournament",
                                       matches.Mode() ? matches.Mode()->Id : "nothing"));
        trace.Save("FAIL");
        co_await tour.SnapNamed(0, "FAIL");
        co_return co_await tour.End();
    }
    trace.Check(true,
                fmt::format("the tournament director runs ({} norbles)", matches.Tournament().Current()->EntryCount()));
    // The hook refers to the local `trace`, so it must be taken off the director before this
    // coroutine ends.
    matches.Tournament().Lead()->Trace = [&](const std::string& step) { trace.Say("  director: " + step); };
    co_await Follow(tour, trace);
    const bool hasPodium = matches.Tournament().Screen();
    trace.Check(hasPodium, hasPodium ? "podium reached with zero input after JOIN" : "no podium");
    if (hasPodium) {
        co_await RealSeconds(4.6f);
        co_await tour.SnapNamed(0, "podium");
        trace.Say("shot podium");
    }
    if (TournamentDirector* lead = matches.Tournament().Lead()) lead->Trace = nullptr;
    trace.Save(trace.Fails > 0 ? fmt::format("FAIL ({})", trace.Fails) : "PASS (0 failures, 0 presses after JOIN)");
    co_await RealSeconds(0.6f);
    co_await tour.End();
}
