/*
 * Starts the server's provider and falls back to the offline one when the server fails or is too
 * slow. Start() races the server's sign-in against a deadline: on success Use() makes the server
 * active, otherwise UseMock() does so for the offline provider, and after a timeout WaitOn() can
 * still switch over later. Both paths change `active` first and report the new status last, so
 * listeners find the new provider in place. Tick() passes the frame time to the active provider.
 */
#include "game/backend/BackendSwitch.h"

#include "engine/app/Lifecycle.h"
#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float ShortestStart = 1; // shortest time to wait for the server, in seconds
// Longest frame time passed on, in seconds: after a stall, the backend's timers must not all run out at once.
constexpr float LongestStep = 0.25f;
} // namespace

// Updates the backend provider in use every frame.
class BackendRunner final : public Component {
public:
    void Start() override {
        Lifecycle::Quitting.Add(*this, [] { Backend::Shutdown(); });
    }
    void Update() override { Backend::Tick(std::min(Clock::UnscaledDelta(), LongestStep)); }
};

BackendSwitch::~BackendSwitch() {
    // Suspended tasks such as WaitOn() use this object's members, so they must end before the
    // members are destroyed.
    EndTasks();
    if (runner) runner->Object().Destroy();
}

MockBackend& BackendSwitch::Mock() {
    if (!mock) {
        mock = std::make_unique<MockBackend>();
        if (Options) mock->InitializeAsync(*Options).Detach();
    }
    return *mock;
}

void BackendSwitch::SetStatus(BackendStatus next) {
    if (next == Status) return;
    Status = next;
    Backend::StatusChanged();
}

Task<> BackendSwitch::Start(BackendOptions options) {
    if (Status == BackendStatus::Connecting) co_return;
    Options = std::move(options);
    if (!runner) runner = SceneObject::Create("BackendRunner").Add<BackendRunner>();
    SetStatus(BackendStatus::Connecting);

    std::unique_ptr<IBackendProvider> server = MakeOnline();
    if (!server) co_return co_await UseMock();
    const Task<bool> start = server->InitializeAsync(*Options);
    // A configured timeout of 0 still gives the server 1 second; the default of 8 stays 8.
    const Task<> deadline = Delay(std::max(Options->InitTimeoutSeconds, ShortestStart));
    if (co_await FirstOf(start, deadline) == 1) {
        LastError = "timeout";
        Backend::Log("Çevrimiçi servis zamanında yanıt vermedi; çevrimdışı mod ile devam, bağlantı arka planda "
                     "sürüyor.");
        // The order matters: WaitOn() switches to the server only while the status is Offline,
        // which UseMock() sets at its end. A server that became ready before that would not be
        // used.
        co_await UseMock();
        WaitOn(std::move(server), start).Detach();
    } else if (Succeeded(start)) {
        Use(std::move(server));
    } else {
        if (LastError.empty()) LastError = "online provider declined";
        Backend::Log(fmt::format("Çevrimiçi servis kullanılamıyor ({}); çevrimdışı mod.", LastError));
        server->Shutdown();
        co_await UseMock();
    }
}

std::unique_ptr<IBackendProvider> BackendSwitch::MakeOnline() {
    if (Options->ForceOffline || !OnlineFactory) {
        LastError = Options->ForceOffline ? "offline flag" : "no online provider assembly";
        return nullptr;
    }
    try {
        return OnlineFactory();
    } catch (const std::exception& failure) {
        LastError = fmt::format("provider factory: {}", failure.what());
        Backend::Warn(fmt::format("Çevrimiçi sağlayıcı oluşturulamadı: {}", failure.what()));
        return nullptr;
    }
}

bool BackendSwitch::Succeeded(const Task<bool>& start) {
    try {
        return start.Result();
    } catch (const std::exception& failure) {
        // Once a server is in use, the late failure of another must not leave an error behind.
        if (!IsServerInUse()) LastError = failure.what();
        return false;
    }
}

Task<> BackendSwitch::WaitOn(std::unique_ptr<IBackendProvider> late, Task<bool> start) {
    co_await Until([start] { return start.Done(); });
    const bool isReady = Succeeded(start);
    // If Start() was called again in the meantime, the status is no longer Offline, and the late
    // server doesn't interfere.
    if (isReady && active == mock.get() && Status == BackendStatus::Offline) {
        Backend::Log("Çevrimiçi servis geç bağlandı; çevrimiçi moda geçiliyor.");
        Use(std::move(late));
    } else if (!isReady) {
        late->Shutdown();
    }
}

void BackendSwitch::Use(std::unique_ptr<IBackendProvider> server) {
    if (online) retired.push_back(std::move(online));
    online = std::move(server);
    active = online.get();
    LastError.clear();
    SetStatus(BackendStatus::Online);
}

Task<> BackendSwitch::UseMock() {
    if (online) retired.push_back(std::move(online));
    active = &Mock();
    if (!mock->Initialized()) {
        try {
            // A failure here is only logged: the status still becomes Offline, so that Start() can
            // finish.
            co_await mock->InitializeAsync(Options.value_or(BackendOptions()));
        } catch (const std::exception& failure) {
            Backend::Warn(fmt::format("Çevrimdışı sağlayıcı başlatılamadı: {}", failure.what()));
        }
    }
    SetStatus(BackendStatus::Offline);
}

Result<> BackendSwitch::DeleteMockData() {
    if (!online) return {};
    // While `online` is set, `active` points to it, so the mock can go without leaving `active`
    // dangling. Mock() creates a new one when needed.
    mock.reset();
    return MockStore(*Options).DeleteAll();
}

void BackendSwitch::Tick(float seconds) {
    // Clearing comes before the active provider's tick, so a provider replaced during its own
    // Tick() survives until the next call.
    retired.clear();
    if (!active) return;
    try {
        active->Tick(seconds);
    } catch (const std::exception& failure) {
        Backend::Warn(fmt::format("Sağlayıcı tick hatası: {}", failure.what()));
    }
}
