#include "engine/app/Application.h"
#include "engine/app/Window.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLayout.h"
#include "game/ProgramOptions.h"
#include "game/SampleScene.h"

namespace {
constexpr float CaptureRate = 60; // frames a second of play, however long each takes to draw

Task<> CaptureAndQuit(std::string file, float after) {
    co_await Seconds(after);
    Glyphs::Finish(); // letters are painted on another thread, which fixed steps leave no time
    co_await NextFrame();
    const bool saved = co_await ImageFile::Save(file, co_await Application::Capture());
    Application::Quit(saved ? 0 : 1);
}

Task<> QuitAfter(int frames) {
    for (int frame = 1; frame < frames; ++frame) co_await NextFrame();
    Application::Quit();
}
} // namespace

int main(int count, char** arguments) {
    CommandLine::Set(count, arguments);
    const ProgramOptions options = ProgramOptions::FromCommandLine();
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    if (options.Frames) {
        Clock::SetCaptureRate(CaptureRate);
        QuitAfter(*options.Frames).Detach();
    } else {
        window =
            Window::Open({.Width = options.Size.x, .Height = options.Size.y, .Hidden = options.Capture.has_value()});
        renderer = window ? Renderer::Create(*window) : nullptr;
        if (!renderer) {
            Log::Error("[Quorbel] there is nothing to show the game on; --capture island.png makes a picture instead");
            return 1;
        }
    }
    if (options.Capture) {
        Clock::SetCaptureRate(CaptureRate);
        CaptureAndQuit(*options.Capture, options.CaptureAfter).Detach();
    } else if (window) {
        AudioMixer::Open();
    }
    SceneObject::Create("Sample").Add<SampleScene>();
    return Application::Run(window.get());
}
