#pragma once

#include "engine/store/Json.h"

#include <deque>
#include <map>
#include <string>
#include <string_view>

// Analytics data waiting to be sent to the game's server: event counts and response times.
struct Counts {
    std::map<std::string, int, std::less<>> Events;
    std::deque<JsonValue> Pings; // response time reports, oldest first

    bool IsEmpty() const { return Events.empty() && Pings.empty(); }
    // Adds to an event's count. New event names are ignored once there are too many.
    void Count(std::string_view event, int times = 1);
    void Keep(JsonValue ping);
    void Add(const Counts& later);
};
