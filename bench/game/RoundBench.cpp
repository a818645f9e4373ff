#include "engine/base/Clock.h"
#include "tests/game/support/MatchBench.h"

#include <benchmark/benchmark.h>

namespace {
// A whole round with eight bots, from the countdown to the results. It must run 300 times faster than real time.
void WholeRound(benchmark::State& state) {
    double played = 0;
    std::uint32_t seed = 0;
    for (auto _ : state) {
        const double start = Clock::UnscaledTime();
        MatchBench match({.Mode = static_cast<GameModeKind>(state.range(0)), .Seed = ++seed});
        match.RunToResults();
        played += Clock::UnscaledTime() - start;
    }
    state.counters["times real time"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(WholeRound)
    ->ArgName("mode")
    ->Arg(static_cast<int>(GameModeKind::Sumo))
    ->Arg(static_cast<int>(GameModeKind::DropGrab))
    ->Unit(benchmark::kMillisecond);
} // namespace
