/*
 * Paints the mouths, in the same cell coordinates as the eyes, around the middle of the cell.
 * Closed mouths are strokes of ink. Open ones are stacked: an ink shape, a smaller hole inside it,
 * then tongue or teeth, mostly intersected with the hole so that the ink remains visible as lips.
 */
#include "game/look/FacePen.h"

using namespace Shapes;

namespace {
constexpr Color White = Color::White, Inside{0.45f, 0.08f, 0.16f}, Tongue{1, 0.45f, 0.55f}, Lips{1, 0.32f, 0.52f};
constexpr Vec2 Origin{0.0f};
} // namespace

// The angles lie evenly around 270 degrees, the lowest point, so the smile is symmetric. It
// reaches down to y = -0.14.
void FacePainters::MouthSmile(const FacePen& pen) { pen.Fill(Arc({0, 0.12f}, 0.26f, 205, 335, 0.06f), Ink); }

void FacePainters::MouthO(const FacePen& pen) {
    constexpr Ellipse Hole{{0, -0.02f}, {0.17f, 0.22f}};
    pen.Fill(Ellipse{Origin, {0.26f, 0.32f}}, Ink);
    pen.Fill(Hole, Inside);
    pen.Fill(Hole & Ellipse{{0, -0.2f}, {0.15f, 0.12f}}, Tongue);
}

void FacePainters::MouthHappy(const FacePen& pen) {
    constexpr float Top = 0.12f, Radius = 0.36f;
    const auto bowl = Circle{{0, Top}, Radius} & Below{Top};
    // Shrinking moves the straight upper edge inward too, so the hole starts at 0.07 and there is
    // an upper lip.
    const Grown hole{bowl, -0.05f};
    pen.Fill(bowl, Ink);
    pen.Fill(hole, Inside);
    pen.Fill(hole & Ellipse{{0, Top - 0.95f * Radius}, Radius * Vec2(0.62f, 0.42f)}, Tongue);
}

void FacePainters::MouthWavy(const FacePen& pen) {
    constexpr float Side = 0.38f;
    pen.Fill(
        [](Vec2 point) {
            // Beyond the sides the value is positive, so the line ends there. Two whole waves fit
            // between the sides, which puts both ends at y = 0.
            if (std::abs(point.x) > Side) return 0.05f + std::abs(point.x) - Side;
            // This measures straight up and down, so the stroke is 0.1 thick at the crests but
            // only about 0.065 where it is steepest.
            return std::abs(point.y - 0.07f * std::sin(Tau * point.x / Side)) - 0.05f;
        },
        Ink);
}

void FacePainters::MouthCat(const FacePen& pen) {
    constexpr float Radius = 0.15f;
    // The left arc ends and the right one begins at (0, 0.04), which forms the point in the
    // middle.
    pen.Fill(Arc({-Radius, 0.04f}, Radius, 200, 360, 0.05f) | Arc({Radius, 0.04f}, Radius, 180, 340, 0.05f), Ink);
}

void FacePainters::MouthGrin(const FacePen& pen) {
    constexpr float Top = 0.14f, Side = 0.42f;
    const auto bowl = Ellipse{{0, Top}, {Side, 0.34f}} & Below{Top};
    const Grown hole{bowl, -0.04f};
    // Negative within 0.008 of lines that are 0.12 apart, one of them at x = 0. Subtracting them
    // splits the white band into teeth 0.104 wide.
    const auto gaps = [](Vec2 point) { return std::abs(Repeat(point.x + 0.06f, 0.12f) - 0.06f) - 0.008f; };
    pen.Fill(bowl, Ink);
    pen.Fill(hole, Inside);
    pen.Fill(hole & Ellipse{{0, Top - 0.3f}, {0.55f * Side, 0.12f}}, Tongue);
    pen.Fill((hole & Above{Top - 0.1f}) - gaps, White, Crisp);
}

void FacePainters::MouthFangs(const FacePen& pen) {
    pen.Fill(Arc({0, 0.16f}, 0.3f, 205, 335, 0.055f), Ink);
    for (const float side : {-1.0f, 1.0f}) {
        // The roots lie close to the smile line, which passes y = -0.11 at x = 0.13, so the teeth
        // seem to grow out of it.
        const Vec2 tooth[] = {{0.13f * side - 0.055f, -0.09f}, {0.13f * side + 0.055f, -0.09f}, {0.14f * side, -0.23f}};
        pen.Fill(Grown{Polygon{tooth}, 0.012f}, Ink, Crisp);
        pen.Fill(Grown{Polygon{tooth}, -0.006f}, White, Crisp);
    }
}

void FacePainters::MouthTongue(const FacePen& pen) {
    constexpr Vec2 Center{0.08f, -0.18f};
    pen.Fill(Arc({0, 0.16f}, 0.28f, 205, 335, 0.055f), Ink);
    // The cut is at the height of the smile line, which is at about -0.108 above the tongue's
    // centre, so the tongue hangs from it.
    pen.Fill(Ellipse{Center, {0.12f, 0.15f}} & Below{-0.1f}, Ink);
    pen.Fill(Ellipse{Center, {0.09f, 0.12f}} & Below{-0.11f}, Tongue);
    pen.Fill(Capsule{Center - Vec2(0, 0.02f), Center + Vec2(0, 0.06f), 0.01f}, Color(0.75f, 0.2f, 0.3f), Crisp);
}

void FacePainters::MouthBuck(const FacePen& pen) {
    constexpr float Top = 0.12f;
    const auto bowl = Circle{{0, Top}, 0.27f} & Below{Top};
    pen.Fill(bowl, Ink);
    pen.Fill(Grown{bowl, -0.045f}, Inside);
    // These teeth aren't intersected with the hole, unlike those of MouthGrin and MouthShark, so
    // their position alone keeps them in place.
    for (const float side : {-0.062f, 0.062f})
        pen.Fill(RoundRect{{side, Top - 0.09f}, {0.055f, 0.08f}, 0.02f}, White, Crisp);
}

void FacePainters::MouthShark(const FacePen& pen) {
    constexpr Ellipse Outline{Origin, {0.42f, 0.22f}};
    const Grown hole{Outline, -0.03f};
    const auto teeth = [](Vec2 point) {
        // Rises from 0 at the tip of a tooth to 0.088 between two teeth. Upper teeth fill y above
        // 0.08 + zigzag and lower ones y below -0.1 - zigzag, so facing tips are 0.18 apart.
        const float zigzag = 1.6f * std::abs(Repeat(point.x, 0.11f) - 0.055f);
        const float hanging = 0.2f - point.y - (0.12f - zigzag), standing = point.y + 0.2f - (0.1f - zigzag);
        // The smaller distance joins both rows into one shape.
        return std::min(hanging, standing);
    };
    pen.Fill(Outline, Ink);
    pen.Fill(hole, Inside);
    pen.Fill(hole & teeth, White, Crisp);
}

void FacePainters::MouthKiss(const FacePen& pen) {
    const auto lips = Ellipse{{0, 0.07f}, {0.13f, 0.1f}} | Ellipse{{0, -0.07f}, {0.15f, 0.11f}};
    // Growing the joined lips puts the outline around both together, with no ink between them.
    pen.Fill(Grown{lips, 0.03f}, Ink);
    pen.Fill(lips, Lips);
    pen.Fill(Capsule{{-0.1f, 0}, {0.1f, 0}, 0.012f}, Color(0.6f, 0.08f, 0.22f), Crisp);
    pen.Fill(Ellipse{{-0.05f, 0.11f}, {0.04f, 0.025f}}, White.WithAlpha(0.7f), Crisp);
    pen.Fill(Heart{{0.3f, 0.22f}, 0.1f}, Lips, Crisp);
}
