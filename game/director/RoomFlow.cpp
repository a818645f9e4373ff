#include "game/director/RoomFlow.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/menu/MainMenu.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"
#include "game/player/ModeCatalog.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/SeatCard.h"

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

std::vector<BotProfile> DrawBots(int count) {
    std::vector<BotProfile> bots = BotRoster::TakeLineup(count);
    bots.resize(static_cast<std::size_t>(count)); // there may be more
    return bots;
}

// Those whom the players saw on the seats.
std::vector<BotProfile> BotsOf(const RoomStart& start) {
    if (start.Bots <= 0) return {};
    if (RoomSession::BotSeats() != start.Bots) return DrawBots(start.Bots);
    std::vector<BotProfile> bots;
    for (const LobbySeat& seat : RoomSession::Current()->Seats)
        if (seat.State == LobbySeat::Bot) bots.push_back(SeatCard::BotOn(seat.Index));
    return bots;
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
    if (NetSession::IsActive()) NetSession::Stop(); // nobody can come along
    if (start.Seed != 0) Random::Seed(static_cast<std::uint32_t>(start.Seed));
    roomLineup = start.Lineup;
    std::ranges::copy(BotsOf(start), std::back_inserter(roomLineup));
    if (roomLineup.empty()) roomLineup = DrawBots(1); // nobody plays alone
    if (roomLineup.size() > MostBots) roomLineup.resize(MostBots);
    matches.StartMatch(mode);
}

void RoomFlow::ReturnToRoom() {
    roomLineup.clear();
    if (!RoomSession::InRoom()) return;
    RoomSession::ResetAfterMatchAsync().Detach();
    if (MainMenu* menu = MainMenu::Instance()) menu->OpenPage<CustomRoomPage>();
}
