#pragma once

#include "engine/base/Math.h"

#include <string>

class Canvas;
class RectTransform;
class SceneObject;

// Canvas layers of the whole user interface. Their layout units are those of a 1600 x 900 picture.
namespace UiRoot {
// Sorting orders of the canvases. Those with a higher order lie on top and receive touches first.
inline constexpr int HudOrder = 100, MenuOrder = 101, PodiumOrder = 140, RevealOrder = 190, PopupOrder = 200,
                     ToastOrder = 300, WipeOrder = 450, BootOrder = 500;
inline constexpr Vec2 ReferenceSize{1600, 900};
inline constexpr float MatchWeight = 0.6f; // canvas scaling: 0 follows the screen's width, 1 its height

void Init(SceneObject& parent); // the parent will hold all canvases that are not given one
SceneObject& Host();
Canvas& CreateCanvas(std::string name, SceneObject* parent, int order);
// Adds an area that keeps clear of notches and rounded screen corners.
RectTransform& SafeArea(RectTransform& canvas);

RectTransform& PopupLayer();
RectTransform& ToastLayer(); // layer for toasts, which ignores touches
bool IsPointerOverUi(Vec2 pixel);
void ResetStatics();
} // namespace UiRoot
