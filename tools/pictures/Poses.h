#pragma once

#include "engine/base/Math.h"

#include <string>

class NorbleBody;
class SceneObject;

// A norble that stands still for a picture.
struct Pose {
    std::string Class = "jelly", Color = "blue";
    Vec2 Place{0.0f};
    std::string Hat, Accessory, Eyes, Mouth, Skin;
    Vec2 Speed{0.0f}; // looks as if it moved at this speed, but stays in place
    int Level = 1;
    bool Variant = false, Cheers = false;
    float Height = 0; // height of the ground below it
    Vec2 Look{0, -0.3f};
};

NorbleBody& Seat(SceneObject& parent, const Pose& pose);
