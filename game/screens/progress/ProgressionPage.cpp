/*
 * Hosts three views behind a tab bar and builds each one when it is first needed. Build creates
 * the tabs, their badges and three empty rooms; Fill later puts a view into its room, whether it
 * is called by a tab change, by an accessor or by Update. Update also builds the two later views
 * in advance at separate moments and refreshes the badges about once a second. Tab indexes, rooms
 * and badges share one order, that of the Tab enum.
 */
#include "game/screens/progress/ProgressionPage.h"

#include "game/menu/MainMenu.h"
#include "game/menu/home/HomePlaces.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/progress/AchievementsView.h"
#include "game/screens/progress/ChallengesView.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiFx.h"

namespace {
// The shapes and colours that Prepare paints in advance. Shorter colour lists are padded with null
// pointers up to six entries, and Prepare skips those.
constexpr struct {
    KitShape Shape;
    const char* Colors[6];
} Plates[] = {{KitShape::Plate, {"Purple", "Navy", "Blue"}},
              {KitShape::Bean, {"Ink", "Pink", "Jade", "Cyan", "Orange", "Red"}},
              {KitShape::Pill, {"Green", "Jade", "Orange"}},
              {KitShape::Fill, {"Jade", "Blue"}},
              {KitShape::WellBean, {"Dark"}}};
} // namespace

// Paints one piece per frame, so that the menu keeps running smoothly.
Task<> ProgressionPage::Prepare(const MainMenu& menu) {
    for (const auto& [shape, colors] : Plates)
        for (const char* color : colors)
            if (color) co_await UiKit::Prepare(shape, color);
    // Tiers are numbered from 1, and each has a free and a premium reward, so 30 tiers would mean
    // 60 pieces. The size is the one that the track's cards ask for. The menu is used again after
    // each pause, so it has to stay alive until the task ends.
    for (int tier = 1; tier <= SeasonPass::TierCount(); ++tier)
        for (const bool premium : {false, true})
            co_await ProgressionUi::PrepareArt(menu, SeasonPass::RewardOf(tier, premium), SeasonTrackView::ArtSize);
    // Rays are painted by a plain call that can't pause, so the task first waits for a new frame
    // rather than adding this work to the previous piece.
    co_await NextFrame();
    UiArt::Rays();
    std::vector<UiIcon> icons{UiIcon::Ticket, UiIcon::Target, UiIcon::Medal, UiIcon::Clock,
                              UiIcon::Lock,   UiIcon::Check,  UiIcon::User,  UiIcon::Reroll};
    for (const ChallengeDef& challenge : Challenges::Pool()) icons.push_back(challenge.Icon);
    for (const AchievementDef& achievement : Achievements::All()) icons.push_back(achievement.Icon);
    co_await UiIcons::Prepare(std::move(icons));
}

void ProgressionPage::Open(MainMenu& menu, Tab tab) {
    if (ProgressionPage* page = menu.OpenPage<ProgressionPage>()) page->ShowTab(tab);
}

void ProgressionPage::Build(RectTransform& frame, Vec2 size) {
    constexpr float TabsHeight = 90;
    // Runs before the badges are filled at the end of this method, since their counts come from
    // the player's progress.
    Progression::Init();
    PlayerStats::Flush(); // brings the displayed statistics up to date
    tabs = UiTabs::Create("Tabs", frame,
                          {{"progress.tab.season", UiIcon::Ticket},
                           {"progress.tab.challenges", UiIcon::Target},
                           {"progress.tab.achievements", UiIcon::Medal}},
                          Ui::At(Ui::Top, {0, 0}, {900, 66}));
    // The badges and rooms arrays hold exactly three entries, so a fourth tab needs larger arrays
    // as well as a new view in Fill.
    for (int tab = 0; tab < tabs->Count(); ++tab) badges[static_cast<std::size_t>(tab)] = tabs->AddInlineBadge(tab);

    const Vec2 room{size.x, size.y - TabsHeight};
    int tab = 0;
    // The names must follow the order of the Tab enum, because Fill finds the room for a view by
    // its tab index. A page of 1480 by 720 gives rooms of 1480 by 630.
    for (const char* name : {"SeasonPage", "QuestsPage", "AchievementsPage"}) {
        RectTransform& page = Ui::CreateRect(name, frame, Ui::At(Ui::Bottom, {0, 0}, room));
        rooms[static_cast<std::size_t>(tab)] = page;
        tabs->SetPage(tab++, page);
    }
    tabs->Changed.Add(this, [this](int chosen) {
        Fill(chosen);
        RefreshBadges();
    });
    RefreshBadges();
}

// Builds one view at a time, because building all three would take longer than a frame.
void ProgressionPage::Fill(int tab) {
    // The checks below make repeated calls harmless, which lets Update call this in every frame.
    // Build must have run before, because the room is used without a check.
    RectTransform& room = *rooms[static_cast<std::size_t>(tab)];
    if (tab == SeasonTab && !season) season = SeasonTrackView::Build(room, *this);
    if (tab == ChallengesTab && !challenges) challenges = ChallengesView::Build(room, *this);
    if (tab == AchievementsTab && !achievements) achievements = AchievementsView::Build(room, *this);
}

// Builds the view if the player has not opened its tab yet, so the returned reference is valid
// once the page itself has been built. The two accessors below work the same way.
SeasonTrackView& ProgressionPage::Season() {
    Fill(SeasonTab);
    return *season;
}

ChallengesView& ProgressionPage::Challenges() {
    Fill(ChallengesTab);
    return *challenges;
}

AchievementsView& ProgressionPage::Achievements() {
    Fill(AchievementsTab);
    return *achievements;
}

void ProgressionPage::ShowTab(int index) {
    if (tabs) tabs->Select(index);
}

int ProgressionPage::CurrentTab() const { return tabs ? tabs->Selected() : 0; }

void ProgressionPage::RefreshBadges() {
    // Build fills the badges in order, so if the last one exists, the others do too. Before that
    // there is nothing to update.
    if (!badges.back()) return;
    badges[SeasonTab]->SetCount(SeasonPass::ClaimableCount());
    badges[ChallengesTab]->SetCount(Challenges::ClaimableCount());
    badges[AchievementsTab]->SetCount(Achievements::ClaimableCount());
}

void ProgressionPage::Update() {
    constexpr float BadgeInterval = 1, Settled = 0.8f; // seconds between badge updates, and until the page has appeared
    MenuPage::Update();
    if (IsClosing()) return;
    const float dt = UiFx::FrameTime(0.1f);
    Fill(CurrentTab());
    // The other views are built before the player opens them.
    if (clock < Settled && clock + dt >= Settled) Fill(ChallengesTab);
    // Comparing the clock before and after this frame's step triggers the build once, at 1.6
    // seconds. The challenges are built at 0.8 seconds, so that the two builds normally fall into
    // different frames.
    if (clock < 2 * Settled && clock + dt >= 2 * Settled) Fill(AchievementsTab);
    clock += dt;
    // The timer starts at zero, so the first update refreshes the badges at once. Later ones also
    // catch rewards that become ready without a call from a view.
    badgeTimer -= dt;
    if (badgeTimer > 0) return;
    badgeTimer = BadgeInterval;
    RefreshBadges();
}

void ProgressionPage::NotEnoughKristal() {
    UiPopup& popup = UiPopup::Open("NotEnough", "shop.not_enough_title", UiArt::Paper, {640, 380}, 90);
    popup.AddMessage("shop.not_enough_kristal");
    popup.AddFooterButtons({{"common.close", UiArt::White, {}},
                            {"shop.get_more", UiArt::Green,
                             [menu = Ref(Menu())] {
                                 // The function holds a Ref to the menu instead of the page, and
                                 // tests it at the time of the click, because the menu may be gone
                                 // by then.
                                 if (menu) HomePlaces::Open(*menu, HomePlace::Currencies);
                             },
                             true, UiIcon::Gem}});
}
