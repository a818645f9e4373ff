#pragma once

#include "game/backend/IRemoteConfigService.h"
#include "game/backend/TextMap.h"

class MockBackend;

// The game's defaults, and over them what somebody wrote into "remote_config.txt" on this device: "key = value".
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
