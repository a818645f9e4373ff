/*
 * Checks coroutine tasks: when they start and continue, what they wait for, how they end with
 * their component and where their errors go. Tasks move on while the fixture runs frames, which
 * advance the clock, step the scene and end the frame in that order. The notes a worker writes
 * show how far it got.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Worker : Component {
    std::vector<std::string>* Notes = nullptr;

    Task<> Work() {
        Notes->push_back("begun");
        co_await NextFrame();
        Notes->push_back("next frame");
        co_await Seconds(0.5f);
        Notes->push_back("half a second");
    }
    Task<> EndItself() {
        co_await NextFrame();
        Object().Destroy();
        Notes->push_back("slice finished");
        co_await NextFrame();
        Notes->push_back("never");
    }
    // If the component's end reached this task as an exception out of Work, the catch would leave
    // a note. The test expects none.
    Task<> Nested() {
        try {
            co_await Work();
        } catch (const TaskEnded&) {
            Notes->push_back("never");
        }
    }
};

struct Tasks_ : testing::Test {
    std::vector<std::string> notes;
    Worker& worker = SceneObject::Create("Worker").Add<Worker>();

    Tasks_() { worker.Notes = &notes; }
    // This runs before the members are destroyed, so tasks that the scene ends here can still
    // reach the notes.
    ~Tasks_() override {
        Scene::Clear();
        Tasks::ResetStatics();
        Clock::ResetStatics();
    }
    static void Frames(int count, float delta = 0.1f) {
        for (int frame = 0; frame < count; ++frame) {
            Clock::Advance(delta);
            Scene::Step();
            Scene::EndFrame();
        }
    }
};
using Strings = std::vector<std::string>;
} // namespace

TEST_F(Tasks_, StartAtOnceAndContinueOverFrames) {
    const Task<> task = worker.Work();
    // No frame has run yet: a task runs up to its first wait as soon as it is called.
    EXPECT_EQ(notes, Strings{"begun"});
    Frames(1);
    EXPECT_EQ(notes.size(), 2u);
    Clock::SetScale(0); // game time stands still
    Frames(20);
    EXPECT_FALSE(task.Done());
    Clock::SetScale(1);
    // Six frames of 0.1 seconds pass the half second. One more than five leaves room for rounding.
    Frames(6);
    EXPECT_TRUE(task.Done());
}

TEST_F(Tasks_, EndWithTheirComponent) {
    const Task<> outer = worker.Nested();
    worker.Object().Destroy();
    // Destroying the object ends both the outer and the inner task at once, without waiting for
    // the end of the frame.
    EXPECT_TRUE(outer.Done());
    Frames(20);
    EXPECT_EQ(notes, Strings{"begun"});
}

TEST_F(Tasks_, RunToTheNextAwaitWhenTheyDestroyTheirComponent) {
    const Task<> task = worker.EndItself();
    Frames(3);
    // The code after Destroy still runs up to the next wait, where the task stops for good.
    EXPECT_EQ(notes, Strings{"slice finished"});
    EXPECT_TRUE(task.Done());
}

TEST_F(Tasks_, HandOneResultOrErrorToEveryWaiter) {
    TaskSource<int> source;
    int sum = 0, errors = 0;
    // The captures live in the lambda and not in the coroutine, so the lambda must outlive the
    // tasks it starts. That is why it has a name here.
    const auto wait = [&]() -> Task<> {
        try {
            sum += co_await source.Answer();
        } catch (const std::runtime_error&) {
            ++errors;
        }
    };
    wait().Detach();
    wait().Detach();
    source.Complete(4);
    Frames(1);
    EXPECT_EQ(sum, 8);
    // A source takes one result, so the failure needs a new one.
    source = TaskSource<int>();
    wait().Detach();
    source.Fail(std::make_exception_ptr(std::runtime_error("offline")));
    Frames(1);
    EXPECT_EQ(errors, 1);
}

TEST_F(Tasks_, TellWhichOfTwoFinishedFirst) {
    TaskSource<> answer;
    int first = -1;
    const auto race = [&]() -> Task<> { first = co_await FirstOf(answer.Answer(), Delay(0.25f)); };
    race().Detach();
    Frames(2);
    // Two frames make 0.2 seconds, less than the delay of 0.25; four make 0.4. The result is the
    // place in the argument list, so 1 means the delay.
    EXPECT_EQ(first, -1);
    Frames(2);
    EXPECT_EQ(first, 1);
    answer.Complete(); // too late: the delay has already won
    Frames(1);
}

TEST_F(Tasks_, DoNotLogErrorsOnceTheirOwnerIsGone) {
    const Log::Recorder log;
    TaskSource<> answer;
    const auto ask = [&]() -> Task<> { co_await answer.Answer(); };
    ask().EndWith(worker);
    worker.Object().Destroy();
    Frames(1);
    answer.Fail(std::make_exception_ptr(std::runtime_error("too late")));
    // This lets go of the failed source before the log is read, so an error logged at that moment
    // would be counted too.
    answer = TaskSource<>();
    EXPECT_EQ(log.Count("too late"), 0);
}

TEST_F(Tasks_, LogUncaughtErrors) {
    const Log::Recorder log;
    const auto fail = []() -> Task<> {
        co_await NextFrame();
        throw std::runtime_error("out of jelly");
    };
    fail().Detach();
    Frames(2);
    EXPECT_EQ(log.Count("out of jelly"), 1);
}
