/*
 * Builds the name pill and moves it along with a point on the screen. Create binds the label to
 * the guest's display name, and each change of that text refits the pill's width. LateUpdate then
 * fades the tag and places it, once ScreenPoint has been set by the owner.
 */
#include "game/menu/FloatingTag.h"

#include "engine/base/Clock.h"
#include "engine/ui/CanvasGroup.h"
#include "game/player/GuestAccount.h"
#include "game/ui/Ui.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
// Sizes and distances of the name tag, in layout units.
constexpr float Height = 48, NarrowestTag = 120, WidestTag = 420, AroundName = 46;
constexpr float AbovePoint = 6, Bob = 4;
constexpr float BelowCounters = 126; // least distance from the top: the tag may cover a tall hat, but not the counters
constexpr Color PointerColor(0.09f, 0.05f, 0.21f, 0.95f);

constexpr float FadeSpeed = 5; // change of the tag's alpha per second
} // namespace

FloatingTag& FloatingTag::Create(RectTransform& parent, RectTransform& space) {
    RectTransform& pill =
        Ui::CreatePill("NameTag", parent, UiArt::Glass, {.Pivot = Ui::Bottom, .Size = {220, Height}}).Root;
    FloatingTag& tag = pill.Object().Add<FloatingTag>();
    tag.rect = pill;
    tag.space = space;
    tag.group = pill.Object().Add<CanvasGroup>();
    tag.group->SetCatchesPointers(false);

    Label& name = Ui::CreateFillLabel("Label", pill, {},
                                      {UiTheme::PunchLook(), 27, {TextAlign::Center, TextAnchor::Geometry}, 0.6f});
    name.Rect().SetOffsets({18, 2}, {-18, 2});
    tag.label = name;
    LocalizedText& text = LocalizedText::Bind(name, [] { return GuestAccount::DisplayName(); });
    text.Changed.Add(&tag, [&tag](Label&) { tag.Fit(); });
    tag.Fit();

    Ui::CreateIcon("Pointer", pill, UiIcon::Play, {.Anchor = Ui::Bottom, .Position = {0, -7}, .Size = Vec2(16)},
                   PointerColor)
        .Rect()
        .SetRotation(-90);
    return tag;
}

void FloatingTag::Fit() {
    // A name 100 units wide gives a pill of 146; one of 60 gives 106, which is raised to 120.
    rect->SetSizeDelta({Clamp(label->PreferredSize().x + AroundName, NarrowestTag, WidestTag), Height});
}

void FloatingTag::RefreshName() {
    LocalizedText::Of(*label).Refresh();
    Fit();
}

void FloatingTag::LateUpdate() {
    const float target = UiToasts::Covers(*rect) ? 0 : Alpha;
    // The fade comes before the early return below; otherwise a hidden tag could never reappear.
    // At 5 per second, a full fade takes 0.2 seconds.
    group->SetAlpha(MoveToward(group->Alpha(), target, FadeSpeed * Clock::UnscaledDelta()));
    if (group->Alpha() <= 0 || !ScreenPoint || !space) return; // the tag does not move while it is invisible
    const Vec2 point = space->FromScreen(ScreenPoint()) - space->LocalRect().Center();
    // Wrapped to one turn while still a double, so the bobbing stays smooth after a long session,
    // when a float would lose precision.
    const auto time = static_cast<float>(std::fmod(2.2 * Clock::UnscaledTime(), static_cast<double>(Tau)));
    // Leaves room for the pill's height, as its pivot is at the bottom, and for the upward swing.
    // In a space 1080 high, the limit is 540 - 126 - 48 - 4 = 362.
    const float highest = space->LocalRect().Height / 2 - BelowCounters - Height - Bob;
    rect->SetPosition({point.x, std::min(point.y + AbovePoint, highest) + Bob * std::sin(time)});
}
