/*
 * Draws the sea from above and checks the middle pixel for water while the shape of the island
 * changes. All checks share one environment, so each shape replaces the one before it.
 */
#include "game/scene/SceneEnvironment.h"

#include "engine/base/Clock.h"
#include "tests/support/Screen.h"

namespace {
// The sea from straight above, without an island.
struct Sea : ScreenTest {
    Sea() {
        if (!renderer) return;
        // The direction is tilted by a hair, because looking exactly along the vertical axis
        // leaves the sideways direction of the camera undefined.
        Look({0, 20, 0}, {0, -1, 0.0001f}).FieldOfView = 50;
        SceneEnvironment::Create(nullptr, nullptr);
        Clock::Advance(1.0f);
    }
    testing::AssertionResult IsOpenInTheMiddle() {
        const Picture picture = Draw();
        const Color32 pixel = picture.At(picture.Width / 2, picture.Height / 2);
        // Green and blue must both exceed red by more than 20. Any grey, from black to white, has
        // equal parts and fails.
        const bool isWater = pixel.B > pixel.R + 20 && pixel.G > pixel.R + 20; // neither black nor white
        return (isWater ? testing::AssertionSuccess() : testing::AssertionFailure())
               << int{pixel.R} << " " << int{pixel.G} << " " << int{pixel.B};
    }
};

TEST_F(Sea, IsVisibleThroughOpeningsOfEveryIsland) {
    EXPECT_TRUE(IsOpenInTheMiddle()) << "of a round one";
    SceneEnvironment::Instance()->SetIslandBox({1, 1}, {7.4f, 7.4f}, 2.8f);
    EXPECT_TRUE(IsOpenInTheMiddle()) << "of one with corners";
    SceneEnvironment::Instance()->SetIslandCircle({0, 0}, 0, 7);
    EXPECT_TRUE(IsOpenInTheMiddle()) << "of stones";
}
} // namespace
