/*
 * Holds at most one room for the player and runs it in memory with simulated members. A room
 * begins in CreateAsync, with the player as host, or in EnterAsGuest, which both joining by code
 * and accepting an invitation lead to. Operations on a room note its id, wait for a simulated
 * delay and then fetch it through RequireRoom or RequireHost, so that a room left or replaced
 * meanwhile is not touched. Changes to it end in Change, which stamps the time and raises Updated.
 * Tick drives the simulated side, and received invitations wait in a separate list.
 */
#include "game/offline/MockLobby.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "game/backend/BackendClock.h"
#include "game/backend/BackendError.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/IFriendsService.h"
#include "game/offline/MockBackend.h"
#include "game/offline/world/PretendRooms.h"
#include "game/offline/world/RoomSeats.h"

#include <algorithm>

namespace {
constexpr int SeatCount = 8;     // number of seats in rooms that have seats
constexpr int MostPlayers = 16;  // most players in rooms without seats
constexpr int HighestLevel = 60; // highest level limit that a room can set
constexpr int CodeLength = 6;
constexpr int InviteSeconds = 120;

// Limits outside 0 to 60 move to the nearer end: 75 becomes 60.
int LevelBound(int level) { return std::clamp(level, 0, HighestLevel); }

std::string NewCode() {
    std::string code;
    while (code.size() < CodeLength)
        code += FriendCodes::Alphabet[static_cast<std::size_t>(
            Random::Range(0, static_cast<int>(FriendCodes::Alphabet.size())))];
    return code;
}

// Turns a room code as typed or pasted ("pbaq-2m ") into its standard form. Throws if it is invalid.
std::string CleanCode(std::string_view typed) {
    std::string code = Unicode::ToUpper(Unicode::Trim(typed));
    std::erase_if(code, [](char letter) { return letter == '-' || letter == ' '; });
    // Checked after the separators are gone, so "pbaq-2m" counts as the six characters PBAQ2M.
    if (Unicode::UnitCount(code) != CodeLength)
        throw BackendException(BackendErrorCode::InvalidInput, "code must be 6 characters");
    for (const char32_t point : Unicode::Points(code))
        if (!Unicode::IsLetter(point) && !Unicode::IsDigit(point))
            throw BackendException(BackendErrorCode::InvalidInput, "code characters");
    return code;
}

// Puts the reason and, as text, the player's level and the room's level limits into the error for
// the caller.
BackendException CantJoin(const PublicRoomInfo& listed, int level) {
    BackendException refusal(BackendErrorCode::Forbidden, "join room: " + listed.Reason);
    refusal.Reason = listed.Reason;
    refusal.Details = {{"level", std::to_string(level)},
                       {"levelMin", std::to_string(listed.LevelMin)},
                       {"levelMax", std::to_string(listed.LevelMax)}};
    return refusal;
}
} // namespace

std::optional<LobbyInfo> MockLobby::Current() const {
    if (!room) return std::nullopt;
    return room->Info;
}

// Returns the room with this id. Throws if the player has left it since the operation began.
PretendRoom& MockLobby::RequireRoom(const std::string& id) {
    if (!room || room->Info.Id != id) throw BackendException(BackendErrorCode::NotFound, "not in a lobby");
    return *room;
}

PretendRoom& MockLobby::RequireHost(const std::string& id) {
    // Membership is checked first, so a player who has left gets NotFound, not Forbidden.
    PretendRoom& own = RequireRoom(id);
    if (!own.Info.IsHostedBy(owner.RequirePlayerId()))
        throw BackendException(BackendErrorCode::Forbidden, "only the host");
    return own;
}

// Returns a copy, because a listener of Updated may leave the room.
LobbyInfo MockLobby::Change() {
    // Needs a room: the callers have created or checked one just before.
    room->Info.UpdatedUtc = BackendClock::NowUtc();
    const LobbyInfo now = room->Info;
    Updated(now);
    return now;
}

// Looks in the friend list first, then among the names the owner knows. Otherwise the id seeds the
// random generator, so the same id gets the same made-up name each time.
std::string MockLobby::NameOf(const std::string& playerId) const {
    const std::vector<FriendInfo>& friends = owner.Friends().All();
    const auto known = std::ranges::find(friends, playerId, &FriendInfo::PlayerId);
    if (known != friends.end()) return known->Name;
    if (std::string name = owner.KnownName(playerId); !name.empty()) return name;
    SeededRandom random(MockBackend::StableHash(playerId));
    return owner.RandomName(random);
}

// The unnamed flag is ignored: without options the room is private, and with options IsPublic
// decides. Options also give the room 8 seats and level limits. Without them the size is clamped,
// so 1 player becomes 2 and 40 become 16.
Task<LobbyInfo> MockLobby::CreateAsync(std::string name, int maxPlayers, bool, TextMap data, TextMap memberData,
                                       std::optional<RoomCreateOptions> options) {
    co_await owner.Latency(1.4f);
    owner.RequireWorld("rooms");
    const std::string me = owner.RequirePlayerId();
    LobbyInfo created{.Id = "mock_" + Crypto::Guid().substr(0, 12),
                      .Code = NewCode(),
                      .Name = std::move(name),
                      .HostId = me,
                      .Data = std::move(data)};
    if (options) {
        created.Fill = "slots";
        created.MaxPlayers = SeatCount;
        created.IsPrivate = !options->IsPublic;
        created.LevelMin = LevelBound(options->LevelMin);
        created.LevelMax = LevelBound(options->LevelMax);
        created.Seats = RoomSeats::Row(SeatCount, options->Seats);
    } else {
        created.MaxPlayers = std::clamp(maxPlayers, 2, MostPlayers);
        created.IsPrivate = true;
        created.Seats = RoomSeats::Row(created.MaxPlayers);
    }
    // The host takes seat 0, which SetSeatAsync refuses to change.
    RoomSeats::Enter(created, {.PlayerId = me, .IsHost = true, .Data = std::move(memberData)}, 0);
    // Replaces any earlier room. Operations still waiting on that one then fail in RequireRoom,
    // because the id differs.
    room.emplace(owner, std::move(created)).ExpectJoiners();
    co_return Change();
}

// A code need not be in the public list: an unlisted one still leads to a room, with a null entry
// passed to Behind. A listed room is refused when its CanJoin is false.
Task<LobbyInfo> MockLobby::JoinByCodeAsync(std::string code, TextMap memberData) {
    co_await owner.Latency(1.6f);
    owner.RequireWorld("rooms");
    const std::string clean = CleanCode(code);
    // Well-formed codes are otherwise accepted even if no room is listed, so this prefix is what
    // makes the "no such room" error reachable offline.
    if (clean.starts_with("ZZ")) throw BackendException(BackendErrorCode::NotFound, "no such room");
    const PublicRoomList list = PretendRooms::Public(owner);
    const auto found = std::ranges::find(list.Rooms, clean, &PublicRoomInfo::Code);
    const PublicRoomInfo* listed = found == list.Rooms.end() ? nullptr : &*found;
    if (listed && !listed->CanJoin) throw CantJoin(*listed, list.Level);
    co_return EnterAsGuest(PretendRooms::Behind(owner, clean, listed), std::move(memberData));
}

LobbyInfo MockLobby::EnterAsGuest(LobbyInfo entered, TextMap memberData) {
    const int seat = RoomSeats::FirstOpen(entered); // the player's seat; -1 if none is open: they join without a seat
    RoomSeats::Enter(entered, {.PlayerId = owner.RequirePlayerId(), .Data = std::move(memberData)}, seat);
    room.emplace(owner, std::move(entered));
    return Change();
}

// Clears the room before waiting, so that no late answer can bring the player back.
Task<> MockLobby::LeaveAsync() {
    room.reset();
    co_await owner.Latency(0.6f);
}

Task<> MockLobby::UpdateLobbyDataAsync(TextMap data) {
    // The id is taken before the wait, because the player may be in another room afterwards.
    // Without a room it is empty, and RequireRoom throws.
    const std::string id = RoomId();
    co_await owner.Latency(0.5f);
    RequireHost(id).Info.Data.SetAll(data);
    Change();
}

Task<> MockLobby::UpdateMemberDataAsync(TextMap data) {
    const std::string id = RoomId();
    co_await owner.Latency(0.5f);
    PretendRoom& entered = RequireRoom(id);
    const auto me = std::ranges::find(entered.Info.Members, owner.RequirePlayerId(), &LobbyMember::PlayerId);
    if (me == entered.Info.Members.end()) throw BackendException(BackendErrorCode::NotFound, "not a member");
    me->Data.SetAll(data);
    entered.HeedPlayer();
    Change();
}

Task<> MockLobby::KickAsync(std::string playerId) {
    const std::string id = RoomId();
    co_await owner.Latency(0.5f);
    RoomSeats::Leave(RequireHost(id).Info, playerId);
    Change();
}

Task<std::optional<LobbyInfo>> MockLobby::RefreshAsync() {
    co_await owner.Latency(0.4f);
    // There is no server to ask, so the answer is the room in memory, or nothing if the player is
    // in none.
    co_return Current();
}

// Ignores the address passed by the caller and starts the room with "local" instead.
Task<LobbyInfo> MockLobby::StartAsync(std::string) {
    const std::string id = RoomId();
    co_await owner.Latency(0.5f);
    RequireHost(id).Start("local");
    co_return Change();
}

Task<> MockLobby::SetSeatAsync(int index, std::string state) {
    const std::string id = RoomId();
    co_await owner.Latency(0.4f);
    PretendRoom& own = RequireHost(id);
    // Seat 0 is the host's, so the first seat that can be changed is 1. In a room with 8 seats the
    // last is 7.
    if (index < 1 || index >= std::ssize(own.Info.Seats))
        throw BackendException(BackendErrorCode::InvalidInput, "bad seat");
    LobbySeat& seat = own.Info.Seats[static_cast<std::size_t>(index)];
    // A seat held by a member is refused, but one with a pending invitation may be changed, which
    // is why its expected answer is dropped below.
    if (seat.State == LobbySeat::Member) throw BackendException(BackendErrorCode::Conflict, "seat taken");
    RoomSeats::Set(seat, state);
    own.ForgetAnswer(index);
    own.Info.Fill = "slots";
    Change();
}

Task<> MockLobby::SetSettingsAsync(bool isPublic, int levelMin, int levelMax) {
    const std::string id = RoomId();
    co_await owner.Latency(0.4f);
    LobbyInfo& own = RequireHost(id).Info;
    own.IsPrivate = !isPublic;
    own.LevelMin = LevelBound(levelMin);
    own.LevelMax = LevelBound(levelMax);
    Change();
}

Task<> MockLobby::InviteAsync(std::string playerId, int seat) {
    const std::string id = RoomId();
    co_await owner.Latency(0.5f);
    PretendRoom& own = RequireHost(id);
    std::vector<LobbySeat>& seats = own.Info.Seats;
    if (own.Info.Find(playerId)) throw BackendException(BackendErrorCode::Conflict, "already a member");
    // Inviting a player who already has an invitation succeeds without doing anything, so the same
    // player is not invited to two seats.
    if (std::ranges::find(seats, playerId, &LobbySeat::InviteePlayerId) != seats.end()) co_return;

    const LobbySeat* wanted = seat > 0 ? own.Info.Seat(seat) : nullptr;
    // The requested seat is used only if no member or invitation holds it. If seat 3 is taken, or
    // the argument is 0 or less, the first open seat is used instead.
    const bool isFree = wanted && wanted->State != LobbySeat::Member && wanted->State != LobbySeat::Invited;
    const int index = isFree ? seat : RoomSeats::FirstOpen(own.Info);
    if (index < 0) throw BackendException(BackendErrorCode::Full, "room full");
    // Replaces the whole seat, so nothing of its earlier state remains.
    seats[static_cast<std::size_t>(index)] = {.Index = index,
                                              .State = std::string(LobbySeat::Invited),
                                              .InviteId = "mi_" + Crypto::Guid().substr(0, 10),
                                              .InviteePlayerId = playerId,
                                              .InviteeName = NameOf(playerId),
                                              .InviteExpiresUtc = BackendClock::NowUtc() + InviteSeconds};
    own.ExpectAnswer(index);
    Change();
}

Task<PublicRoomList> MockLobby::ListPublicAsync() {
    co_await owner.Latency(0.9f);
    owner.RequireWorld("rooms");
    co_return PretendRooms::Public(owner);
}

Task<std::vector<RoomInvite>> MockLobby::GetInvitesAsync() {
    co_await owner.Latency(0.3f);
    // Expired invitations are removed when the list is read. An invitation counts as expired from
    // the exact second in ExpiresUtc.
    std::erase_if(incoming, [](const RoomInvite& invite) { return BackendClock::NowUtc() >= invite.ExpiresUtc; });
    co_return incoming;
}

Task<LobbyInfo> MockLobby::AcceptInviteAsync(std::string inviteId, TextMap memberData) {
    co_await owner.Latency(1.2f);
    owner.RequireWorld("rooms");
    const auto found = std::ranges::find(incoming, inviteId, &RoomInvite::Id);
    if (found == incoming.end()) throw BackendException(BackendErrorCode::NotFound, "invite not found");
    // Copied, because the erase below makes the iterator invalid while the values are still
    // needed. The invitation can be used only once.
    const RoomInvite invite = *found;
    incoming.erase(found);
    // Carries the host, mode and player count of the invitation over to the room, which is not
    // looked up in the public list.
    const PublicRoomInfo known{.HostName = invite.HostName, .Mode = invite.Mode, .Players = invite.Players};
    LobbyInfo entered = PretendRooms::Behind(owner, invite.Code, &known);
    entered.IsPrivate = true;
    co_return EnterAsGuest(std::move(entered), std::move(memberData));
}

Task<> MockLobby::DeclineInviteAsync(std::string inviteId) {
    co_await owner.Latency(0.3f);
    std::erase_if(incoming, [&](const RoomInvite& invite) { return invite.Id == inviteId; });
}

void MockLobby::Tick(float seconds) {
    // Updated is raised only if the simulation reports a change, not on every frame.
    if (room && room->Tick(seconds)) Change();
}

RoomInvite MockLobby::QueueInvite() { return incoming.emplace_back(PretendRooms::Invite(owner)); }

bool MockLobby::PretendHostStarts() {
    const std::string me = owner.PlayerId();
    // A room hosted by the player is refused here; it starts through StartAsync.
    if (!room || me.empty() || room->Info.IsHostedBy(me)) return false;
    room->StartOnServer();
    Change();
    return true;
}
