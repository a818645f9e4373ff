#pragma once

#include "engine/base/Math.h"

#include <string>

class NorbleBody;
class SceneObject;

// A creature that stands still for its picture.
struct Pose {
    std::string Class = "jelly", Color = "blue";
    Vec2 Place{0.0f};
    std::string Hat, Accessory, Eyes, Mouth, Skin;
    Vec2 Speed{0.0f}; // it looks as if it moved, but stays
    int Level = 1;
    bool Variant = false, Cheers = false;
    float Height = 0; // of what it stands on
    Vec2 Look{0, -0.3f};
};

NorbleBody& Seat(SceneObject& parent, const Pose& pose);
