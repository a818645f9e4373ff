/*
 * Checks the visible side of a creature: where it is drawn, how it falls, which face it shows and
 * what it costs. Tests place bodies in an arena, trigger events on the body or its visual, and
 * advance by frames or seconds before they inspect the objects and meshes below the visual root.
 * The helpers translate such meshes back into something comparable, a place on the ground or cells
 * of the face atlas. Timing matters throughout, since many effects are checked while they are
 * still under way.
 */
#include "engine/base/HeapCounter.h"
#include "engine/render/Drawable.h"
#include "game/core/AbilityFx.h"
#include "game/diagnostics/Performance.h"
#include "game/look/FaceAtlas.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/Arena.h"
#include "tests/game/support/MatchRecorder.h"

#include <gtest/gtest.h>

namespace {
using Cell = FaceAtlas::Cell;

// The centre of the drawn jelly, as a position on the ground.
Vec2 MiddleOf(const NorbleBody& body) {
    // The bounds follow the deformed mesh, so this differs from the body's position while the
    // jelly trails behind.
    const Bounds bounds = body.Visual->VisualRoot()->Find("Body")->Get<MeshRenderer>()->WorldBounds();
    return {bounds.Center.x, bounds.Center.z};
}

// The parts of the face, as cells of the face atlas.
std::vector<Cell> FaceOf(const NorbleBody& body) {
    std::vector<Cell> cells;
    const Mesh& mesh = *body.Visual->VisualRoot()->Find("Face")->Get<MeshRenderer>()->Shape;
    // Each part of the face has four corners in a row. Corners 0 and 2 are opposite, so the mean
    // of their coordinates lies in the middle of the part, well inside a single cell.
    for (std::size_t corner = 0; corner < mesh.Uvs().size(); corner += 4) {
        const Vec2 middle = (Vec2(mesh.Uvs()[corner]) + Vec2(mesh.Uvs()[corner + 2])) * 0.5f;
        for (int cell = 0; cell < FaceAtlas::CellCount; ++cell)
            if (FaceAtlas::UvRect(static_cast<Cell>(cell)).Contains(middle)) cells.push_back(static_cast<Cell>(cell));
    }
    return cells;
}

CosmeticLook Wearing(const char* eyes, const char* mouth) {
    return CosmeticLook{}.With(CosmeticSlot::Eyes, eyes).With(CosmeticSlot::Mouth, mouth);
}
} // namespace

TEST(NorbleRenderer, IsDrawnWhereThePhysicsHasTheBody) {
    Arena arena;
    NorbleBody& body = arena.Show({-3, 1});
    arena.Run(0.6f);
    ASSERT_TRUE(body.TryDash({1, 0}));
    for (int frame = 0; frame < 10; ++frame) {
        arena.Frame();
        // The jelly trails behind, but its object is exactly at the body's position.
        EXPECT_EQ(Vec2(body.Visual->VisualRoot()->WorldPosition().x, body.Visual->VisualRoot()->WorldPosition().z),
                  body.Position);
    }
    arena.Run(2);
    // Only after two seconds of rest has the jelly caught up, so its middle can be compared with
    // the position.
    EXPECT_LT(glm::distance(MiddleOf(body), body.Position), 0.05f);
}

TEST(NorbleRenderer, FallsTippingOutwardAndSplashesOnce) {
    Arena arena;
    MatchRecorder heard;
    // The body stands at negative z, so outward means negative z. That is the direction its up
    // axis must tip to.
    NorbleBody& body = arena.Show({0, -8});
    arena.Run(0.6f);
    body.BeginFall();
    arena.Run(0.15f);
    // The splash falls between 0.15 and 0.3 seconds. The count is checked again after the creature
    // has vanished, so a repeated splash would show as well.
    EXPECT_EQ(heard.Heard(SfxId::Splash), 0);
    const SceneObject& root = *body.Visual->VisualRoot();
    EXPECT_LT((root.WorldRotation() * Up).z, -0.2f);
    arena.Run(0.15f);
    EXPECT_EQ(heard.Heard(SfxId::Splash), 1);
    arena.Run(0.4f);
    EXPECT_LT(root.Scale().x, 0.01f); // the creature has sunk into the sea
    arena.Run(0.5f);
    EXPECT_FALSE(body.Object().IsActive());
    EXPECT_EQ(heard.Heard(SfxId::Splash), 1);

    body.ResetAt({0, 0});
    arena.Run(1);
    // The reset has to undo both the shrinking and the tilt of the fall, or the creature would
    // return tiny or lying down.
    EXPECT_NEAR(root.Scale().x, 1, 0.01f);
    EXPECT_GT((root.WorldRotation() * Up).y, 0.99f);
}

TEST(NorbleRenderer, IsSmallerUntilItsLostDropsReturn) {
    Arena arena;
    NorbleBody& body = arena.Show({0, 0});
    arena.Run(1);
    const float height = body.Visual->CurrentHeight();
    // With the last argument set, the bump costs the creature some of its jelly. It must be under
    // 80 percent of its height after half a second and back above 93 percent four seconds later.
    body.Visual->OnBump({1, 0}, 10, true);
    arena.Run(0.5f);
    EXPECT_LT(body.Visual->CurrentHeight(), 0.8f * height);
    arena.Run(4);
    EXPECT_GT(body.Visual->CurrentHeight(), 0.93f * height);
}

TEST(NorbleRenderer, FaceShowsItsMood) {
    // Each case puts on a look, triggers an event and names the expected cells. The cases with two
    // influences settle which one wins: cheering beats surprise, falling beats a worn face, and
    // heart eyes stay while the mouth still changes.
    const struct {
        const char* Name;
        CosmeticLook Look;
        void (*Happens)(NorbleBody&);
        Cell Eyes, Mouth;
    } cases[] = {
        {"calm", {}, [](NorbleBody&) {}, Cell::EyeOpen, Cell::MouthSmile},
        {"its own face", Wearing("eyes.cat", "mouth.shark"), [](NorbleBody&) {}, Cell::EyeCat, Cell::MouthShark},
        {"surprised", {}, [](NorbleBody& body) { body.Visual->OnBump({1, 0}, 9, false); }, Cell::EyeOpen, Cell::MouthO},
        {"happy, though surprised",
         {},
         [](NorbleBody& body) {
             body.Visual->OnBump({1, 0}, 9, false);
             body.Visual->Cheer(1);
         },
         Cell::EyeHappy,
         Cell::MouthHappy},
        {"falling", Wearing("eyes.classic", "mouth.grin"), [](NorbleBody& body) { body.BeginFall(); }, Cell::EyeDizzy,
         Cell::MouthWavy},
        {"hearts stay", Wearing("eyes.heart", "mouth.smile"), [](NorbleBody& body) { body.Visual->Cheer(1); },
         Cell::EyeHeart, Cell::MouthHappy},
    };
    for (const auto& expected : cases) {
        // A new arena for each case, so that no mood carries over from the one before.
        Arena arena;
        NorbleBody& body = arena.Show({0, 0});
        body.Visual->SetOutfit(expected.Look);
        arena.Run(0.5f);
        expected.Happens(body);
        arena.Frame();
        // The order is that of the mesh: both eyes, the mouth, then both cheeks. Other parts, or
        // the same ones in another order, fail the comparison.
        EXPECT_EQ(FaceOf(body), (std::vector{expected.Eyes, expected.Eyes, expected.Mouth, Cell::Blush, Cell::Blush}))
            << expected.Name;
    }
}

TEST(NorbleRenderer, ShowsItsTeamRingOnlyOnTheGround) {
    Arena arena;
    NorbleBody& body = arena.Show({0, 0});
    // A frame passes before the look-up, so the ring has had time to react to the change.
    const auto hasRing = [&] {
        arena.Frame();
        return body.Object().Find("TeamRing")->IsActive();
    };
    body.Visual->SetTeamColor(Color(0, 0, 1));
    EXPECT_TRUE(hasRing());
    body.BeginFall();
    EXPECT_FALSE(hasRing()) << "it would lie on the water";
    body.ResetAt({0, 0});
    // The colour is not set again after the fall, so the body must have kept it.
    EXPECT_TRUE(hasRing());
    body.Visual->SetTeamColor({});
    EXPECT_FALSE(hasRing());
}

TEST(NorbleRenderer, KeepsItsFaceInLowQuality) {
    GameFolder folder;
    Arena arena;
    Performance::SetSetting("low");
    NorbleBody& body = arena.Show({0, 0});
    arena.Run(0.5f);
    body.Visual->OnBump({1, 0}, 12, false);
    const Mesh& jelly = *body.Visual->VisualRoot()->Find("Body")->Get<MeshRenderer>()->Shape;
    for (int frame = 0; frame < 20; ++frame) {
        arena.Frame();
        // The reported top must match the drawn mesh in each frame, also while the jelly wobbles
        // from the bump. Anything placed by it would otherwise float above the jelly or sink in.
        EXPECT_NEAR(body.Visual->TopLocal().y, jelly.LocalBounds().Max().y, 1e-4f);
    }
}

TEST(NorbleRenderer, TakesNoMemoryOncePlaying) {
    Arena arena;
    for (int number = 0; number < 8; ++number)
        arena.Show({0, static_cast<float>(number) * 4}, number % 2 ? "ink" : "gold", number == 0);
    // All bodies dash the same way at once and then keep walking, so dashes, trails and wobbles of
    // eight creatures overlap.
    const auto run = [&](float way) {
        for (NorbleBody* body : arena.World.Norbles) body->TryDash({way, 0});
        for (NorbleBody* body : arena.World.Norbles) body->MoveInput = {way, 0};
        arena.Run(1.5f);
    };
    // The ways alternate, -1 first, so the creatures go back and forth instead of drifting off in
    // one direction. These rounds let buffers reach their final size before the total is taken.
    for (int round = 0; round < 4; ++round) run(round % 2 ? 1 : -1);
    const std::int64_t before = HeapCounter::Total();
    run(1);
    EXPECT_EQ(HeapCounter::Total(), before);
}
