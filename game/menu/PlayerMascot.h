#pragma once

#include "engine/base/Math.h"

class BootMascot;
class RectTransform;

// The player's own creature as he dressed it, hopping now and then beside what a screen tells him.
namespace PlayerMascot {
BootMascot& Create(RectTransform& parent, float size, Vec2 ground);
}
