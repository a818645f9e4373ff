#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/render/CurrentComponent.h"
#include "engine/render/Material.h"

enum class ShadowKind { None, Hard, Soft };

// Sunlight: it travels along its object's +z. The sun of the scene is the light that has been on the longest.
class DirectionalLight final : public CurrentComponent<DirectionalLight> {
public:
    Color Tint;
    float Intensity = 1.0f;
    ShadowKind Shadows = ShadowKind::Soft; // the render quality may allow less
    float ShadowStrength = 1.0f;           // 1 takes all of its light away
};

// The light that comes from everywhere, and the sky.
class Environment final : public CurrentComponent<Environment> {
public:
    // Light from above, from the sides and from below.
    Color AmbientSky{0.5f, 0.5f, 0.5f}, AmbientEquator{0.5f, 0.5f, 0.5f}, AmbientGround{0.5f, 0.5f, 0.5f};
    Ref<Material> Sky;
    // So far out from the world's middle the ground hides everything behind it: where the camera sees nothing
    // beyond, no sky is drawn. 0 when there is no such ground.
    float GroundReach = 0.0f;
};
