/*
 * Fires match events one by one and compares the shake, sounds, vibrations and effects that a
 * recorder collects with a table of expected values. One arena, two bodies and one recorder serve
 * all rows, so each row starts by emptying the recorder.
 */
#include "game/scene/MatchFeedback.h"
#include "tests/game/support/Arena.h"
#include "tests/game/support/MatchRecorder.h"

#include <functional>
#include <gtest/gtest.h>

TEST(MatchFeedback, HasShakesSoundsAndVibrationsForEveryEvent) {
    using namespace MatchFeedback;
    using enum Haptics::Kind;
    Arena arena;
    NorbleBody &a = arena.Spawn({0, 0}), &b = arena.Spawn({2, 0});
    MatchRecorder heard;
    // Events are stored as functions, so they run inside the loop and not while the table is
    // built. The last flag matters as much as the strength: an impact of 20 with false shakes by
    // 0.1575 and does not vibrate, while one of 9 with true shakes by 0.198 and does.
    const struct {
        const char* Name;
        std::function<void()> Event;
        float Shake; // 0: no shake
        std::vector<SfxId> Sounds;
        std::vector<Haptics::Kind> Vibrations;
        std::vector<std::string> Effects;
    } cases[] = {
        {"a soft bump", [&] { NorbleImpact(&heard, a, b, 4, false, true); }, 0, {SfxId::Bump}, {}, {}},
        {"a hard one",
         [&] { NorbleImpact(&heard, a, b, 9, false, true); },
         0.198f,
         {SfxId::BumpHard},
         {Heavy},
         {"punch"}},
        {"a burst",
         [&] { NorbleImpact(&heard, a, b, 5, true, true); },
         0.11f,
         {SfxId::Burst},
         {Heavy},
         {"flash", "punch"}},
        {"among others", [&] { NorbleImpact(&heard, a, b, 20, false, false); }, 0.1575f, {SfxId::BumpHard}, {}, {}},
        {"who is gone", [&] { NorbleImpact(nullptr, a, nullptr, 20, false, false); }, 0, {}, {}, {}},
        {"a wall", [&] { WallImpact(&heard, a, 7, true); }, 0.12f, {SfxId::WallBump}, {Light}, {}},
        {"a shield", [&] { ShieldBlocked(&heard, a, b, true); }, 0.25f, {SfxId::Shield}, {Heavy}, {"punch"}},
        {"ink", [&] { Ability(&heard, a, AbilityKind::InkPool, true); }, 0.06f, {SfxId::AbilityGeneric}, {Medium}, {}},
        {"another's meteor",
         [&] { Ability(&heard, a, AbilityKind::Meteor, false); },
         0.07f,
         {SfxId::AbilityMeteor},
         {},
         {}},
        {"out", [&] { Eliminated(a, true); }, 0, {SfxId::Eliminated}, {}, {"pulse", "punch"}},
        {"another's fall", [&] { Fell(b, false); }, 0, {SfxId::Fall}, {}, {}},
    };
    for (const auto& expected : cases) {
        // Without this, the sounds of earlier rows would be counted again.
        heard.Forget();
        expected.Event();
        // Only the first shake is compared, and no shake counts as 0. The lists below must match
        // in length and order too.
        EXPECT_NEAR(heard.Shakes.empty() ? 0 : heard.Shakes[0], expected.Shake, 1e-4f) << expected.Name;
        EXPECT_EQ(heard.Sounds, expected.Sounds) << expected.Name;
        EXPECT_EQ(heard.Vibrations, expected.Vibrations) << expected.Name;
        EXPECT_EQ(heard.Effects, expected.Effects) << expected.Name;
    }
}
