#include "game/devtools/CaptureTours.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/devtools/GalleryTour.h"
#include "game/devtools/LaunchTour.h"
#include "game/devtools/MenuTour.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/director/GameBootstrap.h"
#include "game/director/NetFlow.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float FirstShot = 6, BetweenShots = 2.5f; // seconds
constexpr int Shots = 3;

// The first picture has the name that was asked for; match.png is followed by match_2.png.
std::string NameOf(std::string path, int number) {
    constexpr std::string_view Ending = ".png";
    const std::string numbered = fmt::format("_{}{}", number, Ending);
    if (number == 1) return path;
    for (std::size_t at = 0; (at = path.find(Ending, at)) != std::string::npos; at += numbered.size())
        path.replace(at, Ending.size(), numbered);
    return path;
}

Task<> ScreenshotRoutine(const GameBootstrap&, std::string path, float delay) {
    std::vector<Task<bool>> shots; // they are written while play goes on
    for (int number = 1; number <= Shots; ++number) {
        co_await RealSeconds(number == 1 ? delay : BetweenShots);
        shots.push_back(CaptureTours::Capture(path, number));
    }
    bool saved = true;
    for (const Task<bool>& shot : shots) saved &= co_await shot;
    Application::Quit(saved ? 0 : 1);
}
} // namespace

Task<bool> CaptureTours::Capture(std::string path, int number) {
    const std::optional<std::string> times = CommandLine::Value("-norbleshotsuper");
    Glyphs::Finish(); // letters are painted on another thread, which fixed steps leave no time
    co_await NextFrame();
    const Picture picture = co_await Application::Capture(std::max(times ? Parse::Int(*times).value_or(1) : 1, 1));
    co_return co_await ImageFile::Save(NameOf(std::move(path), number), picture);
}

bool CaptureTours::IsCaptureRun() { return !CommandLine::Value("-norbleshot").value_or("").empty(); }

bool CaptureTours::BeginsWithMatch() {
    constexpr std::string_view Options[] = {"-modeshots", "-frames"};
    return !LaunchTour::IsWanted() && !MenuTour::IsWanted() && !BackendSelfTest::IsWanted() && !NetFlow::IsWanted()
           && (IsCaptureRun() || std::ranges::any_of(Options, CommandLine::Has));
}

const ModeDef& CaptureTours::ShotMode() {
    const std::optional<std::string> wanted = CommandLine::Value("-norbleshotmode");
    const ModeDef* mode = wanted ? ModeCatalog::Find(*wanted) : nullptr;
    if (mode && mode->Available) return *mode;
    const ModeDef& first = ModeCatalog::Modes().front();
    if (wanted) Log::Warning(fmt::format("[Quorbel] Oynanacak mod yok: '{}'; açılan {}", *wanted, first.Id));
    return first;
}

void CaptureTours::StartAutoScreenshots(GameBootstrap& director) {
    if (!IsCaptureRun()) return;
    const std::string path = *CommandLine::Value("-norbleshot");
    if (BackendSelfTest::IsWanted()) return BackendSelfTest::Run(path).Detach();
    const std::optional<std::string> wait = CommandLine::Value("-norbleshotdelay");
    const float delay = wait ? Parse::Float(*wait).value_or(0) : FirstShot;
    if (MenuTour::IsWanted()) return MenuTour::Run(path, delay).Detach();
    (GalleryTour::IsWanted() ? GalleryTour::Run(path, delay) : ScreenshotRoutine(director, path, delay)).Detach();
}
