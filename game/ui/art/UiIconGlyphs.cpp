/*
 * Builds icons from signed distance shapes, callables that take a point and return a value below
 * zero inside. Small builders join shapes with |, cut with - and clip with &, and nothing is
 * painted until Paint hands the result to a GlyphPen, which scales it to pixels, lays a shadow and
 * fills it white. The drop and the gem bypass the pen and stack coloured layers themselves. C++
 * binds - tighter than & and & tighter than |, so the parentheses decide which part a hole is cut
 * from. The only state changed is the canvas passed in.
 */
#include "game/ui/art/UiIconGlyphs.h"

#include "game/look/SdfCanvas.h"
#include "game/ui/art/UiIcon.h"

using namespace Shapes;

// Glyphs are drawn on a grid of 64 x 64 units with its origin at the lower left corner. A unit is two pixels.
namespace {
constexpr Vec2 Middle{32, 32};

// Endless horizontal and vertical bars: everything within HalfWidth of the line.
struct Row {
    // The full thickness is twice HalfWidth: Row{22, 1.3f} covers heights 20.7 to 23.3, where the
    // result is zero or less.
    float Height, HalfWidth;
    float operator()(Vec2 point) const { return std::abs(point.y - Height) - HalfWidth; }
};
struct Column {
    float Place, HalfWidth;
    float operator()(Vec2 point) const { return std::abs(point.x - Place) - HalfWidth; }
};

// Moves a shape from the origin to the middle of the grid and rotates it there.
template <Shape A> auto TurnedAboutMiddle(const A& shape, float degrees) {
    // The lambda holds its own copy of the shape because it outlives this call. The frame carries
    // a grid point back into the shape's own coordinates, so shapes passed in must be drawn around
    // (0, 0), as Ticket and Dice do.
    return [shape, frame = Turned(Middle, degrees)](Vec2 point) { return shape(frame(point)); };
}

auto Crown() {
    // Static storage keeps the corners alive after the return, which matters because the pen
    // evaluates the returned shape later. The other builders that return polygons do the same.
    static constexpr Vec2 Points[] = {{11, 16}, {9, 43}, {21.5f, 31}, {32, 49}, {42.5f, 31}, {55, 43}, {53, 16}};
    // The band is cut before the three balls join, so the cut can't touch them. Each ball sits 3
    // units above a tip of the polygon.
    return (Grown{Polygon{Points}, 1.5f} - Row{22, 1.3f})
           | Several{Circle{{9, 46}, 3.8f}, Circle{{32, 52}, 3.8f}, Circle{{55, 46}, 3.8f}};
}

auto ArrowUp() {
    static constexpr Vec2 Head[] = {{32, 54}, {50, 34}, {14, 34}};
    return Grown{Polygon{Head}, 1.5f} | RoundRect{{32, 22}, {6, 12}, 2};
}

auto Cloud() {
    return Several{Circle{{24, 30}, 10.5f}, Circle{{36, 35}, 13}, Circle{{46, 29}, 9}}
           | RoundRect{{35, 24}, {20, 5.5f}, 5};
}

// Crosses a glyph out with a slash, leaving a gap around the slash.
template <Shape A> auto Slashed(const A& glyph, const RotatedBox& slash) {
    // The gap is cut from the glyph first and the slash added last; the other way round, the cut
    // would remove the slash too.
    return (glyph - Grown{slash, 3.2f}) | slash;
}

// A person: head and shoulders.
auto Person(Vec2 foot, float scale) {
    // All offsets grow with the scale, so a smaller person keeps its proportions while standing on
    // the same foot point.
    const Vec2 head = foot + Vec2(0, 29.5f * scale);
    const Ellipse shoulders{foot + Vec2(0, scale), scale * Vec2(17.5f, 15)};
    // Clipping at the foot height gives the shoulders a flat base. The larger circle, 13 against
    // 9.5, is cut from the shoulders alone and leaves a gap of 3.5 units times the scale around
    // the head.
    return Circle{head, 9.5f * scale} | ((shoulders & Above{foot.y}) - Circle{head, 13 * scale});
}

auto Gear() {
    const auto tooth = [](float degrees) {
        const Vec2 way(std::cos(Radians(degrees)), std::sin(Radians(degrees)));
        // A tooth reaches from 15.5 to 26.5 units from the middle, since 21 is its centre and 5.5
        // its half length. It therefore overlaps the disc of radius 17.5 by 2 units and leaves no
        // seam.
        return RotatedBox(Middle + 21.0f * way, {5.5f, 5.6f}, 2.2f, degrees);
    };
    // The hole comes last, after disc and teeth are one shape.
    return (Circle{Middle, 17.5f}
            | Several{tooth(0), tooth(45), tooth(90), tooth(135), tooth(180), tooth(225), tooth(270), tooth(315)})
           - Circle{Middle, 7.5f};
}

auto Egg() {
    const auto shell = [](Vec2 point) { // an ellipse that gets slimmer toward the top
        // The factor falls from 1.12 at height 10 to 0.86 at height 56. The clamp holds it in that
        // range elsewhere, so the division below never meets zero.
        const float width = 1.12f - 0.26f * Clamp01((point.y - 10) / 46);
        // Dividing the sideways offset by the width stretches the ellipse; multiplying the result
        // by it brings the distance back to about grid units, so edges stay equally soft. At
        // height 30 the width is about 1.007 and the half width about 17.6 units.
        return width * FineEllipse{{32, 30}, {17.5f, 23.5f}}({(point.x - 32) / width + 32, point.y});
    };
    constexpr float Half = 1.7f;
    // Each stroke starts where the previous one ends, which makes one unbroken zigzag. It runs
    // from 14 to 51 across, past both sides of the shell at that height, so the egg falls into two
    // parts.
    return shell - Several{Capsule{{14, 31}, {21, 36}, Half}, Capsule{{21, 36}, {27, 29}, Half},
                           Capsule{{27, 29}, {33, 37}, Half}, Capsule{{33, 37}, {39, 29}, Half},
                           Capsule{{39, 29}, {45, 36}, Half}, Capsule{{45, 36}, {51, 31}, Half}};
}

auto Splat() {
    constexpr Vec2 Center{32, 30};
    std::array<Capsule, 7> rays;
    std::array<Circle, 7> drops;
    for (std::size_t ray = 0; ray < rays.size(); ++ray) {
        // The 0.3 radians turn the whole splat so that no ray points exactly sideways. The cast
        // makes this a float division.
        const float angle = Tau * static_cast<float>(ray) / 7 + 0.3f;
        const Vec2 way(std::cos(angle), std::sin(angle));
        // Rays 0, 2, 4 and 6 are long. With an odd count, the long rays 6 and 0 end up side by
        // side, which breaks the regular pattern.
        const bool isLong = ray % 2 == 0;
        // The distances of ray and drop belong together. A long ray ends 24.6 units out, counting
        // its round end, and runs into its drop, which starts at 22.8. A short one ends at 20.6,
        // just before its drop at 20.8.
        rays[ray] = {Center, Center + (isLong ? 20.0f : 17.0f) * way, isLong ? 4.6f : 3.6f};
        drops[ray] = {Center + (isLong ? 26.0f : 23.0f) * way, isLong ? 3.2f : 2.2f};
    }
    return Circle{Center, 14} | Several<Capsule, 7>{rays} | Several<Circle, 7>{drops};
}

auto Calendar() {
    const auto posts = Capsule{{22, 44}, {22, 54}, 3} | Capsule{{42, 44}, {42, 54}, 3};
    // Columns lie at 20.5, 32 and 43.5, evenly about the middle; rows count downward, at heights
    // 27 and 16.5.
    const auto day = [](int column, int row) {
        return RoundRect{
            {20.5f + 11.5f * static_cast<float>(column), 27 - 10.5f * static_cast<float>(row)}, {3.6f, 3.4f}, 1.2f};
    };
    const Several days{day(0, 0), day(1, 0), day(2, 0), day(0, 1), day(1, 1), day(2, 1)};
    // The posts are cut out of the page 3 units wider than they are and then put back, so they
    // stand in a gap where they cross its top edge at height 47.
    return (RoundRect{{32, 28}, {21, 19}, 5} - days - Grown{posts, 3}) | posts;
}

auto Checklist() {
    const auto row = [](float height) {
        return Ring{RoundRect{{15, height}, {6, 6}, 2}, 2.2f} | RoundRect{{42, height}, {14, 3}, 2};
    };
    const auto tick = [](float height) {
        // Both strokes share this foot, so they meet without a notch. It is measured from the
        // row's height, which keeps tick and box together when a row moves.
        const Vec2 foot(14, height - 3.5f);
        return Capsule{{10.5f, height}, foot, 1.8f} | Capsule{foot, {19.5f, height + 4}, 1.8f};
    };
    // The row at height 16 gets no tick and shows an empty box.
    return row(48) | row(32) | row(16) | tick(48) | tick(32);
}

auto Hourglass() {
    // The corners run once around the outline, down the right side and up the left. The two inner
    // ones, at 35.6 and 28.4, leave a waist 7.2 units wide instead of letting the sides cross.
    static constexpr Vec2 Glass[] = {{16.5f, 48.5f}, {47.5f, 48.5f}, {35.6f, 32},
                                     {47.5f, 15.5f}, {16.5f, 15.5f}, {28.4f, 32}};
    static constexpr Vec2 SandAbove[] = {{23.5f, 42.5f}, {40.5f, 42.5f}, {32, 34.6f}};
    static constexpr Vec2 SandBelow[] = {{32, 29.5f}, {42.2f, 20.6f}, {21.8f, 20.6f}};
    // A negative growth shrinks the two heaps of sand by 0.8 units, which widens the space between
    // them and the glass.
    return RoundRect{{32, 52.5f}, {19, 4.4f}, 3.2f} | RoundRect{{32, 11.5f}, {19, 4.4f}, 3.2f}
           | Ring{Polygon{Glass}, 2.2f} | Grown{Polygon{SandAbove}, -0.8f} | Grown{Polygon{SandBelow}, -0.8f};
}

auto Medal() {
    constexpr Circle Disc{{32, 23}, 15.5f};
    const auto ribbons = RotatedBox({24.5f, 48}, {5.2f, 11}, 1.5f, 18) | RotatedBox({39.5f, 48}, {5.2f, 11}, 1.5f, -18);
    // Ring and star are cut from the disc alone, before the ribbons join. The ribbons lose a disc
    // 1.5 units larger, so a thin gap separates them from the medal.
    return (Disc - Ring{Circle{Disc.Center, 11}, 1.6f} - Grown{Star<5>(Disc.Center, 6.8f, 3), 0.6f})
           | (ribbons - Grown{Disc, 1.5f});
}

auto Pencil() {
    static constexpr Vec2 Tip[] = {{14, 14}, {31.6f, 22.4f}, {22.4f, 31.6f}};
    // Measures how far a point lies along the rising diagonal; 0.7071 is one over the square root
    // of two. The point (14, 14) gives about 19.8.
    const auto along = [](Vec2 point) { return (point.x + point.y) * 0.70710677f; };
    const auto ring = [=](Vec2 point) { return std::abs(along(point) - 55.5f) - 1.3f; };
    const auto tipEnd = [=](Vec2 point) { return along(point) - 37.4f; };
    // The body is centred at about 51.25 along the diagonal with a half length of 11.75, so it
    // starts at 39.5. The tip is clipped at 37.4, which leaves a gap of about 2 units. The ring
    // cuts a band from 54.2 to 56.8.
    return (RotatedBox({36.24f, 36.24f}, {11.75f, 6.5f}, 2.5f, 45) - ring) | (Grown{Polygon{Tip}, 0.8f} & tipEnd);
}

auto Shield() {
    static constexpr Vec2 Points[] = {{12, 51}, {32, 57}, {52, 51}, {50, 30}, {32, 7}, {14, 30}};
    // Taking the column out of the field keeps it white in the end, because the field is what gets
    // removed from the shield.
    const auto field = Grown{Polygon{Points}, -6.5f} - Column{32, 2.5f}; // split into two halves
    // What remains is a rim about 8 units thick, 1.5 outside the corners' outline and 6.5 inside,
    // plus an upright bar 5 units wide.
    return Grown{Polygon{Points}, 1.5f} - field;
}

auto Ticket() {
    // The circles are centred on the short edges, 24 units from the middle, so only their inner
    // halves bite into the ticket.
    const Several notches{Circle{{-24, 0}, 5}, Circle{{24, 0}, 5}};
    const Several holes{Circle{{11, -8}, 1.6f}, Circle{{11, -2.6f}, 1.6f}, Circle{{11, 2.8f}, 1.6f},
                        Circle{{11, 8.2f}, 1.6f}};
    return TurnedAboutMiddle(RoundRect{{0, 0}, {24, 15}, 4} - notches - holes, -22);
}

auto Dice() {
    constexpr float Off = 8.5f, Pip = 3.9f;
    const Several pips{Circle{{-Off, Off}, Pip}, Circle{{Off, Off}, Pip}, Circle{{0, 0}, Pip},
                       Circle{{-Off, -Off}, Pip}, Circle{{Off, -Off}, Pip}};
    return TurnedAboutMiddle(RoundRect{{0, 0}, {19.5f, 19.5f}, 7} - pips, 14);
}

auto Trophy() {
    const auto cup = (Circle{{32, 41}, 15} & Below{50}) | RoundRect{{32, 49.5f}, {16, 3}, 1.5f};
    // Angles are in degrees, counterclockwise from the right: 90 to 270 is the left half of a
    // circle, -90 to 90 the right half.
    const auto handles = Arc({16.5f, 42}, 6.5f, 90, 270, 2.6f) | Arc({47.5f, 42}, 6.5f, -90, 90, 2.6f);
    const auto foot = RoundRect{{32, 22}, {3.6f, 5.5f}, 1} | RoundRect{{32, 17}, {7.5f, 2.2f}, 1}
                      | RoundRect{{32, 11.5f}, {12.5f, 3.8f}, 2};
    return (cup - Grown{Star<5>({32, 38}, 7, 3), 0.4f}) | handles | foot;
}

// An almond-shaped eye with a pupil.
auto Eye(Vec2 center, float lid, float lidOffset, float iris, float pupil) {
    // The almond is the overlap of two large circles shifted down and up. Its half height is lid
    // minus lidOffset, so lid must be the larger: 29 and 15 give 14 units up and about 24.8
    // sideways.
    const auto almond = Circle{center - Vec2(0, lidOffset), lid} & Circle{center + Vec2(0, lidOffset), lid};
    return (almond - Circle{center, iris}) | Circle{center, pupil};
}

auto Spiral() {
    const auto line = [](Vec2 point) { return SpiralDistance(point - Middle, 9.5f) - 2.7f; };
    // The spiral line has no end of its own, so the circle of radius 26 cuts it off. The small
    // disc covers its start.
    return (line & Circle{Middle, 26}) | Circle{Middle, 4.5f};
}

// Paints a white glyph with a soft shadow slightly below it.
struct GlyphPen {
    SdfCanvas& Canvas;

    template <Shape Glyph> void operator()(const Glyph& glyph) const {
        // From here on lengths are pixels: the shadow drops by 4.4 pixels, which is 2.2 grid
        // units.
        const Scaled large{glyph, 2};
        // The shadow has to go first, since the fill must cover the part of it under the glyph.
        Canvas.Glow(Moved{large, {0, -4.4f}}, Color(0, 0, 0, 0.28f), 5.6f);
        Canvas.Fill(large, Color::White, 1.4f);
    }
};

template <std::size_t Count> void FillFacet(SdfCanvas& canvas, const Vec2 (&corners)[Count], Color color) {
    // Growing comes after scaling, so 0.3 is in pixels. Neighbouring facets then overlap slightly,
    // and the dark layer underneath doesn't show through as a seam.
    canvas.Fill(Grown{Scaled{Polygon{corners}, 2}, 0.3f}, color, 1.2f);
}
} // namespace

void UiIconGlyphs::Paint(SdfCanvas& canvas, UiIcon icon) {
    const GlyphPen pen{canvas};
    // Every case but None returns, so the disc after the switch is reached only by None and by
    // numbers outside the enum. A new case that forgets to return would paint the disc over its
    // glyph.
    switch (icon) {
    case UiIcon::Gear:
        return pen(Gear());
    case UiIcon::Close:
        return pen(Capsule{{19, 19}, {45, 45}, 5.2f} | Capsule{{19, 45}, {45, 19}, 5.2f});
    case UiIcon::Check:
        return pen(Capsule{{15, 33}, {27, 21}, 5.6f} | Capsule{{27, 21}, {49, 45}, 5.6f});
    case UiIcon::Back:
        return pen(Capsule{{39, 13}, {23, 32}, 5.6f} | Capsule{{23, 32}, {39, 51}, 5.6f});
    case UiIcon::Forward:
        return pen(Capsule{{25, 13}, {41, 32}, 5.6f} | Capsule{{41, 32}, {25, 51}, 5.6f});
    case UiIcon::Plus:
        return pen(Capsule{{32, 15}, {32, 49}, 5.4f} | Capsule{{15, 32}, {49, 32}, 5.4f});
    case UiIcon::Globe:
        // The two upper and lower lines are clipped because they are longer than the globe is wide
        // there: at height 43.5 it spans only about 15.6 to 48.4, while the line runs from 14 to
        // 50.
        return pen(Ring{Circle{Middle, 20}, 2.7f} | Ring{FineEllipse{Middle, {8.5f, 20}}, 2.4f}
                   | Capsule{{12, 32}, {52, 32}, 2.4f}
                   | ((Capsule{{14, 43.5f}, {50, 43.5f}, 2.1f} | Capsule{{14, 20.5f}, {50, 20.5f}, 2.1f})
                      & Circle{Middle, 19}));
    case UiIcon::Speaker: {
        static constexpr Vec2 Horn[] = {{14, 25.5f}, {23, 25.5f}, {33, 16}, {33, 48}, {23, 38.5f}, {14, 38.5f}};
        return pen(Grown{Polygon{Horn}, 1.5f} | Arc({34, 32}, 9.5f, -48, 48, 2.7f)
                   | Arc({34, 32}, 17.5f, -48, 48, 2.7f));
    }
    case UiIcon::Music:
        // The second note is the first one moved by (24, 4), and the beam rises by the same
        // amount, so a change to one note has to be repeated in the other.
        return pen(RotatedEllipse({21.5f, 17}, {7.6f, 5.6f}, -20) | RotatedEllipse({45.5f, 21}, {7.6f, 5.6f}, -20)
                   | RoundRect{{27.3f, 33.5f}, {2.4f, 16}, 1.2f} | RoundRect{{51.3f, 37.5f}, {2.4f, 16}, 1.2f}
                   | Capsule{{27.3f, 47}, {51.3f, 51}, 3.6f});
    case UiIcon::Vibrate:
        return pen(Ring{RoundRect{Middle, {9.5f, 17}, 4.5f}, 2.5f} | Capsule{{29.5f, 20.5f}, {34.5f, 20.5f}, 1.7f}
                   | Arc(Middle, 18.5f, 148, 212, 2.3f) | Arc(Middle, 25, 160, 200, 2.3f)
                   | Arc(Middle, 18.5f, -32, 32, 2.3f) | Arc(Middle, 25, -20, 20, 2.3f));
    case UiIcon::Info:
        return pen(Circle{{32, 47.5f}, 5.2f} | RoundRect{{32, 26}, {4.8f, 12.5f}, 4.5f});
    case UiIcon::Alert: {
        static constexpr Vec2 Stem[] = {{28, 26}, {36, 26}, {38.5f, 50}, {25.5f, 50}};
        return pen(Circle{{32, 15.5f}, 5.2f} | Grown{Polygon{Stem}, 3});
    }
    case UiIcon::Star:
        return pen(Grown{Star<5>({32, 31}, 24, 10.5f), 1.5f});
    case UiIcon::Play: {
        static constexpr Vec2 Points[] = {{25, 18}, {25, 46}, {48, 32}};
        return pen(Grown{Polygon{Points}, 3.5f});
    }
    case UiIcon::Palette:
        // The last circle lies on the lower right rim and overlaps the first hole, their centres
        // being 9.7 units apart against radii adding up to 11.1. The hole is therefore open to the
        // edge.
        return pen(FineEllipse{Middle, {23, 19}} - Circle{{41.5f, 23}, 4.6f}
                   - Several{Circle{{20.5f, 35}, 4.2f}, Circle{{30, 42.5f}, 4.2f}, Circle{{41, 40}, 4.2f}}
                   - Circle{{47, 15}, 6.5f});
    case UiIcon::Drop:
        return PaintDrop(canvas);
    case UiIcon::Gem:
        return PaintGem(canvas);
    case UiIcon::Dice:
        return pen(Dice());
    case UiIcon::Edit:
        return pen(Pencil());
    case UiIcon::User:
        return pen(Circle{{32, 41.5f}, 10} | ((Ellipse{{32, 12}, {19, 16}} & Above{11}) - Circle{{32, 41.5f}, 13.5f}));
    case UiIcon::Bag:
        return pen((RoundRect{{32, 24}, {19, 16}, 5} - Capsule{{17, 33}, {47, 33}, 1.4f})
                   | Arc({32, 40}, 9.5f, 0, 180, 3));
    case UiIcon::Hanger:
        return pen(Capsule{{9, 17}, {55, 17}, 3.2f} | Capsule{{9, 17}, {32, 36}, 3.2f}
                   | Capsule{{55, 17}, {32, 36}, 3.2f} | Capsule{{32, 36}, {32, 40}, 2.8f}
                   | Arc({32, 45.5f}, 5.5f, -90, 200, 2.8f));
    case UiIcon::Trophy:
        return pen(Trophy());
    case UiIcon::Users: {
        const auto front = Person({25, 10}, 0.95f);
        // The rear person loses a widened copy of the front one, so the two stay apart where they
        // overlap.
        return pen(front | (Person({42, 16}, 0.78f) - Grown{front, 3.2f}));
    }
    case UiIcon::Calendar:
        return pen(Calendar());
    case UiIcon::Home: {
        static constexpr Vec2 Roof[] = {{7, 31}, {32, 54}, {57, 31}};
        // The door reaches down to height 5, below the wall's lower edge at 8, so it is open at
        // the bottom.
        return pen((Grown{Polygon{Roof}, 2.5f} | RoundRect{{32, 21}, {15.5f, 13}, 3})
                   - RoundRect{{32, 13}, {5, 8}, 2.5f});
    }
    case UiIcon::Pause:
        return pen(RoundRect{{23.5f, 32}, {5.5f, 17}, 2.8f} | RoundRect{{40.5f, 32}, {5.5f, 17}, 2.8f});
    case UiIcon::Lock:
        return pen(
            Arc({32, 37}, 10, 0, 180, 3.2f) | Capsule{{22, 30}, {22, 37}, 3.2f} | Capsule{{42, 30}, {42, 37}, 3.2f}
            | (RoundRect{{32, 21}, {17, 13.5f}, 4} - (Circle{{32, 24}, 4.2f} | Capsule{{32, 23}, {32, 14.5f}, 2})));
    case UiIcon::Copy: {
        constexpr RoundRect Front{{26, 26}, {13, 14}, 4};
        return pen(Front | (Ring{RoundRect{{38.5f, 38.5f}, {13, 14}, 4}, 2.8f} - Grown{Front, 3.5f}));
    }
    case UiIcon::Gift: {
        const auto box = RoundRect{{32, 19}, {17, 12.5f}, 3} | RoundRect{{32, 36.5f}, {20.5f, 5.5f}, 2.5f};
        const auto bow = Ring{Ellipse{{24.5f, 47.5f}, {7, 5}}, 2.6f} | Ring{Ellipse{{39.5f, 47.5f}, {7, 5}}, 2.6f};
        // The row separates lid and box, which overlap between 31 and 31.5. The bow joins after
        // the cuts and is clipped at 43, one unit above the lid.
        return pen((box - Column{32, 2.4f} - Row{30, 1.6f}) | (bow & Above{43}));
    }
    case UiIcon::Crown:
        return pen(Crown());
    case UiIcon::Clock:
        return pen(Ring{Circle{Middle, 19.5f}, 3.2f} | Capsule{Middle, {32, 44}, 2.8f}
                   | Capsule{Middle, {41, 27}, 2.8f});
    case UiIcon::Bolt: {
        static constexpr Vec2 Points[] = {{37, 58}, {16, 29}, {30, 29}, {25, 6}, {48, 36}, {34, 36}};
        return pen(Grown{Polygon{Points}, 1.6f});
    }
    case UiIcon::Norble:
        return pen((FineEllipse{{32, 18}, {25, 31}} & Above{13})
                   - Several{FineEllipse{{24.5f, 30}, {3.6f, 5.2f}}, FineEllipse{{39.5f, 30}, {3.6f, 5.2f}}});
    case UiIcon::Egg:
        return pen(Egg());
    case UiIcon::Merge:
        return pen(Several{Circle{{13, 47}, 7}, Circle{{13, 17}, 7}, Circle{{13, 32}, 5}}
                   | Capsule{{22, 44}, {29, 37}, 2.3f} | Capsule{{22, 20}, {29, 27}, 2.3f}
                   | (Circle{{44, 32}, 14} - Sparkle({44, 32}, 8, 2.4f)));
    case UiIcon::RoleHeavy:
        return pen(Shield());
    case UiIcon::RoleStriker:
        return pen(Grown{Star<8>(Middle, 27, 14), 1.5f} - Circle{Middle, 6});
    case UiIcon::RoleAgile:
        return pen(Several{Capsule{{14, 50}, {30, 32}, 4.6f}, Capsule{{30, 32}, {14, 14}, 4.6f},
                           Capsule{{32, 50}, {48, 32}, 4.6f}, Capsule{{48, 32}, {32, 14}, 4.6f}});
    case UiIcon::RoleControl:
        return pen((Arc({32, 30}, 14, 180, 360, 6) | RoundRect{{18, 41}, {6, 11}, 1} | RoundRect{{46, 41}, {6, 11}, 1})
                   - Row{43, 1.6f});
    case UiIcon::AbilityWave: {
        // Negative in two wedges to the left and right, up to about 43.5 degrees from the
        // horizontal. The point (52, 32) gives -19 and is kept, (32, 52) gives 20 and is dropped.
        // The ball in the middle isn't clipped.
        const auto sides = [](Vec2 point) { return std::abs(point.y - 32) - 0.95f * std::abs(point.x - 32); };
        return pen(Circle{Middle, 7.5f}
                   | ((Ring{Circle{Middle, 15.5f}, 2.9f} | Ring{Circle{Middle, 25}, 2.9f}) & sides));
    }
    case UiIcon::AbilityBlackHole:
        return pen(Spiral());
    case UiIcon::AbilityIron:
        return pen((FineEllipse{{32, 25}, {19, 17}} | Arc({32, 41}, 11, 0, 180, 3.8f))
                   - RotatedEllipse({25, 29}, {3, 6}, -28.65f));
    case UiIcon::AbilityShell:
        return pen(Ring{Circle{Middle, 22}, 3} | Circle{Middle, 9} | Arc(Middle, 15.5f, 105, 165, 2.2f));
    case UiIcon::AbilityMeteor:
        return pen((Circle{{41, 24}, 12} | Capsule{{36, 34}, {14, 55}, 3.6f} | Capsule{{30, 27}, {9, 40}, 2.8f}
                    | Capsule{{44, 38}, {30, 58}, 2.6f})
                   - Circle{{45, 20}, 3.5f});
    case UiIcon::AbilityRush:
        // The crown is scaled about the origin and then moved. Its left ball ends up at about
        // 16.9, just clear of the longest line, which ends at 16.4.
        return pen(Several{Capsule{{3, 40}, {12, 40}, 2.4f}, Capsule{{2, 30}, {14, 30}, 2.4f},
                           Capsule{{3, 20}, {12, 20}, 2.4f}}
                   | Moved{Scaled{Crown(), 0.85f}, {12.5f, 4}});
    case UiIcon::AbilityJet: {
        static constexpr Vec2 Tail[] = {{42, 45}, {42, 19}, {14, 32}};
        return pen(((Circle{{42, 32}, 13} | Polygon{Tail}) - RotatedEllipse({45, 37}, {3.2f, 5}, 34.4f))
                   | Capsule{{4, 44}, {14, 44}, 2.3f} | Capsule{{4, 20}, {14, 20}, 2.3f});
    }
    case UiIcon::AbilityInk:
        return pen(Splat());
    case UiIcon::ArrowUp:
        return pen(ArrowUp());
    case UiIcon::ArrowDown:
        // Mirrors the upward arrow at height 32: its tip at 54 moves to 10. Changes to ArrowUp
        // thus reach both icons.
        return pen([up = ArrowUp()](Vec2 point) { return up({point.x, 64 - point.y}); });
    case UiIcon::Sparkle:
        return pen(Grown{Sparkle({28, 30}, 22, 6), 1} | Grown{Sparkle({49, 49}, 10, 3), 0.8f});
    case UiIcon::Aura:
        return pen(Ring{FineEllipse{{32, 22}, {25, 10}}, 3.2f} | Grown{Sparkle({22, 44}, 9, 2.6f), 0.6f}
                   | Grown{Sparkle({42, 50}, 7, 2), 0.6f});
    case UiIcon::Eye:
        return pen(Eye(Middle, 29, 15, 9.5f, 5));
    case UiIcon::Hat:
        return pen(RoundRect{{32, 16}, {25, 4.2f}, 4}
                   | (RoundRect{{32, 34}, {14.5f, 16}, 3} - RoundRect{{32, 25}, {16, 2.2f}, 1}));
    case UiIcon::Glasses:
        return pen(Ring{Circle{{19, 29}, 10.5f}, 3.2f} | Ring{Circle{{45, 29}, 10.5f}, 3.2f}
                   | Arc({32, 30}, 5.5f, 20, 160, 2.6f) | Capsule{{8.5f, 33}, {4, 40}, 2.6f}
                   | Capsule{{55.5f, 33}, {60, 40}, 2.6f});
    case UiIcon::Mouth:
        return pen((Circle{{32, 41}, 23} & Below{41})
                   - (RoundRect{{32, 33}, {19, 1.8f}, 1} | Arc({32, 13}, 9, 30, 150, 1.6f)));
    case UiIcon::Pattern:
        return pen(Circle{Middle, 24}
                   - Several{Circle{{24, 40}, 5}, Circle{{41, 38}, 4}, Circle{{33, 25}, 4.5f}, Circle{{20, 24}, 3}});
    case UiIcon::NoneSign:
        return pen(Ring{Circle{Middle, 20}, 4} | Capsule{{18, 18}, {46, 46}, 4});
    case UiIcon::TryOn:
        return pen(Eye({28, 28}, 26, 13.5f, 8.5f, 4.5f) | Grown{Sparkle({50, 50}, 10, 3), 0.8f});
    case UiIcon::Target:
        return pen(Ring{Circle{Middle, 24}, 4} | Ring{Circle{Middle, 13.5f}, 3.4f} | Circle{Middle, 4.5f});
    case UiIcon::Medal:
        return pen(Medal());
    case UiIcon::Ticket:
        return pen(Ticket());
    case UiIcon::Reroll: {
        // The lower head is the upper one turned by half a circle, each corner being 64 minus its
        // partner, and the arcs are 180 degrees apart as well. Edit both halves together.
        static constexpr Vec2 UpperHead[] = {{51.9f, 48.7f}, {38.1f, 37.1f}, {52.1f, 34.5f}};
        static constexpr Vec2 LowerHead[] = {{12.1f, 15.3f}, {25.9f, 26.9f}, {11.9f, 29.5f}};
        return pen(Arc(Middle, 17, 40, 155, 4) | Arc(Middle, 17, 220, 335, 4) | Grown{Polygon{UpperHead}, 0.8f}
                   | Grown{Polygon{LowerHead}, 0.8f});
    }
    case UiIcon::Checklist:
        return pen(Checklist());
    case UiIcon::Cloud:
        return pen(Cloud());
    case UiIcon::CloudOff:
        return pen(Slashed(Cloud(), RotatedBox({32, 31}, {25, 2.4f}, 1.5f, 42)));
    case UiIcon::Door:
        return pen(Ring{RoundRect{{32, 30}, {14.5f, 20}, 4}, 2.6f} | Circle{{39, 29}, 3}
                   | RoundRect{{32, 51.5f}, {19, 2.2f}, 2} | RoundRect{{32, 9}, {19, 2}, 2});
    case UiIcon::Link:
        return pen(Ring{RotatedBox({25.5f, 38.5f}, {13, 6.5f}, 6.5f, -45), 2.8f}
                   | Ring{RotatedBox({38.5f, 25.5f}, {13, 6.5f}, 6.5f, -45), 2.8f});
    case UiIcon::Mail: {
        constexpr RoundRect Envelope{{32, 31}, {21, 14.5f}, 3.5f};
        // The flap lines are clipped to the envelope so that their round ends stop at its outline.
        return pen(Ring{Envelope, 2.5f}
                   | ((Capsule{{12.5f, 43}, {32, 28}, 2.3f} | Capsule{{32, 28}, {51.5f, 43}, 2.3f}) & Envelope));
    }
    case UiIcon::Key:
        return pen(Ring{Circle{{21, 22}, 8.5f}, 3} | Capsule{{27, 28}, {50, 50}, 2.8f}
                   | Capsule{{44, 44}, {39, 49.5f}, 2.6f} | Capsule{{50, 50}, {45, 55.5f}, 2.6f});
    case UiIcon::Cart: {
        static constexpr Vec2 Body[] = {{17, 41}, {53, 41}, {47, 23}, {22, 23}};
        return pen(Grown{Polygon{Body}, 1.5f} | Capsule{{7, 50}, {15, 50}, 2.6f} | Capsule{{15, 50}, {22, 23}, 2.6f}
                   | Circle{{25, 14}, 4.6f} | Circle{{45, 14}, 4.6f});
    }
    case UiIcon::AdsOff: {
        static constexpr Vec2 Horn[] = {{11, 38}, {11, 26}, {27, 22}, {42, 12}, {42, 52}, {27, 42}};
        return pen(
            Slashed(Grown{Polygon{Horn}, 1.5f} | Arc({42, 32}, 9, -50, 50, 2.2f) | Arc({42, 32}, 16, -42, 42, 2.2f),
                    RotatedBox(Middle, {27, 2.4f}, 1.5f, 42)));
    }
    case UiIcon::Search:
        return pen(Ring{Circle{{28, 36}, 13}, 4.2f} | Capsule{{38.5f, 25.5f}, {49, 15}, 5});
    case UiIcon::Hourglass:
        return pen(Hourglass());
    case UiIcon::None:
        break;
    }
    pen(Circle{Middle, 16});
}

void UiIconGlyphs::PaintDrop(SdfCanvas& canvas) {
    // The two lower corners lie on the circle of radius 17, where the sides touch it as tangents,
    // so the round part runs into the point without a kink.
    constexpr Vec2 Tip[] = {{17.3f, 32.5f}, {46.7f, 32.5f}, {32, 58}};
    const Scaled body{Circle{{32, 24}, 17} | Polygon{Tip}, 2};
    // Layers go from back to front: shadow, dark rim, body, highlights. The rim is a body grown by
    // 5.2 pixels, and only its border stays visible.
    canvas.Glow(Grown{Moved{body, {0, -5}}, 5}, Color(0, 0.02f, 0.15f, 0.3f), 5);
    canvas.Fill(Grown{body, 5.2f}, Color(0.04f, 0.16f, 0.45f), 1.4f);
    canvas.Fill(
        body,
        [](Vec2 point) {
            // The point is in pixels, so it is halved to grid units first. The value climbs from 0
            // at height 7, the bottom of the drop, to 1 at 57; pixel height 64 gives 0.5. The
            // clamp catches the tip at 58.
            const float rise = Clamp01((0.5f * point.y - 7) / 50);
            return Color(0.12f + 0.43f * rise, 0.45f + 0.5f * rise, 1);
        },
        1.4f);
    // Shapes without Scaled, here and in the last line, are given in pixels, not grid units.
    canvas.Fill(Ellipse{{68, 34}, {18, 11}}, Color(0.75f, 1, 1, 0.45f), 6);
    canvas.Fill(Scaled{RotatedEllipse({24.5f, 30}, {3.6f, 7.5f}, -20), 2}, Color::White.WithAlpha(0.95f), 1.6f);
    canvas.Fill(Circle{{54, 83}, 4.4f}, Color::White.WithAlpha(0.9f), 1.4f);
}

void UiIconGlyphs::PaintGem(SdfCanvas& canvas) {
    constexpr Vec2 Outline[] = {{20, 50}, {44, 50}, {53, 39}, {32, 11}, {11, 39}};
    // The six facets share corners and together fill the outline. Moving (26, 39), for example,
    // means changing Table, LeftCrown, LeftFace and FrontFace alike, or the dark layer shows
    // through.
    constexpr Vec2 Table[] = {{20, 50}, {44, 50}, {38, 39}, {26, 39}};
    constexpr Vec2 LeftCrown[] = {{20, 50}, {26, 39}, {11, 39}}, RightCrown[] = {{44, 50}, {53, 39}, {38, 39}};
    constexpr Vec2 LeftFace[] = {{11, 39}, {26, 39}, {32, 11}}, FrontFace[] = {{26, 39}, {38, 39}, {32, 11}},
                   RightFace[] = {{38, 39}, {53, 39}, {32, 11}};
    const Scaled body{Grown{Polygon{Outline}, 1}, 2};
    canvas.Glow(Grown{Moved{body, {0, -5}}, 5}, Color(0.05f, 0, 0.12f, 0.3f), 5);
    canvas.Fill(Grown{body, 5.2f}, Color(0.3f, 0.04f, 0.42f), 1.4f);
    FillFacet(canvas, LeftFace, {0.62f, 0.16f, 0.86f});
    FillFacet(canvas, FrontFace, {0.88f, 0.42f, 1});
    FillFacet(canvas, RightFace, {0.74f, 0.24f, 0.95f});
    FillFacet(canvas, LeftCrown, {0.96f, 0.6f, 1});
    FillFacet(canvas, Table, {1, 0.82f, 1});
    FillFacet(canvas, RightCrown, {0.9f, 0.5f, 1});
    canvas.Fill(Scaled{Capsule{{24, 46.5f}, {30, 46.5f}, 1.4f}, 2}, Color::White.WithAlpha(0.95f), 1.4f);
    canvas.Fill(Scaled{Capsule{{21, 36}, {26, 26}, 1.3f}, 2}, Color::White.WithAlpha(0.6f), 1.4f);
}
