#pragma once

#include "engine/base/Math.h"

#include <string>

class RectTransform;

// Three animated dots that show that the game is waiting for something.
namespace WaitingDots {
RectTransform& Add(RectTransform& parent, Vec2 place, float radius); // adds dots that rotate in a circle
// One to three dots, to be appended to a text that is updated all the time. The missing dots are transparent, so that a
// centred text does not move.
std::string Text();
} // namespace WaitingDots
