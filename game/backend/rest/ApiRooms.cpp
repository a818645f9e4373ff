/*
 * Turns the server's JSON answers into rooms, lists of public rooms and invites. Read() returns
 * none if the answer has no room object, whereas the two list readers return a list without
 * entries when there are no rows. Rows that are not objects are skipped, and several absent fields
 * get a default chosen here. Remaining times are added to the current time, so callers receive the
 * moment of expiry.
 */
#include "game/backend/rest/ApiRooms.h"

#include "game/backend/BackendClock.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"

#include <algorithm>

namespace {
// Assumed when a room's answer has no "maxPlayers".
constexpr int UsualPlayers = 8;

// `place` is the seat's position in the server's list and serves as its index if the answer gives
// none.
LobbySeat Seat(const JsonValue& seat, int place, std::int64_t now) {
    LobbySeat read{
        .Index = ApiJson::Int(seat, "index", place),
        .State = ApiJson::String(seat, "state", LobbySeat::Open),
        .PlayerId = ApiJson::String(seat, "player"),
    };
    // A seat without an invite keeps the defaults of its invite fields.
    if (const JsonValue& invite = ApiJson::Object(seat, "invite"); invite.IsObject()) {
        read.InviteId = ApiJson::String(invite, "id");
        read.InviteePlayerId = ApiJson::String(invite, "player");
        read.InviteeName = ApiJson::String(invite, "name");
        // With `now` at 1000 and "expiresIn" at 30, the invite expires at 1030.
        read.InviteExpiresUtc = now + ApiJson::Int(invite, "expiresIn");
    }
    return read;
}

LobbyNotice Notice(const JsonValue& notice) {
    return {
        .Name = ApiJson::String(notice, "name"),
        .Outcome = ApiJson::String(notice, "outcome"),
        .AtUtc = ApiErrors::Utc(ApiJson::String(notice, "at")),
    };
}

LobbyMember Member(const JsonValue& member) {
    return {
        .PlayerId = ApiJson::String(member, "id"),
        .IsHost = ApiJson::Bool(member, "host"),
        .Data = ApiErrors::Map(member["data"]),
    };
}

// A room counts as open to join unless the server says otherwise.
PublicRoomInfo PublicRoom(const JsonValue& room) {
    return {
        .Id = ApiJson::String(room, "id"),
        .Code = ApiJson::String(room, "code"),
        .HostId = ApiJson::String(room, "hostId"),
        .HostName = ApiJson::String(room, "hostName"),
        .Mode = ApiJson::String(room, "mode"),
        .Players = ApiJson::Int(room, "players"),
        .Capacity = ApiJson::Int(room, "capacity"),
        .LevelMin = ApiJson::Int(room, "levelMin"),
        .LevelMax = ApiJson::Int(room, "levelMax"),
        .CanJoin = ApiJson::Bool(room, "canJoin", true),
        .Reason = ApiJson::String(room, "reason"),
    };
}
} // namespace

std::optional<ApiRooms::Snapshot> ApiRooms::Read(const JsonValue& answer) {
    const JsonValue& room = ApiJson::Object(answer, "room");
    if (!room.IsObject()) return std::nullopt;
    // Only the exact word "public" makes a room public, so a missing or unknown visibility counts
    // as private.
    LobbyInfo info{
        .Id = ApiJson::String(room, "id"),
        .Code = ApiJson::String(room, "code"),
        .Name = ApiJson::String(room, "name"),
        .HostId = ApiJson::String(room, "hostId"),
        .MaxPlayers = ApiJson::Int(room, "maxPlayers", UsualPlayers),
        .IsPrivate = ApiJson::String(room, "visibility") != "public",
        .Data = ApiErrors::Map(room["data"]),
        .UpdatedUtc = ApiErrors::Utc(ApiJson::String(room, "updatedAt")),
        .LevelMin = ApiJson::Int(room, "levelMin"),
        .LevelMax = ApiJson::Int(room, "levelMax"),
        .Fill = ApiJson::String(room, "fill", "mode"),
    };
    // Read once, so that the invites of all seats are measured from the same moment.
    const std::int64_t now = BackendClock::NowUtc();
    int place = 0;
    for (const JsonValue& seat : ApiJson::Rows(room, "seats")) {
        if (seat.IsObject()) info.Seats.push_back(Seat(seat, place, now));
        // Counts skipped rows too, so later seats keep their position: a seat, a null and another
        // seat get the places 0 and 2.
        ++place;
    }
    for (const JsonValue& notice : ApiJson::Rows(room, "notices"))
        if (notice.IsObject()) info.Notices.push_back(Notice(notice));
    for (const JsonValue& member : ApiJson::Rows(room, "members"))
        if (member.IsObject()) info.Members.push_back(Member(member));
    return Snapshot{std::move(info), ApiJson::Int(room, "version")};
}

PublicRoomList ApiRooms::ReadPublic(const JsonValue& answer) {
    PublicRoomList list;
    // Levels are at least 1, even if the server sends 0 or less. A missing claimed level equals
    // the level: an answer with only level 5 gives 5 for both.
    list.Level = std::max(ApiJson::Int(answer, "level", 1), 1);
    list.ClaimedLevel = std::max(ApiJson::Int(answer, "claimedLevel", list.Level), 1);
    list.Capped = ApiJson::Bool(answer, "capped");
    for (const JsonValue& room : ApiJson::Rows(answer, "rooms"))
        if (room.IsObject()) list.Rooms.push_back(PublicRoom(room));
    return list;
}

std::vector<RoomInvite> ApiRooms::ReadInvites(const JsonValue& answer) {
    std::vector<RoomInvite> invites;
    // One time for the whole list, so invites with the same remaining time also get the same
    // expiry.
    const std::int64_t now = BackendClock::NowUtc();
    for (const JsonValue& invite : ApiJson::Rows(answer, "invites")) {
        if (!invite.IsObject()) continue;
        invites.push_back({
            .Id = ApiJson::String(invite, "id"),
            .RoomId = ApiJson::String(invite, "roomId"),
            .Code = ApiJson::String(invite, "code"),
            .HostId = ApiJson::String(invite, "hostId"),
            .HostName = ApiJson::String(invite, "hostName"),
            .Mode = ApiJson::String(invite, "mode"),
            .Players = ApiJson::Int(invite, "players"),
            .Capacity = ApiJson::Int(invite, "capacity"),
            .ExpiresUtc = now + ApiJson::Int(invite, "expiresIn"),
        });
    }
    return invites;
}
