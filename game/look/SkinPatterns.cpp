/*
 * Paints the patterns of skins, hands them to materials and draws preview pictures. RecipeOf picks
 * a paint function, a picture size and a mapping for a pattern. Get runs that function with a
 * PatternPen on the first request for a skin id and keeps the pixels and the texture. Apply passes
 * the texture to a material, while Preview reads the pixels through Sample to colour a jelly ball.
 * The maps behind Get and Preview have no lock, so calls must come from one thread at a time.
 */
#include "game/look/SkinPatterns.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/render/Material.h"
#include "game/look/SdfCanvas.h"

#include <fmt/format.h>
#include <map>

using namespace Shapes;

namespace {
constexpr float Soft = 1.6f; // feather of stamped shapes, in pixels
constexpr Color White = Color::White;

// A random seed that is the same for an id on every device.
int SeedOf(std::string_view id) {
    std::uint32_t lanes[] = {5381, 5381};
    std::size_t lane = 0;
    for (const char16_t unit : Unicode::Units(id)) {
        lanes[lane] = lanes[lane] * 33 ^ unit;
        lane = 1 - lane;
    }
    return static_cast<int>(lanes[0] + lanes[1] * 1566083941u);
}

// The canvas, colours and random numbers for one pattern. The numbers come in a fixed sequence for
// each id, so an added, removed or reordered Draw changes the look of existing skins.
class PatternPen {
public:
    PatternPen(const CosmeticDef& skin, Int2 size)
        : A(skin.ColorA), B(skin.ColorB), C(skin.ColorC), canvas(size.x, size.y), chance(SeedOf(skin.Id)) {}

    const Color A, B, C;

    float Draw() { return static_cast<float>(chance.NextDouble()); }
    template <class Paint> void FillAll(const Paint& paint) { canvas.Fill(Everywhere(), paint); }
    template <Shape Shape> void Fill(const Shape& shape, Color color, float feather) {
        canvas.Fill(shape, color, feather);
    }
    // Paints a shape whose centre is the origin at a position. Parts that reach past an edge appear at the opposite
    // one.
    template <Shape Shape> void Stamp(Vec2 place, float reach, const Shape& shape, Color color, float feather = Soft) {
        const Vec2 size(canvas.Width(), canvas.Height());
        // Paints nine copies, one picture size apart. With a place at x 250, a reach of 24 and a
        // width of 256, the middle copy is cut off at the edge, and the copy around -6 paints the
        // missing part from 0 to 18.
        for (int column = -1; column <= 1; ++column)
            for (int row = -1; row <= 1; ++row) {
                const Vec2 center = place + Vec2(column, row) * size;
                // Reach must cover the whole shape, or the clip cuts it off. The extra 2 pixels
                // leave room for the soft edge. Copies outside the picture get an empty clip and
                // cost little.
                canvas.SetClip(center - reach - 2.0f, center + reach + 2.0f);
                canvas.Fill(Moved{shape, center}, color, feather);
            }
        canvas.ClearClip();
    }
    SdfCanvas& Done() { return canvas; }

private:
    SdfCanvas canvas;
    SeededRandom chance;
};

// Calls `use` for 16 positions in four rows. Every second row is shifted by half a step.
template <class Use> void ForStaggered(const Use& use) {
    // Fits a picture of 256 x 256. The last place in a shifted row is 32 + 64 * 3 + 32 = 256,
    // right on the edge, where Stamp paints one half on either side.
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            use(Vec2((row % 2 ? 32 : 0) + 64 * column + 32, 64 * row + 32), row, column);
}

void PaintDots(PatternPen& pen) {
    ForStaggered([&](Vec2 place, int, int) { pen.Stamp(place, 24, Circle{Vec2(0), 20}, pen.A); });
}

void PaintHearts(PatternPen& pen) {
    ForStaggered([&](Vec2 place, int row, int column) {
        const bool isLarge = (row + column) % 2 == 0;
        const float radius = isLarge ? 22 : 15, tilt = static_cast<float>(3 * row % 5 - 2) * 9;
        const auto heart = [=, frame = Turned(Vec2(0), tilt)](Vec2 point) {
            return Heart{Vec2(0), radius}(frame(point));
        };
        pen.Stamp(place, 1.4f * radius, heart, isLarge ? pen.A : pen.C);
        pen.Stamp(place, 1.4f * radius, Ellipse{radius * Vec2(-0.35f, 0.3f), radius * Vec2(0.22f, 0.15f)},
                  White.WithAlpha(0.7f));
    });
}

void PaintStars(PatternPen& pen) {
    ForStaggered([&](Vec2 place, int row, int column) {
        // Separate variables fix the order of the draws, while the arguments of a single call may
        // be evaluated in any order. A star with five tips looks the same again after 72 degrees.
        const float aside = pen.Draw() - 0.5f, up = pen.Draw() - 0.5f, turn = pen.Draw() * 72;
        const float radius = (row + column) % 3 == 0 ? 25 : 17;
        place += 10.0f * Vec2(aside, up);
        const auto star = [&](float outer, float inner) { return Grown{Star<5>(Vec2(0), outer, inner, turn), 1.5f}; };
        pen.Stamp(place, 1.2f * radius, star(radius, 0.45f * radius), pen.A);
        pen.Stamp(place, 1.2f * radius, star(0.5f * radius, 0.22f * radius), pen.B);
    });
}

void PaintSprinkles(PatternPen& pen) {
    const Color colors[] = {pen.A, pen.B, pen.C, White, {0.62f, 0.38f, 1}, {0.4f, 0.9f, 0.45f}};
    for (std::size_t sprinkle = 0; sprinkle < 56; ++sprinkle) {
        const float x = pen.Draw(), y = pen.Draw(), angle = pen.Draw() * Pi, half = 9 + 4 * pen.Draw();
        const Vec2 end = half * Vec2(std::cos(angle), std::sin(angle));
        pen.Stamp(256.0f * Vec2(x, y), half + 6, Capsule{-end, end, 4.2f}, colors[sprinkle % std::size(colors)]);
    }
}

void PaintStripes(PatternPen& pen) {
    // One stripe from 34 to 94; the rest of the strip stays transparent.
    pen.Fill([](Vec2 point) { return std::abs(point.x - 64) - 30; }, pen.A, 3);
}

void PaintCow(PatternPen& pen) {
    pen.FillAll(pen.A);
    for (int spot = 0; spot < 6; ++spot) {
        const float x = pen.Draw(), y = pen.Draw(), radius = 26 + 16 * pen.Draw(), phase = 6 * pen.Draw();
        const Vec2 place(static_cast<float>(spot % 3 * 85) + 40 * x, static_cast<float>(spot / 3 * 128) + 60 * y);
        const auto outline = [=](Vec2 point) {
            // The factors 3 and 5 are whole, so the outline closes where Angle jumps from Pi to
            // -Pi. It bulges to at most 1.37 times the radius, which the reach of 1.8 covers.
            const float angle = Angle(point);
            return Length(point)
                   - radius * (1 + 0.25f * std::sin(3 * angle + phase) + 0.12f * std::sin(5 * angle + 2 * phase));
        };
        pen.Stamp(place, 1.8f * radius, outline, pen.B, 2);
    }
}

void PaintTiger(PatternPen& pen) {
    pen.FillAll(pen.A);
    const auto stripes = [](Vec2 point) {
        // Half a turn over the width. The even factors 4, 10 and 6 below make 2, 5 and 3 whole
        // waves of it, so the left and right edges meet.
        const float along = point.x * Pi / 256;
        const float up = point.y + 14 * std::sin(4 * along) + 5 * std::sin(10 * along + 1);
        const float stripe = FastFloor(up / 64);
        return std::abs(up - 64 * stripe - 32) - (7 + 6 * std::sin(6 * along + 1.7f * stripe));
    };
    pen.Fill(stripes, pen.B, 3);
}

void PaintWatermelon(PatternPen& pen) {
    pen.FillAll(pen.A);
    const auto band = [](Vec2 point) {
        const float up = point.y * Pi / 64;
        const float along = point.x + 7 * std::sin(40 * point.x / 256 + 5 * up) + 3 * std::sin(11 * up);
        return std::abs(Repeat(along, 256) - 128) - 40;
    };
    pen.Fill(band, pen.B, 4);
}

void PaintRainbow(PatternPen& pen) {
    constexpr Color Colors[] = {{0.62f, 0.32f, 1}, {0.25f, 0.45f, 1}, {0.2f, 0.85f, 1}, {0.3f, 0.92f, 0.38f},
                                {1, 0.92f, 0.25f}, {1, 0.55f, 0.15f}, {1, 0.25f, 0.4f}, {0.62f, 0.32f, 1}};
    pen.FillAll([&](Vec2 point) {
        // Seven steps between eight colours, the last equal to the first so that the repeat shows
        // no seam. At x 128.5 the place is 3.51, which gives a colour about 54 percent of the way
        // from entry 3 to entry 4.
        const float place = point.x / 256 * 7;
        const auto band = std::min(static_cast<std::size_t>(place), std::size(Colors) - 2);
        return Lerp(Colors[band], Colors[band + 1], SmoothStep(0.25f, 0.75f, place - static_cast<float>(band)));
    });
}

// An irregular pattern of high and low areas that repeats after 256 pixels.
float Patches(Vec2 point, float seed) {
    const float x = point.x * Tau / 256, y = point.y * Tau / 256;
    return 0.45f
           * (std::sin(2 * x + seed) * std::cos(3 * y + 1.7f * seed) + 0.6f * std::sin(2.3f * seed + 3 * (x + y))
              + 0.4f * std::cos(0.7f * seed + 4 * x - 2 * y) + 0.3f * std::sin(3.1f * seed + x + 5 * y));
}

void PaintCamo(PatternPen& pen) {
    pen.FillAll(pen.C);
    // Not a real distance: the factor 60 stretches the values so that the feathered edge stays
    // narrow. A covers the places where Patches is below 6 / 60 = 0.1.
    pen.Fill([](Vec2 point) { return Patches(point, 1.3f) * 60 - 6; }, pen.A, 3);
    pen.Fill([](Vec2 point) { return Patches(point + Vec2(97, 41), 2.1f) * 60 - 14; }, pen.B, 3);
}

void PaintChecker(PatternPen& pen) {
    pen.FillAll([&](Vec2 point) {
        const bool odd = (static_cast<int>(point.x / 64) + static_cast<int>(point.y / 64)) % 2;
        return odd ? pen.B : pen.A;
    });
}

void PaintFlowers(PatternPen& pen) {
    for (int flower = 0; flower < 9; ++flower) {
        const bool isSmall = flower % 2;
        const float radius = isSmall ? 16 : 24, turn = Radians(17 * static_cast<float>(flower));
        const int row = flower / 3;
        const Vec2 place(flower % 3 * 85 + 42 + (row % 2 ? 30 : 0), row * 85 + 42);
        const auto petals = [=](Vec2 point) {
            // The cosine makes five half waves in a full turn, and abs turns each into a petal. It
            // also closes the outline where Angle jumps, since the cosine has opposite signs on
            // the two sides.
            return Length(point) - radius * (0.62f + 0.38f * std::abs(std::cos(2.5f * (Angle(point) - turn))));
        };
        pen.Stamp(place, 1.3f * radius, petals, isSmall ? pen.C : pen.A);
        pen.Stamp(place, 0.5f * radius, Circle{Vec2(0), 0.32f * radius}, pen.B);
    }
}

void PaintDisco(PatternPen& pen) {
    constexpr Color Grout{0.12f, 0.08f, 0.2f};
    const Color colors[] = {pen.A, pen.B, pen.C};
    pen.FillAll([&](Vec2 point) {
        const Vec2 tile = glm::floor(point / 32.0f), within = point - 32.0f * tile;
        const Vec2 toEdge = glm::min(within, 32.0f - within);
        if (std::min(toEdge.x, toEdge.y) < 2) return Grout;
        const int column = static_cast<int>(tile.x), row = static_cast<int>(tile.y);
        const float light = 0.65f + 0.35f * Repeat(0.37f * tile.x + 0.61f * tile.y, 1);
        // A fixed mix that looks random: row 2, column 3 gives 26 + 21 + 1 = 48, remainder 0, so
        // colour A. The tiles don't use Draw; only the sparkles depend on the id.
        const Color& color = colors[(13 * row + 7 * column + row * column % 5) % 3];
        return Color(color.R * light, color.G * light, color.B * light);
    });
    for (int sparkle = 0; sparkle < 10; ++sparkle) {
        const float x = pen.Draw(), y = pen.Draw();
        pen.Stamp(256.0f * Vec2(x, y), 12, Grown{Star<5>(Vec2(0), 10, 2.5f), 1.5f}, White);
    }
}

struct Recipe {
    SkinPatterns::Mode Mapping;
    Int2 Size; // size of the pattern in pixels
    TextureSettings Settings;
    void (*Paint)(PatternPen& pen);
};

const Recipe& RecipeOf(SkinPattern pattern) {
    using enum SkinPatterns::Mode;
    // Strip needs only 4 rows, because its patterns change along x alone.
    constexpr Int2 Square{256, 256}, Strip{256, 4}, Belt{256, 64};
    constexpr TextureSettings Tiles{.Mips = true, .Repeat = true};
    constexpr TextureSettings Rows{.Mips = true, .Repeat = true, .AcrossOnly = true};
    constexpr TextureSettings PlainRows{.Repeat = true, .AcrossOnly = true};
    // The number of the pattern is the index, so the order must match SkinPattern. Numbers past
    // the end take the last recipe.
    static const Recipe recipes[] = {
        {Off, Square, Tiles, PaintDisco},
        {Tile, Square, Tiles, PaintDots},
        {Tile, Square, Tiles, PaintHearts},
        {Tile, Square, Tiles, PaintStars},
        {Tile, Square, Tiles, PaintSprinkles},
        {Band, Strip, Rows, PaintStripes},
        {Tile, Square, Tiles, PaintCow},
        {Tile, Square, Tiles, PaintTiger},
        {Angular, Belt, PlainRows, PaintWatermelon},
        {Band, Strip, Rows, PaintRainbow},
        {Tile, Square, Tiles, PaintCamo},
        {Tile, Square, Tiles, PaintChecker},
        {Tile, Square, Tiles, PaintFlowers},
        {Tile, Square, Tiles, PaintDisco},
    };
    return recipes[std::min(static_cast<std::size_t>(pattern), std::size(recipes) - 1)];
}

// A map doesn't move its entries, so references from Get stay valid while other skins are added.
// The key is the id alone: other colours under a known id don't cause a new painting.
std::map<std::string, SkinPatterns::Painted, std::less<>> patterns;
std::map<std::pair<std::string, int>, std::unique_ptr<Sprite>> previews;
const Statics::Entry reset{&SkinPatterns::ResetStatics};

// The jelly ball in the preview: a dome on a flat foot, lit from the upper left.
struct Ball {
    const SkinPatterns::Painted& Pattern;
    const CosmeticDef& Skin;
    float Size; // size of the picture in pixels
    // Computed from the members above, so the order of declaration matters. A picture of 100
    // pixels has its foot at (50, 20), radii of 46 and 56, and the ground at 18.
    Vec2 Foot = Size * Vec2(0.5f, 0.2f), Radii = Size * Vec2(0.46f, 0.56f);
    float Ground = Foot.y - 0.02f * Size;

    float operator()(Vec2 point) const {
        const Vec2 share = (point - Foot) / Radii;
        // Below the foot the height counts as 0, so the sides run straight down to the ground.
        const float dome = Radii.x * (Length({share.x, std::max(share.y, 0.0f)}) - 1);
        return std::max(dome, Ground - point.y);
    }
    Color Paint(Vec2 point) const {
        constexpr Color Body{0.45f, 0.66f, 1}, Deep{0.16f, 0.32f, 0.82f}, Rim{0.8f, 0.9f, 1};
        constexpr Vec3 ToLight{-0.44666252f, 0.7444375f, -0.4962917f};
        const Vec2 share = glm::clamp((point - Foot) / Radii, -1.0f, 1.0f);
        const float depth = std::sqrt(std::max(0.0f, 1 - glm::dot(share, share)));
        const Vec3 normal = Normalized(Vec3(share, -depth));
        const Color pattern = SkinPatterns::Sample(Pattern, SkinPatterns::ModeOf(Skin.Pattern),
                                                   {share.x, 0.9f * share.y, -depth}, Skin.PatternScale);
        Color color = Lerp(Body, Deep, 0.55f * depth * depth);
        // Transparent parts of the pattern let the jelly through. The pattern is mixed in before
        // the light, so it is shaded too, while the glow is added at the end and isn't dimmed.
        color = Lerp(color, pattern, pattern.A * Skin.PatternStrength);
        const float light = 0.62f + 0.38f * std::max(0.0f, glm::dot(normal, ToLight));
        color = Lerp(Color(color.R * light, color.G * light, color.B * light), Rim, 0.35f * std::pow(1 - depth, 3.0f));
        const float glow = 0.25f * pattern.A * Skin.PatternGlow;
        return {color.R + glow, color.G + glow, color.B + glow};
    }
};

// The jelly ball with round corners at its foot. An outline around it hides the sharp ones of the ball.
struct RoundedBall {
    Vec2 Foot, Radii;
    float Ground, Corner;

    [[gnu::always_inline]] float operator()(Vec2 point) const {
        const float dome = FineEllipse{Foot, Radii}({point.x, std::max(point.y, Foot.y)});
        // Rounds the corner as RoundRect does. With a corner of 5, a point 2 inside the dome and 1
        // above the ground gives (3, 4), whose length of 5 less the corner is 0. So it lies on the
        // outline, though the sharp ball contains it.
        const Vec2 past = Vec2(dome, Ground - point.y) + Corner;
        return std::min(std::max(past.x, past.y), 0.0f) + Shapes::Length(glm::max(past, 0.0f)) - Corner;
    }
};

Color PixelAt(const SkinPatterns::Painted& pattern, int x, int y) {
    // The remainder keeps the sign in C++, so -1 in a width of 256 needs the second step to become
    // 255.
    const int column = (x % pattern.Width + pattern.Width) % pattern.Width;
    const int row = (y % pattern.Height + pattern.Height) % pattern.Height;
    return pattern.Pixels[static_cast<std::size_t>(row * pattern.Width + column)];
}
} // namespace

SkinPatterns::Mode SkinPatterns::ModeOf(SkinPattern pattern) { return RecipeOf(pattern).Mapping; }

const SkinPatterns::Painted& SkinPatterns::Get(const CosmeticDef& skin) {
    const auto known = patterns.find(skin.Id);
    if (known != patterns.end()) return known->second;
    const Recipe& recipe = RecipeOf(skin.Pattern);
    PatternPen pen(skin, recipe.Size);
    recipe.Paint(pen);
    SdfCanvas& canvas = pen.Done();
    Painted& painted = patterns[skin.Id];
    // Must come before ToTexture, which fills colours into the transparent pixels of the canvas.
    painted.Pixels = canvas.Pixels();
    painted.Width = canvas.Width();
    painted.Height = canvas.Height();
    painted.Texture = canvas.ToTexture("Skin_" + skin.Id, recipe.Settings);
    return painted;
}

void SkinPatterns::Apply(Material* material, const CosmeticDef* skin) {
    static const PropertyId Picture("_SkinTex"), ModeNumber("_SkinMode"), Scale("_SkinScale"),
        Strength("_SkinStrength"), Glow("_SkinGlow"), Scroll("_SkinScroll");
    if (!material || !material->Has(ModeNumber)) return;
    // Without a suitable skin only the mode is set; the other properties keep their values.
    if (!skin || skin->Slot != CosmeticSlot::Skin || skin->Pattern == SkinPattern::None) {
        material->Set(ModeNumber, static_cast<float>(Mode::Off));
        return;
    }
    material->Set(Picture, Ref<::Texture>(Get(*skin).Texture.get()));
    material->Set(ModeNumber, static_cast<float>(ModeOf(skin->Pattern)));
    material->Set(Scale, skin->PatternScale);
    material->Set(Strength, skin->PatternStrength);
    material->Set(Glow, skin->PatternGlow);
    material->Set(Scroll, Vec4(skin->PatternScroll, 0, 0));
}

Color SkinPatterns::Sample(const Painted& pattern, Mode mode, Vec3 rest, float scale) {
    constexpr float BodyHeight = 0.9f;
    Vec2 place;
    if (mode == Mode::Tile) { // the origin is the top of the body; circles around it become circles in the pattern
        const Vec3 way = Normalized(rest - Vec3(0, 0.25f, 0));
        // 0 straight up, 1 level with the origin, 2 straight down. The clamp keeps acos from
        // returning NaN when rounding lifts y above 1. A level point towards +x with a scale of
        // 1.5 lands at (1.5, 0), which wraps to (0.5, 0).
        const float fromTop = std::acos(Clamp(way.y, -1, 1)) * (2 / Pi);
        const Vec2 aside(rest.x, rest.z);
        const Vec2 direction = glm::dot(aside, aside) > 1e-8f ? aside / Length(aside) : Vec2(1, 0);
        place = direction * (fromTop * scale);
        place -= glm::floor(place);
    } else if (mode == Mode::Band) {
        place = {Repeat(Clamp01(rest.y / BodyHeight) * scale, 1), 0.5f};
    } else {
        // The scale is rounded to a whole number of repeats, 5.4 to 5 for example, so that the
        // pattern meets itself where the angle jumps.
        place = {Repeat((Angle({rest.x, rest.z}) / Tau + 0.5f) * FastRound(scale), 1), Clamp01(rest.y / BodyHeight)};
    }
    // Pixel centres lie at halves: place 0.5 in a width of 256 gives 127.5, so pixels 127 and 128
    // count half each.
    const Vec2 pixel = place * Vec2(pattern.Width, pattern.Height) - 0.5f, corner = glm::floor(pixel);
    const Vec2 share = pixel - corner;
    const int x = static_cast<int>(corner.x), y = static_cast<int>(corner.y);
    return Lerp(Lerp(PixelAt(pattern, x, y), PixelAt(pattern, x + 1, y), share.x),
                Lerp(PixelAt(pattern, x, y + 1), PixelAt(pattern, x + 1, y + 1), share.x), share.y);
}

Sprite& SkinPatterns::Preview(const CosmeticDef& skin, int pixels) {
    std::unique_ptr<Sprite>& preview = previews[{skin.Id, pixels}];
    if (preview) return *preview;
    const auto size = static_cast<float>(pixels);
    const Ball ball{Get(skin), skin, size};
    const Vec2 foot = ball.Foot, radii = ball.Radii;
    SdfCanvas canvas(pixels, pixels);
    canvas.Fill(Ellipse{foot + Vec2(0, 0.01f * size), {0.95f * radii.x, 0.07f * size}},
                Color(0.05f, 0.02f, 0.2f, 0.28f), 0.05f * size);
    // For 100 pixels the ink is 2.6. The ring below then runs 0.8 outside the jelly with a half
    // width of 1.8, so it covers -1 to 2.6.
    const float ink = 0.026f * size, top = foot.y + radii.y;
    canvas.SetClip({0, ball.Ground - ink - 1}, {size, top + ink + 1});
    canvas.Fill(ball, [&](Vec2 point) { return ball.Paint(point); }, 1.5f);
    // The outline reaches one pixel into the jelly, so that no gap shows between them.
    canvas.Fill(Ring{Grown{RoundedBall{foot, radii, ball.Ground, 2.2f * ink}, 0.5f * (ink - 1)}, 0.5f * (ink + 1)},
                Color(0.06f, 0.05f, 0.24f), 1.5f);
    // This clip only saves time, as both highlights fit inside it. If they are moved or enlarged,
    // it may have to grow.
    canvas.SetClip({0, foot.y + 0.5f * radii.y}, {foot.x, top});
    canvas.Fill(Ellipse{foot + radii * Vec2(-0.42f, 0.68f), {0.24f * radii.x, 0.12f * radii.y}}, White.WithAlpha(0.85f),
                2);
    canvas.Fill(Circle{foot + radii * Vec2(-0.1f, 0.8f), 0.05f * radii.x}, White.WithAlpha(0.8f), 1.5f);
    canvas.ClearClip();
    const std::string name = "SkinPreview_" + skin.Id;
    preview = std::make_unique<Sprite>(name, canvas.ToTexture(name, {.Mips = true}));
    return *preview;
}

// Destroys what Get and Preview have returned, so references to it must no longer be used. Both
// paint again on the next call.
void SkinPatterns::ResetStatics() {
    patterns.clear();
    previews.clear();
}
