/*
 * Draws a bar whose fill glides towards its value. SetValue stores the target, Update moves the
 * shown value towards it, and Layout turns that into the fill's width and refreshes the label.
 */
#include "game/ui/UiProgressBar.h"

#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

UiProgressBar& UiProgressBar::Create(std::string name, RectTransform& parent, const UiArt::PillStyle& fillStyle,
                                     bool darkTrack, const UiPlace& place) {
    // A height of 40 gives a margin of 6 and a fill 28 high.
    const float height = place.Size.y, margin = std::max(3.0f, 0.15f * height), inside = height - 2 * margin;
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    UiProgressBar& bar = root.Object().Add<UiProgressBar>();
    Ui::CreateInset("Track", root, darkTrack, height / 2, {.Size = place.Size});
    bar.fillArea = Ui::CreateRect("FillArea", root, {});
    Ui::Stretch(*bar.fillArea, -margin);
    bar.fill = Ui::CreateRect("Fill", *bar.fillArea, {.Anchor = {0, 0.5f}, .Pivot = {0, 0.5f}, .Size = Vec2(inside)});
    Sprite* art = UiKit::Get(KitShape::Fill, UiKit::ColorOf(fillStyle), false,
                             UiKit::ScaleFor(KitShape::Fill, {2 * inside, inside}));
    UiKit::Fit(Ui::CreateImage("Art", *bar.fill, art, Color::White, {}));
    bar.label = Ui::CreateFillLabel("Label", root, {}, {UiTheme::PillLook(), 0.58f * height});
    bar.label->Rect().SetOffsets({0, 2}, {0, 2});
    bar.Layout();
    return bar;
}

void UiProgressBar::SetValue(float value, bool instant) {
    target = Clamp01(value);
    if (!instant) return;
    shown = target;
    Layout();
}

void UiProgressBar::SetFormat(std::function<std::string(float)> formatter) {
    // The text reads the shown value at each refresh, so it counts along with the fill.
    text = LocalizedText::Bind(
        *label, [this, format = std::move(formatter)] { return format ? format(shown) : std::string(); });
}

void UiProgressBar::Update() {
    // Stops just short of the target, so a format should round: 0.9996 may remain on screen for 1.
    if (std::abs(shown - target) <= 0.0005f) return;
    shown = UiAnim::Damp(shown, target, 7, UiFx::FrameTime(0.1f));
    Layout();
}

void UiProgressBar::Layout() {
    const float cap = fill->SizeDelta().y; // the round end of the fill is its smallest width
    // With a cap of 28 in an area 188 wide, a half-full bar is 28 + 160 * 0.5 = 108 wide.
    fill->SetSizeDelta({cap + (fillArea->Size().x - cap) * Clamp01(shown), cap});
    // Hidden when empty, since the cap alone would still show.
    fill->Object().SetActive(shown > 0.001f);
    if (text) text->Refresh();
}
