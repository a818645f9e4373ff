/*
 * Compares the signed distances of shapes and their combinations with values found by geometry,
 * negative inside and positive outside. One table drives the shapes, and a grid of points checks
 * the angle function against the standard library.
 */
#include "game/look/Shapes.h"

#include <functional>
#include <gtest/gtest.h>

using namespace Shapes;

TEST(Shapes, GiveDistancesToTheirOutlines) {
    // A five-pointed star drawn with a single line: its middle counts as outside.
    std::array<Vec2, 5> pentagram;
    // Taking each second corner, in the order 0, 2, 4, 1, 3, makes the line cross itself. The
    // middle is then 10 * cos(72°) = 3.09 from the nearest line.
    for (std::size_t corner = 0; corner < 5; ++corner) {
        const float angle = Tau * static_cast<float>(corner * 2 % 5) / 5;
        pentagram[corner] = 10.0f * Vec2(std::cos(angle), std::sin(angle));
    }
    const Vec2 lone[] = {{3, 4}};
    // Two rows worked out: the corner radius 9 is cut to the half size 2, which leaves a circle,
    // so (3, 4) is 5 - 2 = 3 away. The moved ring gives |0 - 5| - 1 = 4 at its middle, doubled by
    // the scale to 8.
    const struct {
        const char* Name;
        // The shapes have different types, so a std::function lets them share one table.
        std::function<float(Vec2)> Shape;
        Vec2 Point;
        float Distance;
    } cases[] = {
        {"circle", Circle{{1, 2}, 3}, {5, 5}, 2},
        {"ellipse on its edge", Ellipse{{0, 0}, {4, 2}}, {0, 2}, 0},
        {"fine ellipse", FineEllipse{{0, 0}, {4, 2}}, {8, 0}, 4},
        {"fine ellipse in its middle", FineEllipse{{1, 1}, {4, 2}}, {1, 1}, -2},
        {"rectangle", RoundRect{{0, 0}, {4, 2}, 1}, {0, 0}, -2},
        {"its round corner", RoundRect{{0, 0}, {4, 2}, 1}, {6, 1}, 2},
        {"corner as large as possible", RoundRect{{0, 0}, {2, 2}, 9}, {3, 4}, 3},
        {"turned box", RotatedBox({0, 0}, {4, 1}, 0, 90), {0, 5}, 1},
        {"capsule past its end", Capsule{{0, 0}, {4, 0}, 1}, {7, 4}, 4},
        {"arc", Arc({0, 0}, 5, 0, 90, 1), {3, 4}, -1},
        {"arc beyond its end", Arc({0, 0}, 5, 0, 90, 1), {5, -2}, 1},
        {"full ring", Arc({0, 0}, 5, 30, 390, 1), {-9, 0}, 3},
        {"arc that ends before it starts", Arc({0, 0}, 5, 90, 0, 1), {3, 4}, std::sqrt(10.0f) - 1},
        {"hollow star", Polygon{pentagram}, {0, 0}, 3.09017f},
        {"its tip", Polygon{pentagram}, {8, 0}, -0.618034f},
        {"single point", Polygon{lone}, {0, 0}, 5},
        {"heart below its tip", Heart{{0, 0}, 1}, {0, -2}, 2 - 0.55f / 0.95f},
        {"without", Circle{{0, 0}, 5} - Circle{{0, 0}, 2}, {1, 0}, 1},
        {"shared", Circle{{0, 0}, 5} & Below{0}, {0, 1}, 1},
        {"ring, moved and scaled", Moved{Scaled{Ring{Circle{{0, 0}, 5}, 1}, 2}, {10, 0}}, {10, 0}, 8},
    };
    for (const auto& [name, shape, point, distance] : cases) EXPECT_NEAR(shape(point), distance, 2e-5) << name;
}

TEST(Shapes, AngleMatchesTheLibrary) {
    // Steps of 0.25 are exact in a float, so the grid hits both axes and the diagonals precisely.
    for (float x = -2; x <= 2; x += 0.25f)
        for (float y = -2; y <= 2; y += 0.25f)
            if (x != 0 || y != 0) EXPECT_NEAR(Angle({x, y}), std::atan2(y, x), 1e-6) << x << ", " << y;
    EXPECT_EQ(Angle({0, 0}), 0);
}
