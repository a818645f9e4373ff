#include "game/director/RoomFlow.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/director/NetFlow.h"
#include "game/director/Stage.h"
#include "game/menu/MainMenu.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"
#include "game/player/ModeCatalog.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/rooms/SeatCard.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <fmt/format.h>
#include <iterator>

namespace {
constexpr std::size_t MostBots = 11; // most bots in a room's match; with the player, that makes twelve creatures

// Seconds to connect directly to a host, and seconds of countdown. The host waits for both together, because its
// friends need that long to join.
constexpr float RoomDirectConnectSeconds = 6, RoomCountdown = 3;
constexpr float RoomServerConnectSeconds = 8, RoomServerSetupSeconds = 45;

// The mode chosen in the room, or the first mode if this version can't play it: another player's newer game may have
// more modes.
const ModeDef& ModeFor(const RoomStart& start) {
    const ModeDef* mode = ModeCatalog::Find(start.ModeId);
    if (mode && mode->Available && mode->Kind != GameModeKind::Tournament) return *mode;
    if (mode && mode->Kind == GameModeKind::Tournament)
        Log::Warning("[Quorbel] Oda maçı turnuvayı çalıştıramaz; ilk mod oynanıyor.");
    return ModeCatalog::Modes().front();
}

std::vector<BotProfile> DrawBots(int count) {
    std::vector<BotProfile> bots = BotRoster::TakeLineup(count);
    bots.resize(static_cast<std::size_t>(count)); // drop surplus bots: TakeLineup may return more than needed
    return bots;
}

// The bots for a room's match, the same ones that the players saw in the room's seats.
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
    RoomSession::StartHandler = [this, alive = Ref(stage)](const RoomStart& start) {
        return alive && StartRoomMatch(start);
    };
    // A player who leaves the room stops waiting for its match.
    RoomSession::Changed.Add(Ref<const Referable>(stage), [this] {
        if (net.Room.Awaited && stage.InMenu() && !RoomSession::InRoom()) net.LeaveSession();
    });
}

bool RoomFlow::StartRoomMatch(const RoomStart& start) {
    const MainMenu* menu = MainMenu::Instance();
    if (!stage.InMenu() || !menu || !menu->IsOpen() || menu->Busy()) return false;
    const ModeDef& mode = ModeFor(start);
    Log::Info(fmt::format("[RoomTest] room start: mode={} net={} match={} epoch={}", mode.Id, start.Net,
                          start.Match.empty() ? "-" : start.Match, start.Epoch));

    const int token = ++roomStartToken;
    const bool isReachable = !start.Address.empty();
    const bool hosts = isReachable && start.Net == RoomSession::NetDirect && start.IsHost && NetSession::IsHost();
    if (!hosts) net.LeaveSession(); // end a session that an earlier start left open, or that this match doesn't need
    net.Room = {.Awaited = false, .Match = start.Match, .ModeId = mode.Id};
    if (isReachable && start.Net == RoomSession::NetServer)
        RoomServerJoinRoutine(mode, start, token).Detach();
    else if (hosts)
        RoomHostStartRoutine(mode, start, token).Detach();
    else if (isReachable && start.Net == RoomSession::NetDirect && !start.IsHost)
        RoomJoinRoutine(mode, start, token).Detach();
    else
        StartLocalStandInMatch(mode, start);
    return true;
}

Task<> RoomFlow::RoomServerJoinRoutine(const ModeDef& mode, RoomStart start, int token) {
    const std::string ticket = co_await Matchmaker::TicketAsync(start.Match);
    if (RoomStartGone(token)) co_return;
    const bool isJoined = co_await Join(start, ticket, RoomServerConnectSeconds);
    if (RoomStartGone(token)) co_return;
    if (isJoined) co_return co_await AwaitSetup(mode, start, token, RoomServerSetupSeconds);
    const std::string why = NetSession::LastError();
    net.LeaveSession();
    if (why == "room_over") {
        Log::Info(fmt::format("[Quorbel] Oda sunucusu: bu maç bitmiş ({})", start.Match));
        RoomSession::MarkMissed();
        UiToasts::ShowKey("room.match_over");
        co_return;
    }
    Log::Info(fmt::format("[Quorbel] Oda sunucusuna bağlanılamadı ({}: {}); yedek oyuncularla oynanıyor.",
                          start.Address, why));
    UiToasts::ShowKey("net.server_failed");
    StartLocalStandInMatch(mode, start);
}

// Waits for the room's members to connect, then starts without the missing ones.
Task<> RoomFlow::RoomHostStartRoutine(const ModeDef& mode, RoomStart start, int token) {
    net.Room.Awaited = true;
    const double deadline = Clock::RealTime() + RoomDirectConnectSeconds + RoomCountdown;
    while (!RoomStartGone(token) && NetSession::IsHost() && NetSession::RemotePeers().size() + 1 < start.Members.size()
           && Clock::RealTime() < deadline)
        co_await NextFrame();
    if (RoomStartGone(token)) co_return;
    if (NetSession::IsHost() && !NetSession::RemotePeers().empty())
        co_return net.StartHostMatch(mode, start.Bots, start.Match);
    net.LeaveSession();
    StartLocalStandInMatch(mode, start);
}

Task<> RoomFlow::RoomJoinRoutine(const ModeDef& mode, RoomStart start, int token) {
    const bool isJoined = co_await Join(start, {}, RoomDirectConnectSeconds);
    if (RoomStartGone(token)) co_return;
    if (isJoined)
        co_return co_await AwaitSetup(mode, start, token, RoomDirectConnectSeconds + RoomServerConnectSeconds);
    net.LeaveSession();
    UiToasts::ShowKey("net.direct_failed");
    StartLocalStandInMatch(mode, start);
}

Task<bool> RoomFlow::Join(RoomStart start, std::string ticket, float timeout) {
    NetSession::JoinRoom = start.RoomCode;
    NetSession::JoinTicket = std::move(ticket);
    NetSession::JoinMatch = start.Match;
    RoomSession::PlayedOnServer = start.Net == RoomSession::NetServer;
    net.Room.Awaited = true; // set before joining: the match may start as soon as the session does
    co_return co_await NetSession::JoinDirectAsync(start.Address, timeout);
}

// Waits for the host's match setup, which takes the player into the match. Without one, plays against bots instead.
Task<> RoomFlow::AwaitSetup(const ModeDef& mode, RoomStart start, int token, float seconds) {
    const double deadline = Clock::RealTime() + seconds;
    while (!RoomStartGone(token) && NetSession::IsClient() && Clock::RealTime() < deadline) co_await NextFrame();
    // Do nothing more if the start was cancelled, the match is running, or another match was refused.
    if (RoomStartGone(token) || !net.Room.Awaited) co_return;
    net.LeaveSession();
    UiToasts::ShowKey("net.join_failed", ToastKind::Error);
    StartLocalStandInMatch(mode, start);
}

bool RoomFlow::RoomStartGone(int token) const {
    return token != roomStartToken || !RoomSession::InRoom() || !stage.InMenu();
}

void RoomFlow::StartLocalStandInMatch(const ModeDef& mode, const RoomStart& start) {
    if (!stage.InMenu()) return;
    Log::Info(fmt::format("[Quorbel] Oda maçı yedek oyuncularla bu cihazda ({}, {})", mode.Id, start.Net));
    if (start.Seed != 0) Random::Seed(static_cast<std::uint32_t>(start.Seed));
    roomLineup = start.Lineup;
    std::ranges::copy(BotsOf(start), std::back_inserter(roomLineup));
    if (roomLineup.empty()) roomLineup = DrawBots(1); // at least one bot, so that nobody plays alone
    if (roomLineup.size() > MostBots) roomLineup.resize(MostBots);
    PlayRequested(mode);
}

void RoomFlow::ReturnToRoom() {
    roomLineup.clear();
    if (!RoomSession::InRoom()) return;
    RoomSession::ResetAfterMatchAsync().Detach();
    if (MainMenu* menu = MainMenu::Instance()) menu->OpenPage<CustomRoomPage>();
}
