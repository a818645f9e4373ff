/*
 * Keeps a list of toasts and moves each one through waiting, staying and leaving. Show builds a
 * toast, invisible at first, and puts it at the front of the list; the driver component on the
 * toast layer calls Tick, which hands out the free slots in list order and calls Leave, Wait or
 * Stay. The fade value doubles as state: at 0 a staying toast begins its slide, and a leaving one
 * is destroyed. Popups and Hold only change how many slots are free.
 */
#include "game/ui/UiToasts.h"

#include "engine/base/Statics.h"
#include "engine/ui/CanvasGroup.h"
#include "game/scene/sound/Haptics.h"
#include "game/scene/sound/Sfx.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>

float UiToasts::TopOffset = UsualTop, UiToasts::BottomOffset = UsualBottom;

namespace {
// Sizes inside a toast, in layout units.
constexpr float BadgeSize = 52, TextStart = 74, TextMargin = 104, WidestText = 760;
constexpr float SlideIn = 46, SlideOut = 30, SmallAtFirst = 0.7f;
constexpr float CardMargin = 10;     // gap between the toasts and a popup's card
constexpr float AboveMiddle = 150;   // keeps toasts clear of the match countdown in the middle of the screen
constexpr float ShortestStay = 0.8f; // shortest time that a toast stays, in seconds

struct Toast {
    Ref<RectTransform> Root;
    Ref<CanvasGroup> Group;
    float Age = 0, Duration = 0; // seconds since the toast appeared, and how long it stays
    UiSpring Y, Scale{SmallAtFirst};
    bool Leaving = false, LeaveStarted = false;
    float LeaveY = 0;
};

class ToastDriver final : public Component {
public:
    void Update() override { UiToasts::Tick(UiFx::FrameTime(0.1f)); }
};

std::vector<Toast> toasts; // visible and waiting toasts, the newest first
Ref<ToastDriver> driver;
// Number of holds in force; the toasts come back when it returns to 0.
int holds = 0;
const Statics::Entry reset{&UiToasts::ResetStatics};

struct KindLook {
    const UiArt::PillStyle& Style;
    UiIcon Icon;
    SfxId Sound;
    float Volume = 1;
};
KindLook LookOf(ToastKind kind) {
    switch (kind) {
    case ToastKind::Success:
        return {UiArt::Green, UiIcon::Check, SfxId::ToastSuccess};
    case ToastKind::Warning:
        return {UiArt::Orange, UiIcon::Alert, SfxId::ToastWarning};
    case ToastKind::Error:
        return {UiArt::Red, UiIcon::Close, SfxId::ToastError};
    case ToastKind::Reward:
        return {UiArt::Gold, UiIcon::Star, SfxId::ToastReward};
    default:
        return {UiArt::Blue, UiIcon::Info, SfxId::ToastInfo, 0.8f};
    }
}

RectTransform& Build(RectTransform& layer, std::string_view text, const KindLook& look) {
    constexpr float Height = UiToasts::Height;
    // Position and width are provisional: Stay sets the position when the toast first appears, and
    // the width follows from the text below.
    RectTransform& root =
        Ui::CreatePill("Toast", layer, UiArt::Glass,
                       {.Anchor = Ui::Top, .Position = {0, 40 - UiToasts::TopOffset}, .Size = {400, Height}})
            .Root;
    Image& badge =
        Ui::CreateDisc("Badge", root, look.Style, {.Anchor = Ui::Left, .Position = {33, 0}, .Size = Vec2(BadgeSize)});
    Ui::CreateIcon("Icon", badge.Rect(), look.Icon, {.Position = {0, 1.5f}, .Size = Vec2(0.5f * BadgeSize)});
    Label& label = Ui::CreateLabel(
        "Text", root, text, {.Look = UiTheme::BodyOnDark(), .Lies = Ui::LeftOfCenter, .Least = 0.6f, .Wraps = true},
        Ui::At(Ui::Left, {TextStart, 1}));
    // Long messages are cut off with an ellipsis.
    label.Restyle([](TextStyle& style) { style.Overflow = TextOverflow::Ellipsis; });
    label.SetMargins({0, 5, 0, 5});
    // A text 200 wide gives a toast of 304, and from 760 on the toast stays at 864.
    const float width = std::min(label.PreferredSize().x, WidestText);
    label.Rect().SetSizeDelta({width + 4, Height});
    root.SetSizeDelta({width + TextMargin, Height});
    return root;
}

void Place(Toast& toast) {
    toast.Root->SetPosition({0, toast.Y.Value});
    toast.Root->SetScale(toast.Scale.Value);
}

void Leave(Toast& toast, float dt) {
    // The goal is fixed once, from where the toast is at that moment. Worked out anew each frame,
    // it would keep running ahead of the toast.
    if (!std::exchange(toast.LeaveStarted, true))
        toast.LeaveY = toast.Y.Value + (UiToasts::DockedAtBottom() ? -SlideOut : SlideOut);
    toast.Group->SetAlpha(MoveToward(toast.Group->Alpha(), 0, 5 * dt));
    toast.Y.Step(toast.LeaveY, 220, 19, dt);
    toast.Scale.Step(0.9f, 320, 14, dt);
    Place(toast);
}

void Stay(Toast& toast, int slot, float dt) {
    // Fully hidden means new or back from waiting, so the slide starts afresh from the outer side
    // of the slot. A toast that is only partly faded carries on from where it is.
    if (toast.Group->Alpha() <= 0) {
        toast.Y = UiSpring(UiToasts::SlotY(slot) + (UiToasts::DockedAtBottom() ? -SlideIn : SlideIn));
        toast.Scale = UiSpring(SmallAtFirst);
    }
    toast.Group->SetAlpha(MoveToward(toast.Group->Alpha(), 1, 8 * dt));
    toast.Y.Step(UiToasts::SlotY(slot), 220, 19, dt);
    toast.Scale.Step(1, 320, 14, dt);
    Place(toast);
}

// Hides a toast that has no room. Its time stands still, and it slides in again later.
void Wait(const Toast& toast, float dt) { toast.Group->SetAlpha(MoveToward(toast.Group->Alpha(), 0, 8 * dt)); }

// How many toasts may be visible. While a popup is open, these are the toasts that fit below its card.
int FreeSlots() {
    const UiPopup* top = UiPopups::Top();
    if (!top) return UiToasts::MaxVisible;
    const RectTransform& card = top->Card();
    // Height of the card's lower edge above its parent's: a parent 900 high, an anchor of 0.5 and
    // an offset of -250 give 200.
    const float foot = card.ParentRect()->Size().y * card.AnchorMin().y + card.OffsetMin().y;
    const float room = foot - CardMargin - UiToasts::BottomOffset; // free height above the centre of the lowest toast
    if (room < UiToasts::Height) return 0;
    // With the lower edge at 200 and the usual offset the room is 146, and 1 + (146 - 33) / 78
    // rounds down to 2 toasts. The result may exceed MaxVisible, because Show already sends away
    // the toasts past the third.
    return 1 + static_cast<int>((room - UiToasts::Height / 2) / (UiToasts::Height + UiToasts::Spacing));
}
} // namespace

const UiArt::PillStyle& UiToasts::BadgeStyle(ToastKind kind) { return LookOf(kind).Style; }
UiIcon UiToasts::IconOf(ToastKind kind) { return LookOf(kind).Icon; }

void UiToasts::Show(std::string_view text, ToastKind kind, float duration) {
    RectTransform& layer = UiRoot::ToastLayer();
    if (!driver) driver = layer.Object().Add<ToastDriver>();
    const KindLook look = LookOf(kind);
    Sfx::Play(look.Sound, look.Volume);
    if (kind == ToastKind::Error) Haptics::Play(Haptics::Kind::Warning);

    Toast toast;
    toast.Root = Build(layer, text, look);
    toast.Group = toast.Root->Object().Add<CanvasGroup>();
    toast.Group->SetCatchesPointers(false);
    toast.Group->SetInteractable(false);
    // Stay recognises a new toast by this 0 and starts its slide on the next Tick.
    toast.Group->SetAlpha(0);
    toast.Duration = std::max(duration, ShortestStay);
    toasts.insert(toasts.begin(), std::move(toast));
    // The newest is at the front, so these are the oldest. They fade out without taking a slot.
    for (std::size_t index = MaxVisible; index < toasts.size(); ++index) toasts[index].Leaving = true;
}

void UiToasts::ShowKey(std::string_view key, ToastKind kind, std::vector<LocArg> args) {
    Show(Loc::Format(key, args), kind);
}

void UiToasts::Clear() {
    // Only marks them; Tick fades them out and removes them.
    for (Toast& toast : toasts) toast.Leaving = true;
}

// A surplus Hold(false) is ignored and can't cancel a later Hold(true).
void UiToasts::Hold(bool on) { holds = std::max(0, holds + (on ? 1 : -1)); }

bool UiToasts::Held() { return holds > 0 || FreeSlots() == 0; }

bool UiToasts::DockedAtBottom() { return UiPopups::AnyOpen(); }

float UiToasts::SlotY(int slot) {
    const float step = (Height + Spacing) * static_cast<float>(slot);
    const float height = UiRoot::ToastLayer().Size().y;
    // Heights are negative below the top edge. On a layer 900 high the slots are at -300, -378 and
    // -456, or with a popup at -856, -778 and -700. On one 800 high the first is at -250, to stay
    // clear of the middle.
    return DockedAtBottom() ? BottomOffset - height + step : -std::min(TopOffset, height / 2 - AboveMiddle) - step;
}

bool UiToasts::Covers(const RectTransform& rect) {
    return std::any_of(toasts.begin(), toasts.end(), [&](const Toast& toast) {
        // A toast that has begun to wait still counts until it has faded out.
        if (!toast.Root || toast.Leaving || toast.Group->Alpha() <= 0) return false;
        const Rect covered = toast.Root->ScreenRect().Overlap(rect.ScreenRect());
        return covered.Width > 0 && covered.Height > 0;
    });
}

void UiToasts::Tick(float dt) {
    if (toasts.empty()) return;
    const int free = holds > 0 ? 0 : FreeSlots();
    int slot = 0;
    for (Toast& toast : toasts) {
        if (!toast.Root) continue;
        // Only Stay uses up a slot, so when a toast leaves, the older ones move into its place at
        // once.
        const bool waits = slot >= free;
        // The age grows only while the toast has a slot, so waiting doesn't shorten the time it
        // can be read.
        if (!waits && (toast.Age += dt) > toast.Duration) toast.Leaving = true;
        if (toast.Leaving)
            Leave(toast, dt);
        else if (waits)
            Wait(toast, dt);
        else
            Stay(toast, slot++, dt);
    }
    // Removal waits until the loop is over, since erasing inside it would invalidate its
    // iterators. Toasts whose object is already gone are dropped as well.
    std::erase_if(toasts, [](const Toast& toast) {
        if (toast.Root && !(toast.Leaving && toast.Group->Alpha() <= 0)) return false;
        if (toast.Root) toast.Root->Object().Destroy();
        return true;
    });
}

void UiToasts::ResetStatics() {
    // Drops the entries without destroying their objects.
    toasts.clear();
    driver = nullptr;
    holds = 0;
    TopOffset = UsualTop;
    BottomOffset = UsualBottom;
}
