/*
 * Runs one room on a clock that advances only in Tick(). If the player is the host, Tick() lets
 * simulated players join, get ready and answer invites; otherwise it readies the guests and lets
 * the simulated host start. Deadlines are kept as times on that clock, while the state of the room
 * and the ready flags are in the data of Info, under the keys from the options. Start() writes the
 * data of a match, and StartOnServer() adds to it.
 */
#include "game/offline/world/PretendRoom.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "game/backend/BackendClock.h"
#include "game/offline/MockBackend.h"
#include "game/offline/world/PretendRooms.h"
#include "game/offline/world/RoomSeats.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// The simulated host waits at least this long before starting a match, in seconds.
constexpr float ShortestStartWait = 2.2f;
// Time until the first simulated guest is ready, in seconds; each further guest takes one more.
constexpr float GuestReadyAfter = 2.5f;
constexpr double AcceptingShare = 0.75;

int Seed(std::string_view text, int number) {
    // Added as unsigned numbers, which wrap around; an overflow of int would be undefined.
    return static_cast<int>(static_cast<std::uint32_t>(MockBackend::StableHash(text))
                            + static_cast<std::uint32_t>(number));
}
} // namespace

bool PretendRoom::IsStarting() const { return Info.Get(world.Options.StateKey) == "starting"; }
bool PretendRoom::IsReady(const LobbyMember& member) const { return member.Get(world.Options.ReadyKey) == "1"; }
bool PretendRoom::AllReady() const {
    // The host's own flag doesn't count, so a room with nobody but the host is ready.
    return std::ranges::all_of(Info.Members, [&](const LobbyMember& m) { return m.IsHost || IsReady(m); });
}

bool PretendRoom::Tick(float seconds) {
    clock += seconds;
    if (!Info.IsHostedBy(world.PlayerId())) {
        // Called first, so that guests who get ready in this tick count when LetHostStart() checks
        // the room.
        const bool readied = ReadyGuests();
        return LetHostStart() || readied;
    }
    // All three run before their results are combined, because || would skip the others after the
    // first true.
    const bool joined = LetSomebodyJoin(), readied = ReadyJoiners(), answered = AnswerInvites();
    return joined || readied || answered;
}

// Without this call `nextJoinAt` is 0, and somebody can join in the first tick.
void PretendRoom::ExpectJoiners() { nextJoinAt = clock + Random::Range(2.5f, 4.5f) / world.Speed(); }

bool PretendRoom::LetSomebodyJoin() {
    // `most` includes the player, hence the + 1: with 3 joiners allowed and 8 places it is 4. As
    // `joiners` also keeps those who left, their places are not filled beyond that number.
    const int most = std::min(Info.MaxPlayers, std::max(world.Options.MockRoomJoiners, 0) + 1);
    const int seat = RoomSeats::FirstOpen(Info), number = static_cast<int>(joiners.size());
    if (clock < nextJoinAt || number >= most - 1 || std::ssize(Info.Members) >= most || seat < 0 || IsStarting())
        return false;

    SeededRandom random(Seed(Info.Id, number * 7919));
    const std::string id = fmt::format("m_join_{}_{}", Info.Code, number);
    RoomSeats::Enter(Info, PretendRooms::Member(world, id, random, false), seat);
    joiners.push_back({id, clock + Random::Range(2.0f, 5.0f) / world.Speed()});
    nextJoinAt = clock + Random::Range(3.0f, 7.0f) / world.Speed();
    return true;
}

bool PretendRoom::ReadyJoiners() {
    bool changed = false;
    for (const Joiner& joiner : joiners) {
        const auto member = std::ranges::find(Info.Members, joiner.PlayerId, &LobbyMember::PlayerId);
        // A joiner who has left is no longer a member and is skipped. One whose flag was cleared
        // gets ready again in the next tick, since ReadyAt has passed.
        if (member == Info.Members.end() || IsReady(*member) || clock < joiner.ReadyAt) continue;
        member->Data.Set(world.Options.ReadyKey, "1");
        changed = true;
    }
    return changed;
}

// The seat must exist and already hold the invitee, whose id and seat number decide the answer. It
// comes after 8 to 14 seconds, whatever the speed. A second call for the seat replaces the first
// answer.
void PretendRoom::ExpectAnswer(int seat) {
    SeededRandom random(Seed(Info.Seats[static_cast<std::size_t>(seat)].InviteePlayerId, seat));
    const float at = clock + 8 + 6 * static_cast<float>(random.NextDouble());
    answers[seat] = {at, random.NextDouble() < AcceptingShare};
}

bool PretendRoom::AnswerInvites() {
    bool changed = false;
    for (auto next = answers.begin(); next != answers.end();) {
        // A copy, because erase() below destroys the entry.
        const auto [index, answer] = *next;
        if (clock < answer.At) {
            ++next;
            continue;
        }
        next = answers.erase(next);
        LobbySeat& seat = Info.Seats[static_cast<std::size_t>(index)];
        // Copied before Enter() or Set() replaces the whole seat and so clears them.
        const std::string playerId = seat.InviteePlayerId, name = seat.InviteeName;
        // Nobody enters once the match is starting; the seat is opened instead.
        if (answer.Accepts && !IsStarting()) {
            SeededRandom random(MockBackend::StableHash(playerId));
            LobbyMember member = PretendRooms::Member(world, playerId, random, false);
            // Replaces the random name from Member() by the one in the invitation.
            member.Data.Set("name", name);
            member.Data.Set(world.Options.ReadyKey, "1");
            RoomSeats::Enter(Info, std::move(member), index);
        } else {
            RoomSeats::Set(seat, LobbySeat::Open);
        }
        Info.Notices.push_back({name, answer.Accepts ? "accepted" : "declined", BackendClock::NowUtc()});
        changed = true;
    }
    return changed;
}

bool PretendRoom::ReadyGuests() {
    bool changed = false;
    for (std::size_t place = 0; place < Info.Members.size(); ++place) {
        LobbyMember& member = Info.Members[place];
        // Guests get ready one after the other by their place among the members: at speed 1, place
        // 1 after 3.5 seconds and place 2 after 4.5. The speed shortens only the first part.
        const bool isDue = clock > GuestReadyAfter / world.Speed() + static_cast<float>(place);
        // PretendRooms::Behind() gives guests this prefix, so neither the player nor the host is
        // changed here.
        if (!member.PlayerId.starts_with("m_guest_") || IsReady(member) || !isDue) continue;
        member.Data.Set(world.Options.ReadyKey, "1");
        changed = true;
    }
    return changed;
}

void PretendRoom::PlanStart() {
    // At speed 2 a draw of 4 gives 2 seconds, which is raised to 2.2.
    hostStartAt = clock + std::max(ShortestStartWait, Random::Range(3.0f, 5.0f) / world.Speed());
}

// A player who is no longer ready cancels the planned start and takes a starting room back to
// waiting. If everybody is ready, the wait begins afresh.
void PretendRoom::HeedPlayer() {
    const LobbyMember* player = Info.Find(world.PlayerId());
    if (!player || player->IsHost) return;
    if (!IsReady(*player)) {
        hostStartAt.reset();
        if (IsStarting()) Info.Data.Set(world.Options.StateKey, "waiting");
    } else if (AllReady()) {
        PlanStart();
    }
}

bool PretendRoom::LetHostStart() {
    const LobbyMember* player = Info.Find(world.PlayerId());
    // Plans only if nothing is planned, or each tick would put the start off. The time stays set
    // after the start, and IsStarting() prevents a second one.
    if (!hostStartAt && player && IsReady(*player) && AllReady()) PlanStart();
    if (!hostStartAt || clock < *hostStartAt || IsStarting()) return false;
    Start("local");
    return true;
}

void PretendRoom::Start(const char* net) {
    Info.Data.Set(world.Options.StateKey, "starting");
    Info.Data.Set("seed", std::to_string(Random::Range(1, 999'999)));
    Info.Data.Set("net", net);
    Info.Data.Set("addr", "");
    Info.Data.Remove("match"); // remove the id of the earlier match, which must not be joined again
    Info.Data.Set("fill", Info.Fill);
    if (Info.Fill == "slots") Info.Data.Set("bots", std::to_string(Info.BotSeats()));
}

void PretendRoom::StartOnServer() {
    hostStartAt.reset();
    // Must come before the lines below, because it removes the match id and clears the address.
    Start("server");
    Info.Data.Set("match", "m_" + Crypto::Guid().substr(0, 16));
    Info.Data.Set("addr", "server.invalid:7777");
}
