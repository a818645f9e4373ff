#pragma once

#include "game/ui/art/PillStyle.h"

#include <cstdint>
#include <functional>
#include <string>

// An event as the menus advertise it at this moment.
struct EventSpot {
    std::string IconArt, TitleKey;
    bool Live = false, Ready = false; // it runs; a reward waits
    std::int64_t Countdown = 0;       // seconds until that changes
    UiArt::PillStyle Style;
    bool Valid = false; // there is such an event

    bool Hot() const { return Live || Ready; }
    std::string TagKey() const;
    std::string ChipText() const;
};

namespace EventSpotlight {
using Source = std::function<EventSpot()>;

EventSpot Tournament(); // not valid until the timetable has arrived
EventSpot DoubleXp();
EventSpot Daily();
// The one that matters most now.
EventSpot Next();
EventSpot Choose(const EventSpot& tournament, const EventSpot& doubleXp, const EventSpot& daily);
} // namespace EventSpotlight
