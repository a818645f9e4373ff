#pragma once

#include <atomic>
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

// Task is the coroutine type for routines that last several frames and for answers from servers or other threads.
//
//     Task<> PodiumStage::Fireworks() {
//         co_await Seconds(0.5f);
//         while (Showing()) {
//             Burst();
//             co_await NextFrame();
//         }
//     }
//
// The part before the first wait runs at once, the rest on the main thread between Update and LateUpdate. A coroutine
// that is a member of a component, or has a component as its first parameter, ends when that component is destroyed. An
// exception is passed on to the code that awaits the task; when there is none, it is logged.

// Thrown to code that awaits a task when the task's host was destroyed before it finished.
struct TaskEnded : std::runtime_error {
    TaskEnded() : std::runtime_error("the routine's host is gone") {}
};

namespace Tasks {
class State;

// A reference-counted pointer to a task's state.
class Handle {
public:
    Handle() = default;
    explicit Handle(State* state);
    Handle(const Handle& other) : Handle(other.state) {}
    Handle(Handle&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    Handle& operator=(Handle other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~Handle();
    State* Get() const { return state; }
    State* operator->() const { return state; }
    explicit operator bool() const { return state != nullptr; }

private:
    State* state = nullptr;
};

// A waiting routine, with the number of its current wait: an outdated number does not wake it.
struct Sleeper {
    Handle Who;
    int Ticket = 0;
};

// Base class of objects that end their coroutines when they are destroyed. Every component is one.
class Host {
public:
    Host() = default;
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

protected:
    ~Host() { EndTasks(); }
    void EndTasks();

private:
    friend class State;
    std::vector<Handle> routines;
    bool ended = false;
};

class State {
public:
    virtual ~State();

    bool Done() const { return done; }
    const std::exception_ptr& Error() const { return error; }
    void RethrowError() {
        observed = true;
        if (error) std::rethrow_exception(error);
    }
    void WakeWhenDone(Sleeper sleeper) { waiters.push_back(std::move(sleeper)); }

    void Begin(std::coroutine_handle<> coroutine, Host* host);
    Sleeper Suspend(); // called when the routine is about to wait
    void Resume(int ticket);
    void Finish(std::exception_ptr failure = nullptr);
    void Returned(); // called when the coroutine's frame is about to be destroyed
    void EndWith(Host& owner);
    void End();

private:
    friend class Handle;
    friend void ResetStatics();
    std::coroutine_handle<> LeaveList(); // leaves the list of unfinished routines, and returns the coroutine's frame

    std::atomic<int> holders{0};
    std::coroutine_handle<> frame;
    State *before = nullptr, *after = nullptr; // neighbours in the list of all unfinished routines
    Host* host = nullptr;
    std::vector<Sleeper> waiters;
    std::exception_ptr error;
    std::string stack;
    int ticket = 0;
    bool running = false, ending = false, done = false, observed = false;
};

template <class T> struct ValueState final : State {
    std::optional<T> Value;
};
template <> struct ValueState<void> final : State {};

void SleepUntilFrame(Sleeper sleeper);
void SleepUntil(Sleeper sleeper, double time, bool real);
void SleepUntil(Sleeper sleeper, std::function<bool()> condition);
void SleepUntilPicture(Sleeper sleeper);

// Called by the frame loop: Run between Update and LateUpdate, RunAfterPicture when the frame has been drawn.
void Run();
void RunAfterPicture();
void ResetStatics();

struct PromiseBase {
    Handle Self;

    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept {
        Self->Returned();
        return {};
    }
    void unhandled_exception() { Self->Finish(std::current_exception()); }
};
template <class Promise>
concept Routine = std::derived_from<Promise, PromiseBase>;
} // namespace Tasks

template <class T = void> class [[nodiscard]] Task;

namespace Tasks {
template <class T> struct Awaiter;

template <class T> struct Promise : PromiseBase {
    Promise() { Start(nullptr); }
    template <std::derived_from<Host> Owner, class... Args> explicit Promise(const Owner& owner, Args&&...) {
        Start(const_cast<Owner*>(&owner)); // coroutines of const members end with their component too
    }

    Task<T> get_return_object();
    template <class Value> void return_value(Value&& value) {
        auto* state = static_cast<ValueState<T>*>(Self.Get());
        state->Value.emplace(std::forward<Value>(value));
        state->Finish();
    }

private:
    void Start(Host* host) {
        Self = Handle(new ValueState<T>);
        Self->Begin(std::coroutine_handle<Promise>::from_promise(*this), host);
    }
};

template <> struct Promise<void> : PromiseBase {
    Promise() { Start(nullptr); }
    template <std::derived_from<Host> Owner, class... Args> explicit Promise(const Owner& owner, Args&&...) {
        Start(const_cast<Owner*>(&owner)); // coroutines of const members end with their component too
    }

    Task<void> get_return_object();
    void return_void() { Self->Finish(); }

private:
    void Start(Host* host) {
        Self = Handle(new ValueState<void>);
        Self->Begin(std::coroutine_handle<Promise>::from_promise(*this), host);
    }
};
} // namespace Tasks

// The result of a coroutine. Copies share one result. Destroying a Task does not stop its coroutine.
template <class T> class [[nodiscard]] Task {
public:
    using promise_type = Tasks::Promise<T>;

    Task() = default;
    explicit Task(Tasks::Handle handle) : state(std::move(handle)) {}

    bool Done() const { return state && state->Done(); }
    bool Failed() const { return Done() && state->Error(); }
    // The task's result. Call only when Done. Throws the task's exception if it failed.
    T Result() const {
        state->RethrowError();
        if constexpr (!std::is_void_v<T>) {
            auto& value = *static_cast<Tasks::ValueState<T>*>(state.Get())->Value;
            if constexpr (std::copy_constructible<T>)
                return value;
            else
                return std::move(value);
        }
    }
    const Tasks::Handle& Handle() const { return state; }
    // Does nothing. Call it to show that the task is started on purpose without waiting for its end.
    void Detach() const {}
    // Ends the routine when this component is destroyed. For routines that can't find their component by themselves,
    // such as lambdas.
    void EndWith(Tasks::Host& host) const { state->EndWith(host); }

    auto operator co_await() const { return Tasks::Awaiter<T>{*this}; }

private:
    Tasks::Handle state;
};

template <class T> struct Tasks::Awaiter {
    Task<T> Awaited;
    bool await_ready() const { return Awaited.Done(); }
    template <Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Awaited.Handle()->WakeWhenDone(caller.promise().Self->Suspend());
    }
    T await_resume() const { return Awaited.Result(); }
};

template <class T> Task<T> Tasks::Promise<T>::get_return_object() { return Task<T>(Self); }
inline Task<void> Tasks::Promise<void>::get_return_object() { return Task<void>(Self); }

// Creates a task whose result comes from outside. Hand out Answer(), then call Complete or Fail on the main thread.
template <class T = void> class TaskSource {
public:
    TaskSource() : state(new Tasks::ValueState<T>) {}

    Task<T> Answer() const { return Task<T>(state); }
    bool Done() const { return state->Done(); }
    void Complete()
        requires std::is_void_v<T>
    {
        if (!Done()) state->Finish();
    }
    template <class Value>
        requires(!std::is_void_v<T>)
    void Complete(Value&& value) {
        if (Done()) return;
        static_cast<Tasks::ValueState<T>*>(state.Get())->Value.emplace(std::forward<Value>(value));
        state->Finish();
    }
    void Fail(std::exception_ptr error) {
        if (!Done()) state->Finish(std::move(error));
    }

private:
    Tasks::Handle state;
};

template <class T> Task<std::decay_t<T>> Finished(T&& value) {
    TaskSource<std::decay_t<T>> source;
    source.Complete(std::forward<T>(value));
    return source.Answer();
}
inline Task<> Finished() {
    TaskSource<> source;
    source.Complete();
    return source.Answer();
}

// Waits until the next frame: co_await NextFrame();
struct NextFrame {
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntilFrame(caller.promise().Self->Suspend());
    }
    void await_resume() const {}
};

// Waits for seconds of game time, which slows down and stops with the time scale. At least one frame passes.
struct Seconds {
    explicit Seconds(float seconds);
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntil(caller.promise().Self->Suspend(), due, false);
    }
    void await_resume() const {}

private:
    double due;
};

// Waits for seconds of real time, unaffected by the time scale.
struct RealSeconds {
    explicit RealSeconds(float seconds);
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntil(caller.promise().Self->Suspend(), due, true);
    }
    void await_resume() const {}

private:
    double due;
};

// Waits until the condition is true. It is checked at once, then once per frame.
struct Until {
    explicit Until(std::function<bool()> ask) : condition(std::move(ask)) {}
    bool await_ready() const { return condition(); }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntil(caller.promise().Self->Suspend(), std::move(condition));
    }
    void await_resume() const {}

private:
    std::function<bool()> condition;
};

// Waits until this frame is completely drawn, for screen captures.
struct AfterPicture {
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntilPicture(caller.promise().Self->Suspend());
    }
    void await_resume() const {}
};

// A task that is done after this many real seconds.
Task<> Delay(float realSeconds);

// Waits for the first of two tasks to finish and returns its index, 0 or 1. The other task keeps running.
//     if (co_await FirstOf(answer, Delay(8)) == 1) ...too late
class FirstOf {
public:
    template <class A, class B>
    FirstOf(const Task<A>& one, const Task<B>& other) : first(one.Handle()), second(other.Handle()) {}

    bool await_ready() const { return first->Done() || second->Done(); }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        const Tasks::Sleeper sleeper = caller.promise().Self->Suspend();
        first->WakeWhenDone(sleeper);
        second->WakeWhenDone(sleeper);
    }
    int await_resume() const { return first->Done() ? 0 : 1; }

private:
    Tasks::Handle first, second;
};
