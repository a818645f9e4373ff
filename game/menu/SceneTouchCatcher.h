#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

#include <functional>

class RectTransform;

// Lies under all controls of the home screen: taps and sideways drags that hit none go to the island behind.
class SceneTouchCatcher final : public Component, public ClickHandler, public DragHandler {
public:
    static SceneTouchCatcher& Create(RectTransform& parent);

    std::function<void(Vec2)> Tapped;     // where, in pixels
    std::function<void(float)> DraggedBy; // pixels to the right since the last call
    std::function<void()> DragDone;

    void PointerClicked(const PointerEvent& event) override;
    void DragBegan(const PointerEvent&) override { dragging = true; }
    void Dragged(const PointerEvent& event) override;
    void DragEnded(const PointerEvent&) override;

private:
    bool dragging = false;
};
