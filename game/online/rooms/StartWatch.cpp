/*
 * Follows one room start at a time by its key, until it is taken, missed or gone. See() stores the
 * key and the time, IsDue() paces the attempts, and Offer() checks the key again, builds the start
 * data and passes it to the handler. A finished key moves from `pending` to `handled`, so See()
 * ignores it when the same room data arrives again.
 */
#include "game/online/rooms/StartWatch.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr double RetryPeriod = 0.25; // seconds between two attempts to join a room's match
constexpr int MostBots = 7;

// Identifies the start of a room's match. Empty unless the room is starting.
std::string KeyOf(const LobbyInfo& room) {
    if (room.Get(RoomSession::KeyState) != RoomSession::StateStarting) return {};
    const std::string match = room.Get(RoomSession::KeyMatch), seed = room.Get(RoomSession::KeySeed);
    // The match id wins; without one, seed 42 gives "seed:42". With neither, the key is empty and
    // the start is not tracked.
    return !match.empty() || seed.empty() ? match : "seed:" + seed;
}

RoomStart Build(const LobbyInfo& room) {
    const auto number = [&](std::string_view key) { return Parse::Int(room.Get(key)); };
    RoomStart start{.ModeId = RoomSession::ModeId(),
                    .Seed = number(RoomSession::KeySeed).value_or(0),
                    .Members = RoomSession::Members(),
                    .Net = room.Get(RoomSession::KeyNet, RoomSession::NetLocal),
                    .Address = room.Get(RoomSession::KeyAddr),
                    .RoomCode = room.Code,
                    .IsHost = RoomSession::IsHost(),
                    .Match = room.Get(RoomSession::KeyMatch),
                    .Epoch = number(RoomSession::KeyEpoch).value_or(0)};
    // Other fill values leave Bots at its default. A count of 12 becomes 7, and -1 becomes 0.
    if (room.Get(RoomSession::KeyFill) == "slots")
        if (const std::optional<int> bots = Parse::Int(room.Get(RoomSession::KeyBots, "0")))
            start.Bots = std::clamp(*bots, 0, MostBots);
    // Skill grows with the member's level: level 4 gives 0.65, and from level 14 on it stays at
    // 0.9.
    for (const RoomMember& member : start.Members)
        if (!member.IsMe)
            start.Lineup.push_back({.NameKey = "=" + member.Name,
                                    .Style = member.Style,
                                    .Color = member.Color,
                                    .Skill = std::clamp(0.55f + 0.025f * static_cast<float>(member.Level), 0.5f, 0.9f),
                                    .Outfit = member.Outfit});
    return start;
}
} // namespace

void StartWatch::See(const LobbyInfo& room) {
    std::string key = KeyOf(room);
    if (key.empty()) return pending.clear();
    // Seeing the same start again must not renew `pendingSince`, or the time limit in Offer()
    // would never run out.
    if (key == handled || key == pending) return;
    Log::Info(fmt::format("[Quorbel] Oda başlatıldı: {} ({}, maç {})", room.Get(RoomSession::KeyMode),
                          room.Get(RoomSession::KeyNet), key));
    pending = std::move(key);
    pendingSince = Clock::RealTime();
}

StartWatch::Outcome StartWatch::Offer(const LobbyInfo& room, const std::function<bool(const RoomStart&)>& handler) {
    if (pending.empty()) return Outcome::Nothing;
    if (KeyOf(room) != pending) {
        pending.clear();
        return Outcome::Nothing;
    }
    if (Clock::RealTime() - pendingSince > RoomSession::LateStartSeconds) {
        Log::Info(fmt::format("[Quorbel] Oda maçı kaçırıldı (çok geç): {}", pending));
        // Setting `handled` as well keeps See() from queuing the missed start again.
        handled = missed = std::exchange(pending, {});
        return Outcome::Missed;
    }
    // A refusal leaves `pending` and its time untouched, so a later call can try again.
    if (!handler || !handler(Build(room))) return Outcome::Nothing;
    handled = std::exchange(pending, {});
    return Outcome::Taken;
}

// Returning true uses up the turn: after a true at 10.0 s, the next can come at 10.25 s.
bool StartWatch::IsDue() {
    if (pending.empty() || Clock::RealTime() < retryAt) return false;
    retryAt = Clock::RealTime() + RetryPeriod;
    return true;
}

void StartWatch::Skip(const LobbyInfo& room) { handled = missed = KeyOf(room); }
void StartWatch::MarkMissed(const LobbyInfo& room) { missed = KeyOf(room); }
// A room that is not starting has an empty key, which would match an empty `handled` without the
// first check.
bool StartWatch::WasTaken(const LobbyInfo& room) const { return !handled.empty() && KeyOf(room) == handled; }
bool StartWatch::IsMissed(const LobbyInfo& room) const { return !missed.empty() && KeyOf(room) == missed; }
