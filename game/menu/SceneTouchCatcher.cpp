#include "game/menu/SceneTouchCatcher.h"

#include "game/ui/Ui.h"

SceneTouchCatcher& SceneTouchCatcher::Create(RectTransform& parent) {
    RectTransform& rect = Ui::CreateRect("SceneTouch", parent, {});
    Ui::Stretch(rect);
    Ui::CatchPointers(rect, 0);
    return rect.Object().Add<SceneTouchCatcher>();
}

// A drag also sends a click, just before it ends. That one is ignored.
void SceneTouchCatcher::PointerClicked(const PointerEvent& event) {
    if (!dragging && Tapped) Tapped(event.Position);
}

void SceneTouchCatcher::Dragged(const PointerEvent& event) {
    if (DraggedBy) DraggedBy(event.Delta.x);
}

void SceneTouchCatcher::DragEnded(const PointerEvent&) {
    dragging = false;
    if (DragDone) DragDone();
}
