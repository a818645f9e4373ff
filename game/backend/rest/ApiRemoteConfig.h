#pragma once

#include "game/backend/BackendOptions.h"
#include "game/backend/IRemoteConfigService.h"

class ApiRemoteConfig final : public IRemoteConfigService, public Tasks::Host {
public:
    explicit ApiRemoteConfig(const BackendOptions& given) : options(given) {}

    bool Loaded() const override { return isLoaded; }
    Task<> FetchAsync() override;
    const std::string* Find(std::string_view key) const override;

private:
    // The game's settings for the backend; their defaults apply where the server sets no value.
    const BackendOptions& options;
    TextMap values;
    bool isLoaded = false;
};
