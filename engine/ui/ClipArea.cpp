/*
 * Cuts off what lies below an object, by rectangle or picture. The components report changes to
 * the root canvas, and Shape prepares a mask for drawing. The two functions at the end walk up the
 * parents to answer questions about visibility; they go by rectangles alone and ignore softness
 * and mask pictures.
 */
#include "engine/ui/ClipArea.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

namespace {
void Redraw(const RectTransform& rect, bool order) {
    if (Canvas* canvas = rect.Root()) canvas->Changed(order);
}

// The rectangle to which an object clips everything below it; null for most objects.
const RectTransform* Cutter(const SceneObject& object) {
    // Both components use the rectangle of the same object, so finding one is enough.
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
    // True, because Collect decides whether the mask's image gets an entry to draw.
    Redraw(*rect, true);
}

bool PictureMask::Shape(CanvasClip& clip) const {
    const auto* image = Object().Get<Image>();
    // A mask without a picture clips to its rectangle, which is done already.
    if (!image || image->IsPlain()) return true;
    const Image::Layout layout = image->LayOut();
    // Every false is returned before the clip is touched.
    if (!layout.Picture) return false;
    const glm::mat3x2& to = rect->ToScreen();
    const float area = to[0].x * to[1].y - to[0].y * to[1].x;
    // A rectangle squashed to nothing has no inverse.
    if (area == 0) return false;
    // Inverts ToScreen, to lead from pixels back to layout units. Scales of 2 and 4 with offset
    // (10, 20) give 0.5, 0.25 and (-5, -5), so pixel (10, 20) lands on (0, 0).
    const Vec2 x = Vec2(to[1].y, -to[0].y) / area, y = Vec2(-to[1].x, to[0].x) / area;
    clip.Mask = layout.Picture;
    clip.ToMask = {x, y, -(x * to[2].x + y * to[2].y)};
    const Vec2 size(layout.Picture->Width(), layout.Picture->Height());
    for (int cut = 0; cut < 4; ++cut) {
        clip.Cuts[cut] = layout.Places[cut];
        // Texels become texture coordinates: 16 of 64 is 0.25.
        clip.Texels[cut] = layout.Texels[cut] / size;
    }
    return true;
}

bool IsWithinClips(const SceneObject& object, Vec2 pixel) {
    // Starts at the parent, since a clip doesn't cut its own object. Testing in the clip's own
    // space also works when it is rotated.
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
        // Areas that merely touch leave nothing visible. Without any clip above, the answer is
        // false even for an empty rectangle.
        if (low.x >= high.x || low.y >= high.y) return true;
    }
    return false;
}
