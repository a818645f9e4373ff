#include "engine/app/Application.h"
#include "engine/app/Window.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/render/Renderer.h"
#include "game/ProgramOptions.h"
#include "game/devtools/CaptureTours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/NetFlow.h"

namespace {
// Frames per second of game time in runs without a player, however long a frame really takes.
constexpr float UnseenRate = 60;

Task<> QuitAfter(int frames) {
    for (int frame = 1; frame < frames; ++frame) co_await NextFrame();
    Application::Quit();
}
} // namespace

int main(int count, char** arguments) {
    CommandLine::Set(count, arguments);
    const ProgramOptions options = ProgramOptions::FromCommandLine();
    const bool captures = CaptureTours::IsCaptureRun();
    const bool unseen = GameBootstrap::IsDedicatedServer() || CommandLine::Has("-selftest");
    const bool watched = !captures && !options.Frames && !unseen;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    if (options.Frames) {
        QuitAfter(*options.Frames).Detach();
    } else if (!unseen) {
        window = Window::Open({.Width = options.Size.x,
                               .Height = options.Size.y,
                               .FitsScreen = watched && !CommandLine::Has("-size"),
                               .Hidden = captures});
        renderer = window ? Renderer::Create(*window) : nullptr;
        if (!renderer) {
            Log::Error("[Quorbel] there is nothing to show the game on; -norbleshot match.png saves pictures instead");
            return 1;
        }
    }
    if (watched)
        AudioMixer::Open();
    else if (!CommandLine::Has("-api") && !CommandLine::Has("-gameserver") && !NetFlow::IsWanted() && !unseen)
        Clock::SetCaptureRate(UnseenRate); // only runs without other players: those need real time
    GameBootstrap::AutoBoot();
    const int exitCode = Application::Run(window.get());
    Statics::ResetAll(); // ends tasks that still wait for an answer while the services they use exist
    return exitCode;
}
