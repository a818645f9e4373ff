/*
 * Helpers that turn interface objects into rectangles, numbers and short texts for a layout
 * report. Some find what a player can really see of an object: its ink, its opacity and what is
 * left after clipping. Others compare rectangles and word the result. They keep no state and
 * change nothing in the scene. Y grows upwards, so YMax is the top edge.
 */
#include "game/devtools/LayoutMeasure.h"

#include "engine/base/Culture.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/art/UiIcons.h"

#include <algorithm>
#include <fmt/format.h>
#include <vector>

// The invariant culture keeps the decimal point the same in every language.
std::string LayoutMeasure::Number(float value) { return Culture::Invariant().Show(value, "0.#"); }

Rect LayoutMeasure::Shrunk(const Rect& rect, float left, float bottom, float right, float top) {
    return {rect.X + left, rect.Y + bottom, rect.Width - left - right, rect.Height - bottom - top};
}

// Each side is limited to zero first, or two negative sides would multiply to a positive area.
float LayoutMeasure::Area(const Rect& rect) { return std::max(rect.Width, 0.0f) * std::max(rect.Height, 0.0f); }

float LayoutMeasure::PixelsPerUnit(const RectTransform& rect, const Rect& screen) {
    const Vec2 size = rect.Size();
    // Uses the width if it is over one unit, else the height. An object too small in both gets a
    // factor of 1, which avoids dividing by almost zero.
    return size.x > 1 ? screen.Width / size.x : size.y > 1 ? screen.Height / size.y : 1;
}

std::string LayoutMeasure::PathOf(const SceneObject& object, const SceneObject& root) {
    std::vector<std::string_view> names;
    // Climbs from the object and leaves the root itself out, so the path of the root is empty.
    for (const SceneObject* at = &object; at && at != &root; at = at->Parent()) names.push_back(at->Name());
    std::ranges::reverse(names);
    if (names.size() > 6) {
        // Keeps the first two and the last three names: a/b/c/d/e/f/g becomes a/b/../e/f/g.
        names.erase(names.begin() + 2, names.end() - 3);
        names.insert(names.begin() + 2, "..");
    }
    return fmt::format("{}", fmt::join(names, "/"));
}

bool LayoutMeasure::IsSeen(const Graphic& graphic) {
    // The two opacities are tested one by one and not multiplied, so 0.2 and 0.2 still count as
    // seen.
    return graphic.Tint().A >= 0.05f && graphic.InheritedAlpha() > 0.05f && graphic.IsVisible();
}

std::optional<Rect> LayoutMeasure::Clipped(const SceneObject& object, Rect pixels) {
    // Starts at the parent, so a clip or mask on the object itself does not count. Inactive ones
    // are passed over.
    for (const SceneObject* at = object.Parent(); at; at = at->Parent()) {
        const ClipArea* clip = at->Get<ClipArea>();
        const PictureMask* mask = at->Get<PictureMask>();
        if (!(clip && clip->IsActive()) && !(mask && mask->IsActive())) continue;
        pixels = pixels.Overlap(at->Get<RectTransform>()->ScreenRect());
        if (pixels.Width <= 0 || pixels.Height <= 0) return std::nullopt;
    }
    return pixels;
}

Rect LayoutMeasure::InkOf(const Label& label) {
    const float air = 0.05f * label.ShownSize();
    // Negative margins make the rectangle grow: at a text size of 40, by 2 units on each side.
    return Shrunk(label.InkBounds(), -air, -air, -air, -air);
}

Rect LayoutMeasure::InkOf(const Image& image) {
    const Rect whole = image.Rect().LocalRect();
    const Sprite* art = image.Art();
    if (!art || art->Name().find("Icon_") == std::string::npos) return whole;
    const Rect ink = UiIcons::InkOf(*art);
    // The ink is given in fractions of the picture. In a rectangle 100 wide that starts at -50,
    // ink from 0.1 with width 0.8 starts at -40 and is 80 wide.
    return {whole.X + ink.X * whole.Width, whole.Y + ink.Y * whole.Height, ink.Width * whole.Width,
            ink.Height * whole.Height};
}

bool LayoutMeasure::HasInk(const Label& label) { return !label.Text().empty() && !label.Layout().Glyphs().empty(); }

std::string LayoutMeasure::Sample(const Label& label) {
    constexpr std::size_t Longest = 40;
    std::string text = label.Layout().Shown();
    std::ranges::replace(text, '\n', ' ');
    // Counts characters and not bytes, so the cut never splits a letter. The views point into the
    // text, which must stay unchanged until they are joined.
    const std::vector<std::string_view> letters = Unicode::Characters(text);
    if (letters.size() <= Longest) return text;
    return fmt::format("{}...", fmt::join(letters.begin(), letters.begin() + Longest, ""));
}

bool LayoutMeasure::Sides::Any(float tolerance) const { return std::max({Left, Right, Top, Bottom}) > tolerance; }

std::string LayoutMeasure::Sides::Text(float tolerance, float pixelsPerUnit) const {
    std::vector<std::string> parts;
    const auto add = [&](const char* name, float beyond) {
        // The tolerance is compared before the conversion to units: 12 pixels beyond the right
        // edge at 2 pixels per unit read "right 6".
        if (beyond > tolerance) parts.push_back(fmt::format("{} {}", name, Number(beyond / pixelsPerUnit)));
    };
    add("left", Left), add("right", Right), add("top", Top), add("bottom", Bottom);
    return fmt::format("{}", fmt::join(parts, " "));
}

LayoutMeasure::Sides LayoutMeasure::Beyond(const Rect& inner, const Rect& outer) {
    // A side with room to spare is negative. An inner rectangle from 10 to 110 in an outer one
    // from 0 to 100 gives -10 on the left and 10 on the right.
    return {outer.X - inner.X, inner.XMax() - outer.XMax(), inner.YMax() - outer.YMax(), outer.Y - inner.Y};
}

std::optional<LayoutMeasure::MaskShape> LayoutMeasure::ReadMask(std::string_view name) {
    if (!name.starts_with("solid")) return std::nullopt;
    // The word goes first because "round" has an r of its own, which the search below would find.
    name.remove_prefix(name.starts_with("solidround") ? 10 : 5);
    const std::size_t times = name.find('x'), radius = name.find('r');
    if (times == name.npos || radius == name.npos || radius < times) return std::nullopt;
    const std::string_view corners = name.substr(radius + 1);
    const std::size_t slash = corners.find('/');
    const auto width = Parse::Float(name.substr(0, times));
    const auto height = Parse::Float(name.substr(times + 1, radius - times - 1));
    const auto top = Parse::Float(corners.substr(0, slash));
    const auto bottom = slash == corners.npos ? top : Parse::Float(corners.substr(slash + 1));
    if (!width || !height || !top || !bottom) return std::nullopt;
    // No radius may exceed half the height: 100x20r30 gets 10 for both. Without a slash, the
    // bottom takes the radius of the top.
    return MaskShape{{*width, *height}, std::min(*top, *height / 2), std::min(*bottom, *height / 2)};
}
