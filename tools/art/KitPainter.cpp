/*
 * Paints the images of the UI kit from distance shapes, layer upon layer from back to front. Piece
 * picks a painter by shape; all but the wells and the field first turn the colour's name into a
 * palette. Those pieces are as wide as their two borders plus a few columns to stretch, with a
 * free margin for the shadow. Capsules and bubbles have canvases of fixed size instead, and a
 * capsule comes as two images, body and lip, that share one frame. The y axis points up
 * throughout.
 */
#include "tools/art/KitPainter.h"

#include "tools/art/CandyPen.h"

#include <stdexcept>

using namespace Shapes;
using KitPieces::Margin, KitPieces::SpecOf;

namespace {
constexpr float Outline = CandyPen::Outline, Feather = CandyPen::Feather;
constexpr Color Dusk{0.03f, 0.03f, 0.2f};

// The names handled first never reach the tables, so an entry of the same name there has no effect
// on them. In the tables the first match wins, with KitPieces searched before JellyPieces. An
// unknown name throws.
CandyColors ColorsNamed(std::string_view name) {
    // Some colours are painted a little richer than the game's reference colour of that name.
    if (name == "White") return CandyColors::White();
    if (name == "Navy") return CandyColors::Of({0.165f, 0.298f, 0.788f});
    if (name == "Jade") return CandyColors::Of({0.133f, 0.690f, 0.408f});
    if (name == "Ink") return CandyColors::Of({0.133f, 0.208f, 0.498f});
    if (name == "Teal") name = "Cyan";
    for (const auto& colors : {KitPieces::Colors(), JellyPieces::Colors()})
        for (const auto& color : colors)
            if (color.Name == name) return CandyColors::Of(color.Reference);
    throw std::invalid_argument("there is no colour " + std::string(name));
}

// The game stretches the part between the borders, so four identical columns are enough there.
SdfCanvas CanvasFor(const KitSpec& spec) {
    return {static_cast<int>(spec.Border.Left + spec.Border.Right) + 4, static_cast<int>(spec.ArtHeight) + 2 * Margin};
}

// The area that a piece's art fills.
Bun ArtOf(const SdfCanvas& canvas, float corner) {
    // Margin pixels stay free on each side, since the shadow reaches past the body.
    return {Vec2(Margin), Vec2(canvas.Width() - Margin, canvas.Height() - Margin), corner, corner};
}

// Paints a button: a face on a foot. When it is pressed, the face sinks together with the outline.
SdfCanvas PaintButton(KitShape shape, const CandyColors& colors, bool pressed) {
    const KitSpec& spec = SpecOf(shape);
    SdfCanvas canvas = CanvasFor(spec);
    // Shapes other than Bean get a corner of half the height that remains without the lip.
    Bun body = ArtOf(canvas, shape == KitShape::Bean ? KitPieces::BeanCorner : (spec.ArtHeight - spec.Lip) / 2);
    // With a lip of 20 pixels, a pressed button's top moves down by 14 while the bottom of its
    // body stays in place.
    const float sink = pressed ? 0.7f * spec.Lip : 0;
    // A bean's upper corner starts Margin + sink below the canvas's top. With a top border of 60,
    // a margin of 16 and a sink of 14, at most 30 pixels are left for it.
    body.High.y -= sink;
    // The upper corners must still end inside the border, which isn't stretched.
    if (shape == KitShape::Bean) body.TopCorner = std::min(body.Corner, spec.Border.Top - Margin - sink);
    // Shrunk derives the face's corners from the body's, so TopCorner must be final by now.
    Bun face = body.Shrunk(Outline);
    // The face's lower edge sinks as far as its upper one, so a pressed face keeps its height and
    // just covers more of the foot.
    face.Low.y = Margin + spec.Band - sink;

    // The pen holds references to the canvas and the palette, so both must outlive it.
    const CandyPen pen(canvas, colors);
    // A pressed button lies closer to the ground, so its shadow is shorter, sharper and fainter.
    pen.Shadow(body, pressed ? 3 : 7, pressed ? 6 : 10, pressed ? 0.30f : 0.38f);
    pen.Ink(body);
    // The foot fills the whole body inside the outline. The face painted later leaves only its
    // lower part visible, and the height merely sets how far the glow reaches up.
    pen.Foot(body, spec.Lip);
    pen.Contact(body, face, 0.3f * spec.Lip);
    pen.Face(face, pressed);
    pen.Glint(face, pressed);
    if (shape == KitShape::Hero) pen.Bubbles(face, pressed);
    return canvas;
}

// Paints a badge: a small ball in a white ring.
SdfCanvas PaintBadge(const CandyColors& colors) {
    constexpr float RingWidth = 11;
    SdfCanvas canvas = CanvasFor(SpecOf(KitShape::Badge));
    // Shrinking also reduces the corner, from 69 to 58, so the ring has the same width around the
    // curves.
    const Bun ring = ArtOf(canvas, 69), ball = ring.Shrunk(RingWidth);
    const CandyPen pen(canvas, colors);
    pen.Shadow(ring, 6, 10, 0.45f);
    canvas.Fill(
        ring,
        [&](Vec2 point) {
            return Lerp(Color::White, {0.85f, 0.865f, 0.97f}, SmoothStep(ring.High.y - 60, ring.Low.y, point.y));
        },
        Feather);
    // The ball is first filled with the foot's colour. The lit part is its overlap with a copy
    // that is moved up by 6 pixels, so a dark crescent remains at the bottom.
    canvas.Fill(ball, colors.Foot, Feather);
    canvas.Fill(
        ball & Moved{ball, {0, 6}},
        [&](Vec2 point) {
            // Runs from 0 at the top of the ball to 1 at its bottom. The colour goes from High to
            // Base in the upper half, then on to Low in the lower half.
            const float down = Clamp01((ball.High.y - point.y) / (ball.High.y - ball.Low.y));
            const Color color = Lerp(Lerp(colors.High, colors.Base, SmoothStep(-0.1f, 0.5f, down)), colors.Low,
                                     SmoothStep(0.5f, 1.05f, down));
            // The negated distance is the depth inside the ball, so the glow stays within 18
            // pixels of the edge and fades out above the middle.
            return Lerp(color, colors.Glow, SmoothStep(18, 0, -ball(point)) * SmoothStep(0.45f, 1, down) * 0.6f);
        },
        Feather);
    // The highlight bends around the centre of the upper left corner. Its radius of 45 against the
    // ball's 58 puts it 13 pixels inside the edge, and the angles from 109 to 149 degrees point to
    // the upper left.
    canvas.Fill(Arc({ball.Low.x + ball.Corner, ball.High.y - ball.Corner}, 45, 109, 149, 5.5f),
                colors.Spark.WithAlpha(0.95f), 1.6f);
    return canvas;
}

// The vertical gradient behind a panel's content.
struct PlateField {
    Color Top, Bottom;
};
// Navy and White have gradients chosen by hand. Other colours get two darkened tones of their
// base, the lower one darker.
PlateField FieldOf(std::string_view name, const CandyColors& colors) {
    if (name == "Navy") return {{0.227f, 0.310f, 0.706f}, {0.157f, 0.216f, 0.549f}};
    if (name == "White") return {Color::White, {0.933f, 0.945f, 1}};
    return {Toned(colors.Base, {-0.06f, 0.92f, 0, 0.04f}), Toned(colors.Base, {-0.20f, 0.95f, 0, 0.08f})};
}

// Paints a panel: a puffy rim around a plain area for the content.
SdfCanvas PaintPlate(const CandyColors& colors, const PlateField& paint) {
    const KitSpec& spec = SpecOf(KitShape::Plate);
    SdfCanvas canvas = CanvasFor(spec);
    const Bun body = ArtOf(canvas, KitPieces::PlateCorner);
    // The rim is later filled as a whole shape and the field painted over its middle. Only their
    // lower edges are set separately, so that the foot shows below the rim and the rim is thicker
    // at the bottom.
    Bun rim = body.Shrunk(Outline), field = body.Shrunk(spec.Edge + 4);
    rim.Low.y = Margin + spec.Lip + 2;
    field.Low.y = Margin + spec.Face.Bottom;

    const CandyPen pen(canvas, colors);
    pen.Shadow(body, 7, 11, 0.42f);
    pen.Ink(body);
    pen.Foot(body, spec.Lip);
    pen.Contact(body, rim, 5);
    canvas.Fill(
        rim,
        [&](Vec2 point) {
            const Facing at(rim, point);
            const float lit = 0.85f * at.Outward.y - 0.35f * at.Outward.x; // above 0 where the rim is sunlit
            // Between the two outlines, the depth below the outer one plus the distance to the
            // field is the local width of the rim. Where the rim is 12 pixels wide, hump is about
            // 0.71 at a depth of 3, 1 at 6 and 0 at both edges, which makes it look round. Under
            // the field, the distance is cut to 0 and hump is 0. The minimum width of 1 prevents a
            // division by 0 at the outline.
            const float width = at.Depth + std::max(field(point), 0.0f);
            const float hump = std::sin(Pi * Clamp01(at.Depth / std::max(width, 1.0f)));
            Color color = Lerp(Lerp(colors.Base, colors.High, lit * 0.9f), colors.Low, -lit * 0.6f);
            color = Lerp(color, colors.Rim, lit * SmoothStep(9, 1, at.Depth) * 0.9f);
            return Lerp(color, colors.Glow, hump * (0.25f + 0.3f * Clamp01(-lit)));
        },
        Feather);
    // The gradient lies between the borders, the part that is stretched, so that it fits panels of any height.
    const float upper = static_cast<float>(canvas.Height()) - spec.Border.Top, lower = spec.Border.Bottom;
    const Color shade = Toned(paint.Top, {-0.3f});
    canvas.Fill(
        field,
        [&](Vec2 point) {
            const Facing at(field, point);
            const float lit = 0.85f * at.Outward.y - 0.35f * at.Outward.x;
            const Color color = Lerp(paint.Top, paint.Bottom, SmoothStep(upper, lower, point.y));
            // The rim casts this shade. Its strength at the edge is 0.775 at the top, where
            // Outward points straight up, and 0 at the bottom; it ends 22 pixels inside.
            return Lerp(color, shade, SmoothStep(22, 0, at.Depth) * Clamp01(0.35f + 0.5f * lit));
        },
        Feather);
    return canvas;
}

// Paints an input field: a dark trough with a bright lower edge.
SdfCanvas PaintField() {
    const KitSpec& spec = SpecOf(KitShape::Field);
    SdfCanvas canvas = CanvasFor(spec);
    // Three nested shapes: the dark body serves as the outline, the lip lies inside it, and the
    // trough covers all of the lip but a thin edge. Raising the trough's lower side by the lip's
    // height leaves the bright strip visible there.
    const Bun body = ArtOf(canvas, (spec.ArtHeight - spec.Lip) / 2), lip = body.Shrunk(spec.Edge);
    Bun trough = body.Shrunk(10);
    trough.Low.y += spec.Lip;
    // The pen keeps only a reference to its palette, so this temporary one serves for a single
    // statement. Shadow doesn't use the palette anyway.
    CandyPen(canvas, CandyColors::White()).Shadow(body, 6, 10, 0.36f);
    canvas.Fill(body, Color(0.043f, 0.071f, 0.220f), Feather);
    canvas.Fill(
        lip,
        [&](Vec2 point) {
            return Lerp({0.373f, 0.502f, 0.910f}, {0.227f, 0.333f, 0.706f}, (point.y - lip.Low.y) / spec.Band);
        },
        Feather);
    canvas.Fill(
        trough,
        [&](Vec2 point) {
            const Facing at(trough, point);
            const Color color = Lerp({0.129f, 0.216f, 0.498f}, {0.086f, 0.149f, 0.373f},
                                     SmoothStep(trough.Low.y, trough.High.y, point.y));
            // The shade at the edge is 0.8 at the top, 0.2 at the sides and 0 at the bottom, so
            // the field looks sunken.
            return Lerp(color, {0.039f, 0.063f, 0.204f},
                        SmoothStep(26, 0, at.Depth) * Clamp01(0.8f * at.Outward.y + 0.25f) * 0.8f);
        },
        Feather);
    return canvas;
}

// Paints the filling of a progress bar: a tube with a long highlight.
SdfCanvas PaintFill(const CandyColors& colors) {
    const KitSpec& spec = SpecOf(KitShape::Fill);
    SdfCanvas canvas = CanvasFor(spec);
    // A corner of half the height makes both ends half circles.
    const Bun tube = ArtOf(canvas, spec.ArtHeight / 2);
    canvas.Fill(
        tube,
        [&](Vec2 point) {
            const float down = (tube.High.y - point.y) / spec.ArtHeight;
            const Color color = Lerp(Lerp(colors.High, colors.Base, SmoothStep(0.05f, 0.5f, down)), colors.Low,
                                     SmoothStep(0.5f, 0.85f, down));
            return Lerp(color, colors.Glow, SmoothStep(14, 0, -tube(point)) * SmoothStep(0.6f, 1, down) * 0.8f);
        },
        Feather);
    // The highlight is centred and ends 26 pixels before each end of the tube. It crosses the
    // middle columns evenly, so it grows with the bar when these are stretched.
    const Vec2 light(static_cast<float>(canvas.Width()) / 2, tube.High.y - 24);
    canvas.Fill(RoundRect{light, {light.x - Margin - 26, 8}, 8}, colors.Spark.WithAlpha(0.6f), 3);
    return canvas;
}

// Paints a recess: shaded below its upper edge, lit at its lower edge.
SdfCanvas PaintWell(KitShape shape, bool light) {
    SdfCanvas canvas = CanvasFor(SpecOf(shape));
    // A pill has ends that are half circles; the other well has the fixed corner.
    const Bun well = ArtOf(canvas, shape == KitShape::WellPill ? SpecOf(shape).ArtHeight / 2 : KitPieces::WellCorner);
    // The light well is opaque. The dark one is translucent, so the panel behind it shines
    // through.
    const Color inside = light ? Color(0.871f, 0.890f, 0.980f) : Dusk.WithAlpha(0.62f);
    const Color shade = light ? Color(0.604f, 0.635f, 0.839f) : Color(0, 0, 0.1f, 0.8f);
    const Color lip = light ? Color::White : Color(1, 1, 1, 0.3f);
    canvas.Fill(
        well,
        [&](Vec2 point) {
            const Facing at(well, point);
            // The shade is strongest at the upper edge, at 0.85, drops to about 0.13 at the sides
            // and vanishes at the bottom, where the bright lip follows.
            const Color color =
                Lerp(inside, shade, SmoothStep(26, 0, at.Depth) * Clamp01(0.85f * at.Outward.y + 0.15f) * 0.85f);
            return Lerp(color, lip, SmoothStep(7, 3, at.Depth) * Clamp01(-at.Outward.y));
        },
        Feather);
    return canvas;
}
} // namespace

// Wells and fields are settled before the name is looked up, because ColorsNamed throws for
// unknown names, while a well only asks whether the name is "Light" and a field ignores it. A
// shape without a case of its own is painted as a button, and only buttons heed `pressed`.
SdfCanvas KitPainter::Piece(KitShape shape, std::string_view color, bool pressed) {
    switch (shape) {
    case KitShape::WellPill:
    case KitShape::WellBean:
        return PaintWell(shape, color == "Light");
    case KitShape::Field:
        return PaintField();
    default:
        break;
    }
    const CandyColors colors = ColorsNamed(color);
    switch (shape) {
    case KitShape::Badge:
        return PaintBadge(colors);
    case KitShape::Plate:
        // The name is passed along with the palette, since FieldOf picks its fixed gradients by
        // name.
        return PaintPlate(colors, FieldOf(color, colors));
    case KitShape::Fill:
        return PaintFill(colors);
    default:
        return PaintButton(shape, colors, pressed);
    }
}

namespace {
using namespace JellyPieces;
// The same rule as for most buttons in PaintButton: half of the height without the lip.
constexpr float CapsuleCorner = (ArtHeight - Lip) / 2.0f;

// Body and lip are painted on canvases of equal size with the same coordinates, so they fit when
// laid over each other.
SdfCanvas Frame() { return {FrameWidth, FrameHeight}; }
// The body of a capsule. It has the same shape as the lip below it, so that it hides the lip's upper edge even while it
// sinks.
Bun CapsuleAt(float lift) {
    // With a lift of Lip the top reaches ArtTop. With 0 the capsule stands on ArtBottom, and its
    // top is Lip pixels lower.
    return {{ArtLeft, ArtBottom + lift}, {FrameWidth - ArtLeft, ArtTop - Lip + lift}, CapsuleCorner, CapsuleCorner};
}
} // namespace

SdfCanvas KitPainter::CapsuleBody(std::string_view color) {
    SdfCanvas canvas = Frame();
    const CandyColors colors = ColorsNamed(color);
    const Bun body = CapsuleAt(Lip), face = body.Shrunk(Outline);
    // Toward the lip, the outline turns into the soft shadow that the body casts on it.
    canvas.Fill(
        body,
        [&](Vec2 point) {
            const Facing at(body, point);
            // Is 0 where the outline faces up or sideways and 1 where it clearly faces down. There
            // the ink's alpha starts at 0 on the edge and rises to 0.6 at the depth where the face
            // begins; elsewhere it is 1.
            const float onLip = SmoothStep(-0.05f, -0.40f, at.Outward.y);
            return colors.Ink.WithAlpha(Lerp(1, 0.6f * SmoothStep(0, Outline, at.Depth), onLip));
        },
        Feather);
    const CandyPen pen(canvas, colors);
    pen.Face(face, false);
    pen.Glint(face, false);
    return canvas;
}

SdfCanvas KitPainter::CapsuleLip(std::string_view color) {
    SdfCanvas canvas = Frame();
    const CandyColors colors = ColorsNamed(color);
    const CandyPen pen(canvas, colors);
    // The lip is a complete capsule at lift 0, not just a strip, so nothing is missing behind the
    // body's round ends.
    pen.Ink(CapsuleAt(0));
    pen.Foot(CapsuleAt(0), Lip);
    return canvas;
}

SdfCanvas KitPainter::Bubble(std::string_view color) {
    SdfCanvas canvas(BubbleSize, BubbleSize);
    const CandyColors colors = ColorsNamed(color);
    // The box leaves 3 pixels free on each side and has corners of half its width, which makes it
    // a circle: a size of 96 gives a radius of 45.
    const Bun ball{Vec2(3), Vec2(BubbleSize - 3), BubbleSize / 2.0f - 3, BubbleSize / 2.0f - 3};
    const CandyPen pen(canvas, colors);
    pen.Ink(ball);
    pen.Face(ball.Shrunk(Outline), false);
    pen.Glint(ball.Shrunk(Outline), false);
    pen.Bubbles(ball.Shrunk(Outline), false);
    return canvas;
}
