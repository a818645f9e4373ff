/*
 * Tells the root canvas when a fade changes. Switching on or off passes true, because the
 * builder's Collect lists only active groups; a new alpha passes false.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/base/Math.h"
#include "engine/ui/Canvas.h"

void CanvasGroup::SetAlpha(float value) {
    value = Clamp01(value);
    if (value == alpha) return;
    alpha = value;
    if (IsActive()) Redraw(false);
}

void CanvasGroup::Redraw(bool order) {
    if (Canvas* canvas = rect->Root()) canvas->Changed(order);
}

CanvasGroup::CanvasGroup() : rect(&Object().GetOrAdd<RectTransform>()) {}
void CanvasGroup::Enabled() { Redraw(true); }
void CanvasGroup::Disabled() { Redraw(true); }
