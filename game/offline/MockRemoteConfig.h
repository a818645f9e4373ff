#pragma once

#include "game/backend/IRemoteConfigService.h"
#include "game/backend/TextMap.h"

class MockBackend;

// The game's default settings, overridden by "key = value" lines in the file "remote_config.txt" on this device.
class MockRemoteConfig final : public IRemoteConfigService, public Tasks::Host {
public:
    explicit MockRemoteConfig(MockBackend& provider) : owner(provider) {}

    bool Loaded() const override { return loaded; }
    Task<> FetchAsync() override;
    const std::string* Find(std::string_view key) const override { return values.Find(key); }

    void Reload();

private:
    MockBackend& owner;
    TextMap values;
    bool loaded = false;
};
