#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/input/Input.h"

#include <vector>

class Graphic;
class SceneObject;

// What a pointer does to canvas objects. A component takes part by deriving from the interfaces below;
// each kind of event finds its own nearest handler, from the topmost hit upward. All active handlers of
// that object are told.
//
// What began also ends: whoever was pressed, entered or dragged hears of the release, the leaving and the
// end of the drag, even when he was hidden meanwhile (then without a click) or all input was dropped.
// Only what is destroyed or switched off itself hears nothing more.
struct PointerEvent {
    int Id = -1;                            // a touch's id, or -1, -2, -3 for the left, right and middle mouse button
    MouseButton Button = MouseButton::Left; // a touch counts as left
    Vec2 Position{0.0f}, PressPosition{0.0f}, Delta{0.0f}; // pixels
    Vec2 Wheel{0.0f};
    Ref<SceneObject> Pressed; // what the press hit, before it looked for a handler
    Ref<SceneObject> Dragged; // who has the drag
    bool Dragging = false;

    // The primary button: a touch or the left mouse button.
    bool IsPrimary() const { return Button == MouseButton::Left; }
};

struct PressHandler {
    virtual ~PressHandler() = default;
    virtual void PointerPressed(const PointerEvent&) = 0;
};
// Goes to whoever got the press, wherever the finger lifts.
struct ReleaseHandler {
    virtual ~ReleaseHandler() = default;
    virtual void PointerReleased(const PointerEvent&) = 0;
};
// The mouse enters what it comes to lie on; a touch enters what it presses and leaves it when it lifts or
// when another takes the drag.
struct EnterHandler {
    virtual ~EnterHandler() = default;
    virtual void PointerEntered(const PointerEvent&) = 0;
};
struct ExitHandler {
    virtual ~ExitHandler() = default;
    virtual void PointerLeft(const PointerEvent&) = 0;
};
// Press and release on the same click handler, and no drag taken by another in between. Who is dragged
// himself hears of the click before his drag ends.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void PointerClicked(const PointerEvent&) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    virtual bool WantsDrag() const { return true; }   // asked at the press; else it goes to the next one upward
    virtual void DragMayBegin(const PointerEvent&) {} // a press below it that has not moved yet
    virtual void DragBegan(const PointerEvent&) {}
    virtual void Dragged(const PointerEvent&) = 0;
    virtual void DragEnded(const PointerEvent&) {}
};
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual void WheelTurned(const PointerEvent&) = 0;
};

// One object at a time has the keyboard. A press on anything else takes it away.
struct FocusHandler {
    virtual ~FocusHandler() = default;
    virtual void FocusGained() = 0;
    virtual void FocusLost() = 0;
};

namespace Pointers {
// Everything hit at a pixel, the topmost first. The list is reused by the next call.
const std::vector<Graphic*>& HitAll(Vec2 pixel);
bool IsOverUi(Vec2 pixel);

// Turns this frame's input into events. The frame loop calls it before Update.
void Run();
// Drops every press and drag without a click. What is held stays without effect until it is pressed anew.
void Cancel();

// Who has the keyboard. Selecting none, or what is not active, takes it from everyone.
SceneObject* Selected();
void Select(Ref<SceneObject> object);
void ResetStatics();
} // namespace Pointers
