#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

#include <functional>

class RectTransform;

// Covers the screen below all controls of the menu. Taps and sideways drags that hit no control go to the island.
class SceneTouchCatcher final : public Component, public ClickHandler, public DragHandler {
public:
    static SceneTouchCatcher& Create(RectTransform& parent);

    std::function<void(Vec2)> Tapped;     // position in pixels
    std::function<void(float)> DraggedBy; // pixels to the right since the last call
    std::function<void()> DragDone;

    void PointerClicked(const PointerEvent& event) override;
    void DragBegan(const PointerEvent&) override { dragging = true; }
    void Dragged(const PointerEvent& event) override;
    void DragEnded(const PointerEvent&) override;

private:
    bool dragging = false;
};
