/*
 * Tests the podium at the end of a tournament: the order of entry, the framing by the camera, and
 * a podium without guests. Film stands in for the camera and records only where it aims and from
 * how far, from which the tests work out heights on the screen. Run moves the clock, the stage and
 * the scene on together.
 */
#include "game/hud/tournament/PodiumStage.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/CameraRig.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
struct Film final : CameraRig {
    Vec3 Aim{0.0f};
    float Distance = 0;

    void Shot(Vec3 aim, float distance, float, float, float, bool, float) override {
        Aim = aim;
        Distance = distance;
    }
};

class Podium : public testing::Test {
protected:
    // Runs before the film member is destroyed, so the statics are reset while the camera still
    // exists.
    ~Podium() override { Statics::ResetAll(); }

    PodiumStage& Stage(std::size_t guests) {
        // The winner is first in the list, so fewer guests leave out the last places. At most
        // three can be asked for.
        static const Seat Best[] = {{"name.you", "jelly", "pink"}, {"bot.galaksi", "galaxy"}, {"bot.zozu", "pearl"}};
        return PodiumStage::Create(SceneObject::Create("Game"), film, std::span(Best).first(guests));
    }
    void Run(PodiumStage& stage, float seconds) {
        for (int frame = RoundToInt(seconds * 50); frame > 0; --frame) {
            Clock::Advance(0.02f);
            stage.Tick(0.02f);
            Scene::Step();
            Scene::EndFrame();
        }
    }
    // The height on the screen, from 0 to 1, of a point in the middle of the podium.
    float HeightOnScreen(Vec3 point) const {
        const Quat turn = Euler(20, 0, 0);
        // Moves the point into the view of a camera tilted by 20 degrees. The point it aims at has
        // y = 0 there and gives 0.5; 17 degrees is half the field of view.
        const Vec3 seen = glm::inverse(turn) * (point - film.Aim) + Forward * film.Distance;
        return 0.5f + 0.5f * seen.y / (seen.z * std::tan(Radians(17)));
    }

    Film film;
};
} // namespace

TEST_F(Podium, TheWinnerEntersLastAndGetsTheCrown) {
    PodiumStage& stage = Stage(3);
    // A guest exists from the start but has a scale of 0 until the entrance.
    const auto isThere = [&](const char* name) { return stage.Object().FindDeep(name)->Scale().x > 0; };
    Run(stage, 0.6f);
    EXPECT_TRUE(isThere("Podium_bot.zozu"));
    EXPECT_FALSE(isThere("Podium_bot.galaksi"));
    Run(stage, 0.6f);
    EXPECT_TRUE(isThere("Podium_bot.galaksi"));
    EXPECT_FALSE(isThere("Podium_name.you"));
    Run(stage, 1.4f);
    EXPECT_TRUE(isThere("Podium_name.you"));
    EXPECT_FALSE(stage.Object().FindDeep("Crown"));
    Run(stage, 0.3f);
    EXPECT_TRUE(stage.Object().FindDeep("Crown"));
    EXPECT_NEAR(stage.Champion()->Object().WorldPosition().y, 1.75f, 0.01f);
}

TEST_F(Podium, FillsTheFreeBandOfTheScreen) {
    PodiumStage& stage = Stage(3);
    for (const Vec2 band : {Vec2(0.2f, 0.71f), Vec2(0.3f, 0.9f)}) {
        stage.SetBand(band.x, band.y);
        Run(stage, 6); // until the camera has moved close
        // The front of the podium must meet the lower edge of the band, while the upper edge is
        // only a limit.
        EXPECT_NEAR(HeightOnScreen({0, 0, -1.2f}), band.x, 0.02f);
        EXPECT_LT(HeightOnScreen({0, 5, 0.6f}), band.y);
    }
}

TEST_F(Podium, StaysEmptyWithoutEntrants) {
    PodiumStage& stage = Stage(0);
    Run(stage, 4);
    EXPECT_FALSE(stage.Champion());
    EXPECT_FALSE(stage.Object().FindDeep("Crown"));
}
