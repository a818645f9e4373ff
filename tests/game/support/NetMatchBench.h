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

// A server's match and the players who follow it, all in one process and as fast as the processor can. Only bytes go
// between them, as late as wanted: what may come out of order does, what may get lost is lost now and then.
//
//     NetMatchBench net({.Mode = "race", .Clients = 3});
//     net.HangUp(0);
//     net.RunToResults();
class NetMatchBench {
public:
    struct Setup {
        std::string Mode = "sumo";
        int Clients = 2;
        int Bots = -1;        // as many as the mode wants
        float Delay = 0.05f;  // seconds, one way
        float Jitter = 0.03f; // seconds on top, now and then
        float Loss = 0.05f;   // share of what may get lost
        std::uint32_t Seed = 1;
        float FrameTime = 1 / 60.0f; // seconds
        bool ClientsPlay = true;     // else nobody steers for them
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
        // False when there is no handler, or it refused the message.
        bool Hear(std::uint64_t sender, const std::string& name, const std::vector<std::uint8_t>& body);

        int BytesHeard = 0; // with what the transport, UDP and IP add to them

    private:
        NetMatchBench* net;
        std::uint64_t id;
        std::map<std::string, Handler> handlers;
        double lastHeard = -1; // what leaves in one frame shares a packet
        friend class NetMatchBench;
    };

    struct Side {
        explicit Side(NetMatchBench& net, std::uint64_t id) : Link(net, id) {}

        Device Link;
        NorbleWorld World;
        std::unique_ptr<Match> Played;
        std::unique_ptr<NetMatchClient> Net; // of clients, once they got the setup
        RoundManager& Round() const { return *Played->Round(); }
        NorbleBody& Body(int seat) const { return *Played->Norbles[static_cast<std::size_t>(seat)]; }
    };

    Side Server;
    std::unique_ptr<NetMatchHost> Host;
    std::vector<std::unique_ptr<Side>> Clients;
    std::vector<NetPeer> Peers; // who is connected
    NetMatchSetup Lineup;

    Side& Client(int number) const { return *Clients[static_cast<std::size_t>(number)]; }
    int SeatOf(int number) const { return Lineup.IndexOfClient(Client(number).Link.LocalId()); }
    void HangUp(int number); // without a word
    void OpenHost();         // once the island stands; the constructor has done it
    void Frame();
    void Run(float seconds);
    bool RunToResults(float most = 400); // of all who are still there

    double ServerSeconds = 0; // that its processor worked

    // What went over the wire, by name.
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
    std::map<std::pair<std::uint64_t, std::uint64_t>, double> lastReliable; // when the last one arrives
};
