#include "engine/render/CanvasMesh.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/SceneObject.h"
#include "tests/support/Screen.h"

namespace {
using Drawing = ScreenTest;

bool IsRed(Color32 pixel) { return pixel.R > 150 && pixel.G < 80; }
} // namespace

TEST_F(Drawing, PutsRightOnTheRightAndForwardFarAway) {
    Look({0, 10, -10}, {0, -1, 1});
    SceneObject& object = Show(Square(), {1, 0, 0}).Object();
    const Spot middle = Find(Draw(), IsRed);
    EXPECT_NEAR(middle.Center.x, 160, 1);
    object.SetPosition({3, 0, 0});
    const Spot right = Find(Draw(), IsRed);
    EXPECT_GT(right.Center.x, 175);
    EXPECT_NEAR(right.Center.y, middle.Center.y, 2);
    object.SetPosition({0, 0, 3});
    const Spot away = Find(Draw(), IsRed);
    EXPECT_GT(away.Center.y, middle.Center.y + 10);
    EXPECT_LT(away.Pixels, middle.Pixels);
    // The camera's own arithmetic says the same.
    const Vec3 told = Camera::Main()->ToScreen({0, 0, 3});
    EXPECT_NEAR(told.x, away.Center.x, 1);
    EXPECT_NEAR(told.y, away.Center.y, 1.5);
    const Ray back = Camera::Main()->ScreenRay(Vec2(told));
    EXPECT_LT(glm::length(glm::cross(back.Direction, Vec3(0, 0, 3) - back.Origin)), 0.01f);
}
