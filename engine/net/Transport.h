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

// Messages between copies of the game, over UDP. One of them listens, as a player among others or only as their
// server; the others connect to it and talk with it alone.
//
//     Transport server;
//     server.Approve = [&](std::uint64_t, Transport::Bytes request) -> Result<> {
//         if (seats.empty()) return Failure{"full"}; // the other side gets to read that
//         return {};
//     };
//     server.Received = [&](std::uint64_t from, MessageName name, Transport::Bytes body) { ... };
//     if (const Result<> listening = server.Listen(7777); !listening) Log::Warning(listening.Error());
//
// Everything happens on the main thread, in Receive and Flush. The frame loop calls them for all transports: what
// arrived is there before a frame's updates, and what these send leaves right after them.
class Transport {
public:
    using Bytes = std::span<const std::uint8_t>;

    static constexpr std::uint64_t HostId = 0;            // whoever listens
    static constexpr std::size_t LargestRequest = 4096;   // bytes
    static constexpr std::size_t LargestMessage = 65'536; // bytes

    Transport();
    ~Transport(); // says no goodbye: see Close
    Transport(const Transport&) = delete;
    Transport& operator=(const Transport&) = delete;

    // The one who listens decides on each request: yes, or a reason that the refused side gets. None: all may come.
    std::function<Result<>(std::uint64_t client, Bytes request)> Approve;
    // Somebody was admitted. Whoever connects hears of the host.
    std::function<void(std::uint64_t peer)> Connected;
    // A connection ended, or did not come about. Without a reason it was lost, or the other side simply left.
    std::function<void(std::uint64_t peer, const std::string& reason)> Disconnected;
    std::function<void(std::uint64_t from, MessageName name, Bytes body)> Received;
    // The system took the socket away, as phones do to a game that sleeps. The transport is closed then.
    std::function<void()> Failed;

    // On every network of this device. Port 0 takes any free one.
    Result<> Listen(int port);
    // By name or address. Connected or Disconnected tell how it went, after so many seconds at the latest.
    Result<> Connect(const std::string& host, int port, Bytes request, float seconds = 10);

    // To one, or to every client. The body is copied. Fails when nobody of that number is connected, or when the
    // message is too large.
    Result<> Send(std::uint64_t to, MessageName name, Bytes body, NetDelivery delivery);
    Result<> SendToClients(MessageName name, Bytes body, NetDelivery delivery);

    // After all that was sent to him before. Disconnected follows.
    void Disconnect(std::uint64_t client, const std::string& reason);
    // Hears nothing more and says goodbye. What was sent before still leaves: the socket closes some frames later.
    void Close();

    bool IsOpen() const;           // listens, connects or is connected
    bool IsClosing() const;        // still says goodbye
    int Port() const;              // of this side
    std::uint64_t LocalId() const; // never given to two clients
    std::vector<std::uint64_t> Clients() const;
    int RoundTripTime(std::uint64_t peer) const; // milliseconds; 0 when nobody of that number is connected
    float Silence(std::uint64_t peer) const;     // seconds since he last answered, which he does twice a second
    // Whether two clients have one address, as those behind the same router do. One of them may still be asking.
    bool ShareAddress(std::uint64_t one, std::uint64_t other) const;

    // Since it was opened, with what UDP and IP add to each packet.
    struct Traffic {
        std::uint64_t BytesSent = 0, BytesReceived = 0, PacketsSent = 0, PacketsReceived = 0;
    };
    Traffic Counted() const;

    void Receive();
    void Flush();

    // The frame loop's part.
    static void ReceiveAll();
    static void FlushAll();
    // The program ends: goodbyes and last messages get this long.
    static void Finish(float seconds);

    // This device's address in the local network, as others there reach it; empty without one. The probed address
    // only tells which way leads outside: nothing is sent there.
    static std::string LocalAddress(const std::string& probe);

private:
    struct Link;
    std::unique_ptr<Link> link;
    std::uint64_t lastClient = HostId;
    const std::shared_ptr<std::vector<Transport*>> all; // lives as long as the last of them
};
