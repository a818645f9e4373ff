#pragma once

#include "engine/base/Math.h"

#include <string>

class Canvas;
class RectTransform;
class SceneObject;

// What all layers of the user interface share. Their units are those of a 1600 x 900 picture.
namespace UiRoot {
// Higher layers lie on top and get pointers first.
inline constexpr int HudOrder = 100, MenuOrder = 101, PodiumOrder = 140, RevealOrder = 190, PopupOrder = 200,
                     ToastOrder = 300, WipeOrder = 450, BootOrder = 500;
inline constexpr Vec2 ReferenceSize{1600, 900};
inline constexpr float MatchWeight = 0.6f; // 0 follows the picture's width, 1 its height

void Init(SceneObject& parent); // canvases live below it, unless they are given a parent
SceneObject& Host();
Canvas& CreateCanvas(std::string name, SceneObject* parent, int order);
// A part of a canvas without notches and rounded corners.
RectTransform& SafeArea(RectTransform& canvas);

RectTransform& PopupLayer();
RectTransform& ToastLayer(); // lets every touch through
bool IsPointerOverUi(Vec2 pixel);
void ResetStatics();
} // namespace UiRoot
