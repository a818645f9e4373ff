#pragma once

#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/RoundManager.h"
#include "game/net/match/NetLink.h"
#include "game/net/match/NetMatchClient.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/session/NetPeer.h"

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A match on a server and its clients, all in one process and as fast as the processor can. They exchange only bytes,
// over a simulated network with delay, where unreliable messages can get lost or change their order.
//
//     NetMatchBench net({.Mode = "race", .Clients = 3});
//     net.HangUp(0);
//     net.RunToResults();
class NetMatchBench {
public:
    struct Setup {
        std::string Mode = "sumo";
        int Clients = 2;
        int Bots = -1;        // -1: as many as the mode wants
        float Delay = 0.05f;  // seconds, one way
        float Jitter = 0.03f; // seconds that are sometimes added to the delay
        float Loss = 0.05f;   // share of the packets that get lost
        std::uint32_t Seed = 1;
        float FrameTime = 1 / 60.0f; // seconds
        bool ClientsPlay = true;     // false: nobody steers the clients' bodies
    };

    explicit NetMatchBench(const Setup& setup);
    ~NetMatchBench();
    NetMatchBench(const NetMatchBench&) = delete;
    NetMatchBench& operator=(const NetMatchBench&) = delete;

    class Device final : public NetLink {
    public:
        Device(NetMatchBench& net, std::uint64_t id) : net(&net), id(id) {}

        void Register(const std::string& name, Handler handler) override { handlers[name] = std::move(handler); }
        void Unregister(const std::string& name) override { handlers.erase(name); }
        void SendToClients(const std::string& name, const NetWriter& message, NetDelivery delivery) override;
        void SendToHost(const std::string& name, const NetWriter& message, NetDelivery delivery) override;
        std::uint64_t LocalId() const override { return id; }
        const NetPeer* Find(std::uint64_t client) const override;
        // Handles a received message. Returns false when it has no handler or could not be read.
        bool Hear(std::uint64_t sender, const std::string& name, const std::vector<std::uint8_t>& body);

        int BytesHeard = 0; // including the headers of the transport, UDP and IP

    private:
        NetMatchBench* net;
        std::uint64_t id;
        std::map<std::string, Handler> handlers;
        double lastHeard = -1; // time of the last message; messages of one frame share a packet
        friend class NetMatchBench;
    };

    struct Side {
        explicit Side(NetMatchBench& net, std::uint64_t id) : Link(net, id) {}

        Device Link;
        NorbleWorld World;
        std::unique_ptr<Match> Played;
        std::unique_ptr<NetMatchClient> Net; // only for clients, once they have received the setup
        RoundManager& Round() const { return *Played->Round(); }
        NorbleBody& Body(int seat) const { return *Played->Norbles[static_cast<std::size_t>(seat)]; }
    };

    Side Server;
    std::unique_ptr<NetMatchHost> Host;
    std::vector<std::unique_ptr<Side>> Clients;
    std::vector<NetPeer> Peers; // all connected clients
    NetMatchSetup Lineup;

    Side& Client(int number) const { return *Clients[static_cast<std::size_t>(number)]; }
    int SeatOf(int number) const { return Lineup.IndexOfClient(Client(number).Link.LocalId()); }
    void HangUp(int number); // disconnects a client without a goodbye
    void OpenHost();         // the constructor has already called it
    void Frame();
    void Run(float seconds);
    bool RunToResults(float most = 400); // waits for the server and all clients that are still connected

    double ServerSeconds = 0; // time that the server's own work has taken

    // All messages that were sent, by name.
    std::map<std::string, std::vector<std::vector<std::uint8_t>>> Recorded;

private:
    struct Message {
        double Due;
        std::uint64_t From, To;
        std::string Name;
        std::vector<std::uint8_t> Body;
    };

    void Post(std::uint64_t from, std::uint64_t to, const std::string& name, const NetWriter& message,
              NetDelivery delivery);
    void Deliver();
    void Join(Side& client, NetReader& message);
    Device* DeviceOf(std::uint64_t id);

    Setup setup;
    std::vector<Message> wire;
    // Arrival time of the latest reliable message between two devices.
    std::map<std::pair<std::uint64_t, std::uint64_t>, double> lastReliable;
};
