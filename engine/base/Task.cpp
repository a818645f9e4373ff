#include "engine/base/Task.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/StackTrace.h"
#include "engine/base/Statics.h"

#include <algorithm>

namespace Tasks {
namespace {
struct Wait {
    Tasks::Sleeper Sleeper;
    std::int64_t SinceFrame = 0;
    double Due = 0;
    bool Real = false;
    std::function<bool()> Condition;
};

std::vector<Wait> waits;          // waiting routines, in the order in which they began to wait
std::vector<Sleeper> awake;       // routines whose wait is over, which resume next
std::vector<Sleeper> forPicture;  // routines that wait until the frame is drawn
std::vector<Sleeper> withPicture; // the routines of forPicture while they are being resumed
std::vector<Handle> endedWhileRunning;
State* underWay = nullptr; // head of the list of all unfinished routines, the newest first

bool Over(std::size_t index) {
    const Wait& wait = waits[index];
    if (wait.SinceFrame >= Clock::Frame()) return false;
    if (wait.Condition) {
        // The condition is taken out of the list while it runs, because it may start routines, which makes the list
        // grow.
        auto condition = std::move(waits[index].Condition);
        bool over = false;
        try {
            over = condition();
        } catch (...) {
            Log::Exception("[Task]");
        }
        waits[index].Condition = std::move(condition);
        return over;
    }
    return (wait.Real ? Clock::UnscaledTime() : Clock::Time()) >= wait.Due;
}

void WakeAll() {
    for (std::size_t next = 0; next < awake.size(); ++next) {
        const Sleeper sleeper = std::move(awake[next]);
        sleeper.Who->Resume(sleeper.Ticket);
    }
    awake.clear();
    const auto ended = std::exchange(endedWhileRunning, {});
    for (const Handle& routine : ended) routine->End();
}

const Statics::Entry reset{&ResetStatics};
} // namespace

Handle::Handle(State* held) : state(held) {
    if (state) state->holders.fetch_add(1, std::memory_order_relaxed);
}

Handle::~Handle() {
    if (state && state->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete state;
}

State::~State() {
    if (!error || observed) return;
    try {
        std::rethrow_exception(error);
    } catch (const TaskEnded&) {
    } catch (...) {
        Log::Exception("[Task]", StackTrace::Names(stack));
    }
}

void State::Begin(std::coroutine_handle<> coroutine, Host* owner) {
    frame = coroutine;
    after = std::exchange(underWay, this);
    if (after) after->before = this;
    running = true;
    if (owner) EndWith(*owner);
}

void State::EndWith(Host& owner) {
    if (done || host) return;
    if (owner.ended) {
        End();
    } else {
        host = &owner;
        owner.routines.push_back(Handle(this));
    }
}

Sleeper State::Suspend() {
    running = false;
    if (ending) endedWhileRunning.push_back(Handle(this));
    return {Handle(this), ++ticket};
}

void State::Resume(int wanted) {
    if (!frame || wanted != ticket || running) return;
    if (ending) return End();
    running = true;
    frame.resume(); // resuming may destroy the coroutine's frame, but the caller keeps this state alive
}

void State::Finish(std::exception_ptr failure) {
    if (done) return;
    done = true;
    error = std::move(failure);
    if (error) stack = StackTrace::OfLastThrow();
    // An error needs no log entry when the routine that waited for the task has ended, as when a page was closed.
    for (const Sleeper& waiter : waiters) observed = observed || waiter.Who->Done();
    for (Sleeper& waiter : waiters) awake.push_back(std::move(waiter));
    waiters.clear();
}

std::coroutine_handle<> State::LeaveList() {
    (before ? before->after : underWay) = after;
    if (after) after->before = before;
    before = after = nullptr;
    return std::exchange(frame, nullptr);
}

void State::Returned() {
    LeaveList();
    running = false;
    if (!host) return;
    auto& siblings = host->routines;
    const auto self =
        std::find_if(siblings.begin(), siblings.end(), [this](const Handle& h) { return h.Get() == this; });
    host = nullptr;
    if (self != siblings.end()) siblings.erase(self); // the task's promise keeps this state alive
}

void State::End() {
    host = nullptr;
    if (!frame) return;
    if (running) {
        ending = true;
        return;
    }
    const Handle self(this);
    const auto gone = LeaveList();
    Finish(std::make_exception_ptr(TaskEnded()));
    gone.destroy();
}

void Host::EndTasks() {
    ended = true;
    const auto own = std::exchange(routines, {});
    for (const Handle& routine : own) routine->End();
}

void SleepUntilFrame(Sleeper sleeper) { waits.push_back({std::move(sleeper), Clock::Frame(), 0, true, nullptr}); }

void SleepUntil(Sleeper sleeper, double time, bool real) {
    waits.push_back({std::move(sleeper), Clock::Frame(), time, real, nullptr});
}

void SleepUntil(Sleeper sleeper, std::function<bool()> condition) {
    waits.push_back({std::move(sleeper), Clock::Frame(), 0, true, std::move(condition)});
}

void SleepUntilPicture(Sleeper sleeper) { forPicture.push_back(std::move(sleeper)); }

void Run() {
    WakeAll();
    // Ignore waits that begin meanwhile: they last until the next frame at least.
    const std::size_t count = waits.size();
    for (std::size_t index = 0; index < count; ++index) {
        if (!waits[index].Sleeper.Who || !Over(index)) continue;
        const Sleeper sleeper = std::exchange(waits[index].Sleeper, {});
        sleeper.Who->Resume(sleeper.Ticket);
        WakeAll();
    }
    std::erase_if(waits, [](const Wait& wait) { return !wait.Sleeper.Who || wait.Sleeper.Who->Done(); });
}

void RunAfterPicture() {
    std::swap(forPicture, withPicture);
    for (const Sleeper& sleeper : withPicture) {
        sleeper.Who->Resume(sleeper.Ticket);
        WakeAll();
    }
    withPicture.clear();
}

void ResetStatics() {
    // Also ends routines whose answer never comes: routine and answer would keep each other alive forever.
    std::vector<Handle> routines;
    for (State* routine = underWay; routine; routine = routine->after) routines.push_back(Handle(routine));
    for (const Handle& routine : routines) routine->End();
    waits.clear();
    forPicture.clear();
    awake.clear();
    endedWhileRunning.clear();
}
} // namespace Tasks

Seconds::Seconds(float seconds) : due(Clock::Time() + seconds) {}
RealSeconds::RealSeconds(float seconds) : due(Clock::UnscaledTime() + seconds) {}

Task<> Delay(float realSeconds) { co_await RealSeconds(realSeconds); }
