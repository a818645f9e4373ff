/*
 * Builds a caption from a ribbon with the headline and a pill with the subline, both under one
 * root, so destroying that root removes everything. Show replaces the caption on display, and
 * `shown` remembers its root for Hide.
 */
#include "game/menu/LaunchCaption.h"

#include "engine/base/Statics.h"
#include "game/ui/Ui.h"
#include "game/ui/UiKit.h"
#include "game/ui/UiRoot.h"

#include <algorithm>

namespace {
Ref<RectTransform> shown;
const Statics::Entry reset{&LaunchCaption::ResetStatics};

// Scale shrinks heights and text sizes but not Width, which is already the final value for its
// place.
struct Layout {
    Vec2 Corner, Position; // anchor of the caption on the screen, and its offset from there in layout units
    float Width, Scale = 1;
};
Layout LayoutOf(CaptionPlace place) {
    switch (place) {
    case CaptionPlace::Bottom:
        return {Ui::Bottom, {0, 26}, 820};
    case CaptionPlace::TopLeft:
        return {Ui::TopLeft, {30, -130}, 600};
    case CaptionPlace::LowerLeft:
        return {Ui::BottomLeft, {30, 182}, 580, 0.82f};
    default:
        return {Ui::Top, {0, -40}, 880};
    }
}
} // namespace

void LaunchCaption::Show(std::string_view headlineKey, std::string_view sublineKey, CaptionPlace place) {
    Hide();
    const auto [corner, position, width, scale] = LayoutOf(place);
    RectTransform& root =
        Ui::CreateRect("LaunchCaption", UiRoot::ToastLayer(), Ui::At(corner, position, {width, 170 * scale}));
    shown = root;

    const Vec2 size{width, 78 * scale};
    RectTransform& pill = Ui::CreateRect("Pill", root, Ui::At(Ui::Bottom, {0, 0}, size));
    UiKit::AddStatic(pill, "Navy", size, KitShape::Pill);
    Ui::CreateLocLabel("Subline", pill, sublineKey, {.Look = UiTheme::PillLook(), .Size = 30 * scale, .Least = 0.6f},
                       {.Position = {0, UiKit::FaceLift(KitShape::Pill, size) + 1}, .Size = size - Vec2(90, 12)});
    // The ribbon is 12% wider than the caption, up to 900 units: a width of 600 gives 672, while
    // 880 would give 985.6 and is cut to 900.
    const Ui::Ribbon ribbon = Ui::CreateRibbon(
        "Ribbon", root, headlineKey, UiArt::Gold,
        {.Anchor = Ui::Top, .Position = {0, -50 * scale}, .Size = {std::min(1.12f * width, 900.0f), 128 * scale}},
        82 * scale);
    ribbon.Title.Restyle([](TextStyle& style) { style.CharacterSpacing = 2; });
}

void LaunchCaption::Hide() {
    if (shown) shown->Object().Destroy();
    shown = nullptr;
}

// Only forgets the reference; unlike Hide, it does not destroy the object.
void LaunchCaption::ResetStatics() { shown = nullptr; }
