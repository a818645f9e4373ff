#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/input/Input.h"

#include <vector>

class Graphic;
class SceneObject;

// Touch and mouse events for canvas objects. A component receives them by deriving from the handler interfaces below.
// Each kind of event goes to the nearest object with a handler for it, starting at the topmost hit object and going up
// through its parents. All active handlers of that object are called.
//
// Whatever begins also ends: a handler that was pressed, entered or dragged is told of the release, the exit or the end
// of the drag. This holds even if it was hidden meanwhile (then without a click) or all input was cancelled. Only
// handlers that are destroyed or disabled themselves are not told.
struct PointerEvent {
    int Id = -1;                            // a touch's id, or -1, -2, -3 for the left, right and middle mouse button
    MouseButton Button = MouseButton::Left; // the mouse button; a touch counts as the left one
    // In pixels: current position, position of the press, latest movement.
    Vec2 Position{0.0f}, PressPosition{0.0f}, Delta{0.0f};
    Vec2 Wheel{0.0f};
    Ref<SceneObject> Pressed; // the object that was hit by the press, before the search for a handler
    Ref<SceneObject> Dragged; // the object that handles the drag
    bool Dragging = false;

    // The primary button: a touch or the left mouse button.
    bool IsPrimary() const { return Button == MouseButton::Left; }
};

struct PressHandler {
    virtual ~PressHandler() = default;
    virtual void PointerPressed(const PointerEvent&) = 0;
};
// Called on the object that got the press, wherever the finger lifts.
struct ReleaseHandler {
    virtual ~ReleaseHandler() = default;
    virtual void PointerReleased(const PointerEvent&) = 0;
};
// The mouse enters an object when it moves over it. A touch enters the object it presses, and leaves it when it lifts
// or when another object takes over the drag.
struct EnterHandler {
    virtual ~EnterHandler() = default;
    virtual void PointerEntered(const PointerEvent&) = 0;
};
struct ExitHandler {
    virtual ~ExitHandler() = default;
    virtual void PointerLeft(const PointerEvent&) = 0;
};
// Called when press and release hit the same click handler, unless another object took over the drag in between. An
// object that is dragged itself gets the click before the end of its drag.
struct ClickHandler {
    virtual ~ClickHandler() = default;
    virtual void PointerClicked(const PointerEvent&) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    // Asked at the press; if false, the next drag handler above is asked.
    virtual bool WantsDrag() const { return true; }
    virtual void DragMayBegin(const PointerEvent&) {} // called for a press that has not moved yet
    virtual void DragBegan(const PointerEvent&) {}
    virtual void Dragged(const PointerEvent&) = 0;
    virtual void DragEnded(const PointerEvent&) {}
};
struct WheelHandler {
    virtual ~WheelHandler() = default;
    virtual void WheelTurned(const PointerEvent&) = 0;
};

// Events of the object that has the keyboard. Only one object has it at a time, and pressing anything else takes it
// away.
struct FocusHandler {
    virtual ~FocusHandler() = default;
    virtual void FocusGained() = 0;
    virtual void FocusLost() = 0;
};

namespace Pointers {
// All graphics hit at a pixel, the topmost first. The next call reuses the list.
const std::vector<Graphic*>& HitAll(Vec2 pixel);
bool IsOverUi(Vec2 pixel);

// Turns this frame's input into events. Called by the frame loop before Update.
void Run();
// Ends every press and drag without a click. Fingers and buttons that are still down do nothing until pressed again.
void Cancel();

// The object that has the keyboard. Selecting null or an inactive object takes it away from everyone.
SceneObject* Selected();
void Select(Ref<SceneObject> object);
void ResetStatics();
} // namespace Pointers
