#pragma once

#include "engine/base/Math.h"

class SdfCanvas;
class Sprite;
class Texture;

// Pictures of eyes, mouths and blush for all creatures: as one shared texture, or as single sprites for canvases.
namespace FaceAtlas {
// The pictures, in the order of their cells in the texture, starting at the upper left corner.
enum class Cell {
    EyeOpen,
    EyeHappy,
    EyeDizzy,
    Blush,
    MouthSmile,
    MouthO,
    MouthHappy,
    MouthWavy,
    EyeStar,
    EyeDot,
    EyeSparkle,
    EyeCat,
    EyeSleepy,
    EyeLashes,
    EyeAngry,
    EyeHeart,
    EyeWhite, // white eyeball, drawn with an EyePupil on top
    EyePupil,
    EyeMonster,
    EyeRobot,
    EyeRobotHappy,
    EyeButton,
    EyeHypno,
    MouthCat,
    MouthGrin,
    MouthFangs,
    MouthTongue,
    MouthBuck,
    MouthShark,
    MouthKiss
};
inline constexpr int CellCount = 30;
inline constexpr int CellSize = 128; // side length of a cell in pixels

::Texture& Texture();
// A cell's area in the texture, in fractions of its size.
Rect UvRect(Cell cell);
// Whether the picture suits only one eye and is mirrored for the other.
bool IsSided(Cell cell);
// A sprite of one cell, painted at this size in pixels.
Sprite& CellSprite(Cell cell, int size);
// Paints a cell into the square with this lower left corner. Shapes may reach past the square, so set a clip.
void Paint(SdfCanvas& canvas, Cell cell, Vec2 corner, float size);
void ResetStatics();
} // namespace FaceAtlas
