#include "tools/art/CandyPen.h"

using namespace Shapes;

namespace {
constexpr Color Dusk{0.03f, 0.03f, 0.2f};

// The strength of an effect that fades from 1 at the edge to 0 at the depth `reach`.
float FadeOut(float depth, float reach) { return 1 - SmoothStep(0, reach, depth); }
} // namespace

float Bun::operator()(Vec2 point) const {
    const Vec2 middle = (Low + High) / 2.0f, half = (High - Low) / 2.0f;
    const bool isAbove = point.y > High.y - TopCorner;
    const Vec2 radii(Corner, isAbove ? TopCorner : Corner);
    const Vec2 past(std::abs(point.x - middle.x) - half.x + radii.x,
                    isAbove ? point.y - High.y + radii.y : Low.y + radii.y - point.y);
    if (past.x > 0 && past.y > 0) return FineEllipse{Vec2(0), radii}(past);
    return std::max(past.x - radii.x, past.y - radii.y);
}

void CandyPen::Shadow(const Bun& body, float drop, float blur, float alpha) const {
    canvas.Glow(Moved{body, {0, -drop}}, Dusk.WithAlpha(alpha), blur);
}

void CandyPen::Ink(const Bun& body) const { canvas.Fill(body, colors.Ink, Feather); }

void CandyPen::Foot(const Bun& body, float height) const {
    const Bun foot = body.Shrunk(Outline);
    canvas.Fill(
        foot,
        [&](Vec2 point) {
            const Facing at(foot, point);
            return Lerp(colors.Foot, colors.FootGlow,
                        FadeOut(at.Depth, 0.62f * height) * Clamp01(-at.Outward.y) * 0.95f);
        },
        Feather);
}

void CandyPen::Contact(const Bun& body, const Bun& face, float softness) const {
    canvas.Fill(Moved{face, {0, -0.67f * softness}} & body.Shrunk(Outline), colors.Ink.WithAlpha(0.55f), softness);
}

void CandyPen::Face(const Bun& face, bool pressed) const {
    canvas.Fill(face, [&](Vec2 point) { return FaceAt(face, pressed, point); }, Feather);
}

Color CandyPen::FaceAt(const Bun& face, bool pressed, Vec2 point) const {
    const Facing at(face, point);
    const float belowTop = Clamp01((face.High.y - point.y) / face.TopCorner);
    const float aboveFoot = Clamp01((point.y - face.Low.y) / face.Corner);

    // Lit from above; darker toward the foot and at the sides, where the surface turns away from the viewer.
    Color color = Lerp(colors.Base, colors.High, std::pow(1 - belowTop, 1.3f) * (pressed ? 0.2f : 0.9f));
    color = Lerp(color, colors.Low, FadeOut(aboveFoot, 0.95f) * 0.85f);
    color = Lerp(color, colors.Low, FadeOut(at.Depth, 16) * (1 - at.Sunny()) * (1 - at.Floor()) * 0.6f);
    // Light that passed through the jelly collects at the lower edge.
    color = Lerp(color, colors.Glow, std::pow(1 - Clamp01(at.Depth / 40), 1.8f) * at.Floor() * 0.95f);
    // The sky's reflection across the upper third, and the bright edge above it.
    const float sky = SmoothStep(5, 11, at.Depth) * SmoothStep(0.62f, 0.10f, belowTop);
    color = Lerp(color, colors.Rim, sky * (pressed ? 0.10f : 0.34f));
    color = Lerp(color, colors.Rim,
                 SmoothStep(6.5f, 2.5f, at.Depth) * Clamp01(1.3f * at.Sunny()) * (pressed ? 0.3f : 0.95f));
    // A pressed face lies in the shade of the outline.
    if (pressed) color = Lerp(color, colors.Foot, FadeOut(at.Depth, 34) * Clamp01(at.Outward.y) * 0.45f);
    return color;
}

// The highlights: a stroke and a dot at the upper left, which follow the curve of the edge.
void CandyPen::Glint(const Bun& face, bool pressed) const {
    const Vec2 center(face.Low.x + face.Corner, face.High.y - face.TopCorner);
    const float flat = face.TopCorner / face.Corner, radius = face.Corner - 23;
    const auto shoulder = [=](const Arc& stroke) {
        return [=](Vec2 point) { return stroke((point - center) / Vec2(1, flat)); };
    };
    const float strength = pressed ? 0.5f : 1;
    canvas.Fill(shoulder(Arc(Vec2(0), radius, 113, 143, 8.5f)), colors.Spark.WithAlpha(0.96f * strength), 1.8f);
    canvas.Fill(shoulder(Arc(Vec2(0), radius, 164, 164.5f, 6.5f)), colors.Spark.WithAlpha(0.92f * strength), 1.8f);
}

// Three air bubbles in the jelly, on the side away from the sun.
void CandyPen::Bubbles(const Bun& face, bool pressed) const {
    const float unit = face.Corner + Outline;
    const Vec2 corner(face.High.x - face.Corner, face.Low.y + face.Corner);
    for (const Circle& bubble :
         {Circle{{0.49f, -0.33f}, 0.085f}, Circle{{0.66f, -0.14f}, 0.050f}, Circle{{0.30f, -0.52f}, 0.042f}}) {
        const Circle ball{corner + unit * bubble.Center, unit * bubble.Radius};
        canvas.Fill(
            ball,
            [&](Vec2 point) {
                const Vec2 off = (point - ball.Center) / ball.Radius;
                const float out = Length(off), floor = Clamp01(0.5f * off.x - 0.8f * off.y);
                const float light =
                    0.10f + 0.30f * SmoothStep(0.55f, 1, out) + 0.35f * floor * SmoothStep(0.4f, 0.9f, out);
                return colors.Rim.WithAlpha(light * (pressed ? 0.6f : 1));
            },
            Feather);
        canvas.Fill(Circle{ball.Center + ball.Radius * Vec2(-0.35f, 0.4f), 0.26f * ball.Radius},
                    colors.Spark.WithAlpha(0.8f), Feather);
    }
}
