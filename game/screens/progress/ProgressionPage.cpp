#include "game/screens/progress/ProgressionPage.h"

#include "game/menu/MainMenu.h"
#include "game/menu/home/HomePlaces.h"
#include "game/player/Achievements.h"
#include "game/player/Challenges.h"
#include "game/player/PlayerStats.h"
#include "game/player/Progression.h"
#include "game/player/SeasonPass.h"
#include "game/screens/progress/AchievementsView.h"
#include "game/screens/progress/ChallengesView.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiFx.h"
#include "game/ui/UiIcons.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"

namespace {
constexpr struct {
    KitShape Shape;
    const char* Colors[6];
} Plates[] = {{KitShape::Plate, {"Purple", "Navy", "Blue"}},
              {KitShape::Bean, {"Ink", "Pink", "Jade", "Cyan", "Orange", "Red"}},
              {KitShape::Pill, {"Green", "Jade", "Orange"}},
              {KitShape::Fill, {"Jade", "Blue"}},
              {KitShape::WellBean, {"Dark"}}};
} // namespace

// What has to be painted here takes a frame for each piece.
Task<> ProgressionPage::Prepare(const MainMenu& menu) {
    for (const auto& [shape, colors] : Plates)
        for (const char* color : colors)
            if (color) co_await UiKit::Prepare(shape, color);
    for (int tier = 1; tier <= SeasonPass::TierCount(); ++tier)
        for (const bool premium : {false, true})
            co_await ProgressionUi::PrepareArt(menu, SeasonPass::RewardOf(tier, premium), SeasonTrackView::ArtSize);
    co_await NextFrame();
    UiArt::Rays();
    std::vector<UiIcon> icons{UiIcon::Ticket, UiIcon::Target, UiIcon::Medal, UiIcon::Clock,
                              UiIcon::Lock,   UiIcon::Check,  UiIcon::User,  UiIcon::Reroll};
    for (const ChallengeDef& challenge : Challenges::Pool()) icons.push_back(challenge.Icon);
    for (const AchievementDef& achievement : Achievements::All()) icons.push_back(achievement.Icon);
    for (const UiIcon icon : icons) {
        co_await NextFrame();
        UiIcons::Get(icon);
    }
}

void ProgressionPage::Open(MainMenu& menu, Tab tab) {
    if (ProgressionPage* page = menu.OpenPage<ProgressionPage>()) page->ShowTab(tab);
}

void ProgressionPage::Build(RectTransform& frame, Vec2 size) {
    constexpr float TabsHeight = 90;
    Progression::Init();
    PlayerStats::Flush(); // so that what is shown is up to date
    tabs = UiTabs::Create("Tabs", frame,
                          {{"progress.tab.season", UiIcon::Ticket},
                           {"progress.tab.challenges", UiIcon::Target},
                           {"progress.tab.achievements", UiIcon::Medal}},
                          Ui::At(Ui::Top, {0, 0}, {900, 66}));
    for (int tab = 0; tab < tabs->Count(); ++tab) badges[static_cast<std::size_t>(tab)] = tabs->AddInlineBadge(tab);

    const Vec2 room{size.x, size.y - TabsHeight};
    const auto addPage = [&](const char* name) -> RectTransform& {
        return Ui::CreateRect(name, frame, Ui::At(Ui::Bottom, {0, 0}, room));
    };
    season = SeasonTrackView::Build(addPage("SeasonPage"), *this);
    challenges = ChallengesView::Build(addPage("QuestsPage"), *this);
    achievements = AchievementsView::Build(addPage("AchievementsPage"), *this);
    tabs->SetPage(SeasonTab, *season->Object().Get<RectTransform>());
    tabs->SetPage(ChallengesTab, *challenges->Object().Get<RectTransform>());
    tabs->SetPage(AchievementsTab, *achievements->Object().Get<RectTransform>());
    tabs->Changed.Add(this, [this](int) { RefreshBadges(); });
    RefreshBadges();
}

void ProgressionPage::ShowTab(int index) {
    if (tabs) tabs->Select(index);
}

int ProgressionPage::CurrentTab() const { return tabs ? tabs->Selected() : 0; }

void ProgressionPage::RefreshBadges() {
    if (!badges.back()) return;
    badges[SeasonTab]->SetCount(SeasonPass::ClaimableCount());
    badges[ChallengesTab]->SetCount(Challenges::ClaimableCount());
    badges[AchievementsTab]->SetCount(Achievements::ClaimableCount());
}

void ProgressionPage::Update() {
    constexpr float BadgeInterval = 1; // seconds
    MenuPage::Update();
    badgeTimer -= UiFx::FrameTime(0.1f);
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
                                 if (menu) HomePlaces::Open(*menu, HomePlace::Currencies);
                             },
                             true, UiIcon::Gem}});
}
