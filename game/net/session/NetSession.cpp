#include "game/net/session/NetSession.h"

#include "game/net/NetCodec.h"

std::string NetSession::JoinRoom, NetSession::JoinTicket, NetSession::JoinMatch, NetSession::RequiredRoom;
std::function<bool()> NetSession::AcceptsPeers;
Event<> NetSession::Changed;
Event<const NetPeer&> NetSession::PeerJoined, NetSession::PeerLeft;
Event<const std::string&> NetSession::Ended;

Task<bool> NetSession::HostDirectAsync(int, int) { return Finished(false); }
Task<bool> NetSession::ServeDirectAsync(int, int) { return Finished(false); }
Task<bool> NetSession::JoinDirectAsync(std::string, float) { return Finished(false); }
void NetSession::Stop(const std::string&) {}
Task<bool> NetSession::WaitForShutdownAsync() { return Finished(true); }
void NetSession::Kick(std::uint64_t, const std::string&) {}
NetState NetSession::State() { return NetState::Offline; }
NetRole NetSession::Role() { return NetRole::None; }
bool NetSession::IsHost() { return false; }
bool NetSession::IsClient() { return false; }
bool NetSession::IsActive() { return false; }
bool NetSession::IsBusy() { return false; }
bool NetSession::IsDedicated() { return false; }
std::string NetSession::TransportKind() { return {}; }
std::string NetSession::RemoteAddress() { return {}; }
std::string NetSession::LastError() { return {}; }
std::string NetSession::EndReason() { return {}; }
float NetSession::Uptime() { return 0; }
const std::vector<NetPeer>& NetSession::Peers() {
    static const std::vector<NetPeer> none;
    return none;
}
const NetPeer* NetSession::FindPeer(std::uint64_t) { return nullptr; }
const NetPeer* NetSession::LocalPeer() { return nullptr; }
std::vector<NetPeer> NetSession::RemotePeers() { return {}; }
std::uint64_t NetSession::LocalClientId() { return 0; }
NetPeer NetSession::BuildLocalPeer(std::uint64_t, bool) { return {}; }
std::vector<std::uint8_t> NetSession::ApprovalPayload() { return {}; }
std::string NetSession::TicketOf(std::uint64_t) { return {}; }
std::string NetSession::RoomOf(std::uint64_t) { return {}; }
std::string NetSession::MatchOf(std::uint64_t) { return {}; }
void NetSession::FinishMatch(const std::string&) {}
bool NetSession::IsFinishedMatch(const std::string&) { return false; }
void NetSession::Register(const std::string&, Handler) {}
void NetSession::Unregister(const std::string&) {}
bool NetSession::CanSend() { return false; }
void NetSession::Send(std::string_view, std::uint64_t, const NetWriter&, NetDelivery) {}
void NetSession::SendToClients(std::string_view, const NetWriter&, NetDelivery) {}
void NetSession::SendToHost(std::string_view, const NetWriter&, NetDelivery) {}
int NetSession::RttMs(std::uint64_t) { return 0; }
int NetSession::LocalRttMs() { return 0; }
std::optional<std::string> NetSession::LanEndpoint() { return {}; }
void NetSession::ResetStatics() {}
