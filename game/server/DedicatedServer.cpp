#include "game/server/DedicatedServer.h"

#include "engine/app/Application.h"
#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/director/NetFlow.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/ServerLobby.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
using Flow = GameBootstrap::Flow;

constexpr float FrameRate = 30;

// All times below are in seconds.
constexpr float Step = 0.5f;       // interval of countdown updates
constexpr float RoomCountdown = 3; // countdown to a room's match: short, because its players are all here
// Longest wait for a room's players; longest wait for the reservation of players who came early.
constexpr double RoomGather = 25, RoomPeerWait = 20;
constexpr float StartNotice = 0.6f; // pause before a match, so that all players hear of its start
// Longest time to start or leave a match; time after which a match without players is ended.
constexpr double TravelTime = 12, EmptyTime = 8;
// Time between two state messages during a match; time between two log lines while idle.
constexpr double TellingTime = 2, IdleLogTime = 60;
constexpr float LastWords = 1;

int PlayerCount() { return static_cast<int>(NetSession::RemotePeers().size()); }
} // namespace

DedicatedServer::DedicatedServer(GameBootstrap& boss) : director(boss) {
    state.Config = ServerConfig::ReadServerConfig();
    state.Mode = state.Config.Rotation.front();
    state.StartedAt = Clock::RealTime();
}

void DedicatedServer::Start() { ServerRoutine().Detach(); }

Task<> DedicatedServer::ServerRoutine() {
    Application::SetFrameRate(FrameRate);
    while (!director.InMenu()) co_await NextFrame();
    if (!co_await NetSession::ServeDirectAsync(state.Config.Port, state.Config.MaxPlayers)) {
        Log::Error(
            fmt::format("[Quorbel] Sunucu: port {} dinlenemedi ({})", state.Config.Port, NetSession::LastError()));
        co_await RealSeconds(LastWords);
        Application::Quit(PortTaken);
        co_return;
    }
    Announce();
    page.StartStatusListener(state.Config.StatusPort);
    Listen();
    api.ServerHeartbeatRoutine().Detach();
    for (;;) {
        EnterLobby();
        const bool isReady = state.Room.Held() ? co_await GatherRoom() : co_await GatherPublic();
        if (!isReady || !co_await StartMatch()) continue;
        co_await RunMatch();
        co_await LeaveMatch();
    }
}

void DedicatedServer::Announce() const {
    const ServerConfig& config = state.Config;
    Log::Info(fmt::format("[Quorbel] Sunucu: {} ({}) UDP :{} dinliyor, en çok {} oyuncu, {} mod, lobi {:.0f} sn{}{}",
                          config.Name, config.Id, config.Port, config.MaxPlayers, config.Rotation.size(),
                          config.LobbySeconds, config.Api.empty() ? "" : ", API " + config.Api,
                          config.StatusPort > 0 ? fmt::format(", durum :{}", config.StatusPort) : ""));
}

void DedicatedServer::Listen() {
    Lifecycle::Quitting.Add(Ref(*this), [this] { OnServerQuitting(); });
    state.Room.Ended.Add([this] { api.HeartbeatNow = true; });
    // When a player joins, ask the backend soon: it may have a reservation for the player's room.
    NetSession::PeerJoined.Add(Ref(*this), [this](const NetPeer& peer) {
        if (!state.Room.Held() && !NetSession::RoomOf(peer.ClientId).empty()) api.HeartbeatNow = true;
    });
    // When the last player leaves, tell the backend soon: it reserves only empty servers for rooms.
    NetSession::PeerLeft.Add(Ref(*this), [this](const NetPeer&) {
        if (PlayerCount() == 0) api.HeartbeatNow = true;
    });
    // Without a network session the server is useless: quit, so that the service manager restarts it.
    NetSession::Ended.Add(Ref(*this), [](const std::string& reason) {
        Log::Error(fmt::format("[Quorbel] Sunucu: oturum bitti ({})", reason));
        Application::Quit(PortTaken);
    });
}

void DedicatedServer::OnServerQuitting() {
    page.Close();
    api.SayGoodbye();
    NetSession::Stop();
}

// How players gather in the lobby before a match

void DedicatedServer::EnterLobby() {
    if (state.Phase != ServerPhase::Lobby) api.HeartbeatNow = true;
    state.Phase = ServerPhase::Lobby;
    state.Countdown = -1;
    state.Mode = state.Config.Rotation[rotationIndex % state.Config.Rotation.size()];
}

Task<bool> DedicatedServer::GatherRoom() {
    const RoomReservation::Room room = *state.Room.Held();
    roomPeersSince.reset();
    state.Mode = room.Mode;
    while (state.Room.IsFor(room.Match) && PlayerCount() < room.Expected && Clock::RealTime() - room.Since < RoomGather)
        co_await Wait();
    if (!state.Room.IsFor(room.Match)) co_return false;
    if (PlayerCount() == 0) {
        Log::Info(fmt::format("[Quorbel] Sunucu: oda {} için kimse gelmedi, rezervasyon bırakılıyor", room.Code));
        state.Room.EndReservation();
        co_return false;
    }
    state.Phase = ServerPhase::Countdown;
    for (state.Countdown = RoomCountdown; state.Countdown > 0 && PlayerCount() > 0; state.Countdown -= Step) {
        co_await Wait();
        // Stop if the reservation was replaced, to wait for the new room's players.
        if (!state.Room.IsFor(room.Match)) co_return false;
    }
    if (PlayerCount() == 0) state.Room.EndReservation();
    co_return PlayerCount() > 0;
}

Task<bool> DedicatedServer::GatherPublic() {
    std::optional<double> loggedAt;
    for (; !state.Room.Held(); co_await Wait()) {
        const double now = Clock::RealTime();
        if (!AwaitsRoom() && PlayerCount() - RoomPeers() >= state.Config.MinPlayers) break;
        if (loggedAt && now - *loggedAt <= IdleLogTime) continue;
        loggedAt = now;
        Log::Info(fmt::format("[Quorbel] Sunucu: lobi boş, bekleniyor ({} maç oynandı)", state.Matches));
    }
    if (state.Room.Held()) co_return false;

    state.Phase = ServerPhase::Countdown;
    for (state.Countdown = state.Config.LobbySeconds; state.Countdown > 0; state.Countdown -= Step) {
        if (PlayerCount() >= state.Config.MaxPlayers)
            state.Countdown = std::min(state.Countdown, state.Config.FullCountdown);
        co_await Wait();
        if (PlayerCount() == 0 || state.Room.Held() || AwaitsRoom()) co_return false;
    }
    roomPeersSince.reset();
    co_return true;
}

// Whether to wait for a room's reservation. A room's players may arrive before the backend has reserved the server for
// them. Other players wait for that only once; otherwise anybody could block the server by inventing a room.
bool DedicatedServer::AwaitsRoom() {
    if (PlayerCount() == 0) roomPeersSince.reset();
    if (RoomPeers() == 0) return false;
    if (!roomPeersSince) {
        roomPeersSince = Clock::RealTime();
        api.HeartbeatNow = true;
    }
    if (Clock::RealTime() - *roomPeersSince <= RoomPeerWait) return true;
    KickRoomPeers("room_over", "kendi rezervasyonu gelmedi");
    return false;
}

int DedicatedServer::RoomPeers() const {
    return static_cast<int>(std::ranges::count_if(
        NetSession::RemotePeers(), [](const NetPeer& peer) { return !NetSession::RoomOf(peer.ClientId).empty(); }));
}

void DedicatedServer::KickRoomPeers(const std::string& reason, std::string_view why) {
    for (const NetPeer& peer : NetSession::RemotePeers()) {
        const std::string room = NetSession::RoomOf(peer.ClientId);
        if (room.empty()) continue;
        Log::Info(fmt::format("[Quorbel] Sunucu: oda {} oyuncusu {} gönderildi ({})", room, peer.Name, why));
        NetSession::Kick(peer.ClientId, reason);
    }
}

// How a match starts, runs and ends

Task<bool> DedicatedServer::StartMatch() {
    Enter(ServerPhase::Starting, 0);
    co_await RealSeconds(StartNotice);
    const std::optional<RoomReservation::Room> room = state.Room.Held();
    if (!room) ++rotationIndex;
    const int bots = room ? room->Bots : -1;
    Log::Info(fmt::format("[Quorbel] Sunucu: maç başlıyor ({}, {} oyuncu{}{})", state.ModeId(), PlayerCount(),
                          bots < 0 ? "" : fmt::format(", {} bot", bots),
                          room ? fmt::format(", oda {}, maç {}{}", room->Code, room->Match,
                                             room->Epoch > 0 ? fmt::format(" #{}", room->Epoch) : "")
                               : ""));
    director.Net().StartHostMatch(*state.Mode, bots, room ? room->Match : std::string());

    const double deadline = Clock::RealTime() + TravelTime;
    while (director.CurrentFlow() != Flow::Match && Clock::RealTime() < deadline) co_await NextFrame();
    const NetMatchHost* const host = director.Net().Host();
    if (director.CurrentFlow() != Flow::Match || !host) {
        Log::Warning("[Quorbel] Sunucu: maç kurulamadı, lobiye dönülüyor");
        state.Room.EndReservation();
        co_return false;
    }
    api.CaptureServerTickets(*host);
    Enter(ServerPhase::Playing, 0);
    co_return true;
}

Task<> DedicatedServer::RunMatch() {
    const double began = Clock::RealTime();
    double met = began, told = began;
    const auto isOver = [this] { return director.Round() && director.Round()->Phase() == RoundPhase::Results; };
    for (; director.CurrentFlow() == Flow::Match && !isOver(); co_await NextFrame()) {
        const double now = Clock::RealTime();
        // Only count players who are in this match: those who came too late wait in the lobby for the next one.
        if (const NetMatchHost* host = director.Net().Host(); host && host->RemoteCount() > 0) met = now;
        if (now - met > EmptyTime) {
            Log::Info("[Quorbel] Sunucu: herkes ayrıldı, maç kapatılıyor");
            break;
        }
        if (now - began > state.Config.MatchCap) {
            Log::Warning("[Quorbel] Sunucu: maç süresi aşıldı, kapatılıyor");
            break;
        }
        if (now - told <= TellingTime) continue;
        told = now;
        BroadcastLobby();
    }
    ++state.Matches;
    if (director.CurrentFlow() == Flow::Match && isOver()) co_await ShowResults();
}

Task<> DedicatedServer::ShowResults() {
    if (const NetMatchHost* host = director.Net().Host()) api.ReportServerMatch(*host, *director.Round());
    Enter(ServerPhase::Results, 0);
    co_await RealSeconds(state.Config.ResultsSeconds);
}

Task<> DedicatedServer::LeaveMatch() {
    state.Room.EndReservation();
    if (director.CurrentFlow() == Flow::Match) {
        director.Net().NotifyLeaving();
        director.Travel(Flow::Menu, [this] { director.ClearMode(); });
    }
    const double deadline = Clock::RealTime() + TravelTime;
    while (!director.InMenu() && Clock::RealTime() < deadline) co_await NextFrame();
    Log::Info(fmt::format("[Quorbel] Sunucu: maç bitti ({}), toplam {}, {} oyuncu lobide", state.ModeId(),
                          state.Matches, PlayerCount()));
}

// Messages that tell the players the server's state

void DedicatedServer::Enter(ServerPhase phase, float countdown) {
    state.Phase = phase;
    state.Countdown = countdown;
    BroadcastLobby();
}

Task<> DedicatedServer::Wait() {
    BroadcastLobby();
    co_await RealSeconds(Step);
}

void DedicatedServer::BroadcastLobby() {
    if (!NetSession::IsHost()) return;
    NetWriter message;
    NetRecord::Write(message, ServerLobby{.Phase = std::string(state.PhaseName()),
                                          .Countdown = state.Countdown,
                                          .Connected = PlayerCount(),
                                          .Capacity = state.Config.MaxPlayers,
                                          .Mode = state.ModeId(),
                                          .Matches = state.Matches});
    NetSession::SendToClients(ServerLobby::Message, message, NetDelivery::Reliable);
    page.Show(state, NetSession::RemotePeers());
}
