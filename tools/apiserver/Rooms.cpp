/*
 * Carries a room from its creation through joining, invitations, seat changes and the match start
 * until its host leaves. Creating, joining and accepting an invitation all end in Enter, which
 * takes the player out of other rooms and fills a seat, while leaving, being kicked and falling
 * silent end in Leave. The two keep Members and Seats in step, so that a member holds exactly one
 * seat. No timer runs here: requests call ForgetSilent first, and that is when timeouts take
 * effect. Changed raises the version that is sent with the room.
 */
#include "tools/apiserver/Rooms.h"

#include "engine/base/Crypto.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/backend/FriendCodes.h"
#include "tools/apiserver/World.h"

#include <algorithm>
#include <cctype>
#include <fmt/format.h>
#include <random>

using namespace Served;

namespace {
constexpr std::size_t CodeLength = 6;
constexpr int SeatsOfSeated = 8, MostSeats = 16, HighestLevel = 60;
constexpr std::int64_t InviteLasts = 120; // seconds
constexpr double MemberLasts = 60;        // seconds without a call; the game calls every 1.5
constexpr int HighestSeed = 999'998;

// Reads an object whose values are all texts: the game can't read other ones.
TextMap ReadTexts(const JsonValue& object, std::string_view key) {
    if (!object[key].IsObject()) throw Refusal{400, fmt::format("{}_missing", key)};
    TextMap texts;
    for (const auto& [name, value] : object[key].Members()) texts.Set(name, RequiredText(object[key], name));
    return texts;
}

// Callers can choose only between bot, locked and open. Other texts become open, so a request
// can't mark a seat as taken or invited without a player behind it.
std::string Choice(std::string_view state) {
    return std::string(state == LobbySeat::Bot || state == LobbySeat::Locked ? state : LobbySeat::Open);
}

// Resets everything but the index, including the player and the invitation. Code that still needs
// the invitee's name must read it before this call.
void Free(LobbySeat& seat, std::string_view state = LobbySeat::Open) {
    seat = {.Index = seat.Index, .State = std::string(state)};
}

// Keeps limits within 0 to 60, so 75 becomes 60. LevelRefusal reads a maximum of 0 as no limit.
int ReadLevel(const JsonValue& body, std::string_view key) { return std::clamp(body[key].Int(), 0, HighestLevel); }
} // namespace

// The id must not be empty, because an open seat has both ids empty and would match.
LobbySeat* Room::SeatOf(std::string_view playerId) {
    const auto found = std::ranges::find_if(
        Seats, [&](const LobbySeat& seat) { return seat.PlayerId == playerId || seat.InviteePlayerId == playerId; });
    return found == Seats.end() ? nullptr : &*found;
}

LobbySeat* Room::FreeSeat() {
    const auto found = std::ranges::find(Seats, LobbySeat::Open, &LobbySeat::State);
    return found == Seats.end() ? nullptr : &*found;
}

// With 8 seats, of which 2 are bots and 1 is locked, this gives 5. Taken and invited seats count
// too.
int Room::Capacity() const {
    return static_cast<int>(std::ranges::count_if(
        Seats, [](const LobbySeat& seat) { return seat.State != LobbySeat::Bot && seat.State != LobbySeat::Locked; }));
}

// Draws again until no room has the code, closed rooms included. The cast to unsigned char keeps
// bytes above 127 from turning into negative numbers and so into a wrong index.
std::string Rooms::NewCode() const {
    for (;;) {
        std::string code;
        for (const char byte : Crypto::RandomBytes(CodeLength))
            code += FriendCodes::Alphabet[static_cast<unsigned char>(byte) % FriendCodes::Alphabet.size()];
        if (std::ranges::none_of(rooms, [&](const auto& entry) { return entry.second.Code == code; })) return code;
    }
}

std::string Rooms::NameOf(std::string_view playerId) const {
    const Account* player = world.Accounts.Find(playerId);
    return player ? player->Name : "";
}

void Rooms::Changed(Room& room) {
    ++room.Version;
    room.UpdatedUtc = world.Now() / 1000;
}

Room& Rooms::Create(const Call& call) {
    Account& me = world.Accounts.Require(call);
    const JsonValue& body = call.Body;
    Room made;
    made.Id = "r_" + Crypto::Guid().substr(0, 16);
    made.Code = NewCode();
    made.Name = RequiredText(body, "name");
    made.HostId = me.Id;
    made.Data = ReadTexts(body, "data");
    TextMap member = ReadTexts(body, "member");
    // A request with "seats" gets 8 seats that are set one by one. Without it, the size comes from
    // "maxPlayers", limited to 2 to 16, so 40 becomes 16.
    const bool seated = body.Find("seats");
    made.MaxPlayers = seated ? SeatsOfSeated : std::clamp(body["maxPlayers"].Int(), 2, MostSeats);
    made.Fill = seated ? "slots" : "mode";
    made.IsPrivate = body["visibility"].Text() != "public";
    made.LevelMin = ReadLevel(body, "levelMin");
    made.LevelMax = ReadLevel(body, "levelMax");
    for (int index = 0; index < made.MaxPlayers; ++index) // the first seat is the host's
        made.Seats.push_back({.Index = index, .State = Choice(index == 0 ? "" : body["seats"][index].Text())});

    // std::move is only a cast, so made.Id is still intact when it is read as the key. The map
    // doesn't move its entries, so the reference stays valid while Enter works on other rooms.
    Room& room = rooms[made.Id] = std::move(made);
    Enter(room, me, std::move(member), room.Seats[0]);
    return room;
}

Room& Rooms::Join(const Call& call) {
    Account& me = world.Accounts.Require(call);
    ForgetSilent();
    TextMap data = ReadTexts(call.Body, "member");
    // Accepts codes as people type them: " ab-12 cd" becomes "AB12CD".
    std::string code = Unicode::ToUpper(Unicode::Trim(RequiredText(call.Body, "code")));
    std::erase_if(code, [](char letter) { return letter == ' ' || letter == '-'; });
    const bool plain = std::ranges::all_of(code, [](unsigned char letter) { return std::isalnum(letter); });
    if (code.size() != CodeLength || !plain) throw Refusal{400, "bad_code"};
    const auto found = std::ranges::find_if(
        rooms, [&](const auto& entry) { return !entry.second.Closed && entry.second.Code == code; });
    if (found == rooms.end()) throw Refusal{404, "no_such_room"};

    Room& room = found->second;
    // Has to come before LevelRefusal, which judges by the account's level.
    if (const std::optional<int> level = Parse::Int(data.Get("level"))) me.Level = *level;
    LobbySeat* seat = room.SeatOf(me.Id);
    // A member gets the same seat back, even after the start and whatever the level limits are
    // now.
    if (room.Find(me.Id)) { // rejoining after the player's game was closed or crashed
        Enter(room, me, std::move(data), *seat);
        return room;
    }
    if (room.IsStarting()) throw Refusal{409, "room_started"};
    // A seat here was reserved by an invitation, which lifts the level limits.
    if (Refusal refusal = LevelRefusal(room, me); !refusal.Reason.empty() && !seat) throw refusal;
    if (!seat) seat = room.FreeSeat();
    if (!seat) throw Refusal{409, "room_full"};
    Enter(room, me, std::move(data), *seat);
    return room;
}

// Puts the player into the given seat, or renews the entry of someone who is already a member.
// LeaveAll keeps the rule of one room per player, and it closes another room that the player
// hosts.
void Rooms::Enter(Room& room, Account& player, TextMap data, LobbySeat& seat) {
    if (!room.Find(player.Id)) {
        LeaveAll(player.Id);
        room.Members.push_back({.PlayerId = player.Id, .IsHost = player.Id == room.HostId});
    }
    // Must come before Free, which erases the invitation and the name.
    if (!seat.InviteId.empty()) room.Notices.push_back({seat.InviteeName, "accepted", world.Now() / 1000});
    Free(seat, LobbySeat::Member);
    seat.PlayerId = player.Id;
    std::ranges::find(room.Members, player.Id, &LobbyMember::PlayerId)->Data = std::move(data);
    // Require turns away players listed in Kicked, so someone who enters again has to come off the
    // list.
    room.Kicked.erase(player.Id);
    room.HeardAt[player.Id] = RealSeconds();
    Changed(room);
}

// Removes a player from a room. If the host leaves, the room closes for everyone.
void Rooms::Leave(Room& room, std::string_view playerId) {
    if (room.HostId == playerId) {
        room.Closed = true;
        world.GameServers.Release(room.Get("match"));
    }
    std::erase_if(room.Members, [&](const LobbyMember& member) { return member.PlayerId == playerId; });
    if (LobbySeat* seat = room.SeatOf(playerId)) Free(*seat);
    Changed(room);
}

void Rooms::LeaveAll(std::string_view playerId) {
    for (auto& [id, room] : rooms)
        if (!room.Closed && room.Find(playerId)) Leave(room, playerId);
}

// LeaveAll looks only at rooms where the player is a member. Seats reserved by invitations need
// the second pass.
void Rooms::Forget(std::string_view accountId) {
    LeaveAll(accountId);
    for (auto& [id, room] : rooms)
        if (LobbySeat* invited = room.SeatOf(accountId)) Free(*invited);
}

void Rooms::ForgetSilent() {
    const std::int64_t now = world.Now() / 1000;
    for (auto& [id, room] : rooms) {
        if (room.Closed) continue;
        for (LobbySeat& seat : room.Seats)
            if (!seat.InviteId.empty() && seat.InviteExpiresUtc <= now) {
                Free(seat);
                Changed(room);
            }
        // Goes through a copy, because Leave erases from room.Members and gets the id as a view
        // that must outlive the erasing. A member last heard at second 100 stays until 160 and is
        // removed after that.
        for (const LobbyMember& member : std::vector(room.Members))
            if (RealSeconds() - room.HeardAt[member.PlayerId] > MemberLasts) Leave(room, member.PlayerId);
    }
}

void Rooms::SetData(Room& room, const Call& call) {
    const TextMap data = ReadTexts(call.Body, "data");
    room.Data.SetAll(data);
    // IsStarting reads the data just set, so a host who changes the state away from "starting"
    // also gives up the game server.
    if (!room.IsStarting()) world.GameServers.Release(room.Get("match"));
    Changed(room);
}

void Rooms::SetMember(Room& room, const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    // The search can't fail, as Require has already found the caller among the members.
    std::ranges::find(room.Members, me, &LobbyMember::PlayerId)->Data.SetAll(ReadTexts(call.Body, "data"));
    Changed(room);
}

// Kicking someone who isn't in the room changes nothing and isn't an error. The entry in Kicked
// lets Require tell the player why the room is gone.
void Rooms::Kick(Room& room, const Call& call) {
    const std::string player = RequiredText(call.Body, "id");
    if (player == room.HostId) throw Refusal{400, "own_id"};
    if (!room.Find(player)) return;
    Leave(room, player);
    room.Kicked.insert(player);
}

void Rooms::SetSeat(Room& room, const Call& call) {
    const int index = call.Body["index"].Int(-1);
    // Seat 0 belongs to the host and can't be changed. A missing index reads as -1 and is refused
    // too.
    if (index < 1 || index >= room.MaxPlayers) throw Refusal{400, "bad_seat"};
    LobbySeat& seat = room.Seats[index];
    if (seat.State == LobbySeat::Member) throw Refusal{409, "seat_taken"};
    // On an invited seat this also withdraws the invitation, since FindInvite no longer finds its
    // id.
    Free(seat, Choice(RequiredText(call.Body, "state")));
    room.Fill = "slots";
    Changed(room);
}

// Texts other than "public" make the room private. New level limits apply to later joins; present
// members stay.
void Rooms::SetSettings(Room& room, const Call& call) {
    room.IsPrivate = RequiredText(call.Body, "visibility") != "public";
    room.LevelMin = ReadLevel(call.Body, "levelMin");
    room.LevelMax = ReadLevel(call.Body, "levelMax");
    Changed(room);
}

void Rooms::Invite(Room& room, const Call& call) {
    const Account* player = world.Accounts.Find(RequiredText(call.Body, "id"));
    // A player who has blocked the host gives the same answer as an unknown one, so the host can't
    // tell the two apart.
    if (!player || player->Blocked.contains(room.HostId)) throw Refusal{404, "no_such_player"};
    if (room.Find(player->Id)) throw Refusal{409, "already_a_member"};
    // Already invited: the invitation keeps its id and its expiry.
    if (room.SeatOf(player->Id)) return;
    const int wanted = call.Body["seat"].Int();
    const LobbySeat* named = wanted > 0 ? room.Seat(wanted) : nullptr;
    // The host may name a bot or locked seat for the guest. If the named seat is taken or already
    // reserved, the first open one is used instead.
    const bool free = named && named->State != LobbySeat::Member && named->State != LobbySeat::Invited;
    LobbySeat* seat = free ? &room.Seats[wanted] : room.FreeSeat();
    if (!seat) throw Refusal{409, "room_full"};
    Free(*seat, LobbySeat::Invited);
    seat->InviteId = "i_" + Crypto::Guid().substr(0, 16);
    seat->InviteePlayerId = player->Id;
    seat->InviteeName = player->Name;
    seat->InviteExpiresUtc = world.Now() / 1000 + InviteLasts;
    Changed(room);
}

// Expired invitations are dropped before the search, so they end in "no_such_invite". The pointers
// lead into the stored room, and callers edit it through them.
std::pair<Room*, LobbySeat*> Rooms::FindInvite(const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    ForgetSilent();
    for (auto& [id, room] : rooms) {
        LobbySeat* seat = room.Closed ? nullptr : room.SeatOf(me);
        if (seat && seat->InviteId == call.Names[0]) return {&room, seat};
    }
    throw Refusal{404, "no_such_invite"};
}

// The level limits aren't checked: the invitation stands in for them, as in Join.
Room& Rooms::AcceptInvite(const Call& call) {
    const auto [room, seat] = FindInvite(call);
    TextMap data = ReadTexts(call.Body, "member");
    if (room->IsStarting()) throw Refusal{409, "room_started"};
    Enter(*room, world.Accounts.Require(call), std::move(data), *seat);
    return *room;
}

void Rooms::DeclineInvite(const Call& call) {
    const auto [room, seat] = FindInvite(call);
    room->Notices.push_back({seat->InviteeName, "declined", world.Now() / 1000});
    Free(*seat);
    Changed(*room);
}

// Starts the room's match: on an idle game server if there is one, else on the host's device, else on each device
// alone.
void Rooms::Start(Room& room, const Call& call) {
    // Uses the id of the previous match, so it must run before the data gets the new one.
    world.GameServers.Release(room.Get("match"));
    const std::string direct = call.Body["direct"].Text(), match = "m_" + Crypto::Guid().substr(0, 16);
    // "host:7777" gives 7777. Without a colon, rfind returns npos, and adding 1 wraps around to 0,
    // so the whole text is read. A port of 0 means that the host offers no direct connection.
    const int port = Parse::Int(direct.substr(direct.rfind(':') + 1)).value_or(0);
    const std::optional<std::string> server =
        world.GameServers.Reserve({.Match = match,
                                   .Room = room.Code,
                                   .Mode = room.Get("mode"),
                                   .Epoch = ++room.Epoch,
                                   .Expected = static_cast<int>(room.Members.size()),
                                   .Fill = room.Fill,
                                   .Bots = room.BotSeats()});
    // The state "starting" makes Join refuse newcomers and hides the room from the public list.
    // The seed lies between 1 and 999998, as the remainder is at most 999997. The epoch was raised
    // in the call above, so the server and the players get the same number.
    room.Data.SetAll({{"state", "starting"},
                      {"seed", fmt::format("{}", 1 + std::random_device()() % HighestSeed)},
                      {"match", match},
                      {"epoch", fmt::format("{}", room.Epoch)},
                      {"net", server     ? "server"
                              : port > 0 ? "direct"
                                         : "local"},
                      {"addr", server     ? *server
                               : port > 0 ? fmt::format("127.0.0.1:{}", port) // everything runs on this machine
                                          : ""},
                      {"fill", room.Fill}});
    // The number of bots is told only when seats are set one by one. Otherwise it is removed, so
    // that no count from an earlier start remains.
    if (room.Fill == "slots")
        room.Data.Set("bots", fmt::format("{}", room.BotSeats()));
    else
        room.Data.Remove("bots");
    Changed(room);
}
