#pragma once

#include "game/look/SdfCanvas.h"

// Paints into the square cell of an eye or a mouth. The origin is the cell's centre and its side length is 1. Only
// feathers are in pixels.
struct FacePen {
    SdfCanvas& Canvas;
    Vec2 Middle; // centre of the cell, in pixels
    float Size;

    template <Shapes::Shape Shape, class Paint>
    void Fill(const Shape& shape, const Paint& paint, float feather = 1.6f) const {
        if constexpr (std::convertible_to<Paint, Color>)
            Canvas.Fill(Placed(shape), paint, feather);
        else
            Canvas.Fill(Placed(shape), [&](Vec2 point) { return paint((point - Middle) / Size); }, feather);
    }
    template <Shapes::Shape Shape> void Glow(const Shape& shape, Color color, float blur) const {
        Canvas.Glow(Placed(shape), color, blur * Size);
    }

private:
    template <class Shape> auto Placed(const Shape& shape) const {
        return Shapes::Moved{Shapes::Scaled{shape, Size}, Middle};
    }
};

// Functions that paint the cells of FaceAtlas.
namespace FacePainters {
inline constexpr Color Ink{0.07f, 0.06f, 0.12f};
inline constexpr float Crisp = 1.4f; // feather for small parts, in pixels

void EyeOpen(const FacePen& pen);
void EyeHappy(const FacePen& pen);
void EyeDizzy(const FacePen& pen);
void EyeStar(const FacePen& pen);
void EyeDot(const FacePen& pen);
void EyeSparkle(const FacePen& pen);
void EyeCat(const FacePen& pen);
void EyeSleepy(const FacePen& pen);
void EyeLashes(const FacePen& pen);
void EyeAngry(const FacePen& pen);
void EyeHeart(const FacePen& pen);
void EyeWhite(const FacePen& pen);
void EyePupil(const FacePen& pen);
void EyeMonster(const FacePen& pen);
void EyeRobot(const FacePen& pen);
void EyeRobotHappy(const FacePen& pen);
void EyeButton(const FacePen& pen);
void EyeHypno(const FacePen& pen);
void Blush(const FacePen& pen);

void MouthSmile(const FacePen& pen);
void MouthO(const FacePen& pen);
void MouthHappy(const FacePen& pen);
void MouthWavy(const FacePen& pen);
void MouthCat(const FacePen& pen);
void MouthGrin(const FacePen& pen);
void MouthFangs(const FacePen& pen);
void MouthTongue(const FacePen& pen);
void MouthBuck(const FacePen& pen);
void MouthShark(const FacePen& pen);
void MouthKiss(const FacePen& pen);
} // namespace FacePainters
