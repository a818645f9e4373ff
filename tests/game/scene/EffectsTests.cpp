/*
 * Runs short visual effects in a test arena and measures them over time: a growing ring, bursts of
 * particles and a crown that falls onto the winner. Rings and particle systems are looked up in
 * the scene by name, so FxKit::Init must have run on an object called "Stage" before particles are
 * counted. Setting the clock's scale to 0 shows that a pause stops the ring and the crown.
 */
#include "engine/render/ParticleSystem.h"
#include "game/scene/CrownDisplay.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"
#include "tests/game/support/Arena.h"

#include <gtest/gtest.h>

namespace {
int Alive(const char* system) {
    return Scene::Find(std::string("Stage/FX/") + system)->Get<ParticleSystem>()->LiveCount();
}

// The width of the ring effect, or 0 without one.
float RingWidth() {
    const SceneObject* ring = Scene::Find("FX_Ring");
    return ring ? ring->Get<MeshRenderer>()->WorldBounds().Size().x : 0;
}
} // namespace

TEST(RingEffect, GrowsAndDisappears) {
    Arena arena;
    FxKit::Init(SceneObject::Create("Stage"));
    // The radius goes from 1 to 3 within 0.5 seconds, so the width starts at 2. At half time the
    // radius is 1 + 0.75 * 2 = 2.5 and the width 5.
    RingEffect::Spawn({0, 0.1f, 0}, 1, 3, 0.2f, 0.5f, Color::White, 0, SortOrder::Effects);
    EXPECT_NEAR(RingWidth(), 2, 0.1f);
    arena.Run(0.25f);
    EXPECT_NEAR(RingWidth(), 5, 0.15f); // after half its time, it has grown by three quarters
    Clock::SetScale(0);
    arena.Run(2);
    EXPECT_NEAR(RingWidth(), 5, 0.15f);
    Clock::SetScale(1);
    // Together with the 0.25 seconds before the pause this makes 0.55, just past the ring's end.
    arena.Run(0.3f);
    EXPECT_EQ(RingWidth(), 0);
}

TEST(FxKit, MakesParticlesOnlyAfterItsInit) {
    Arena arena;
    FxKit::Splash({5, 2, 0}, 1, Color::White);
    EXPECT_EQ(RingWidth(), 0);

    FxKit::Init(SceneObject::Create("Stage"));
    FxKit::Impact({0, 1, 0}, Right, Color::White, Color::Black, 1); // a weak impact still makes 3 particles
    EXPECT_EQ(Alive("FX_Drops"), 3);
    EXPECT_EQ(Alive("FX_Sparks"), 3);
    FxKit::Splash({5, 2, 0}, 1, Color::White);
    // The splash adds 22 drops to the 3 of the impact. No time passes between the calls, so none
    // of them has died.
    EXPECT_EQ(Alive("FX_Drops"), 25);
    // The splash was made at height 2, but its ring has to lie on the water.
    EXPECT_NEAR(Scene::Find("FX_Ring")->Position().y, Ground::WaterLevel, 0.2f);
    FxKit::Clear();
    EXPECT_EQ(Alive("FX_Drops") + Alive("FX_Mist") + Alive("FX_Sparks"), 0);
    EXPECT_EQ(RingWidth(), 0) << "the next game would begin with it";
}

TEST(Crown, DropsOntoTheHeadAndStaysThere) {
    Arena arena;
    NorbleBody& winner = arena.Show({2, 1});
    arena.Run(1);
    CrownDisplay& crown = CrownDisplay::Spawn(winner);
    const auto above = [&] { return crown.Object().WorldPosition().y - winner.Visual->CurrentHeight(); };
    EXPECT_GT(above(), 3);
    arena.Run(1);
    // The crown sits slightly lower than the measured height, so it rests on the head without a
    // gap.
    EXPECT_NEAR(above(), -0.15f, 0.1f);
    winner.Visual->Hop(6);
    arena.Run(0.15f);
    EXPECT_GT(above(), 0.4f);
    EXPECT_NEAR(crown.Object().WorldPosition().x, 2, 0.1f);
    Clock::SetScale(0);
    const Quat turn = crown.Object().Rotation();
    arena.Run(0.5f);
    EXPECT_EQ(crown.Object().Rotation(), turn) << "a pause is for everybody";
}
