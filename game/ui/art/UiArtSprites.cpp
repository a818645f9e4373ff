/*
 * Paints interface sprites from geometric shapes and keeps them in one map under text keys, so a
 * picture is painted on its first request and only looked up afterwards. Painted gives a painter a
 * pen that works in layout units, while Mask and PaintWell work directly in pixels. Wells and the
 * star ask for a ready picture first and are painted only when there is none. The map owns what is
 * painted here, so ResetStatics invalidates the pointers handed out before it.
 */
#include "engine/base/Statics.h"
#include "game/look/SdfCanvas.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiArt.h"
#include "game/ui/art/UiIcons.h"

#include <fmt/format.h>
#include <map>

using namespace Shapes;

namespace {
constexpr float Density = 1.5f; // pixels per layout unit in painted sprites
constexpr Color IconInk{0.13f, 0.15f, 0.34f};
constexpr Color PurpleInk{0.24f, 0.07f, 0.5f};

// The transparent comparison lets Cached search with a string_view without building a string.
std::map<std::string, std::unique_ptr<Sprite>, std::less<>> sprites;
// Stands below the map so that it is constructed after it and destroyed before it.
const Statics::Entry reset{&UiArt::ResetStatics};

// Paints in layout units, from the lower left corner. Feather widths are in pixels.
class UnitPen {
public:
    explicit UnitPen(SdfCanvas& target) : canvas(target) {}

    // The shape is scaled up to pixels, while a paint function gets each pixel scaled back, so
    // both are written in layout units: pixel (30, 15) reaches the paint as (20, 10). A plain
    // colour needs no conversion.
    template <Shape A, class Paint> void Fill(const A& shape, const Paint& paint, float feather = 1.2f) const {
        if constexpr (std::convertible_to<Paint, Color>)
            canvas.Fill(Scaled{shape, Density}, paint, feather);
        else
            canvas.Fill(Scaled{shape, Density}, [&](Vec2 pixel) { return paint(pixel / Density); }, feather);
    }
    template <Shape A> void Glow(const A& shape, Color color, float blur) const {
        // Unlike a feather, the blur is in layout units: 5 becomes 7.5 pixels.
        canvas.Glow(Scaled{shape, Density}, color, blur * Density);
    }

private:
    // Only a reference, so a pen must not outlive its canvas.
    SdfCanvas& canvas;
};

// Runs make only when the key is new. The key alone decides which picture comes back, so it must
// contain every value that changes the painting.
template <class Make> Sprite* Cached(std::string_view key, const Make& make) {
    const auto known = sprites.find(key);
    return (known != sprites.end() ? known : sprites.emplace(key, make()).first)->second.get();
}

template <class Paint> Sprite* Painted(std::string_view key, Vec2 size, const Paint& paint) {
    return Cached(key, [&] {
        // Rounds up so that a fraction of a pixel is not cut off: 67 layout units are 100.5 pixels
        // and get 101.
        const Vec2 pixels = glm::ceil(size * Density);
        SdfCanvas canvas(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
        paint(UnitPen(canvas));
        return canvas.ToSprite(fmt::format("Ui_{}", key));
    });
}

// A sliced sprite of a white shape, painted on a canvas of the given size.
template <Shape A> std::unique_ptr<Sprite> Mask(std::string_view key, Vec2 pixels, const A& shape, float feather) {
    SdfCanvas canvas(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    canvas.Fill(shape, Color::White, feather);
    // Leaves two pixels in the middle to stretch: a canvas 60 pixels wide has borders of 29 on
    // both sides.
    const Vec2 corner = pixels / 2.0f - 1.0f;
    return canvas.ToSprite(std::string(key), {corner.x, corner.y, corner.x, corner.y});
}

// A rounded rectangle whose top corners have another radius than the bottom ones.
auto RoundRect2(Vec2 center, Vec2 half, float topRadius, float bottomRadius) {
    // Heights grow upwards, so points at or above the centre belong to the top half.
    return [=, top = RoundRect{center, half, topRadius}, bottom = RoundRect{center, half, bottomRadius}](Vec2 point) {
        return point.y >= center.y ? top(point) : bottom(point);
    };
}

// White paint whose opacity is a function of the point.
template <class Alpha> auto WhiteBy(const Alpha& alpha) {
    // Keeps only a reference to the function, which must therefore live until the fill is done.
    // Callers hold it in a local variable.
    return [&alpha](Vec2 point) { return Color(1, 1, 1, Clamp01(alpha(point))); };
}

// A vertical gradient between two heights.
auto Upward(float from, float to, Color low, Color high) {
    // The two heights must differ, since their distance is the divisor.
    return [=](Vec2 point) { return Lerp(low, high, (point.y - from) / (to - from)); };
}

// A minimum that blends two distances once they differ by less than reach, which melts shapes
// together. Two equal distances of 4 with a reach of 10 give 4 - 10 * 0.25 = 1.5; further apart it
// is the plain minimum.
float SMin(float a, float b, float reach) {
    const float share = Clamp01(0.5f + 0.5f * (b - a) / reach);
    return b + (a - b) * share - reach * share * (1 - share);
}

// Name starts the cache key and the colours are not in it, so each set of colours needs its own
// name.
struct WellColors {
    std::string_view Name;
    Color Fill, Shade, Lip;
};

// Paints a well (sunken field) for when the kit's textures are missing.
std::unique_ptr<Sprite> PaintWell(float height, float radius, const WellColors& colors) {
    radius *= Density;
    // The radius is already in pixels here, the height is not. Height 40 and radius 12 give 2 * 18
    // + 24 = 60 by 60 pixels; the extra 24 leave a straight part between the corners.
    const Vec2 pixels = glm::ceil(Vec2(2 * radius + 16 * Density, height * Density)), center = pixels / 2.0f;
    const RoundRect body{center, center - 1.0f, radius};
    // Both grow with the well but have a minimum. At height 40 the drop is 3.6 units, or 5.4
    // pixels, and the lip 1.6 units, or 2.4 pixels.
    const float drop = std::max(2.0f, 0.09f * height) * Density, lip = std::max(1.5f, 0.04f * height) * Density;
    SdfCanvas canvas(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    canvas.Fill(body, colors.Fill, 1.2f);
    // Shifting the line inwards by half its width puts its outer side on the edge of the body. Its
    // opacity follows the fill but never drops below 0.35.
    canvas.Fill(Ring{Grown{body, -0.8f * Density}, 0.8f * Density},
                Color(0.02f, 0.02f, 0.09f, std::max(0.7f * colors.Fill.A, 0.35f)), 1.2f);
    const auto faded = [&](Color color, float from, float to) {
        return [=](Vec2 point) { return color.WithAlpha(color.A * SmoothStep(from, to, point.y)); };
    };
    // Cutting a lowered copy out of the body leaves a crescent along the top edge, which reads as
    // the shadow inside a hollow.
    canvas.Fill(body - Moved{body, {0, -drop}},
                faded(colors.Shade, center.y - 0.2f * body.Half.y, center.y + body.Half.y), 2.2f * Density);
    // The lip catches light along the lower half only. Its fade runs from the centre downwards, so
    // it is strongest at the bottom.
    canvas.Fill(Ring{Grown{body, -lip / 2}, lip / 2} & Below{center.y},
                faded(colors.Lip, center.y, center.y - body.Half.y), 1.2f);
    // Two pixels beyond the radius keep the curves out of the stretched middle. The cap stops
    // opposite borders from meeting on a low well.
    const Vec2 border = glm::min(Vec2(radius + 2), center - 1.0f);
    return canvas.ToSprite("UiInset", {border.x, border.y, border.x, border.y});
}

Sprite* Inset(float height, float radius, const WellColors& colors) {
    const bool isLight = colors.Fill.A > 0.8f && UiArt::Brightness(colors.Fill) > 0.5f;
    if (Sprite* well = UiKit::Well(height, radius, isLight)) return well;
    // Only painted wells get this tighter radius; UiKit::Well receives the requested one. At
    // height 40 the limit is 12.8, so radii of 14 and 20 share one key and picture. At height 8
    // half the height wins, giving 4.
    radius = std::min({radius, height / 2, Clamp(0.32f * height, 5, 16)});
    return Cached(fmt::format("{}{}r{}", colors.Name, height, radius),
                  [&] { return PaintWell(height, radius, colors); });
}

void PaintKnob(const UnitPen& pen, float diameter) {
    const float radius = diameter / 2;
    const Vec2 center(radius + UiArt::KnobMargin);
    // The shadow's circle ends 2 units below the knob, which leaves 6 of the 8 units of margin for
    // its blur.
    pen.Glow(Circle{center - Vec2(0, 3), radius - 1}, {0.05f, 0.02f, 0.2f, 0.45f}, 5);
    pen.Fill(Circle{center, radius}, Color(0.7f, 0.68f, 0.84f), 1.5f);
    pen.Fill(Circle{center, radius - 2.5f},
             Upward(center.y - radius, center.y + radius, {0.88f, 0.87f, 0.95f}, Color::White), 1.5f);
    pen.Fill(Ellipse{center + radius * Vec2(-0.18f, 0.42f), radius * Vec2(0.5f, 0.26f)}, Color(1, 1, 1, 0.9f), 2.5f);
}

void PaintStopwatch(const UnitPen& pen) {
    constexpr Vec2 Center{23, 22};
    constexpr float Radius = 16;
    // Takes positions as fractions of the radius, so the button and hands follow the size of the
    // case.
    const auto fromCenter = [&](float x, float y) { return Center + Radius * Vec2(x, y); };
    pen.Fill(RoundRect{Center + Vec2(0, Radius + 5), {5, 3.5f}, 1.5f}
                 | Capsule{Center + Vec2(0, Radius), Center + Vec2(0, Radius + 3), 2.5f}
                 | Capsule{fromCenter(0.75f, 0.75f), fromCenter(0.95f, 0.95f), 2.6f} | Circle{Center, Radius},
             IconInk);
    // Being 4 units smaller than the case, the face leaves an ink ring of that width.
    pen.Fill(Circle{Center, Radius - 4}, Color::White);
    pen.Fill(Capsule{Center, fromCenter(0, 0.62f), 2.3f} | Capsule{Center, fromCenter(0.45f, 0.2f), 2.3f}
                 | Circle{Center, 2.8f},
             IconInk);
}

void PaintNorbleIcon(const UnitPen& pen) {
    pen.Fill(Ellipse{{20, 15}, {16, 13}} | RoundRect{{20, 8}, {18, 5}, 5}, Color::White);
    pen.Fill(Ellipse{{14.5f, 15}, {2.6f, 3.4f}} | Ellipse{{25.5f, 15}, {2.6f, 3.4f}}, IconInk);
}

// The wing has three feathers under its front edge, each turned a little further and painted over the one before.
void PaintWing(const UnitPen& pen) {
    const FineEllipse front{{46, 46}, {30, 15}};
    const Several feathers{RotatedEllipse({38, 36}, {28, 8}, -18), RotatedEllipse({32, 27}, {24, 7}, -30),
                           RotatedEllipse({27, 19}, {18, 6.5f}, -42)};
    const auto wing = front | feathers;
    pen.Glow(Grown{Moved{wing, {0, -3}}, 4}, {0.15f, 0.04f, 0.32f, 0.35f}, 4);
    // The outline is the whole silhouette grown by 4 units, so it must be painted before the white
    // parts that cover its inside.
    pen.Fill(Grown{wing, 4}, PurpleInk);
    const auto white = Upward(17, 47, {0.86f, 0.84f, 0.96f}, Color::White);
    pen.Fill(front, white);
    for (const auto& feather : feathers.Parts) {
        // A lilac edge separates each feather from what lies beneath it. Intersecting it with the
        // wing keeps it off the dark outline.
        pen.Fill(Grown{feather, 1.6f} & wing, Color(0.62f, 0.57f, 0.82f));
        pen.Fill(feather, white);
    }
}

void PaintSpeedLines(const UnitPen& pen) {
    for (const Capsule& line :
         {Capsule{{12, 63}, {86, 71}, 7}, Capsule{{6, 42}, {100, 50}, 7}, Capsule{{16, 21}, {78, 29}, 7}}) {
        pen.Fill(line, PurpleInk);
        pen.Fill(Grown{line, -2.8f}, Color::White);
    }
}

void PaintJoystickBase(const UnitPen& pen) {
    constexpr Circle Disc{{130, 130}, 120};
    pen.Fill(
        Disc,
        [&](Vec2 point) {
            // Opacity rises with the square of the distance, from 0.16 at the centre through 0.2
            // halfway to 0.32 at the edge. The cap holds it there for feathered pixels just
            // outside the disc.
            const float out = Length(point - Disc.Center) / Disc.Radius;
            return Color(0.92f, 0.95f, 1, 0.16f + 0.16f * std::min(out * out, 1.0f));
        },
        1.5f);
    pen.Fill(Ring{Grown{Disc, -4}, 4}, Color(1, 1, 1, 0.75f), 1.5f);
    pen.Fill(Ring{Circle{Disc.Center, 0.56f * Disc.Radius}, 1.5f}, Color(1, 1, 1, 0.18f), 1.5f);
    for (const Vec2 way : {Vec2(1, 0), Vec2(0, 1), Vec2(-1, 0), Vec2(0, -1)}) {
        const Vec2 tip = Disc.Center + 0.86f * Disc.Radius * way, back = Disc.Center + 0.74f * Disc.Radius * way;
        // A quarter turn of the direction, so the two strokes start on either side and meet in the
        // tip as an arrowhead. The right one runs from x = 218.8 to x = 233.2.
        const Vec2 side = 13.0f * Vec2(-way.y, way.x);
        pen.Fill(Capsule{back + side, tip, 3.5f} | Capsule{back - side, tip, 3.5f}, Color(1, 1, 1, 0.8f), 1.5f);
    }
}

void PaintJoystickKnob(const UnitPen& pen) {
    // Sits 2 units above the middle of the picture to make room for the shadow, whose circle ends
    // 8 units above the lower edge.
    constexpr Circle Ball{{60, 62}, 48};
    pen.Glow(Moved{Ball, {0, -6}}, {0.02f, 0.05f, 0.2f, 0.4f}, 8);
    pen.Fill(Ball, Color(0.78f, 0.8f, 0.88f), 1.5f);
    pen.Fill(Grown{Ball, -3},
             Upward(Ball.Center.y - Ball.Radius, Ball.Center.y + Ball.Radius, {0.86f, 0.88f, 0.93f}, Color::White),
             1.5f);
    pen.Fill(Ellipse{Ball.Center + Ball.Radius * Vec2(-0.25f, 0.42f), Ball.Radius * Vec2(0.45f, 0.24f)},
             Color(1, 1, 1, 0.85f), 3);
}

void PaintRays(const UnitPen& pen) {
    constexpr Circle Disc{{170, 170}, 170};
    const auto light = [&](Vec2 point) {
        const Vec2 off = point - Disc.Center;
        const float left = Clamp01(1 - Length(off) / Disc.Radius);
        // The cosine makes 12 rays over a faint haze. The haze fades linearly and the rays with
        // the square: halfway out, the middle of a ray has 0.075 + 0.225 = 0.3. At the centre of a
        // ray the sum of 1.05 is clamped by WhiteBy.
        return 0.15f * left + 0.9f * SmoothStep(0.2f, 0.75f, 0.5f + 0.5f * std::cos(12 * Angle(off))) * left * left;
    };
    pen.Fill(Disc, WhiteBy(light), 2);
}

void PaintStar(const UnitPen& pen) {
    const Star<5> star({32, 31}, 27, 12);
    pen.Fill(Grown{star, 3}, Color(0.56f, 0.26f, 0.02f));
    pen.Fill(star, Upward(11, 51, {1, 0.62f, 0.08f}, {1, 0.95f, 0.45f}));
    pen.Fill(Ellipse{{27, 37}, {4, 3}}, Color(1, 1, 1, 0.8f), 1.5f);
}

void PaintShine(const UnitPen& pen) {
    const auto light = [](Vec2 point) {
        const Vec2 off = point - Vec2(32, 64);
        const float across = (off.x + 0.35f * off.y) / 9; // the shine is a slanted band of light
        // A bell curve across the band, multiplied by a fade along it. The factor 3 keeps full
        // strength over the inner two thirds of each half and fades in the last third, so the band
        // ends softly.
        return 0.75f * std::exp(-across * across / 2) * Clamp01(3 * (1 - std::abs(off.y) / 64));
    };
    pen.Fill(Everywhere(), WhiteBy(light), 1);
}

void PaintSoftDot(const UnitPen& pen) {
    // Solid up to 11.2 units from the centre and gone at 32, where the picture ends, so no square
    // edge shows.
    const auto light = [](Vec2 point) { return 1 - SmoothStep(0.35f, 1, Length(point - 32.0f) / 32); };
    pen.Fill(Everywhere(), WhiteBy(light), 1);
}

void PaintBubble(const UnitPen& pen) {
    constexpr Circle Ball{{12, 12}, 10};
    pen.Fill(Ball, Color(1, 1, 1, 0.14f));
    pen.Fill(Ring{Grown{Ball, -1.2f}, 1.1f}, Color(1, 1, 1, 0.8f));
    pen.Fill(Ellipse{{8.5f, 15.8f}, {2.6f, 1.6f}}, Color(1, 1, 1, 0.95f), 1.5f);
}

void PaintSplat(const UnitPen& pen) {
    constexpr struct {
        float Angle, Distance, Radius;
    } Lobes[] = {{0.3f, 24, 9}, {1.5f, 20, 7}, {2.6f, 26, 10}, {3.9f, 22, 8}, {5.1f, 25, 7.5f}};
    // A function from a point to a distance serves as a shape of its own. It starts with a disc of
    // radius 18, and each lobe reaches into that disc, so the blot stays in one piece.
    const auto splat = [&](Vec2 point) {
        const Vec2 off = point - 48.0f;
        float distance = Length(off) - 18;
        for (const auto& [angle, reach, radius] : Lobes)
            distance = SMin(distance, Length(off - reach * Vec2(std::cos(angle), std::sin(angle))) - radius, 10);
        return distance;
    };
    pen.Fill(splat, Color::White, 1.4f);
}

void PaintVignette(const UnitPen& pen) {
    // Clear within 22.4 units of the centre and fully opaque from 76.8, a distance that only the
    // corners reach.
    const auto light = [](Vec2 point) { return SmoothStep(0.35f, 1.2f, Length(point - 64.0f) / 64); };
    pen.Fill(Everywhere(), WhiteBy(light), 1);
}

} // namespace

void UiArt::ResetStatics() { sprites.clear(); }

Sprite* UiArt::SolidPill(Vec2 size, float radius) {
    const std::string key = fmt::format("solid{}x{}r{}", size.x, size.y, radius);
    return Cached(key, [&] {
        const Vec2 pixels = glm::ceil(size * Density);
        // The shape ends one pixel inside the canvas, which leaves room for its soft edge.
        return Mask(key, pixels, RoundRect{pixels / 2.0f, pixels / 2.0f - 1.0f, Density * std::min(radius, size.y / 2)},
                    1.2f);
    });
}

Sprite* UiArt::SolidRound(Vec2 size, float topRadius, float bottomRadius) {
    const std::string key = fmt::format("solidround{}x{}r{}/{}", size.x, size.y, topRadius, bottomRadius);
    return Cached(key, [&] {
        const Vec2 pixels = glm::ceil(size * MaskDensity);
        return Mask(key, pixels,
                    RoundRect2(pixels / 2.0f, pixels / 2.0f - 0.5f, MaskDensity * std::min(topRadius, size.y / 2),
                               MaskDensity * std::min(bottomRadius, size.y / 2)),
                    1.2f);
    });
}

Sprite* UiArt::RoundRing(Vec2 size, float topRadius, float bottomRadius, float width) {
    const std::string key = fmt::format("roundring{}x{}r{}/{}w{}", size.x, size.y, topRadius, bottomRadius, width);
    return Cached(key, [&] {
        // The canvas grows by the line's width on every side, while the outline keeps the size
        // used by SolidRound, so the line is centred on that shape's edge. Size 40 and width 2
        // give 132 pixels, with the line reaching 62.5 of the 66 from the centre.
        const Vec2 pixels = glm::ceil((size + 2 * width) * MaskDensity);
        const auto outline =
            RoundRect2(pixels / 2.0f, size * MaskDensity / 2.0f - 0.5f, MaskDensity * std::min(topRadius, size.y / 2),
                       MaskDensity * std::min(bottomRadius, size.y / 2));
        return Mask(key, pixels, Ring{outline, width * MaskDensity / 2}, 1.4f);
    });
}

Sprite* UiArt::InsetDark(float height, float radius) {
    return Inset(height, radius, {"dark", {0.04f, 0.04f, 0.16f, 0.5f}, {0, 0, 0.08f, 0.45f}, {1, 1, 1, 0.22f}});
}
Sprite* UiArt::InsetTrack(float height, float radius) {
    return Inset(height, radius, {"track", {0.07f, 0.08f, 0.22f, 0.9f}, {0, 0, 0.06f, 0.5f}, {1, 1, 1, 0.22f}});
}
Sprite* UiArt::InsetLight(float height, float radius) {
    return Inset(height, radius, {"light", {0.88f, 0.86f, 0.98f}, {0.42f, 0.33f, 0.7f, 0.3f}, {1, 1, 1, 0.9f}});
}

Sprite* UiArt::Knob(float diameter) {
    // The margin is part of the picture: diameter 50 gives 66 units, or 99 pixels.
    return Painted(fmt::format("knob{}", diameter), Vec2(std::ceil(diameter + 2 * KnobMargin)),
                   [=](const UnitPen& pen) { PaintKnob(pen, diameter); });
}
Sprite* UiArt::Stopwatch() { return Painted("stopwatch", {46, 50}, PaintStopwatch); }
Sprite* UiArt::NorbleIcon() { return Painted("norbleicon", {40, 34}, PaintNorbleIcon); }
Sprite* UiArt::Wing() { return Painted("wing", {84, 68}, PaintWing); }
Sprite* UiArt::SpeedLines() { return Painted("speedlines", {110, 90}, PaintSpeedLines); }
Sprite* UiArt::JoystickBase() { return Painted("joybase", {260, 260}, PaintJoystickBase); }
Sprite* UiArt::JoystickKnob() { return Painted("joyknob", {120, 120}, PaintJoystickKnob); }
Sprite* UiArt::Rays() { return Painted("rays", {340, 340}, PaintRays); }
// Prefer the shipped star, which matches the icons.
Sprite* UiArt::Star() {
    // Asked on every call, so the painted star enters the map only when Get returns null.
    Sprite* drawn = UiIconArt::Get("Star");
    return drawn ? drawn : Painted("star", {64, 64}, PaintStar);
}
Sprite* UiArt::Shine() { return Painted("shine", {64, 128}, PaintShine); }
Sprite* UiArt::SoftDot() { return Painted("softdot", {64, 64}, PaintSoftDot); }
Sprite* UiArt::Bubble() { return Painted("bubble", {24, 24}, PaintBubble); }
Sprite* UiArt::Splat() { return Painted("splat", {96, 96}, PaintSplat); }
Sprite* UiArt::Vignette() { return Painted("vignette", {128, 128}, PaintVignette); }
