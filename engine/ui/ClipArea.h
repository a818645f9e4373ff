#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

// Its object's rectangle clips everything below it, with edges that fade inward over the softness in units.
// What is clipped away is not hit. A turned one clips to the upright rectangle around it.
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

// The image on its object masks everything below it by its alpha. Of masks inside each other the innermost
// counts with its picture, and those around it with their rectangles.
class PictureMask final : public Component {
public:
    PictureMask();

    RectTransform& Rect() const { return *rect; }
    bool ShowsPicture() const { return shows; } // the image itself is drawn too
    void SetShowsPicture(bool on);
    // Adds the picture to a clip; false when there is none, which hides everything.
    bool Shape(CanvasClip& clip) const;

    void Enabled() override;
    void Disabled() override;

private:
    RectTransform* rect;
    bool shows = true;
};

// Whether clips and masks above an object let a pixel through.
bool IsWithinClips(const SceneObject& object, Vec2 pixel);
// Whether they hide all of a rectangle of pixels.
bool IsClippedAway(const SceneObject& object, Rect pixels);
