#include "game/diagnostics/LaunchRunner.h"

#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/ads/AdService.h"
#include "game/diagnostics/Analytics.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomSession.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

namespace {
// Times in seconds. FactsLast: time between two updates of the crash reporter's facts.
constexpr float LongestStep = 0.1f; // limits the time step after a long frame or a return from the background
constexpr float FactsLast = 5, CrashTestDelay = 3;

Ref<LaunchRunner> instance;
const Statics::Entry reset{[] { instance = nullptr; }};

void Crash() { throw std::logic_error("Quorbel crash test (-crashtest)"); }
} // namespace

void LaunchRunner::Ensure(SceneObject& parent, std::function<bool()> isInMenu) {
    if (!instance) instance = SceneObject::Create("LaunchRunner", &parent).Add<LaunchRunner>(std::move(isInMenu));
}

LaunchRunner::LaunchRunner(std::function<bool()> answer)
    : isInMenu(std::move(answer)), crashTest(CommandLine::Has("-crashtest") ? CrashTestDelay : 0.0f) {
    for (Event<>* const end : {&Lifecycle::Paused, &Lifecycle::Quitting}) end->Add(Ref(*this), &Analytics::Flush);
}

void LaunchRunner::Update() {
    const float seconds = std::min(Clock::UnscaledDelta(), LongestStep);
    Analytics::Tick(seconds);
    CrashReporter::Tick(seconds);
    AdService::Tick(seconds);
    RoomInvites::Tick(seconds, isInMenu());
    RoomSession::Tick();
    factsAge += seconds;
    if (factsAge > FactsLast) {
        factsAge = 0;
        CrashReporter::RefreshFacts();
    }
    ThrowWhenTested(seconds);
}

// Crash tests: "-crashtest" throws within a frame, and the game continues. "-crashtest thread" throws on another
// thread, and the program ends.
void LaunchRunner::ThrowWhenTested(float seconds) {
    if (crashTest <= 0) return;
    crashTest -= seconds;
    if (crashTest > 0) return;
    Log::Info("[Quorbel] -crashtest: test istisnası fırlatılıyor.");
    if (CommandLine::Value("-crashtest") == "thread") std::thread(&Crash).join();
    Crash();
}
