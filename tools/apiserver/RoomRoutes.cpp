/*
 * Connects the room and invitation requests to the methods of Rooms and turns their results into
 * JSON. Requests that name a room by its id go through Require, which finds the room, checks that
 * the caller is a member and notes that the caller was heard. Edits then pass through one shared
 * wrapper that can also demand the host, and they answer with the full room as it is after the
 * change. The lists of public rooms and invitations use the shorter Advertise instead. The level
 * rules here serve both the public list and joining.
 */
#include "game/player/progress/PlayerLevel.h"
#include "tools/apiserver/World.h"

#include <algorithm>

using namespace Served;

namespace {
JsonValue::Object Texts(const TextMap& map) {
    JsonValue::Object texts;
    for (const auto& [key, value] : map) texts.emplace_back(key, value);
    return texts;
}

// Leaves out "player" and "invite" when they are empty, so a seat shows only what applies to it.
// The time is in seconds: an invitation that expires at 1120, described at 1000, gives an
// expiresIn of 120.
JsonValue::Object DescribeSeat(const LobbySeat& seat, std::int64_t now) {
    JsonValue::Object described{{"index", seat.Index}, {"state", seat.State}};
    if (!seat.PlayerId.empty()) described.emplace_back("player", seat.PlayerId);
    if (!seat.InviteId.empty())
        described.emplace_back("invite", JsonValue::Object{{"id", seat.InviteId},
                                                           {"player", seat.InviteePlayerId},
                                                           {"name", seat.InviteeName},
                                                           {"expiresIn", seat.InviteExpiresUtc - now}});
    return described;
}

// Rooms keep their times in seconds while IsoTime takes milliseconds, hence the factors of 1000.
JsonValue::Object DescribeRoom(const Room& room, std::int64_t now) {
    JsonValue::List seats, members, notices;
    for (const LobbySeat& seat : room.Seats) seats.emplace_back(DescribeSeat(seat, now));
    for (const LobbyMember& member : room.Members)
        members.emplace_back(
            JsonValue::Object{{"id", member.PlayerId}, {"host", member.IsHost}, {"data", Texts(member.Data)}});
    for (const LobbyNotice& notice : room.Notices)
        notices.emplace_back(JsonValue::Object{
            {"name", notice.Name}, {"outcome", notice.Outcome}, {"at", IsoTime(notice.AtUtc * 1000)}});
    return {{"version", room.Version},
            {"id", room.Id},
            {"code", room.Code},
            {"name", room.Name},
            {"hostId", room.HostId},
            {"maxPlayers", room.MaxPlayers},
            {"visibility", room.IsPrivate ? "private" : "public"},
            {"levelMin", room.LevelMin},
            {"levelMax", room.LevelMax},
            {"fill", room.Fill},
            {"seats", std::move(seats)},
            {"members", std::move(members)},
            {"notices", std::move(notices)},
            {"data", Texts(room.Data)},
            {"updatedAt", IsoTime(room.UpdatedUtc * 1000)}};
}
} // namespace

void Rooms::AddRoutes(Router& router) {
    // The handlers below copy this lambda, because the router keeps them after AddRoutes has
    // returned.
    const auto tell = [this](const Room& room) {
        return JsonValue::Object{{"room", DescribeRoom(room, world.Now() / 1000)}};
    };
    router.On("GET /api/rooms/public", [this](const Call& call) { return Public(call); });
    router.On("GET /api/invites", [this](const Call& call) { return Invites(call); });
    router.On("POST /api/rooms", [this, tell](const Call& call) { return tell(Create(call)); });
    router.On("POST /api/rooms/join", [this, tell](const Call& call) { return tell(Join(call)); });
    router.On("POST /api/invites/*/accept", [this, tell](const Call& call) { return tell(AcceptInvite(call)); });
    router.On("POST /api/invites/*/decline", [this](const Call& call) {
        DeclineInvite(call);
        return JsonValue::Object();
    });
    router.On("GET /api/rooms/*", [this, tell](const Call& call) { return tell(Require(call)); });
    router.On("POST /api/rooms/*/leave", [this](const Call& call) {
        Leave(Require(call), world.Accounts.Require(call).Id);
        return JsonValue::Object();
    });

    // Registers an edit of a room. Membership is checked first, then the host, and only then does
    // the edit run, so a refused caller changes nothing. The inner lambda captures by copy because
    // it outlives this call.
    const auto change = [&](std::string_view route, Change what, bool hostOnly = true) {
        router.On(route, [=, this](const Call& call) {
            Room& room = Require(call);
            if (hostOnly && room.HostId != world.Accounts.Require(call).Id) throw Refusal{403, "not_host"};
            (this->*what)(room, call);
            return tell(room);
        });
    };
    // Open to members who aren't the host, since SetMember touches only the caller's own entry.
    change("POST /api/rooms/*/member", &Rooms::SetMember, false);
    change("POST /api/rooms/*/data", &Rooms::SetData);
    change("POST /api/rooms/*/kick", &Rooms::Kick);
    change("POST /api/rooms/*/seats", &Rooms::SetSeat);
    change("POST /api/rooms/*/settings", &Rooms::SetSettings);
    change("POST /api/rooms/*/invite", &Rooms::Invite);
    change("POST /api/rooms/*/start", &Rooms::Start);
}

// The order of the checks decides what the caller is told. ForgetSilent runs before HeardAt is
// renewed, so a member who was silent for too long is already out and gets "not_a_member", or
// "room_closed" if it was the host. Kicked is tested before membership, because a kicked player is
// no longer a member and would otherwise never learn the reason.
Room& Rooms::Require(const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    ForgetSilent();
    const auto found = rooms.find(call.Names[0]);
    if (found == rooms.end()) throw Refusal{404, "no_such_room"};
    Room& room = found->second;
    if (room.Closed) throw Refusal{410, "room_closed", {{"why", "closed"}}};
    if (room.Kicked.contains(me)) throw Refusal{410, "kicked", {{"why", "kicked"}}};
    if (!room.Find(me)) throw Refusal{403, "not_a_member"};
    room.HeardAt[me] = RealSeconds();
    return room;
}

// Limits the claimed level to what the experience in the newest save is worth. A claim of 30 with
// experience for level 12 gives {30, 12}, and a claim of 5 with the same save gives {5, 5}.
// Without a save there is nothing to compare, so the claim counts in full.
Rooms::Level Rooms::LevelOf(const Account& account) const {
    const int claimed = std::max(account.Level, 1);
    if (account.Saves.empty()) return {claimed, claimed};
    const JsonValue summary = world.Saves.Summary(account);
    return {claimed, std::min(claimed, PlayerLevel::LevelOf(summary["xp"].Int()))};
}

// With limits of 10 and 20, level 8 is too low and level 25 too high. A LevelMax of 0 means no
// upper limit.
Refusal Rooms::LevelRefusal(const Room& room, const Account& account) const {
    const int level = LevelOf(account).Counted;
    const bool low = level < room.LevelMin, high = room.LevelMax > 0 && level > room.LevelMax;
    return {403,
            low    ? "level_too_low"
            : high ? "level_too_high"
                   : "",
            {{"level", level}, {"levelMin", room.LevelMin}, {"levelMax", room.LevelMax}}};
}

JsonValue::Object Rooms::Advertise(const Room& room) const {
    return {{"code", room.Code},        {"hostId", room.HostId},          {"hostName", NameOf(room.HostId)},
            {"mode", room.Get("mode")}, {"players", room.Members.size()}, {"capacity", room.Capacity()}};
}

// Lists the public rooms with a free seat, the fullest first. Rooms that the player's level doesn't fit come last.
JsonValue::Object Rooms::Public(const Call& call) {
    const Account& me = world.Accounts.Require(call);
    ForgetSilent();
    struct Entry {
        bool Closed;
        std::size_t Players;
        JsonValue::Object Told;
    };
    std::vector<Entry> open;
    for (auto& [id, room] : rooms) {
        // A seat reserved by an invitation isn't free, so a room can drop off the list before all
        // its players have arrived.
        if (room.Closed || room.IsPrivate || room.IsStarting() || !room.FreeSeat()) continue;
        const std::string reason = LevelRefusal(room, me).Reason;
        JsonValue::Object told = Advertise(room);
        told.insert(told.end(), {{"id", id},
                                 {"levelMin", room.LevelMin},
                                 {"levelMax", room.LevelMax},
                                 {"canJoin", reason.empty()},
                                 {"reason", reason}});
        open.push_back({!reason.empty(), room.Members.size(), std::move(told)});
    }
    // False sorts before true, which puts the rooms that can be joined first. Players is swapped
    // between the two sides to sort it downwards: rooms with 3 and 5 players come out as 5, 3.
    std::ranges::sort(open, [](const Entry& one, const Entry& other) {
        return std::pair(one.Closed, other.Players) < std::pair(other.Closed, one.Players);
    });
    JsonValue::List described;
    for (Entry& entry : open) described.emplace_back(std::move(entry.Told));
    const auto [claimed, counted] = LevelOf(me);
    return {
        {"level", counted}, {"claimedLevel", claimed}, {"capped", counted < claimed}, {"rooms", std::move(described)}};
}

JsonValue::Object Rooms::Invites(const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    ForgetSilent();
    JsonValue::List invites;
    for (const auto& [id, room] : rooms)
        for (const LobbySeat& seat : room.Seats) {
            // Enter clears the invitee when a seat is taken, so accepted invitations don't show up
            // here.
            if (seat.InviteePlayerId != me || room.Closed) continue;
            JsonValue::Object told = Advertise(room);
            told.insert(
                told.end(),
                {{"id", seat.InviteId}, {"roomId", id}, {"expiresIn", seat.InviteExpiresUtc - world.Now() / 1000}});
            invites.emplace_back(std::move(told));
        }
    return {{"invites", std::move(invites)}};
}
