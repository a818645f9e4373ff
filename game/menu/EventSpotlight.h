#pragma once

#include "game/ui/art/PillStyle.h"

#include <cstdint>
#include <functional>
#include <string>

// The current state of an event, as shown in the menus.
struct EventSpot {
    std::string IconArt, TitleKey;
    bool Live = false, Ready = false; // Live: running now; Ready: a reward can be claimed
    std::int64_t Countdown = 0;       // seconds until Live or Ready changes
    UiArt::PillStyle Style;
    bool Valid = false; // false if there is no such event

    bool Hot() const { return Live || Ready; }
    std::string TagKey() const;
    std::string ChipText() const;
};

namespace EventSpotlight {
using Source = std::function<EventSpot()>;

EventSpot Tournament(); // not valid until the schedule has been downloaded
EventSpot DoubleXp();
EventSpot Daily();
// The event to advertise now: a running one or a waiting reward first, otherwise the next to start.
EventSpot Next();
EventSpot Choose(const EventSpot& tournament, const EventSpot& doubleXp, const EventSpot& daily);
} // namespace EventSpotlight
