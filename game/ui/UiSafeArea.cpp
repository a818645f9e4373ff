/*
 * Fits interface rectangles to the part of the screen that is free of cut-outs. UiSafeArea::Pixels
 * supplies that area, either from the display or simulated from the command line; UiSafeArea turns
 * it into anchors, and UiMinCanvasWidth into a canvas scale. UiCoverScreen works the other way and
 * stretches a rectangle back out to the canvas edges. Their Apply methods run every frame and
 * return early while the inputs they remember are unchanged.
 */
#include "game/ui/UiSafeArea.h"

#include "engine/app/Display.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {
std::optional<std::optional<Vec4>> played; // simulated cut-outs: left, bottom, right, top; the option is read once
const Statics::Entry reset{&UiSafeArea::ResetStatics};

std::optional<Vec4> ReadOption() {
    const std::optional<std::string> option = CommandLine::Value("-safearea");
    if (!option) return std::nullopt;
    Vec4 shares{0.0f};
    std::string_view rest = *option;
    for (int side = 0; side < 4; ++side) {
        const std::size_t comma = rest.find(',');
        // A comma must follow each of the first three numbers and none the fourth, so both "0.1,0"
        // and "0,0,0,0,0" are refused as a whole.
        if ((comma == std::string_view::npos) != (side == 3)) return std::nullopt;
        const auto share = Parse::Float(Unicode::Trim(rest.substr(0, comma)));
        if (!share) return std::nullopt;
        shares[side] = *share;
        if (side < 3) rest.remove_prefix(comma + 1);
    }
    return shares;
}
} // namespace

Rect UiSafeArea::Pixels() {
    // The outer optional is filled even when ReadOption returns nothing, so a missing option is
    // looked up once and not every frame.
    if (!played) played = ReadOption();
    if (!*played) return Display::SafeArea();
    const Vec4 cut = **played;
    const auto width = static_cast<float>(Display::Width()), height = static_cast<float>(Display::Height());
    // Position first, then size: 0.05,0,0.05,0.1 on 2000 x 1000 pixels gives 100, 0, 1800, 900.
    return {cut.x * width, cut.y * height, (1 - cut.x - cut.z) * width, (1 - cut.y - cut.w) * height};
}

void UiSafeArea::ResetStatics() { played.reset(); }

void UiSafeArea::Apply() {
    const Rect safe = Pixels();
    const Int2 size{Display::Width(), Display::Height()};
    if ((safe == applied && size == screen) || size.x <= 0 || size.y <= 0) return;
    applied = safe;
    screen = size;
    const Vec2 min = glm::clamp(safe.Min() / Vec2(size), 0.0f, 1.0f),
               max = glm::clamp(safe.Max() / Vec2(size), 0.0f, 1.0f);
    // The negated form matters: comparisons with NaN are false, so NaN ends here too. The
    // rectangle keeps its former anchors.
    if (!(min.x < max.x && min.y < max.y)) return; // ignores an empty area, and NaN from the option
    RectTransform& rect = *Object().Get<RectTransform>();
    rect.SetAnchors(min, max);
    rect.SetOffsets(Vec2(0.0f), Vec2(0.0f));
}

void UiMinCanvasWidth::Apply() {
    if (!canvas) canvas = Object().Get<Canvas>();
    const Rect safe = UiSafeArea::Pixels();
    const Int2 size{Display::Width(), Display::Height()};
    if (!canvas || (safe == applied && size == screen) || size.x <= 0 || size.y <= 0) return;
    applied = safe;
    screen = size;
    // Logarithm of a layout unit's size in pixels: by the screen's width, and how much more it is by the height.
    const Vec2 times = Vec2(size) / UiRoot::ReferenceSize;
    const float byWidth = std::log(times.x), more = std::log(times.y) - byWidth;
    const float wanted = byWidth + UiRoot::MatchWeight * more;
    const float most = std::log(std::max(safe.Width, 1.0f) / MinWidth);
    // When both logarithms are nearly equal the weight changes nothing, and dividing by their
    // difference would blow up.
    const bool tooNarrow = wanted > most && std::abs(more) > 0.0001f;
    // Solves byWidth + weight * more = most. With a reference of 1600 x 900, a screen of 1200 x
    // 900 without cut-outs and a MinWidth of 1500, the weight is (ln 0.8 - ln 0.75) / (ln 1 - ln
    // 0.75), about 0.22; a unit is then 0.8 pixels, and 1500 of them fill the width.
    canvas->SetScaling(UiRoot::ReferenceSize, tooNarrow ? Clamp01((most - byWidth) / more) : UiRoot::MatchWeight);
}

UiCoverScreen& UiCoverScreen::Add(RectTransform& rect, CoverEdges edges, float overscan) {
    UiCoverScreen& cover = rect.Object().GetOrAdd<UiCoverScreen>();
    cover.edges = edges;
    cover.overscan = overscan;
    // Must be read before Apply, which overwrites the anchors and offsets; the edges that aren't
    // covered are worked out from these.
    cover.ownAnchorMin = rect.AnchorMin(), cover.ownAnchorMax = rect.AnchorMax();
    cover.ownOffsetMin = rect.OffsetMin(), cover.ownOffsetMax = rect.OffsetMax();
    // Makes Apply run even when the component existed already and neither parent nor canvas has
    // changed.
    cover.appliedIn = nullptr;
    cover.Apply();
    return cover;
}

Image& UiCoverScreen::Backdrop(std::string name, RectTransform& parent, Sprite* art, Color tint) {
    Image& image = art ? Ui::CreateImage(std::move(name), parent, art, tint, {})
                       : Ui::CreatePlain(std::move(name), parent, tint, {});
    Ui::Stretch(image.Rect());
    Add(image.Rect());
    return image;
}

void UiCoverScreen::Apply() {
    RectTransform& rect = *Object().Get<RectTransform>();
    RectTransform* parent = rect.ParentRect();
    const Canvas* canvas = rect.Root();
    if (!parent || !canvas) return;
    const RectTransform& screen = canvas->Rect();
    if (appliedIn == parent && parentVersion == parent->Version() && canvasVersion == screen.Version()) return;
    appliedIn = parent;
    parentVersion = parent->Version(), canvasVersion = screen.Version();

    const Rect inside = parent->LocalRect();
    Vec2 min = inside.Min() + inside.Size() * ownAnchorMin + ownOffsetMin;
    Vec2 max = inside.Min() + inside.Size() * ownAnchorMax + ownOffsetMax;
    const Vec2 low = screen.Convert(screen.LocalRect().Min(), *parent) - overscan;
    const Vec2 high = screen.Convert(screen.LocalRect().Max(), *parent) + overscan;
    const auto covers = [this](CoverEdges edge) { return (static_cast<int>(edges) & static_cast<int>(edge)) != 0; };
    if (covers(CoverEdges::Left)) min.x = low.x;
    if (covers(CoverEdges::Bottom)) min.y = low.y;
    if (covers(CoverEdges::Right)) max.x = high.x;
    if (covers(CoverEdges::Top)) max.y = high.y;
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetPivot(Vec2(0.5f));
    // With anchors at the parent's corners, offsets are distances from them: a parent from -700 to
    // 700 on a canvas from -800 to 800 gets -102 and 102 with an overscan of 2.
    rect.SetOffsets(min - inside.Min(), max - inside.Max());
}
