/*
 * Renders the island scene and judges it by single pixels and by what a frame costs. A test builds
 * an IslandScene, Show draws its plate together with the scene, and At finds the pixel for a world
 * position through the main camera. Colors are compared as differences between channels, so small
 * changes of light do not fail a test.
 */
#include "engine/base/Clock.h"
#include "engine/render/ImageFile.h"
#include "tests/support/IslandScene.h"
#include "tests/support/Screen.h"

#include <cstdlib>

namespace {
struct Island : ScreenTest {
    explicit Island(int width = 1600, int height = 900) : ScreenTest(width, height) {}

    // Draws a picture, and saves it for a check by eye when QUORBEL_PICTURES names a folder.
    Picture Show(const char* name, const IslandScene& island) {
        const CanvasMesh* canvases[] = {&island.Plate};
        Picture picture = Draw(canvases);
        if (const char* folder = std::getenv("QUORBEL_PICTURES"))
            ImageFile::Save(std::filesystem::path(folder) / name, picture).Detach();
        return picture;
    }
    // Show detaches its saves, so one may still be running when the test body ends. This body runs
    // before the base fixture is torn down.
    ~Island() override { ImageFile::FinishSaving(); }

    static Color32 At(const Picture& picture, Vec3 place) {
        const Vec3 pixel = Camera::Main()->ToScreen(place);
        return picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
};

struct IslandOnAPhone : Island {
    IslandOnAPhone() : Island(1280, 590) {}
};
} // namespace

TEST_F(IslandOnAPhone, FitsTheNarrowerPicture) {
    IslandScene island;
    const Picture match = Show("phone.png", island);
    for (const float side : {-7.4f, 7.4f}) {
        const Color32 edge = At(match, {side, 0, 0});
        // The margin lets gray or slightly bluish stone pass but not water: R 100 and B 120 give
        // 130 > 120, while R 60 and B 180 fail.
        EXPECT_GT(edge.R + 30, edge.B) << "no stone at " << side;
    }
}

TEST_F(Island, LiesHoneyColoredInATurquoiseSea) {
    IslandScene island;
    Clock::Advance(5.0f);
    const Picture match = Show("match.png", island);
    const Color32 stone = At(match, {0.9f, 0, -0.9f}), shallow = At(match, {-10, -0.5f, 0}),
                  deep = At(match, {-15, -0.5f, 9});
    EXPECT_GT(stone.R, stone.B + 30);
    EXPECT_LT(stone.G, 250); // the stone is not overexposed
    EXPECT_GT(shallow.G, shallow.R + 80);
    EXPECT_GT(deep.B, deep.G);
    island.LookAtHorizon();
    const Picture horizon = Show("horizon.png", island);
    // Rows count from the bottom, so 890 is just under the upper edge of the 900 rows and 600 is
    // nearer to the horizon.
    const Color32 high = horizon.At(800, 890), low = horizon.At(800, 600);
    EXPECT_GT(high.B - high.R, low.B - low.R); // the sky gets paler toward the horizon
}

TEST_F(Island, TakesNoMemoryInASteadyFrame) {
    IslandScene island;
    const CanvasMesh* canvases[] = {&island.Plate};
    const auto frame = [&] {
        island.Move(0.1f);
        renderer->Draw(canvases);
        return renderer->Counters();
    };
    // These frames are not measured, so memory taken once at the start does not count against the
    // steady frame.
    for (int number = 0; number < 4; ++number) frame();
#if !__has_feature(address_sanitizer) // the sanitizer also counts allocations of the graphics library
    EXPECT_EQ(frame().HeapAllocations, 0);
#endif
    EXPECT_LT(frame().DrawCalls, 40);
    EXPECT_LE(frame().TextureChanges, 20);
}
