#pragma once

#include <functional>
#include <string>

struct LobbyInfo;
struct RoomStart;

// Makes sure that each start of a room's match is handled exactly once, or marked as missed. A start is identified by
// its match id, or by its seed if the server gives no id.
class StartWatch {
public:
    enum class Outcome { Nothing, Taken, Missed };

    void See(const LobbyInfo& room);
    // Passes a waiting start to the handler. If the handler refuses, the start stays waiting until it is too late to
    // join.
    Outcome Offer(const LobbyInfo& room, const std::function<bool(const RoomStart&)>& handler);
    bool IsDue(); // true when it is time to try joining a waiting match again, a few times a second

    void Skip(const LobbyInfo& room); // ignores a match that began before the player entered the room
    void MarkMissed(const LobbyInfo& room);
    void Withdraw() { pending.clear(); }

    bool WasTaken(const LobbyInfo& room) const;
    bool IsMissed(const LobbyInfo& room) const;

private:
    std::string handled, pending, missed;
    // When the start was seen and when to try it again, in seconds since the game started.
    double pendingSince = 0, retryAt = 0;
};
