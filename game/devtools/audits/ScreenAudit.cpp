/*
 * Leads through the game's screens, takes a screenshot of each and writes the layout faults found
 * at that moment below its name. ScreenAuditor does the shared work: Shoot waits, takes the
 * picture and runs the layout scan, and the functions after it only open screens in a fixed order
 * and clean up behind them. Two text files grow along the way, one with the faults and one with
 * the rectangles of parts to cut out. The match comes last, because nothing after it leads back to
 * the menu. End writes the total and finishes the tour.
 */
#include "engine/app/Device.h"
#include "engine/app/Display.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/ui/RectTransform.h"
#include "game/devtools/UiLayoutAudit.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/menu/TournamentPage.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/FindRoomPage.h"
#include "game/rooms/RoomCreateDialog.h"
#include "game/rooms/SeatMenu.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/AchievementsView.h"
#include "game/screens/progress/LevelUpPopup.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/social/account/AccountPopup.h"
#include "game/social/friends/FriendsPage.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/social/profile/ProfilePopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>
#include <fstream>
#include <utility>

namespace {
// Takes screenshots of screens and reports the layout faults of each one.
class ScreenAuditor {
public:
    // Both files carry the tour's name and are started anew here; everything later appends to
    // them. The tour is kept by reference and must outlive the auditor.
    explicit ScreenAuditor(Tour& tour)
        : tour(tour),
          report(fmt::format("{}/audit_{}.txt", tour.Folder(), tour.Name())),
          crops(fmt::format("{}/crops_{}.txt", tour.Folder(), tour.Name())) {
        std::ofstream(report) << fmt::format(
            "Fizzet UI layout audit (R3) - {}, {}x{}, version {}\n"
            "LIP = into the jelly card's bottom 3D lip; EDGE = over its bevel / rim; TEXT = text larger than its rect "
            "/ truncated;\n"
            "MASK = picture mask radius / gap vs its frame; COVER = dim not reaching a screen edge; GREEN = CTA green "
            "as a large area.\n",
            tour.Name(), Display::Width(), Display::Height(), Device::Facts().Version);
        // Empties the file even if no crop is written later, so that old rectangles can't be
        // mistaken for those of this run.
        std::ofstream(crops).flush();
    }

    // Waits for opening animations, then removes toasts, which would cover parts of the picture
    // and be scanned as well. Pass false for `clearToasts` if the toast is what the picture should
    // show. The name is taken by value, because the coroutine still needs it after its waits.
    Task<> Shoot(std::string name, bool clearToasts = true) {
        co_await RealSeconds(1.1f);
        if (clearToasts) {
            UiToasts::Clear();
            co_await RealSeconds(0.25f);
        }
        co_await tour.SnapAs(0, name);
        // Scans right after the screenshot, while the same screen is still open, so that the
        // faults match the picture.
        Report(name);
    }

    // These two close the popup or page after the screenshot.
    Task<> ShootPopup(std::string name) {
        co_await Shoot(std::move(name));
        co_await ClosePopups();
    }
    Task<> ShootPage(std::string name) {
        co_await Shoot(std::move(name));
        co_await ClosePages();
    }

    // Takes one picture for each tab below `root`, numbered from 0: three tabs with the prefix
    // "wardrobe_tab" give wardrobe_tab0 to wardrobe_tab2. A screen without tabs gets a single
    // picture with the number 0.
    Task<> ShootTabs(const SceneObject* root, std::string prefix) {
        UiTabs* tabs = TourHands::FirstTabs(root);
        if (!tabs) co_return co_await Shoot(prefix + "0");
        for (int tab = 0; tab < tabs->Count(); ++tab) {
            tabs->Select(tab, true);
            co_await Shoot(fmt::format("{}{}", prefix, tab));
            // The bar is in the same place on each tab, so one crop from the first picture is
            // enough.
            if (tab == 0) Crop(prefix + "_bar", tabs->Object());
        }
    }

    Task<> ClosePopups() {
        UiPopups::CloseAll();
        co_await RealSeconds(0.4f);
    }
    Task<> ClosePages() {
        // Limits the steps back, so that a page that refuses to close can't hold up the tour
        // forever.
        constexpr int Deepest = 6;
        UiPopups::CloseAll();
        for (int depth = 0; depth < Deepest && Tour::Menu().CurrentPage(); ++depth) {
            Tour::Menu().HandleBack();
            co_await RealSeconds(0.45f);
        }
    }

    // Expects the progression page to be open and does nothing otherwise. It takes one picture
    // with the toasts, and a second one after the popups that claiming may open have been closed.
    Task<> ClaimAchievements() {
        auto* page = dynamic_cast<ProgressionPage*>(Tour::Menu().CurrentPage());
        if (!page) co_return;
        page->Achievements().ClaimAll();
        co_await Shoot("achievements_claimall", false); // with the messages it shows
        co_await RealSeconds(3);
        UiPopups::CloseAll();
        co_await Shoot("achievements_claimed");
    }

    // Writes down where a named part lies in the last screenshot, so that it can be cut out.
    void Crop(const std::string& label, std::string_view name) const {
        const UiPopup* popup = UiPopups::Top();
        // The popup lies on top, so it is searched first, and the page only if the popup has no
        // such part. If neither has one, no line is written.
        const MenuPage* page = Tour::Menu().CurrentPage();
        SceneObject* found = popup ? TourHands::FindDeep(&popup->Object(), name) : nullptr;
        if (!found && page) found = TourHands::FindDeep(&page->Object(), name);
        if (found) Crop(label, *found);
    }
    void Crop(const std::string& label, const SceneObject& object) const {
        const auto* rect = object.Get<RectTransform>();
        if (!rect || !object.IsActive()) return;
        const Rect area = rect->ScreenRect();
        // Screen rectangles count upwards from the bottom, pictures downwards from the top. On a
        // screen 1920 pixels high, a part whose upper edge is at 1800 starts at row 120.
        const float top = static_cast<float>(Display::Height()) - area.YMax();
        // A line holds label, left, top, width and height, in whole pixels.
        std::ofstream(crops, std::ios::app)
            << fmt::format("{}|{}|{}|{}|{}\n", label, RoundToInt(area.X), RoundToInt(top), RoundToInt(area.Width),
                           RoundToInt(area.Height));
    }

    Task<> End() {
        std::ofstream(report, std::ios::app) << fmt::format("\nTOTAL findings: {}\n", findings);
        Log::Info(fmt::format("[Quorbel] UI denetim turu bitti: {} bulgu ({})", findings, report));
        co_await RealSeconds(0.5f);
        co_await tour.End();
    }

private:
    void Report(const std::string& name) {
        // Each scan starts with an empty report, so a fault that shows on several screens counts
        // once for each of them.
        const UiLayoutAudit::Report found = UiLayoutAudit::ScanAll();
        findings += found.Findings.size();
        std::ofstream file(report, std::ios::app);
        file << fmt::format("\n== {}  ({} findings; {} cards, {} graphics, {} allowed overhangs)\n", name,
                            found.Findings.size(), found.Cards, found.Graphics, found.AllowedOverhangs);
        for (const UiLayoutAudit::Finding& finding : found.Findings) file << "  " << finding.ToString() << '\n';
        // Notes are listed apart and don't add to the total.
        if (found.Notes.empty()) return;
        file << fmt::format("  face notes (inside the hard bands, outside the flat face): {}\n", found.Notes.size());
        for (const UiLayoutAudit::Finding& note : found.Notes)
            file << fmt::format("    ~ {} - {}\n", note.Path, note.Detail);
    }

    Tour& tour;
    std::string report, crops;
    // Sum over all screenshots so far, which End writes as the total.
    std::size_t findings = 0;
};

Task<> ShootPages(ScreenAuditor& audit) {
    MainMenu& menu = Tour::Menu();
    co_await audit.Shoot("home_lobby");

    constexpr std::pair<ShopPage::Tab, const char*> Shop[] = {{ShopPage::FeaturedTab, "shop_featured"},
                                                              {ShopPage::CosmeticsTab, "shop_style"},
                                                              {ShopPage::EggsTab, "shop_eggs"},
                                                              {ShopPage::CurrencyTab, "shop_currency"}};
    for (const auto& [tab, name] : Shop) {
        // Opening and switching are separate steps: the shop opens on its first tab each time, and
        // ShowTab then goes to the wanted one.
        ShopPage::Open(menu, ShopPage::FeaturedTab);
        if (auto* page = dynamic_cast<ShopPage*>(menu.CurrentPage())) page->ShowTab(tab);
        co_await audit.Shoot(name);
    }
    co_await audit.ClosePages();

    menu.OpenPage<WardrobePage>();
    co_await audit.ShootTabs(menu.CurrentPage() ? &menu.CurrentPage()->Object() : nullptr, "wardrobe_tab");
    co_await audit.ClosePages();
    menu.OpenPage<NorblesPage>();
    co_await audit.ShootPage("norbles_page");
    menu.OpenPage<EventsPage>();
    co_await audit.ShootPage("events_page");
    menu.OpenPage<TournamentPage>();
    co_await audit.ShootPage("tournament_page");
    menu.OpenPage<LeaderboardPage>();
    co_await audit.ShootPage("leaderboard_page");
    menu.OpenPage<ModeSelectPage>();
    co_await audit.ShootPage("modes_page");

    // The three tabs belong to the same page, so it is closed only once, after the last of them.
    ProgressionPage::Open(menu, ProgressionPage::SeasonTab);
    co_await audit.Shoot("pass_track");
    if (auto* page = dynamic_cast<ProgressionPage*>(menu.CurrentPage()))
        audit.Crop("pass_track_panel", *page->Season().Object().Find("Track")); // progress bars have a "Track" too
    ProgressionPage::Open(menu, ProgressionPage::ChallengesTab);
    co_await audit.Shoot("quests_list");
    ProgressionPage::Open(menu, ProgressionPage::AchievementsTab);
    co_await audit.Shoot("achievements_list");
    audit.Crop("achievements_footer", "Footer");
    co_await audit.ClosePages();
    menu.OpenPage<FriendsPage>();
    co_await audit.ShootPage("friends_page");
}

// Photographs the player's own room with guests, and another player's room. Match starts are blocked meanwhile.
Task<> ShootRooms(ScreenAuditor& audit) {
    constexpr float LongestArrival = 15; // seconds
    MainMenu& menu = Tour::Menu();
    // Keeps the real handler, which the last line of this function puts back. A return added in
    // between would leave starts blocked for the rest of the run.
    const auto starter = std::exchange(RoomSession::StartHandler, [](const RoomStart&) { return true; });
    menu.OpenPage<CustomRoomPage>();
    co_await audit.Shoot("room_intro");
    menu.OpenPage<FindRoomPage>();
    co_await Tour::WaitFor(
        "open rooms",
        [&] {
            // Also stops waiting if another page is open, since no rows could appear then.
            const auto* page = dynamic_cast<FindRoomPage*>(menu.CurrentPage());
            return !page || page->RowCount() > 0;
        },
        6);
    co_await audit.Shoot("findroom_list");
    menu.HandleBack();
    co_await RealSeconds(0.8f);

    // Mixes the kinds of seats, so that one picture shows a bot, locked seats and seats for
    // guests.
    RoomCreateOptions options = RoomSession::DefaultOptions();
    options.LevelMin = 5;
    options.Seats[2] = "bot";
    options.Seats[5] = options.Seats[6] = "locked";
    // These calls build on each other: the room must exist before its mode can be set or anyone
    // can be invited, so each answer is awaited.
    co_await Tour::Answer(RoomSession::CreateAsync(options));
    co_await Tour::Answer(RoomSession::SetModeAsync("soccer"));
    co_await Tour::Answer(RoomSession::InviteAsync("m_friend_tour", 3));
    // The number of members is tested too, because being ready says nothing about guests while the
    // host is still alone.
    co_await Tour::WaitFor(
        "guests", [] { return RoomSession::Members().size() > 1 && RoomSession::AllReady(); }, LongestArrival);
    co_await RealSeconds(2.5f);
    co_await audit.Shoot("room_lobby_host");
    audit.Crop("room_modes", "Modes");
    audit.Crop("room_seats", "Grid");
    if (!SeatMenu::Open(4)) SeatMenu::Open(2); // if a guest sits there: the bot's seat has the same menu
    co_await audit.ShootPopup("room_seatmenu");
    InvitePanel& invite = InvitePanel::Open();
    co_await RealSeconds(0.5f);
    // Starts a search, so that the picture shows the panel with a query and not only in its first
    // state.
    invite.SearchNow("Jel");
    co_await audit.ShootPopup("room_invite");
    RoomCreateDialog::Open(true, {.IsPublic = true, .LevelMin = 10, .LevelMax = 30});
    co_await audit.ShootPopup("room_settings");
    // Leaves the player's own room before joining the other one, where the lobby is shown as a
    // guest sees it.
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await RealSeconds(0.6f);

    co_await Tour::Answer(RoomSession::JoinAsync("LK8P8B"));
    co_await RealSeconds(2.5f);
    co_await audit.Shoot("room_lobby_guest");
    audit.Crop("room_seats_guest", "Grid");
    co_await Tour::Answer(RoomSession::LeaveAsync());
    co_await audit.ClosePages();
    RoomSession::StartHandler = starter;
}

Task<> ShootPopups(ScreenAuditor& audit) {
    constexpr std::array SettingsTabs{"general", "audio", "graphics", "privacy", "about"};
    UiTabs* tabs = TourHands::FirstTabs(&SettingsPopup::Open().Object());
    // Stops at whichever ends first, the names or the tabs. With four tabs, "about" is not used;
    // without any tabs, there is one picture, settings_general.
    for (int tab = 0; const char* name : SettingsTabs) {
        if (tabs && tab < tabs->Count()) tabs->Select(tab, true);
        co_await audit.Shoot(fmt::format("settings_{}", name));
        if (++tab >= (tabs ? tabs->Count() : 1)) break;
    }
    audit.Crop("settings_tabs", "Tabs");
    co_await audit.ClosePopups();

    ProfilePopup::Open();
    co_await audit.ShootPopup("profile_popup");
    AccountPopup::Open();
    co_await audit.ShootPopup("account_popup");
    UiPopups::Confirm("pause.leave_title", "pause.leave_message", {}, "pause.leave_confirm", {});
    co_await audit.ShootPopup("confirm_popup");
    // The values are made up for the picture; only the level follows the player's own, one above
    // it.
    LevelUpPopup::Open({.Level = PlayerLevel::Level() + 1, .Damla = 150, .Kristal = 5});
    co_await audit.ShootPopup("levelup_popup");
    UiToasts::ShowKey("room.copied", ToastKind::Success, {"LK8P8B"});
    co_await RealSeconds(0.6f);
    // The toast is the subject here, so it must not be cleared before the picture.
    co_await audit.Shoot("toast_reward", false);
    ProgressionPage::Open(Tour::Menu(), ProgressionPage::AchievementsTab);
    co_await RealSeconds(0.8f);
    co_await audit.ClaimAchievements();
    co_await audit.ClosePages();
}

// Skips all its pictures if no match can be entered. The pause popup comes first, because it needs
// a running match, and the results are reached only after that.
Task<> ShootMatch(ScreenAuditor& audit) {
    if (!co_await Tour::EnterMatch()) co_return;
    co_await RealSeconds(4);
    Tour::Director().OpenPause();
    co_await audit.ShootPopup("pause_popup");
    Tour::ThrowBotsOut();
    co_await Tour::ReachResults(60);
    co_await RealSeconds(1.3f);
    co_await audit.Shoot("results_card");
}
} // namespace

// Visits all screens and checks their layout. -uiauditachievements: only the achievements.
Task<> Tours::ScreenAudit(Tour tour) {
    ScreenAuditor audit(tour);
    co_await RealSeconds(3.6f);
    // Screens opened before the menu and the online services are ready could be photographed half
    // empty.
    co_await Tour::WaitFor("the menu", [] { return Tour::Director().InMenu() && OnlineServices::IsReady(); });
    if (CommandLine::Has("-uiauditachievements")) {
        ProgressionPage::Open(Tour::Menu(), ProgressionPage::AchievementsTab);
        // Both ways through the tour use this name for the same view, so their pictures can be
        // compared.
        co_await audit.Shoot("achievements_list");
        audit.Crop("achievements_footer", "Footer");
        co_await audit.ClaimAchievements();
    } else {
        co_await ShootPages(audit);
        co_await ShootRooms(audit);
        co_await ShootPopups(audit);
        co_await ShootMatch(audit);
    }
    co_await audit.End();
}
