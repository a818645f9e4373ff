/*
 * Tests the wipe that covers the screen, does some work behind it, opens again and reports that it
 * is done. Most tests note each callback as a letter, so one string shows both what ran and in
 * which order, and they measure time in frames. The last test draws the canvases and counts the
 * pixels that remain visible.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "game/hud/ScreenWipe.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/Screen.h"

#include <cstdlib>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <stdexcept>

namespace {
struct Wipe : testing::Test {
    // Declared before the stage, so a renderer exists when the UI is built.
    std::unique_ptr<Renderer> renderer = Renderer::CreateNull();
    UiStage stage;
    std::string log; // one letter for each callback, in order

    std::function<void()> Note(const char* what) {
        return [this, what] { log += what; };
    }
    void Play(const char* work, const char* done) { ScreenWipe::Play(UiRoot::Host(), Note(work), Note(done)); }
    // Waits until the log reads like this, at most ten seconds. Returns the seconds it took.
    float Until(std::string_view wanted) {
        float passed = 0;
        // The limit keeps a missing callback from blocking the test forever. The log or the
        // returned time then fails the check.
        for (; log != wanted && passed < 10; passed += UiStage::FrameTime) stage.Frame();
        return passed;
    }
};

TEST_F(Wipe, DoesTheWorkWhileTheScreenIsCovered) {
    Play("w", "d");
    EXPECT_TRUE(ScreenWipe::Running());
    EXPECT_NEAR(Until("w"), 0.42f, 0.06f);
    // Counted from the work: 0.45 seconds covered and 0.62 to open, 1.07 in all.
    EXPECT_NEAR(Until("wd"), 0.45f + 0.62f, 0.1f);
    EXPECT_FALSE(ScreenWipe::Running());
}

TEST_F(Wipe, OpensAtOnceAfterLongWork) {
    ScreenWipe::Play(
        UiRoot::Host(),
        [&] {
            // The work uses up the time for which the screen would stay covered, so only 0.15
            // seconds remain instead of 0.45.
            Clock::Advance(2); // the work takes 2 seconds
            log += "w";
        },
        Note("d"));
    Until("w");
    EXPECT_NEAR(Until("wd"), 0.15f + 0.62f, 0.1f);
}

TEST_F(Wipe, OpensTheScreenAlthoughTheWorkThrows) {
    const Log::Recorder lines;
    ScreenWipe::Play(UiRoot::Host(), [] { throw std::runtime_error("no arena"); }, Note("d"));
    Until("d");
    EXPECT_EQ(log, "d");
    EXPECT_EQ(lines.Count("no arena"), 1);
    stage.Frame();
    EXPECT_FALSE(UiRoot::Host().FindDeep("WipeCanvas")->IsActive());
}

TEST_F(Wipe, ASecondWipeTakesOver) {
    // Seconds after the start, while the wipe closes, is closed, and opens.
    for (const float later : {0.2f, 0.6f, 1.2f}) {
        log.clear();
        Play("1", "a");
        stage.Run(later);
        Play("2", "b");
        Until("1a2b");
        EXPECT_EQ(log, "1a2b") << later;
        EXPECT_FALSE(ScreenWipe::Running());
    }
}

TEST_F(Wipe, TheScreenIsCoveredAgainBeforeTheSecondWork) {
    Play("1", "a");
    stage.Run(1.3f); // the first wipe is half open again
    Play("2", "b");
    float covered = 0;
    while (log != "1a2") {
        stage.Frame();
        covered += UiStage::FrameTime;
    }
    EXPECT_GT(covered, 0.4f) << "it closes first";
}

struct WipePicture : ScreenTest {
    WipePicture() : ScreenTest(640, 360) {}
};

TEST_F(WipePicture, AHoleClosesOverTheScreen) {
    UiStage stage({640, 360});
    const Color32 below{255, 255, 0, 255};
    // Fills the screen with yellow below the wipe. A pixel of exactly this colour is one that the
    // wipe leaves free.
    Ui::Stretch(Ui::CreatePlain("Match", UiRoot::CreateCanvas("Match", nullptr, 0).Rect(), {1, 1, 0}, {}).Rect());
    const auto look = [&](const char* name) {
        Canvas::RebuildAll();
        std::vector<const CanvasMesh*> meshes;
        for (const Canvas* canvas : Canvas::All()) meshes.push_back(&canvas->Mesh());
        const Picture picture = Draw(meshes);
        if (const char* folder = std::getenv("QUORBEL_PICTURES")) { // saves the picture for a check by eye
            ImageFile::Save(fmt::format("{}/wipe_{}.png", folder, name), picture).Detach();
            ImageFile::FinishSaving();
        }
        return Find(picture, [&](Color32 pixel) { return pixel == below; });
    };
    const int all = 640 * 360;
    // The hole closes around this point, a quarter of the way across, but opens from the middle,
    // at x = 320.
    ScreenWipe::Play(UiRoot::Host(), {}, {}, Vec2(160, 180));
    stage.Run(0.3f);
    const Spot closing = look("closes");
    EXPECT_GT(closing.Pixels, all / 50);
    EXPECT_LT(closing.Pixels, all * 3 / 4);
    EXPECT_NEAR(closing.Center.x, 160, 20);
    stage.Run(0.35f);
    // 0.65 seconds after the start the wipe has closed and not yet begun to open, so no yellow
    // pixel may be left.
    EXPECT_EQ(look("covers").Pixels, 0);
    stage.Run(0.65f);
    const Spot opening = look("opens");
    EXPECT_GT(opening.Pixels, all / 50);
    EXPECT_NEAR(opening.Center.x, 320, 20);
    stage.Run(1);
    EXPECT_EQ(look("open").Pixels, all);
}
} // namespace
