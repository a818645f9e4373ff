#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>
#include <string_view>

// Settings that can be changed on the server for all players at once. They override the game's built-in defaults.
class IRemoteConfigService {
public:
    virtual ~IRemoteConfigService() = default;

    Event<> Updated; // raised after the settings were fetched from the server

    virtual bool Loaded() const = 0;
    virtual Task<> FetchAsync() = 0;
    // A setting's value: the server's, else the default, else null.
    virtual const std::string* Find(std::string_view key) const = 0;

    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    // Read a setting. They return the fallback if the value is missing or has the wrong type.
    std::string GetString(std::string_view key, std::string_view fallback) const;
    int GetInt(std::string_view key, int fallback) const;
    float GetFloat(std::string_view key, float fallback) const;
    bool GetBool(std::string_view key, bool fallback) const; // true for 1, true, yes, on; false for 0, false, no, off
};
