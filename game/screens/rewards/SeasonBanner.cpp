/*
 * Shows a number of season points that may lag behind the real one, so that points can be seen
 * counting up. `points` holds the displayed number, and Hold, AnimateFrom and Release control it
 * while Update steps it toward SeasonPass::Points(). The tier label, the bar and its text are all
 * derived from that displayed number. `shownTier` has to be updated before Apply, because the tier
 * label reads it when Apply refreshes it.
 */
#include "game/screens/rewards/SeasonBanner.h"

#include "game/menu/ShopArt.h"
#include "game/player/GuestAccount.h"
#include "game/player/progress/SeasonPass.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

SeasonBanner& SeasonBanner::Create(RectTransform& parent, const UiPlace& place) {
    constexpr float BoxSize = 34;
    const Vec2 size = place.Size;
    ::UiButton& button = Ui::CreateButton("Season", parent, {{}, UiArt::Gold}, place);
    button.Label->Object().SetActive(false);
    button.Jelly->SetShape(KitShape::Bean);
    RectTransform& content = *button.Content;
    const float lift = button.Jelly->FaceLift();
    // Picture and text scale with the button's height: at a height of 100 the picture is 106 wide
    // and the text starts at about 78.
    const float picture = static_cast<float>(RoundToInt(1.06f * size.y)), textStart = 0.74f * picture;
    SeasonBanner& banner = button.Object().Add<SeasonBanner>();
    banner.Button = button;

    // Falls back to the ticket icon if there is no art of this name.
    Sprite* pass = ShopArt::Named("Pass");
    Image& icon = Ui::CreateImage("Icon", content, pass ? pass : UiIcons::Get(UiIcon::Ticket), Color::White,
                                  {.Anchor = Ui::Left, .Position = {0.3f * picture, lift + 2}, .Size = Vec2(picture)});
    icon.SetKeepsAspect(true);
    Ui::ShowArt(icon, icon.Art(), 0.56f * size.y); // sized by its visible part, without margins
    icon.Rect().SetRotation(12);
    icon.Object().Add<UiOverhang>();
    banner.IconTarget = icon.Rect();

    Ui::CreateLocLabel("Title", content, "menu.season",
                       {.Look = UiTheme::ButtonLook(UiArt::Gold), .Size = 28, .Lies = Ui::LeftOfCenter, .Least = 0.6f},
                       Ui::At(Ui::Left, {textStart, lift + 17}, {size.x - textStart - BoxSize - 36, 34}));

    RectTransform& box =
        Ui::CreateRect("Tier", content, {.Anchor = Ui::Right, .Position = {-50, lift + 17}, .Size = Vec2(BoxSize)});
    UiKit::AddStatic(box, "Navy", Vec2(BoxSize));
    banner.star = box;
    const float boxLift = UiKit::FaceLift(KitShape::Bean, Vec2(BoxSize));
    banner.tierLabel = Ui::CreateFillLabel("Number", box, {}, {UiTheme::PunchLook(), 22});
    // Both offsets get the same value, so the number moves by the box's lift without changing its
    // size.
    banner.tierLabel->Rect().SetOffsets({0, boxLift}, {0, boxLift});
    // The callback may keep a reference to the banner, because the label is destroyed with it.
    LocalizedText::Bind(*banner.tierLabel, [&banner] { return Loc::Culture().Show(banner.shownTier); });

    banner.bar = UiProgressBar::Create("Points", content, UiArt::Pink, true,
                                       Ui::At(Ui::Left, {textStart, lift - 16}, {size.x - textStart - 12, 20}));
    Ui::SetFontSize(*banner.bar->Label(), 14, 0.6f);
    banner.Badge = UiBadge::AttachCorner(button.Root());

    // The points and the tier come first, since the bar's format callback and Apply both read
    // them.
    banner.points = CountUp(SeasonPass::Points());
    banner.shownTier = SeasonPass::TierOf(banner.ShownPoints());
    banner.bar->SetFormat([&banner](float) { return banner.PointsText(); });
    banner.Apply(true);
    // When the account changes, the display jumps to the new points without counting and without
    // raising TierReached. If Jump returns false, the banner stays as it is.
    GuestAccount::Changed.Add(&banner, [&banner] {
        if (!banner.points.Jump(SeasonPass::Points())) return;
        banner.shownTier = SeasonPass::TierOf(banner.ShownPoints());
        banner.Apply(true);
    });
    return banner;
}

// The tier is set directly here, so going to a held value raises no event. Later steps in Update
// are compared with this tier.
void SeasonBanner::Hold(int value) {
    points.Hold(value);
    shownTier = SeasonPass::TierOf(value);
    Apply(true);
}

// Begins with the tier that belongs to `value`, so that Update can announce the tiers gained on
// the way to the current points.
void SeasonBanner::AnimateFrom(int value, float seconds) {
    points.Run(value, SeasonPass::Points(), seconds);
    shownTier = SeasonPass::TierOf(value);
    Apply(true);
}

// Redraws nothing itself. Update refreshes the display when it next steps the points.
void SeasonBanner::Release() { points.Release(); }

void SeasonBanner::Apply(bool instant) {
    int into = 0, needed = 0;
    const bool isDone = SeasonPass::Def().TierOf(ShownPoints(), into, needed) >= SeasonPass::TierCount();
    // At the last tier, or if no points are needed, the bar is full, which also avoids a division
    // by zero. Otherwise 150 points into a tier of 500 give 0.3.
    bar->SetValue(isDone || needed <= 0 ? 1 : static_cast<float>(into) / static_cast<float>(needed), instant);
    // The tier label is refreshed for instant changes only. This is enough because Update passes
    // true exactly when the tier has changed.
    if (instant) LocalizedText::Of(*tierLabel).Refresh();
    LocalizedText::Of(*bar->Label()).Refresh();
}

std::string SeasonBanner::PointsText() const {
    int into = 0, needed = 0;
    if (SeasonPass::Def().TierOf(ShownPoints(), into, needed) >= SeasonPass::TierCount()) return Loc::Get("season.max");
    return fmt::format("{} / {}", into, needed);
}

void SeasonBanner::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    if (points.Step(SeasonPass::Points(), dt)) {
        // The old tier is kept for the comparisons below, while `shownTier` already has the new
        // value when Apply reads it.
        const int tier = SeasonPass::TierOf(ShownPoints()), before = std::exchange(shownTier, tier);
        if (tier != before) starBump.Value = 1.6f;
        Apply(tier != before);
        // A drop in tier makes the box bump too, but only a rise raises the event. If one step
        // crosses several tiers, a single event is raised with the highest.
        if (tier > before) TierReached(tier);
    }
    // Runs even when the points stand still, so the box can settle back to scale 1. A bump to 1.6
    // corresponds to a rotation of 0.6 * 30 = 18.
    const float size = starBump.Step(1, 300, 10, dt);
    star->SetScale(size);
    star->SetRotation((size - 1) * 30);
}
