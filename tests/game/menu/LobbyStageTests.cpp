/*
 * Runs the lobby stage without drawing and checks its behaviour: wandering guests, touches on the
 * hero, previews of skins and outfits, and the framing of each shot. Taps, drags and shots are
 * passed straight to the stage, frames advance by hand, and results are read from the norble
 * world, the hero's renderer and the camera. A recording camera replaces the real one where the
 * exact aim and distance matter.
 */
#include "game/menu/LobbyStage.h"

#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/look/NorbleRenderer.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/scene/GameCamera.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"
#include "game/scene/sound/Haptics.h"
#include "tests/support/TemporaryFolder.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {
// Needed again to turn screen points in pixels into shares of the screen.
constexpr Int2 Screen(1600, 900);

// The fixture is itself the haptics output, so pulses requested by the stage are counted here.
struct HomeIsland : testing::Test, Haptics::Output {
    // Records the latest shot that the camera was given.
    struct Film : CameraRig {
        Vec3 Aim{0.0f};
        float Distance = 0;
        int Shots = 0;
        void Shot(Vec3 aim, float distance, float, float, float, bool, float) override {
            Aim = aim;
            Distance = distance;
            ++Shots;
        }
    };

    HomeIsland() {
        Display::SetSize(Screen.x, Screen.y);
        Random::Seed(3);
        // The camera comes first, because both the environment and the stage are given it.
        camera = &GameCamera::Create();
        SceneEnvironment::Create(nullptr, camera->View());
        Haptics::Attach(this);
        stage = &LobbyStage::Create(SceneObject::Create("Director"), world, *camera);
        Run(0.7f); // until the hero has appeared
    }
    ~HomeIsland() override {
        // Detached before anything else, since the output is this object and it is about to end.
        // The scene is cleared while the world and the camera pointer are still valid.
        Haptics::Attach(nullptr);
        Scene::Clear();
        Statics::ResetAll();
    }
    void Play(Haptics::Kind) override { ++pulses; }

    // Time moves first, then the stage, then the scene. EndFrame comes last, so checks made after
    // a frame see its finished state.
    void Frame(float dt = 1 / 60.0f) {
        Clock::Advance(dt);
        stage->Tick(dt);
        Scene::Step();
        Scene::EndFrame();
    }
    void Run(float seconds) {
        for (int frames = RoundToInt(seconds * 60); frames > 0; --frames) Frame();
    }
    NorbleRenderer& Look() const { return *stage->Hero()->Visual; }
    // How far the hero is turned to the right of the screen, in degrees.
    float Turn() const {
        // The hero faces against Forward when unturned, which gives an angle of 0. Facing the
        // right of the screen gives 90.
        const Vec3 front = stage->Hero()->Object().Rotation() * -Forward;
        return Degrees(std::atan2(front.x, -front.z));
    }
    void BeStill() {
        // Waits at most 600 frames, or ten seconds, for a jump or a happy mood to end. A failed
        // ASSERT leaves only this function, not the test that called it.
        for (int frames = 600; frames > 0 && (Look().IsAirborne() || Look().IsHappy()); --frames) Frame();
        ASSERT_FALSE(Look().IsAirborne() || Look().IsHappy());
    }

    TemporaryFolder folder;
    NorbleWorld world;
    GameCamera* camera = nullptr;
    LobbyStage* stage = nullptr;
    int pulses = 0;
};
} // namespace

TEST_F(HomeIsland, GuestsWanderInThePictureAndKeepClearOfTheHero) {
    ASSERT_EQ(world.Norbles.size(), LobbyStage::Guests.size()); // the hero is not part of the physics
    const Vec2 start = world.Norbles[0]->Position;
    bool hasMoved = false;
    // One minute of wandering. Every ten seconds guests are put in forbidden places, and a single
    // frame has to bring them back, as the limits are checked right after it.
    for (int frame = 0; frame < 60 * 60; ++frame) {
        if (frame % 600 == 0) world.Norbles[1]->Position = LobbyStage::HeroSpot + Vec2(0.1f, 0);
        if (frame % 600 == 300) world.Norbles[2]->Position = {9, 1};
        // This spot is about 6.02 from the centre, within the limit of 6.21, so it is the edge of
        // the picture that matters here.
        if (frame % 600 == 450) world.Norbles[0]->Position = {-6, 0.5f};
        Frame();
        for (const NorbleBody* guest : world.Norbles) {
            EXPECT_GT(glm::distance(guest->Position, LobbyStage::HeroSpot), 2.39f);
            EXPECT_LT(glm::length(guest->Position), 6.21f);
            // A tolerance of 0.4 around 0.5 allows the range from 0.1 to 0.9 of the picture's
            // width.
            const float across = camera->View()->ToViewport(Ground::ToWorld(guest->Position)).x;
            EXPECT_NEAR(across, 0.5f, 0.4f) << "half outside the picture";
        }
        hasMoved |= glm::distance(start, world.Norbles[0]->Position) > 0.5f;
        EXPECT_EQ(stage->Hero()->Position, LobbyStage::HeroSpot);
    }
    EXPECT_TRUE(hasMoved);
}

TEST_F(HomeIsland, NobodyStandsBehindTheHeroInTheWardrobe) {
    stage->SetShot(LobbyShot::Wardrobe, true);
    // Lines the guests up behind the hero at x = -2 to 1, then gives them two seconds to step
    // aside.
    for (int guest = 0; guest < 4; ++guest) world.Norbles[guest]->Position = {static_cast<float>(guest) - 2, 1.5f};
    Run(2);
    const auto across = [&](Vec2 place) { return camera->View()->ToViewport(Ground::ToWorld(place)).x; };
    for (const NorbleBody* guest : world.Norbles)
        EXPECT_GT(std::abs(across(guest->Position) - across(LobbyStage::HeroSpot)), 0.12f);
}

TEST_F(HomeIsland, HeroFollowsAFingerAndSpringsBack) {
    for (int step = 0; step < 10; ++step) {
        stage->OnDrag(10);
        Frame();
    }
    // Ten drags of 10 pixels turn the hero by 35 degrees, so one pixel is worth 0.35.
    EXPECT_NEAR(Turn(), 35, 0.1f);
    stage->OnDragEnd();
    float least = 0;
    // Five seconds are enough for the spring to overshoot and come to rest.
    for (int frame = 0; frame < 300; ++frame) {
        Frame();
        least = std::min(least, Turn());
    }
    EXPECT_LT(least, -0.5f); // it swings slightly past the middle
    EXPECT_NEAR(Turn(), 0, 0.1f);
    stage->OnDrag(5000);
    Frame();
    // 5000 pixels would be 1750 degrees, but the turn stops at 170.
    EXPECT_NEAR(Turn(), 170, 0.1f);
}

TEST_F(HomeIsland, HeroJumpsWhenTappedAndElseLooksThere) {
    // The hero must be on the ground first, or the checks for a jump below would prove nothing.
    BeStill();
    const Vec3 middle = camera->View()->ToScreen({0, 0.8f, -3});
    // 400 pixels to the right misses the hero, so he only looks that way, without a pulse.
    stage->OnTap({middle.x + 400, middle.y});
    ASSERT_TRUE(Look().LookOverride);
    EXPECT_GT(Look().LookOverride->x, 0.9f);
    EXPECT_FALSE(Look().IsAirborne());
    EXPECT_EQ(pulses, 0);
    stage->OnTap(Vec2(middle));
    EXPECT_TRUE(Look().IsAirborne());
    EXPECT_TRUE(Look().IsHappy());
    EXPECT_EQ(pulses, 1);
}

TEST_F(HomeIsland, PreviewsOfSkinAndOutfitEndSeparately) {
    const NorbleStyle own = Look().Style();
    CosmeticLook sleepy;
    sleepy.Eyes = "eyes.sleepy";
    BeStill();
    stage->Preview("lava", "", 3, false);
    stage->PreviewOutfit(sleepy, false);
    EXPECT_EQ(Look().Style().Kind, NorbleMaterialKind::Lava);
    EXPECT_TRUE(Look().IsAirborne());
    // Landing first makes the next check meaningful: any jump after this would come from the
    // repeated preview.
    BeStill();
    stage->Preview("lava", "", 3, false);
    EXPECT_FALSE(Look().IsAirborne()); // the same preview again, so the hero does not jump

    // News of a changed look must not replace the running previews.
    PlayerLook::NotifyChanged();
    EXPECT_EQ(Look().Style().Kind, NorbleMaterialKind::Lava);
    EXPECT_EQ(Look().Outfit(), sleepy);
    // Ending the skin preview restores the own style and leaves the outfit on, which has its own
    // end below.
    stage->EndPreview();
    EXPECT_EQ(Look().Style(), own);
    EXPECT_EQ(Look().Outfit(), sleepy);
    stage->EndOutfitPreview();
    EXPECT_EQ(Look().Outfit(), PlayerLook::Outfit());

    GuestAccount::Create("Wobbles");
    GuestAccount::Current()->Color = "pink";
    // The new colour reaches the hero through this notification.
    PlayerLook::NotifyChanged();
    EXPECT_EQ(Look().Style(), PlayerLook::Current());
    EXPECT_NE(Look().Style(), own);
}

TEST_F(HomeIsland, RemovesItsCreaturesWhenDestroyed) {
    // The reference turns false once its stage is gone, so it can be tested after the destruction.
    const Ref<LobbyStage> gone = stage;
    stage->Object().Destroy();
    Scene::EndFrame();
    EXPECT_FALSE(gone);
    EXPECT_TRUE(world.Norbles.empty());
    // Both calls would reach the destroyed stage or its creatures if either were still registered.
    PlayerLook::NotifyChanged();
    world.Step(0.1f);
}

// Shares of the screen's height, where the hero's feet and head must appear.
TEST_F(HomeIsland, HomeShotShowsTheWholeHeroBetweenTheControls) {
    constexpr struct {
        float Bottom, Top;
    } Bands[] = {{0.24f, 0.78f}, {0.4f, 0.7f}, {0.1f, 0.4f}, {0.45f, 0.72f}};
    for (const auto& band : Bands) {
        SCOPED_TRACE(band.Bottom);
        stage->SetHomeBand(band.Bottom, band.Top);
        stage->SetShot(LobbyShot::Home, true);
        BeStill();
        const auto height = [&](Vec3 point) { return camera->View()->ToViewport(point).y; };
        // The hero is drawn larger than his plain radius and height, so both are scaled before
        // they are projected. The feet are measured on the ground, 0.85 of a radius in front of
        // his middle.
        const float front = Look().VisualRadius() * LobbyStage::HeroScale;
        const float feet = height({0, 0, -3 - front * 0.85f});
        const float head = height({0, Look().CurrentHeight() * LobbyStage::HeroScale, -3});
        // The band from 0.24 to 0.78 has its middle at 0.51 and a room of 0.54, so with the margin
        // the hero must lie between 0.23 and 0.79.
        const float room = std::max(band.Top - band.Bottom, 0.2f), middle = (band.Top + band.Bottom) / 2;
        EXPECT_GT(feet, middle - room / 2 - 0.01f);
        EXPECT_LT(head, middle + room / 2 + 0.01f);
        // Keeps the hero from passing merely by being tiny.
        EXPECT_GT(head - feet, 0.15f);
        const Vec2 tag = stage->HeroTagScreenPoint() / Vec2(Screen);
        EXPECT_NEAR(tag.x, 0.5f, 0.03f);
        EXPECT_NEAR(tag.y, head, 0.05f);
    }
}

TEST_F(HomeIsland, HasItsOwnShotForEveryPage) {
    Film film;
    // A second stage gets its own world, apart from the guests of the fixture's stage.
    NorbleWorld other;
    SceneObject& place = SceneObject::Create("Other");
    LobbyStage& filmed = LobbyStage::Create(place, other, film);
    EXPECT_GE(film.Distance, LobbyStage::HomeMinDistance);
    filmed.SetShot(LobbyShot::Wardrobe);
    EXPECT_NEAR(film.Distance, 8.6f, 0.01f);
    // The camera aims to the right of the hero at x = 0, which moves him to the left of the
    // picture.
    EXPECT_NEAR(film.Aim.x, 2.13f, 0.01f); // the hero stands on the left
    int shots = film.Shots;
    filmed.SetFocusArea(0.001f, 0.481f); // too small a change for a new shot
    filmed.SetHomeBand(0.3f, 0.6f);      // this setting belongs to another shot
    EXPECT_EQ(film.Shots, shots);
    // With the focus on the right half, the aim changes sides.
    filmed.SetFocusArea(0.5f, 1);
    EXPECT_LT(film.Aim.x, -2);

    filmed.SetShot(LobbyShot::Matchmaking);
    EXPECT_NEAR(film.Distance, 9.6f, 0.01f);
    // Over five seconds of waiting the camera creeps from 9.6 to 8.5.
    for (int frame = 0; frame < 50; ++frame) filmed.Tick(0.1f);
    EXPECT_NEAR(film.Distance, 8.5f, 0.01f);
    EXPECT_NEAR(film.Aim.y, 0.45f, 0.01f);
    filmed.SetShot(LobbyShot::Page);
    EXPECT_NEAR(film.Distance, 12, 0.01f);
    // This stage uses the local world and film, which end with the test, before the fixture clears
    // the scene.
    place.Destroy();
}

TEST(HomeIslandWithoutAPicture, IgnoresTouchesWithoutFailing) {
    {
        NorbleWorld world;
        // A plain rig without a view, so there is nothing to project a screen point with. The
        // tag's point then falls back to zero.
        CameraRig blind;
        LobbyStage& stage = LobbyStage::Create(SceneObject::Create("Director"), world, blind);
        stage.OnTap({5, 5});
        stage.Preview("lava", "", 1, false);
        stage.PreviewOutfit({}, true);
        stage.Celebrate(1);
        stage.Tick(0.1f);
        EXPECT_EQ(stage.HeroTagScreenPoint(), Vec2(0.0f));
        // Cleared inside the block, while the world and the rig used by the stage still exist.
        Scene::Clear();
    }
    Statics::ResetAll();
}
