/*
 * Checks what players see of abilities: the events that start effects, the changed look of a body,
 * and the objects and particles in the scene. Each test casts with TryAbility, runs the arena for
 * a while, and looks at the scene at moments chosen around a change.
 */
#include "engine/render/Drawable.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/AbilityFx.h"
#include "game/core/AbilityZone.h"
#include "game/scene/FxKit.h"
#include "tests/game/support/Arena.h"

#include <gtest/gtest.h>

namespace {
struct Abilities : testing::Test {
    // The effects are created below this object, where the meteor test looks up its sparks.
    Abilities() { FxKit::Init(SceneObject::Create("Stage")); }

    Arena arena;
};
} // namespace

TEST_F(Abilities, AMeteorReportsItsChargeAndItsLaunch) {
    int told = 0;
    AbilityFx::Activated.Add([&](NorbleBody&, AbilityKind kind) { told += kind == AbilityKind::Meteor; });
    // A host without graphics must report this, too: other players' devices show it.
    for (NorbleBody* body : {&arena.Show({0, 0}, "lava"), &arena.Spawn({0, 8}, "lava")}) {
        told = 0;
        ASSERT_TRUE(body->TryAbility({1, 0}));
        // The first report comes at once, with the charge; the second follows within 0.4 seconds,
        // with the launch.
        EXPECT_EQ(told, 1);
        arena.Run(0.4f);
        EXPECT_EQ(told, 2);
    }
}

TEST_F(Abilities, ABodyOfSteelLooksNormalAgainWhenItFalls) {
    NorbleBody& body = arena.Show({0, 0}, "chrome");
    // A copy, because the style of the body changes during the ability.
    const NorbleStyle own = body.Visual->Style();
    ASSERT_TRUE(body.TryAbility({1, 0}));
    arena.Run(0.2f);
    EXPECT_GT(body.Visual->Style().Reflect, own.Reflect + 0.5f);
    body.BeginFall();
    arena.Frame();
    EXPECT_EQ(body.Visual->Style(), own);
}

TEST_F(Abilities, AShieldIsABubbleThatAHitPops) {
    NorbleBody& body = arena.Show({0, 0}, "pearl");
    // A hidden bubble counts as size 0, so its states can be compared as plain numbers.
    const auto bubble = [&] {
        const SceneObject& object = *body.Object().Find("PearlBubble");
        return object.IsActive() ? object.Scale().x : 0;
    };
    arena.Run(0.1f);
    EXPECT_EQ(bubble(), 0);
    ASSERT_TRUE(body.TryAbility({1, 0}));
    arena.Run(0.8f);
    const float full = bubble();
    EXPECT_GT(full, 2 * body.Visual->VisualRadius());

    ASSERT_TRUE(body.Ability->AbsorbHit(nullptr, {1, 0}, 5));
    arena.Frame();
    EXPECT_GT(bubble(), full); // the bubble grows before it pops
    arena.Run(0.5f);
    EXPECT_EQ(bubble(), 0);
}

TEST_F(Abilities, AZoneIsVisibleAsLongAsItLasts) {
    NorbleBody& body = arena.Show({0, 0}, "ink");
    ASSERT_TRUE(body.TryAbility({1, 0}));
    const float life = arena.World.Zones.at(0)->Life;
    arena.Run(0.5f);
    const SceneObject* view = Scene::Find("FX_Zone_InkPool");
    ASSERT_TRUE(view);
    EXPECT_GT(view->Find("Ink")->Scale().x, 2 * arena.World.Zones[0]->Radius);
    // This is 0.2 seconds after the end of the zone. The next check comes at 0.4 seconds, so the
    // fading must end in between.
    arena.Run(life - 0.3f);
    EXPECT_TRUE(Scene::Find("FX_Zone_InkPool")); // the ink pool is still fading out
    arena.Run(0.2f);
    EXPECT_FALSE(Scene::Find("FX_Zone_InkPool"));

    body.Ability->Recharge();
    ASSERT_TRUE(body.TryAbility({1, 0}));
    arena.Run(0.5f);
    // The zone vanishes before its life is over, so its view has to notice that it is gone.
    arena.World.Zones.clear(); // a rematch removes all zones like this
    arena.Run(0.3f);
    EXPECT_FALSE(Scene::Find("FX_Zone_InkPool"));
}

TEST_F(Abilities, AMeteorBurstsWhereItHits) {
    NorbleBody& body = arena.Show({0, 0}, "lava");
    const NorbleBody& victim = arena.Show({3, 0});
    const ParticleSystem& sparks = *Scene::Find("Stage/FX/FX_Sparks")->Get<ParticleSystem>();
    ASSERT_TRUE(body.TryAbility({1, 0}));
    int fresh = 0; // new particles in the last frame
    // The loop ends with the frame of the hit, so the last count belongs to the burst and not to
    // the dash before it.
    for (int frame = 0; frame < 100 && victim.LastHitter != &body; ++frame) {
        const int before = sparks.LiveCount();
        arena.Frame();
        fresh = sparks.LiveCount() - before;
    }
    ASSERT_EQ(victim.LastHitter, &body);
    EXPECT_GT(fresh, 25) << "a dash alone makes a dozen";
}
