/*
 * Checks how long destroyed objects can still be reached, and by whom. Destroying something makes
 * references to it read as lost at once, while its memory stays until Scene::EndFrame. A Balloon
 * that pops in its own Update relies on that delay, since it goes on using its members. Listeners,
 * routines and caches hold a Ref and test it before use.
 */
#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Balloon : Component {
    explicit Balloon(int* freed = nullptr) : Freed(freed) {}
    ~Balloon() override {
        if (Freed) ++*Freed;
    }
    void Update() override {
        if (!Pops) return;
        // The component is still inside its own Update here. The next two lines work because
        // Destroy does not free the memory yet.
        Object().Destroy();
        Air = "gone";
        Object().SetName(Air);
    }

    int* Freed;
    bool Pops = false;
    // The length forces the string onto the heap, so the destructor has memory of its own to
    // release.
    std::string Air = "a text too long for the small buffer of a string";
};

struct Lifetime : testing::Test {
    ~Lifetime() override { Statics::ResetAll(); }
};
} // namespace

TEST_F(Lifetime, ReferencesEndAtOnceAndMemoryIsFreedAfterTheFrame) {
    int freed = 0;
    Balloon& balloon = SceneObject::Create("Balloon").Add<Balloon>(&freed);
    const Ref<SceneObject> object = balloon.Object();
    const Ref<Component> component = Ref<Balloon>(balloon);
    balloon.Pops = true;
    Clock::Advance(0.02f);
    Scene::Step();
    EXPECT_TRUE(object.Lost() && component.Lost());
    EXPECT_EQ(Scene::Find("Balloon"), nullptr);
    // Reading through the plain reference is valid up to EndFrame and not beyond.
    EXPECT_EQ(balloon.Air, "gone");
    EXPECT_FALSE(Ref<Balloon>(balloon)) << "a reference taken too late reads as none as well";
    EXPECT_EQ(freed, 0);
    // The balloon must be freed within the test, because it counts into a local variable that is
    // gone when the fixture resets.
    Scene::EndFrame();
    EXPECT_EQ(freed, 1);
}

TEST_F(Lifetime, ListenersTasksAndCachesNoticeTheEnd) {
    Balloon& balloon = SceneObject::Create("Balloon").Add<Balloon>();
    std::vector<std::string> seen;
    const auto tell = [&seen](const char* who, const Ref<Balloon>& held) {
        seen.push_back(std::string(who) + (held ? " sees it" : " misses it"));
    };

    Event<> knock;
    knock.Add([&, held = Ref<Balloon>(balloon)] { tell("listener", held); });
    // The reference is passed as a parameter because a coroutine keeps its parameters in its own
    // frame, whereas captures would stay in the lambda.
    const auto wait = [](Ref<Balloon> held, auto& say) -> Task<> {
        co_await NextFrame();
        say("routine", held);
    };
    wait(balloon, tell).Detach();
    // A texture is no part of the scene, yet references to it notice its end in the same way.
    auto texture = std::make_unique<Texture>("Skin", 1, 1);
    const Ref<Texture> cached = texture.get();
    knock();
    balloon.Object().Destroy();
    texture.reset();
    knock();
    Clock::Advance(0.02f);
    Scene::Step();
    EXPECT_EQ(seen, (std::vector<std::string>{"listener sees it", "listener misses it", "routine misses it"}));
    EXPECT_TRUE(cached.Lost());
}

TEST_F(Lifetime, AComponentCanBeDestroyedBeforeItsObject) {
    SceneObject& object = SceneObject::Create("Bunch");
    const Ref<Balloon> first = object.Add<Balloon>(), second = object.Add<Balloon>();
    first->Destroy();
    EXPECT_TRUE(first.Lost());
    const Ref<Component> asBase = first;
    EXPECT_TRUE(asBase.Lost()) << "a converted reference remembers that it held something";
    // No frame has ended, so the first balloon still occupies memory, but searches must already
    // skip it.
    EXPECT_EQ(object.Get<Balloon>(), second.Get());
    EXPECT_EQ(Scene::FindFirst<Balloon>(), second.Get());
}
