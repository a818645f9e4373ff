/*
 * Models the shop's pictures from soft shapes and draws them into portraits: a ticket, three piles
 * of drops, three eggs and a gift. An egg is a common shell with its own colour function and
 * decoration. Cracked turns it into a whole and two halves, and Gift does the same with a box and
 * a lid. Both public functions go through MakeAll, one taking the wholes and the other the halves.
 * The front is at negative z, and paint, decoration and crack share the same measure of turns
 * around the axis.
 */
#include "tools/models/ModelPictures.h"
#include "tools/models/Wardrobe.h"

#include <cmath>

using namespace Paint;

namespace {
constexpr Color Grape(0.55f, 0.25f, 0.93f), Mint(0.28f, 0.84f, 0.62f), Berry(1, 0.36f, 0.66f), Sun(1, 0.76f, 0.12f),
    Water(0.13f, 0.62f, 1);

// The angle of a point around the vertical axis, 0 to 1; 0.25 is the front.
float TurnOf(Vec3 point) { return std::atan2(point.z, point.x) / Tau + 0.5f; }

// The eggs stand on their blunt end and crack a little below the middle.
constexpr float EggWidth = 0.84f, EggLow = -1.02f, EggHigh = 1.14f;

// Runs from the bottom pole to the top one. The last factor makes the upper half slimmer: 30
// degrees above the middle the radius is 0.84 * 0.866 * 0.95 = 0.69, and 30 degrees below it is
// 0.76.
Shape EggShell() {
    Outline profile;
    for (int step = 0; step <= 60; ++step) {
        const float angle = (static_cast<float>(step) / 60 - 0.5f) * Pi, up = std::sin(angle);
        // The poles get a radius of exactly 0, because the rounded cosine could leave a tiny hole.
        profile.emplace_back(step % 60 ? EggWidth * std::cos(angle) * (1 - 0.10f * up) : 0,
                             up < 0 ? -EggLow * up : EggHigh * up);
    }
    return Lathe(profile, Color::White, 96);
}
// Places a forward-facing part on the egg's shell.
Shape OnEgg(const Shape& shape, float turn, float height, float lift = 0) {
    // Reverses the profile of EggShell: a height of 0.57 gives up = 0.5, an angle of 30 degrees
    // and a radius of 0.69. The height must lie between EggLow and EggHigh, otherwise the arcsine
    // is not a number.
    const float up = height < 0 ? -height / EggLow : height / EggHigh, angle = std::asin(up);
    const float out = EggWidth * std::cos(angle) * (1 - 0.10f * up);
    // The part is tilted to the slope, pushed out to the front and only then turned around the
    // axis, so a turn of 0.25 leaves it in front.
    return shape.Turned(Degrees(angle) * 0.85f, 0, 0).At(0, height, -out - lift).Turned(0, (0.25f - turn) * 360, 0);
}
// A triangle wave between 1 at the start of a tooth and -1 at its middle: with 8 teeth, a turn of
// 1/16 gives -1. A whole number of teeth lets the wave close where the turn jumps from 1 to 0.
float Zigzag(float turn, int teeth) {
    return std::abs(turn * static_cast<float>(teeth) - std::floor(turn * static_cast<float>(teeth)) - 0.5f) * 4 - 1;
}
bool IsSpot(Vec3 point, float turn, float height, float size) {
    // Rounding removes whole turns, so 0.95 and 0.05 are 0.1 apart and not 0.9. The distance
    // assumes the egg's full width, so spots get narrower toward the poles.
    const float aside = (TurnOf(point) - turn - std::round(TurnOf(point) - turn)) * Tau * EggWidth;
    return aside * aside + (point.y - height) * (point.y - height) < size * size;
}

struct Egg {
    std::string Name;
    std::function<Color(Vec3)> Paint;
    Shape Decoration;
};

Egg CommonEgg() {
    Egg egg{"Egg_Common",
            [](Vec3 point) {
                // Each spot is a turn, a height and a radius.
                constexpr Vec3 Spots[] = {{0.19f, 0.42f, 0.23f},  {0.33f, 0.10f, 0.20f}, {0.14f, -0.22f, 0.21f},
                                          {0.29f, -0.52f, 0.22f}, {0.31f, 0.74f, 0.13f}, {0.43f, -0.24f, 0.16f},
                                          {0.08f, 0.20f, 0.11f},  {0.41f, 0.48f, 0.14f}, {0.22f, -0.02f, 0.08f},
                                          {0.17f, -0.70f, 0.12f}, {0.60f, 0.1f, 0.2f},   {0.80f, -0.3f, 0.2f}};
                for (const Vec3& spot : Spots)
                    if (IsSpot(point, spot.x, spot.y, spot.z)) return Mint;
                return Cream;
            },
            {}};
    return egg;
}
Egg RareEgg() {
    Egg egg{"Egg_Rare",
            [](Vec3 point) {
                // Distance from the middle of a wavy band around -0.30. The narrow test has to
                // come first, so that Cream is left as an edge from 0.15 to 0.21.
                const float height = point.y + 0.30f - 0.08f * std::sin(TurnOf(point) * Tau * 6);
                if (std::abs(height) < 0.15f) return Berry;
                if (std::abs(height) < 0.21f) return Cream;
                return Grape;
            },
            {}};
    for (const Vec3 star :
         {Vec3(0.25f, 0.47f, 0.25f), Vec3(0.40f, 0.34f, 0.15f), Vec3(0.10f, 0.34f, 0.15f), Vec3(0.33f, 0.80f, 0.10f),
          Vec3(0.17f, 0.80f, 0.10f), Vec3(0.32f, -0.72f, 0.12f), Vec3(0.18f, -0.72f, 0.12f)})
        egg.Decoration += OnEgg(Cushion(Star(star.z, 0.58f), 0.07f, Yellow, false, 4), star.x, star.y, -0.01f);
    return egg;
}
Egg LegendEgg() {
    Egg egg{"Egg_Legend",
            [](Vec3 point) {
                const float height = point.y + 0.30f - 0.085f * Zigzag(TurnOf(point), 8);
                if (std::abs(height) < 0.14f) return Grape;
                if (std::abs(height) < 0.20f) return Cream;
                return Sun.WithAlpha(0.62f);
            },
            {}};
    // A flattened ball in a hoop of the same radius, which is lifted a little to stand out from
    // the shell.
    const auto gem = [&](float turn, float height, float size, Color color) {
        egg.Decoration += OnEgg(Ball({size, size, size * 0.55f}, InGlass(color), 10), turn, height);
        egg.Decoration += OnEgg(Hoop(Circle(size, 20), size * 0.22f, Gold, 8), turn, height, 0.01f);
    };
    gem(0.25f, 0.47f, 0.21f, Berry);
    gem(0.40f, 0.36f, 0.13f, Water);
    gem(0.10f, 0.36f, 0.13f, Water);
    gem(0.33f, -0.70f, 0.10f, Water);
    gem(0.17f, -0.70f, 0.10f, Water);
    // A little crown on top.
    egg.Decoration +=
        Lathe({{0.37f, 0.86f}, {0.39f, 0.98f}, {0.42f, 1.08f}, {0.45f, 1.20f}}, Gold, 50).Bent([](Vec3 point) {
            // The wave has five peaks, one of them at the front. It stretches only what is above
            // 1.0: the top edge at 1.20 ends at 1.06 in the valleys and 1.23 on the peaks.
            const float wave = std::abs(std::cos((TurnOf(point) - 0.25f) * Pi * 5));
            return point.y > 1.0f ? Vec3(point.x, 1.0f + (point.y - 1.0f) * (0.30f + 0.85f * wave), point.z) : point;
        });
    egg.Decoration += Ring(0.385f, 0.05f, Gold, 40, 8).At(0, 0.88f, 0);
    // Steps of 72 degrees from the front put a ball on each of the five peaks.
    for (int number = 0; number < 5; ++number)
        egg.Decoration +=
            Ball(Vec3(0.062f), Berry, 8).At(0, 1.24f, -0.45f).Turned(0, static_cast<float>(number) * 72, 0);
    return egg;
}

struct WholeAndHalves {
    ModelPicture Whole, Top, Bottom;
};

constexpr float EggView = 2.72f;
const Quat FromAbove = Euler(-14, 0, 0);

WholeAndHalves Cracked(const Egg& egg) {
    // Height of the crack at the point's turn, between -0.10 and 0.16. Both waves fit a whole
    // number of times around the egg, so the crack closes.
    const auto crack = [](Vec3 point) {
        return 0.03f + 0.10f * Zigzag(TurnOf(point) + 0.02f, 9) + 0.03f * std::sin(TurnOf(point) * Tau * 4);
    };
    // All three pictures start from the same view, middle and width, which is what makes the
    // halves fit over the whole.
    const Portrait empty(FromAbove, {0, 0.13f, 0}, EggView);
    WholeAndHalves all{{egg.Name, empty}, {egg.Name + "_Top", empty}, {egg.Name + "_Bottom", empty}};
    const Shape shell = EggShell();
    all.Whole.Art.Add({shell, egg.Paint, {}});
    if (!egg.Decoration.Points.empty()) all.Whole.Art.Add(egg.Decoration);
    for (const bool isTop : {true, false}) {
        Portrait& half = (isTop ? all.Top : all.Bottom).Art;
        // Both halves ask the same crack with opposite tests, so they meet without overlapping.
        const auto keeps = [=](Vec3 point) { return isTop ? point.y > crack(point) : point.y < crack(point); };
        half.Add({shell,
                  [=, paint = egg.Paint](Vec3 point) { // the broken edge is white
                      return std::abs(point.y - crack(point)) < 0.055f ? Color::White : paint(point);
                  },
                  keeps, Color(1, 0.88f, 0.66f)});
        if (!egg.Decoration.Points.empty())
            half.Add({egg.Decoration, {}, [=](Vec3 point) { return isTop == (point.y > 0.05f); }, Gold});
    }
    return all;
}

// The gift, also used as the daily chest. Its lid and box can be separated.
WholeAndHalves Gift() {
    Shape box = Box({0.78f, 0.58f, 0.78f}, 0.12f, Berry, 5).At(0, -0.62f, 0);
    // The ribbons are slightly larger than the box, so that their surfaces don't coincide with its
    // sides.
    box += Box({0.17f, 0.585f, 0.80f}, 0.05f, Sun, 3).At(0, -0.62f, 0);
    box += Box({0.80f, 0.585f, 0.17f}, 0.05f, Sun, 3).At(0, -0.62f, 0);
    Shape lid = Box({0.90f, 0.17f, 0.90f}, 0.11f, Color(1, 0.50f, 0.74f), 5).At(0, 0.08f, 0);
    lid += Box({0.19f, 0.185f, 0.92f}, 0.06f, Sun, 3).At(0, 0.08f, 0);
    lid += Box({0.92f, 0.185f, 0.19f}, 0.06f, Sun, 3).At(0, 0.08f, 0);
    // The bow: two loops and a knot.
    const Shape loop = Tube(
                           Curve({{0.02f, 0.02f, 0},
                                  {0.30f, 0.34f, -0.02f},
                                  {0.62f, 0.42f, 0},
                                  {0.68f, 0.18f, 0.02f},
                                  {0.36f, 0.04f, 0},
                                  {0.02f, -0.01f, 0}},
                                 6),
                           [](float along) { return 0.10f + 0.035f * std::sin(along * Pi); }, Sun, 12)
                           .Scaled(1.05f, 1.05f, 1.9f);
    Shape bow = loop;
    bow += loop.Mirrored();
    bow += Ball({0.18f, 0.17f, 0.22f}, Color(1, 0.66f, 0.08f), 12).At(0, 0.06f, 0);
    // This turn is the reverse of the view's -32 degrees, so change the two together.
    lid += bow.Turned(0, 32, 0).At(0, 0.33f, 0);
    // The dark inside goes only into the picture of the box, since the lid covers it in the whole.
    const Shape hollow = Box({0.66f, 0.03f, 0.66f}, 0.02f, Color(0.42f, 0.10f, 0.42f), 2).At(0, -0.045f, 0);

    const Portrait empty(Euler(-22, 0, 0) * Euler(0, -32, 0), {0, -0.20f, 0}, 2.98f);
    WholeAndHalves all{{"Gift", empty}, {"Chest_Lid", empty}, {"Chest_Box", empty}};
    for (const Shape& part : {box, lid}) all.Whole.Art.Add(part);
    all.Top.Art.Add(lid);
    for (const Shape& part : {box, hollow}) all.Bottom.Art.Add(part);
    return all;
}

std::vector<WholeAndHalves> MakeAll() {
    return {Cracked(CommonEgg()), Cracked(RareEgg()), Cracked(LegendEgg()), Gift()};
}

ModelPicture Pass() {
    // A ticket with two notches, a star and a row of holes.
    const auto ticket = [](float by) {
        // The inset moves the edges inward: corners shrink to a radius of 0.18 - by while notches
        // grow to 0.20 + by. It has to stay below 0.18.
        Outline half;
        for (int step = 0; step <= 10; ++step) { // the notch on the right
            const float angle = (static_cast<float>(step) / 10 - 0.5f) * Pi;
            half.emplace_back(1.14f - by - (0.20f + by) * std::cos(angle), (0.20f + by) * std::sin(angle));
        }
        for (int step = 0; step <= 5; ++step) {
            const float angle = static_cast<float>(step) / 10 * Pi;
            half.emplace_back(0.96f + (0.18f - by) * std::cos(angle), 0.58f + (0.18f - by) * std::sin(angle));
        }
        const std::size_t count = half.size();
        // Mirrored in reverse order, so that the outline continues from the right corner to the
        // left one.
        for (std::size_t at = 0; at < count; ++at) half.emplace_back(-half[count - 1 - at].x, half[count - 1 - at].y);
        Outline whole;
        for (const Vec2 point : half)
            if (point.y >= 0) whole.push_back(point);
        // Mirrors the upper half downward, again in reverse. Points on the axis are skipped, or
        // they would appear twice.
        for (std::size_t at = whole.size(); at-- > 0;)
            if (whole[at].y > 0.001f) whole.emplace_back(whole[at].x, -whole[at].y);
        return whole;
    };
    Portrait art(Euler(-8, -24, 0) * Euler(0, 0, 15), {0, 0, 0}, 2.72f);
    art.Add(Plate(ticket(0), 0.15f, 0.07f, Sun));
    // The inset of 0.10 leaves a rim of the first plate visible around this one.
    art.Add(Plate(ticket(0.10f), 0.19f, 0.05f, Berry));
    art.Add(Cushion(Star(0.47f, 0.58f), 0.20f, Sun, false, 6).At(-0.24f, 0, -0.17f));
    for (int hole = 0; hole < 5; ++hole)
        art.Add(
            Ball({0.05f, 0.05f, 0.03f}, Color::White, 6).At(0.50f, -0.44f + 0.22f * static_cast<float>(hole), -0.19f));
    return {"Pass", art};
}

Shape Drop() {
    Outline profile;
    for (int step = 0; step <= 30; ++step) {
        // Goes from the bottom to the tip. The power of the half angle hardly changes the round
        // bottom but pulls the sides in toward the tip; at half height the radius is 1.40 * 0.63 =
        // 0.88.
        const float angle = (1 - static_cast<float>(step) / 30) * Pi;
        profile.emplace_back(step % 30 ? 1.40f * std::sin(angle) * std::pow(std::sin(angle / 2), 1.35f) : 0,
                             1.24f * std::cos(angle));
    }
    return Lathe(profile, InGlass(Water), 40);
}
struct Fallen {
    Vec3 Place;
    float Size, Lean; // degrees
};
Portrait Pile(float width, Vec3 middle, const std::vector<Fallen>& drops) {
    Portrait art(Euler(-14, 0, 0), middle, width);
    // Scaling and leaning come before placing, so they don't move the drop away from its place.
    for (const auto& [place, size, lean] : drops) art.Add(Drop().Scaled(size).Turned(0, 0, lean).At(place));
    return art;
}
ModelPicture SmallPile() {
    // The upper drop has the larger z, so it stands behind the two lower ones.
    return {"Drops_S", Pile(2.75f, {0, 0.42f, 0},
                            {{{-0.58f, 0.08f, -0.1f}, 0.50f, 14},
                             {{0.60f, 0.02f, -0.2f}, 0.45f, -16},
                             {{0.02f, 0.74f, 0.35f}, 0.62f, -3}})};
}
// A bowl of drops. They are few and large, because many small ones would look like leaves.
ModelPicture MediumPile() {
    Portrait art = Pile(3.2f, {0, 0.36f, 0},
                        {{{-0.52f, 0.62f, -0.10f}, 0.54f, 16},
                         {{0.54f, 0.60f, -0.14f}, 0.50f, -18},
                         {{0.02f, 0.98f, 0.30f}, 0.66f, -2}});
    art.Add(Lathe(Rounded({{0, -0.72f}, {0.50f, -0.72f}, {0.56f, -0.60f}, {0.94f, -0.30f}, {1.04f, 0.20f}}, 2, false),
                  Grape, 60));
    // Has the radius of the bowl's rim and covers its edge.
    art.Add(Ring(1.04f, 0.10f, Sun.WithAlpha(0.62f), 60, 12).At(0, 0.22f, 0));
    // Tilted to lean with the wall of the bowl.
    art.Add(Cushion(Star(0.24f, 0.58f), 0.12f, Sun, false, 5).Turned(-28, 0, 0).At(0, -0.22f, -0.93f));
    return {"Drops_M", art};
}
// A chest of drops, too full to close.
ModelPicture LargePile() {
    Portrait art = Pile(3.45f, {0, 0.42f, 0},
                        {{{-0.78f, 0.58f, -0.08f}, 0.50f, 18},
                         {{0.02f, 0.60f, -0.16f}, 0.54f, 3},
                         {{0.80f, 0.58f, -0.08f}, 0.48f, -18},
                         {{-0.44f, 1.10f, 0.25f}, 0.56f, 10},
                         {{0.46f, 1.12f, 0.25f}, 0.58f, -9}});
    const Color wood(0.62f, 0.30f, 0.90f);
    art.Add(Box({1.22f, 0.50f, 0.74f}, 0.12f, wood, 5).At(0, -0.28f, 0));
    for (const float side : {-0.80f, 0.80f}) art.Add(Box({0.13f, 0.51f, 0.77f}, 0.05f, Sun, 3).At(side, -0.28f, 0));
    art.Add(Box({1.27f, 0.10f, 0.79f}, 0.07f, Sun, 4).At(0, 0.18f, 0));
    art.Add(Box({0.20f, 0.22f, 0.10f}, 0.07f, Sun, 4).At(0, 0.02f, -0.80f));
    art.Add(Ball({0.07f, 0.08f, 0.05f}, Ink, 8).At(0, 0.02f, -0.90f));
    // The open lid at the back.
    Shape lid = Box({1.24f, 0.34f, 0.20f}, 0.16f, wood, 5);
    // The straps have the same distance from the middle as those on the chest, so they line up.
    for (const float side : {-0.80f, 0.80f}) lid += Box({0.13f, 0.36f, 0.23f}, 0.06f, Sun, 3).At(side, 0, 0);
    // Positive z is the back, so the lid stands behind the drops.
    art.Add(lid.Turned(-12, 0, 0).At(0, 0.62f, 0.86f));
    return {"Drops_L", art};
}
} // namespace

std::vector<ModelPicture> MakeShopArt() {
    std::vector<ModelPicture> all{Pass(), SmallPile(), MediumPile(), LargePile()};
    for (const WholeAndHalves& thing : MakeAll()) all.push_back(thing.Whole);
    return all;
}

std::vector<ModelPicture> MakeShells() {
    std::vector<ModelPicture> all;
    // Things are built anew here, not taken from MakeShopArt; the halves still fit because the
    // same fixed numbers go in. Each top comes directly before its bottom.
    for (const WholeAndHalves& thing : MakeAll()) {
        all.push_back(thing.Top);
        all.push_back(thing.Bottom);
    }
    return all;
}
