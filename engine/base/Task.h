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

// Task is the coroutine type for routines that span frames and for answers from outside.
//
//     Task<> PodiumStage::Fireworks() {
//         co_await Seconds(0.5f);
//         while (Showing()) {
//             Burst();
//             co_await NextFrame();
//         }
//     }
//
// The first slice runs at once, later ones on the main thread between Update and LateUpdate.
// A coroutine that is a member of a component, or whose first parameter is one, ends with it.
// One that throws hands the exception to whoever awaits it; when nobody does, it is logged.

// What a task throws at its waiters when its host was destroyed before it was done.
struct TaskEnded : std::runtime_error {
    TaskEnded() : std::runtime_error("the routine's host is gone") {}
};

namespace Tasks {
class State;

// A counted reference to a task's state.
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

// Someone who sleeps, and at which of his suspensions: a stale one wakes nobody.
struct Sleeper {
    Handle Who;
    int Ticket = 0;
};

// Whoever lets his routines end with him; every component is one.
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
    Sleeper Suspend(); // the routine is about to sleep
    void Resume(int ticket);
    void Finish(std::exception_ptr failure = nullptr);
    void Returned(); // the coroutine's frame is about to go
    void EndWith(Host& owner);
    void End();

private:
    friend class Handle;
    friend void ResetStatics();
    std::coroutine_handle<> LeaveList(); // gives its frame away

    std::atomic<int> holders{0};
    std::coroutine_handle<> frame;
    State *before = nullptr, *after = nullptr; // in the list of all routines that are under way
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

// The frame loop calls these: between Update and LateUpdate, and after the picture.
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
        Start(const_cast<Owner*>(&owner)); // a const member's routine ends with its component too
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
        Start(const_cast<Owner*>(&owner)); // a const member's routine ends with its component too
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

// Copies share one result. Dropping a task does not stop it.
template <class T> class [[nodiscard]] Task {
public:
    using promise_type = Tasks::Promise<T>;

    Task() = default;
    explicit Task(Tasks::Handle handle) : state(std::move(handle)) {}

    bool Done() const { return state && state->Done(); }
    bool Failed() const { return Done() && state->Error(); }
    // Only once done; throws what the task threw.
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
    // For a routine that is started and left to itself.
    void Detach() const {}
    // For one that knows no component by itself, such as a lambda.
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

// An answer that comes from outside: hand out Answer(), then complete or fail it, on the main thread, once.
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

// co_await NextFrame();
struct NextFrame {
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntilFrame(caller.promise().Self->Suspend());
    }
    void await_resume() const {}
};

// Game time, which slows down and stops with the time scale. At least one frame passes.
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

// Unscaled time.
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

// Asked at once, then once a frame.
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

// When this frame's picture is complete, for captures.
struct AfterPicture {
    bool await_ready() const { return false; }
    template <Tasks::Routine Promise> void await_suspend(std::coroutine_handle<Promise> caller) {
        Tasks::SleepUntilPicture(caller.promise().Self->Suspend());
    }
    void await_resume() const {}
};

// A task of its own for a stretch of unscaled time.
Task<> Delay(float realSeconds);

// Which of two tasks is done first: 0 or 1. The other goes on.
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
