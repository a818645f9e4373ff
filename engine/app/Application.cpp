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
constexpr float LastWords = 1; // seconds for what is still on its way to others

struct State {
    Window* Screen = nullptr;
    std::vector<const CanvasMesh*> Canvases;
    std::optional<int> ExitCode; // once someone quits
    float FrameRate = 60;
    FramePacer Pacer;
} state;

const Statics::Entry reset{&Application::ResetStatics};

volatile std::sig_atomic_t interruptions = 0;

// Ctrl+C, a kill or a terminal that is closed ends the program in order. Many tools send that twice; whoever insists
// beyond it ends the program at once.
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

// From what the player did to what he sees of it.
constexpr void (*Frame[])() = {
    ReadEvents,               // keys and fingers, the window and the system
    [] { Clock::Advance(); }, // from here on it is one moment
    MainThread::RunPosted,    // answers from other threads
    Transport::ReceiveAll,    // what other players did
    Pointers::Run,            // presses, clicks and drags on canvases
    Scene::Step,              // everything that moves
    Transport::FlushAll,      // what they get to know of it
    AudioMixer::Step,         // what is heard of it
    DrawPicture,              // what is seen of it
    Tasks::RunAfterPicture,   // captures
    ShowPicture,              // waits for the display
    Scene::EndFrame,          // what was destroyed is freed
    Input::EndFrame,          // presses are over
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
    if (std::signal(SIGHUP, Interrupt) == SIG_IGN) std::signal(SIGHUP, SIG_IGN); // started to outlive its terminal
    std::signal(SIGPIPE, SIG_IGN);                                               // whoever reads the log may go first
    while (!state.ExitCode) {
        RunFrame();
        Rest();
    }
    Lifecycle::Quit();
    Transport::Finish(LastWords);
    HttpClient::Finish(LastWords);
    MainThread::RunPosted();
    Tasks::Run(); // a last answer may be what the next start signs in with
    Scene::Clear();
    Lifecycle::KeepFiles();
    MainThread::RunPosted(); // the last answers: what could not be written reaches the log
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
