#include "engine/ui/ScrollView.h"

#include "engine/base/Clock.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float SpeedMemory = 0.04f; // seconds over which the finger's speed is averaged
constexpr float WheelTime = 0.05f;   // seconds in which most of a wheel notch is scrolled
constexpr float Give = 0.55f;        // fraction of the finger's movement that the content follows just past an end
constexpr float StillWay = 0.1f;     // distance in layout units that is too small to be seen
constexpr float StillSpeed = 2.0f;   // speed in layout units per second that is too slow to be seen
constexpr float Never = 1e9f;        // a time in seconds that is never reached

// Displayed distance for content pulled past an end: it grows ever more slowly and never exceeds the view's length.
float Stretch(float past, float view) { return view > 0 ? past * Give * view / (std::abs(past) * Give + view) : 0; }
float Unstretch(float shown, float view) {
    const float room = view - std::abs(shown);
    return room > 0 ? shown * view / (Give * room) : shown;
}
} // namespace

void ScrollView::SetParts(RectTransform& contentRect, RectTransform& viewportRect) {
    content = contentRect;
    viewport = viewportRect;
    Stop();
}

ScrollView::Layout ScrollView::Measure() const {
    if (!content || !viewport) return {};
    const Vec2 view = viewport->Size(), pivot = content->Pivot(), size = content->Size() * content->Scale();
    const Vec2 anchor = content->AnchorMin() + (content->AnchorMax() - content->AnchorMin()) * pivot;
    const Vec2 corner = anchor * view + content->Position() - size * pivot;
    const Vec2 spare = glm::max(view - size, Vec2(0.0f));
    return {view, glm::max(size - view, Vec2(0.0f)), corner - spare * pivot};
}

void ScrollView::Move(Vec2 by) {
    if (content && by != Vec2(0.0f)) content->SetPosition(content->Position() + by);
}

float ScrollView::Position(int axis) const {
    const Layout layout = Measure();
    if (layout.Hidden[axis] > 0) return -layout.At[axis] / layout.Hidden[axis];
    return content ? content->Pivot()[axis] : 0;
}

void ScrollView::SetPosition(int axis, float share) {
    const Layout layout = Measure();
    if (layout.Hidden[axis] <= 0 || !std::isfinite(share)) return;
    Vec2 by{0.0f};
    by[axis] = -share * layout.Hidden[axis] - layout.At[axis];
    Move(by);
    turning[axis] = 0;
    pulled += by;
    before += by;
}

void ScrollView::Stop() {
    velocity = turning = Vec2(0.0f);
    finger.reset();
    letGo = false;
}

void ScrollView::Disabled() { Stop(); }

void ScrollView::DragMayBegin(const PointerEvent& event) {
    if (event.IsPrimary() && !IsDragged()) Stop();
}

void ScrollView::DragBegan(const PointerEvent& event) {
    if (!event.IsPrimary() || IsDragged()) return;
    Stop();
    finger = event.Id;
    const Layout layout = Measure();
    before = pulled = layout.At;
    for (const int axis : {0, 1}) {
        const float end = Clamp(layout.At[axis], -layout.Hidden[axis], 0);
        pulled[axis] = end + Unstretch(layout.At[axis] - end, layout.View[axis]);
    }
}

void ScrollView::Dragged(const PointerEvent& event) {
    if (!viewport) return;
    if (!finger) DragBegan(event); // the finger that dragged before has lifted: begin a new drag
    if (finger != event.Id) return;
    const Vec2 moved = viewport->FromScreen(event.Position) - viewport->FromScreen(event.Position - event.Delta);
    if (!std::isfinite(moved.x + moved.y)) return; // the viewport is scaled to zero
    const Layout layout = Measure();
    Vec2 by{0.0f};
    for (const int axis : {0, 1}) {
        if (!Scrolls(axis)) continue;
        pulled[axis] += moved[axis];
        const float end = Clamp(pulled[axis], -layout.Hidden[axis], 0);
        const float past = Elastic ? Stretch(pulled[axis] - end, layout.View[axis]) : 0;
        by[axis] = end + past - layout.At[axis];
    }
    Move(by);
}

void ScrollView::DragEnded(const PointerEvent& event) { letGo |= finger == event.Id; }

void ScrollView::WheelTurned(const PointerEvent& event) {
    // Turning the wheel up scrolls to the top, or to the left when there is no vertical scrolling.
    const float sideways = event.Wheel.x != 0 || Vertical ? event.Wheel.x : -event.Wheel.y;
    velocity = Vec2(0.0f);
    if (Horizontal) turning.x -= sideways * WheelSensitivity;
    if (Vertical) turning.y -= event.Wheel.y * WheelSensitivity;
}

// Moves the released content. Exact for any frame length: coasting, reaching an end and springing back have formulas.
void ScrollView::Glide(float& at, float& speed, float hidden, float seconds) const {
    const float fade = std::log(Clamp(Deceleration, 1e-4f, 0.9999f)); // decay rate of the speed, per second
    const float pull = 2.0f / std::max(Elasticity, 1e-3f);
    for (int part = 0; part < 3 && seconds > 0; ++part) {
        const float end = Clamp(at, -hidden, 0);
        const float past = at - end;
        const bool leaves = (at >= 0 && speed > 0) || (at <= -hidden && speed < 0);
        if (past == 0 && !leaves) {
            if (speed == 0) return;
            const float target = speed > 0 ? 0 : -hidden;
            // Fraction of the speed that is left when the content arrives at its end.
            const float left = 1 + (target - at) * fade / speed;
            const float arrival = left > 0 ? std::log(left) / fade : Never;
            const float time = std::min(arrival, seconds);
            at = arrival <= seconds ? target : at + speed * (std::exp(fade * time) - 1) / fade;
            speed *= std::exp(fade * time);
            seconds -= time;
        } else if (!Elastic) {
            at = end;
            speed = 0;
            return;
        } else {
            // Beyond an end, the content is pulled back as fast as possible without swinging, until it may coast again.
            const float push = speed + pull * past;
            const float crossing = past * push < 0 ? -past / push : Never;
            const float time = std::min(crossing, seconds);
            const float calm = std::exp(-pull * time);
            at = crossing <= seconds ? end : end + (past + push * time) * calm;
            speed = (speed - pull * push * time) * calm;
            seconds -= time;
        }
    }
    if (std::abs(speed) < StillSpeed) speed = 0;
}

void ScrollView::LateUpdate() {
    const float seconds = Clock::UnscaledDelta();
    if (!content || !viewport || seconds <= 0) return;
    const Layout layout = Measure();
    if (finger) {
        const float fresh = 1 - std::exp(-seconds / SpeedMemory);
        velocity += ((layout.At - before) / seconds - velocity) * fresh;
        before = layout.At;
        if (!letGo) return;
        finger.reset();
        letGo = false;
        if (!Inertia) velocity = Vec2(0.0f);
        return;
    }
    Vec2 at = layout.At;
    for (const int axis : {0, 1}) {
        if (!Scrolls(axis)) continue;
        if (turning[axis] != 0) {
            const float low = -layout.Hidden[axis];
            turning[axis] =
                Clamp(at[axis] + turning[axis], std::min(low, at[axis]), std::max(0.0f, at[axis])) - at[axis];
            const float step = std::abs(turning[axis]) < StillWay
                                   ? turning[axis]
                                   : turning[axis] * (1 - std::exp(-seconds / WheelTime));
            turning[axis] -= step;
            at[axis] += step;
        }
        Glide(at[axis], velocity[axis], layout.Hidden[axis], seconds);
        const float end = Clamp(at[axis], -layout.Hidden[axis], 0);
        if (velocity[axis] == 0 && std::abs(at[axis] - end) < StillWay) at[axis] = end;
    }
    // Ignore rounding errors, which would redraw the canvas.
    if (glm::distance(at, layout.At) > 1e-3f) Move(at - layout.At);
}
