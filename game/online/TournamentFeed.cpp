/*
 * Keeps a copy of the server's tournament schedule and sends the player's result. Refresh starts
 * Fetch, and Apply turns a good answer into a new schedule and raises Changed; the readers work on
 * that copy and the clock without asking the server. TournamentStarted must come before
 * TournamentFinished, because it remembers the id under which the result is sent. Post stores the
 * returned rank and raises Changed again. Both requests run detached, so their callers don't wait
 * for the answer.
 */
#include "game/online/TournamentFeed.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/ApiJson.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiToasts.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <optional>

namespace {
constexpr double RefreshSeconds = 60;
// Timeouts of the requests for the schedule and the player's result, in seconds.
constexpr float ScheduleTimeout = 5, ResultTimeout = 8;
constexpr int UsualWindow = 30, ShortestWindow = 5;   // length of a tournament's time slot, in minutes
constexpr double FarthestStart = 10 * 365 * 86'400.0; // latest start time accepted from the server, in seconds from now
constexpr int LastPlacement = 8;

TournamentSchedule schedule;
bool isLoaded = false, isFetching = false;
std::optional<double> fetchedAt; // when the tournament schedule was last loaded, in seconds since the game started
std::string pendingId;           // id of the live tournament that the player takes part in
int lastRank = 0, lastPlayers = 0;

const Statics::Entry reset{&TournamentFeed::ResetStatics};

std::int64_t SecondsOf(const JsonValue& slot, std::string_view key) {
    const double seconds = ApiJson::Number(slot, key);
    // Infinite values and NaN become 0. The limit of ten years, 315,360,000 seconds in either
    // direction, keeps the rounding and the later sum with the current time within 64 bits.
    // Negative values are moments in the past.
    return std::isfinite(seconds) ? std::llround(std::clamp(seconds, -FarthestStart, FarthestStart)) : 0;
}

TournamentSlot ReadSlot(const JsonValue& slot, std::int64_t now, int window) {
    TournamentSlot read{.Id = ApiJson::String(slot, "id")};
    // A slot without an id counts as no tournament, so its other values are dropped.
    if (read.Id.empty()) return {};
    read.StartsAt = now + SecondsOf(slot, "startsIn");
    read.Live = ApiJson::String(slot, "state", "upcoming") == "live";
    // The server's end time is used only for a live slot. Otherwise the end follows from the
    // window: a start in 600 seconds and a window of 30 minutes give an end in 600 + 1800 = 2400
    // seconds.
    read.EndsAt = read.Live ? now + SecondsOf(slot, "endsIn") : read.StartsAt + std::int64_t{60} * window;
    return read;
}

void Apply(const JsonValue& answer) {
    const std::int64_t now = Clock::UtcSeconds();
    const JsonValue& prize = ApiJson::Object(answer, "prize");
    TournamentSchedule read;
    // Uses the slot length from the previous answer: a new length takes effect with the next one.
    const int window = std::max(schedule.WindowMinutes > 0 ? schedule.WindowMinutes : UsualWindow, ShortestWindow);
    read.WindowMinutes = ApiJson::Int(answer, "windowMin", UsualWindow);
    read.Current = ReadSlot(ApiJson::Object(answer, "current"), now, window);
    read.Next = ReadSlot(ApiJson::Object(answer, "next"), now, window);
    read.PrizeKristal = std::max(ApiJson::Int(prize, "kristal"), 0);
    read.PrizeDamla = std::max(ApiJson::Int(prize, "damla"), 0);
    read.EveryMinutes = ApiJson::Int(answer, "everyMin", 180);
    read.Players = std::clamp(ApiJson::Int(answer, "players", 8), 2, 12);
    schedule = std::move(read);
    isLoaded = true;
    TournamentFeed::Changed();
}

Task<> Fetch() {
    // Set before the request, so that Refresh starts no second one while this one waits.
    isFetching = true;
    const ApiResult answer = co_await ApiClient::GetAsync("/api/tournaments/schedule", ScheduleTimeout);
    // Set after a failed request too, so the next unforced refresh waits a minute then as well.
    // The old schedule stays in place in that case.
    fetchedAt = Clock::RealTime();
    isFetching = false;
    if (answer.Ok && answer.Json.IsObject()) Apply(answer.Json);
}

// Takes its strings by value, because it goes on after the caller has returned.
Task<> Post(std::string id, std::string result) {
    const ApiResult answer =
        co_await ApiClient::SendAuthedAsync("POST", fmt::format("/api/tournaments/{}/results", ApiClient::Escape(id)),
                                            std::move(result), {}, ResultTimeout);
    if (!answer.Ok || !answer.Json.IsObject()) {
        Log::Info(fmt::format("[Quorbel] Turnuva sonucu gönderilemedi ({}): {}", id, answer.Reason()));
        co_return;
    }
    lastRank = ApiJson::Int(answer.Json, "rank");
    lastPlayers = ApiJson::Int(answer.Json, "players");
    Log::Info(fmt::format("[Quorbel] Turnuva sonucu gönderildi ({}): sıra {}/{}", id, lastRank, lastPlayers));
    // A rank of 0 or less shows no toast, but Changed is still raised.
    if (lastRank > 0) UiToasts::ShowKey("events.tournament.posted", ToastKind::Reward, {lastRank, lastPlayers});
    TournamentFeed::Changed();
}
} // namespace

Event<> TournamentFeed::Changed;

std::int64_t TournamentSlot::StartsIn() const { return StartsAt - Clock::UtcSeconds(); }
std::int64_t TournamentSlot::EndsIn() const { return EndsAt - Clock::UtcSeconds(); }

void TournamentFeed::Refresh(bool force) {
    if (isFetching || !ApiClient::Reachable()) return;
    // With force, just this age check is skipped. After an answer at 100 seconds, an unforced call
    // at 159 does nothing, and one at 160 loads again.
    if (!force && fetchedAt && Clock::RealTime() - *fetchedAt < RefreshSeconds) return;
    Fetch().Detach();
}

bool TournamentFeed::Loaded() { return isLoaded; }
bool TournamentFeed::Available() { return !schedule.Current.Id.empty() || !schedule.Next.Id.empty(); }
// Compares the end time with the clock, so a tournament stops being live at its end even if no new
// schedule has arrived.
bool TournamentFeed::IsLive() { return !schedule.Current.Id.empty() && schedule.Current.EndsIn() > 0; }
const TournamentSchedule& TournamentFeed::Schedule() { return schedule; }

// The pointer leads into schedule itself, which the next answer or ResetStatics overwrites, so use
// it at once and don't keep it.
const TournamentSlot* TournamentFeed::Upcoming() {
    if (IsLive()) return &schedule.Current;
    return schedule.Next.Id.empty() ? nullptr : &schedule.Next;
}

void TournamentFeed::TournamentStarted() {
    OnlineLeaderboards::NoteTournamentStart();
    // Empty if nothing is live, which makes TournamentFinished send nothing.
    pendingId = IsLive() ? schedule.Current.Id : std::string();
    lastRank = lastPlayers = 0;
}

void TournamentFeed::TournamentFinished(const TournamentOutcome& outcome) {
    // The id is taken out before the checks, so a result that can't be sent now is dropped and not
    // kept for later.
    std::string id = std::exchange(pendingId, {});
    if (id.empty() || !ApiClient::Enabled() || !OnlineServices::IsOnline()) return;
    JsonValue::List modes;
    for (const GameModeKind game : outcome.Games) modes.emplace_back(ModeCatalog::Of(game).Name);
    // The placement is limited to 1 to 8: 11 is sent as 8, and 0 as 1, with champion true as for a
    // first place.
    const JsonValue result = JsonValue::Object{{"name", PlayerSafety::SafeOwnName()},
                                               {"placement", std::clamp(outcome.Placement, 1, LastPlacement)},
                                               {"rounds", outcome.Rounds},
                                               {"champion", outcome.Placement < 2},
                                               {"modes", std::move(modes)}};
    Post(std::move(id), ApiJson::Write(result)).Detach();
}

int TournamentFeed::LastRank() { return lastRank; }
int TournamentFeed::LastPlayers() { return lastPlayers; }

void TournamentFeed::ResetStatics() {
    schedule = {};
    isLoaded = isFetching = false;
    fetchedAt.reset();
    pendingId.clear();
    lastRank = lastPlayers = 0;
    Changed.Clear();
}
