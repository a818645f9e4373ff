/*
 * Turns an image's settings into tinted polygons for the canvas painter. The setters store a value
 * and request a redraw when it differs. Drawing first asks LayOut for four coordinates per axis in
 * the rectangle and the matching four in the texture, then walks the nine pieces between them.
 * Each piece is trimmed to the bar and to the visible texels, and goes to the painter whole or cut
 * along the clock hand's directions. Plain rectangles that aren't upright skip the pieces and get
 * a soft rim, unless they are swept. Sprite and texture are never both set: each setter clears the
 * other reference, which Shown relies on.
 */
#include "engine/ui/Image.h"

#include "engine/ui/CanvasPainter.h"

#include <algorithm>
#include <cmath>

namespace {
using Corner = CanvasPainter::Corner;

// A convex polygon with room for a rectangle's four corners and one more for each of three cuts.
struct Outline {
    Corner Corners[7];
    std::size_t Count = 0;
};

// Cuts the polygon along a ray from the centre and keeps the part to the left or right of it.
Outline Cut(const Outline& from, Vec2 center, Vec2 ray, bool left) {
    // Not negative in the part to keep, whichever side that is. It measures against the whole line
    // through the centre, not just the ray, so one cut keeps a half-plane.
    const auto side = [&](const Corner& corner) {
        const Vec2 away = corner.Place - center;
        const float value = ray.x * away.y - ray.y * away.x;
        return left ? value : -value;
    };
    Outline kept;
    for (std::size_t index = 0; index < from.Count; ++index) {
        const Corner &here = from.Corners[index], &next = from.Corners[(index + 1) % from.Count];
        const float before = side(here), after = side(next);
        if (before >= 0) kept.Corners[kept.Count++] = here;
        if ((before >= 0) == (after >= 0)) continue;
        // One value is negative and the other isn't, so the divisor can't be zero. With 3 before
        // and -1 after, the new corner lies 3/4 of the way to the next. Its tint isn't blended,
        // which suits outlines of a single tint.
        const float share = before / (before - after);
        kept.Corners[kept.Count++] = {here.Place + (next.Place - here.Place) * share,
                                      here.Texel + (next.Texel - here.Texel) * share, here.Tint};
    }
    return kept;
}

// Positive angles turn counterclockwise, as y points up: {1, 0} becomes {0, 1} after a quarter
// turn.
Vec2 Turn(Vec2 ray, float angle) {
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {ray.x * cosine - ray.y * sine, ray.x * sine + ray.y * cosine};
}

Vec2 Toward(Side side) {
    switch (side) {
    case Side::Left:
        return {-1, 0};
    case Side::Right:
        return {1, 0};
    case Side::Bottom:
        return {0, -1};
    default:
        return {0, 1};
    }
}

// An upright part of the picture, given by two opposite corners.
struct Piece {
    Vec2 Low, High, FirstTexel, LastTexel;

    // Limits the piece to an area of the rectangle and to an area of the texture.
    void Trim(Vec2 low, Vec2 high, const Rect& texels) {
        // Divides by the size of the piece, so callers must rule out empty pieces first.
        const Vec2 step = (LastTexel - FirstTexel) / (High - Low); // texels per layout unit
        Vec2 from = glm::max(Low, low), to = glm::min(High, high);
        for (int axis = 0; axis < 2; ++axis) {
            // Texels that stand still or run backwards set no limit: the division below would be
            // by zero or swap the two ends.
            if (step[axis] <= 0) continue;
            from[axis] = std::max(from[axis], Low[axis] + (texels.Min()[axis] - FirstTexel[axis]) / step[axis]);
            to[axis] = std::min(to[axis], Low[axis] + (texels.Max()[axis] - FirstTexel[axis]) / step[axis]);
        }
        *this = {from, to, FirstTexel + (from - Low) * step, FirstTexel + (to - Low) * step};
    }
    // When the middle of nine-slice art has hardly any room, show only as much of it as fits at the scale of the
    // borders. Squeezing all of it in would read the smallest mip levels, which mix it with neighbouring pictures.
    void Ease(int axis, float texelsPerUnit) {
        // Narrows the texels around their middle and never widens them. For texels 10 to 30 on 4
        // units at 2 texels per unit, the reach is 4, which leaves 16 to 24.
        const float middle = (FirstTexel[axis] + LastTexel[axis]) * 0.5f;
        const float reach = texelsPerUnit * (High[axis] - Low[axis]) * 0.5f;
        FirstTexel[axis] = std::max(FirstTexel[axis], middle - reach);
        LastTexel[axis] = std::min(LastTexel[axis], middle + reach);
    }
    // Negated so that coordinates that are not a number count as empty too.
    bool IsEmpty() const { return !(Low.x < High.x && Low.y < High.y); }
    // Runs counterclockwise from the lower left corner. DrawSoftly pairs the corners of two
    // outlines by index and needs this order.
    Outline Corners(Color32 tint) const {
        return {{{Low, FirstTexel, tint},
                 {{High.x, Low.y}, {LastTexel.x, FirstTexel.y}, tint},
                 {High, LastTexel, tint},
                 {{Low.x, High.y}, {FirstTexel.x, LastTexel.y}, tint}},
                4};
    }
};

// Draws what a clock hand sweeps over between two directions, at most half a turn apart.
void DrawSweep(CanvasPainter& painter, const Outline& whole, Vec2 center, Vec2 from, Vec2 to, bool clockwise) {
    // Clockwise, the swept part lies right of the first direction and left of the second. Beyond
    // half a turn these two half-planes overlap in the wrong area, so Draw splits longer sweeps.
    const Outline swept = Cut(Cut(whole, center, from, !clockwise), center, to, clockwise);
    painter.Shape({swept.Corners, swept.Count});
}

// Fades the picture out over one more pixel along the clock hand, to avoid a jagged edge.
void DrawSweepEdge(CanvasPainter& painter, const Outline& whole, Vec2 center, Vec2 hand, bool shownLeft) {
    const float pixel = 1 / std::max(painter.PixelsPerUnit(), 1e-3f);
    const Vec2 away = shownLeft ? Vec2(hand.y, -hand.x) : Vec2(-hand.y, hand.x);
    Outline rim = Cut(Cut(whole, center, hand, !shownLeft), center + away * pixel, hand, shownLeft);
    rim = Cut(rim, center, away, shownLeft); // cut the edge off at the centre, where the clock hand begins
    for (std::size_t index = 0; index < rim.Count; ++index) {
        Corner& corner = rim.Corners[index];
        const float distance = glm::dot(corner.Place - center, away) / pixel;
        // Full tint at the hand, transparent one pixel away. The hand must have length 1 for this
        // distance to be in layout units.
        corner.Tint.A = static_cast<std::uint8_t>(corner.Tint.A * (1 - Clamp01(distance)));
    }
    painter.Shape({rim.Corners, rim.Count});
}

// Draws a rotated plain rectangle with a rim of one pixel that fades out, as there is no art to soften its edges.
void DrawSoftly(CanvasPainter& painter, Vec2 low, Vec2 high, Color32 tint) {
    // Half a pixel inwards and half outwards, so at 2 pixels per unit the rim reaches 0.25 units
    // each way. The other two limits keep the inner rectangle of very thin shapes from turning
    // inside out.
    const Vec2 half(
        std::min({0.5f / std::max(painter.PixelsPerUnit(), 1e-3f), (high.x - low.x) * 0.5f, (high.y - low.y) * 0.5f}));
    const Outline inner = Piece{low + half, high - half, Vec2(0), Vec2(0)}.Corners(tint);
    const Outline outer = Piece{low - half, high + half, Vec2(0), Vec2(0)}.Corners({tint.R, tint.G, tint.B, 0});
    painter.Shape({inner.Corners, 4});
    for (std::size_t from = 0; from < 4; ++from) {
        const std::size_t to = (from + 1) % 4;
        const Corner rim[] = {outer.Corners[from], outer.Corners[to], inner.Corners[to], inner.Corners[from]};
        painter.Shape(rim);
    }
}
} // namespace

void Image::SetSprite(Ref<Sprite> art) {
    // A lost reference never counts as unchanged, so art set after a loss is stored and redrawn.
    if (kind == Kind::Sprite && art == sprite && !sprite.Lost()) return;
    kind = Kind::Sprite;
    sprite = std::move(art);
    // Shown falls back to the texture when the sprite is null; an old texture left here would
    // appear in its place.
    texture = {};
    Changed();
}

void Image::SetTexture(Ref<Texture> art, ::Rect shownPart) {
    if (kind == Kind::Texture && art == texture && !texture.Lost() && shownPart == part) return;
    kind = Kind::Texture;
    texture = std::move(art);
    part = shownPart;
    sprite = {};
    Changed();
}

void Image::SetPlain() {
    if (kind == Kind::Plain) return;
    kind = Kind::Plain;
    sprite = {};
    texture = {};
    Changed();
}

void Image::SetSliced(bool on, float pixelDensity) {
    Set(sliced, on);
    Set(density, pixelDensity);
}

void Image::SetBar(Side from) {
    Set(fill, Fill::Bar);
    Set(side, from);
}

void Image::SetSweep(Side from, bool withTheClock) {
    Set(fill, Fill::Sweep);
    Set(side, from);
    Set(clockwise, withTheClock);
}

// Clamped so that Draw can compare with exactly 0 and 1.
void Image::SetFillAmount(float share) { Set(amount, Clamp01(share)); }

Texture* Image::Shown() const { return kind == Kind::Sprite && sprite ? sprite->Image() : texture.Get(); }

Image::Layout Image::LayOut() const {
    ::Rect place = Rect().LocalRect();
    Layout layout;
    layout.Picture = Shown();
    ::Rect area{0, 0, 1, 1};
    if (kind == Kind::Sprite && layout.Picture) {
        area = sprite->Area();
    } else if (layout.Picture) {
        const Vec2 size(layout.Picture->Width(), layout.Picture->Height());
        area = ::Rect::FromCorners(part.Min() * size, part.Max() * size);
    }
    if (keepsAspect && !sliced && layout.Picture && area.Width > 0 && area.Height > 0) {
        // The tighter axis decides: 50 x 50 art in a 200 x 100 rectangle is scaled by 2. The pivot
        // is the origin of the local rectangle, so a pivot of 0.5 places the result from -50 to
        // 50.
        const float scale = std::min(place.Width / area.Width, place.Height / area.Height);
        const Vec2 size = area.Size() * scale;
        place = ::Rect::FromCorners(-size * Rect().Pivot(), size * (Vec2(1.0f) - Rect().Pivot()));
    }

    SpriteBorder border;
    float unit = 1;
    if (sliced && kind == Kind::Sprite && sprite) {
        border = sprite->Border();
        unit = 100.0f / std::max(sprite->PixelsPerUnit() * density, 1e-3f);
    }
    const Vec2 low(border.Left, border.Bottom), high(border.Right, border.Top);
    // The lower limit avoids a division by zero when there are no borders.
    const Vec2 both = glm::max((low + high) * unit, Vec2(1e-6f));
    // Layout units per border pixel, for each axis. Two borders of 20 units in a width of 30
    // shrink by 0.75 to 15 each, which leaves the middle no room.
    const Vec2 shrink = glm::min(place.Size() / both, Vec2(1.0f)) * unit;
    // Without borders the first two entries coincide, and so do the last two. Only the middle
    // piece then has an area, so unsliced images need no drawing code of their own.
    const Vec2 places[] = {place.Min(), place.Min() + low * shrink, place.Max() - high * shrink, place.Max()};
    const Vec2 texels[] = {area.Min(), area.Min() + low, area.Max() - high, area.Max()};
    std::copy_n(places, 4, layout.Places);
    std::copy_n(texels, 4, layout.Texels);
    return layout;
}

void Image::Draw(CanvasPainter& painter) {
    const Layout layout = LayOut();
    if ((!IsPlain() && !layout.Picture) || (fill != Fill::All && amount == 0)) return;
    painter.Use(layout.Picture, Look());
    const Color32 tint = painter.Shade(Tint());
    Vec2 low = layout.Places[0], high = layout.Places[3];
    const Vec2 center = (low + high) * 0.5f;
    if (fill == Fill::Bar) {
        // A bar from the left with amount 0.3 on 100 units hides 70 and takes them off the right
        // end. Pieces are trimmed to this later, so the art is cut off rather than squeezed.
        const Vec2 hidden = (high - low) * (1 - amount), toward = Toward(side);
        low += hidden * glm::max(toward, Vec2(0.0f));
        high -= hidden * glm::max(-toward, Vec2(0.0f));
    }
    if (IsPlain() && !Look() && !painter.IsUpright() && fill != Fill::Sweep)
        return DrawSoftly(painter, low, high, tint);

    for (int slice = 0; slice < 9; ++slice) {
        const int column = slice % 3, row = slice / 3;
        if (!fillsCenter && row == 1 && column == 1) continue;
        Piece piece{{layout.Places[column].x, layout.Places[row].y},
                    {layout.Places[column + 1].x, layout.Places[row + 1].y},
                    {layout.Texels[column].x, layout.Texels[row].y},
                    {layout.Texels[column + 1].x, layout.Texels[row + 1].y}};
        if (piece.IsEmpty()) continue;
        // Without a left or bottom border this is 0 / 0 on that axis; the result fails the tests
        // below, and the middle keeps all its texels.
        const Vec2 edge = (layout.Texels[1] - layout.Texels[0]) / (layout.Places[1] - layout.Places[0]);
        if (column == 1 && edge.x > 0) piece.Ease(0, edge.x);
        if (row == 1 && edge.y > 0) piece.Ease(1, edge.y);
        piece.Trim(low, high, painter.Visible());
        if (piece.IsEmpty()) continue;
        const Outline whole = piece.Corners(tint);
        // At the full amount both hands coincide, so the piece is drawn uncut and without edges.
        if (fill != Fill::Sweep || amount == 1) {
            painter.Shape({whole.Corners, whole.Count});
            continue;
        }
        // From the top, clockwise, an amount of 0.75 gives a start of {0, 1} and an end of {-1,
        // 0}: the right half is drawn first, then the lower left quarter. All pieces are cut
        // around the same centre, so their parts join into one sweep.
        const Vec2 start = Toward(side), half = -start, end = Turn(start, (clockwise ? -Tau : Tau) * amount);
        DrawSweep(painter, whole, center, start, amount < 0.5f ? end : half, clockwise);
        if (amount > 0.5f) DrawSweep(painter, whole, center, half, end, clockwise);
        DrawSweepEdge(painter, whole, center, start, !clockwise);
        DrawSweepEdge(painter, whole, center, end, clockwise);
    }
}
