/*
 * Draws the island off screen and judges the pictures by mean colours along circles, with wide
 * margins instead of exact images. The fixture builds a camera, an environment and an island
 * without a match, and time passes only when a test calls Run. A test changes the island, runs the
 * scene, draws, and then asks whether a circle looks like stone or like sea. Other tests check
 * drawing costs, the punch effect, and that a match without a screen creates nothing to draw.
 */
#include "engine/base/Clock.h"
#include "engine/render/ImageFile.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Scene.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/scene/GameCamera.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "tests/game/support/MatchBench.h"
#include "tests/support/Screen.h"

#include <cstdlib>

namespace {
struct SumoIsland : ScreenTest {
    SumoIsland() : ScreenTest(1280, 720) {
        // Without a renderer no scene is built and island stays null.
        if (!renderer) return;
        GameCamera& camera = GameCamera::Create();
        SceneEnvironment::Create(nullptr, camera.View());
        island = &SceneObject::Create("Island").Add<SumoArena>();
        camera.FrameCircle({0, 0}, SumoArena::RingRadii[0], true);
        Run(0.1f);
    }
    // Saves started by Show run detached, so they are waited for here. The scene is shared by the
    // whole process and has to be emptied for the next test.
    ~SumoIsland() override {
        ImageFile::FinishSaving();
        Scene::Clear();
    }

    // Advances the clock by hand in steps of 0.05 seconds, so pictures do not depend on the speed
    // of the machine. A remainder takes a whole step: 0.12 seconds become three steps.
    static void Run(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.05f) {
            Clock::Advance(0.05f);
            Scene::Step();
        }
    }

    // Draws a picture, and saves it for a check by eye when QUORBEL_PICTURES names a folder.
    Picture Show(const char* name) {
        Picture picture = Draw();
        if (const char* folder = std::getenv("QUORBEL_PICTURES"))
            ImageFile::Save(std::filesystem::path(folder) / name, picture).Detach();
        return picture;
    }

    // The mean colour along a circle around the island's middle, from 0 to 255 per channel. Plants and rocks are
    // included.
    static Color Around(const Picture& picture, float radius, float height) {
        Color sum = Color::Black;
        for (int step = 0; step < 48; ++step) {
            // The half step puts the first sample at 3.75 degrees, and the others follow 7.5
            // degrees apart, so none lies exactly on an axis. Depth is scaled by 0.9 below, which
            // makes the path an ellipse: radius 5 reaches only 4.5 in depth.
            const float turn = Tau * (static_cast<float>(step) + 0.5f) / 48;
            const Vec3 pixel =
                Camera::Main()->ToScreen({radius * std::cos(turn), height, radius * std::sin(turn) * 0.9f});
            // Points that fall outside the picture take the nearest pixel at its border instead of
            // reading beyond the pixels.
            const Color32 color = picture.At(std::clamp(static_cast<int>(pixel.x), 0, picture.Width - 1),
                                             std::clamp(static_cast<int>(pixel.y), 0, picture.Height - 1));
            sum = {sum.R + color.R / 48.0f, sum.G + color.G / 48.0f, sum.B + color.B / 48.0f};
        }
        return sum;
    }
    // Tells warm colours by the gaps between channels rather than by brightness. For example,
    // (200, 170, 120) passes, since 200 > 185 and 170 > 150, while any grey fails.
    static bool IsStone(Color color) { return color.R > color.G + 15 && color.G > color.B + 30; }
    // Blue and green must both exceed red by more than 20, so (60, 150, 160) passes and grey foam
    // does not.
    static bool IsSea(Color color) { return color.B > color.R + 20 && color.G > color.R + 20; }

    SumoArena* island = nullptr;
};
} // namespace

TEST_F(SumoIsland, IsOfHoneyColoredStoneInAClearSea) {
    const Picture picture = Show("island.png");
    const Color stone = Around(picture, 5, 0), shallow = Around(picture, 9.8f, Ground::WaterLevel);
    EXPECT_TRUE(IsStone(stone)) << stone.R << " " << stone.G << " " << stone.B;
    EXPECT_LT(stone.G, 235); // the stone is not overexposed
    EXPECT_TRUE(IsSea(shallow)) << shallow.R << " " << shallow.G << " " << shallow.B;
    const Color32 deep = picture.At(8, 712);
    EXPECT_GT(deep.B, deep.G); // deep water, far from the shore
    EXPECT_GT(shallow.G, shallow.B - 10);
}

TEST_F(SumoIsland, WarnsInRedBeforeARingSinksAndIsGone) {
    const Color calm = Around(Draw(), 7, 0);
    island->BeginWarning();
    // The strength of the red is taken as the highest of six pictures, so the test does not depend
    // on the moment at which one of them is drawn.
    float reddest = 0;
    for (int frame = 0; frame < 6; ++frame) {
        Run(0.05f);
        const Color color = Around(Draw(), 7, 0);
        reddest = std::max(reddest, color.R - color.G);
    }
    EXPECT_GT(reddest, calm.R - calm.G + 25);
    island->DropOuterRing();
    Run(0.3f);
    // The dropped ring takes a while to sink: it is still active after 0.3 seconds, and a second
    // later water shows in its place.
    EXPECT_TRUE(Scene::Find("Island/Ring_0")->IsActive());
    Run(1);
    const Picture picture = Show("ring-gone.png");
    // Radius 7.4 lay on the ring that sank, and radius 6 lies on the next one, which must still
    // stand.
    const Color gone = Around(picture, 7.4f, Ground::WaterLevel), left = Around(picture, 6, 0);
    EXPECT_LT(gone.R, gone.B); // water and foam instead of stone
    EXPECT_TRUE(IsStone(left));

    island->ResetArena();
    Run(0.05f);
    const Color back = Around(Draw(), 7, 0);
    EXPECT_NEAR(back.R, calm.R, 6);
    EXPECT_NEAR(back.G, calm.G, 6);
}

TEST_F(SumoIsland, TheSeaFollowsTheShrinkingIsland) {
    island->StartSuddenDeath();
    for (int frame = 0; frame < 400; ++frame) {
        // No match runs here, so the test has to tick the island itself. Run only advances the
        // clock and the scene.
        island->Tick(0.05f);
        Run(0.05f);
    }
    // These bounds keep the two circles below meaningful: there must be some stone left to sample,
    // but clearly less than at the start.
    ASSERT_LT(island->CurrentRadius(), 1.5f);
    ASSERT_GT(island->CurrentRadius(), 0.5f);
    const Picture picture = Show("last-stone.png");
    EXPECT_TRUE(IsStone(Around(picture, island->CurrentRadius() * 0.6f, 0)));
    EXPECT_TRUE(IsSea(Around(picture, island->CurrentRadius() + 1.5f, Ground::WaterLevel)));
}

TEST_F(SumoIsland, LeavesTimeToDrawTheMatch) {
    // Each call draws another frame and returns the counters afterwards, so the limits below are
    // checked on successive frames.
    const auto frame = [&] {
        Run(0.05f);
        renderer->Draw({});
        return renderer->Counters();
    };
    for (int number = 0; number < 25; ++number) frame(); // until the shadows are up to date
#if !__has_feature(address_sanitizer) // the sanitizer also counts allocations of the graphics library
    EXPECT_EQ(frame().HeapAllocations, 0);
#endif
    EXPECT_LT(frame().DrawCalls, 20);
    EXPECT_LT(frame().TextureChanges, 10);
    EXPECT_LT(frame().Triangles, 25000);
}

TEST_F(SumoIsland, APunchDistortsThePictureOnlyBriefly) {
    const PostProcessing& effects = *PostProcessing::Current();
    SceneEnvironment& environment = *SceneEnvironment::Instance();
    environment.SetPunch(2);
    EXPECT_TRUE(effects.Aberration.Active);
    EXPECT_FLOAT_EQ(effects.Aberration.Intensity, 0.45f);
    EXPECT_FLOAT_EQ(effects.Vignette.Intensity, 0.32f);
    // A very weak punch must switch both effects off, not leave them active with an invisible
    // strength.
    environment.SetPunch(0.004f);
    EXPECT_FALSE(effects.Aberration.Active);
    EXPECT_FALSE(effects.Vignette.Active);
}

// Does not use the screen fixture, so no renderer is set up and the match has to run without
// creating a single Drawable.
TEST(SumoWithoutAScreen, BuildsNothingVisible) {
    MatchBench match({.Players = 4});
    match.Run(5);
    EXPECT_TRUE(Drawable::All().empty());
}
