/*
 * Shows the state of an event in a pill and keeps it current. Create builds the parts and fills
 * them; after that Update calls Refresh about four times a second. Refresh picks the text and the
 * look, and Restyle repaints the pill only if that look differs from the last one.
 */
#include "game/menu/UiEventChip.h"

#include "engine/ui/CanvasGroup.h"
#include "game/player/progress/DailyRewards.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

UiEventChip& UiEventChip::Create(std::string name, RectTransform& parent, EventSpotlight::Source source,
                                 const UiPlace& place, Shows shows) {
    const auto [root, art] = Ui::CreatePill(std::move(name), parent, UiArt::Glass, place);
    UiEventChip& chip = root.Object().Add<UiEventChip>();
    chip.Source = std::move(source);
    chip.shows = shows;
    chip.group = root.Object().Add<CanvasGroup>();
    chip.art = art;
    const float height = place.Size.y;
    chip.clock = Ui::CreateIcon("Clock", root, UiIcon::Clock, {.Anchor = Ui::Left, .Size = Vec2(0.5f * height)},
                                Color::White.WithAlpha(0.9f));
    chip.label = Ui::CreateFillLabel(
        "Text", root, {},
        {.Look = UiTheme::PillLook(), .Size = std::max(UiTheme::MinLabel, 0.58f * height), .Least = 0.6f});
    chip.Refresh();
    return chip;
}

void UiEventChip::Refresh() {
    const EventSpot spot = Source ? Source() : EventSpotlight::Next();
    group->SetAlpha(spot.Valid ? 1.0f : 0.0f); // not deactivated: an inactive pill would miss the next event
    if (!spot.Valid) return;
    // Status shows the tag. Time shows the countdown until the event is ready, then the same text
    // as All.
    label->SetText(shows == Shows::Status                ? Loc::Get(spot.TagKey())
                   : shows == Shows::Time && !spot.Ready ? LiveEvents::FormatCountdown(spot.Countdown)
                                                         : spot.ChipText());
    const bool isStatus = spot.Ready || shows == Shows::Status;
    Restyle(isStatus ? (spot.Hot() ? Look::HotStatus : Look::Status) : (spot.Hot() ? Look::HotClock : Look::Clock));
}

void UiEventChip::Restyle(Look wanted) {
    // Stores the new look and compares the old one. `look` starts as None, which Refresh does not
    // ask for, so the first call paints the pill.
    if (std::exchange(look, wanted) == wanted) return;
    const bool isHot = look == Look::HotClock || look == Look::HotStatus,
               isStatus = look == Look::Status || look == Look::HotStatus;
    // The size is read only when the look changes, so a resized pill keeps its old picture until
    // then.
    const Vec2 size = art->Rect().ParentRect()->Size();
    const UiArt::PillStyle& style = isHot ? UiArt::Green : isStatus ? UiArt::Blue : UiArt::Glass;
    art->SetSprite(UiArt::Pill(size, size.y / 2, style));
    const float lift = UiKit::FaceLift(isHot || isStatus ? KitShape::Pill : KitShape::Field, size) + 1;
    clock->SetEnabled(!isStatus);
    clock->Rect().SetPosition({0.6f * size.y, lift});
    // A status hides the clock, so its text is centred between equal margins. Otherwise the text
    // starts right of the clock: at 28.5 in a pill 30 high.
    label->Rect().SetOffsets({isStatus ? 6 : 0.95f * size.y, lift}, {isStatus ? -6 : -8, lift});
}

void UiEventChip::Update() {
    constexpr float Interval = 0.25f;
    const float dt = UiFx::FrameTime(0.1f);
    // Runs before the early return below, so the pulsing moves in each frame and not only with a
    // Refresh.
    if (shows == Shows::Status) Pulse(dt);
    if ((refresh -= dt) > 0) return;
    refresh = Interval;
    Refresh();
}

void UiEventChip::Pulse(float dt) {
    constexpr float Speed = 4; // speed of the pulsing, in radians per second
    // Keeps the phase within one turn, since a float that only grows would lose precision and make
    // the pulsing jerky.
    pulse = std::fmod(pulse + Speed * dt, 2 * Pi);
    const bool glows = look == Look::HotStatus && UiFx::IdleAllowed();
    // The alpha swings between 0.56 and 1. Other looks set it to 1, so a pill that stops being hot
    // does not stay dimmed.
    art->SetTint(Color::White.WithAlpha(glows ? 0.78f + 0.22f * std::sin(pulse) : 1));
}
