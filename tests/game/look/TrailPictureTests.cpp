#include "tests/support/Screen.h"

namespace {
struct TrailPicture : ScreenTest {};

// At the round tip of a trail, its two edges meet, so they must look the same.
TEST_F(TrailPicture, LooksTheSameFromBothEdges) {
    Look({0, 0, -1}, {0, 0, 1}).FieldOfView = 45;
    std::unique_ptr<Mesh> ribbon = Square();
    ribbon->SetColors(std::vector(4, Color(1, 0, 0))); // red adds white streaks
    Show(std::move(ribbon), Color::White, "Quorbel/Trail");
    const Picture picture = Draw();
    const int x = picture.Width / 2, top = picture.Height - 1;
    for (int y = 0; y < picture.Height / 2; ++y) EXPECT_TRUE(Near(picture.At(x, y), picture.At(x, top - y), 4)) << y;
}
} // namespace
