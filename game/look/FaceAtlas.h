#pragma once

#include "engine/base/Math.h"

class SdfCanvas;
class Sprite;
class Texture;

// Eyes, mouths and blush of every creature: all in one texture, or each alone for figures on a canvas.
namespace FaceAtlas {
// In the order of their places in the texture, from its upper left corner.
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
    EyeWhite, // carries an EyePupil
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
inline constexpr int CellSize = 128; // pixels in the texture

::Texture& Texture();
// Where a cell lies in the texture, in shares of its size.
Rect UvRect(Cell cell);
// Painted for one eye; the other one shows it mirrored.
bool IsSided(Cell cell);
// One cell alone, painted at that many pixels.
Sprite& CellSprite(Cell cell, int size);
// Into the square above and to the right of the corner. Only the clip keeps shapes from reaching past it.
void Paint(SdfCanvas& canvas, Cell cell, Vec2 corner, float size);
void ResetStatics();
} // namespace FaceAtlas
