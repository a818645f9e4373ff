// What requests cost the frames in which they travel.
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
constexpr double Delay = 0.05; // seconds that the server takes for each
constexpr auto FrameTime = std::chrono::microseconds(16'667);

struct Traveller {
    Task<ApiResult> Answer;

    // As soon as an answer is there, the next request sets out.
    void Step() {
        if (Answer.Handle() && !Answer.Done()) return;
        Answer = ApiClient::PostAsync("/api/auth/login", R"({"username":"deniz","password":"jelly123"})", "token");
    }
};

// The main thread's part of a thousand frames with thirty requests under way; in milliseconds, the middle one counts.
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
