#pragma once

#include "game/backend/ICloudSaveService.h"

class ApiSession;

// Cloud saves on the game's server, one per account.
class ApiCloudSave final : public ICloudSaveService, public Tasks::Host {
public:
    explicit ApiCloudSave(const ApiSession& signedIn) : session(signedIn) {}

    // Requests use the account signed in at the time of the call, and fail if another one signs in before they are
    // sent.
    Task<std::optional<CloudRecord>> LoadAsync(std::string key) override;
    Task<CloudRecord> SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) override;

private:
    const ApiSession& session;
};
