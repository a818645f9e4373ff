/*
 * Presses the buttons of the lobby and of each listed page by calling their click handlers, and
 * reads the menu's state after each press. MenuAuditor runs the steps: PressAll lists the buttons
 * by path, Read describes the state, Check logs PASS or FAIL, and Restore leads back to the
 * starting screen. Restore must run between presses, because a press may open a popup, another
 * page or even a match. Before that, WalkToTournament follows one fixed route and compares each
 * stop with an expected text. Results go to the log and to audit.txt in the tour's folder.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/ads/MockAdOverlay.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/TournamentPage.h"
#include "game/menu/UiEventButton.h"
#include "game/online/TournamentFeed.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <fstream>

namespace {
// Buttons past these limits are not pressed, which bounds the length of the tour.
constexpr std::size_t MostLobbyButtons = 40, MostPageButtons = 36;

struct AuditedPage {
    // Restore compares this with the name of the open page's kind, so the two must agree.
    std::string_view Name;
    void (*Open)(MainMenu& menu);
};
// Builds the table entry for a page type, which needs a PageName. The lambda captures nothing and
// so converts to the plain function pointer in AuditedPage.
template <class T> constexpr AuditedPage Page{T::PageName, [](MainMenu& menu) { menu.OpenPage<T>(); }};

constexpr AuditedPage Pages[] = {Page<EventsPage>,     Page<TournamentPage>, Page<FriendsPage>,  Page<ProgressionPage>,
                                 Page<ShopPage>,       Page<NorblesPage>,    Page<WardrobePage>, Page<LeaderboardPage>,
                                 Page<ModeSelectPage>, Page<CustomRoomPage>};

class MenuAuditor {
public:
    // Starts the file anew, while Say only appends. The tour is kept by reference and must outlive
    // the auditor.
    explicit MenuAuditor(Tour& tour) : tour(tour), file(tour.Folder() + "/audit.txt") {
        std::ofstream(file) << "Quorbel UI audit (UI5 fix3)\n";
    }

    // Opens and closes the file for each line, so the lines up to a press are already written if
    // that press brings the game down.
    void Say(const std::string& line) const {
        Log::Info(fmt::format("[Audit] {}", line));
        std::ofstream(file, std::ios::app) << line << '\n';
    }
    void Check(bool ok, const std::string& what) {
        if (!ok) ++fails;
        Say(fmt::format("{} {}", ok ? "PASS" : "FAIL", what));
    }
    int Fails() const { return fails; }

    Task<> WalkToTournament();
    // Presses up to `most` buttons of a page (null: the lobby) and returns there after each one.
    Task<> PressAll(std::string scope, const AuditedPage* page, std::size_t most);
    Task<> Restore(const AuditedPage* page);
    Task<> Snap(std::string label);

private:
    struct State {
        std::string Text;
        bool Broken = false;
    };
    // `healsBefore` is the menu's HealCount from before the action that is being judged.
    static State Read(int healsBefore);
    static const SceneObject* RootOf(const AuditedPage* page);
    static std::vector<UiButton*> ButtonsBelow(const SceneObject* root);

    Tour& tour;
    std::string file;
    int shots = 0, fails = 0;
};

// Describes what is open, for example "page:ShopPage +popup:Confirm".
MenuAuditor::State MenuAuditor::Read(int healsBefore) {
    // Indexed by the value of the flow, so the order must match GameBootstrap::Flow.
    constexpr std::array Flows{"Boot", "Menu", "Transition", "Match"};
    const MainMenu& menu = Tour::Menu();
    const GameBootstrap::Flow flow = Tour::Director().CurrentFlow();
    State state{menu.AuditState()};
    // Outside the menu, the name of the flow replaces the menu's own description.
    if (flow != GameBootstrap::Flow::Menu) state.Text = fmt::format("flow:{}", Flows[static_cast<std::size_t>(flow)]);
    // The popup is added at the end, so that the test for the BROKEN prefix below still works.
    if (const UiPopup* popup = UiPopups::Top()) state.Text += " +popup:" + popup->Object().Name();
    state.Broken = state.Text.starts_with("BROKEN");
    // A heal counts as broken even if the state looks right by now: a count of 2 before and 3
    // after adds " HEALED(1)".
    if (const int heals = menu.HealCount - healsBefore; heals != 0) {
        state.Broken = true;
        state.Text += fmt::format(" HEALED({})", heals);
    }
    return state;
}

// For a page, this is the object of whichever page is open at the moment, so Restore has to bring
// back the right one first. Null if no page is open.
const SceneObject* MenuAuditor::RootOf(const AuditedPage* page) {
    if (!page) return &Tour::Menu().Object();
    const MenuPage* open = Tour::Menu().CurrentPage();
    return open ? &open->Object() : nullptr;
}

std::vector<UiButton*> MenuAuditor::ButtonsBelow(const SceneObject* root) {
    std::vector<UiButton*> buttons;
    if (root) root->Collect(buttons);
    // PressAll calls Clicked directly, so buttons without a handler must go, as must those that a
    // player couldn't press now.
    std::erase_if(buttons, [](const UiButton* button) { return !button->IsInteractable() || !button->Clicked; });
    return buttons;
}

Task<> MenuAuditor::Snap(std::string label) {
    constexpr std::size_t Longest = 60;
    // The label may contain the path of a button, whose slashes would otherwise be read as
    // folders. As shot 7, "FAIL_lobby_Top/Play" becomes audit_007_FAIL_lobby_Top_Play.png.
    std::ranges::replace_if(label, [](char letter) { return letter == '/' || letter == ':' || letter == ' '; }, '_');
    return tour.SnapFile(0, fmt::format("{}/audit_{:03}_{}.png", tour.Folder(), ++shots, label.substr(0, Longest)));
}

Task<> MenuAuditor::WalkToTournament() {
    MainMenu& menu = Tour::Menu();
    // Taken once for the whole walk: a heal at any stop also changes the text of the later ones,
    // and they fail too.
    const int heals = menu.HealCount;
    co_await Tour::WaitFor("the timetable of tournaments", &TournamentFeed::Available, 6);
    Say(fmt::format("tournament feed available: {}", TournamentFeed::Available() ? "True" : "False"));
    menu.OpenPage<EventsPage>();
    co_await RealSeconds(1.6f);
    UiToasts::Clear();
    co_await Snap("events");
    SceneObject* card = menu.CurrentPage() ? menu.CurrentPage()->Object().Find("Frame/Tournament") : nullptr;
    const SceneObject* play = TourHands::FindDeep(card, "Play");
    if (const auto* join = play ? play->Get<UiEventButton>() : nullptr) {
        Say("flow: EVENTS -> tournament card JOIN");
        join->Button().Click();
    } else {
        Say("flow: tournament card hidden (no schedule) - opening the page from EVENTS directly");
        // Opened on top of EVENTS, so the way back below is the same as after pressing the card.
        menu.OpenPage<TournamentPage>();
    }
    // Expected is the state before the step's HandleBack, and each HandleBack leads to the next
    // row. The texts must match exactly, so an open popup fails the check as well.
    const struct {
        const char *Step, *Expected, *Shot;
    } steps[] = {{"tournament card", "page:TournamentPage", "tournament"},
                 {"tournament back", "page:EventsPage", "tournament_back"},
                 {"events back", "home", "events_back_lobby"}};
    for (const auto& [step, expected, shot] : steps) {
        co_await RealSeconds(1.6f);
        const State state = Read(heals);
        Check(state.Text == expected, fmt::format("flow: {} -> {}", step, state.Text));
        co_await Snap(shot);
        menu.HandleBack();
    }
}

Task<> MenuAuditor::PressAll(std::string scope, const AuditedPage* page, std::size_t most) {
    // Remembers paths instead of pointers, because pressing and restoring may destroy the buttons.
    // Of several buttons with the same path, only the first is pressed.
    std::vector<std::string> paths;
    for (const UiButton* button : ButtonsBelow(RootOf(page)))
        if (std::string path = TourHands::PathOf(button->Object(), RootOf(page));
            paths.size() < most && std::ranges::find(paths, path) == paths.end())
            paths.push_back(std::move(path));
    Say(fmt::format("{}: {} buttons", scope, paths.size()));
    for (const std::string& path : paths) {
        const std::vector<UiButton*> buttons = ButtonsBelow(RootOf(page)); // the screen may have been rebuilt
        const auto found = std::ranges::find(
            buttons, path, [&](const UiButton* button) { return TourHands::PathOf(button->Object(), RootOf(page)); });
        if (found == buttons.end()) {
            Say(fmt::format("SKIP {}/{} (not active now)", scope, path));
            continue;
        }
        // Read anew before each press, so that a heal is blamed only on the button that caused it.
        const int heals = Tour::Menu().HealCount;
        const auto action = (*found)->Clicked; // a copy, because pressing may destroy the button
        action();
        co_await RealSeconds(0.75f);
        const State state = Read(heals);
        Check(!state.Broken, fmt::format("{}/{} -> {}", scope, path, state.Text));
        if (state.Broken) co_await Snap(fmt::format("FAIL_{}_{}", scope, path));
        co_await Restore(page);
    }
}

// Brings the menu back to `page`, or to the lobby for null. Each round looks at the state afresh,
// removes one obstacle and waits for it to go. It gives up silently after the last attempt, and
// PressAll then skips the buttons that it can't find.
Task<> MenuAuditor::Restore(const AuditedPage* page) {
    constexpr int MostAttempts = 24;
    MainMenu& menu = Tour::Menu();
    GameBootstrap& director = Tour::Director();
    const auto isThere = [&] {
        const MenuPage* open = menu.CurrentPage();
        // A page that is closing is still the current one for a while, but its buttons are about
        // to go.
        return page ? open && !open->IsClosing() && open->Kind().Name == page->Name : menu.IsHome();
    };
    co_await Tour::WaitFor("the way", [&] { return director.CurrentFlow() != GameBootstrap::Flow::Transition; }, 12);
    if (director.CurrentFlow() == GameBootstrap::Flow::Match) {
        co_await Tour::LeaveMatch();
        co_await RealSeconds(2.5f);
    }
    for (int attempt = 0; attempt < MostAttempts; ++attempt) {
        // The order matters: popups, ads and reveals lie over the menu and are cleared before the
        // page below is judged, and a busy menu is given time before any navigation.
        if (UiPopups::AnyOpen()) {
            UiPopups::CloseAll();
            co_await RealSeconds(0.35f);
        } else if (MockAdOverlay* ad = MockAdOverlay::Current()) {
            ad->Claim();
            co_await RealSeconds(0.6f);
        } else if (NorbleReveal* reveal = NorbleReveal::Current()) {
            reveal->Back();
            co_await RealSeconds(0.6f);
        } else if (menu.Busy()) {
            co_await RealSeconds(0.6f);
        } else if (isThere()) {
            co_return;
        } else if (menu.IsHome()) {
            // `page` can't be null here, because for the lobby isThere() is the same test as
            // IsHome() and has already ended the loop.
            page->Open(menu);
            co_await RealSeconds(0.9f);
        } else {
            menu.HandleBack();
            co_await RealSeconds(0.8f);
        }
    }
}
} // namespace

// Presses the buttons of the menu and its pages, and checks after each one that the menu's state is still consistent.
Task<> Tours::MenuAudit(Tour tour) {
    MenuAuditor audit(tour);
    co_await RealSeconds(3.6f);
    UiToasts::Clear();
    co_await audit.WalkToTournament();
    co_await audit.Restore(nullptr);
    co_await audit.PressAll("lobby", nullptr, MostLobbyButtons);
    for (const AuditedPage& page : Pages) {
        // Each page is opened from the lobby, so that backing out of it doesn't lead through the
        // page before.
        co_await audit.Restore(nullptr);
        page.Open(Tour::Menu());
        co_await RealSeconds(1.3f);
        UiToasts::Clear();
        co_await audit.Snap(fmt::format("page_{}", page.Name));
        co_await audit.PressAll(std::string(page.Name), &page, MostPageButtons);
    }
    co_await audit.Restore(nullptr);
    audit.Say(fmt::format("heal count {} | FAILS {}", Tour::Menu().HealCount, audit.Fails()));
    audit.Say(audit.Fails() > 0 ? "AUDIT FAILED" : "AUDIT OK");
    co_await RealSeconds(0.5f);
    co_await tour.End();
}
