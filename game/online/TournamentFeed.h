#pragma once

#include <cstdint>
#include <string>

// One online tournament of the timetable. Times are UTC seconds.
struct TournamentSlot {
    std::string Id;
    std::int64_t StartsAt = 0, EndsAt = 0;
    bool Live = false;
};

// The timetable of the online tournaments.
namespace TournamentFeed {
// The one that runs, else the next one. None until the timetable has arrived: so far nobody fetches it.
inline const TournamentSlot* Upcoming() { return nullptr; }
} // namespace TournamentFeed
