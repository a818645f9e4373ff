#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/render/CurrentComponent.h"

struct Ray {
    Vec3 Origin{0.0f};
    Vec3 Direction = Forward; // direction of the ray as a unit vector

    Vec3 At(float distance) const { return Origin + Direction * distance; }
};

// A camera, which looks along its object's +z. Screen points are in pixels from the lower left corner of the picture,
// viewport points run from (0, 0) there to (1, 1) at the upper right corner.
class Camera final : public CurrentComponent<Camera> {
public:
    // The camera whose picture is shown, or null.
    static Camera* Main() { return Current(); }

    float FieldOfView = 60.0f; // vertical field of view in degrees
    float Near = 0.3f, Far = 1000.0f;

    // The background where nothing is drawn: the sky if this is on and an Environment has one, else the colour.
    bool ClearsToSky = false;
    Color Background{0.2f, 0.3f, 0.5f};

    bool PostProcessing = true;
    bool Shadows = true;
    bool CopiesPicture = true; // keeps a copy of the solid objects, for materials that refract them

    // The picture's width divided by its height.
    static float Aspect();
    Mat4 View() const;
    Mat4 Projection() const;

    // Converts a world position to a viewport point. Its z is the distance in front of the camera, negative behind it.
    Vec3 ToViewport(Vec3 world) const;
    Vec3 ToScreen(Vec3 world) const;
    Ray ViewportRay(Vec2 point) const;
    Ray ScreenRay(Vec2 pixel) const;
};
