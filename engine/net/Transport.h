#pragma once

#include "engine/base/Result.h"
#include "engine/net/MessageName.h"
#include "engine/net/NetDelivery.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Sends messages between copies of the game, over UDP. One copy listens, either as a player or as a mere server. The
// others connect to it and exchange messages with it alone.
//
//     Transport server;
//     server.Approve = [&](std::uint64_t, Transport::Bytes request) -> Result<> {
//         if (seats.empty()) return Failure{"full"}; // the other side gets to read that
//         return {};
//     };
//     server.Received = [&](std::uint64_t from, MessageName name, Transport::Bytes body) { ... };
//     if (const Result<> listening = server.Listen(7777); !listening) Log::Warning(listening.Error());
//
// All callbacks run on the main thread, in Receive and Flush. The frame loop calls these for all transports: messages
// that have arrived are handled before a frame's updates, and new ones are sent right after them.
class Transport {
public:
    using Bytes = std::span<const std::uint8_t>;

    static constexpr std::uint64_t HostId = 0;            // the id of the listening side
    static constexpr std::size_t LargestRequest = 4096;   // largest request to join, in bytes
    static constexpr std::size_t LargestMessage = 65'536; // largest message, in bytes

    Transport();
    ~Transport(); // closes the socket without a goodbye to the peers; Close says one
    Transport(const Transport&) = delete;
    Transport& operator=(const Transport&) = delete;

    // Called on the listening side for each request to join. Returns success, or a reason that is sent to the refused
    // client. Without this function, everyone may join.
    std::function<Result<>(std::uint64_t client, Bytes request)> Approve;
    // On the listening side: a client was admitted. On the client's side: the host admitted it.
    std::function<void(std::uint64_t peer)> Connected;
    // A connection has ended or could not be made. An empty reason means that it was lost, or that the other side left.
    std::function<void(std::uint64_t peer, const std::string& reason)> Disconnected;
    std::function<void(std::uint64_t from, MessageName name, Bytes body)> Received;
    // The system closed the socket, as phones do to a sleeping game. The transport is closed by then.
    std::function<void()> Failed;

    // Listens on every network of this device. Port 0 uses any free port.
    Result<> Listen(int port);
    // Connects to a host name or address. Connected or Disconnected reports the outcome within this many seconds.
    Result<> Connect(const std::string& host, int port, Bytes request, float seconds = 10);

    // Sends a message to one peer, or to every client. The body is copied. Fails when no peer with this id is
    // connected, or when the message is too large.
    Result<> Send(std::uint64_t to, MessageName name, Bytes body, NetDelivery delivery);
    Result<> SendToClients(MessageName name, Bytes body, NetDelivery delivery);

    // Ends the connection after the client has received everything sent before. Disconnected is called then.
    void Disconnect(std::uint64_t client, const std::string& reason);
    // Stops receiving and says goodbye. Messages sent before still leave, so the socket closes some frames later.
    void Close();

    bool IsOpen() const;           // true while it listens, connects or is connected
    bool IsClosing() const;        // true while it is still saying goodbye
    int Port() const;              // the UDP port of this side
    std::uint64_t LocalId() const; // this side's id; no two clients ever get the same one
    std::vector<std::uint64_t> Clients() const;
    int RoundTripTime(std::uint64_t peer) const; // time to a peer and back in milliseconds; 0 if not connected
    float Silence(std::uint64_t peer) const; // seconds since the peer last answered; normally it answers twice a second
    // Whether two clients have the same address, like those behind one router. One of them may still wait for approval.
    bool ShareAddress(std::uint64_t one, std::uint64_t other) const;

    // Traffic since the transport was opened, including the UDP and IP headers of each packet.
    struct Traffic {
        std::uint64_t BytesSent = 0, BytesReceived = 0, PacketsSent = 0, PacketsReceived = 0;
    };
    Traffic Counted() const;

    void Receive();
    void Flush();

    // Receive and send the messages of all transports. Called by the frame loop.
    static void ReceiveAll();
    static void FlushAll();
    // Called at the end of the program. Goodbyes and last messages get this many seconds.
    static void Finish(float seconds);

    // This device's address in the local network; empty without one. The probe address only serves to find the
    // interface that leads outside: nothing is sent to it.
    static std::string LocalAddress(const std::string& probe);

private:
    struct Link;
    std::unique_ptr<Link> link;
    std::uint64_t lastClient = HostId;
    const std::shared_ptr<std::vector<Transport*>> all; // the list of all transports, which they share
};
