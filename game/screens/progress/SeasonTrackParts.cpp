// Builds the widgets of the season tab.

#include "engine/ui/ClipArea.h"
#include "engine/ui/ScrollView.h"
#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/DailyRewards.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Layout units: width of the season's card, and where the track begins beside it.
constexpr float SeasonCardWidth = 390, TrackStart = 410;
// Cards are 128 wide in columns of 150, which leaves 22 units between neighbours.
constexpr Vec2 CardSize{128, 160};
constexpr float ShadeInset = 3; // distance from a card's edge to the shade over it
// RowY is the distance of each card row from the rail: free rewards lie above it and premium ones
// below. A card reaches 80 units from its centre, so 70 remain to the middle of the rail for the
// stub and the node.
constexpr float ColumnWidth = 150, RowY = 150, TrackPad = 70;
constexpr float RailHeight = 24, NodeSize = 54;

// Style for cards in the season's colour.
UiArt::PillStyle ThemeStyle(const SeasonDef& season) {
    // Starts from a copy of a complete style, so that only the colours change. A theme channel of
    // 0.4 becomes 0.4 + 0.6 * 0.35 = 0.61 at the top and 0.4 * 0.45 = 0.18 in the border, which
    // also serves as the outline of the season's name.
    UiArt::PillStyle style = UiArt::Purple;
    style.Top = Lerp(season.Theme, Color::White, 0.35f);
    style.Bottom = season.Theme;
    style.Border = Lerp(season.Theme, Color::Black, 0.55f);
    return style;
}

std::string PointsText() {
    // TierOf returns the tier and also fills in these two numbers. At the last tier there is no
    // next goal, so they are ignored and a fixed text is shown; otherwise 40 points out of 100
    // read as "40 / 100" and the unit.
    int into = 0, needed = 0;
    if (SeasonPass::Def().TierOf(SeasonPass::Points(), into, needed) >= SeasonPass::TierCount())
        return Loc::Get("season.max");
    return fmt::format("{} / {} {}", into, needed, Loc::Get("season.points_short"));
}

void AddSeasonTexts(RectTransform& card, const SeasonDef& season, Color stroke) {
    LocalizedText::Bind(Ui::CreateRibbon("Ribbon", card, {}, UiArt::Gold, Ui::AtTopEdge({0, 6}, {300, 84}), 42).Title,
                        "season.title", {SeasonPass::Number()});
    Ui::CreateLocLabel("Name", card, season.NameKey, {.Look = UiTheme::CandyLook(stroke), .Size = 34, .Least = 0.6f},
                       Ui::AtTopEdge({0, -86}, {340, 44}));
    const MenuUi::ChipParts ends =
        MenuUi::Chip("Ends", card, {UiIcon::Clock, {}, UiArt::Dark, 22}, Ui::AtTopEdge({0, -136}, {320, 48}));
    // The remaining time changes while the page is open, so this label uses LiveText instead of a
    // binding that follows the language.
    MenuUi::LiveText(ends.Text,
                     [] { return Loc::Format("season.ends", {LiveEvents::FormatCountdown(SeasonPass::TimeLeft())}); });
    Ui::CreateLocLabel("Caption", card, "season.tier", {.Look = UiTheme::HeadingOnCard(), .Size = 26, .Least = 0.6f},
                       Ui::AtTopEdge({0, -344}, {300, 34}));
    Ui::CreateLocLabel("How", card, "season.how",
                       {.Look = UiTheme::BodyOnDark(), .Size = 20, .Lies = Ui::FromTop, .Least = 0.7f, .Wraps = true},
                       {.Anchor = Ui::Top, .Pivot = Ui::Top, .Position = {0, -420}, .Size = {320, 56}})
        .SetTint(Color::White.WithAlpha(0.85f));
}

// Lets the text wrap onto a second line, because the names of eggs and cosmetics can be long.
void FitAmount(Label& text) {
    constexpr float SmallestLine = 13;
    // Estimates how wide the text would be on one line at size 13. A text of 200 units at size 22
    // comes to 200 * 13 / 22, about 118, so it is too long for a label 94 units wide.
    const float width = text.PreferredSize().x * SmallestLine / text.Style().Size;
    // A text without a space has no place to break and stays on one line, however long it is. The
    // search starts at position 1, so a leading space doesn't count.
    const bool isLong = text.Text().find(' ', 1) != std::string::npos && width > text.Rect().Size().x;
    // Both values are set in either case, so that a label that had wrapped goes back to a single
    // line when a new text is short enough.
    text.Restyle([isLong](TextStyle& style) {
        style.Wrap = isLong;
        style.LineSpacing = isLong ? -16 : 0;
    });
}

void AddAmount(RectTransform& card, const RewardDef& reward) {
    // Eggs and cosmetics show a name instead of a number. They get no icon, which leaves the width
    // of the chip to the text.
    const bool isNamed = reward.Kind == RewardKind::Egg || reward.Kind == RewardKind::Cosmetic;
    const MenuUi::ChipParts chip =
        MenuUi::Chip("Amount", card, {isNamed ? UiIcon::None : reward.Icon(), {}, UiArt::Dark, 22},
                     {.Anchor = Ui::Bottom, .Position = {0, 36}, .Size = {112, 40}});
    // The reward is captured by value because BuildCard holds it in a local variable, which is
    // gone when the text is next made.
    LocalizedText::Bind(chip.Text, [reward] { return reward.ShortText(); });
    if (isNamed) {
        constexpr float Beside = 9, Above = 2.5f; // margins, so that two lines don't touch the edge of the chip
        // The chip already shifts its text vertically, and that shift is kept. With a lift of 3,
        // the lower offset becomes 5.5 and the upper one 0.5, which trims 2.5 units from each
        // side.
        const float lift = chip.Text.Rect().OffsetMin().y;
        chip.Text.Rect().SetOffsets({Beside, lift + Above}, {-Beside, lift - Above});
        // The size has to be set before FitAmount runs, because its estimate starts from the
        // label's font size.
        Ui::SetFontSize(chip.Text, 22, 0.55f);
        FitAmount(chip.Text);
        // A new language can turn a short name into a long one, so the fit is repeated whenever
        // the bound text changes.
        LocalizedText::Of(chip.Text).Changed.Add(&chip.Text, FitAmount);
    }
    if (reward.Kind == RewardKind::SeasonPoints) chip.Icon->SetTint(ProgressionUi::TicketTint);
}

// The shade's corners are as round as the card's, so that they stay inside it.
float ShadeRadius() { return std::floor(UiKit::BeanRadius(CardSize)) - ShadeInset; }

RectTransform& AddLock(RectTransform& root) {
    constexpr float BadgeSize = 46;
    constexpr Color Shade{0.05f, 0.02f, 0.16f, 0.42f};
    RectTransform& lock = Ui::CreateRect("Lock", root, {.Size = CardSize});
    // The picture is just two corner radii plus 2 units wide. Slicing stretches its middle to 122
    // by 154, the card's size less the inset on both sides, and leaves the corners round.
    Ui::CreateImage("Shade", lock, UiArt::SolidPill(Vec2(2 * ShadeRadius() + 2), ShadeRadius()), Shade,
                    {.Size = CardSize - 2 * ShadeInset})
        .SetSliced(true, UiKit::Density);
    UiArt::PillStyle rim = UiArt::Dark;
    rim.Border = Color::White;
    Image& badge = Ui::CreateDisc("Badge", lock, rim, Ui::AtTopEdge({0, -4}, Vec2(BadgeSize)));
    badge.Object().Add<UiOverhang>();
    Ui::CreateIcon("Icon", badge.Rect(), UiIcon::Lock, {.Position = {0, 2}, .Size = Vec2(22)});
    return lock;
}
} // namespace

// Can be run again to rebuild the tab from nothing: it removes the old widgets, empties both lists
// and notes the season's number before building. The lists must be empty first, because BuildCard
// takes a card's index from the current length of cards.
void SeasonTrackView::BuildAll() {
    RectTransform& root = *Object().Get<RectTransform>();
    // Goes backwards, so that removing a child can't shift the positions of those still to be
    // visited.
    for (int index = root.Object().ChildCount() - 1; index >= 0; --index) root.Object().Child(index).Destroy();
    cards.clear();
    nodes.clear();
    number = SeasonPass::Number();
    BuildSeasonCard(root.Size().y);
    // The track gets the width that is left beside the season's card: a root of 1480 gives 1070,
    // with a gap of 20 between the two panels.
    BuildTrack({root.Size().x - TrackStart, root.Size().y});
}

void SeasonTrackView::BuildSeasonCard(float height) {
    constexpr Vec2 Medal{0, -250};
    constexpr float MedalSize = 150;
    const SeasonDef& season = SeasonPass::Def();
    const UiArt::PillStyle style = ThemeStyle(season);
    RectTransform& card = MenuUi::Panel("SeasonCard", *Object().Get<RectTransform>(), MenuUi::CardOf(style),
                                        Ui::At(Ui::BottomLeft, {0, 0}, {SeasonCardWidth, height}));
    Ui::CreateImage("Rays", card, UiArt::Rays(), {1, 0.95f, 0.7f, 0.35f}, Ui::AtTopEdge(Medal, Vec2(330)))
        .Object()
        .Add<UiSpinner>()
        .Speed = -12;
    AddSeasonTexts(card, season, style.Border);

    Image& disc = Ui::CreateDisc("Medallion", card, UiArt::Gold, Ui::AtTopEdge(Medal, Vec2(MedalSize)));
    medallion = disc.Rect();
    const float lift = UiKit::FaceLift(KitShape::Bean, Vec2(MedalSize));
    Ui::CreateIcon("Ticket", *medallion, UiIcon::Ticket, {.Position = {0, lift}, .Size = Vec2(74)},
                   Color::White.WithAlpha(0.3f));
    tierNumber =
        Ui::CreateLabel("Number", *medallion, {}, {TextLook::Stroked(UiFont::Display, {0.5f, 0.22f, 0.02f}, 0.26f), 70},
                        {.Position = {0, lift}, .Size = Vec2(MedalSize)});
    // The tier is read when the text is made, not stored at build time, so making the text again
    // picks up a new tier.
    LocalizedText::Bind(*tierNumber, [] { return Loc::Culture().Show(SeasonPass::Tier()); });

    bar = UiProgressBar::Create("Points", card, UiArt::Pink, true, Ui::AtTopEdge({0, -392}, {310, 40}));
    Ui::SetFontSize(*bar->Label(), 22, 0.6f);
    // The bar's own value is ignored. The text comes straight from the season's points, because a
    // fraction alone can't tell how many are needed.
    bar->SetFormat([](float) { return PointsText(); });
    Ui::CreateIcon("BarIcon", card, UiIcon::Ticket, Ui::AtTopEdge({-150, -392}, Vec2(36)), ProgressionUi::TicketTint);

    // The purchase button and the chip for an active premium track share this place. Both are
    // built and neither is hidden here, so whatever updates the view has to show just one of them.
    constexpr UiPlace Foot{.Anchor = Ui::Bottom, .Position = {0, 70}, .Size = {320, 56}};
    premiumButton = Ui::CreateButton("Premium", card, {{}, UiArt::Gold, UiIcon::Gem}, Foot);
    premiumButton->Clicked = [this] { OpenPremiumPopup(); };
    LocalizedText::Bind(*premiumButton->Label, [] {
        return Loc::Get("season.buy_premium") + "  " + PlayerWallet::Format(SeasonPass::Def().PremiumKristal);
    });
    premiumChip =
        MenuUi::Chip("PremiumActive", card, {UiIcon::Check, "season.premium_active", UiArt::Gold, 26}, Foot).Root;
}

void SeasonTrackView::BuildTrack(Vec2 size) {
    const int tiers = SeasonPass::TierCount();
    RectTransform& track = MenuUi::Panel("Track", *Object().Get<RectTransform>(), UiArt::CardStyle,
                                         Ui::At(Ui::BottomLeft, {TrackStart, 0}, size));
    MenuUi::Chip("FreeLabel", track, {UiIcon::Gift, "season.free", UiArt::Blue, 20},
                 {.Anchor = Ui::Left, .Position = {62, RowY}, .Size = {150, 44}})
        .Root.SetRotation(90);
    MenuUi::Chip("PremiumLabel", track, {UiIcon::Crown, "season.premium", UiArt::Gold, 20},
                 {.Anchor = Ui::Left, .Position = {62, -RowY}, .Size = {150, 44}})
        .Root.SetRotation(90);

    const Vec2 room{size.x - 118, size.y - 30};
    RectTransform& view = Ui::CreateRect("Scroll", track, Ui::At(Ui::Left, {100, 0}, room));
    Ui::CatchPointers(view, 0);
    RectTransform& viewport = Ui::CreateRect("Viewport", view, {});
    Ui::Stretch(viewport);
    viewport.Object().Add<ClipArea>().SetSoftness({30, 0});
    // Thirty tiers give 30 * 150 + 2 * 70 = 4640 units. A season with few tiers still gets content
    // as wide as the visible area, because of the maximum taken below.
    const float length = static_cast<float>(tiers) * ColumnWidth + 2 * TrackPad;
    content = Ui::CreateRect("Content", viewport, Ui::At(Ui::Left, {0, 0}, {std::max(length, room.x), room.y}));
    scroll = view.Object().Add<ScrollView>();
    scroll->SetParts(*content, viewport);
    scroll->Vertical = false;
    scroll->Elasticity = 0.12f;
    scroll->Deceleration = 0.1f;
    scroll->WheelSensitivity = 50;
    // The rail, the cards and the nodes are children of content, so this call has to come after
    // content is created.
    BuildRail(tiers);

    claimAll = Ui::CreateButton("ClaimAll", track, {"season.claim_all", UiArt::Jade, UiIcon::Gift},
                                {.Anchor = Ui::TopRight,
                                 .Pivot = Ui::Right,
                                 .Position = {-64, 6},
                                 .Size = Ui::ButtonArea(UiButtonSize::Medium, 300)});
    claimAll->Object().Add<UiOverhang>();
    claimAll->Clicked = [this] { ClaimAll(); };
    claimAllBadge = UiBadge::AttachCorner(claimAll->Root());
}

void SeasonTrackView::BuildRail(int tiers) {
    constexpr float FillHeight = 16;
    // The rail is 10 units longer than the tiers with their padding, and starts at -5, so it runs
    // 5 units past both ends.
    const float length = static_cast<float>(tiers) * ColumnWidth + ColumnWidth;
    Ui::CreateInset("Rail", *content, true, 12, Ui::At(Ui::Left, {-5, 0}, {length, RailHeight}));
    // The fill starts as a square of 16 units, without progress; the player's position on the
    // track is not applied here.
    railFill = Ui::CreateRect("RailFill", *content, Ui::At(Ui::Left, {-1, 0}, Vec2(FillHeight)));
    UiKit::Fit(Ui::CreateImage(
        "Art", *railFill,
        UiKit::Get(KitShape::Fill, "Gold", false, UiKit::ScaleFor(KitShape::Fill, {2 * FillHeight, FillHeight})),
        Color::White, {}));
    for (int tier = 1; tier <= tiers; ++tier) {
        // Centres a tier in its column: tier 1 lies at 0.5 * 150 + 70 = 145 and tier 2 at 295.
        const float x = (static_cast<float>(tier) - 0.5f) * ColumnWidth + TrackPad;
        // Each card must be stored right after it is built, because its click handler has already
        // taken this index. The order also fixes the layout of the list: the free card of tier n
        // is at 2 * (n - 1), its premium card directly after it, and its node at n - 1 in nodes.
        cards.push_back(BuildCard(tier, false, {x, RowY}));
        cards.push_back(BuildCard(tier, true, {x, -RowY}));
        AddNode(tier, x);
    }
}

void SeasonTrackView::AddNode(int tier, float x) {
    RectTransform& root = Ui::CreateRect(fmt::format("Node{}", tier), *content,
                                         {.Anchor = Ui::Left, .Position = {x, 0}, .Size = Vec2(NodeSize)});
    Image& disc = Ui::CreateDisc("Disc", root, ProgressionUi::NodeStyle(false), {.Size = Vec2(NodeSize)});
    Label& text = Ui::CreateFillLabel("Number", root, {}, {UiTheme::PillLook(), 26});
    const float lift = UiKit::FaceLift(KitShape::Bean, Vec2(NodeSize)) + 1;
    text.Rect().SetOffsets({0, lift}, {0, lift});
    LocalizedText::Bind(text, [tier] { return Loc::Culture().Show(tier); });
    nodes.push_back({.Disc = disc});
}

SeasonTrackView::TierCard SeasonTrackView::BuildCard(int tier, bool premium, Vec2 position) {
    // Nine units larger than the card on every side, so that the glow shows as a rim around it.
    constexpr Vec2 GlowSize{146, 178};
    const RewardDef reward = SeasonPass::RewardOf(tier, premium);
    TierCard made{.Tier = tier, .Premium = premium};
    RectTransform& root = Ui::CreateRect(fmt::format("{}{}", premium ? "Premium" : "Free", tier), *content,
                                         {.Anchor = Ui::Left, .Position = position, .Size = CardSize});
    made.Root = root;
    made.Glow =
        ProgressionUi::Plate("Glow", root, UiArt::Gold, 34, {.Size = GlowSize}).Object().Find("Art")->Get<Image>();
    // A short bar that connects the reward's card to the rail.
    Ui::CreateImage("Stub", root, UiArt::SolidPill({10, 40}, 5), Color::White.WithAlpha(0.55f),
                    {.Position = {0, premium ? 92.0f : -92.0f}, .Size = {10, 40}})
        .Object()
        .MoveToBack();

    RectTransform& card =
        ProgressionUi::Plate("Card", root, MenuUi::TileOf(ProgressionUi::StyleOf(reward)), 26, {.Size = CardSize});
    ProgressionUi::Art(card, reward, Ui::AtTopEdge({0, -56}, Vec2(ArtSize)));
    AddAmount(card, reward);
    if (reward.Kind == RewardKind::Cosmetic) {
        const CosmeticDef* item = reward.CosmeticDef();
        // A cosmetic reward may have no definition; its dot then takes the style for Rare instead
        // of reading a null pointer.
        Ui::CreateDisc("RarityDot", card, SkinCatalog::RarityStyle(item ? item->Rarity : Rarity::Rare),
                       {.Anchor = Ui::TopRight, .Position = {-18, -18}, .Size = Vec2(16)});
    }
    // The claimed overlay, the lock and the claim pill are all built for each card, whatever its
    // state, and belong to root rather than to the card that the button treats as its content.
    made.Claimed = ProgressionUi::ClaimedOverlay(root, CardSize - 2 * ShadeInset, ShadeRadius());
    made.Lock = AddLock(root);
    made.ClaimPill = MenuUi::Chip("Claim", root, {UiIcon::None, "season.claim", UiArt::Green, 22},
                                  {.Anchor = Ui::Bottom, .Position = {0, 2}, .Size = {112, 40}})
                         .Root;
    made.ClaimPill->Object().Add<UiOverhang>();

    UiButton& button = UiButton::Attach(card, nullptr, nullptr, 2);
    button.Content = card;
    // Captures an index instead of a pointer, because the card is returned by value and the vector
    // may move its elements as it grows.
    button.Clicked = [this, place = cards.size()] { Tap(cards[place]); };
    return made;
}
