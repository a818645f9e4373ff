#pragma once

#include "engine/base/Math.h"

#include <string>

class Canvas;
class SceneObject;

// What all layers of the user interface share.
namespace UiRoot {
// Higher layers lie on top and get pointers first.
inline constexpr int HudOrder = 100, PopupOrder = 200;

Canvas& CreateCanvas(std::string name, SceneObject* parent, int order);
bool IsPointerOverUi(Vec2 pixel);
} // namespace UiRoot
