#pragma once

#include "engine/base/Math.h"

#include <string>

class RectTransform;

// Three dots that move while something is awaited.
namespace WaitingDots {
RectTransform& Add(RectTransform& parent, Vec2 place, float radius); // they go round
// One after the other, behind a text that is written anew all the time. Markup hides the others: a text in the middle
// stays where it is.
std::string Text();
} // namespace WaitingDots
