/*
 * Checks that a running scene allocates nothing once it is warm. 2000 walkers move, raise events
 * and in part run endless routines, while half of them are switched on and off with their parent.
 * The heap counter is read after three warm-up frames and compared ten frames later.
 */
#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Walker : Component {
    void Update() override {
        Object().SetPosition(Object().Position() + Vec3(Clock::Delta(), 0, 0));
        Stepped(1);
    }
    void LateUpdate() override { Reach = Object().WorldPosition().x; }
    Task<> Blink() {
        while (true) {
            co_await NextFrame();
            ++Blinks;
        }
    }

    // Its listener adds to Steps, so the count shows that events were really delivered.
    Event<int> Stepped;
    float Reach = 0;
    int Blinks = 0, Steps = 0;
};
} // namespace

TEST(SteadyFrames, TakeNothingFromTheHeap) {
    constexpr int Count = 2000;
    SceneObject& crowd = SceneObject::Create("Crowd");
    for (int index = 0; index < Count; ++index) {
        Walker& walker = SceneObject::Create("Walker", index % 2 ? &crowd : nullptr).Add<Walker>();
        walker.Stepped.Add(walker, [&walker](int steps) { walker.Steps += steps; });
        if (index % 4 == 0) walker.Blink().Detach();
    }
    const auto frames = [&crowd](int count) {
        for (int frame = 0; frame < count; ++frame) {
            Clock::Advance(0.02f);
            Scene::Step();
            // The switch alternates, so the measured frames include both enabling and disabling.
            crowd.SetActive(frame % 2 == 1);
            Scene::EndFrame();
        }
    };
    frames(3);
    const std::int64_t before = HeapCounter::Total();
    frames(10);
    EXPECT_EQ(HeapCounter::Total() - before, 0);
    // The last root is walker 1998, which is not below the crowd and so ran in all 3 + 10 frames.
    Walker& last = *Scene::Roots().back()->Get<Walker>();
    EXPECT_EQ(last.Steps, 13);
    Statics::ResetAll();
}
