#include "engine/ui/ClipArea.h"

#include "engine/ui/Canvas.h"

namespace {
void Redraw(const RectTransform& rect, bool order) {
    if (Canvas* canvas = rect.Root()) canvas->Changed(order);
}

// The rectangle that an object cuts what lies below it to; none for most.
const RectTransform* Cutter(const SceneObject& object) {
    if (const auto* area = object.Get<ClipArea>(); area && area->IsActive()) return &area->Rect();
    if (const auto* mask = object.Get<PictureMask>(); mask && mask->IsActive()) return &mask->Rect();
    return nullptr;
}
} // namespace

ClipArea::ClipArea() : rect(&Object().GetOrAdd<RectTransform>()) {}
void ClipArea::Enabled() { Redraw(*rect, true); }
void ClipArea::Disabled() { Redraw(*rect, true); }

void ClipArea::SetSoftness(Vec2 units) {
    if (units == softness) return;
    softness = units;
    Redraw(*rect, false);
}

PictureMask::PictureMask() : rect(&Object().GetOrAdd<RectTransform>()) {}
void PictureMask::Enabled() { Redraw(*rect, true); }
void PictureMask::Disabled() { Redraw(*rect, true); }

void PictureMask::SetShowsPicture(bool on) {
    if (on == shows) return;
    shows = on;
    Redraw(*rect, true);
}

bool IsWithinClips(const SceneObject& object, Vec2 pixel) {
    for (const SceneObject* above = object.Parent(); above; above = above->Parent())
        if (const RectTransform* cutter = Cutter(*above))
            if (!cutter->LocalRect().Contains(cutter->FromScreen(pixel))) return false;
    return true;
}

bool IsClippedAway(const SceneObject& object, Rect pixels) {
    Vec2 low = pixels.Min(), high = pixels.Max();
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        const RectTransform* cutter = Cutter(*above);
        if (!cutter) continue;
        const Rect area = cutter->ScreenRect();
        low = glm::max(low, area.Min());
        high = glm::min(high, area.Max());
        if (low.x >= high.x || low.y >= high.y) return true;
    }
    return false;
}
