#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string>
#include <string_view>

class Graphic;
class Image;
class Label;
class RectTransform;
class SceneObject;

// What the layout audit measures on a screen, and how it writes that down. Rectangles are in pixels unless told.
namespace LayoutMeasure {
std::string Number(float value); // with one decimal at most
Rect Shrunk(const Rect& rect, float left, float bottom, float right, float top);
float Area(const Rect& rect);
float PixelsPerUnit(const RectTransform& rect, const Rect& screen);
std::string PathOf(const SceneObject& object, const SceneObject& root);

bool IsSeen(const Graphic& graphic);
// What is left of pixels inside the clips and masks above an object; none when nothing is.
std::optional<Rect> Clipped(const SceneObject& object, Rect pixels);

// In own units: letters with a little air around them, and pictograms without their clear margins.
Rect InkOf(const Label& label);
Rect InkOf(const Image& image);
bool HasInk(const Label& label);
std::string Sample(const Label& label); // the beginning of its text

// How far something reaches beyond each side of something else.
struct Sides {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    bool Any(float tolerance) const;
    std::string Text(float tolerance, float pixelsPerUnit) const;
};
Sides Beyond(const Rect& inner, const Rect& outer);

// The shape that a mask picture was painted for, as its name tells: solidround160x90r12/6.
struct MaskShape {
    Vec2 Size{0.0f};
    float Top = 0, Bottom = 0; // corner radii
};
std::optional<MaskShape> ReadMask(std::string_view name);
} // namespace LayoutMeasure
