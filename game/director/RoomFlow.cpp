#include "game/director/RoomFlow.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/menu/MainMenu.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"
#include "game/player/ModeCatalog.h"
#include "game/rooms/CustomRoomPage.h"

#include <algorithm>
#include <fmt/format.h>
#include <iterator>

namespace {
constexpr std::size_t MostBots = 11; // with the player a dozen

// Rooms hear from others what to play: newer versions may know more.
const ModeDef& ModeFor(const RoomStart& start) {
    const ModeDef* mode = ModeCatalog::Find(start.ModeId);
    if (mode && mode->Available && mode->Kind != GameModeKind::Tournament) return *mode;
    if (mode && mode->Kind == GameModeKind::Tournament)
        Log::Warning("[Quorbel] Oda maçı turnuvayı çalıştıramaz; ilk mod oynanıyor.");
    return ModeCatalog::Modes().front();
}
} // namespace

void RoomFlow::Listen() {
    RoomSession::StartHandler = [this, alive = Ref(director)](const RoomStart& start) {
        return alive && StartRoomMatch(start);
    };
}

bool RoomFlow::StartRoomMatch(const RoomStart& start) {
    const MainMenu* menu = MainMenu::Instance();
    if (!director.InMenu() || !menu || !menu->IsOpen() || menu->Busy()) return false;
    const ModeDef& mode = ModeFor(start);
    Log::Info(fmt::format("[RoomTest] room start: mode={} net={} match={} epoch={}", mode.Id, start.Net,
                          start.Match.empty() ? "-" : start.Match, start.Epoch));
    StartLocalStandInMatch(mode, start);
    return true;
}

void RoomFlow::StartLocalStandInMatch(const ModeDef& mode, const RoomStart& start) {
    Log::Info(fmt::format("[Quorbel] Oda maçı yedek oyuncularla bu cihazda ({}, {})", mode.Id, start.Net));
    if (start.Seed != 0) Random::Seed(static_cast<std::uint32_t>(start.Seed));
    roomLineup = start.Lineup;
    const int bots = roomLineup.empty() ? std::max(start.Bots, 1) : std::max(start.Bots, 0); // nobody plays alone
    const std::size_t wanted = std::min(roomLineup.size() + static_cast<std::size_t>(bots), MostBots);
    if (bots > 0) std::ranges::copy(BotRoster::TakeLineup(bots), std::back_inserter(roomLineup)); // or a few more
    roomLineup.resize(wanted);
    matches.StartMatch(mode);
}

void RoomFlow::ReturnToRoom() {
    roomLineup.clear();
    if (!RoomSession::InRoom()) return;
    RoomSession::ResetAfterMatchAsync().Detach();
    if (MainMenu* menu = MainMenu::Instance()) menu->OpenPage<CustomRoomPage>();
}
