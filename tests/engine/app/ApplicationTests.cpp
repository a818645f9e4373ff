/*
 * Tests the main loop from outside: the order of work in a frame, quitting, signals, errors,
 * saving, background behaviour and picture capture. A simple window, loudspeaker, button and scene
 * component report to one shared list of notes, and many tests compare that list's order or
 * length. The fixture runs the clock at a fixed 60 frames per second and resets global state after
 * each test. Each run needs something that ends it, such as Application::Quit, a closing window or
 * a signal.
 */
#include "engine/app/Application.h"
#include "engine/app/Display.h"
#include "engine/app/Lifecycle.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/store/Files.h"
#include "engine/store/SettingsStore.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "tests/support/BlindWindow.h"
#include "tests/support/TemporaryFolder.h"

#include <csignal>
#include <functional>
#include <gtest/gtest.h>

namespace {
using Notes = std::vector<std::string>;

struct TestWindow final : BlindWindow {
    // The default keeps the window open; returning false closes it and ends the run.
    std::function<bool()> Events = [] { return true; };
    std::function<void()> Shown = [] {};
    bool Hidden = false;

    bool PollEvents() override { return Events(); }
    bool IsHidden() const override { return Hidden; }
    void Present() override { Shown(); }
};

struct TestLoudspeaker final : AudioDevice {
    Notes* Heard;

    explicit TestLoudspeaker(Notes& notes) : Heard(&notes) {}
    void SetPaused(bool paused) override { Heard->push_back(paused ? "silence" : "sound"); }
    void Step() override { Heard->push_back("sound"); }
};

struct Player : Component {
    std::function<void()> OnUpdate = [] {}, OnLateUpdate = [] {}, OnDestroyed = [] {};

    void Update() override { OnUpdate(); }
    void LateUpdate() override { OnLateUpdate(); }
    void Destroyed() override { OnDestroyed(); }
};

struct Button : Graphic, PressHandler {
    Notes* Heard = nullptr;

    Button() { SetCatchesPointers(true); }
    void PointerPressed(const PointerEvent&) override { Heard->push_back("pressed"); }
    void Draw(CanvasPainter&) override { Heard->push_back("drawn"); }
};

struct Applications : testing::Test {
    Notes notes;
    TestWindow window;
    Player& player = SceneObject::Create("Player").Add<Player>();

    Applications() { Clock::SetCaptureRate(60); }
    // Runs before notes and window are destroyed, so whatever is torn down here can still write to
    // them.
    ~Applications() override { Statics::ResetAll(); }

    std::function<void()> Note(std::string what) {
        return [this, what] { notes.push_back(what); };
    }
};

TEST_F(Applications, HandleInputUpdateAndDrawWithinOneFrame) {
    RectTransform& place = RectTransform::Create("Button", Canvas::Create("Canvas", nullptr, 0).Rect());
    place.SetSizeDelta({200, 100});
    place.Object().Add<Button>().Heard = &notes;
    window.Events = [this] {
        notes.push_back("events");
        Input::FeedMouse({800, 450});
        Input::FeedMouse(MouseButton::Left, true);
        return true;
    };
    AudioMixer::Open(std::make_unique<TestLoudspeaker>(notes));
    MainThread::Post(Note("answer"));
    player.OnUpdate = Note("update");
    player.OnLateUpdate = Note("late update");
    // A coroutine reads the lambda's captures from the lambda object, so that object needs a name
    // and must outlive the run. A temporary would be gone when the coroutine resumes.
    const auto capture = [this]() -> Task<> {
        co_await AfterPicture();
        notes.push_back("captured");
    };
    capture().Detach();
    window.Shown = [this] {
        notes.push_back("shown");
        Application::Quit();
    };
    Application::Run(&window);
    EXPECT_EQ(notes,
              (Notes{"events", "answer", "pressed", "update", "late update", "sound", "drawn", "captured", "shown"}));
}

TEST_F(Applications, EndInOrderWithTheFirstExitCode) {
    // The second call must not replace the first code, and the frame still reaches its late update
    // after quitting was requested.
    player.OnUpdate = [] {
        Application::Quit(3);
        Application::Quit(0);
    };
    player.OnLateUpdate = Note("frame finished");
    player.OnDestroyed = Note("destroyed");
    Lifecycle::Quitting.Add(Note("quitting"));
    EXPECT_EQ(Application::Run(&window), 3);
    EXPECT_EQ(notes, (Notes{"frame finished", "quitting", "destroyed"}));
}

TEST_F(Applications, EndWhenTheWindowClosesOrOnATerminationSignal) {
    Lifecycle::Quitting.Add(Note("quitting"));
    window.Events = [] { return false; };
    EXPECT_EQ(Application::Run(&window), 0);
    Statics::ResetAll();

    // Each round adds a new handler and object because ResetAll drops the old ones. It must also
    // restart the frame count, or later rounds would never see frame 3.
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        Lifecycle::Quitting.Add(Note("quitting"));
        SceneObject::Create("Impatient").Add<Player>().OnUpdate = [signal] {
            if (Clock::Frame() == 2) std::raise(SIGPIPE); // as when the program that reads the log has ended
            if (Clock::Frame() != 3) return;
            std::raise(signal);
            std::raise(signal); // the "timeout" command may signal twice
        };
        EXPECT_EQ(Application::Run(), 0);
        Statics::ResetAll();
    }
    // One quit comes from the closed window and one from each kind of signal; raising a signal
    // twice must not add another.
    EXPECT_EQ(notes.size(), 4u);
}

TEST_F(Applications, SaveFilesThatAreWrittenWhileQuitting) {
    const TemporaryFolder folder;
    Lifecycle::Quitting.Add([&] { Files::Write(folder / "farewell", "bye"); });
    // The farewell must be readable before components are destroyed, and a setting stored this
    // late must still reach the disk.
    player.OnDestroyed = [&] {
        EXPECT_EQ(folder.Text("farewell"), "bye");
        SettingsStore::SetInt("Plops", 7);
    };
    Application::Quit();
    Application::Run();
    EXPECT_NE(folder.Text("settings.json").find("Plops"), std::string::npos);
}

TEST_F(Applications, MuteSoundAndSaveFilesInTheBackground) {
    const TemporaryFolder folder;
    AudioMixer::Open(std::make_unique<TestLoudspeaker>(notes));
    Lifecycle::Paused.Add([&] {
        notes.push_back("paused");
        Files::Write(folder / "profile", "saved");
    });
    Lifecycle::Resumed.Add(Note("resumed"));
    Lifecycle::Pause();
    // The repeated pause must have no effect: the notes hold one "paused" and one "silence". The
    // file is read right afterwards, so its write has to be finished by then.
    Lifecycle::Pause();
    EXPECT_EQ(folder.Text("profile"), "saved");
    Lifecycle::Resume();
    EXPECT_EQ(notes, (Notes{"paused", "silence", "sound", "resumed"}));
}

TEST_F(Applications, GoOnAfterAnError) {
    const Log::Recorder log;
    // The first five polls throw and the sixth closes the window. Six updates show that a failed
    // poll does not cost the frame its update, and that the closing frame is finished too.
    window.Events = [] { return Clock::Frame() < 5 ? throw std::runtime_error("out of jelly") : false; };
    player.OnUpdate = Note("update");
    Application::Run(&window);
    EXPECT_EQ(log.Count("out of jelly"), 5);
    EXPECT_EQ(notes.size(), 6u);
}

TEST_F(Applications, RunThousandsOfFixedStepsInASecond) {
    player.OnUpdate = [] {
        // 6000 frames at 60 per second are 100 seconds on the clock, so the loop must not wait for
        // real time.
        if (Clock::Frame() == 6000) Application::Quit();
    };
    const auto start = std::chrono::steady_clock::now();
    Application::Run();
    EXPECT_NEAR(Clock::Time(), 100, 0.01);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
}

TEST_F(Applications, CaptureAFrameAtSeveralTimesItsSize) {
    Display::SetSize(160, 90);
    const std::unique_ptr<Renderer> renderer = Renderer::CreateNull();
    const auto capture = []() -> Task<Picture> {
        const Picture picture = co_await Application::Capture(2);
        Application::Quit();
        co_return picture;
    };
    const Task<Picture> task = capture();
    Application::Run();
    // Stops here if the capture never finished, as there would be no result to read.
    ASSERT_TRUE(task.Done());
    EXPECT_EQ(task.Result().Width, 320);
    EXPECT_EQ(task.Result().Height, 180);
}

TEST_F(Applications, DrawNothingInTheBackground) {
    window.Shown = Note("shown");
    player.OnUpdate = [] {
        // Update comes before drawing, so frame 2 is already skipped and frame 5 is shown again.
        // Updates must go on while paused, or nothing would resume.
        if (Clock::Frame() == 2) Lifecycle::Pause();
        if (Clock::Frame() == 5) Lifecycle::Resume();
        if (Clock::Frame() == 6) Application::Quit();
    };
    Application::Run(&window);
    EXPECT_EQ(notes.size(), 3u) << "frames 1, 5 and 6";
    window.Hidden = true;
    Application::Quit();
    Application::Run(&window);
    EXPECT_EQ(notes.size(), 3u) << "nobody watches a hidden window";
}
} // namespace
