/*
 * Checks that a running match takes nothing from the heap and that equal seeds give equal matches.
 * The two heap tests read HeapCounter::Total before and after a stretch of frames and expect no
 * difference, so whatever allocates once has to happen before the first reading. The seed test
 * plays every room mode twice and compares where the bodies stood after each second.
 */
#include "engine/base/HeapCounter.h"
#include "engine/base/Random.h"
#include "game/core/Pushable.h"
#include "game/online/rooms/RoomSession.h"
#include "tests/game/support/Arena.h"
#include "tests/game/support/MatchBench.h"

#include <gtest/gtest.h>

namespace {
// The first reference to a body takes memory. Taking one here keeps that out of the measurement.
std::vector<Ref<NorbleBody>> Know(const NorbleList& bodies) { return {bodies.begin(), bodies.end()}; }

TEST(SteadyMatch, TakesNoMemoryForAStepOfItsWorld) {
    Arena arena;
    arena.World.Walls = {{-9, -9, 1, 18}, {8, -9, 1, 18}, {-9, -9, 18, 1}, {-9, 8, 18, 1}};
    for (int index = 0; index < 12; ++index) arena.Spawn(Random::InCircle() * 7.0f);
    for (int index = 0; index < 32; ++index) {
        Pushable& ball = SceneObject::Create("Ball").Add<Pushable>();
        ball.Setup(0.4f, 0.5f);
        ball.Place(Random::InCircle() * 7.0f, {0, 0});
        arena.World.Pushables.push_back(&ball);
    }
    int contacts = 0;
    arena.World.NorbleImpact.Add([&](NorbleBody&, NorbleBody&, float, bool) { ++contacts; });
    const auto known = Know(arena.World.Norbles);
    // This step stays outside the measurement, so that buffers which grow on first use can do so
    // here.
    arena.World.Step(0.02f);
    const std::int64_t before = HeapCounter::Total();
    for (int frame = 0; frame < 600; ++frame) {
        // Sixty steps of 0.02 are 1.2 seconds, so the 600 frames see ten rounds of dashes.
        if (frame % 60 == 0)
            for (NorbleBody* body : arena.World.Norbles) body->TryDash(Random::InCircle());
        arena.World.Step(0.02f);
    }
    EXPECT_EQ(HeapCounter::Total() - before, 0);
    // Without enough collisions, a difference of zero would say nothing about the handling of
    // contacts.
    EXPECT_GT(contacts, 20);
}

// A match must not depend on the ones before it. Only then can a fault be reproduced from its seed.
TEST(SteadyMatch, HappensTheSameWayForTheSameSeed) {
    for (const std::string& mode : RoomSession::RoomModeIds()) {
        SCOPED_TRACE(mode);
        std::vector<Vec2> places[2];
        for (std::vector<Vec2>& seen : places) {
            MatchBench match({.Mode = ModeCatalog::Find(mode)->Kind, .Seed = 7});
            for (int second = 0; second < 20; ++second) {
                match.Run(1);
                // Positions are noted in list order, so bodies that change places in the list
                // count as a difference too.
                for (const NorbleBody* body : match.Norbles) seen.push_back(body->Position);
            }
        }
        EXPECT_EQ(places[0], places[1]);
    }
}

TEST(SteadyMatch, TakesNoMemoryForAFrameInWhichNothingHappens) {
    MatchBench match({});
    const auto known = Know(match.Norbles);
    for (NorbleBody* body : match.Norbles) body->Ability->Silenced = true;
    match.SkipCountdown();
    match.Frame();
    const std::int64_t before = HeapCounter::Total();
    match.Run(1); // at first, bots walk about without attacking
    EXPECT_EQ(HeapCounter::Total() - before, 0);
}
} // namespace
