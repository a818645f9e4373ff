#pragma once

#include "game/backend/LobbyInfo.h"
#include "tools/apiserver/Router.h"

#include <set>

namespace Served {
class World;
struct Account;

struct Room : LobbyInfo {
    int Version = 0; // goes up with every change
    int Epoch = 0;   // number of match starts so far
    bool Closed = false;
    std::set<std::string, std::less<>> Kicked{};
    std::map<std::string, double, std::less<>> HeardAt{}; // when each member last called, in RealSeconds()

    LobbySeat* SeatOf(std::string_view playerId); // the player's seat, or the one reserved by an invitation
    LobbySeat* FreeSeat();
    int Capacity() const; // seats for players: all except bots and locked ones
    bool IsStarting() const { return Get("state") == "starting"; }
};

// The rooms where players gather before a match. A player is in one room at most.
class Rooms {
public:
    explicit Rooms(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    using Change = void (Rooms::*)(Room& room, const Call& call);
    struct Level {
        int Claimed, Counted; // Counted is limited by the experience in the player's save
    };

    // RoomRoutes.cpp: permissions and answers
    Room& Require(const Call& call); // the requested room; throws a Refusal unless the caller is a member
    JsonValue::Object Public(const Call& call);
    JsonValue::Object Invites(const Call& call);
    JsonValue::Object Advertise(const Room& room) const;
    Level LevelOf(const Account& account) const;
    // Why the player's level doesn't fit the room. The Reason is empty if it does.
    Refusal LevelRefusal(const Room& room, const Account& account) const;

    // Rooms.cpp: what happens in a room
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
    void ForgetSilent(); // removes members that stopped calling, and expired invitations
    std::pair<Room*, LobbySeat*> FindInvite(const Call& call);
    std::string NewCode() const;
    std::string NameOf(std::string_view playerId) const;

    World& world;
    std::map<std::string, Room, std::less<>> rooms; // by id
};
} // namespace Served
