#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// Scrolls content that is larger than its viewport, by drag, flick or mouse wheel. Its object must receive touches; the
// viewport lies somewhere below it, and the content is a child of the viewport. Content smaller than the viewport is
// aligned by its pivot: (0.5, 1) puts it at the top.
class ScrollView final : public Component, public DragHandler, public WheelHandler {
public:
    void SetParts(RectTransform& contentRect, RectTransform& viewportRect);
    RectTransform* Content() const { return content.Get(); }
    RectTransform* Viewport() const { return viewport.Get(); }

    bool Horizontal = true, Vertical = true;
    bool Elastic = true;           // whether the content can be pulled past its ends and springs back
    float Elasticity = 0.1f;       // seconds that the content takes to spring back, roughly
    bool Inertia = true;           // whether the content keeps gliding when it is released
    float Deceleration = 0.135f;   // fraction of the gliding speed that is left after a second
    float WheelSensitivity = 1.0f; // layout units scrolled per notch of the wheel

    // The scroll position: 0 shows the left or lower end, 1 the right or upper one. Values beyond mean that the content
    // is stretched past an end.
    float HorizontalPosition() const { return Position(0); }
    float VerticalPosition() const { return Position(1); }
    void SetHorizontalPosition(float share) { SetPosition(0, share); }
    void SetVerticalPosition(float share) { SetPosition(1, share); }

    Vec2 Velocity() const { return velocity; } // speed of the content in layout units per second
    void SetVelocity(Vec2 value) { velocity = value; }
    bool IsDragged() const { return finger && !letGo; }

    void LateUpdate() override;
    void Disabled() override;
    void DragMayBegin(const PointerEvent& event) override;
    void DragBegan(const PointerEvent& event) override;
    void Dragged(const PointerEvent& event) override;
    void DragEnded(const PointerEvent& event) override;
    void WheelTurned(const PointerEvent& event) override;

private:
    struct Layout {
        Vec2 View{0.0f};   // the viewport's size
        Vec2 Hidden{0.0f}; // how much longer the content is than the view
        Vec2 At{0.0f};     // the content's lower left corner in the viewport: from -Hidden to 0 when at rest
    };
    Layout Measure() const;
    bool Scrolls(int axis) const { return axis == 0 ? Horizontal : Vertical; }
    float Position(int axis) const;
    void SetPosition(int axis, float share);
    void Move(Vec2 by);
    void Stop();
    void Glide(float& at, float& speed, float hidden, float seconds) const;

    Ref<RectTransform> content, viewport;
    Vec2 velocity{0.0f};
    Vec2 turning{0.0f};        // distance that the content still has to scroll for the mouse wheel
    std::optional<int> finger; // the finger or mouse button that drags; others are ignored until it lifts
    bool letGo = false;        // true when the finger lifted in this frame
    Vec2 pulled{0.0f};         // where the content would be if it did not resist being pulled past its ends
    Vec2 before{0.0f};         // where the content was in the last frame
};
