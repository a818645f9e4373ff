#pragma once

#include "engine/base/Task.h"
#include "game/ui/art/KitPieces.h"
#include "game/ui/art/UiArt.h"

#include <optional>
#include <string_view>

class Image;
class RectTransform;

// Jelly plates, buttons, wells and badges, cut from textures that ship: one for each shape, colour and pressed state.
// Colours go by name: Green, Gold, Orange, Pink, Red, Blue, Cyan, Purple, Grey, Navy, Ink, White, Jade; wells are Light
// or Dark. Sizes are in layout units; a scale is the texture's pixels in one of them.
//     UiKit::AddStatic(panel, "Navy", panel.Size(), KitShape::Plate);
namespace UiKit {
inline constexpr float Padding = UiArt::Padding; // layout units around the art
inline constexpr float Density = 1.5f;           // of every sliced image that shows a piece of the kit

// The cut sprite; none when its texture is missing. Only pills, beans and heroes look different when pressed.
Sprite* Get(KitShape shape, std::string_view color, bool pressed, float scale, float padding = Padding);
// Reads the texture that it is cut from on another thread, so that the first one takes no time.
Task<> Prepare(KitShape shape, std::string color);
// A well of that height.
Sprite* Well(float height, float radius, bool light);

float ScaleFor(KitShape shape, Vec2 size);
float ScaleForRadius(float radius); // of a bean's corners
float BeanRadius(Vec2 size);
float PlateRadius(Vec2 size);

float LipUnits(KitShape shape, Vec2 size);
float FaceLift(KitShape shape, Vec2 size);    // of the face's middle above the image's
float SinkUnits(KitShape shape, float scale); // of the face when pressed
float BeanLip(float radius);
struct Insets {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};
// From the shape's edges to its flat face.
Insets FaceInsets(KitShape shape, float scale);
Insets FaceInsets(KitShape shape, Vec2 size);
struct Bands {
    float Edge = 0, Bottom = 0;
};
Bands HardBands(KitShape shape, float scale);

// What lies inside the face, seen from the middle of the shape. A radius makes it a bean with such corners.
struct FaceWindow {
    Rect Area;
    float CornerRadius = 0;
};
FaceWindow Window(KitShape shape, Vec2 size, float radius = 0);

std::string_view ColorOf(const UiArt::PillStyle& style);
std::string_view ColorOfSprite(const Sprite* sprite); // empty when it is none of the kit's
// Large green areas are too loud; they turn to jade.
bool IsLargeGreenArea(Vec2 size, bool button);
std::string_view Tone(std::string_view color, Vec2 size, bool button);

struct Cut {
    KitShape Shape = KitShape::Bean;
    float Scale = 1, Padding = 0;
};
std::optional<Cut> TryParse(const Sprite* sprite); // none when it is none of the kit's

// Lays an image out behind its parent, past every side by the padding.
void Fit(Image& image);
// A new image "Kit" behind everything else in there.
Image& AddStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape = KitShape::Bean);
Image& AddBean(RectTransform& root, std::string_view color, float radius);
// Gives the one that is there another colour, size or shape.
void SetStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape = KitShape::Bean);
void Banner(Image& image, const UiArt::PillStyle& style, Vec2 size);

void ResetStatics();
} // namespace UiKit
