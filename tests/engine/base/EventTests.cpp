/*
 * Checks what an event does when its listeners change it, raise it again, throw, or lose their
 * owner during a call. The listeners append letters to a shared string, so the order of the calls
 * can be read from it.
 */
#include "engine/base/Event.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Events : testing::Test {
    Event<int> event;
    std::string heard; // one letter for each call of a listener

    ~Events() override { Statics::ResetAll(); }
    // The listener keeps a pointer to the fixture, which outlives the event because the event is
    // its member.
    auto Say(char letter) {
        return [this, letter](int) { heard += letter; };
    }
    std::string Raise() {
        heard.clear();
        event(1);
        return heard;
    }
};
} // namespace

TEST_F(Events, LetListenersChangeTheListWhileTheyAreCalled) {
    int own = 0, later = 0;
    event.Add(Say('a'));
    // The number that Add returns is known only after the listener has been made, so the listener
    // captures the variable by reference.
    own = event.Add([&](int) {
        heard += 'b';
        event.Remove(own);
        event.Remove(later);
        event.Add(Say('n'));
    });
    later = event.Add(Say('c'));
    event.Add(Say('d'));
    EXPECT_EQ(Raise(), "abd") << "what is removed hears nothing more, what is added hears the next one";
    EXPECT_EQ(Raise(), "adn");
    event.Add([&](int) { event.Clear(); });
    event.Add(Say('e'));
    // The listener that clears the event comes before 'e', so 'e' is not heard even once.
    EXPECT_EQ(Raise(), "adn");
    EXPECT_FALSE(event.HasListeners());
}

TEST_F(Events, MayBeRaisedFromTheirOwnListeners) {
    event.Add(Say('a'));
    // The calls nest: depths 1, 2 and 3 each write 'a' on the way in, and each writes 'b' once the
    // inner call has returned.
    event.Add([&](int depth) {
        if (depth < 3) event(depth + 1);
    });
    event.Add(Say('b'));
    EXPECT_EQ(Raise(), "aaabbb");
}

TEST_F(Events, LogAListenerThatThrowsAndGoOn) {
    const Log::Recorder log;
    event.Add([](int) { throw std::runtime_error("not today"); });
    event.Add(Say('a'));
    EXPECT_EQ(Raise(), "a");
    EXPECT_EQ(log.Count("not today"), 1);
    EXPECT_EQ(Raise(), "a") << "it is called again all the same";
}

TEST_F(Events, EndASubscriptionWithItsOwner) {
    Component& owner = SceneObject::Create("Panel").Add<Component>();
    event.Add([&](int) { owner.Object().Destroy(); });
    event.Add(owner, Say('a'));
    event.Add(Say('b'));
    EXPECT_EQ(Raise(), "b") << "gone before its turn came";
}

TEST_F(Events, DoNotPileUpListenersWhoseOwnersAreGone) {
    // Each listener holds one more reference, so the use count tells how many listeners still
    // exist.
    const auto held = std::make_shared<int>();
    for (int time = 0; time < 100; ++time) {
        Component& owner = SceneObject::Create("Panel").Add<Component>();
        event.Add(owner, [held](int) {});
        owner.Object().Destroy();
        Scene::EndFrame();
    }
    // The bound leaves room for removing dead listeners a little later, but not for keeping all
    // 100.
    EXPECT_LT(held.use_count(), 10);
}

TEST_F(Events, AllowChangesWhileARemovedListenerIsDestroyed) {
    // When its last owner lets go of this object, the destructor removes another listener.
    const int other = event.Add(Say('a'));
    const std::shared_ptr<int> held(new int, [&](int* number) {
        event.Remove(other);
        delete number;
    });
    const int id = event.Add([kept = held](int) {});
    event.Add(Say('b'));
    const_cast<std::shared_ptr<int>&>(held).reset();
    // The listener now holds the last reference, so removing it runs the deleter, which calls
    // Remove on the same event before this call has returned.
    event.Remove(id);
    EXPECT_EQ(Raise(), "b");
}
