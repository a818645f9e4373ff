/*
 * Computes each rectangle's size and its transform to screen pixels on demand and caches them.
 * Setters and hierarchy changes only mark rectangles stale and raise `changes`. The getters call
 * Resolve, which first brings the rectangle above up to date and then recomputes if this one is
 * stale or the upper one has a new version. Link caches the parent and the canvas, and runs again
 * after the hierarchy changed.
 */
#include "engine/ui/RectTransform.h"

#include "engine/app/Display.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

namespace {
// Increases with every change of any rectangle. A rectangle that was up to date at the current count still is. So
// checking a whole canvas only compares numbers, and a change costs the same however many rectangles lie below it.
std::uint32_t changes = 1;
int pictureWidth = 0, pictureHeight = 0;

std::uint32_t ChangeCount() {
    if (const int width = Display::Width(), height = Display::Height();
        width != pictureWidth || height != pictureHeight) {
        pictureWidth = width;
        pictureHeight = height;
        ++changes;
    }
    return changes;
}

// Multiplies two 2D transforms with the columns x axis, y axis and origin. The inner one is applied first.
glm::mat3x2 Chain(const glm::mat3x2& outer, const glm::mat3x2& inner) {
    return {outer[0] * inner[0].x + outer[1] * inner[0].y, outer[0] * inner[1].x + outer[1] * inner[1].y,
            outer[0] * inner[2].x + outer[1] * inner[2].y + outer[2]};
}

// Keeps only the x and y parts of the turned axes. An object turned by 60 degrees about its y axis
// thus appears half as wide, as cos 60° = 0.5.
glm::mat3x2 FlatPlace(const SceneObject& object) {
    const glm::mat3 turn = glm::mat3_cast(object.Rotation());
    return {Vec2(turn[0]) * object.Scale().x, Vec2(turn[1]) * object.Scale().y, Vec2(object.Position())};
}
} // namespace

// Rectangles below may have linked past this object to one higher up, so they must search again.
RectTransform::RectTransform() { Unlink(Object()); }

RectTransform& RectTransform::Create(std::string name, RectTransform& parent) {
    return Create(std::move(name), &parent.Object());
}

RectTransform& RectTransform::Create(std::string name, SceneObject* parent) {
    return SceneObject::Create(std::move(name), parent).Add<RectTransform>();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    Set(anchorMin, min);
    Set(anchorMax, max);
}

// Offsets are the distances of the corners from their anchors. With min 10, max -10 and pivot 0.5,
// sizeDelta is -20 and position 10 - 20 * 0.5 = 0.
void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    Set(sizeDelta, max - min);
    Set(position, min + (max - min) * pivot);
}

// Holds for the parent's present size only. In a parent 200 wide with anchors 0 and 1, a wanted
// width of 150 stores -50; if the parent grows to 300, the width becomes 250.
void RectTransform::SetSize(Vec2 wanted) {
    const RectTransform* around = ParentRect();
    Set(sizeDelta, around ? wanted - around->Size() * (anchorMax - anchorMin) : wanted);
}

void RectTransform::Changed() {
    ++changes;
    stale = true;
    if (!IsActive()) return;
    if (Canvas* canvas = Root()) canvas->Changed();
}

void RectTransform::Unlink(const SceneObject& below) {
    for (int index = 0; index < below.ChildCount(); ++index) {
        const SceneObject& child = below.Child(index);
        if (const RectTransform* rect = child.Get<RectTransform>()) {
            rect->linked = false;
            rect->stale = true;
        }
        Unlink(child);
    }
    ++changes;
}

// Rectangles below keep a plain pointer to this one, so they must drop it now.
void RectTransform::Destroyed() { Unlink(Object()); }

void RectTransform::HierarchyChanged() {
    // The old canvas must be told before Root links again and overwrites `root`.
    if (linked && root) root->Changed(true);
    linked = false;
    stale = true;
    ++changes;
    if (Canvas* canvas = Root(); canvas && IsActive()) canvas->Changed(true);
}

void RectTransform::Link() const {
    linked = true;
    parent = nullptr;
    root = nullptr;
    hangsFree = false;
    for (const SceneObject* above = Object().Parent(); above; above = above->Parent()) {
        if (const RectTransform* rect = above->Get<RectTransform>()) {
            if (above == Object().Parent()) parent = const_cast<RectTransform*>(rect);
            // Root links the upper rectangle if needed, so its hangsFree may be read only after
            // this call.
            root = rect->Root();
            hangsFree |= rect->hangsFree;
            break;
        }
        hangsFree = true;
    }
    if (root) return;
    root = Object().Get<Canvas>();
    if (root) hangsFree = false; // a canvas fills the picture, wherever its object stands
}

RectTransform* RectTransform::ParentRect() const {
    if (!linked) Link();
    return parent;
}

Canvas* RectTransform::Root() const {
    if (!linked) Link();
    return root;
}

std::uint32_t RectTransform::Version() const {
    Resolve();
    return version;
}

bool RectTransform::HangsFree() const {
    if (!linked) Link();
    return hangsFree;
}

void RectTransform::Resolve() const {
    const std::uint32_t now = ChangeCount();
    if (!linked) Link();
    // Moves of plain objects show in PlaceVersion and not in `changes`, so a rectangle below one
    // is checked at each call.
    if (checkedAt == now && !hangsFree) return;
    checkedAt = now;

    if (root && &root->Rect() == this) {
        const Vec2 picture(pictureWidth, pictureHeight);
        const float unit = root->PixelsPerUnit();
        // With a picture of 1920 x 1080, 2 pixels per unit and pivot 0.5, the size is 960 x 540
        // and the origin lies at pixel (960, 540).
        const glm::mat3x2 wanted{Vec2(unit, 0), Vec2(0, unit), picture * pivot};
        if (!stale && wanted == toScreen && size == picture / unit) return;
        stale = false;
        size = picture / unit;
        toScreen = wanted;
        ++version;
        return;
    }

    // Objects without a rectangle apply their own transform, up to the next object that has a rectangle.
    const RectTransform* above = parent;
    glm::mat3x2 base{1.0f};
    if (above) {
        above->Resolve();
    } else if (const SceneObject* plain = Object().Parent()) {
        for (; plain && !above; plain = plain->Parent()) {
            above = plain->Get<RectTransform>();
            if (!above) base = Chain(FlatPlace(*plain), base);
        }
        if (above) above->Resolve();
        if (const std::uint32_t place = Object().Parent()->PlaceVersion(); place != placeVersion) {
            placeVersion = place;
            stale = true;
        }
    }
    if (!stale && (!above || above->version == parentVersion)) return;
    stale = false;
    parentVersion = above ? above->version : 0;
    ++version;

    Vec2 middle = position;
    size = sizeDelta;
    if (parent) {
        // For a parent 200 wide, anchors 0.25 and 0.75, sizeDelta 10, position 0 and both pivots
        // 0.5, spread is 100, the width 110 and the middle -0.25 * 200 + 100 * 0.5 = 0.
        const Vec2 spread = (anchorMax - anchorMin) * parent->size;
        size += spread;
        middle += (anchorMin - parent->pivot) * parent->size + spread * pivot;
    }
    const float angle = Radians(rotation);
    const Vec2 turn = rotation == 0 ? Vec2(1, 0) : Vec2(std::cos(angle), std::sin(angle));
    toScreen = Chain(base, {turn * scale.x, Vec2(-turn.y, turn.x) * scale.y, middle});
    if (above) toScreen = Chain(above->toScreen, toScreen);
}

Vec2 RectTransform::Size() const {
    Resolve();
    return size;
}

Rect RectTransform::LocalRect() const {
    Resolve();
    return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

const glm::mat3x2& RectTransform::ToScreen() const {
    Resolve();
    return toScreen;
}

Vec2 RectTransform::ToScreen(Vec2 local) const {
    Resolve();
    return toScreen[0] * local.x + toScreen[1] * local.y + toScreen[2];
}

Vec2 RectTransform::FromScreen(Vec2 pixel) const {
    Resolve();
    const Vec2 x = toScreen[0], y = toScreen[1], away = pixel - toScreen[2];
    const float area = x.x * y.y - x.y * y.x;
    // A rectangle squashed to a line or point has no inverse. The faraway result keeps it from
    // being hit.
    if (std::abs(area) < 1e-12f) return Vec2(1e9f);
    return Vec2(away.x * y.y - away.y * y.x, away.y * x.x - away.x * x.y) / area;
}

Rect RectTransform::ScreenRect(const Rect& local) const {
    Resolve();
    // The negative parts of both edges move the low corner, the positive parts the high one. A 100
    // x 50 area turned by 90 degrees at scale 1 has the edges (0, 100) and (-50, 0), so it spans
    // 50 x 100 pixels.
    const Vec2 corner = ToScreen(local.Min()), right = toScreen[0] * local.Width, up = toScreen[1] * local.Height;
    const Vec2 low = corner + glm::min(right, Vec2(0.0f)) + glm::min(up, Vec2(0.0f));
    const Vec2 high = corner + glm::max(right, Vec2(0.0f)) + glm::max(up, Vec2(0.0f));
    return Rect::FromCorners(low, high);
}
