// How much pending web requests slow down the game's frames.
#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "game/backend/rest/ApiClient.h"
#include "tools/apiserver/ApiServer.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <thread>

namespace {
constexpr int Requests = 30, Frames = 1000;
constexpr double Delay = 0.05; // seconds until the server answers a request
constexpr auto FrameTime = std::chrono::microseconds(16'667);

struct Traveller {
    Task<ApiResult> Answer;

    // Sends the next request as soon as the last one is answered.
    void Step() {
        if (Answer.Handle() && !Answer.Done()) return;
        Answer = ApiClient::PostAsync("/api/auth/login", R"({"username":"deniz","password":"jelly123"})", "token");
    }
};

// The main thread's work in a thousand frames with thirty pending requests. Reports the median in milliseconds.
void ThirtyRequestsUnderWay(benchmark::State& state) {
    ApiServer server;
    server.Fail({.Kind = ApiTrouble::Late, .Delay = Delay, .Count = 0});
    ApiClient::Configure(server.Address(), false);
    for (auto _ : state) {
        std::vector<Traveller> travellers(Requests);
        std::vector<double> times;
        for (int frame = 0; frame < Frames; ++frame) {
            std::this_thread::sleep_for(FrameTime);
            Clock::Advance();
            const auto begin = std::chrono::steady_clock::now();
            MainThread::RunPosted();
            Tasks::Run();
            for (Traveller& one : travellers) one.Step();
            times.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
        }
        std::ranges::sort(times);
        state.counters["middle_ms"] = times[Frames / 2];
        state.counters["95%_ms"] = times[Frames * 95 / 100];
        state.counters["longest_ms"] = times.back();
    }
    Statics::ResetAll();
}
BENCHMARK(ThirtyRequestsUnderWay)->Iterations(1)->Unit(benchmark::kMillisecond);
} // namespace
