#pragma once

#include "engine/base/Math.h"

class BootMascot;
class RectTransform;

// The player's own creature in its current outfit. It hops now and then beside the message of a screen.
namespace PlayerMascot {
BootMascot& Create(RectTransform& parent, float size, Vec2 ground);
}
