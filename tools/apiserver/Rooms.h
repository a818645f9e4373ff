#pragma once

#include "game/backend/LobbyInfo.h"
#include "tools/apiserver/Router.h"

#include <set>

namespace Served {
class World;
struct Account;

struct Room : LobbyInfo {
    int Version = 0; // every change raises it
    int Epoch = 0;   // how often it was started
    bool Closed = false;
    std::set<std::string, std::less<>> Kicked{};
    std::map<std::string, double, std::less<>> HeardAt{}; // of each member, seconds on a clock that nobody moves

    LobbySeat* SeatOf(std::string_view playerId); // or the one that waits for him
    LobbySeat* FreeSeat();
    int Capacity() const; // players who fit in; bots and locked seats take away from it
    bool IsStarting() const { return Get("state") == "starting"; }
};

// Where players gather before a match. Everybody is in one room at most.
class Rooms {
public:
    explicit Rooms(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    using Change = void (Rooms::*)(Room& room, const Call& call);
    struct Level {
        int Claimed, Counted; // no more counts than his save has earned
    };

    // RoomRoutes.cpp: who may ask what, and what he is told
    Room& Require(const Call& call); // the room that is asked for, of which the caller is a member
    JsonValue::Object Public(const Call& call);
    JsonValue::Object Invites(const Call& call);
    JsonValue::Object Advertise(const Room& room) const;
    Level LevelOf(const Account& account) const;
    Refusal LevelRefusal(const Room& room, const Account& account) const; // its reason is empty when he fits

    // Rooms.cpp: what happens in one
    Room& Create(const Call& call);
    Room& Join(const Call& call);
    Room& AcceptInvite(const Call& call);
    void DeclineInvite(const Call& call);
    void SetData(Room& room, const Call& call);
    void SetMember(Room& room, const Call& call);
    void Kick(Room& room, const Call& call);
    void SetSeat(Room& room, const Call& call);
    void SetSettings(Room& room, const Call& call);
    void Invite(Room& room, const Call& call);
    void Start(Room& room, const Call& call);
    void Enter(Room& room, Account& player, TextMap data, LobbySeat& seat);
    void Leave(Room& room, std::string_view playerId);
    void LeaveAll(std::string_view playerId);
    void Changed(Room& room);
    void ForgetSilent(); // members who no longer ask, invites that nobody answered
    std::pair<Room*, LobbySeat*> FindInvite(const Call& call);
    std::string NewCode() const;
    std::string NameOf(std::string_view playerId) const;

    World& world;
    std::map<std::string, Room, std::less<>> rooms; // by id
};
} // namespace Served
