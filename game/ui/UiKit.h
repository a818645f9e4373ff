#pragma once

#include "engine/base/Task.h"
#include "game/ui/art/KitPieces.h"
#include "game/ui/art/UiArt.h"

#include <optional>
#include <string_view>

class Image;
class RectTransform;

// The art kit: jelly plates, buttons, wells (sunken fields) and badges, cut from shipped textures. There is one texture
// for each shape, colour and pressed state.
// Colour names are Green, Gold, Orange, Pink, Red, Blue, Cyan, Purple, Grey, Navy, Ink, White and Jade; wells are Light
// or Dark. Sizes are in layout units; a scale is the number of texture pixels per layout unit.
//     UiKit::AddStatic(panel, "Navy", panel.Size(), KitShape::Plate);
namespace UiKit {
inline constexpr float Padding = UiArt::Padding; // layout units that a sprite extends past its shape on every side
inline constexpr float Density = 1.5f;           // pixel density of every sliced image that shows a piece of the kit

// The sprite for a shape, or null when its texture is missing. Only pills, beans and heroes change when pressed.
Sprite* Get(KitShape shape, std::string_view color, bool pressed, float scale, float padding = Padding);
// Loads the texture on another thread, so that the first Get does not stall the frame.
Task<> Prepare(KitShape shape, std::string color);
// Sprite of a well of this height.
Sprite* Well(float height, float radius, bool light);

float ScaleFor(KitShape shape, Vec2 size);
float ScaleForRadius(float radius); // scale at which a bean's corners get this radius
float BeanRadius(Vec2 size);
float PlateRadius(Vec2 size);

float LipUnits(KitShape shape, Vec2 size);
float FaceLift(KitShape shape, Vec2 size);    // how far the face's centre lies above the image's centre
float SinkUnits(KitShape shape, float scale); // how far the face sinks when pressed
float BeanLip(float radius);
struct Insets {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
};
// Distances from the shape's edges to its flat face.
Insets FaceInsets(KitShape shape, float scale);
Insets FaceInsets(KitShape shape, Vec2 size);
struct Bands {
    float Edge = 0, Bottom = 0;
};
Bands HardBands(KitShape shape, float scale);

// The area inside the flat face, relative to the shape's centre. The radius is for beans with corners of their own.
struct FaceWindow {
    Rect Area;
    float CornerRadius = 0;
};
FaceWindow Window(KitShape shape, Vec2 size, float radius = 0);

std::string_view ColorOf(const UiArt::PillStyle& style);
std::string_view ColorOfSprite(const Sprite* sprite); // colour name of a sprite; empty when it is not from this kit
// Large green areas are too loud: Tone turns them into jade.
bool IsLargeGreenArea(Vec2 size, bool button);
std::string_view Tone(std::string_view color, Vec2 size, bool button);

struct Cut {
    KitShape Shape = KitShape::Bean;
    float Scale = 1, Padding = 0;
};
// Returns a sprite's shape, scale and padding; none when it is not from this kit.
std::optional<Cut> TryParse(const Sprite* sprite);

// Stretches the image over its parent, plus the padding on every side.
void Fit(Image& image);
// Adds an image named "Kit" behind all other children of the root.
Image& AddStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape = KitShape::Bean);
Image& AddBean(RectTransform& root, std::string_view color, float radius);
// Changes the colour, size or shape of the image that AddStatic made.
void SetStatic(RectTransform& root, std::string_view color, Vec2 size, KitShape shape = KitShape::Bean);
void Banner(Image& image, const UiArt::PillStyle& style, Vec2 size);

void ResetStatics();
} // namespace UiKit
