#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"

#include <string>
#include <string_view>

// Values that can be changed for all players at once, over the defaults that the game brings along.
class IRemoteConfigService {
public:
    virtual ~IRemoteConfigService() = default;

    Event<> Updated; // after every fetch

    virtual bool Loaded() const = 0;
    virtual Task<> FetchAsync() = 0;
    virtual const std::string* Find(std::string_view key) const = 0; // the value, else its default, else none

    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    // What is missing or reads as no such value gives the fallback.
    std::string GetString(std::string_view key, std::string_view fallback) const;
    int GetInt(std::string_view key, int fallback) const;
    float GetFloat(std::string_view key, float fallback) const;
    bool GetBool(std::string_view key, bool fallback) const; // 1, true, yes, on; 0, false, no, off
};
