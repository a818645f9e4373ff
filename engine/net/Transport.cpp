#include "engine/net/Transport.h"

#include "engine/net/ConnectGuard.h"
#include "engine/net/HostLookup.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <enet/enet.h>
#include <fmt/format.h>
#include <map>
#include <thread>

namespace {
using Milliseconds = std::uint32_t;

// Most connections; far more than a match has, because refused clients need one too.
constexpr std::size_t Places = 64;
// Number of connections to keep free. When fewer are, the oldest client that was not admitted yet is dropped.
constexpr std::size_t SparePlaces = 8;
constexpr std::size_t PlacesOfAddress = 32; // most connections from one address, which a family's phones share
// Most bytes per peer that wait to be read, and to be sent.
constexpr std::size_t WaitingData = 1 << 20, UnsentData = 1 << 20;

constexpr Milliseconds AskAgain = 100;
constexpr Milliseconds ApprovalTime = 12'000;
constexpr Milliseconds LostAfter = 12'000;
constexpr Milliseconds PingEvery = 500;
constexpr Milliseconds LastWords = 2000;
// Longest waits before a resend. ENet doubles the wait each time, which adds up to half a minute on a bad line.
constexpr Milliseconds LongestWait = 400, LongestWaitToConnect = 200;

// Longest time for receiving per frame, because a flood of packets must not hold it up.
constexpr Milliseconds LongestReceive = 10;
// Most errors per frame, because peers that can't be reached must not hold it up.
constexpr int MostErrors = 64;

constexpr std::size_t LongestReason = 100; // longest reason for the end of a connection, in bytes
constexpr int PacketHeader = 28;           // bytes that IP and UDP add to each packet

// Unreliable messages have channels of their own, so that they never wait for reliable ones.
enum Channel : std::uint8_t { InOrder, NewestOnly, AnyOrder, ChannelCount };

// The transport's own messages.
constexpr MessageName Request{std::uint16_t{1}}, Welcome{std::uint16_t{2}}, Goodbye{std::uint16_t{3}};

using Packet = std::unique_ptr<ENetPacket, decltype([](ENetPacket* packet) {
                                   if (packet->referenceCount == 0) enet_packet_destroy(packet);
                               })>;

Packet Wrap(MessageName name, Transport::Bytes body, NetDelivery delivery) {
    const std::uint32_t flags = delivery == NetDelivery::Unreliable
                                    ? ENET_PACKET_FLAG_UNSEQUENCED | ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT
                                : delivery == NetDelivery::UnreliableSequenced ? ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT
                                                                               : ENET_PACKET_FLAG_RELIABLE;
    Packet packet(enet_packet_create(nullptr, sizeof name.Id + body.size(), flags));
    packet->data[0] = static_cast<std::uint8_t>(name.Id);
    packet->data[1] = static_cast<std::uint8_t>(name.Id >> 8);
    std::copy(body.begin(), body.end(), packet->data + sizeof name.Id);
    return packet;
}

Channel ChannelOf(NetDelivery delivery) {
    if (delivery == NetDelivery::Unreliable) return AnyOrder;
    return delivery == NetDelivery::UnreliableSequenced ? NewestOnly : InOrder;
}

const std::shared_ptr<std::vector<Transport*>>& All() {
    static const auto all = std::make_shared<std::vector<Transport*>>();
    return all;
}
} // namespace

struct Transport::Link {
    struct Connection {
        std::uint64_t Id;
        ENetPeer* Peer;
        Milliseconds Since; // when the connection's state last changed
        bool Admitted = false, Leaving = false;
        std::string Reason; // why the connection ended, as told by the other side
    };

    Link(Transport& owner, const ENetAddress* listenAt) : Owner(owner), Listens(listenAt != nullptr) {
        static const int ready = enet_initialize();
        if (ready != 0) return;
        Host.reset(enet_host_create(listenAt, Listens ? Places : 1, ChannelCount, 0, 0));
        if (!Host) return;
        Host->maximumPacketSize = sizeof(MessageName) + LargestMessage;
        Host->maximumWaitingData = WaitingData;
        Host->duplicatePeers = PlacesOfAddress;
        Host->intercept = [](ENetHost*, ENetEvent*) { return served->Takes() ? 1 : 0; };
    }

    // Handles the packets that have arrived. Returns false when the system has closed the socket.
    bool Receive() {
        const Milliseconds start = Now();
        for (int errors = 0; errors < MostErrors && Now() - start <= LongestReceive;) {
            const std::uint32_t before = Host->totalReceivedPackets;
            served = this;
            ENetEvent event;
            const int result = enet_host_service(Host.get(), &event, 0);
            if (result > 0)
                Hear(event);
            else if (result < 0) { // one peer can't be reached or sent garbage: go on with the others
                if (!HasSocket()) return false;
                ++errors;
            } else if (Host->totalReceivedPackets == before)
                break;
        }
        return true;
    }
    bool HasSocket() const {
        ENetAddress own;
        return enet_socket_get_address(Host->socket, &own) == 0;
    }
    bool Takes() {
        if (Listens) {
            if (Guard.Takes(*Host)) return true;
            if (ConnectGuard::IsConnect(*Host)) MakeRoomFor(Host->receivedAddress.host);
            return false;
        }
        if (Asks())
            if (const auto cookie = ConnectGuard::ReadCookie(*Host, Target->Address)) StartConnect(*cookie);
        return Connections.empty(); // a connected client ignores everyone but its host
    }

    // How a client connects: it resolves the host's address, gets a cookie, connects, sends its request, is welcomed.
    bool Asks() const { return !Listens && !Closing && Connections.empty() && Target->State == HostLookup::Found; }
    void Ask() {
        if (!Asks() || Now() - AskedAt < AskAgain) return;
        AskedAt = Now();
        ConnectGuard::Ask(*Host, Target->Address);
    }
    void StartConnect(std::uint32_t cookie) {
        if (ENetPeer* peer = enet_host_connect(Host.get(), &Target->Address, ChannelCount, cookie)) Add(HostId, *peer);
    }
    bool GivesUp() const {
        if (Listens || Closing || (!Connections.empty() && Connections.begin()->second.Admitted)) return false;
        return Now() - OpenedAt > Patience || Target->State == HostLookup::Unknown;
    }

    Connection& Add(std::uint64_t id, ENetPeer& peer) {
        Connection& made = Connections.insert_or_assign(id, Connection{id, &peer, Now()}).first->second;
        peer.data = &made;
        enet_peer_timeout(&peer, 0, LostAfter, LostAfter);
        enet_peer_ping_interval(&peer, PingEvery);
        return made;
    }
    Connection* Find(std::uint64_t id) {
        const auto found = Connections.find(id);
        return found != Connections.end() && found->second.Admitted && !found->second.Leaving ? &found->second
                                                                                              : nullptr;
    }

    void Hear(const ENetEvent& event) {
        auto* connection = event.type == ENET_EVENT_TYPE_CONNECT && Listens
                               ? Greet(*event.peer)
                               : static_cast<Connection*>(event.peer->data);
        const Packet packet(event.packet);
        if (!connection) return;
        if (event.type == ENET_EVENT_TYPE_DISCONNECT) return End(*connection);
        if (event.type == ENET_EVENT_TYPE_CONNECT && !Listens) return Post(*connection, Request, Asked);
        if (!packet || packet->dataLength < sizeof(MessageName) || connection->Leaving) return;
        const MessageName name(static_cast<std::uint16_t>(packet->data[0] | packet->data[1] << 8));
        const Bytes body(packet->data + sizeof name, packet->dataLength - sizeof name);
        if (name.Id < MessageName::FirstFree)
            HearOwn(*connection, name, body);
        else if (connection->Admitted && Owner.Received)
            Owner.Received(connection->Id, name, body);
    }
    void HearOwn(Connection& from, MessageName name, Bytes body) {
        if (Listens) {
            if (name == Request && !from.Admitted) Decide(from, body);
        } else if (name == Goodbye) {
            from.Reason.assign(body.begin(), body.begin() + std::min(body.size(), LongestReason));
        } else if (name == Welcome && !from.Admitted && body.size() == sizeof LocalId) {
            std::memcpy(&LocalId, body.data(), sizeof LocalId);
            Admit(from);
        }
    }
    void Decide(Connection& client, Bytes request) {
        if (request.size() > LargestRequest) return Part(client);
        const Result<> answer = Owner.Approve ? Owner.Approve(client.Id, request) : Result<>();
        if (client.Leaving) return; // Approve has disconnected the client
        if (!answer) return Part(client, answer.Error());
        Post(client, Welcome, {reinterpret_cast<const std::uint8_t*>(&client.Id), sizeof client.Id});
        Admit(client);
    }
    void Admit(Connection& connection) {
        connection.Admitted = true;
        if (Owner.Connected) Owner.Connected(connection.Id);
    }
    Connection* Greet(ENetPeer& peer) {
        KeepSpare();
        // ENet drops packets on purpose when it thinks that the line is busy. This turns that off, on both sides.
        enet_peer_throttle_configure(&peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE, 0);
        Connection& client = Add(++Owner.lastClient, peer);
        if (Closing) Part(client);
        return &client;
    }
    void End(const Connection& connection) {
        const auto ended = Connections.extract(connection.Id); // keeps the connection alive until this function returns
        connection.Peer->data = nullptr;
        if (Listens && !connection.Admitted) return;
        Tell(connection.Id, connection.Reason);
    }
    void Tell(std::uint64_t gone, const std::string& reason) {
        if (Closing) return;
        if (!Listens) Closing = true; // a client is done when it has lost its host
        if (Owner.Disconnected) Owner.Disconnected(gone, reason);
    }
    std::span<ENetPeer> Peers() const { return {Host->peers, Host->peerCount}; }
    // Whether the client has yet to confirm its connection. Until then, ENet doesn't report the client.
    static bool HasToConfirm(const ENetPeer& peer) { return peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT; }

    // A client that connects but never confirms it takes up a place for some seconds. When places run short, one such
    // client is removed: from the address that has the most of them, and in turn, to give the others time.
    void MakeRoomFor(enet_uint32 newcomer) {
        const std::span<ENetPeer> peers = Peers();
        std::map<enet_uint32, int> unconfirmed; // number of unconfirmed clients for each address
        std::size_t free = 0, neighbours = 0;
        for (const ENetPeer& peer : peers) {
            const bool isFree = peer.state == ENET_PEER_STATE_DISCONNECTED;
            free += isFree;
            neighbours += !isFree && peer.address.host == newcomer;
            if (HasToConfirm(peer)) ++unconfirmed[peer.address.host];
        }
        const bool isCrowded = neighbours >= PlacesOfAddress;
        if (unconfirmed.empty() || (free > SparePlaces && !isCrowded)) return;
        const auto most = std::ranges::max_element(unconfirmed, {}, [](const auto& entry) { return entry.second; });
        const enet_uint32 from = isCrowded ? newcomer : most->first;
        for (std::size_t step = 0; step < peers.size(); ++step) {
            ENetPeer& peer = peers[LastFreed = (LastFreed + 1) % peers.size()];
            if (HasToConfirm(peer) && peer.address.host == from) return enet_peer_reset(&peer);
        }
    }
    // When places run short for new clients, drops the oldest client that was not admitted yet.
    void KeepSpare() {
        if (Connections.size() <= Places - SparePlaces) return;
        const auto oldest = std::ranges::find_if(Connections, [](const auto& entry) { return !entry.second.Admitted; });
        if (oldest != Connections.end()) Drop(oldest->second);
    }

    static void Post(const Connection& to, MessageName name, Bytes body) {
        const Packet packet = Wrap(name, body, NetDelivery::Reliable);
        enet_peer_send(to.Peer, InOrder, packet.get());
    }
    static void Part(Connection& with, const std::string& reason = {}) {
        if (with.Leaving) return;
        if (!reason.empty()) Post(with, Goodbye, {reinterpret_cast<const std::uint8_t*>(reason.data()), reason.size()});
        enet_peer_disconnect_later(with.Peer, 0);
        with.Leaving = true;
        with.Since = Now();
    }

    // Shortens the waits before resends. Returns false when the peer still answers but accepts no more data.
    static bool Hasten(ENetPeer& peer) {
        const Milliseconds longest = peer.state == ENET_PEER_STATE_CONNECTED ? LongestWait : LongestWaitToConnect;
        std::size_t unsent = 0;
        const auto each = [&](ENetList& list, auto&& look) {
            for (auto* node = enet_list_begin(&list); node != enet_list_end(&list); node = enet_list_next(node)) {
                auto& command = *reinterpret_cast<ENetOutgoingCommand*>(node);
                unsent += command.fragmentLength;
                look(command);
            }
        };
        each(peer.sentReliableCommands, [&](ENetOutgoingCommand& command) {
            command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
            const Milliseconds due = command.sentTime + command.roundTripTimeout;
            if (static_cast<std::int32_t>(due - peer.nextTimeout) < 0) peer.nextTimeout = due;
        });
        each(peer.outgoingCommands, [](ENetOutgoingCommand&) {});
        return unsent <= UnsentData;
    }
    // Whether a connection can't go on: messages that wait for a lost one fill all the room, so it can't get in.
    static bool IsStuck(const Connection& connection) {
        return connection.Peer->totalWaitingData >= (connection.Admitted ? WaitingData : 2 * LargestRequest);
    }
    bool IsOverdue(const Connection& connection) const {
        // A peer that has stopped answering can't confirm its goodbye, so don't wait for it.
        if (connection.Leaving)
            return Now() - connection.Since > LastWords || Now() - connection.Peer->lastReceiveTime > LastWords;
        return Listens && !connection.Admitted && Now() - connection.Since > ApprovalTime;
    }
    void Drop(const Connection& connection) {
        enet_peer_disconnect_now(connection.Peer, 0);
        End(connection);
    }
    void Tend() {
        std::vector<std::uint64_t> overdue;
        for (const auto& [id, connection] : Connections)
            if (!Hasten(*connection.Peer) || IsStuck(connection) || IsOverdue(connection)) overdue.push_back(id);
        for (const std::uint64_t id : overdue) Drop(Connections.at(id));
        for (ENetPeer& peer : Peers())
            if (HasToConfirm(peer)) Hasten(peer);
        if (GivesUp()) {
            for (const auto& [id, connection] : Connections) enet_peer_disconnect_now(connection.Peer, 0);
            Connections.clear();
            Tell(HostId, {});
        }
        Count();
    }
    bool IsOver() const { return Closing && (Connections.empty() || Now() - ClosedAt > LastWords); }

    void Count() {
        const auto count = [](std::uint64_t& bytes, std::uint64_t& packets, enet_uint32& newBytes,
                              enet_uint32& newPackets) {
            bytes += newBytes + std::uint64_t{PacketHeader} * newPackets;
            packets += newPackets;
            newBytes = newPackets = 0;
        };
        count(Counted.BytesSent, Counted.PacketsSent, Host->totalSentData, Host->totalSentPackets);
        count(Counted.BytesReceived, Counted.PacketsReceived, Host->totalReceivedData, Host->totalReceivedPackets);
    }

    static Milliseconds Now() { return enet_time_get(); }

    Transport& Owner;
    std::unique_ptr<ENetHost, decltype([](ENetHost* host) { enet_host_destroy(host); })> Host;
    const bool Listens;
    const ConnectGuard Guard;
    std::map<std::uint64_t, Connection> Connections; // peers by id; a client has only one, its host
    Traffic Counted;
    Milliseconds OpenedAt = Now(), ClosedAt = 0;
    bool Closing = false;
    std::size_t LastFreed = 0; // place of the last removed client that never confirmed

    // The following members are for clients only.
    std::shared_ptr<HostLookup> Target;
    std::vector<std::uint8_t> Asked;
    Milliseconds Patience = 0; // longest time for connecting, in milliseconds
    Milliseconds AskedAt = Now() - AskAgain;
    std::uint64_t LocalId = HostId;

    static inline Link* served = nullptr; // the link that is receiving, because ENet's callback can't pass it on
};

Transport::Transport() : all(All()) { all->push_back(this); }
Transport::~Transport() { std::erase(*all, this); }

void Transport::Receive() {
    if (!link) return;
    link->Ask();
    const bool works = link->Receive();
    if (works) link->Tend();
    const bool wasOpen = IsOpen();
    if (!works || link->IsOver()) link.reset();
    if (!works && wasOpen && Failed) Failed();
}

void Transport::Flush() {
    if (link) enet_host_flush(link->Host.get());
}

void Transport::ReceiveAll() {
    for (std::size_t index = 0; index < All()->size(); ++index) (*All())[index]->Receive();
}

void Transport::FlushAll() {
    for (Transport* transport : *All()) transport->Flush();
}

void Transport::Finish(float seconds) {
    const Milliseconds start = Link::Now();
    for (Transport* transport : *All()) transport->Close();
    const auto isClosing = [](const Transport* transport) { return transport->IsClosing(); };
    while (std::ranges::any_of(*All(), isClosing) && static_cast<float>(Link::Now() - start) < seconds * 1000) {
        ReceiveAll();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    for (Transport* transport : *All()) transport->link.reset();
}

Result<> Transport::Listen(int port) {
    if (link) return Failure{"still open"};
    const ENetAddress everywhere{.host = ENET_HOST_ANY, .port = static_cast<std::uint16_t>(port)};
    link = std::make_unique<Link>(*this, &everywhere);
    if (link->Host) return {};
    link.reset();
    return Failure{fmt::format("port {} is taken", port)};
}

Result<> Transport::Connect(const std::string& host, int port, Bytes request, float seconds) {
    if (link) return Failure{"still open"};
    if (request.size() > LargestRequest) return Failure{"the request is too long"};
    link = std::make_unique<Link>(*this, nullptr);
    if (!link->Host) {
        link.reset();
        return Failure{"no socket"};
    }
    link->Target = HostLookup::Begin(host, port);
    link->Asked.assign(request.begin(), request.end());
    link->Patience = static_cast<Milliseconds>(seconds * 1000);
    return {};
}

Result<> Transport::Send(std::uint64_t to, MessageName name, Bytes body, NetDelivery delivery) {
    if (body.size() > LargestMessage) return Failure{fmt::format("{} bytes are too many", body.size())};
    const Link::Connection* receiver = link ? link->Find(to) : nullptr;
    if (!receiver) return Failure{fmt::format("{} is not connected", to)};
    const Packet packet = Wrap(name, body, delivery);
    if (enet_peer_send(receiver->Peer, ChannelOf(delivery), packet.get()) != 0) return Failure{"the line is closed"};
    return {};
}

Result<> Transport::SendToClients(MessageName name, Bytes body, NetDelivery delivery) {
    if (body.size() > LargestMessage) return Failure{fmt::format("{} bytes are too many", body.size())};
    if (!link || !link->Listens) return Failure{"nobody listens"};
    const Packet packet = Wrap(name, body, delivery); // all clients share one packet
    for (const std::uint64_t client : Clients())
        enet_peer_send(link->Find(client)->Peer, ChannelOf(delivery), packet.get());
    return {};
}

void Transport::Disconnect(std::uint64_t client, const std::string& reason) {
    if (Link::Connection* connection = link ? link->Find(client) : nullptr) Link::Part(*connection, reason);
}

void Transport::Close() {
    if (!link || link->Closing) return;
    link->Closing = true;
    link->ClosedAt = Link::Now();
    for (auto& [id, connection] : link->Connections) Link::Part(connection);
}

bool Transport::IsOpen() const { return link && !link->Closing; }
bool Transport::IsClosing() const { return link && link->Closing; }

int Transport::Port() const {
    ENetAddress own;
    return link && enet_socket_get_address(link->Host->socket, &own) == 0 ? own.port : 0;
}

std::uint64_t Transport::LocalId() const { return link ? link->LocalId : HostId; }

std::vector<std::uint64_t> Transport::Clients() const {
    std::vector<std::uint64_t> clients;
    if (link && link->Listens)
        for (const auto& [id, connection] : link->Connections)
            if (link->Find(id)) clients.push_back(id);
    return clients;
}

int Transport::RoundTripTime(std::uint64_t peer) const {
    const Link::Connection* connection = link ? link->Find(peer) : nullptr;
    return connection ? static_cast<int>(connection->Peer->roundTripTime) : 0;
}

float Transport::Silence(std::uint64_t peer) const {
    const Link::Connection* connection = link ? link->Find(peer) : nullptr;
    return connection ? static_cast<float>(Link::Now() - connection->Peer->lastReceiveTime) / 1000 : 0;
}

bool Transport::ShareAddress(std::uint64_t one, std::uint64_t other) const {
    const auto has = [this](std::uint64_t client) { return link && link->Connections.contains(client); };
    return has(one) && has(other)
           && link->Connections.at(one).Peer->address.host == link->Connections.at(other).Peer->address.host;
}

Transport::Traffic Transport::Counted() const { return link ? link->Counted : Traffic(); }

std::string Transport::LocalAddress(const std::string& probe) {
    ENetAddress outside{.host = ENET_HOST_ANY, .port = 65530}, own{};
    if (enet_address_set_host_ip(&outside, probe.c_str()) != 0) return {};
    const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    if (socket == ENET_SOCKET_NULL) return {};
    const bool found = enet_socket_connect(socket, &outside) == 0 && enet_socket_get_address(socket, &own) == 0;
    enet_socket_destroy(socket);
    char text[64];
    if (!found || own.host == ENET_HOST_ANY || enet_address_get_host_ip(&own, text, sizeof text) != 0) return {};
    return std::string_view(text).starts_with("127.") ? std::string() : text;
}
