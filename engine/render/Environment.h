#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/render/CurrentComponent.h"
#include "engine/render/Material.h"

enum class ShadowKind { None, Hard, Soft };

// Sunlight, which shines along its object's +z. If several are active, the one enabled first is the scene's sun.
class DirectionalLight final : public CurrentComponent<DirectionalLight> {
public:
    Color Tint;
    float Intensity = 1.0f;
    ShadowKind Shadows = ShadowKind::Soft; // a lower render quality may reduce this
    float ShadowStrength = 1.0f;           // fraction of the sunlight that shadows remove
};

// Ambient light and the sky.
class Environment final : public CurrentComponent<Environment> {
public:
    // Ambient light from above, from the sides and from below.
    Color AmbientSky{0.5f, 0.5f, 0.5f}, AmbientEquator{0.5f, 0.5f, 0.5f}, AmbientGround{0.5f, 0.5f, 0.5f};
    Ref<Material> Sky;
    // Radius of the ground around the world's origin. The sky is not drawn while the camera sees only ground within
    // this radius. 0 if there is no such ground.
    float GroundReach = 0.0f;
};
