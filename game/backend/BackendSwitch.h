#pragma once

#include "engine/base/Ref.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/offline/MockBackend.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class BackendRunner;

// Who answers: the game's server as soon as it can, this device alone until then.
class BackendSwitch final : public Tasks::Host {
public:
    BackendSwitch() = default;
    ~BackendSwitch();

    Backend::ProviderFactory OnlineFactory;
    std::optional<BackendOptions> Options;
    BackendStatus Status = BackendStatus::NotStarted;
    std::string LastError;

    IBackendProvider* Active() const { return active; }
    bool IsServerInUse() const { return online != nullptr; }
    MockBackend& Mock(); // made when it is first asked for

    Task<> Start(BackendOptions options);
    Task<> UseMock();
    Result<> ForgetMock(); // while the server is in use
    void Tick(float seconds);

private:
    Task<> WaitOn(std::unique_ptr<IBackendProvider> late, Task<bool> start);
    std::unique_ptr<IBackendProvider> MakeOnline();
    bool Succeeded(const Task<bool>& start);
    void Use(std::unique_ptr<IBackendProvider> server);
    void SetStatus(BackendStatus next);

    std::unique_ptr<MockBackend> mock;
    std::unique_ptr<IBackendProvider> online;
    IBackendProvider* active = nullptr; // one of the two
    // Out of use. Each goes with the next frame: it may be the one that is calling us.
    std::vector<std::unique_ptr<IBackendProvider>> retired;
    Ref<BackendRunner> runner;
};
