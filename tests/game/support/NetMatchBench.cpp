/*
 * Plays a networked match with a server and several clients in one process, over a simulated wire
 * with delay, jitter and loss. Sending ends in Post, which books the traffic and queues the
 * message by its due time; Deliver later passes it to the handler registered for its name. A
 * client builds its match when the setup message reaches it. All sides share one clock, one scene
 * and one source of random numbers, so the order within a frame matters.
 */
#include "tests/game/support/NetMatchBench.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/net/match/NetLineup.h"
#include "game/player/ModeCatalog.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>

namespace {
constexpr std::size_t MostRecorded = 400;                   // messages kept for each name
constexpr int PacketHeader = 28 + 4, MessageHeader = 8 + 2; // bytes

void Open(NetMatchBench::Side& side, const NetMatchSetup& lineup, bool hosting) {
    // Every side seeds with the number from the lineup right before building, so that all of them
    // draw the same random numbers for the match.
    Random::Seed(static_cast<std::uint32_t>(lineup.Seed));
    side.Played = std::make_unique<Match>(NetLineup::Playable(ModeCatalog::Find(lineup.ModeId)).Kind, side.World);
    side.Played->Game()->Replica = !hosting;
    NetLineup::Spawn(*side.Played, lineup, side.Link, hosting);
    // The round has to know that it is a replica before Begin starts it.
    side.Played->MakeRound().Replica = !hosting;
    side.Played->Begin(nullptr, nullptr);
}
} // namespace

void NetMatchBench::Device::SendToClients(const std::string& name, const NetWriter& message, NetDelivery delivery) {
    for (const NetPeer& peer : net->Peers) net->Post(id, peer.ClientId, name, message, delivery);
}
void NetMatchBench::Device::SendToHost(const std::string& name, const NetWriter& message, NetDelivery delivery) {
    // A client that has hung up is no longer among the peers, so its messages go nowhere.
    if (Find(id)) net->Post(id, 0, name, message, delivery);
}
const NetPeer* NetMatchBench::Device::Find(std::uint64_t client) const {
    const auto peer = std::ranges::find(net->Peers, client, &NetPeer::ClientId);
    return peer != net->Peers.end() ? &*peer : nullptr;
}

bool NetMatchBench::Device::Hear(std::uint64_t sender, const std::string& name, const std::vector<std::uint8_t>& body) {
    const auto handler = handlers.find(name);
    if (handler == handlers.end()) return false;
    const Handler call = handler->second; // copied, because the handler may replace itself
    NetReader reader(body);
    try {
        call(sender, reader);
    } catch (const NetReadError&) { // the real session ignores such messages too
        return false;
    }
    return true;
}

// The server's id is 0, which no client has, so no seat belongs to it.
NetMatchBench::NetMatchBench(const Setup& wanted) : Server(*this, 0), setup(wanted) {
    Random::Seed(setup.Seed);
    for (int number = 1; number <= setup.Clients; ++number) {
        const auto id = static_cast<std::uint64_t>(number);
        Peers.push_back({.ClientId = id, .Name = fmt::format("Player {}", number), .Style = "jelly", .Level = number});
        Side& client = *Clients.emplace_back(std::make_unique<Side>(*this, id));
        // The reference stays valid while Clients grows, because each Side lives on the heap and
        // only its pointer moves.
        client.Link.Register(NetProtocol::Setup, [&](std::uint64_t, NetReader& message) { Join(client, message); });
    }
    Lineup = NetLineup::Build(*ModeCatalog::Find(setup.Mode), static_cast<int>(setup.Seed), setup.Bots, Peers, true);
    Lineup.Generation = 1;
    OpenHost();
}

NetMatchBench::~NetMatchBench() {
    // The network halves refer to the matches, so they go before them.
    for (const auto& client : Clients) client->Net.reset();
    Host.reset();
    for (const auto& client : Clients) client->Played.reset();
    Server.Played.reset();
    Scene::EndFrame();
    // The clock is global: slow motion left over from this match would carry into the next test.
    Clock::SetScale(1);
}

void NetMatchBench::OpenHost() {
    // The old host has to go before Open replaces the match it refers to. Join does the same for a
    // client.
    Host.reset();
    Open(Server, Lineup, true);
    Host = std::make_unique<NetMatchHost>(Lineup, *Server.Played, Server.World, Server.Link);
}

void NetMatchBench::Join(Side& client, NetReader& message) {
    const auto lineup = NetRecord::Read<NetMatchSetup>(message);
    client.Net.reset();
    Open(client, lineup, false);
    client.Net = std::make_unique<NetMatchClient>(lineup, *client.Played, client.World, client.Link);
    // A bot steers the client's own body in place of a person, so that the client has inputs to
    // send.
    if (NorbleBody* player = client.Played->Player(); player && setup.ClientsPlay)
        client.Played->Bots.push_back(client.Played->MakeBot(*player, 0.85f));
}

void NetMatchBench::HangUp(int number) {
    // Only the peer entry goes. The Side stays, but Frame skips it and messages to or from it are
    // dropped.
    std::erase_if(Peers, [&](const NetPeer& peer) { return peer.ClientId == Client(number).Link.LocalId(); });
}

NetMatchBench::Device* NetMatchBench::DeviceOf(std::uint64_t id) {
    if (id == 0) return &Server.Link;
    // Client ids start at 1, so id 1 is found at index 0. Looking for the peer first also keeps
    // unknown ids from becoming an index.
    return Server.Link.Find(id) ? &Clients[static_cast<std::size_t>(id - 1)]->Link : nullptr;
}

void NetMatchBench::Post(std::uint64_t from, std::uint64_t to, const std::string& name, const NetWriter& message,
                         NetDelivery delivery) {
    if (Device* device = DeviceOf(to)) {
        // Differs for each sender, so that two senders never share a packet.
        const double now = Clock::UnscaledTime() + static_cast<double>(from) * 1e6;
        // Messages from one sender in the same frame count as one packet: two with 20 bytes each
        // cost 32 + 2 * (10 + 20) = 92 bytes. The traffic is booked before the loss is decided, so
        // lost messages count too.
        if (std::exchange(device->lastHeard, now) != now) device->BytesHeard += PacketHeader;
        device->BytesHeard += MessageHeader + message.Length();
    }
    auto& known = Recorded[name];
    if (known.size() < MostRecorded) known.push_back(message.ToArray());
    const bool mayGetLost = delivery == NetDelivery::Unreliable || delivery == NetDelivery::UnreliableSequenced;
    if (mayGetLost && Random::Chance(setup.Loss)) return;
    // About one message in five gets the jitter on top, so unreliable messages can overtake each
    // other.
    double due = Clock::UnscaledTime() + setup.Delay + (Random::Chance(0.2f) ? setup.Jitter : 0);
    if (!mayGetLost) {
        if (Random::Chance(setup.Loss)) due += 0.2; // resending takes time
        // Keeps reliable messages between the same two devices in order: if the previous one is
        // due at 1.30 and this one would be at 1.15, it also waits until 1.30.
        due = lastReliable[{from, to}] = std::max(due, lastReliable[{from, to}]);
    }
    // Goes behind messages with the same due time, which preserves the order of posting for such
    // ties.
    const auto place = std::ranges::upper_bound(wire, due, {}, &Message::Due);
    wire.insert(place, {due, from, to, name, message.ToArray()});
}

void NetMatchBench::Deliver() {
    std::vector<Message> due;
    while (!wire.empty() && wire.front().Due <= Clock::UnscaledTime()) {
        // Taken off the wire before any handler runs, because handlers may post and so change the
        // wire. A reply therefore waits for the next frame, even without delay.
        due.push_back(std::move(wire.front()));
        wire.erase(wire.begin());
    }
    for (const Message& message : due) {
        // Looked up again on arrival, since the client may have hung up while the message was on
        // its way.
        Device* device = DeviceOf(message.To);
        if (!device) continue;
        device->Hear(message.From, message.Name, message.Body);
    }
}

void NetMatchBench::Frame() {
    Clock::Advance(setup.FrameTime);
    Deliver();
    const float dt = std::min(Clock::Delta(), 0.05f), unscaledDt = std::min(Clock::UnscaledDelta(), 0.1f);
    const auto began = std::chrono::steady_clock::now();
    // Inputs that have just been delivered have to be applied before the tick to count in this
    // frame. The time measured covers the server's work only.
    Host->ApplyInputs(dt);
    Server.Played->Tick(dt, unscaledDt);
    Host->Tick(dt);
    ServerSeconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    const float scale = Clock::Scale(); // only the server's slow motion counts; clients change the scale below
    for (const auto& client : Clients) {
        // Skips clients that haven't received their setup yet and those that have hung up.
        if (!client->Net || !Server.Link.Find(client->Link.LocalId())) continue;
        for (const auto& bot : client->Played->Bots) bot->Drive(dt);
        client->Net->Tick(dt);
        client->Round().Tick(dt, unscaledDt);
    }
    Clock::SetScale(scale);
    Scene::Step();
    Scene::EndFrame();
}

void NetMatchBench::Run(float seconds) {
    for (float passed = 0; passed < seconds - setup.FrameTime / 2; passed += setup.FrameTime) Frame();
}

bool NetMatchBench::RunToResults(float most) {
    const auto isOver = [this](const auto& client) {
        // A client that has hung up counts as done, or the wait could never succeed. One without a
        // network half is not done.
        return !Server.Link.Find(client->Link.LocalId())
               || (client->Net && client->Round().Phase() == RoundPhase::Results);
    };
    for (float passed = 0; passed < most; passed += setup.FrameTime) {
        if (Server.Round().Phase() == RoundPhase::Results && std::ranges::all_of(Clients, isOver)) return true;
        Frame();
    }
    return false;
}
