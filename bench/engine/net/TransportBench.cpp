/*
 * Plays the traffic of a match in real time between one server and eight players on the local
 * machine, with a simulated link between them that delays and loses packets. Table connects
 * everyone in its constructor, and MatchTraffic then calls Frame for the wanted number of seconds.
 * Tell writes the time of sending into each message, and Hear subtracts it on arrival, which works
 * because both ends share one process and one clock. The totals in Table become rates per player
 * and percentages at the end.
 */
#include "engine/net/LinkSimulator.h"
#include "engine/net/Transport.h"

#include <algorithm>
#include <array>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstring>
#include <thread>

namespace {
using Wall = std::chrono::steady_clock;

constexpr int Players = 8, FrameRate = 30;                                        // the server's frames per second
// With snapshots in every 2nd frame, round states in every 4th and events in every 10th, a player
// is sent 148 * 15 + 70 * 7.5 + 10 * 3 = 2775 bytes of content a second, and sends 5 * 60 = 300.
constexpr std::size_t Snapshot = 148, RoundState = 70, GameEvent = 10, Input = 5; // message sizes of a match, bytes

double Seconds(Wall::duration duration) { return std::chrono::duration<double>(duration).count(); }

// A server and eight players that exchange the same amount of data as in a match.
struct Table {
    // Returns only when all eight players are connected. The callbacks keep a pointer to this
    // table, so it must stay where it was built.
    explicit Table(const LinkQuality& quality) {
        (void)Server.Listen(0);
        // Port 0 lets the system choose a free port, so the link can be made only after Listen.
        // Players connect to the link's port, not the server's, or they would bypass the delay and
        // loss.
        line.emplace("127.0.0.1", Server.Port(), quality);
        for (Transport& player : All) {
            player.Received = [this](std::uint64_t, MessageName name, Transport::Bytes body) { Hear(name, body); };
            player.Disconnected = [this](std::uint64_t, const std::string&) { ++Lost; };
            (void)player.Connect("127.0.0.1", line->Port(), {});
        }
        while (Server.Clients().size() < Players) Frame();
        // Forgets what arrived while the players were still connecting. The matching counts of
        // sent messages are cleared by MatchTraffic.
        Snapshots = Events = 0;
        Delays.clear();
    }

    void Frame() {
        const auto start = Wall::now();
        Server.Receive();
        // The count goes up in this first test, and the two below use the same number. In frame 20
        // all three messages go out.
        if (++frame % 2 == 0) Tell("snap", Snapshot, NetDelivery::UnreliableSequenced);
        if (frame % 4 == 0) Tell("round", RoundState, NetDelivery::ReliableFragmented);
        if (frame % 10 == 0) Tell("event", GameEvent, NetDelivery::Reliable);
        Server.Flush();
        // Covers the server's work only; the players' work and the sleeping come after it.
        Busy += Wall::now() - start;
        for (int half = 0; half < 2; ++half) { // players run at 60 frames per second
            // Wakes 16666 and 33333 microseconds after the start of the frame. Fixed points in
            // time keep the work done in between from lengthening the frame. An event sent at the
            // start therefore shows a delay of about 17 ms even on a perfect link.
            std::this_thread::sleep_until(start + std::chrono::microseconds((half + 1) * 500'000 / FrameRate));
            for (Transport& player : All) {
                player.Receive();
                (void)player.Send(Transport::HostId, "input", std::array<std::uint8_t, Input>(),
                                  NetDelivery::UnreliableSequenced);
                player.Flush();
            }
        }
    }
    void Tell(MessageName name, std::size_t size, NetDelivery delivery) {
        std::vector<std::uint8_t> body(size);
        const float now = static_cast<float>(Seconds(Wall::now() - begin));
        std::memcpy(body.data(), &now, sizeof now);
        (void)Server.SendToClients(name, body, delivery);
        // Counts a broadcast once, not once per player, so the percentages later divide by
        // Players.
        Sent += name == "event";
        SentSnapshots += name == "snap";
    }
    void Hear(MessageName name, Transport::Bytes body) {
        Snapshots += name == "snap";
        if (name != "event") return;
        ++Events;
        float sent;
        std::memcpy(&sent, body.data(), sizeof sent);
        Delays.push_back(static_cast<float>(Seconds(Wall::now() - begin)) - sent);
    }

    Transport Server;
    std::array<Transport, Players> All;
    int Snapshots = 0, SentSnapshots = 0, Events = 0, Sent = 0, Lost = 0;
    std::vector<float> Delays; // seconds
    Wall::duration Busy{};

private:
    std::optional<LinkSimulator> line;
    // Set before the constructor's body runs, because the frames in there already stamp messages.
    const Wall::time_point begin = Wall::now();
    int frame = 0;
};

// Arguments: delay in milliseconds and loss in per cent, both for each direction, and seconds of play.
void MatchTraffic(benchmark::State& state) {
    const auto seconds = static_cast<int>(state.range(2));
    for (auto _ : state) {
        Table table(
            {.Delay = static_cast<float>(state.range(0)) / 1000, .Loss = static_cast<float>(state.range(1)) / 100});
        // The traffic counters keep running from the start, so the difference leaves out the bytes
        // spent on connecting.
        const Transport::Traffic before = table.Server.Counted();
        table.Busy = {};
        table.Sent = table.SentSnapshots = 0;
        const auto start = Wall::now();
        for (int frame = 0; frame < seconds * FrameRate; ++frame) table.Frame();
        const double passed = Seconds(Wall::now() - start);
        const Transport::Traffic after = table.Server.Counted();
        const auto each = [&](std::uint64_t to, std::uint64_t from) {
            return static_cast<double>(to - from) / Players / passed;
        };
        state.counters["down_B/s"] = each(after.BytesSent, before.BytesSent);
        state.counters["up_B/s"] = each(after.BytesReceived, before.BytesReceived);
        state.counters["server_%"] = 100 * Seconds(table.Busy) / passed;
        // In 10 seconds, 300 frames send 150 snapshots, so 150 * 8 = 1200 arrivals make 100%.
        // Messages still on their way when the loop ends count as not arrived.
        state.counters["snapshots_%"] = 100.0 * table.Snapshots / table.SentSnapshots / Players;
        state.counters["events_%"] = 100.0 * table.Events / table.Sent / Players;
        std::ranges::sort(table.Delays);
        // Picks a value by its rank, so the delays must be sorted and not empty. Of 240 delays,
        // 0.95 * 239 = 227.05 selects index 227.
        const auto within = [&](double share) {
            return 1000 * table.Delays[static_cast<std::size_t>(share * static_cast<double>(table.Delays.size() - 1))];
        };
        state.counters["95%_ms"] = within(0.95);
        state.counters["99%_ms"] = within(0.99);
        state.counters["lost_players"] = table.Lost;
    }
}
// One iteration is a whole match lasting the given seconds, and a further one would overwrite the
// counters.
BENCHMARK(MatchTraffic)
    ->Args({0, 0, 10})
    ->Args({50, 5, 20})
    ->Args({50, 25, 20})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
} // namespace
