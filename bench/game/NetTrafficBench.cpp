#include "engine/base/Clock.h"
#include "tests/game/support/NetMatchBench.h"

#include <benchmark/benchmark.h>

namespace {
constexpr const char* Modes[] = {"sumo", "drops", "race", "hotpotato", "koth", "hexfall", "soccer"};

// Eight players on a server that runs at 30 frames per second. Limits: each player may receive 5 kB/s (6 in HexFall)
// and send 4 kB/s, and the server may use 3 % of a core.
void MatchOfEight(benchmark::State& state) {
    const char* mode = Modes[state.range(0)];
    double seconds = 0, heard = 0, said = 0, worked = 0;
    for (auto _ : state) {
        const double start = Clock::UnscaledTime();
        NetMatchBench net({.Mode = mode, .Clients = 8, .Loss = 0, .FrameTime = 1 / 30.0f});
        net.RunToResults();
        seconds += Clock::UnscaledTime() - start;
        heard += net.Client(0).Link.BytesHeard;
        said += net.Server.Link.BytesHeard / 8.0;
        worked += net.ServerSeconds;
    }
    state.SetLabel(mode);
    state.counters["kB/s down"] = heard / seconds / 1000;
    state.counters["kB/s up"] = said / seconds / 1000;
    state.counters["% of a core"] = 100 * worked / seconds;
}
BENCHMARK(MatchOfEight)->DenseRange(0, 6)->Unit(benchmark::kMillisecond)->Iterations(3);
} // namespace
