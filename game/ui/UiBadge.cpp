/*
 * Builds a small badge on a target widget and drives its text, width, visibility and appearance
 * animation from one count. The Attach variants only place it; all end in Attach, which creates
 * the parts, links the badge to a nearby button and leaves it hidden. SetCount and ShowDot switch
 * the object on or off, while SetMark changes only the text. A count that rises from zero restarts
 * the spring and leaves pendingSplat for Enabled or Update to play.
 */
#include "game/ui/UiBadge.h"

#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiKit.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/effects/UiSplatFx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

namespace {
constexpr float Diameter = UiTheme::BadgeSize;
constexpr int MostShown = 99;

TextLook LabelLook(std::string_view color) {
    const Color ink = color == "Green"  ? Color(0.05f, 0.25f, 0.04f)
                      : color == "Gold" ? Color(0.4f, 0.2f, 0)
                                        : Color(0.38f, 0.02f, 0.08f);
    TextLook look = TextLook::Stroked(UiFont::Display, ink, 0.24f);
    look.Shadow = ink * Color(0.7f, 0.7f, 0.7f, 0.9f);
    look.ShadowOffset = {0, -0.3f};
    look.ShadowDilate = 0.32f;
    return look;
}

// Widens the badge with the number of characters: 7 gives one Diameter, 42 gives 1.36 and 150,
// shown as "99+", gives 1.75.
float WidthFor(int count) { return Diameter * (count < 10 ? 1 : count <= MostShown ? 1.36f : 1.75f); }
} // namespace

UiBadge& UiBadge::Attach(RectTransform& target, std::optional<Vec2> inset) {
    RectTransform& rect = Ui::CreateRect(
        "Badge", target, {.Anchor = inset ? Vec2(1.0f) : Vec2(0.9f), .Position = inset ? -*inset : Vec2(0.0f)});
    UiBadge& badge = rect.Object().Add<UiBadge>();
    rect.Object().Add<UiOverhang>();
    badge.art = Ui::CreateImage("Art", rect, nullptr, Color::White, {});
    UiKit::Fit(*badge.art);
    Label& number = Ui::CreateFillLabel("Count", rect, {},
                                        {.Look = LabelLook(badge.color), .Size = 0.66f * Diameter, .Least = 0.5f});
    number.Rect().SetOffsets({1, 1.5f}, {-1, 1.5f});
    badge.label = number;
    badge.ApplyLook();
    // The button may sit on the target itself or on its direct parent; higher ancestors are not
    // searched.
    UiButton* owner = target.Object().Get<UiButton>();
    if (!owner && target.Object().Parent()) owner = target.Object().Parent()->Get<UiButton>();
    if (owner) owner->Badge = badge;
    badge.Resize(Diameter, Diameter);
    // The count is still -1 here, so 0 passes the early return in SetCount and hides the new
    // badge.
    badge.SetCount(0);
    return badge;
}

UiBadge& UiBadge::AttachCorner(RectTransform& target) {
    // Diagonal: share of the radius that a rounded corner cuts off.
    constexpr float Diagonal = 0.293f, Outward = 5.6568f;
    // A positive place moves the badge outward from the corner. With a radius of 40 it is 5.66 -
    // 11.72 = -6.06, so the badge moves about 6 units inward on both axes.
    const float place = Outward - Diagonal * UiKit::BeanRadius(target.Size());
    return Attach(target, Vec2(-place));
}

UiBadge& UiBadge::AttachNav(RectTransform& target, Vec2 corner) {
    UiBadge& badge = Attach(target);
    badge.Object().Get<RectTransform>()->SetAnchor(corner);
    return badge;
}

UiBadge& UiBadge::AttachInline(RectTransform& target) { return AttachNav(target, Vec2(0.5f)); }

void UiBadge::ApplyLook() {
    art->SetSprite(UiKit::Get(KitShape::Badge, color, false, UiKit::ScaleFor(KitShape::Badge, Vec2(Diameter))));
    UiFonts::Apply(*label, LabelLook(color));
}

void UiBadge::SetColor(std::string_view name) {
    if (name == color) return;
    color = name;
    ApplyLook();
}

void UiBadge::Resize(float newWidth, float newHeight) {
    width = newWidth;
    Object().Get<RectTransform>()->SetSizeDelta({newWidth, newHeight});
}

void UiBadge::SetCount(int value) {
    value = std::max(value, 0);
    // A dot also stores a count of 1 or 0, so isDot must be checked too, or SetCount(1) after
    // ShowDot(true) would leave the dot.
    if (value == count && !isDot) return;
    const int before = std::exchange(count, value);
    isDot = false;
    label->SetText(value > MostShown ? std::string("99+") : Loc::Culture().Show(value, "N0"));
    Resize(WidthFor(value), Diameter);
    if (value > before && value > 0) {
        if (before <= 0) {
            appear = UiSpring(0.3f);
            appear.Velocity = 7;
            pendingSplat = true; // the splash plays once the badge is visible
        } else {
            // A visible badge jumps to at least 1.25 times its size and springs back to 1 in
            // Update. A falling count gets no bounce.
            appear.Value = std::max(appear.Value, 1.25f);
        }
    }
    Object().SetActive(value > 0);
}

// Leaves the count alone, so SetCount with the same number returns early and keeps the mark.
void UiBadge::SetMark(std::string_view mark) {
    if (std::exchange(isDot, false)) Resize(Diameter, Diameter);
    label->SetText(mark);
}

void UiBadge::ShowDot(bool show) {
    count = show ? 1 : 0;
    isDot = true; // even a hidden dot gets the small size
    label->SetText({});
    Resize(0.6f * Diameter, 0.6f * Diameter);
    Object().SetActive(show);
}

void UiBadge::Splat() {
    // Cleared first, so that Enabled and Update do not both play the same splash.
    pendingSplat = false;
    UiSplatFx::Play(*Object().Get<RectTransform>(), {1, 0.45f, 0.55f, 0.9f}, 1.3f * Diameter);
}

void UiBadge::Enabled() {
    if (pendingSplat) Splat();
}

void UiBadge::Update() {
    if (pendingSplat) Splat();
    Object().Get<RectTransform>()->SetScale(appear.Step(1, 380, 13, UiFx::FrameTime(0.1f)));
}
