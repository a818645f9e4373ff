#pragma once

#include "engine/scene/Component.h"

class RectTransform;

// Fades its object and everything below it, and can make them ignore touches.
class CanvasGroup final : public Component {
public:
    CanvasGroup();

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool CatchesPointers() const { return catches; } // false: touches pass through the group
    void SetCatchesPointers(bool on) { catches = on; }
    bool IsInteractable() const { return interactable; } // false: touches hit the group, but nothing reacts
    void SetInteractable(bool on) { interactable = on; }

    void Enabled() override;
    void Disabled() override;

private:
    void Redraw(bool order);

    RectTransform* rect;
    float alpha = 1;
    bool catches = true, interactable = true;
};
