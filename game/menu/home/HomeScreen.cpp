/*
 * Builds the controls of the home screen once, in the constructor, and then moves and updates them
 * from Tick. Each Build method creates its controls, registers their badges and counters with the
 * shared HomeBadges, and adds a SlideGroup so that they can slide in and out. Enter starts or
 * skips the slide. The groups follow whether the menu is at home, while the top bar follows
 * whether it is open at all. FrameHero tells the lobby which band of the screen the controls leave
 * free, and HoldCounters and ReleaseCounters bracket the display of a match reward.
 */
#include "game/menu/home/HomeScreen.h"

#include "engine/app/Display.h"
#include "game/diagnostics/Performance.h"
#include "game/menu/EventSpotlight.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/menu/home/EventBlock.h"
#include "game/menu/home/NavColumn.h"
#include "game/online/FriendsHub.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiSafeArea.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiBubbles.h"
#include "game/ui/effects/UiFloatIcon.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float Edge = 16, Foot = 14; // layout units between the controls and the safe area's sides and lower edge

std::string DoubleXpText() {
    return Loc::Format(LiveEvents::DoubleXpActive() ? "menu.doublexp_live" : "menu.doublexp_in",
                       {LiveEvents::FormatShort(LiveEvents::DoubleXpCountdown())});
}

int EventsWaiting() {
    const EventSpot tournament = EventSpotlight::Tournament();
    // The result is 1 or 0, however many of the three reasons apply. That is enough, because its
    // badge shows a mark and not a number.
    return DailyRewards::CanClaim() || (tournament.Valid && tournament.Live) || LiveEvents::DoubleXpActive();
}

// A tile with a picture and a progress bar.
struct ProgressTile {
    // These are references, so the copies of this struct inside the refresh functions still reach
    // the same controls. The controls must live as long as those functions can be called.
    UiButton& Button;
    UiProgressBar& Bar;
    Label& Count;

    void Show(int done, int all) const {
        Count.SetText(fmt::format("{}/{}", done, all));
        // 2 of 5 gives the text "2/5" and a bar at 0.4. The total must not be 0, because it is the
        // divisor.
        Bar.SetValue(static_cast<float>(done) / static_cast<float>(all));
    }
};

ProgressTile AddTile(const char* name, RectTransform& parent, Sprite* art, const UiArt::PillStyle& style, float x,
                     std::string_view key) {
    constexpr Vec2 Size{214, 112};
    constexpr float PictureHeight = 92; // height of the picture without its transparent margins
    UiButton& button = Ui::CreateButton(name, parent, {key, style}, Ui::At(Ui::BottomLeft, {x, 0}, Size));
    button.Jelly->SetShape(KitShape::Bean);
    RectTransform& text = button.Label->Rect();
    // The label moves to the upper right, beside the picture. With its pivot in the centre it
    // covers 10 to 106 units from the right side and 19 to 49 units below the top.
    text.SetAnchor(Ui::TopRight);
    text.SetPivot(Ui::Center);
    text.SetPosition({-58, -34});
    text.SetSizeDelta({96, 30});
    Ui::SetFontSize(*button.Label, 24, 0.6f);
    Image& picture =
        Ui::CreateImage("Box", *button.Content, nullptr, Color::White, {.Anchor = Ui::TopLeft, .Position = {62, -2}});
    picture.SetKeepsAspect(true);
    // The picture is created without a sprite or a size; both come from here, so that art with
    // different margins appears equally high.
    Ui::ShowArt(picture, art, PictureHeight);
    picture.Object().Add<UiOverhang>();
    button.Icon = picture;
    UiFloatIcon::Attach(picture, picture.Rect().Position(), 1.5f);
    UiProgressBar& bar = UiProgressBar::Create("Progress", *button.Content, UiArt::Gold, true,
                                               Ui::At(Ui::Bottom, {0, button.Jelly->LipUnits() + 8}, {188, 30}));
    // The bar's own label gives way to the separate count, which shows "done/all".
    bar.Label()->Object().SetActive(false);
    Label& count = Ui::CreateLabel("Count", *bar.Object().Get<RectTransform>(), {}, {UiTheme::PunchLook(), 26},
                                   {.Position = {0, 1}, .Size = {184, 30}});
    return {button, bar, count};
}

// Gives a button the shape of a large main button. Its face lies higher than that of a pill, and its text moves with
// it.
void MakeHero(UiButton& button, float left, float right) {
    // The shape has to be set before FaceLift is read. The result is kept in ContentLift, which
    // other content of the button can use to line up with the text.
    button.Jelly->SetShape(KitShape::Hero);
    button.ContentLift = button.Jelly->FaceLift() + 1;
    button.Label->Rect().SetOffsets({left, button.ContentLift}, {-right, button.ContentLift});
}
} // namespace

HomeScreen::HomeScreen(MainMenu& menu, RectTransform& layer, RectTransform& barLayer)
    : menu(menu), layer(layer), bar(menu, barLayer, badges) {
    // The shades come first because they have to lie behind the controls that follow in the same
    // layer. The top bar already holds a reference to the badges, which works because badges is
    // declared before bar.
    BuildShades();
    BuildProfile();
    BuildColumns();
    BuildTiles();
    // The vector is the group's way off the screen, towards its nearest edge: down for this block,
    // up for the profile, sideways for the columns.
    groups.emplace_back(EventBlock::Create(menu, layer), Vec2(0, -340), 0.1f);
    BuildPlayArea();
}

// Dark gradients behind the controls, so that white text stands out from the bright sky. Weak devices go without them:
// they would paint half the screen twice.
void HomeScreen::BuildShades() {
    RectTransform& shades = Ui::CreateRect("Shades", *layer, {});
    Ui::Stretch(shades);
    const auto add = [&shades](const char* name, bool top, float height, float alpha) {
        constexpr Color Shade{0.08f, 0.03f, 0.24f};
        Sprite* const fading = top ? MenuUi::VerticalFade(0, 1) : MenuUi::VerticalFade(1, 0);
        Image& shade = Ui::CreateFillImage(name, shades, fading, Shade.WithAlpha(alpha));
        RectTransform& rect = shade.Rect();
        rect.SetAnchors(top ? Ui::TopLeft : Ui::BottomLeft, top ? Ui::TopRight : Ui::BottomRight);
        // The top shade reaches from 190 units below the upper edge to that edge; the bottom one
        // is its mirror image, with its own height.
        rect.SetOffsets({0, top ? -height : 0}, {0, top ? 0 : height});
        UiCoverScreen::Add(rect, CoverEdges::Left | CoverEdges::Right | (top ? CoverEdges::Top : CoverEdges::Bottom));
        // The quality tier can change while the game runs, so the check is repeated on each
        // change, and once at the start for the present tier.
        const auto show = [&shade] { shade.SetEnabled(Performance::Tier() != QualityTier::Low); };
        Performance::Changed.Add(&shade, show);
        show();
    };
    add("TopShade", true, 190, 0.42f);
    add("BottomShade", false, 220, 0.32f);
    // With a zero offset the shades have no way to travel, but they are still handled together
    // with the other groups.
    groups.emplace_back(shades, Vec2(0.0f));
}

void HomeScreen::BuildProfile() {
    constexpr float Down = 12, Gap = 12;
    constexpr Vec2 Away{0, 220};
    profile = ProfileChip::Create(*layer, Ui::At(Ui::TopLeft, {Edge, -Down}));
    profile->Button->Clicked = [this] { HomePlaces::Open(menu, HomePlace::Profile); };
    profile->LevelReached.Add([this](int) {
        // The menu may have no lobby at the moment; the level then passes without a celebration.
        if (LobbyStage* lobby = menu.Lobby()) lobby->Celebrate(1.2f);
    });
    groups.emplace_back(profile->Button->Root(), Away);

    season =
        SeasonBanner::Create(*layer, Ui::At(Ui::TopLeft, {Edge + ProfileChip::BlockSize.x + Gap, -Down}, {238, 104}));
    season->Button->Clicked = [this] { HomePlaces::Open(menu, HomePlace::Season); };
    season->TierReached.Add([this](int tier) {
        UiToasts::ShowKey("season.tier_up", ToastKind::Reward, {tier});
        if (LobbyStage* lobby = menu.Lobby()) lobby->Celebrate(1);
    });
    badges.Add(*season->Badge, SeasonPass::ClaimableCount);
    groups.emplace_back(season->Button->Root(), Away, 0.04f);
}

void HomeScreen::BuildColumns() {
    using enum HomeBadges::Shows;
    NavColumn& left = NavColumn::Create(menu, *layer, NavColumn::Side::Left, 130,
                                        {{"Events", "Events", "menu.events", HomePlace::Events},
                                         {"Social", "Friends", "menu.social", HomePlace::Friends},
                                         {"Quests", "Quests", "menu.progress", HomePlace::Challenges}});
    // The numbers given to BadgeOf follow the order of the items in the list above. Whoever
    // reorders the items must change them too, or the badges land on the wrong buttons.
    badges.Add(left.BadgeOf(0), EventsWaiting, Mark);
    left.BadgeOf(1).SetColor("Green"); // green marks news from friends, not rewards
    badges.Add(left.BadgeOf(1), FriendsHub::IncomingCount);
    badges.Add(left.BadgeOf(2), [] { return Challenges::ClaimableCount() + Achievements::ClaimableCount(); });
    groups.emplace_back(*left.Object().Get<RectTransform>(), Vec2(-260, 0), 0.06f);

    NavColumn& right = NavColumn::Create(menu, *layer, NavColumn::Side::Right, 96,
                                         {{"Shop", "Shop", "menu.shop", HomePlace::Shop},
                                          {"Norbles", "Norble", "menu.norbles", HomePlace::Norbles},
                                          {"Wardrobe", "Wardrobe", "menu.wardrobe", HomePlace::Wardrobe}});
    badges.Add(right.BadgeOf(0), [] { return int(NorbleCollection::DailyChestReady()); }, Mark);
    badges.Add(right.BadgeOf(1), NorbleCollection::AttentionCount);
    badges.Add(right.BadgeOf(2), PlayerCosmetics::NewTotal);
    groups.emplace_back(*right.Object().Get<RectTransform>(), Vec2(260, 0), 0.1f);
}

void HomeScreen::BuildTiles() {
    using enum HomeBadges::Shows;
    RectTransform& tiles = Ui::CreateRect("Chests", *layer, Ui::At(Ui::BottomLeft, {Edge, Foot}, {442, 112}));
    const auto art = [](std::string_view name, Sprite* instead) {
        // The shop's picture is preferred; the icon passed in is used when the shop has none by
        // that name.
        Sprite* picture = ShopArt::Named(name);
        return picture ? picture : instead;
    };
    const ProgressTile gift =
        AddTile("DailyGift", tiles, art("Gift", UiIconArt::Get("Gift")), UiArt::Purple, 0, "menu.chest_daily");
    gift.Button.Clicked = [this] { HomePlaces::Open(menu, HomePlace::Events); };
    badges.Add([gift] {
        // Today's reward counts as done once it can no longer be claimed. If TodaySlot() is 2, the
        // tile shows 2 before the claim and 3 after it. This runs with the badges, so it needs no
        // event of its own.
        gift.Show(DailyRewards::TodaySlot() + !DailyRewards::CanClaim(),
                  static_cast<int>(DailyRewards::Rewards.size()));
    });
    badges.Add(UiBadge::AttachCorner(gift.Button.Root()), [] { return int(DailyRewards::CanClaim()); }, Mark);

    const ProgressTile egg =
        AddTile("QuestEgg", tiles, art("Egg_Legend", UiIcons::Get(UiIcon::Egg)), UiArt::Blue, 228, "menu.chest_bonus");
    egg.Button.Clicked = [this] { HomePlaces::Open(menu, HomePlace::Challenges); };
    badges.Add(
        [egg] { egg.Show(std::min(Challenges::DailyClaimedCount(), Challenges::PerPeriod), Challenges::PerPeriod); });
    badges.Add(UiBadge::AttachCorner(egg.Button.Root()), [] { return int(Challenges::DailyBonusReady()); }, Mark);
    groups.emplace_back(tiles, Vec2(0, -320), 0.08f);
}

void HomeScreen::BuildPlayArea() {
    // From the bottom up, PLAY takes 0 to 116, the private game 124 to 204 and the strip 210 to
    // 246, which is the full height.
    RectTransform& area = Ui::CreateRect("PlayArea", *layer, Ui::At(Ui::BottomRight, {-Edge, Foot}, {400, 246}));
    EventBlock::Strip("XpStrip", area, "Bolt", "Gold", Ui::At(Ui::Top, {10, 0}, {364, 36}), DoubleXpText, 25);
    AddPrivateGame(area);
    AddPlay(area);
    groups.emplace_back(area, Vec2(0, -400), 0.1f);
}

void HomeScreen::AddPrivateGame(RectTransform& area) {
    UiButton& button = Ui::CreateButton("PrivateGame", area, {"menu.private_game", UiArt::Purple, UiIcon::None, 34},
                                        Ui::At(Ui::Bottom, {0, 124}, {400, 80}));
    // The larger inset on the left leaves room for the door picture. MakeHero must come before the
    // picture, which uses the ContentLift set there.
    MakeHero(button, 84, 30);
    Image& door = Ui::CreateImage("Icon", *button.Content, UiIconArt::Get("Room"), Color::White,
                                  {.Anchor = Ui::Left, .Position = {46, button.ContentLift + 3}, .Size = Vec2(70)});
    door.SetKeepsAspect(true);
    button.Clicked = [this] { HomePlaces::Open(menu, HomePlace::Room); };
    // The badge is inside the button's corner, not at the edge of the screen.
    UiBadge& stillIn = UiBadge::Attach(button.Root(), Vec2(24, 4));
    stillIn.SetColor("Green");
    badges.Add(stillIn, [] { return int(RoomSession::InRoom()); });
}

void HomeScreen::AddPlay(RectTransform& area) {
    UiButton& button =
        Ui::CreateButton("Play", area, {{}, UiArt::Gold, UiIcon::None, 62}, Ui::At(Ui::Bottom, {0, 0}, {400, 116}));
    MakeHero(button, 24, 24);
    // A function is bound instead of the key, because the translated text still has to be put into
    // capitals.
    LocalizedText::Bind(*button.Label, [] { return Loc::ToUpper(Loc::Get("menu.play")); });
    button.Clicked = [this] { menu.PressPlay(); };
    UiBubbles& bubbles =
        Ui::CreateRect("Bubbles", *button.Jelly->BodyRect(), {.Position = {0, 6}}).Object().Add<UiBubbles>();
    bubbles.Max = 3;
    bubbles.Region = {160, 35};
    bubbles.Tint = Color::White.WithAlpha(0.4f);
}

void HomeScreen::Enter(bool instant) {
    for (SlideGroup& group : groups) instant ? group.Arrive() : group.Restart();
    // The bar is not restarted with the groups: it stays in view over pages, so it may already be
    // in place when the home screen returns.
    if (instant) bar.Slide().Arrive();
    badges.Refresh();
    // No time passes, but the groups take up their new positions and a changed layer is framed at
    // once, without waiting for the next frame.
    Tick(0);
}

void HomeScreen::Tick(float dt) {
    // Opening a page ends IsHome() but not IsOpen(), so the groups leave and the bar stays.
    for (SlideGroup& group : groups) group.Move(menu.IsHome(), dt);
    bar.Slide().Move(menu.IsOpen(), dt);
    badges.Tick(dt);
    if (framedFor != layer->Version()) FrameHero();
}

void HomeScreen::FrameHero() {
    constexpr float Above = 186, Below = 170; // height that controls cover at the top and the bottom, in layout units
    constexpr float LeastBand = 0.2f;
    // The version is noted even if there is no lobby. Tick will then not try again until the layer
    // changes, so a lobby that arrives later needs a direct call.
    framedFor = layer->Version();
    LobbyStage* lobby = menu.Lobby();
    if (!lobby) return;
    const Rect area = layer->ScreenRect();
    // Screen pixels per layout unit; the lower limit of 1 prevents a division by zero. If a layer
    // 900 units high fills a display of 1080 pixels, this is 1.2, and the free band runs from 204
    // / 1080 = 0.19 to about 0.79 of the height.
    const float pixels = area.Height / std::max(layer->Size().y, 1.0f), height = static_cast<float>(Display::Height());
    const float top = (area.YMax() - Above * pixels) / height, bottom = (area.Y + Below * pixels) / height;
    // On a very low screen the controls leave less than a fifth, or even overlap. The lobby then
    // keeps the band it had.
    if (top - bottom >= LeastBand) lobby->SetHomeBand(bottom, top);
}

void HomeScreen::HoldCounters(const MatchReward& reward) {
    // The wallet must already contain the reward when this is called, since the old values are
    // found by subtraction. With 500 in the wallet, 40 from the match and two levels of 25 each,
    // the pill is held at 410. The limit of 0 covers a wallet that holds less than the reward.
    int drops = reward.Damla, gems = reward.Kristal;
    for (const LevelReward& level : reward.Levels) {
        drops += level.Damla;
        gems += level.Kristal;
    }
    PillOf(Currency::Damla).Hold(std::max(PlayerWallet::Damla() - drops, 0));
    PillOf(Currency::Kristal).Hold(std::max(PlayerWallet::Kristal() - gems, 0));
    profile->Hold(reward.XpBefore);
    // Without season points the banner has nothing to count up and is left alone.
    if (reward.SeasonPoints > 0) season->Hold(reward.SeasonPointsBefore);
}

void HomeScreen::ReleaseCounters() {
    for (const Currency currency : {Currency::Damla, Currency::Kristal}) PillOf(currency).Release();
    profile->Release();
    // This also reaches a banner that HoldCounters did not hold.
    season->Release();
}
