#include "game/net/session/NetSession.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/net/Transport.h"
#include "engine/store/Record.h"
#include "engine/store/Resources.h"
#include "game/net/MessageNames.h"
#include "game/net/NetRecord.h"
#include "game/net/session/JoinRequest.h"
#include "game/net/session/PeerBook.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/progress/PlayerLevel.h"

#include <algorithm>
#include <exception>
#include <fmt/format.h>
#include <map>
#include <set>

std::string NetSession::JoinRoom, NetSession::JoinTicket, NetSession::JoinMatch, NetSession::RequiredRoom;
std::function<bool()> NetSession::AcceptsPeers;
Event<> NetSession::Changed;
Event<const NetPeer&> NetSession::PeerJoined, NetSession::PeerLeft;
Event<const std::string&> NetSession::Ended;

namespace {
// Longest time to close a session, and shortest timeout for joining, in seconds.
constexpr float ShutdownTime = 3, ShortestJoin = 2;

// Seconds of silence after which a player who reconnects gets their old place back. All players know each other's ids,
// so somebody at another address might only pretend to be the player, to push them out. Such a request must wait until
// the old connection has nearly timed out.
constexpr float SureSilence = 3, SureSilenceElsewhere = 10;

// Reasons that a host gives for refusing a player. Any other reason means for the player that the connection was lost.
constexpr std::string_view Refusals[] = {"full", "version", "started", "room", "room_over"};

// Messages that only hosts may send, and those that only clients may send. A player in a room must not be able to set
// up or end the host's match.
constexpr MessageName FromHost[] = {NetSession::PeersMessage, NetProtocol::Setup, NetProtocol::Snapshot,
                                    NetProtocol::Round,       NetProtocol::Event, NetProtocol::End,
                                    NetProtocol::Lobby};
constexpr MessageName FromClients[] = {NetProtocol::Ready, NetProtocol::Input, NetProtocol::Act, NetProtocol::Leave,
                                       NetProtocol::RttProbe};

struct Listener {
    std::string Name;
    NetSession::Handler Hear;
};

struct Session {
    NetState State = NetState::Offline;
    NetRole Role = NetRole::None;
    bool Dedicated = false;
    int MostClients = NetSession::MaxPeers;
    double StartedAt = 0;
    double WarnedAt = -1; // when the last warning about an unreadable message was logged, in seconds
    double VisitsSince = 0;
    int Visits = 0; // joins and leaves since VisitsSince, whether logged or not
    // A number that changes with every start and stop of a session, so that functions that wait for an earlier one
    // notice it.
    int Attempt = 0;
    std::optional<TaskSource<bool>> Joining;

    PeerBook Peers;
    std::map<MessageName, Listener> Listeners;
    std::set<std::string> FinishedMatches;
    std::string RemoteAddress, LastError, EndReason;
} session;

std::unique_ptr<Transport> transport;

const Statics::Entry reset{&NetSession::ResetStatics};

void Enter(NetState state) {
    session.State = state;
    NetSession::Changed();
}

// Logs at most one warning per second, so that a client that sends nonsense can't fill a server's disk.
void WarnOfNonsense(const std::string& warning) {
    constexpr double Pause = 1; // seconds between two warnings
    if (Clock::RealTime() - session.WarnedAt < Pause) return;
    session.WarnedAt = Clock::RealTime();
    Log::Warning(warning);
}

// Logs that a player joined or left. Limits these lines, because some clients join and leave all the time.
void LogVisit(const std::string& line) {
    constexpr double Span = 10; // seconds in which log lines are counted
    constexpr int MostLines = 20;
    if (Clock::RealTime() - session.VisitsSince > Span) {
        const int unsaid = session.Visits - MostLines;
        if (unsaid > 0) Log::Info(fmt::format("[Quorbel] Ağ: ve {} giriş çıkış daha", unsaid));
        session.VisitsSince = Clock::RealTime();
        session.Visits = 0;
    }
    if (++session.Visits <= MostLines) Log::Info(line);
}

bool Fail(std::string error) {
    Log::Warning(fmt::format("[Quorbel] Ağ hatası: {}", error));
    session.LastError = std::move(error);
    session.Role = NetRole::None;
    transport->Close();
    Enter(NetState::Failed);
    return false;
}

// Stops the session. The state stays Failed, unless an event handler starts another session at once.
void StopAsFailed(const std::string& reason) {
    const int attempt = session.Attempt + 1;
    NetSession::Stop(reason);
    if (attempt == session.Attempt) Enter(NetState::Failed);
}

// How a host admits players and loses them

void BroadcastPeers() {
    NetWriter message(256);
    NetRecord::Write(message, session.Peers);
    NetSession::SendToClients(NetSession::PeersMessage, message, NetDelivery::Reliable);
}

void ClientCame(std::uint64_t client) {
    const NetPeer* found = NetSession::FindPeer(client);
    if (!found) return;
    const NetPeer peer = *found; // a copy, because event handlers may change the list of players
    LogVisit(fmt::format("[Quorbel] Ağ: {} bağlandı (#{})", peer.Name, client));
    BroadcastPeers();
    NetSession::PeerJoined(peer);
    NetSession::Changed();
}

void ClientWent(std::uint64_t client) {
    const std::optional<NetPeer> peer = session.Peers.Remove(client);
    if (!peer) return;
    LogVisit(fmt::format("[Quorbel] Ağ: {} ayrıldı (#{})", peer->Name, client));
    BroadcastPeers();
    NetSession::PeerLeft(*peer);
    NetSession::Changed();
}

// Finds old connections of a player who comes back, for example after a crash. They must be closed, because they would
// keep the player's place occupied.
std::vector<std::uint64_t> LeftBehind(std::uint64_t newcomer, const std::string& playerId) {
    std::vector<std::uint64_t> clients;
    for (const NetPeer& peer : NetSession::RemotePeers()) {
        if (playerId.empty() || peer.PlayerId != playerId) continue;
        const bool isNear = transport->ShareAddress(newcomer, peer.ClientId);
        if (transport->Silence(peer.ClientId) >= (isNear ? SureSilence : SureSilenceElsewhere))
            clients.push_back(peer.ClientId);
    }
    return clients;
}

const char* WhyNot(const JoinRequest& request, std::size_t leaving) {
    if (request.Version != NetSession::ProtocolVersion) return "version";
    if (static_cast<int>(session.Peers.All().size() - leaving) > session.MostClients) return "full";
    if (!NetSession::RequiredRoom.empty() && !Unicode::EqualsIgnoringCase(request.Room, NetSession::RequiredRoom))
        return "room";
    if (session.Dedicated) return NetSession::IsFinishedMatch(request.Match) ? "room_over" : nullptr;
    return NetSession::AcceptsPeers && !NetSession::AcceptsPeers() ? "started" : nullptr;
}

Result<> OnApproval(std::uint64_t client, Transport::Bytes payload) {
    try {
        NetReader message(payload);
        JoinRequest request = NetRecord::Read<JoinRequest>(message);
        const std::vector<std::uint64_t> old = LeftBehind(client, request.Player.PlayerId);
        if (const char* reason = WhyNot(request, old.size())) return Failure{reason};
        for (const std::uint64_t gone : old) {
            transport->Disconnect(gone, {});
            ClientWent(gone);
        }
        if (!NetSession::IsHost()) return Failure{"host_left"}; // a handler of PeerLeft may have ended the session
        session.Peers.Admit(client, std::move(request));
        return {};
    } catch (const std::exception& error) {
        WarnOfNonsense(fmt::format("[Quorbel] Bağlantı onayı okunamadı: {}", error.what()));
        return Failure{"payload"};
    }
}

// How a client joins and follows the list of players

void JoinedHost() {
    session.State = NetState::Connected;
    if (session.Joining) session.Joining->Complete(true);
    Log::Info("[Quorbel] Ağ: ev sahibine bağlandı (direct)");
    NetSession::Changed();
}

void LostHost(const std::string& told) {
    const bool wasJoining = session.State == NetState::Connecting;
    std::string reason = told.empty() ? "host_left" : told;
    if (wasJoining) {
        session.LastError = told.empty() ? "connect failed" : told;
        if (std::ranges::find(Refusals, told) == std::end(Refusals)) reason = "connection";
    }
    Log::Info(fmt::format("[Quorbel] Ağ: bağlantı koptu ({})", reason));
    wasJoining ? StopAsFailed(reason) : NetSession::Stop(reason);
}

void ReadPeers(NetReader& message) {
    const auto told = NetRecord::Read<PeerBook>(message);
    PeerBook now;
    for (NetPeer peer : told.All()) {
        peer.IsLocal = peer.ClientId == NetSession::LocalClientId();
        now.Add(std::move(peer));
    }
    // The old list of players, which stays in place while the event handlers hear of the changes.
    const PeerBook before = session.Peers;
    const int attempt = session.Attempt;
    for (const NetPeer& peer : now.All())
        if (!before.Find(peer.ClientId)) NetSession::PeerJoined(peer);
    for (const NetPeer& peer : before.All())
        if (!now.Find(peer.ClientId)) NetSession::PeerLeft(peer);
    if (attempt != session.Attempt) return; // stop if an event handler ended the session
    session.Peers = std::move(now);
    NetSession::Changed();
}

// What hosts and clients have in common

bool IsMeantForUs(MessageName name) {
    const auto& others = session.Role == NetRole::Host ? std::span<const MessageName>(FromHost) : FromClients;
    return std::ranges::find(others, name) == others.end();
}

void Hear(std::uint64_t sender, MessageName name, Transport::Bytes body) {
    if (!IsMeantForUs(name)) return;
    const auto found = session.Listeners.find(name);
    const bool isPeers = name == NetSession::PeersMessage;
    if (found == session.Listeners.end() && !isPeers) return;
    // The handler is copied, because it may unregister itself while it runs.
    const Listener listener = isPeers ? Listener{NetSession::PeersMessage, {}} : found->second;
    try {
        NetReader message(body);
        isPeers ? ReadPeers(message) : listener.Hear(sender, message);
    } catch (const std::exception& error) {
        WarnOfNonsense(fmt::format("[Quorbel] Ağ mesajı işlenemedi ({}): {}", listener.Name, error.what()));
    }
}

void TransportFailed() {
    Log::Warning("[Quorbel] Ağ: taşıyıcı hatası");
    session.LastError = "transport failure";
    StopAsFailed("connection");
}

void EnsureTransport() {
    if (transport) return;
    transport = std::make_unique<Transport>();
    transport->Approve = OnApproval;
    transport->Connected = [](std::uint64_t peer) { session.Role == NetRole::Host ? ClientCame(peer) : JoinedHost(); };
    transport->Disconnected = [](std::uint64_t peer, const std::string& reason) {
        session.Role == NetRole::Host ? ClientWent(peer) : LostHost(reason);
    };
    transport->Received = Hear;
    transport->Failed = TransportFailed;
}

// Prepares a new session and ends the previous one first. Returns false if that takes too long, or if another session
// was started or stopped in the meantime.
Task<bool> Begin(NetRole role) {
    if (NetSession::IsBusy()) co_return false;
    NetSession::Stop();
    EnsureTransport();
    const int attempt = session.Attempt;
    const bool isFree = co_await NetSession::WaitForShutdownAsync();
    if (attempt != session.Attempt) co_return false;
    if (!isFree) co_return Fail("transport busy");
    session.Role = role;
    session.LastError.clear();
    session.EndReason.clear();
    session.StartedAt = Clock::RealTime();
    Enter(NetState::Starting);
    co_return attempt == session.Attempt;
}

Task<bool> Listen(int port, int maxPeers, bool dedicated) {
    if (!co_await Begin(NetRole::Host)) co_return false;
    if (port == 0) port = NetSession::DefaultPort;
    session.MostClients = std::clamp(maxPeers, 1, NetSession::MaxPeers);
    if (const Result<> listening = transport->Listen(port); !listening)
        co_return Fail(fmt::format("start {}: {}", dedicated ? "server" : "host", listening.Error()));
    session.Dedicated = dedicated;
    if (dedicated) {
        Log::Info(
            fmt::format("[Quorbel] Ağ: adanmış sunucu başladı (UDP :{}, en çok {} oyuncu)", port, session.MostClients));
    } else {
        session.Peers.Add(NetSession::BuildLocalPeer(NetSession::HostClientId, true));
        Log::Info("[Quorbel] Ağ: ev sahibi başladı (direct)");
    }
    Enter(NetState::Listening);
    co_return true;
}

struct Address {
    std::string Host;
    int Port = NetSession::DefaultPort;

    explicit Address(const std::string& text) : Host(text) {
        const std::size_t colon = text.rfind(':');
        if (colon == std::string::npos || colon == 0) return;
        Host = text.substr(0, colon);
        const std::optional<int> port = Parse::Int(std::string_view(text).substr(colon + 1));
        if (port && *port >= 0 && *port <= 65535) Port = *port;
    }
};

void WarnUnsent(std::string_view what, std::string_view name, const Result<>& sent) {
    if (!sent) Log::Warning(fmt::format("[Quorbel] Ağ {} gönderilemedi ({}): {}", what, name, sent.Error()));
}

// An address outside the local network, to find out which address this device has. Nothing is sent there.
struct ProbeAddress {
    std::string Probe;

    void Describe(RecordFields& field) { field("NetworkProbe", Probe); }
};
} // namespace

Task<bool> NetSession::HostDirectAsync(int port, int maxPeers) { return Listen(port, maxPeers, false); }
Task<bool> NetSession::ServeDirectAsync(int port, int maxPeers) { return Listen(port, maxPeers, true); }

Task<bool> NetSession::JoinDirectAsync(std::string address, float timeoutSeconds) {
    if (!co_await Begin(NetRole::Client)) co_return false;
    address = std::string(Unicode::Trim(address));
    if (address.empty()) address = "127.0.0.1";
    session.RemoteAddress = address;
    const Address target(address);
    const float patience = std::max(timeoutSeconds, ShortestJoin);
    // The connection's own timeout is a little longer, so that the session gives up first and can tell the reason.
    if (const Result<> started = transport->Connect(target.Host, target.Port, ApprovalPayload(), patience + 1);
        !started)
        co_return Fail(fmt::format("start client: {}", started.Error()));

    const TaskSource<bool> joining;
    const int attempt = session.Attempt;
    session.Joining = joining;
    Enter(NetState::Connecting);
    if (co_await FirstOf(joining.Answer(), Delay(patience)) == 0)
        co_return joining.Answer().Result() && session.State == NetState::Connected;
    if (attempt != session.Attempt || session.State != NetState::Connecting) co_return false;
    session.LastError = "connect timeout";
    StopAsFailed("connection");
    co_return false;
}

void NetSession::Stop(const std::string& reason) {
    const bool wasActive = session.State != NetState::Offline && session.State != NetState::Failed;
    ++session.Attempt;
    if (session.Joining) session.Joining->Complete(false);
    session.Joining.reset();
    if (transport) transport->Close();
    session.Peers = {};
    session.Role = NetRole::None;
    session.State = NetState::Offline;
    session.Dedicated = false;
    if (!reason.empty() && wasActive) {
        session.EndReason = reason;
        Ended(std::string(reason)); // the reason is copied, because event handlers may change the session's own
    }
    Changed();
}

Task<bool> NetSession::WaitForShutdownAsync() {
    const double limit = Clock::RealTime() + ShutdownTime;
    const auto isClosed = [] { return !transport || !(transport->IsOpen() || transport->IsClosing()); };
    while (!isClosed() && Clock::RealTime() < limit) co_await NextFrame();
    co_return isClosed();
}

void NetSession::Kick(std::uint64_t clientId, const std::string& reason) {
    if (IsHost() && clientId != HostClientId) transport->Disconnect(clientId, reason.empty() ? "kicked" : reason);
}

NetState NetSession::State() { return session.State; }
NetRole NetSession::Role() { return session.Role; }
bool NetSession::IsHost() { return session.Role == NetRole::Host && session.State == NetState::Listening; }
bool NetSession::IsClient() { return session.Role == NetRole::Client && session.State == NetState::Connected; }
bool NetSession::IsActive() { return IsHost() || IsClient(); }
bool NetSession::IsBusy() { return session.State == NetState::Starting || session.State == NetState::Connecting; }
bool NetSession::IsDedicated() { return session.Dedicated; }
std::string NetSession::TransportKind() { return session.Role == NetRole::None ? "" : "direct"; }
std::string NetSession::RemoteAddress() { return session.RemoteAddress; }
std::string NetSession::LastError() { return session.LastError; }
std::string NetSession::EndReason() { return session.EndReason; }
float NetSession::Uptime() {
    return session.State == NetState::Offline ? 0 : static_cast<float>(Clock::RealTime() - session.StartedAt);
}

const std::vector<NetPeer>& NetSession::Peers() { return session.Peers.All(); }
const NetPeer* NetSession::FindPeer(std::uint64_t clientId) { return session.Peers.Find(clientId); }
const NetPeer* NetSession::LocalPeer() { return session.Peers.Local(); }
std::vector<NetPeer> NetSession::RemotePeers() {
    std::vector<NetPeer> remote = Peers();
    std::erase_if(remote, &NetPeer::IsHost);
    return remote;
}
std::uint64_t NetSession::LocalClientId() { return transport ? transport->LocalId() : HostClientId; }

NetPeer NetSession::BuildLocalPeer(std::uint64_t clientId, bool host) {
    std::string id = OnlineServices::PlayerId();
    if (const PlayerProfile* profile = GuestAccount::Current(); profile && id.empty()) id = profile->Id;
    return {.ClientId = clientId,
            .PlayerId = std::move(id),
            .Name = PlayerSafety::SafeOwnName(),
            .Style = PlayerLook::StyleId(),
            .Color = PlayerLook::ColorId(),
            .Level = PlayerLevel::Level(),
            .Outfit = PlayerLook::Outfit(),
            .IsHost = host,
            .IsLocal = true};
}

std::vector<std::uint8_t> NetSession::ApprovalPayload() {
    NetWriter message(256);
    NetRecord::Write(message, JoinRequest{ProtocolVersion, BuildLocalPeer(0, false), JoinRoom, JoinTicket, JoinMatch});
    return message.ToArray();
}

std::string NetSession::TicketOf(std::uint64_t clientId) { return session.Peers.PapersOf(clientId).Ticket; }
std::string NetSession::RoomOf(std::uint64_t clientId) { return session.Peers.PapersOf(clientId).Room; }
std::string NetSession::MatchOf(std::uint64_t clientId) { return session.Peers.PapersOf(clientId).Match; }
void NetSession::FinishMatch(const std::string& match) {
    if (!match.empty()) session.FinishedMatches.insert(match);
}
bool NetSession::IsFinishedMatch(const std::string& match) { return session.FinishedMatches.contains(match); }

void NetSession::Register(const std::string& name, Handler handler) {
    Listener& listener = session.Listeners[MessageName(name)];
    if (!listener.Name.empty() && listener.Name != name)
        Log::Error(fmt::format("[Quorbel] Ağ: {} ve {} aynı numarayı taşıyor", listener.Name, name));
    listener = {name, std::move(handler)};
}
void NetSession::Unregister(const std::string& name) { session.Listeners.erase(MessageName(name)); }

bool NetSession::CanSend() { return IsActive(); }
void NetSession::Send(std::string_view name, std::uint64_t clientId, const NetWriter& payload, NetDelivery delivery) {
    if (CanSend()) WarnUnsent("mesajı", name, transport->Send(clientId, name, payload.Bytes(), delivery));
}
void NetSession::SendToClients(std::string_view name, const NetWriter& payload, NetDelivery delivery) {
    if (IsHost()) WarnUnsent("yayını", name, transport->SendToClients(name, payload.Bytes(), delivery));
}
void NetSession::SendToHost(std::string_view name, const NetWriter& payload, NetDelivery delivery) {
    if (IsClient()) Send(name, HostClientId, payload, delivery);
}

int NetSession::RttMs(std::uint64_t clientId) { return transport ? transport->RoundTripTime(clientId) : 0; }
int NetSession::LocalRttMs() { return IsClient() ? RttMs(HostClientId) : 0; }

std::optional<std::string> NetSession::LanEndpoint() {
    const auto outside = Record::FromJson<ProbeAddress>(Resources::Text("Quorbel/Addresses").value_or("{}"));
    const std::string own = outside ? Transport::LocalAddress(outside->Probe) : "";
    if (own.empty()) return {};
    return fmt::format("{}:{}", own, IsHost() ? transport->Port() : DefaultPort);
}

void NetSession::ResetStatics() {
    transport.reset();
    session = {};
    for (std::string* text : {&JoinRoom, &JoinTicket, &JoinMatch, &RequiredRoom}) text->clear();
    AcceptsPeers = nullptr;
    Changed.Clear();
    PeerJoined.Clear();
    PeerLeft.Clear();
    Ended.Clear();
}
