/*
 * Builds and runs a button that follows an event. Create makes one of two layouts and fills it at
 * once; Update then calls Refresh about every quarter second and pulses the glow in each frame.
 * Refresh compares the event with `shown`, the last valid one, to avoid needless changes and to
 * notice what is worth celebrating. Both builders must set the button, body, glow, icon, floater
 * and title, which are later used without a test, while the chip and the alert exist only in the
 * tile.
 */
#include "game/menu/UiEventButton.h"

#include "engine/ui/CanvasGroup.h"
#include "game/menu/UiEventChip.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFloatIcon.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/effects/UiSparkles.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Color GlowColor{1, 0.85f, 0.4f};

Ref<Image> AddGlow(RectTransform& below, Vec2 size) {
    Image& glow = Ui::CreateImage("Glow", below, UiArt::SoftDot(), GlowColor, {.Size = size});
    // The glow is created after the parts it should shine behind, and would cover them if it
    // stayed in front.
    glow.Object().MoveToBack();
    return glow;
}
} // namespace

UiEventButton& UiEventButton::Create(std::string name, RectTransform& parent, Layout layout, const UiPlace& place) {
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    UiEventButton& made = root.Object().Add<UiEventButton>();
    made.layout = layout;
    made.group = root.Object().Add<CanvasGroup>();
    if (layout == Layout::Wide)
        made.BuildWide(place.Size);
    else
        made.BuildTile(place.Size);
    made.button->SparkleOnClick = true;
    // The caller can set Source and CtaKey only after this returns, so this first pass uses
    // EventSpotlight::Next() and the default text. Calling Refresh(true) after setting them shows
    // the right event without a celebration.
    made.Refresh(true);
    return made;
}

void UiEventButton::BuildWide(Vec2 size) {
    RectTransform& root = *Object().Get<RectTransform>();
    const float height = size.y, picture = RoundToWhole(0.9f * height);
    button = Ui::CreateButton("Button", root, {{}, UiArt::Gold}, {.Size = size});
    glow = AddGlow(root, {1.15f * size.x, 2 * height});
    body = button->Jelly;
    // Positions count from the centre. For a button of 400 x 100 the picture is 90 wide and x is
    // 45 - 200 + 16 = -139, which puts its left edge 16 units inside the button. The title starts
    // at 90 + 30 = 120, just right of the picture.
    const Vec2 rest{picture / 2 - size.x / 2 + 0.16f * height, button->ContentLift + 0.04f * height};
    icon = Ui::CreateImage("Icon", *button->Content, nullptr, Color::White, {.Position = rest, .Size = Vec2(picture)});
    icon->SetKeepsAspect(true);
    floater = UiFloatIcon::Attach(*icon, rest, 1.5f);
    title = button->Label;
    title->Rect().SetOffsets({picture + 0.3f * height, button->ContentLift}, {-0.4f * height, button->ContentLift});
}

void UiEventButton::BuildTile(Vec2 size) {
    constexpr float TitleHeight = 27.3f, TimerHeight = 30, Gaps = 8;
    RectTransform& root = *Object().Get<RectTransform>();
    // The ball fills 84% of the width unless the title and timer need the height. In a tile of 120
    // x 140 the width allows 100.8, but the height only 140 - 27.3 - 30 - 8 = 74.7, so the ball
    // becomes 75.
    const float ball = RoundToWhole(std::min(0.84f * size.x, size.y - TitleHeight - TimerHeight - Gaps));
    RectTransform& bubble = Ui::CreateRect("Bubble", root, Ui::At(Ui::Top, {0, 0}, Vec2(ball)));
    body = UiJellyBody::Create(bubble, UiArt::Gold, Vec2(ball));
    glow = AddGlow(bubble, Vec2(1.9f * ball));
    RectTransform& content = Ui::CreateRect("Content", bubble, {});
    Ui::Stretch(content);
    const Vec2 rest{0, 0.04f * ball};
    icon = Ui::CreateImage("Icon", content, nullptr, Color::White, {.Position = rest, .Size = Vec2(ball)});
    icon->SetKeepsAspect(true);
    floater = UiFloatIcon::Attach(*icon, rest, 1.5f);
    title = Ui::CreateLabel("Title", root, {},
                            {.Look = UiTheme::FloatLabelLook(), .Size = UiTheme::FloatLabel, .Least = 0.55f},
                            Ui::At(Ui::Top, {0, -ball - Gaps / 2}, {size.x + 24, TitleHeight}));
    chip =
        UiEventChip::Create("Timer", root, {}, Ui::At(Ui::Bottom, {0, 0}, {RoundToWhole(1.02f * size.x), TimerHeight}),
                            UiEventChip::Shows::Time);
    button = UiButton::Attach(root, *body, nullptr, 6);
    button->Content = content;
    alert = UiBadge::Attach(bubble);
}

void UiEventButton::Refresh(bool instant) {
    const EventSpot spot = Source ? Source() : EventSpotlight::Next();
    group->SetAlpha(spot.Valid ? 1.0f : 0.0f); // not deactivated: an inactive button would miss the next event
    group->SetCatchesPointers(spot.Valid);
    // `shown` keeps the last valid event here. If the same event comes back in the same state,
    // nothing is celebrated.
    if (!spot.Valid) return;

    // The name of the picture identifies an event, so two events that share a picture count as
    // one.
    const bool isNewEvent = !shown || shown->IconArt != spot.IconArt;
    if (isNewEvent) {
        icon->SetSprite(UiIconArt::Get(spot.IconArt));
        // Changes only the colour. The alpha belongs to the pulsing in Update and is carried over.
        glow->SetTint(Lerp(spot.Style.Top, Color::White, 0.25f).WithAlpha(glow->Tint().A));
    }
    SetStyle(layout == Layout::Wide && spot.Hot() ? UiArt::Green : spot.Style);
    const std::string& key = layout == Layout::Wide ? CtaKey : spot.TitleKey;
    // Binds only when the key differs, as this runs several times a second. A CtaKey set later is
    // still picked up by the next Refresh.
    if (shownTitle != key) LocalizedText::Bind(*title, shownTitle = key);
    if (chip) {
        // Hands the button's source on, since it is set only after the chip was created. The chip
        // keeps the first source it gets.
        if (!chip->Source) chip->Source = Source;
        chip->Refresh();
    }
    if (alert) {
        alert->SetCount(spot.Hot() ? 1 : 0);
        if (spot.Hot()) alert->SetMark("!");
    }
    // Must run before `shown` is replaced, as it compares old and new. The first event is not
    // celebrated, because there is nothing to compare it with.
    if (shown && !instant && (isNewEvent || shown->Live != spot.Live || shown->Ready != spot.Ready)) Celebrate();
    shown = spot;
}

void UiEventButton::SetStyle(const UiArt::PillStyle& style) {
    // Until the first event is stored, the style is applied in any case; after that, only when its
    // key changes.
    if (shown && button->Style().Key() == style.Key()) return;
    body->SetStyle(style);
    button->SetStyle(style, 0);
}

void UiEventButton::Celebrate() {
    const Vec2 size = Object().Get<RectTransform>()->Size();
    body->Pop(1.2f);
    floater->Pop(1);
    UiSparkles::Burst(*Object().Get<RectTransform>(), {0, 0}, 8, {1, 0.97f, 0.75f}, std::max(size.x, size.y) / 2);
    Sfx::Play(SfxId::ToastReward);
}

void UiEventButton::Update() {
    constexpr float Interval = 0.25f;
    // With these values the alpha moves between 0.11 and 0.21 when calm, and between 0.26 and 0.54
    // when hot.
    constexpr struct {
        float Alpha, Swing, Speed; // pulsing of the button's glow; Speed in radians per second
    } Calm{0.16f, 0.05f, 2}, Hot{0.4f, 0.14f, 3.6f};
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    // `refresh` starts at 0, so the first frame already refreshes. This happens before the glow is
    // set, which then uses the new event.
    if ((refresh -= dt) <= 0) {
        refresh = Interval;
        Refresh(false);
    }
    const auto& shine = shown && shown->Hot() ? Hot : Calm;
    // Without idle animations the glow stays steady at its middle alpha.
    const float swing = UiFx::IdleAllowed() ? std::sin(shine.Speed * clock) : 0;
    glow->SetTint(glow->Tint().WithAlpha(shine.Alpha + shine.Swing * swing));
}
