/*
 * Builds the rooms, members and invitations of simulated players from seeded random numbers.
 * Public() lists rooms and checks them against the player's level, Behind() turns a code into a
 * complete room, and Invite() makes an invitation whose ids fit the room that Behind() creates for
 * its code. Member() draws from the generator it is given, so the order of the draws decides who
 * appears.
 */
#include "game/offline/world/PretendRooms.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "game/backend/BackendClock.h"
#include "game/backend/FlatJson.h"
#include "game/backend/IFriendsService.h"
#include "game/offline/MockBackend.h"
#include "game/offline/world/RoomSeats.h"

#include <algorithm>
#include <fmt/format.h>
#include <tuple>

namespace {
constexpr std::int64_t InviteSeconds = 120;
constexpr int OutOfReach = 6; // one room requires this many levels more than the player has, so it can't be joined

// A LevelMax of 0 means no upper limit. A LevelMin of 0 excludes nobody, since levels start at 1.
struct PublicRoom {
    int Players, Capacity, LevelMin, LevelMax;
};
constexpr PublicRoom PublicRooms[] = {{3, 6, 0, 0},  {1, 4, 0, 0},          {5, 8, 5, 0},
                                      {2, 4, 0, 20}, {4, 8, OutOfReach, 0}, {6, 8, 10, 0}};
constexpr int OutOfReachRoom = 4; // index of the room that requires OutOfReach levels more than the player has

// The callback can be unset or throw. The level is then 1, as it is for any lower value.
int LevelOf(const BackendOptions& options) {
    try {
        if (options.LocalPlayerLevel) return std::max(options.LocalPlayerLevel(), 1);
    } catch (...) {
    }
    return 1;
}
} // namespace

// Draws the look first and then the name. Another order would change the members that belong to a
// seed.
LobbyMember PretendRooms::Member(const MockBackend& world, const std::string& playerId, SeededRandom& random,
                                 bool isHost) {
    LobbyMember member{.PlayerId = playerId, .IsHost = isHost, .Data = FlatJson::Read(world.RandomMetadata(random))};
    member.Data.Set("name", world.RandomName(random));
    member.Data.Set(world.Options.ReadyKey, isHost ? "1" : "0");
    return member;
}

PublicRoomList PretendRooms::Public(const MockBackend& world) {
    const std::vector<std::string>& modes = world.Options.MockLobbyModes;
    PublicRoomList list;
    list.Level = list.ClaimedLevel = LevelOf(world.Options);
    for (int index = 0; const PublicRoom& kind : PublicRooms) {
        PublicRoomInfo& room = list.Rooms.emplace_back();
        room.Id = fmt::format("mock_pub_{}", index);
        // The first room gets PBAQ2M, the second PBBQ3M.
        room.Code = fmt::format("PB{}Q{}M", static_cast<char>('A' + index), index + 2);
        room.HostId = "m_host_" + room.Code;
        // The seed depends only on the index, so a room keeps its host's name each time the list
        // is made.
        SeededRandom random(4021 + 131 * index);
        room.HostName = world.RandomName(random);
        // Goes through the modes in steps of three: with four modes, the six rooms get 1, 0, 3, 2,
        // 1, 0.
        room.Mode = modes.empty() ? "sumo" : modes[(3 * static_cast<std::size_t>(index) + 1) % modes.size()];
        room.Players = kind.Players;
        room.Capacity = kind.Capacity;
        // This limit moves with the player: at level 3 it is 9, so the list contains a room that
        // is too high at any level.
        room.LevelMin = index == OutOfReachRoom ? list.Level + OutOfReach : kind.LevelMin;
        room.LevelMax = kind.LevelMax;
        if (room.LevelMin > list.Level)
            room.Reason = "level_too_low";
        else if (room.LevelMax > 0 && list.Level > room.LevelMax)
            room.Reason = "level_too_high";
        room.CanJoin = room.Reason.empty();
        ++index;
    }
    // False sorts before true, so rooms that can be joined come first. The negative count puts
    // fuller rooms first within each group.
    std::ranges::sort(list.Rooms, {},
                      [](const PublicRoomInfo& room) { return std::tuple(!room.CanJoin, -room.Players); });
    return list;
}

// `listed` is null if the code has no entry in the public list. The room is then private, and its
// mode and number of guests are drawn at random.
LobbyInfo PretendRooms::Behind(const MockBackend& world, const std::string& code, const PublicRoomInfo* listed) {
    const std::vector<std::string>& modes = world.Options.MockLobbyModes;
    SeededRandom random(MockBackend::StableHash(code));
    LobbyInfo room;
    room.Id = "mock_" + Unicode::ToLower(code);
    room.Code = code;
    room.HostId = "m_host_" + code;
    room.Fill = "slots";
    room.MaxPlayers = 8;
    room.IsPrivate = !listed;
    // Once the host has taken the first seat, three are open. The limit of three guests below
    // relies on this: each of them finds a seat.
    room.Seats = RoomSeats::Row(8, {"open", "open", "open", "open", "bot", "bot", "locked", "locked"});
    if (listed) {
        room.LevelMin = listed->LevelMin;
        room.LevelMax = listed->LevelMax;
    }
    if (listed && !listed->Mode.empty())
        room.Data.Set("mode", listed->Mode);
    else if (!modes.empty())
        room.Data.Set("mode", modes[static_cast<std::size_t>(random.Next(static_cast<int>(modes.size())))]);
    room.Data.Set(world.Options.StateKey, "waiting");

    LobbyMember host = Member(world, room.HostId, random, true);
    // Public() drew the name from another seed, so it is copied to show the same host in the list
    // and in the room.
    if (listed && !listed->HostName.empty()) host.Data.Set("name", listed->HostName);
    room.Name = host.Get("name", "Room");
    RoomSeats::Enter(room, std::move(host), 0);

    // The listed number includes the host: 3 players give 2 guests, while 6 give only 3 because of
    // the open seats.
    const int guests = listed ? std::clamp(listed->Players - 1, 0, 3) : random.Next(1, 3);
    for (int guest = 0; guest < guests; ++guest) {
        LobbyMember member = Member(world, fmt::format("m_guest_{}_{}", code, guest), random, false);
        // Replaces the "0" from Member() for about 60% of the guests. PretendRoom readies the
        // others later.
        member.Data.Set(world.Options.ReadyKey, random.NextDouble() < 0.6 ? "1" : "0");
        RoomSeats::Enter(room, std::move(member), RoomSeats::FirstOpen(room));
    }
    return room;
}

RoomInvite PretendRooms::Invite(MockBackend& world) {
    const std::vector<std::string>& modes = world.Options.MockLobbyModes;
    const std::int64_t now = BackendClock::NowUtc();
    SeededRandom random(static_cast<int>(now % 100'000));
    RoomInvite invite;
    invite.Id = "mi_in_" + Crypto::Guid().substr(0, 8);
    // Drawn even if a friend's name replaces it, so that the code and mode below don't depend on
    // the friend list.
    invite.HostName = world.RandomName(random);
    const std::vector<FriendInfo>& friends = world.Friends().All();
    // Takes the first confirmed friend; pending requests are passed over.
    if (const auto known = std::ranges::find(friends, FriendState::Friend, &FriendInfo::State); known != friends.end())
        invite.HostName = known->Name;
    const char letter = static_cast<char>('A' + random.Next(20));
    invite.Code = fmt::format("INV{}{}K", letter, random.Next(2, 9));
    // Built as in Behind(), so that the invitation and the room made from its code have the same
    // ids.
    invite.RoomId = "mock_" + Unicode::ToLower(invite.Code);
    invite.HostId = "m_host_" + invite.Code;
    invite.Mode = modes.empty() ? "sumo" : modes[static_cast<std::size_t>(random.Next(static_cast<int>(modes.size())))];
    invite.Players = 2;
    invite.Capacity = 4;
    invite.ExpiresUtc = now + InviteSeconds;
    return invite;
}
