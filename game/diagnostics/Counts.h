#pragma once

#include "engine/store/Json.h"

#include <deque>
#include <map>
#include <string>
#include <string_view>

// What the game's server shall be told: how often something happened, and how long servers took to answer.
struct Counts {
    std::map<std::string, int, std::less<>> Events;
    std::deque<JsonValue> Pings; // the oldest first

    bool IsEmpty() const { return Events.empty() && Pings.empty(); }
    // Events of a new name are dropped when there are too many names already.
    void Count(std::string_view event, int times = 1);
    void Keep(JsonValue ping);
    void Add(const Counts& later);
};
