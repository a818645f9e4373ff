#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/net/NetDelivery.h"
#include "game/net/session/NetPeer.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class NetReader;
class NetWriter;

enum class NetRole { None, Host, Client }; // a dedicated server is a Host without a player of its own
enum class NetState { Offline, Starting, Listening, Connecting, Connected, Failed };

// The network session in which this device plays with others or serves them. There is at most one. Its functions don't
// throw: when a session can't be started, they return false and LastError tells why.
namespace NetSession {
inline constexpr int ProtocolVersion = 4;
inline constexpr int DefaultPort = 7777;
inline constexpr int MaxPeers = 8; // maximum number of players besides the host
inline constexpr std::uint64_t HostClientId = 0;
inline constexpr const char* PeersMessage = "qz_peers";

// Sent to the host when joining, so set them before. They keep their values after the session.
extern std::string JoinRoom;   // code of the room
extern std::string JoinTicket; // proves the player's identity to a server
extern std::string JoinMatch;  // id of the room's match
// A host with a room here only admits players of that room. Empty admits everybody.
extern std::string RequiredRoom;
// Whether a host that plays itself accepts new players at the moment. An empty function accepts them always.
extern std::function<bool()> AcceptsPeers;

// Starts a session in which this device also plays, with up to maxPeers others. Port 0 uses the default port.
Task<bool> HostDirectAsync(int port, int maxPeers);
// Starts a session that this process only serves, without a player of its own.
Task<bool> ServeDirectAsync(int port, int maxPeers);
// Joins a host at an address such as "10.0.0.5" or "play.example:9000"; an empty one means this device. The timeout is
// at least two seconds.
Task<bool> JoinDirectAsync(std::string address, float timeoutSeconds);
// Ends the session. Raises Ended if there is a reason.
void Stop(const std::string& reason = {});
Task<bool> WaitForShutdownAsync(); // false if the last session is still closing after three seconds
void Kick(std::uint64_t clientId, const std::string& reason = {});

NetState State();
NetRole Role();
bool IsHost();      // whether this device hosts a running session
bool IsClient();    // whether this device is connected to a host
bool IsActive();    // whether this device hosts or has joined a session
bool IsBusy();      // whether a session is being started or joined
bool IsDedicated(); // whether this process hosts without a player of its own
std::string TransportKind();
std::string RemoteAddress(); // address of the host joined last
std::string LastError();
std::string EndReason();
float Uptime(); // age of the session in seconds
extern Event<> Changed;
extern Event<const NetPeer&> PeerJoined, PeerLeft;
extern Event<const std::string&> Ended; // raised with the reason when the session ends

// All players in order of joining, the same on every device. A dedicated server is not among them.
const std::vector<NetPeer>& Peers();
const NetPeer* FindPeer(std::uint64_t clientId); // the player with this id, or null; valid until the list changes
const NetPeer* LocalPeer();
std::vector<NetPeer> RemotePeers(); // all players except the host
std::uint64_t LocalClientId();
NetPeer BuildLocalPeer(std::uint64_t clientId, bool host);
std::vector<std::uint8_t> ApprovalPayload(); // the join request of this device, as a message
// What a client sent when it joined, or empty.
std::string TicketOf(std::uint64_t clientId);
std::string RoomOf(std::uint64_t clientId);
std::string MatchOf(std::uint64_t clientId);
// Marks a room's match as over, so that nobody can join it any more.
void FinishMatch(const std::string& match);
bool IsFinishedMatch(const std::string& match);

// Handlers stay registered for later sessions. Messages meant for the other side are ignored. Exceptions thrown by a
// handler are logged, and the session goes on.
using Handler = std::function<void(std::uint64_t sender, NetReader& message)>;
void Register(const std::string& name, Handler handler);
void Unregister(const std::string& name);
bool CanSend();
void Send(std::string_view name, std::uint64_t clientId, const NetWriter& payload, NetDelivery delivery);
void SendToClients(std::string_view name, const NetWriter& payload, NetDelivery delivery);
void SendToHost(std::string_view name, const NetWriter& payload, NetDelivery delivery);

int RttMs(std::uint64_t clientId);
int LocalRttMs(); // of a client: round-trip time to its host
// This device's address for others in the local network, such as "192.168.1.20:7777".
std::optional<std::string> LanEndpoint();

void ResetStatics();
} // namespace NetSession
