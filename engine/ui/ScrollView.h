#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// Moves a content that is larger than its viewport: a finger drags it, a flick sends it gliding, the wheel
// turns it. It sits on an object that catches pointers, with the viewport somewhere below and the content as
// the viewport's child. A content smaller than the viewport rests where its pivot says: (0.5, 1) at the top.
class ScrollView final : public Component, public DragHandler, public WheelHandler {
public:
    void SetParts(RectTransform& contentRect, RectTransform& viewportRect);
    RectTransform* Content() const { return content.Get(); }
    RectTransform* Viewport() const { return viewport.Get(); }

    bool Horizontal = true, Vertical = true;
    bool Elastic = true;           // gives way beyond the ends and springs back; else it stops dead there
    float Elasticity = 0.1f;       // seconds that the way back takes, roughly
    bool Inertia = true;           // glides on when it is let go
    float Deceleration = 0.135f;   // share of the speed that is left after a second
    float WheelSensitivity = 1.0f; // units per notch

    // 0 shows the left or lower end, 1 the right or upper one; outside of that while it is stretched.
    float HorizontalPosition() const { return Position(0); }
    float VerticalPosition() const { return Position(1); }
    void SetHorizontalPosition(float share) { SetPosition(0, share); }
    void SetVerticalPosition(float share) { SetPosition(1, share); }

    Vec2 Velocity() const { return velocity; } // of the content, units a second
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
        Vec2 Hidden{0.0f}; // how much longer the content is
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
    Vec2 turning{0.0f};        // what the wheel still has to move
    std::optional<int> finger; // the pointer that drags; others wait until it lifts
    bool letGo = false;        // it lifted in this frame
    Vec2 pulled{0.0f};         // where the content would be if its ends did not hold back
    Vec2 before{0.0f};         // where it was in the frame before
};
