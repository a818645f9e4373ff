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

// Measurements and text output for UiLayoutAudit. Rectangles are in pixels unless stated otherwise.
namespace LayoutMeasure {
std::string Number(float value); // with one decimal at most
Rect Shrunk(const Rect& rect, float left, float bottom, float right, float top);
float Area(const Rect& rect);
float PixelsPerUnit(const RectTransform& rect, const Rect& screen);
std::string PathOf(const SceneObject& object, const SceneObject& root);

bool IsSeen(const Graphic& graphic);
// The part of a rectangle that the clips and masks above an object leave visible; none if it is fully hidden.
std::optional<Rect> Clipped(const SceneObject& object, Rect pixels);

// The visible part of a text (with a little air around it) or of an icon (without its transparent margins), in the
// object's own layout units.
Rect InkOf(const Label& label);
Rect InkOf(const Image& image);
bool HasInk(const Label& label);
std::string Sample(const Label& label); // the beginning of its text

// How far a rectangle sticks out of another one, on each side.
struct Sides {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    bool Any(float tolerance) const;
    std::string Text(float tolerance, float pixelsPerUnit) const;
};
Sides Beyond(const Rect& inner, const Rect& outer);

// The shape of a mask picture, read from its name: solidround160x90r12/6 is 160 x 90 with radii 12 and 6.
struct MaskShape {
    Vec2 Size{0.0f};
    float Top = 0, Bottom = 0; // corner radii
};
std::optional<MaskShape> ReadMask(std::string_view name);
} // namespace LayoutMeasure
