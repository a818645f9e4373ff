#pragma once

#include "game/backend/ICloudSaveService.h"

class ApiSession;

// The one save that the game's server keeps for each account.
class ApiCloudSave final : public ICloudSaveService, public Tasks::Host {
public:
    explicit ApiCloudSave(const ApiSession& signedIn) : session(signedIn) {}

    // A save goes to the account that was signed in when it began, or fails; so does loading one.
    Task<std::optional<CloudRecord>> LoadAsync(std::string key) override;
    Task<CloudRecord> SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) override;

private:
    const ApiSession& session;
};
