#include "engine/ui/Image.h"

#include "engine/ui/CanvasPainter.h"

#include <algorithm>
#include <cmath>

namespace {
using Corner = CanvasPainter::Corner;

// A convex outline with room for what two cuts add to four corners.
struct Outline {
    Corner Corners[6];
    std::size_t Count = 0;
};

// Keeps what lies to the left of a ray from the centre, or to its right.
Outline Cut(const Outline& from, Vec2 center, Vec2 ray, bool left) {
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
        const float share = before / (before - after);
        kept.Corners[kept.Count++] = {here.Place + (next.Place - here.Place) * share,
                                      here.Texel + (next.Texel - here.Texel) * share, here.Tint};
    }
    return kept;
}

Vec2 Turn(Vec2 ray, float angle) {
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {ray.x * cosine - ray.y * sine, ray.x * sine + ray.y * cosine};
}
} // namespace

void Image::SetSprite(Ref<Sprite> art) {
    if (kind == Kind::Sprite && art == sprite && !sprite.Lost()) return;
    kind = Kind::Sprite;
    sprite = std::move(art);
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
    const Vec2 both = glm::max((low + high) * unit, Vec2(1e-6f));
    const Vec2 shrink = glm::min(place.Size() / both, Vec2(1.0f)) * unit;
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
    const Vec2 center = (low + high) * 0.5f, size = high - low;
    if (fill == Fill::Bar) {
        if (side == Side::Left) high.x = low.x + size.x * amount;
        if (side == Side::Right) low.x = high.x - size.x * amount;
        if (side == Side::Bottom) high.y = low.y + size.y * amount;
        if (side == Side::Top) low.y = high.y - size.y * amount;
    }
    const Vec2 visibleLow = painter.Visible().Min(), visibleHigh = painter.Visible().Max();

    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (!fillsCenter && row == 1 && column == 1) continue;
            const Vec2 from(layout.Places[column].x, layout.Places[row].y);
            const Vec2 to(layout.Places[column + 1].x, layout.Places[row + 1].y);
            if (from.x >= to.x || from.y >= to.y) continue;
            const Vec2 first(layout.Texels[column].x, layout.Texels[row].y);
            const Vec2 last(layout.Texels[column + 1].x, layout.Texels[row + 1].y);
            const Vec2 step = (last - first) / (to - from); // texels a unit
            // Leaves out what is empty and what the bar has not reached.
            Vec2 a = glm::max(from, low), b = glm::min(to, high);
            if (step.x > 0) {
                a.x = std::max(a.x, from.x + (visibleLow.x - first.x) / step.x);
                b.x = std::min(b.x, from.x + (visibleHigh.x - first.x) / step.x);
            }
            if (step.y > 0) {
                a.y = std::max(a.y, from.y + (visibleLow.y - first.y) / step.y);
                b.y = std::min(b.y, from.y + (visibleHigh.y - first.y) / step.y);
            }
            if (a.x >= b.x || a.y >= b.y) continue;
            const Vec2 u = first + (a - from) * step, v = first + (b - from) * step;
            const Outline piece{
                {{a, u, tint}, {{b.x, a.y}, {v.x, u.y}, tint}, {b, v, tint}, {{a.x, b.y}, {u.x, v.y}, tint}}, 4};
            if (fill != Fill::Sweep || amount == 1) {
                painter.Shape({piece.Corners, 4});
                continue;
            }
            const Vec2 start = side == Side::Left    ? Vec2(-1, 0)
                               : side == Side::Right ? Vec2(1, 0)
                               : side == Side::Top   ? Vec2(0, 1)
                                                     : Vec2(0, -1);
            const float turn = clockwise ? -Tau : Tau;
            // Two halves, since an outline with more than half a turn would not be convex.
            for (float done = 0; done < amount; done += 0.5f) {
                const Vec2 first_ = Turn(start, turn * done), last_ = Turn(start, turn * std::min(amount, done + 0.5f));
                const Outline half = Cut(Cut(piece, center, first_, !clockwise), center, last_, clockwise);
                painter.Shape({half.Corners, half.Count});
            }
        }
    }
}
