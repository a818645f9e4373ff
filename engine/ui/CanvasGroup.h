#pragma once

#include "engine/scene/Component.h"

class RectTransform;

// Fades everything on and below its object, and can keep pointers away from it.
class CanvasGroup final : public Component {
public:
    CanvasGroup();

    float Alpha() const { return alpha; }
    void SetAlpha(float value);
    bool CatchesPointers() const { return catches; } // off: pointers pass through
    void SetCatchesPointers(bool on) { catches = on; }
    bool IsInteractable() const { return interactable; } // off: hit, but nothing below reacts
    void SetInteractable(bool on) { interactable = on; }

    void Enabled() override;
    void Disabled() override;

private:
    void Redraw(bool order);

    RectTransform* rect;
    float alpha = 1;
    bool catches = true, interactable = true;
};
