#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

// Clips everything below its object to the object's rectangle. The edges fade inward over the softness, in layout
// units. Clipped parts can't be touched. A rotated rectangle clips to the upright box around it.
class ClipArea final : public Component {
public:
    ClipArea();

    RectTransform& Rect() const { return *rect; }
    Vec2 Softness() const { return softness; }
    void SetSoftness(Vec2 units);

    void Enabled() override;
    void Disabled() override;

private:
    RectTransform* rect;
    Vec2 softness{0.0f};
};

// Masks everything below its object by the alpha of the object's image. Of nested masks, only the innermost uses its
// picture; the outer ones clip to their rectangles.
class PictureMask final : public Component {
public:
    PictureMask();

    RectTransform& Rect() const { return *rect; }
    bool ShowsPicture() const { return shows; } // whether the mask's image is drawn, and not only used as a mask
    void SetShowsPicture(bool on);
    // Adds the mask's picture to a clip. Returns false when there is none, which hides everything.
    bool Shape(CanvasClip& clip) const;

    void Enabled() override;
    void Disabled() override;

private:
    RectTransform* rect;
    bool shows = true;
};

// Whether the clips and masks above an object leave a pixel visible.
bool IsWithinClips(const SceneObject& object, Vec2 pixel);
// Whether the clips and masks above an object hide a whole rectangle, in pixels.
bool IsClippedAway(const SceneObject& object, Rect pixels);
