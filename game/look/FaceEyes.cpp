/*
 * Paints the eyes and the blush, each as a stack of filled shapes. Coordinates are fractions of
 * the cell's size, with the origin in its middle and y pointing up. Shapes are distances, negative
 * inside, which can be joined, intersected and subtracted. Later fills cover earlier ones, so the
 * order of the calls matters: mostly a dark outline first, then colours, then reflections. A fill
 * takes either one colour or a function that gives the colour for each point.
 */
#include "game/look/FacePen.h"

using namespace Shapes;

namespace {
using FacePainters::Ink;
constexpr Color White = Color::White, Shine{0.2f, 0.24f, 0.4f};
constexpr Vec2 Origin{0.0f};

// 0 at the top and above, rising to 1 at this distance below.
float Fall(float top, float height, Vec2 point) { return Clamp01((top - point.y) / height); }

// An oval eye of dark glass that gets lighter toward the bottom.
struct DarkEye {
    Vec2 Center, Radii;

    Ellipse Outline() const { return {Center, Radii}; }
    // Takes a position in radii, so reflections keep their place when an eye has another size.
    // With the radii of EyeOpen, At(-0.32, 0.38) is (-0.109, 0.163).
    Vec2 At(float x, float y) const { return Center + Radii * Vec2(x, y); }
    // Lets the eye itself be passed as the colour of a fill. Squaring keeps the upper half dark:
    // in the middle of the eye only a quarter of Shine is mixed in.
    Color operator()(Vec2 point) const {
        const float fall = Fall(Center.y + Radii.y, 2 * Radii.y, point);
        return Lerp(Ink, Shine, fall * fall);
    }
};

// A light reflection along the lower inner edge of an eye.
auto LowerRim(Vec2 radii) {
    // The second ellipse lies higher and cuts away all but a crescent, which at x = 0 reaches from
    // 0.91 to 0.68 radii below the centre. It is placed around the origin, so the eye must be
    // centred there.
    return Ellipse{radii * Vec2(0, -0.05f), radii * Vec2(0.82f, 0.86f)}
           - Ellipse{radii * Vec2(0, 0.22f), radii * Vec2(0.98f, 0.9f)};
}

// The third value is a fixed share of the radius, so large and small glints have the same shape.
Sparkle Glint(Vec2 center, float radius) { return {center, radius, 0.3f * radius}; }

// A white eyeball with a darker bottom.
void Ball(const FacePen& pen, float radius, Color bottom) {
    // The lighter disc on top is smaller by 0.035, which leaves a dark rim of that width.
    pen.Fill(Circle{Origin, radius}, Ink);
    pen.Fill(Circle{Origin, radius - 0.035f}, [&](Vec2 point) {
        const float fall = Fall(radius, 2 * radius, point);
        return Lerp(White, bottom, fall * fall);
    });
}
} // namespace

void FacePainters::EyeOpen(const FacePen& pen) {
    const DarkEye eye{Origin, {0.34f, 0.43f}};
    pen.Fill(eye.Outline(), eye);
    pen.Fill(LowerRim(eye.Radii), Color(0.45f, 0.58f, 0.85f, 0.55f), 3);
    pen.Fill(Ellipse{eye.At(-0.32f, 0.38f), eye.Radii * Vec2(0.36f, 0.3f)}, White);
    pen.Fill(Circle{eye.At(0.38f, -0.38f), 0.15f * eye.Radii.x}, White);
}

// The centre of the arc is low so that the arch itself sits near the middle: it reaches from about
// -0.05 at its ends to 0.12 at its top.
void FacePainters::EyeHappy(const FacePen& pen) { pen.Fill(Arc({0, -0.14f}, 0.26f, 20, 160, 0.075f), Ink); }

void FacePainters::EyeDizzy(const FacePen& pen) {
    // Subtracting 0.045 turns the thin line of the spiral into a stroke 0.09 wide. The circle is
    // needed to end it, as the spiral itself would go on outward.
    const auto spiral = [](Vec2 point) { return SpiralDistance(point, 0.203f) - 0.045f; };
    pen.Fill(spiral & Circle{Origin, 0.4f}, Ink);
}

void FacePainters::EyeStar(const FacePen& pen) {
    constexpr Vec2 Radii{0.34f, 0.43f};
    constexpr Color Top{0.1f, 0.05f, 0.25f}, Middle{0.42f, 0.16f, 0.72f}, Bottom{1, 0.55f, 0.85f};
    pen.Fill(Ellipse{Origin, Radii}, [&](Vec2 point) {
        const float fall = Fall(Radii.y, 2 * Radii.y, point);
        // Two blends that meet in Middle, so there is no visible step at 0.6. A fall of 0.3 is
        // halfway from Top to Middle, and 0.8 is halfway from Middle to Bottom.
        return fall < 0.6f ? Lerp(Top, Middle, fall / 0.6f) : Lerp(Middle, Bottom, (fall - 0.6f) / 0.4f);
    });
    pen.Fill(LowerRim(Radii), Color(1, 0.85f, 0.5f, 0.6f), 3);
    pen.Fill(Glint(Radii * Vec2(-0.22f, 0.3f), 0.62f * Radii.x), White, Crisp);
    pen.Fill(Glint(Radii * Vec2(0.4f, -0.4f), 0.28f * Radii.x), White.WithAlpha(0.9f), Crisp);
}

void FacePainters::EyeDot(const FacePen& pen) {
    constexpr float Radius = 0.2f;
    // The shade starts at y = 0.12, a little below the top of the dot, and reaches 0.6 * 0.9 =
    // 0.54 of Shine at its bottom.
    pen.Fill(Circle{{0, -0.04f}, Radius},
             [](Vec2 point) { return Lerp(Ink, Shine, 0.6f * Clamp01(-point.y / (2 * Radius) + 0.3f)); });
    pen.Fill(Circle{Radius * Vec2(-0.38f, 0.28f), 0.3f * Radius}, White);
}

void FacePainters::EyeSparkle(const FacePen& pen) {
    constexpr Vec2 Radii{0.36f, 0.45f};
    constexpr Color Top{0.08f, 0.1f, 0.32f}, Middle{0.12f, 0.42f, 0.95f}, Bottom{0.45f, 0.95f, 1};
    pen.Fill(Ellipse{Origin, Radii}, Ink);
    // The coloured part is moved down slightly, so the dark rim is 0.16 radii thick at the top but
    // 0.08 at the bottom, like the shadow of a lid.
    pen.Fill(Ellipse{Radii * Vec2(0, -0.04f), Radii * Vec2(0.86f, 0.88f)}, [&](Vec2 point) {
        const float fall = Fall(Radii.y, 2 * Radii.y, point);
        return fall < 0.55f ? Lerp(Top, Middle, fall / 0.55f) : Lerp(Middle, Bottom, (fall - 0.55f) / 0.45f);
    });
    pen.Fill(Ellipse{Radii * Vec2(0, -0.05f), Radii * Vec2(0.4f, 0.45f)}, Color(0.04f, 0.04f, 0.14f, 0.85f), 2);
    pen.Fill(Ellipse{Radii * Vec2(-0.3f, 0.36f), Radii * Vec2(0.36f, 0.26f)}, White);
    pen.Fill(Circle{Radii * Vec2(0.4f, -0.36f), 0.15f * Radii.x}, White);
    pen.Fill(Glint(Radii * Vec2(0.32f, 0.42f), 0.2f * Radii.x), White.WithAlpha(0.95f), Crisp);
}

void FacePainters::EyeCat(const FacePen& pen) {
    constexpr Color Green{0.45f, 0.75f, 0.12f}, Yellow{1, 0.86f, 0.25f};
    // The overlap of two circles set apart gives pointed ends above and below. It is 0.26 wide to
    // each side and about 0.5 high each way, so it just fits the cell.
    const auto almond = Circle{{-0.36f, 0}, 0.62f} & Circle{{0.36f, 0}, 0.62f};
    pen.Fill(almond, Ink);
    // Green down to y = 0.3, then blending to yellow at -0.3. The smaller shape leaves the ink
    // visible as an outline.
    pen.Fill(Grown{almond, -0.04f}, [&](Vec2 point) { return Lerp(Green, Yellow, Fall(0.3f, 0.6f, point)); });
    pen.Fill(Ellipse{Origin, {0.07f, 0.3f}}, Ink);
    pen.Fill(Ellipse{{-0.13f, 0.13f}, {0.07f, 0.06f}}, White);
}

void FacePainters::EyeSleepy(const FacePen& pen) {
    const DarkEye eye{Origin, {0.34f, 0.43f}};
    // The lid sits just above the middle, and the bar is a little wider than the eye so that it
    // covers the whole cut.
    const float lid = 0.05f * eye.Radii.y, side = 1.05f * eye.Radii.x;
    pen.Fill(eye.Outline() & Below{lid}, eye);
    // The reflection is cut at the lid as well, so that it can't show above it if it is moved up.
    pen.Fill(Ellipse{eye.At(0.3f, -0.38f), eye.Radii * Vec2(0.14f, 0.1f)} & Below{lid}, White);
    pen.Fill(Capsule{{-side, lid + 0.02f}, {side, lid - 0.02f}, 0.05f}, Ink);
}

void FacePainters::EyeLashes(const FacePen& pen) {
    // Smaller than the other dark eyes and moved to the lower left, which leaves room for lashes
    // at the upper right.
    const DarkEye eye{{-0.04f, -0.05f}, {0.3f, 0.38f}};
    pen.Fill(eye.Outline(), eye);
    pen.Fill(Ellipse{eye.At(-0.32f, 0.36f), eye.Radii * Vec2(0.36f, 0.28f)}, White);
    pen.Fill(Circle{eye.At(0.38f, -0.38f), 0.15f * eye.Radii.x}, White);
    for (const float degrees : {35.0f, 57.0f, 79.0f}) {
        // Lashes point about 14 degrees further down than straight outward, which makes them look
        // curved.
        const float out = Radians(degrees), bent = out - 0.25f;
        // Roots start inside the outline, at 0.92 radii, so no gap can open between eye and lash.
        // The first one starts at (0.186, 0.151) and ends at about (0.336, 0.207).
        const Vec2 root = eye.At(0.92f * std::cos(out), 0.92f * std::sin(out));
        pen.Fill(Capsule{root, root + 0.16f * Vec2(std::cos(bent), std::sin(bent)), 0.032f}, Ink);
    }
}

void FacePainters::EyeAngry(const FacePen& pen) {
    constexpr Vec2 Center{0, -0.06f}, Radii{0.32f, 0.4f};
    // Negative below a line that rises to the right and passes y = 0.08 at x = 0. Because of the
    // slope, its values are about 14% larger than true distances, so shrinking it by 0.02 moves
    // the edge by about 0.0175.
    const auto underLid = [&](Vec2 point) { return point.y - Center.y - 0.55f * point.x - 0.35f * Radii.y; };
    pen.Fill(Ellipse{Center, Radii} & underLid, [&](Vec2 point) {
        const float fall = Fall(Center.y + Radii.y, 2 * Radii.y, point);
        return Lerp(Ink, Color(0.45f, 0.1f, 0.15f), 0.9f * fall * fall);
    });
    pen.Fill(Circle{Center + Radii * Vec2(0.25f, -0.05f), 0.2f * Radii.x} & Grown{underLid, -0.02f}, White);
    // The bar is slightly steeper than the cut, but thick enough to cover it from end to end. It
    // must be drawn last.
    pen.Fill(Capsule{Center + Vec2(-1.15f * Radii.x, 0.05f * Radii.y - 0.6f * Radii.x + 0.06f),
                     Center + Vec2(1.1f * Radii.x, 0.62f * Radii.y + 0.12f), 0.06f},
             Ink);
}

void FacePainters::EyeHeart(const FacePen& pen) {
    constexpr Heart Outline{{0, -0.02f}, 0.42f};
    pen.Fill(Outline, Color(0.62f, 0.05f, 0.25f));
    // The shrunken heart leaves a dark red outline.
    pen.Fill(Grown{Outline, -0.04f}, [](Vec2 point) {
        return Lerp(Color(1, 0.42f, 0.66f), Color(0.95f, 0.12f, 0.38f), Fall(0.35f, 0.75f, point));
    });
    pen.Fill(Ellipse{{-0.15f, 0.14f}, {0.08f, 0.06f}}, White);
}

void FacePainters::EyeWhite(const FacePen& pen) {
    constexpr float Radius = 0.44f;
    Ball(pen, Radius, {0.78f, 0.82f, 0.92f});
    pen.Fill(Ellipse{Radius * Vec2(-0.45f, 0.5f), Radius * Vec2(0.2f, 0.12f)}, White.WithAlpha(0.9f));
}

void FacePainters::EyePupil(const FacePen& pen) {
    // The same radius as the eyeball in EyeWhite. The pupil thus fills its cell, and must be drawn
    // smaller than the eyeball for any white to show.
    constexpr float Radius = 0.44f;
    pen.Fill(Circle{Origin, Radius}, Ink);
    pen.Fill(Circle{Radius * Vec2(-0.35f, 0.35f), 0.24f * Radius}, White);
}

void FacePainters::EyeMonster(const FacePen& pen) {
    constexpr float Radius = 0.45f, Iris = 0.55f * Radius;
    constexpr Vec2 Center{0, -0.04f * Radius};
    Ball(pen, Radius, {0.8f, 0.84f, 0.94f});
    // The iris is shaded from the middle outward, not from top to bottom as in most other eyes.
    // The pupil then covers its inner half.
    pen.Fill(Circle{Center, Iris},
             [](Vec2 point) { return Lerp(Color(0.55f, 1, 0.35f), Color(0.1f, 0.55f, 0.2f), Length(point) / Iris); });
    pen.Fill(Circle{Center, 0.5f * Iris}, Ink);
    pen.Fill(Circle{Iris * Vec2(-0.4f, 0.38f), 0.24f * Iris}, White);
}

void FacePainters::EyeRobot(const FacePen& pen) {
    constexpr RoundRect Screen{Origin, {0.3f, 0.36f}, 0.12f};
    constexpr float LineDistance = 0.09f;
    // The glow comes first, so that the screen covers its inner part.
    pen.Glow(Screen, {0.2f, 0.9f, 1, 0.55f}, 0.1f);
    pen.Fill(Screen, Color(0.06f, 0.1f, 0.18f));
    pen.Fill(Grown{Screen, -0.06f}, [](Vec2 point) {
        // The distance from the middle of a strip 0.09 high. Points within 0.012 of it are a
        // quarter darker, which draws lines across the screen: y = 0.05 gives 0.005 and is on a
        // line, y = 0.09 gives -0.045 and is not.
        const float line = Repeat(point.y, LineDistance) - 0.5f * LineDistance;
        const float light = std::abs(line) < 0.012f ? 0.75f : 1.0f;
        return Color(0.35f * light, light, 0.95f * light);
    });
    pen.Fill(RoundRect{{-0.1f, 0.16f}, {0.07f, 0.05f}, 0.03f}, White.WithAlpha(0.85f));
}

void FacePainters::EyeRobotHappy(const FacePen& pen) {
    constexpr Vec2 Tip{0, 0.16f};
    // Joined into one shape before drawing. Two separate glows are translucent and would add up at
    // the tip.
    const auto caret = Capsule{{-0.28f, -0.1f}, Tip, 0.07f} | Capsule{Tip, {0.28f, -0.1f}, 0.07f};
    pen.Glow(caret, {0.2f, 0.9f, 1, 0.55f}, 0.1f);
    pen.Fill(caret, Color(0.35f, 1, 0.95f));
}

void FacePainters::EyeButton(const FacePen& pen) {
    constexpr float Radius = 0.4f, Hole = 0.24f * Radius;
    pen.Fill(Circle{Origin, Radius}, Ink);
    pen.Fill(Circle{Origin, Radius - 0.035f}, [](Vec2 point) {
        return Lerp(Color(0.55f, 0.28f, 0.62f), Color(0.32f, 0.12f, 0.38f), Fall(Radius, 2 * Radius, point));
    });
    pen.Fill(Ring{Circle{Origin, 0.72f * Radius}, 0.012f}, Color(0, 0, 0, 0.35f));
    for (const float y : {-Hole, Hole})
        for (const float x : {-Hole, Hole}) pen.Fill(Circle{{x, y}, 0.1f * Radius}, Ink, Crisp);
    // The thread runs between the centres of opposite holes, so it has to be drawn after them.
    pen.Fill(Capsule{{-Hole, -Hole}, {Hole, Hole}, 0.02f} | Capsule{{-Hole, Hole}, {Hole, -Hole}, 0.02f},
             Color(1, 0.9f, 0.75f), Crisp);
    pen.Fill(Ellipse{Radius * Vec2(-0.45f, 0.52f), Radius * Vec2(0.18f, 0.1f)}, White.WithAlpha(0.6f));
}

void FacePainters::EyeHypno(const FacePen& pen) {
    constexpr float Radius = 0.44f;
    constexpr Color Pink{1, 0.25f, 0.72f}, Purple{0.45f, 0.18f, 0.95f};
    // As in EyeDizzy, the line is widened to a stroke, here 0.1 wide. The white disc below shows
    // between its turns.
    const auto spiral = [](Vec2 point) { return SpiralDistance(point, 0.219f) - 0.05f; };
    pen.Fill(Circle{Origin, Radius}, Ink);
    pen.Fill(Circle{Origin, Radius - 0.03f}, White);
    pen.Fill(spiral & Circle{Origin, 0.92f * Radius},
             [&](Vec2 point) { return Lerp(Purple, Pink, Length(point) / Radius); });
    // Covers the middle, where the turns of the spiral begin.
    pen.Fill(Circle{Origin, 0.06f}, Purple);
}

void FacePainters::Blush(const FacePen& pen) {
    constexpr Vec2 Radii{0.44f, 0.3f};
    pen.Fill(
        Ellipse{Origin, Radii},
        [&](Vec2 point) { return Color(1, 0.42f, 0.55f, 0.85f * Clamp01(1 - Length(point / Radii))); }, 2);
}
