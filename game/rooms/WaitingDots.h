#pragma once

#include "engine/base/Math.h"

class RectTransform;

// Three dots that go round while something is awaited.
namespace WaitingDots {
RectTransform& Add(RectTransform& parent, Vec2 place, float radius);
}
