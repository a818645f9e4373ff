#pragma once

#include "game/backend/ICloudSaveService.h"

class MockBackend;
class MockStore;

// "Cloud" saves stored on this device, with version numbers like on the server. One file per account.
class MockCloudSave final : public ICloudSaveService, public Tasks::Host {
public:
    explicit MockCloudSave(MockBackend& provider) : owner(provider) {}

    Task<std::optional<CloudRecord>> LoadAsync(std::string key) override;
    Task<CloudRecord> SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) override;

    static std::string FileOf(std::string_view playerId);
    static std::optional<CloudRecord> Stored(const MockStore& store, std::string_view playerId, std::string_view key);

private:
    MockBackend& owner;
};
