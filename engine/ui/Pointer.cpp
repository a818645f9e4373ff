/*
 * Run compares each frame's touches and mouse buttons with the presses kept in `state` and turns
 * the differences into handler calls. Press hit-tests the picture and lets Nearest pick a receiver
 * for each kind of event; the pointer remembers them through Move until Release, or until Drop
 * ends the press without a click. Handlers run in the middle of these steps and may call Cancel or
 * Select, so later steps must cope with references that have become empty.
 */
#include "engine/ui/Pointer.h"

#include "engine/app/Display.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Graphic.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

namespace {
// Shortest drag, as a fraction of the picture's shorter side; less is just an unsteady finger.
constexpr float DragThreshold = 0.012f;

// A finger or a mouse button, and the objects that receive its events.
struct Pointer {
    PointerEvent Event;
    // The receivers chosen at the press, and those of hovering. Enterer and Leaver are separate
    // because the handlers for entering and leaving may sit on different objects.
    Ref<SceneObject> Presser, Clicker, Dragger, Enterer, Leaver;
    bool Down = false, Seen = false;
};

constexpr std::size_t MouseButtons = 3;

struct State {
    std::vector<Pointer> Pointers; // the three mouse buttons, then touches; entries of lifted touches are reused
    std::vector<Graphic*> Hits;
    Ref<SceneObject> Selected;
    Vec2 SleepingMouse{0.0f}; // mouse position at the last touch; until it moves, the mouse hovers over nothing
    bool MouseSleeps = false;

    State() {
        Pointers.reserve(16);
        Hits.reserve(32);
        for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle})
            Pointers.emplace_back().Event = {.Id = -1 - static_cast<int>(button), .Button = button};
    }
} state;

const Statics::Entry reset{&Pointers::ResetStatics};

// Hit testing

bool PassGroups(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent())
        if (const auto* group = at->Get<CanvasGroup>(); group && group->IsActive() && !group->CatchesPointers())
            return false;
    return true;
}

bool IsHit(const Graphic& graphic, Vec2 pixel) {
    if (!graphic.CatchesPointers()) return false;
    const Rect area = graphic.Rect().LocalRect();
    const Vec4 padding = graphic.PointerPadding();
    const Vec2 point = graphic.Rect().FromScreen(pixel);
    return Rect{area.X - padding.x, area.Y - padding.y, area.Width + padding.x + padding.z,
                area.Height + padding.y + padding.w}
               .Contains(point)
           && PassGroups(graphic.Object()) && IsWithinClips(graphic.Object(), pixel);
}

// Calls the visitor with every hit graphic, the topmost first, until it returns true.
template <class Visitor> bool VisitHits(Vec2 pixel, Visitor&& visit) {
    // The lists are walked in place, so a visitor must not add or remove graphics. The visitors
    // here only note what was hit; handlers are called after the walk.
    const auto& canvases = Canvas::All();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        if (!(*canvas)->CatchesPointers()) continue;
        const auto& graphics = (*canvas)->Graphics();
        for (auto graphic = graphics.rbegin(); graphic != graphics.rend(); ++graphic)
            if (IsHit(**graphic, pixel) && visit(**graphic)) return true;
    }
    return false;
}

SceneObject* TopAt(Vec2 pixel) {
    SceneObject* top = nullptr;
    VisitHits(pixel, [&top](const Graphic& hit) { return top = &hit.Object(), true; });
    return top;
}

// Finding and calling handlers

template <class Handler> bool Handles(const Component& component) {
    const auto* handler = component.IsActive() ? dynamic_cast<const Handler*>(&component) : nullptr;
    if constexpr (std::is_same_v<Handler, DragHandler>) return handler && handler->WantsDrag();
    return handler != nullptr;
}

// The walk goes on to the root even after a find, because a group further up may discard it. A
// button in a blocked panel gets no click, but a scroll view around the panel can still be
// dragged.
template <class Handler> SceneObject* Nearest(SceneObject* from) {
    SceneObject* found = nullptr;
    for (SceneObject* at = from; at; at = at->Parent()) {
        const auto& parts = at->Components();
        if (!found && std::any_of(parts.begin(), parts.end(), [](const auto& part) { return Handles<Handler>(*part); }))
            found = at;
        // Handlers below a CanvasGroup that is not interactable don't count; those above it do.
        if (const auto* group = at->Get<CanvasGroup>(); group && group->IsActive() && !group->IsInteractable())
            found = nullptr;
    }
    return found;
}

enum class Told { WhenActive, WhenHiddenToo };

// Tells up to eight matching components of the object; further ones are left out. `object` may be
// a pointer's own field that a handler clears, so it is not read once the calls begin. An
// exception is logged and the remaining handlers still get the event.
template <class Handler, class... Args>
void Tell(const Ref<SceneObject>& object, Told told, void (Handler::*what)(Args...),
          const std::decay_t<Args>&... args) {
    if (!object) return;
    // Collect all handlers first, as one may remove itself and others from the object.
    struct Listening {
        Ref<Component> Part;
        Handler* Hears = nullptr;
    };
    std::array<Listening, 8> all;
    std::size_t count = 0;
    for (const auto& component : object->Components())
        if (auto* handler = dynamic_cast<Handler*>(component.get()); handler && count < all.size())
            all[count++] = {component.get(), handler};
    for (const Listening& listening : all) {
        // Empty if an earlier handler destroyed this component or the slot was never filled. Hears
        // may be used only after this check.
        if (!listening.Part) continue;
        if (told == Told::WhenActive ? !listening.Part->IsActive() : !listening.Part->IsEnabled()) continue;
        SceneObject& owner = listening.Part->Object();
        try {
            (listening.Hears->*what)(args...);
        } catch (...) {
            Log::Exception(fmt::format("[Pointer] {}:", owner.Name()));
        }
    }
}

// What happens to a pointer. Any handler may cancel the pointer, which clears its references.

// The mouse hovers only with the entry of its left button; fingers hover while they press.
bool Hovers(const Pointer& pointer) { return pointer.Event.Id >= -1; }
bool IsTouch(const Pointer& pointer) { return pointer.Event.Id >= 0; }

// Moves the pointer onto a new hit, null for nothing, telling the exit before the entry. Moving
// between two children of one button causes no events, as the nearest handlers stay the same.
void Hover(Pointer& pointer, SceneObject* hit) {
    const Ref<SceneObject> enterer = Nearest<EnterHandler>(hit), leaver = Nearest<ExitHandler>(hit);
    if (pointer.Leaver != leaver)
        Tell(std::exchange(pointer.Leaver, leaver), Told::WhenHiddenToo, &ExitHandler::PointerLeft, pointer.Event);
    if (pointer.Enterer != enterer) {
        pointer.Enterer = enterer;
        Tell(enterer, Told::WhenActive, &EnterHandler::PointerEntered, pointer.Event);
    }
}

void ReleasePresser(Pointer& pointer) {
    // Presser is emptied before the call, so a handler that calls Cancel from here does not get a
    // second release.
    Tell(std::exchange(pointer.Presser, nullptr), Told::WhenHiddenToo, &ReleaseHandler::PointerReleased, pointer.Event);
}

// A press that never became a drag gets no DragEnded. Dragging is cleared only after the call, so
// the handler still sees it set in the event.
void EndDrag(Pointer& pointer) {
    const Ref<SceneObject> dragger = std::exchange(pointer.Dragger, nullptr);
    if (pointer.Event.Dragging) Tell(dragger, Told::WhenHiddenToo, &DragHandler::DragEnded, pointer.Event);
    pointer.Event.Dragging = false;
    pointer.Event.Dragged = nullptr;
}

void Forget(Pointer& pointer) {
    EndDrag(pointer);
    pointer.Event.Pressed = nullptr;
    if (IsTouch(pointer)) Hover(pointer, nullptr);
}

// Ends a press and its drag without a click.
void Drop(Pointer& pointer) {
    pointer.Down = false;
    pointer.Clicker = nullptr;
    ReleasePresser(pointer);
    Forget(pointer);
}

void Press(Pointer& pointer, Vec2 position) {
    Drop(pointer); // ends the previous press, in case its release was missed
    const Ref<SceneObject> hit = TopAt(position);
    pointer.Down = true;
    pointer.Event.Position = pointer.Event.PressPosition = position;
    pointer.Event.Delta = Vec2(0.0f);
    pointer.Event.Pressed = hit;
    pointer.Presser = Nearest<PressHandler>(hit.Get());
    if (!pointer.Presser) pointer.Presser = Nearest<ReleaseHandler>(hit.Get());
    pointer.Clicker = Nearest<ClickHandler>(hit.Get());
    pointer.Dragger = Nearest<DragHandler>(hit.Get());
    // Comes before the calls below, so a handler that selects its own object in PointerPressed
    // does not lose the keyboard again.
    if (state.Selected && state.Selected != Nearest<FocusHandler>(hit.Get())) Pointers::Select(nullptr);
    if (Hovers(pointer)) Hover(pointer, hit.Get());
    Tell(pointer.Dragger, Told::WhenActive, &DragHandler::DragMayBegin, pointer.Event);
    Tell(pointer.Presser, Told::WhenActive, &PressHandler::PointerPressed, pointer.Event);
}

void BeginDrag(Pointer& pointer) {
    pointer.Event.Dragging = true;
    pointer.Event.Dragged = pointer.Dragger;
    // When another object takes over the drag, the click is lost and the presser gets its release
    // now, not when the finger lifts. An object that is dragged itself keeps both.
    if (pointer.Clicker != pointer.Dragger) pointer.Clicker = nullptr;
    if (pointer.Presser != pointer.Dragger) {
        ReleasePresser(pointer);
        if (IsTouch(pointer)) Hover(pointer, nullptr);
    }
    Tell(pointer.Dragger, Told::WhenActive, &DragHandler::DragBegan, pointer.Event);
}

void Move(Pointer& pointer, Vec2 position) {
    pointer.Event.Delta = position - pointer.Event.Position;
    pointer.Event.Position = position;
    if (!pointer.Down || !pointer.Dragger) return;
    // On a picture of 1920 x 1080 pixels the threshold is 0.012 * 1080 = 12.96 pixels. A first
    // move of 20 pixels begins the drag, with a Delta of 20 - 12.96 = 7.04.
    const float threshold = DragThreshold * static_cast<float>(std::min(Display::Width(), Display::Height()));
    const Vec2 way = position - pointer.Event.PressPosition;
    if (!pointer.Event.Dragging && glm::length(way) > threshold) {
        // Movement beyond the threshold is part of the drag, however few frames it took.
        pointer.Event.Delta = way - way * (threshold / glm::length(way));
        BeginDrag(pointer);
    }
    // DragBegan may have cancelled the pointer, so Dragging is checked again.
    if (pointer.Event.Dragging && pointer.Event.Delta != Vec2(0.0f))
        Tell(pointer.Dragger, Told::WhenActive, &DragHandler::Dragged, pointer.Event);
}

void Release(Pointer& pointer) {
    if (!std::exchange(pointer.Down, false)) return;
    if (pointer.Clicker != Nearest<ClickHandler>(TopAt(pointer.Event.Position))) pointer.Clicker = nullptr;
    // The release must come before the click: a PointerReleased that cancels the pointer empties
    // Clicker and so prevents the click.
    ReleasePresser(pointer);
    Tell(std::exchange(pointer.Clicker, nullptr), Told::WhenActive, &ClickHandler::PointerClicked, pointer.Event);
    Forget(pointer);
}

// Ends what objects that became inactive still hold. Each role is ended on its own, so a hidden
// button loses its press while a visible scroll view around it keeps the drag. References to
// destroyed objects are empty and are skipped.
void LeaveHidden(Pointer& pointer) {
    const auto hidden = [](const Ref<SceneObject>& object) { return object && !object->IsActive(); };
    if (hidden(pointer.Clicker)) pointer.Clicker = nullptr;
    if (hidden(pointer.Presser)) ReleasePresser(pointer);
    if (hidden(pointer.Dragger)) EndDrag(pointer);
    if (hidden(pointer.Leaver) || hidden(pointer.Enterer)) Hover(pointer, nullptr);
}

// Reading this frame's input

void RunTouch(const Touch& touch) {
    const auto find = [&](auto&& fits) {
        return std::find_if(state.Pointers.begin() + MouseButtons, state.Pointers.end(), fits);
    };
    auto pointer = find([&](const Pointer& at) { return at.Down && at.Event.Id == touch.Id; });
    if (touch.Pressed) {
        // An entry with the same id is still down because its release was missed, and Press ends
        // that old press. Otherwise take a free entry, and grow the list only if there is none.
        if (pointer == state.Pointers.end()) pointer = find([](const Pointer& at) { return !at.Down; });
        if (pointer == state.Pointers.end()) pointer = state.Pointers.emplace(pointer);
        pointer->Event.Id = touch.Id;
        // Pressing at the start and then moving to the current position lets a finger that landed
        // and travelled within one frame still drag. If it also lifted, the whole tap happens in
        // this call.
        Press(*pointer, touch.Start);
    }
    if (pointer == state.Pointers.end()) return; // the touch's press was cancelled
    pointer->Seen = true;
    Move(*pointer, touch.Position);
    if (touch.Released) Release(*pointer);
}

void RunMouse(Pointer& pointer) {
    const MouseButtonState button = Input::Mouse(pointer.Event.Button);
    const auto release = [&] {
        Move(pointer, button.ReleasePosition);
        Release(pointer);
    };
    // A slow frame may contain the end of one press and all of the next.
    if (pointer.Down && button.Released) release();
    if (button.Pressed) Press(pointer, button.PressPosition);
    // A press that is no longer held either ended in this frame or its release was missed; the
    // latter gives no click.
    if (pointer.Down && !button.Held) button.Released ? release() : Drop(pointer);
    Move(pointer, Input::MousePosition());
}

void LayMouseToSleep() {
    for (std::size_t index = 0; index < MouseButtons; ++index) {
        Drop(state.Pointers[index]);
        Hover(state.Pointers[index], nullptr);
    }
    state.MouseSleeps = true;
    // Recorded anew in each frame with touches, so a mouse position that follows the finger does
    // not count as movement.
    state.SleepingMouse = Input::MousePosition();
}
} // namespace

const std::vector<Graphic*>& Pointers::HitAll(Vec2 pixel) {
    state.Hits.clear();
    VisitHits(pixel, [](Graphic& hit) { return state.Hits.push_back(&hit), false; });
    return state.Hits;
}

bool Pointers::IsOverUi(Vec2 pixel) { return TopAt(pixel) != nullptr; }

void Pointers::Run() {
    for (Pointer& pointer : state.Pointers) {
        LeaveHidden(pointer);
        pointer.Seen = false;
    }
    const bool interrupted = Input::Interrupted();
    if (interrupted) Cancel();

    const auto& touches = Input::Touches();
    // Each touch is copied and found by index, so no reference into the list is held while
    // handlers run. After an interruption, touches that are no longer held are skipped, and held
    // ones need a new press because Cancel dropped the old.
    for (std::size_t index = 0; index < touches.size(); ++index)
        if (const Touch touch = touches[index]; touch.Held || !interrupted) RunTouch(touch);
    for (Pointer& pointer : state.Pointers)
        if (IsTouch(pointer) && !pointer.Seen) Drop(pointer);

    // Many devices report a touch as a mouse too, so ignore the mouse while there are touches.
    if (!touches.empty()) return LayMouseToSleep();
    Pointer& mouse = state.Pointers.front();
    for (std::size_t index = 0; index < MouseButtons; ++index)
        if (!interrupted) RunMouse(state.Pointers[index]);
    if (Input::MousePosition() != state.SleepingMouse || mouse.Down) state.MouseSleeps = false;
    Ref<SceneObject> hit = state.MouseSleeps ? nullptr : TopAt(mouse.Event.Position);
    Hover(mouse, hit.Get());
    if (Input::Wheel() == Vec2(0.0f)) return;
    // The wheel goes into a copy, so Wheel stays zero in the mouse's other events. The hit is
    // looked up again because hover handlers may have changed what lies there.
    PointerEvent event = mouse.Event;
    event.Wheel = Input::Wheel();
    Tell(Ref(Nearest<WheelHandler>(TopAt(event.Position))), Told::WhenActive, &WheelHandler::WheelTurned, event);
}

void Pointers::Cancel() {
    for (Pointer& pointer : state.Pointers) Drop(pointer);
}

SceneObject* Pointers::Selected() { return state.Selected.Get(); }

void Pointers::Select(Ref<SceneObject> object) {
    if (object && !object->IsActive()) object = nullptr;
    if (object == state.Selected) return;
    Tell(std::exchange(state.Selected, object), Told::WhenHiddenToo, &FocusHandler::FocusLost);
    // FocusLost may have selected something else. Then `object` does not have the keyboard and
    // must not be told that it gained it.
    if (state.Selected == object) Tell(object, Told::WhenActive, &FocusHandler::FocusGained);
}

void Pointers::ResetStatics() { state = State(); }
