/*
 * Dresses a creature in an arena and checks how its hat, accessory and aura are built and how they
 * move. Wear changes the outfit and lets a frame pass; the tests then look up the resulting
 * objects by name or measure how far the hat is from the top of the jelly. The decoration by level
 * is tested apart from the outfits, and one test makes sure that a dressed creature at play
 * allocates nothing more.
 */
#include "engine/base/HeapCounter.h"
#include "engine/render/Drawable.h"
#include "engine/store/Resources.h"
#include "game/look/NorbleDecor.h"
#include "tests/game/support/Arena.h"
#include "tests/support/BuiltResources.h"

#include <gtest/gtest.h>

namespace {
struct ShippedModels {
    ShippedModels() { Resources::SetFolder(BuiltResources); }
};

struct Outfit : testing::Test {
    // Members are constructed in this order: the folder of the models must be set before the arena
    // exists, and the arena before the body it shows.
    ShippedModels Models;
    Arena Island;
    NorbleBody& Body = Island.Show({0, 0});

    // A second passes first, so that offsets are measured on a jelly at rest.
    Outfit() { Island.Run(1); }
    void Wear(const char* hat, const char* accessory = "") {
        Body.Visual->SetOutfit(CosmeticLook{}.With(CosmeticSlot::Hat, hat).With(CosmeticSlot::Accessory, accessory));
        Island.Frame();
    }
    SceneObject* Find(const char* name) const { return Body.Visual->VisualRoot()->Find(name); }
    // The offset of the hat from the top of the jelly.
    Vec3 HatOffset() const { return Find("Hat")->Position() - Body.Visual->TopLocal(); }
};
} // namespace

TEST_F(Outfit, ShowsItemsOnlyInTheirSlotAndRebuildsOnlyChanges) {
    // The two items are swapped on purpose. An item in the wrong slot is ignored: it creates no
    // object and adds no height.
    Wear("acc.monocle", "hat.cap");
    EXPECT_EQ(Find("Hat"), nullptr);
    EXPECT_EQ(Find("Accessory"), nullptr);
    EXPECT_EQ(Body.Visual->HatHeight(), 0);

    Wear("hat.cap", "acc.monocle");
    const SceneObject *hat = Find("Hat"), *monocle = Find("Accessory");
    ASSERT_TRUE(hat && monocle);
    EXPECT_TRUE(hat->Get<MeshRenderer>()->CastsShadows);
    EXPECT_FALSE(hat->Get<MeshRenderer>()->ReceivesShadows) << "the jelly's own would lie on it";
    EXPECT_FALSE(monocle->Get<MeshRenderer>()->CastsShadows);
    Wear("hat.cap", "acc.mustache");
    // The same object means that the unchanged hat was kept while the accessory was built anew.
    EXPECT_EQ(Find("Hat"), hat);
    EXPECT_NE(Find("Accessory"), monocle);
    Wear("", "acc.mustache");
    EXPECT_EQ(Find("Hat"), nullptr);
}

TEST_F(Outfit, HatHeightIncludesMovingParts) {
    Wear("hat.antenna");
    const auto top = [](const SceneObject& object) { return object.Get<MeshRenderer>()->Shape->LocalBounds().Max().y; };
    const SceneObject &hat = *Find("Hat"), &stalks = *Find("Hat/Part");
    EXPECT_GT(top(stalks), top(hat));
    // The meshes are modelled in units of the body's radius, so the height is scaled by it. The
    // taller stalks decide, not the hat's own mesh.
    EXPECT_NEAR(Body.Visual->HatHeight(), (0.04f + top(stalks)) * Body.Visual->VisualRadius(), 1e-4f);
}

TEST_F(Outfit, HatTrailsBehindAndRecovers) {
    Wear("hat.top_hat");
    Island.Run(1);
    EXPECT_LT(glm::length(HatOffset()), 0.01f);
    Body.Velocity = {9, 0};
    Island.Run(0.1f);
    // The body moves along positive x, so a hat that lags behind has a negative offset.
    EXPECT_LT(HatOffset().x, -0.03f);
    // The lag is limited to 0.35 * 0.35 = 0.1225 of the body's radius.
    EXPECT_GE(HatOffset().x, -0.35f * 0.35f * Body.Visual->VisualRadius() - 1e-4f); // the hat never loses contact
    Body.Velocity = {0, 0};
    Island.Run(2);
    EXPECT_LT(glm::length(HatOffset()), 0.01f);
    // A jump to another place must not count as motion, or the hat would be dragged across the
    // whole distance.
    Body.ResetAt({6, 6});
    Island.Frame();
    EXPECT_LT(glm::length(HatOffset()), 0.01f) << "it starts at rest wherever the creature appears";
}

TEST_F(Outfit, HatFliesWhenJellyBurstsButAHaloHovers) {
    // Returns the greatest height in the 100 frames after the burst and leaves the hat on, so the
    // caller can still ask where it ended up.
    const auto highest = [&](const char* hat) {
        Wear(hat);
        Island.Run(1);
        Body.Visual->Burst({1, 0}, 10);
        float height = 0;
        for (int frame = 0; frame < 100; ++frame) {
            Island.Frame();
            height = std::max(height, HatOffset().y);
        }
        return height;
    };
    // The peak of a throw is the squared speed over twice the gravity: 36 / 52, about 0.69 units.
    EXPECT_NEAR(highest("hat.party"), 6 * 6 / (2 * 26.0f), 0.08f); // thrown upward at 6 units per second
    // Has to come before the halo is put on, because it checks that the party hat has landed
    // again.
    EXPECT_LT(HatOffset().y, 0.05f);
    EXPECT_LT(highest("hat.halo"), 0.2f);
}

TEST_F(Outfit, TakesNoMemoryOnceWorn) {
    Wear("hat.propeller", "acc.sunglasses");
    NorbleDecor::Apply(*Body.Visual, 5, Color(1, 0.5f, 0));
    const auto run = [&] {
        Body.TryDash({1, 0});
        Island.Run(2);
    };
    // The first runs may allocate while buffers grow to their final size. From then on, the same
    // dash and pause must leave the total unchanged.
    for (int times = 0; times < 4; ++times) run();
    const std::int64_t before = HeapCounter::Total();
    run();
    EXPECT_EQ(HeapCounter::Total(), before);
}

TEST(NorbleDecor, ShowsTheAuraOfALevel) {
    Arena arena;
    NorbleBody& body = arena.Show({0, 0});
    // A missing aura and an inactive one both count as clear, so the checks do not depend on how
    // it is hidden.
    const auto aura = [&] {
        arena.Frame();
        const SceneObject* found = body.Object().Find("Aura");
        return found && found->IsActive() ? found->Get<MeshRenderer>()->Look()->ColorOf(Material::ColorId)
                                          : Color::Clear;
    };
    NorbleDecor& decor = NorbleDecor::Apply(*body.Visual, 1, Color(1, 0.5f, 0));
    EXPECT_EQ(aura(), Color::Clear);
    EXPECT_FALSE(body.Visual->StarEyes());

    // A second call for the same body updates its existing decoration instead of adding another.
    EXPECT_EQ(&NorbleDecor::Apply(*body.Visual, 5, Color(1, 0.5f, 0)), &decor);
    EXPECT_TRUE(body.Visual->StarEyes());
    const Color shown = aura();
    // Red lies above 1, so the aura's colour must not be clamped to the usual range.
    EXPECT_NEAR(shown.R, 1.85f, 1e-4f);
    EXPECT_NEAR(shown.B, 0.15f, 1e-4f);
    EXPECT_GT(shown.A, 0.4f);
    body.BeginFall();
    // During the fall only the alpha is compared, since an aura may keep its colour while it is
    // invisible.
    EXPECT_EQ(aura().A, 0);

    body.ResetAt({0, 0});
    decor.Set(1, Color(1, 0.5f, 0));
    EXPECT_EQ(aura(), Color::Clear);
    EXPECT_FALSE(body.Visual->StarEyes());
}
