/*
 * Merges and limits waiting analytics data: at the limit a new event name is dropped while known
 * ones still count, and a new ping pushes out the oldest.
 */
#include "game/diagnostics/Counts.h"

#include "game/diagnostics/Analytics.h"

void Counts::Count(std::string_view event, int times) {
    const auto known = Events.find(event);
    if (known != Events.end())
        known->second += times;
    else if (Events.size() < Analytics::MaxCounters)
        Events.emplace(event, times);
}

void Counts::Keep(JsonValue ping) {
    if (Pings.size() >= Analytics::MaxPings) Pings.pop_front();
    Pings.push_back(std::move(ping));
}

// Later pings go behind the present ones, so the earlier ones are dropped first.
void Counts::Add(const Counts& later) {
    for (const auto& [event, times] : later.Events) Count(event, times);
    for (const JsonValue& ping : later.Pings) Keep(ping);
}
