#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/render/CurrentComponent.h"

struct Ray {
    Vec3 Origin{0.0f};
    Vec3 Direction = Forward; // length 1

    Vec3 At(float distance) const { return Origin + Direction * distance; }
};

// Looks along its object's +z. Screen points are pixels from the lower left corner of the picture,
// viewport points the same from (0, 0) to (1, 1).
class Camera final : public CurrentComponent<Camera> {
public:
    // The one whose picture is shown; none without one.
    static Camera* Main() { return Current(); }

    float FieldOfView = 60.0f; // degrees from the lower edge to the upper one
    float Near = 0.3f, Far = 1000.0f;

    // What shows where nothing was drawn; a sky needs the environment's sky material.
    bool ClearsToSky = false;
    Color Background{0.2f, 0.3f, 0.5f};

    bool PostProcessing = true;
    bool Shadows = true;
    bool CopiesPicture = true; // of the solid things, for materials that show it bent

    // Width over height of the picture.
    static float Aspect();
    Mat4 View() const;
    Mat4 Projection() const;

    // z is the distance in front of the camera, negative behind it.
    Vec3 ToViewport(Vec3 world) const;
    Vec3 ToScreen(Vec3 world) const;
    Ray ViewportRay(Vec2 point) const;
    Ray ScreenRay(Vec2 pixel) const;
};
