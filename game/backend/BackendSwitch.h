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

// Chooses the backend provider: the game's server once it is reachable, the offline provider until then.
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
    MockBackend& Mock(); // creates the offline provider on first use

    Task<> Start(BackendOptions options);
    Task<> UseMock();
    Result<> DeleteMockData(); // deletes the offline provider's data if the server is in use
    void Tick(float seconds);

private:
    Task<> WaitOn(std::unique_ptr<IBackendProvider> late, Task<bool> start);
    std::unique_ptr<IBackendProvider> MakeOnline();
    bool Succeeded(const Task<bool>& start);
    void Use(std::unique_ptr<IBackendProvider> server);
    void SetStatus(BackendStatus next);

    std::unique_ptr<MockBackend> mock;
    std::unique_ptr<IBackendProvider> online;
    IBackendProvider* active = nullptr; // the provider in use: `online` or `mock`
    // Providers no longer in use. They are destroyed in the next frame, because one of them may be calling us right
    // now.
    std::vector<std::unique_ptr<IBackendProvider>> retired;
    Ref<BackendRunner> runner;
};
