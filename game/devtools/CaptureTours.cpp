#include "game/devtools/CaptureTours.h"

#include "engine/app/Application.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/render/ImageFile.h"
#include "engine/text/TextLayout.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/NetFlow.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float FirstShot = 6; // seconds

// The options that select a tour. If several are given, the first one in this list wins.
constexpr struct {
    std::string_view Option;
    Task<> (*Run)(Tour tour);
} Selectors[] = {
    {"-norbleshotapi", [](Tour tour) { return BackendSelfTest::Run(tour.Path); }},
    {"-norbleshotuiaudit", &Tours::ScreenAudit},
    {"-norbleshotrooms",
     [](Tour tour) { return CommandLine::Has("-roomlobbyshots") ? Tours::RoomLobby(tour) : Tours::Rooms(tour); }},
    {"-norbleshotsafety", &Tours::Safety},
    {"-norbleshottourflow", &Tours::TournamentFlow},
    {"-norbleshotaudit", &Tours::MenuAudit},
    {"-norbleshotoverlays", &Tours::Overlays},
    {"-norbleshotlobby", &Tours::Lobby},
    {"-norbleshotui5", &Tours::UiKit},
    {"-norbleshotui4", &Tours::UiKit},
    {"-norbleshotlaunch",
     [](Tour tour) {
         return CommandLine::Has("-norbleshotvideo") ? Tours::StoreVideo(tour) : Tours::StorePictures(tour);
     }},
    {"-norbleshotp14", &Tours::Ads},
    {"-norbleshotnet", &Tours::Net},
    {"-norbleshotserver", &Tours::Server},
    {"-norbleshotonline", &Tours::Online},
    {"-norbleshotprogress", &Tours::Progress},
    {"-norbleshottournament", &Tours::TournamentStages},
    {"-norbleshotgames", &Tours::Games},
    {"-norbleshotresults", &Tours::Results},
    {"-norbleshotwardrobe", &Tours::Wardrobe},
    {"-norbleshotnorbles", &Tours::Collection},
    {"-norbleshotmenu", &Tours::Menu},
    {"-norbleshotui", &Tours::Ui},
};

const auto* Selected() {
    return std::ranges::find_if(Selectors, [](const auto& selector) { return CommandLine::Has(selector.Option); });
}
std::string ShotPath() { return CommandLine::Value("-norbleshot").value_or(""); }
std::string ModeFolder() { return CommandLine::Value("-modeshots").value_or(""); }
} // namespace

std::string CaptureTours::NameOf(std::string path, int number) {
    constexpr std::string_view Ending = ".png";
    const std::string numbered = fmt::format("_{}{}", number, Ending);
    if (number <= 1) return path;
    for (std::size_t at = 0; (at = path.find(Ending, at)) != std::string::npos; at += numbered.size())
        path.replace(at, Ending.size(), numbered);
    return path;
}

Task<Picture> CaptureTours::Take(int scale) {
    const std::optional<std::string> times = CommandLine::Value("-norbleshotsuper");
    Glyphs::Finish(); // wait for letters that another thread still paints
    co_await NextFrame();
    co_return co_await Application::Capture(std::max(times ? Parse::Int(*times).value_or(1) : scale, 1));
}

Task<bool> CaptureTours::Capture(std::string path, int number) {
    co_return co_await ImageFile::Save(NameOf(std::move(path), number), co_await Take());
}

bool CaptureTours::IsListed(std::string_view option, std::string_view name) {
    const std::optional<std::string> list = CommandLine::Value(option);
    return !list || fmt::format(",{},", *list).find(fmt::format(",{},", name)) != std::string::npos;
}

bool CaptureTours::IsCaptureRun() { return !ShotPath().empty() || !ModeFolder().empty(); }

bool CaptureTours::BeginsAtLaunch() {
    return !ShotPath().empty() && ModeFolder().empty() && CommandLine::Has("-norbleshotboot");
}

bool CaptureTours::BeginsWithMatch() {
    if (NetFlow::IsWanted()) return false;
    if (!ModeFolder().empty() || CommandLine::Has("-frames")) return true;
    return !ShotPath().empty() && !BeginsAtLaunch() && Selected() == std::end(Selectors);
}

const ModeDef& CaptureTours::ShotMode() {
    const std::optional<std::string> wanted = CommandLine::Value("-norbleshotmode");
    const ModeDef* mode = wanted ? ModeCatalog::Find(*wanted) : nullptr;
    if (mode && mode->Available) return *mode;
    const ModeDef& first = ModeCatalog::Modes().front();
    if (wanted) Log::Warning(fmt::format("[Quorbel] Oynanacak mod yok: '{}'; açılan {}", *wanted, first.Id));
    return first;
}

void CaptureTours::StartAutoScreenshots() {
    if (!ModeFolder().empty()) return Tours::Modes(ModeFolder()).Detach();
    if (ShotPath().empty()) return;
    const std::optional<std::string> wait = CommandLine::Value("-norbleshotdelay");
    Tour tour(ShotPath(), wait ? Parse::Float(*wait).value_or(0) : FirstShot);
    const auto* selected = Selected();
    (selected == std::end(Selectors) ? Tours::Match(std::move(tour)) : selected->Run(std::move(tour))).Detach();
}
