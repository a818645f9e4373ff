/*
 * Looks for a game server for quick play and keeps track of the players who wait there. Begin
 * starts FindServer, which gets an address and a ticket, connects and then calls Hook; from there
 * on, lobby messages and peer changes update the shared record search and raise Changed. The
 * public readers take their answers from that record. FindServer compares its number with attempt
 * after its waits and gives up if Begin, Cancel or ResetStatics has raised it. A search that gets
 * no connection ends in Fail.
 */
#include "game/online/rooms/Matchmaker.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Subscription.h"
#include "engine/base/Unicode.h"
#include "game/backend/Backend.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/net/session/NetSession.h"
#include "game/online/GameConfig.h"
#include "game/online/OnlineServices.h"
#include "game/online/rooms/ServerLobby.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerLook.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float ConnectSeconds = 8, PickSeconds = 5;
constexpr int UsualPlayers = 8, FewestPlayers = 2, MostPlayers = 12;

struct Search {
    MatchmakingState State = MatchmakingState::Idle;
    std::string ModeId;
    std::vector<MatchSeat> Seats;
    int Capacity = 0;
    float Countdown = -1;
    std::string ErrorKey;
    std::string Address; // address of the game server on which the player waits; empty if none
    std::string ServerPhase;
    Subscription Hook; // subscription to the messages of the game server at Address
};
Search search;
int attempt = 0; // number of the current search; answers that belong to an older one are ignored

std::string givenAddress;
bool isOff = false;

const Statics::Entry reset{&Matchmaker::ResetStatics};

MatchSeat OwnSeat() {
    return {.PlayerId = OnlineServices::PlayerId(),
            .Name = GuestAccount::DisplayName(),
            .Style = PlayerLook::StyleId(),
            .Color = PlayerLook::ColorId(),
            .Level = PlayerLevel::Level(),
            .Outfit = PlayerLook::Outfit(),
            .IsMe = true};
}

MatchSeat SeatOf(const NetPeer& peer) {
    // A peer without a player id gets one from its connection, such as "peer:7" for client 7, so
    // its seat still has an id.
    return {.PlayerId = peer.PlayerId.empty() ? fmt::format("peer:{}", peer.ClientId) : peer.PlayerId,
            .Name = peer.Name.empty() ? "Norble" : peer.DisplayName(),
            .Style = peer.Style,
            .Color = peer.Color,
            .Level = peer.Level,
            .Outfit = peer.Outfit};
}

void Seat() {
    // The list is built anew each time, with the player's own seat first. That seat comes from the
    // local profile, so the local peer is skipped below; the host gets no seat.
    search.Seats = {OwnSeat()};
    for (const NetPeer& peer : NetSession::Peers())
        if (!peer.IsLocal && !peer.IsHost) search.Seats.push_back(SeatOf(peer));
}

void Unhook() {
    search.Hook.End();
    // The message handler was registered without an owner, so it has to be removed separately from
    // the event handlers that belong to Hook.
    NetSession::Unregister(ServerLobby::Message);
}

// Leaves the session alone: a later Cancel finds a state other than Idle and stops it.
void Fail(std::string_view reason) {
    Log::Info(fmt::format("[Quorbel] Eşleştirme: sunucu yok ({}); maç botlarla.", reason));
    Unhook();
    search.Address.clear();
    search.State = MatchmakingState::Failed;
    search.ErrorKey = "match.bots_note";
    Matchmaker::Changed();
}

void OnLobby(const ServerLobby& lobby) {
    search.ServerPhase = lobby.Phase;
    search.Capacity = std::clamp(lobby.Capacity, FewestPlayers, MostPlayers);
    // The value -1 means that no countdown is running; StatusText shows any value from 0 up.
    search.Countdown = lobby.Phase == "countdown" ? std::max(lobby.Countdown, 0.0f) : -1;
    // Only a waiting search moves on, so a message can't pull a search in another state to
    // Connecting.
    if (lobby.Phase == "starting" && search.State == MatchmakingState::Waiting)
        search.State = MatchmakingState::Connecting;
    Matchmaker::Changed();
}

void Hook() {
    const Ref<const Referable> owner = search.Hook.Renew();
    NetSession::Register(ServerLobby::Message,
                         [](std::uint64_t, NetReader& message) { OnLobby(NetRecord::Read<ServerLobby>(message)); });
    NetSession::Changed.Add(owner, [] {
        Seat();
        Matchmaker::Changed();
    });
    NetSession::Ended.Add(owner, [](const std::string& reason) {
        Log::Info(fmt::format("[Quorbel] Eşleştirme: sunucu bağlantısı bitti ({})", reason));
        Fail("connection " + reason);
    });
}

// Asks the backend for a game server. Returns an empty address if there is none for this mode.
Task<std::string> PickServer(std::string modeId) {
    std::string reason = "API ulaşılamıyor";
    if (ApiClient::Reachable()) {
        const ApiResult answer =
            co_await ApiClient::GetAsync("/api/servers/pick?mode=" + ApiClient::Escape(modeId), PickSeconds);
        if (answer.Ok && answer.Json.IsObject())
            co_return ApiJson::String(ApiJson::Object(answer.Json, "server"), "address");
        if (!answer.Unreachable) reason = answer.Reason();
    }
    Log::Info(fmt::format("[Quorbel] Eşleştirme: sunucu seçilemedi ({})", reason));
    co_return std::string();
}

Task<> FindServer(int mine) {
    // The address from ConfigureDedicated comes first, then the one from GameConfig, and the
    // backend is asked only if both are empty. Available looks at the same sources, so change the
    // two together.
    std::string address = givenAddress.empty() ? GameConfig::GameServer() : givenAddress;
    if (address.empty()) address = co_await PickServer(search.ModeId);
    // The first Begin raises attempt to 1 through Cancel and then to 2. If the player cancels
    // during the wait, attempt becomes 3, and this search with number 2 ends without changing
    // anything.
    if (mine != attempt) co_return;
    if (address.empty()) co_return Fail("no server");

    // An empty ticket, as for a player who is offline, does not stop the search: the join is still
    // tried.
    const std::string ticket = co_await Matchmaker::TicketAsync();
    if (mine != attempt) co_return;
    // These values belong to NetSession and outlive a search, so they are set anew before each
    // join.
    NetSession::JoinRoom.clear();
    NetSession::JoinMatch.clear(); // forget the previous match's room: quick play has none
    NetSession::JoinTicket = ticket;
    const bool isJoined = co_await NetSession::JoinDirectAsync(address, ConnectSeconds);
    if (mine != attempt) co_return;
    if (!isJoined || !NetSession::IsClient()) co_return Fail(fmt::format("{}: {}", address, NetSession::LastError()));

    search.Address = address;
    search.ServerPhase = "lobby";
    // Has to be set before Hook, because OnLobby moves on to Connecting from Waiting alone. Seat
    // then adds the players who were there before the handlers.
    search.State = MatchmakingState::Waiting;
    Hook();
    Seat();
    Log::Info(fmt::format("[Quorbel] Eşleştirme: adanmış sunucu {} ({} oyuncu lobide)", address,
                          NetSession::RemotePeers().size()));
    Matchmaker::Changed();
}
} // namespace

Event<> Matchmaker::Changed;

void Matchmaker::ConfigureDedicated(std::string_view address, bool off) {
    givenAddress = Unicode::Trim(address);
    isOff = off;
}

bool Matchmaker::Available() {
    if (isOff) return false;
    return !givenAddress.empty() || !GameConfig::GameServer().empty()
           || (OnlineServices::IsOnline() && ApiClient::Reachable());
}

void Matchmaker::Begin(const ModeDef& mode) {
    Cancel();
    // For the capacity, a mode with fewer than 2 players gets 8 seats, one with 4 keeps 4, and one
    // with 20 is cut to 12.
    search = {.State = MatchmakingState::Searching,
              .ModeId = mode.Id,
              .Seats = {OwnSeat()},
              .Capacity = mode.Players < FewestPlayers ? UsualPlayers : std::min(mode.Players, MostPlayers)};
    const int mine = ++attempt;
    Changed();
    // A listener to Changed may have called Begin or Cancel in the meantime; then this search must
    // not start.
    if (mine == attempt) FindServer(mine).Detach();
}

void Matchmaker::Cancel() {
    ++attempt;
    // Comes before NetSession::Stop, so that the end of the session can't reach the Ended handler
    // and turn a cancelled search into a failed one.
    Unhook();
    search.Address.clear();
    search.ServerPhase.clear();
    search.Countdown = -1;
    // Without a search there is no session to end here, so Stop is left out. Seats, Capacity and
    // ErrorKey keep their values until the next Begin.
    if (std::exchange(search.State, MatchmakingState::Idle) != MatchmakingState::Idle) NetSession::Stop();
    Changed();
}

void Matchmaker::AfterMatch() { Cancel(); }

MatchmakingState Matchmaker::State() { return search.State; }
bool Matchmaker::Active() { return search.State != MatchmakingState::Idle && search.State != MatchmakingState::Failed; }
const std::vector<MatchSeat>& Matchmaker::Seats() { return search.Seats; }
int Matchmaker::Capacity() { return search.Capacity; }
float Matchmaker::Countdown() { return search.Countdown; }
bool Matchmaker::UsesDedicated() { return !search.Address.empty(); }
std::string Matchmaker::DedicatedAddress() { return search.Address; }
std::string Matchmaker::LastErrorKey() { return search.ErrorKey; }

std::string Matchmaker::StatusText() {
    switch (search.State) {
    case MatchmakingState::Idle:
        return {};
    case MatchmakingState::Searching:
        return Loc::Get("match.searching");
    case MatchmakingState::Waiting:
        if (search.ServerPhase == "playing" || search.ServerPhase == "results")
            return Loc::Get("match.server_in_progress");
        // Rounded up, so 4.2 is shown as 5 and 0.3 still as 1.
        if (search.Countdown >= 0)
            return Loc::Format("match.starting_in", {static_cast<int>(std::ceil(search.Countdown))});
        // With a capacity of 8, seven seats still wait for more, and the eighth makes the lobby
        // full.
        return Loc::Get(static_cast<int>(search.Seats.size()) < search.Capacity ? "match.waiting_more" : "match.full");
    case MatchmakingState::Connecting:
        return Loc::Get("match.server_starting");
    case MatchmakingState::Starting:
        return Loc::Get("match.ready");
    case MatchmakingState::Failed:
        break;
    }
    return Loc::Get(search.ErrorKey.empty() ? "online.error.unknown" : search.ErrorKey);
}

Task<std::string> Matchmaker::TicketAsync(std::string roomMatch) {
    if (!OnlineServices::IsOnline()) co_return std::string();
    // A failure is logged and gives an empty ticket, so a caller can't tell it from being offline.
    try {
        co_return co_await Backend::Auth().GetMatchTicketAsync(roomMatch);
    } catch (...) {
        OnlineServices::LogTrouble("Maç bileti alınamadı");
    }
    co_return std::string();
}

void Matchmaker::ResetStatics() {
    search = {};
    // Raised instead of set back to 0: otherwise a search that is still waiting could find its
    // number in use again and go on.
    ++attempt;
    givenAddress.clear();
    isOff = false;
    Changed.Clear();
}
