#include "engine/app/Application.h"

#include "engine/app/FramePacer.h"
#include "engine/app/Lifecycle.h"
#include "engine/app/Window.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/base/Task.h"
#include "engine/input/Input.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Transport.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

#include <chrono>
#include <csignal>
#include <optional>
#include <thread>

namespace {
constexpr float LastWords = 1; // seconds for the last messages to servers and players before the program ends

struct State {
    Window* Screen = nullptr;
    std::vector<const CanvasMesh*> Canvases;
    std::optional<int> ExitCode; // the program's exit code; none until Quit is called
    float FrameRate = 60;
    FramePacer Pacer;
} state;

const Statics::Entry reset{&Application::ResetStatics};

volatile std::sig_atomic_t interruptions = 0;

// Ctrl+C, a kill or a closed terminal ends the program in an orderly way. Many tools send the signal twice; a third one
// ends the program at once.
void Interrupt(int signal) {
    interruptions = interruptions + 1;
    if (interruptions > 1) std::signal(signal, SIG_DFL);
}

void ReadEvents() {
    if (interruptions || (state.Screen && !state.Screen->PollEvents())) Application::Quit();
}

std::span<const CanvasMesh* const> CanvasMeshes() {
    state.Canvases.clear();
    for (const Canvas* canvas : Canvas::All()) state.Canvases.push_back(&canvas->Mesh());
    return state.Canvases;
}

bool IsWatched() { return !Lifecycle::IsPaused() && !(state.Screen && state.Screen->IsHidden()); }

void DrawPicture() {
    Canvas::RebuildAll();
    if (Renderer* renderer = Renderer::Current(); renderer && IsWatched()) renderer->Draw(CanvasMeshes());
}

void ShowPicture() {
    if (!state.Screen || !IsWatched()) return;
    state.Screen->SetVerticalSync(RenderQuality::Current().VerticalSync);
    state.Screen->Present();
}

// The steps of one frame, from the player's input to the picture that shows its effect.
constexpr void (*Frame[])() = {
    ReadEvents,               // reads keys, touches, window and system events
    [] { Clock::Advance(); }, // advances the time, which then stays the same for the whole frame
    MainThread::RunPosted,    // runs the work that other threads posted
    Transport::ReceiveAll,    // handles messages from other players
    Pointers::Run,            // handles presses, clicks and drags on canvases
    Scene::Step,              // updates all scene objects
    Transport::FlushAll,      // sends messages to other players
    AudioMixer::Step,         // updates the sounds
    DrawPicture,              // draws the picture, but does not show it yet
    Tasks::RunAfterPicture,   // resumes routines that capture the screen
    ShowPicture,              // shows the picture, which waits for the display
    Scene::EndFrame,          // frees destroyed objects
    Input::EndFrame,          // forgets the keys and buttons pressed in this frame
};

void RunFrame() {
    for (const auto phase : Frame) {
        try {
            phase();
        } catch (...) {
            Log::Exception("[Application]");
        }
    }
}

void Rest() {
    if (Clock::CaptureRate() > 0) return;
    using Seconds = std::chrono::duration<double>;
    const Seconds now = std::chrono::steady_clock::now().time_since_epoch();
    std::this_thread::sleep_for(Seconds(state.Pacer.Rest(now.count(), 1.0 / state.FrameRate)));
}
} // namespace

int Application::Run(Window* window) {
    state.Screen = window;
    interruptions = 0;
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, Interrupt);
    // A program started with nohup must go on ignoring this signal.
    if (std::signal(SIGHUP, Interrupt) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    std::signal(SIGPIPE, SIG_IGN); // keep running when the program that reads the log ends first
    while (!state.ExitCode) {
        RunFrame();
        Rest();
    }
    Lifecycle::Quit();
    Transport::Finish(LastWords);
    HttpClient::Finish(LastWords);
    MainThread::RunPosted();
    Tasks::Run(); // handles the last server answers: one may hold the sign-in for the next start
    Scene::Clear();
    Lifecycle::KeepFiles();
    MainThread::RunPosted(); // runs the callbacks of the last file writes, which log failures
    state.Screen = nullptr;
    return *std::exchange(state.ExitCode, std::nullopt);
}

void Application::Quit(int exitCode) {
    if (!state.ExitCode) state.ExitCode = exitCode;
}

float Application::FrameRate() { return state.FrameRate; }
void Application::SetFrameRate(float framesPerSecond) { state.FrameRate = framesPerSecond; }

Task<Picture> Application::Capture(int times) {
    co_await AfterPicture();
    Renderer* renderer = Renderer::Current();
    co_return renderer ? renderer->Capture(CanvasMeshes(), times) : Picture();
}

void Application::ResetStatics() { state = State(); }
