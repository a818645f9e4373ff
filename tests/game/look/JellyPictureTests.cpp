/*
 * Draws creatures from straight above and judges the picture by counting pixels of a certain
 * colour. Show sets up a body and lets it come to rest, Step advances clock and scene by one
 * frame, and a test then filters a freshly drawn picture. Colours are chosen so that the thing in
 * question stands out, such as a white flash on a red body or a green head under a hat.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/render/Environment.h"
#include "engine/scene/Scene.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"
#include "game/scene/FxKit.h"
#include "tests/support/Screen.h"

namespace {
constexpr float Above = 12, Widest = 0.35f; // height of the camera, and height at which a body is widest

struct JellyPicture : ScreenTest {
    JellyPicture() : ScreenTest(320, 180) {
        // The tiny z keeps the view direction from being parallel to the up axis, where the
        // camera's roll would be undefined. The camera is set up only when there is a renderer.
        if (renderer) Look({0, Above, 0}, {0, -1, 0.0001f}).FieldOfView = 40;
    }

    static NorbleBody& Show(Vec2 place, NorbleMaterialKind kind) {
        SceneObject& object = SceneObject::Create("Norble");
        NorbleBody& body = object.Add<NorbleBody>();
        body.Setup("name.norble", false, NorbleStyle::Create(kind, {1, 0, 0}));
        body.ResetAt(place);
        // One second of frames, so that the jelly has come to rest before a test measures it.
        for (int frame = 0; frame < 60; ++frame) Step();
        return body;
    }
    static void Step() {
        // The clock moves first, so the scene's step already works with the new time.
        Clock::Advance(1 / 60.0f);
        Scene::Step();
        Scene::EndFrame();
    }
    // The pixel of a point on the ground. The camera looks straight down.
    static Vec2 Pixel(Vec2 place) { return Vec2(Camera::Main()->ToScreen({place.x, Widest, place.y})); }
};

bool IsSeen(Color32 pixel) { return pixel.R + pixel.G + pixel.B > 60; }
} // namespace

TEST_F(JellyPicture, OutlineIsWhereThePhysicsHasTheBody) {
    NorbleBody& body = Show({-3, 1}, NorbleMaterialKind::Jelly);
    for (const Vec2 place : {Vec2(-3, 1), Vec2(2.5f, -1.5f)}) {
        // The body is moved by hand, so its transform has to be synchronised before the next frame
        // is drawn.
        body.Position = place;
        body.SyncTransform();
        Step();
        const Spot seen = Find(Draw(), IsSeen);
        EXPECT_LT(glm::distance(seen.Center, Pixel(place)), 2.5f);
        // The picture's height covers 2 * tan(20 degrees) * 11.65, about 8.48 units at the widest
        // level, which makes roughly 21.2 pixels per unit. The 20 degrees are half the field of
        // view.
        const float radius = body.Visual->VisualRadius() * 180 / (2 * std::tan(Radians(20.0f)) * (Above - Widest));
        // The radius of a circle with as many pixels as were seen, so the outline itself need not
        // be traced.
        EXPECT_NEAR(std::sqrt(static_cast<float>(seen.Pixels) / Pi), radius, 0.1f * radius);
    }
}

TEST_F(JellyPicture, EveryMaterialIsVisible) {
    Log::Recorder log;
    for (int kind = 0; kind < NorbleStyle::KindCount; ++kind) {
        NorbleBody& body = Show({0, 0}, static_cast<NorbleMaterialKind>(kind));
        // The threshold is lower than in IsSeen to let dark materials count. 1200 pixels
        // correspond to a circle with a radius of about 19.5 pixels.
        EXPECT_GT(Find(Draw(), [](Color32 pixel) { return pixel.R + pixel.G + pixel.B > 12; }).Pixels, 1200) << kind;
        body.Object().Destroy();
        // The old body is gone before the next kind appears at the same place, otherwise the
        // pixels of both would be counted.
        Scene::EndFrame();
    }
    EXPECT_EQ(log.Count("[Shader]"), 0);
}

TEST_F(JellyPicture, AHitFlashIsDrawnInFrontOfTheBody) {
    FxKit::Init(SceneObject::Create("Stage"));
    const NorbleBody& body = Show({0, 0}, NorbleMaterialKind::Jelly);
    // The body is red, so high green and blue values mark white spots only. Its own glints are
    // counted first and serve as the baseline.
    const auto isWhite = [](Color32 pixel) { return std::min(pixel.G, pixel.B) > 200; };
    const int glint = Find(Draw(), isWhite).Pixels;
    // The spark sits at half the body's height, inside the jelly seen from above, so it adds white
    // pixels only if it is drawn over the body.
    FxKit::Spark(Up * body.Visual->CurrentHeight() * 0.5f, Vec3(0.0f), 1, 1, Color::White);
    Step();
    EXPECT_GT(Find(Draw(), isWhite).Pixels, glint + 10);
    FxKit::ResetStatics();
}

TEST_F(JellyPicture, TheSunDoesNotTurnTheTopOfADarkHatWhite) {
    SceneObject& sun = SceneObject::Create("Sun");
    sun.Add<DirectionalLight>().Tint = Color::White;
    // The light falls straight down, along the camera's view, which is where a glossy top would
    // reflect it into the picture.
    sun.SetRotation(LookRotation({0, -1, 0.0001f}));
    const NorbleBody& body = Show({0, 0}, NorbleMaterialKind::Ink);
    body.Visual->SetOutfit(CosmeticLook{}.With(CosmeticSlot::Hat, "hat.top_hat"));
    Step();
    SceneObject* hat = body.Visual->VisualRoot()->Find("Hat");
    ASSERT_TRUE(hat);
    for (const float tilt : {0.0f, 6.0f, 12.0f}) { // its top faces both camera and sun
        hat->SetRotation(Euler(0, 0, tilt));
        const Spot white = Find(Draw(), [](Color32 pixel) { return std::min({pixel.R, pixel.G, pixel.B}) > 170; });
        EXPECT_LT(white.Pixels, 40) << tilt;
    }
}

TEST_F(JellyPicture, TheHeadStaysUnderAWideBrimAfterAHop) {
    SceneObject::Create("Sun").Add<DirectionalLight>().Tint = Color::White;
    const NorbleBody& body = Show({0, 0}, NorbleMaterialKind::Jelly);
    body.Visual->SetStyle(NorbleStyle::Create(NorbleMaterialKind::Jelly, {0, 1, 0}));
    Step();
    Camera::Main()->FieldOfView = 3.8f; // shows nothing but the hat
    const auto isGreen = [](Color32 pixel) { return pixel.G > 1.5f * static_cast<float>(std::max(pixel.R, pixel.B)); };
    // The head must fill most of the 57600 pixels while it is bare. Without this check, a head
    // outside the picture would pass the test below.
    ASSERT_GT(Find(Draw(), isGreen).Pixels, 50000);
    for (const char* hat : {"hat.top_hat", "hat.wizard"}) {
        body.Visual->SetOutfit(CosmeticLook{}.With(CosmeticSlot::Hat, hat));
        body.Visual->Hop(8.5f);
        int most = 0;
        for (int frame = 0; frame < 90; ++frame) {
            Step();
            // Keeps the worst of the 90 frames, because the head may show for just a moment of the
            // hop.
            most = std::max(most, Find(Draw(), isGreen).Pixels);
        }
        EXPECT_LT(most, 50) << hat;
    }
}
