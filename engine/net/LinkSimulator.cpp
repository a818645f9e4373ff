/*
 * Relays UDP packets between clients and a target, and loses, damages, doubles or delays them on
 * the way. Clients send to Door. Each client address gets a socket of its own toward the target,
 * so the target sees separate clients, and what arrives at that socket goes back to its client
 * through Door. Both directions pass through Send, which queues packets by arrival time, and
 * Deliver, which sends those that are due. One thread does all this and shares only Quality with
 * Change.
 */
#include "engine/net/LinkSimulator.h"

#include "engine/base/Random.h"

#include <chrono>
#include <enet/enet.h>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

using Time = std::chrono::steady_clock::time_point;

struct LinkSimulator::Relay {
    // A client, and the socket that stands for it toward the target.
    struct Visitor {
        ENetAddress Address;
        ENetSocket Socket;
    };
    struct Packet {
        ENetSocket From;
        ENetAddress To;
        std::vector<char> Bytes;
    };

    Relay(const std::string& host, int port, const LinkQuality& quality, int ownPort, const std::string& ownAddress)
        : Quality(quality),
          Chance(static_cast<int>(quality.Seed)),
          Door(Open({.host = ENET_HOST_ANY, .port = static_cast<enet_uint16>(ownPort)})) {
        Target.port = static_cast<enet_uint16>(port);
        enet_address_set_host(&Target, host.c_str());
        // Own keeps port 0, so the system picks a free port for each visitor's socket.
        enet_address_set_host_ip(&Own, ownAddress.c_str());
        Thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    }
    ~Relay() {
        // Assigning an empty thread requests a stop and joins. The sockets may be destroyed only
        // after that, because Run uses them.
        Thread = {}; // waits for the thread to end
        for (const Visitor& visitor : Visitors) enet_socket_destroy(visitor.Socket);
        enet_socket_destroy(Door);
    }

    static ENetSocket Open(const ENetAddress& own) {
        const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
        enet_socket_bind(socket, &own);
        // Without this, the loop in Take would block once a socket is empty.
        enet_socket_set_option(socket, ENET_SOCKOPT_NONBLOCK, 1);
        return socket;
    }

    void Run(const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
            // Waits at most a millisecond, so replies and due packets move on even when no client
            // sends.
            enet_socket_wait(Door, &condition, 1);
            Take(Door, [this](const ENetAddress& from) { return Packet{Enter(from), Target, {}}; });
            for (const Visitor& visitor : std::vector(Visitors))
                Take(visitor.Socket, [&](const ENetAddress&) { return Packet{Door, visitor.Address, {}}; });
            Deliver();
        }
    }

    // The address function turns the sender into a packet with its route but no bytes. Reading
    // stops at 0, when nothing waits, or at a negative error, so queued packets have at least one
    // byte.
    template <class Address> void Take(ENetSocket socket, Address address) {
        char bytes[ENET_PROTOCOL_MAXIMUM_MTU];
        ENetAddress from;
        ENetBuffer buffer{.data = bytes, .dataLength = sizeof bytes};
        for (int length; (length = enet_socket_receive(socket, &from, &buffer, 1)) > 0;) {
            Packet packet = address(from);
            packet.Bytes.assign(bytes, bytes + length);
            Send(std::move(packet));
        }
    }
    // Compares the port as well, so two clients on one machine stay apart. Visitors remain until
    // the relay is destroyed.
    ENetSocket Enter(const ENetAddress& address) {
        for (const Visitor& visitor : Visitors)
            if (visitor.Address.host == address.host && visitor.Address.port == address.port) return visitor.Socket;
        return Visitors.emplace_back(address, Open(Own)).Socket;
    }

    void Send(Packet packet) {
        // Held throughout, so one packet is treated by one quality even if Change is called
        // meanwhile.
        const std::lock_guard guard(Lock);
        if (Happens(Quality.Loss)) return;
        if (Happens(Quality.Damage))
            for (int hits = Chance.Next(1, 5); hits > 0; --hits)
                packet.Bytes[static_cast<std::size_t>(Chance.Next(static_cast<int>(packet.Bytes.size())))] =
                    static_cast<char>(Chance.Next(256));
        // Both copies carry the same damage, but each draws its own arrival time.
        if (Happens(Quality.Duplicates)) OnTheWay.emplace(Arrival(), packet);
        OnTheWay.emplace(Arrival(), std::move(packet));
    }
    bool Happens(float share) { return Chance.NextDouble() < share; }
    // In seconds: a delay of 0.1, a jitter of 0.04 and a draw of 0.5 give 0.12. With jitter, a
    // later packet can overtake an earlier one.
    Time Arrival() {
        const std::chrono::duration<double> delay(Quality.Delay + Quality.Jitter * Chance.NextDouble());
        return Time::clock::now() + std::chrono::duration_cast<Time::duration>(delay);
    }
    void Deliver() {
        // The map is sorted by time, so the first packet that is not due ends the loop.
        while (!OnTheWay.empty() && OnTheWay.begin()->first <= Time::clock::now()) {
            Packet& packet = OnTheWay.begin()->second;
            const ENetBuffer buffer{.data = packet.Bytes.data(), .dataLength = packet.Bytes.size()};
            enet_socket_send(packet.From, &packet.To, &buffer, 1);
            OnTheWay.erase(OnTheWay.begin());
        }
    }

    std::mutex Lock; // mutex for Quality
    LinkQuality Quality;
    SeededRandom Chance;
    ENetAddress Target{}, Own{};
    const ENetSocket Door;
    std::vector<Visitor> Visitors;
    std::multimap<Time, Packet> OnTheWay;
    std::jthread Thread; // must be the last member, because the thread uses the others
};

LinkSimulator::LinkSimulator(const std::string& host, int port, const LinkQuality& quality, int ownPort,
                             const std::string& ownAddress)
    : relay(std::make_unique<Relay>(host, port, quality, ownPort, ownAddress)) {}
LinkSimulator::~LinkSimulator() = default;

// Asks the socket itself, because with an ownPort of 0 the system chooses the port. Returns 0 on
// failure.
int LinkSimulator::Port() const {
    ENetAddress own;
    return enet_socket_get_address(relay->Door, &own) == 0 ? own.port : 0;
}

// Applies to packets taken from now on; queued ones keep their arrival times. A new Seed has no
// effect, since Chance was seeded at construction.
void LinkSimulator::Change(const LinkQuality& quality) {
    const std::lock_guard guard(relay->Lock);
    relay->Quality = quality;
}
