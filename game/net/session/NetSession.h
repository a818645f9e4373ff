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

enum class NetRole { None, Host, Client }; // a dedicated server is a host without a player
enum class NetState { Offline, Starting, Listening, Connecting, Connected, Failed };

// The one session in which this device plays with others, or serves them. Nothing in it throws: a start that fails
// says false, and LastError says why.
namespace NetSession {
inline constexpr int ProtocolVersion = 4;
inline constexpr int DefaultPort = 7777;
inline constexpr int MaxPeers = 8; // besides the host
inline constexpr std::uint64_t HostClientId = 0;
inline constexpr const char* PeersMessage = "qz_peers";

// What this device says when it joins. Set before the join; they outlive sessions.
extern std::string JoinRoom;   // the room's code
extern std::string JoinTicket; // proves to a server who plays
extern std::string JoinMatch;  // the room's match
// Whoever hosts admits only players of this room; empty admits all.
extern std::string RequiredRoom;
// Whether a playing host may be joined right now. The director sets it; none is yes.
extern std::function<bool()> AcceptsPeers;

// This device plays and up to so many others with it. Port 0 is the default one.
Task<bool> HostDirectAsync(int port, int maxPeers);
// This process only serves.
Task<bool> ServeDirectAsync(int port, int maxPeers);
// "10.0.0.5", "play.example:9000"; an empty address is this device. Tries for two seconds at least.
Task<bool> JoinDirectAsync(std::string address, float timeoutSeconds);
// Ended tells a reason when there is one.
void Stop(const std::string& reason = {});
Task<bool> WaitForShutdownAsync(); // false when the last session still closes after three seconds
void Kick(std::uint64_t clientId, const std::string& reason = {});

NetState State();
NetRole Role();
bool IsHost();      // and listens
bool IsClient();    // and is connected
bool IsActive();    // one of them
bool IsBusy();      // about to be
bool IsDedicated(); // serves without a player
std::string TransportKind();
std::string RemoteAddress(); // last joined
std::string LastError();
std::string EndReason();
float Uptime(); // seconds
extern Event<> Changed;
extern Event<const NetPeer&> PeerJoined, PeerLeft;
extern Event<const std::string&> Ended; // the reason

// In order of joining. The playing host is among them, on every device.
const std::vector<NetPeer>& Peers();
const NetPeer* FindPeer(std::uint64_t clientId); // until the next change
const NetPeer* LocalPeer();
std::vector<NetPeer> RemotePeers(); // all but the host
std::uint64_t LocalClientId();
NetPeer BuildLocalPeer(std::uint64_t clientId, bool host);
std::vector<std::uint8_t> ApprovalPayload(); // what this device says when it joins
// What a client said when it joined; else empty.
std::string TicketOf(std::uint64_t clientId);
std::string RoomOf(std::uint64_t clientId);
std::string MatchOf(std::uint64_t clientId);
// Nobody joins a room's match that is over.
void FinishMatch(const std::string& match);
bool IsFinishedMatch(const std::string& match);

// Handlers stay for later sessions. A message is heard only by the side that it is meant for; what its handler
// throws is logged, and the session goes on.
using Handler = std::function<void(std::uint64_t sender, NetReader& message)>;
void Register(const std::string& name, Handler handler);
void Unregister(const std::string& name);
bool CanSend();
void Send(std::string_view name, std::uint64_t clientId, const NetWriter& payload, NetDelivery delivery);
void SendToClients(std::string_view name, const NetWriter& payload, NetDelivery delivery);
void SendToHost(std::string_view name, const NetWriter& payload, NetDelivery delivery);

int RttMs(std::uint64_t clientId);
int LocalRttMs(); // of a client, to its host
// Where others in the local network reach this device: "192.168.1.20:7777".
std::optional<std::string> LanEndpoint();

void ResetStatics();
} // namespace NetSession
