/*
 * Keeps the last drawing of a graphic and repeats it only when needed. Setters mark it stale and
 * notify the root canvas; Refresh, called during the canvas's build, compares the saved state and
 * lets Draw fill it again.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/ClipArea.h"

Graphic::Graphic() : rect(&Object().GetOrAdd<RectTransform>()), drawing(std::make_unique<CanvasDrawing>()) {}
Graphic::~Graphic() = default;

void Graphic::SetTint(Color color) {
    if (color == tint) return;
    tint = color;
    Changed();
}

void Graphic::SetLook(Ref<Material> material) {
    if (material == look) return;
    look = std::move(material);
    Changed();
}

void Graphic::Changed(bool order) {
    drawing->Stale = true;
    // An inactive graphic isn't on screen, so the stale mark is enough, unless the order changes.
    if (!IsActive() && !order) return;
    if (Canvas* canvas = rect->Root()) canvas->Changed(order);
}

float Graphic::InheritedAlpha() const {
    float alpha = 1;
    // Starts at the object itself, because a group also fades its own object.
    for (const SceneObject* above = &Object(); above; above = above->Parent())
        if (const auto* group = above->Get<CanvasGroup>(); group && group->IsActive()) alpha *= group->Alpha();
    return alpha;
}

bool Graphic::IsVisible() const {
    const Canvas* canvas = rect->Root();
    return IsActive() && canvas && canvas->IsActive() && tint.A > 0 && InheritedAlpha() > 0
           && !IsClippedAway(Object(), rect->ScreenRect());
}

const CanvasDrawing& Graphic::Refresh(float groupAlpha) {
    // Read before Draw: if drawing repacks the atlas, the saved version is already old and the
    // next Refresh draws again.
    const std::uint32_t place = rect->Version(), atlas = CanvasAtlas::Version();
    CanvasDrawing& last = *drawing;
    if (last.Stale || last.Unfinished || last.PlaceVersion != place || last.AtlasVersion != atlas
        || last.Alpha != groupAlpha) {
        CanvasPainter painter(last, *rect, groupAlpha);
        Draw(painter);
        last.Stale = false;
        last.PlaceVersion = place;
        last.AtlasVersion = atlas;
        last.Alpha = groupAlpha;
    }
    return last;
}
