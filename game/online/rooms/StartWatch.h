#pragma once

#include <functional>
#include <string>

struct LobbyInfo;
struct RoomStart;

// Sees to it that each start of a room's match is played once, or not at all. A start is known by its match, or by its
// seed where the server names none.
class StartWatch {
public:
    enum class Outcome { Nothing, Taken, Missed };

    void See(const LobbyInfo& room);
    // Whoever can't take it now is asked again, until it is too late.
    Outcome Offer(const LobbyInfo& room, const std::function<bool(const RoomStart&)>& handler);
    bool IsDue(); // a few times a second while one waits

    void Skip(const LobbyInfo& room); // it began before the player came
    void MarkMissed(const LobbyInfo& room);
    void Withdraw() { pending.clear(); }

    bool WasTaken(const LobbyInfo& room) const;
    bool IsMissed(const LobbyInfo& room) const;

private:
    std::string handled, pending, missed;
    double pendingSince = 0, retryAt = 0; // real time
};
