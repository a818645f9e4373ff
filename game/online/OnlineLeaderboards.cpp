/*
 * Loads leaderboard pages through a short-lived cache and reports results of bot matches.
 * FetchAsync keys the cache by board id and scope, and a report that the service counted empties
 * it, so the next fetch loads new standings. NoteTournamentStart and ReportTournament work as a
 * pair that turns two clock readings into a match length, which then goes through ReportMatch like
 * other results. ToEntry converts a backend row into what the screen shows.
 */
#include "game/online/OnlineLeaderboards.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "game/backend/Backend.h"
#include "game/backend/FlatJson.h"
#include "game/backend/ILeaderboardService.h"
#include "game/online/GameConfig.h"
#include "game/online/OnlineServices.h"
#include "game/online/PublicLook.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

namespace {
constexpr double CacheSeconds = 60;
constexpr int PageSize = 30;
constexpr int FewestPlayers = 2, MostPlayers = 12;
constexpr float ShortestMatch = 15, LongestMatch = 3600; // a reported match length is clamped to this range, in seconds
constexpr float UsualTournament = 180; // assumed length of a tournament whose start was not recorded, in seconds

struct CachedPage {
    LeaderboardPageData Page;
    double FetchedAt; // when the leaderboard page was loaded, in seconds since the game started
};
// The scope is part of the key, so two scopes of one board do not overwrite each other.
std::map<std::pair<std::string, LeaderboardScope>, CachedPage> cache;
std::optional<double> tournamentStart; // when the player's tournament began, in seconds since the game started

const Statics::Entry reset{&OnlineLeaderboards::ResetStatics};

// Runs detached, so it owns the report and catches errors itself. A failed report is logged and
// not sent again.
Task<> Send(SoloMatchReport report) {
    try {
        const SoloMatchResult result = co_await Backend::Leaderboards().ReportSoloMatchAsync(std::move(report));
        // A result that was not counted leaves the standings as they were, so the cached pages
        // stay.
        if (result.Counted) OnlineLeaderboards::Invalidate();
    } catch (...) {
        OnlineServices::LogTrouble("Bot maçı sonucu sayılmadı");
    }
}
} // namespace

bool OnlineLeaderboards::Available() { return OnlineServices::HasOtherPlayers(); }

std::string OnlineLeaderboards::BoardId(bool weekly, bool solo) {
    if (solo) return weekly ? GameConfig::LeaderboardSoloWeekly() : GameConfig::LeaderboardSoloTotal();
    return weekly ? GameConfig::LeaderboardWeekly() : GameConfig::LeaderboardTotal();
}

Task<LeaderboardPageData> OnlineLeaderboards::FetchAsync(bool weekly, bool solo, LeaderboardScope scope, bool force) {
    const std::pair key(BoardId(weekly, solo), scope);
    const auto known = cache.find(key);
    // A page fetched at 100 s is served until just before 160 s. `known` is used before the wait
    // below and not after it, because the map may change meanwhile.
    if (!force && known != cache.end() && Clock::RealTime() - known->second.FetchedAt < CacheSeconds)
        co_return known->second.Page;
    // Remembered for the comparison after the wait.
    const std::string player = OnlineServices::PlayerId();
    LeaderboardPageData page = co_await Backend::Leaderboards().GetPageAsync(key.first, PageSize, scope);
    // Don't cache the page if another account signed in meanwhile: its own row would be wrong.
    if (player == OnlineServices::PlayerId()) cache.insert_or_assign(key, CachedPage{page, Clock::RealTime()});
    co_return page;
}

// Also called when the account changes, because cached rows mark which one is the player's own.
void OnlineLeaderboards::Invalidate() { cache.clear(); }

void OnlineLeaderboards::ReportMatch(std::string_view mode, int placement, int players, float seconds, bool onServer) {
    if (onServer || mode.empty() || !Available()) return;
    // The upper bound for the placement is at least 2, since std::clamp needs its bounds in order.
    // Placement 0 of 1 player is sent as 1 of 2, and 8.6 seconds as 15.
    Send({.Mode = std::string(mode),
          .Placement = std::clamp(placement, 1, std::max(FewestPlayers, players)),
          .Players = std::clamp(players, FewestPlayers, MostPlayers),
          .Seconds = static_cast<int>(std::clamp(std::nearbyint(seconds), ShortestMatch, LongestMatch))})
        .Detach();
}

void OnlineLeaderboards::NoteTournamentStart() { tournamentStart = Clock::RealTime(); }

void OnlineLeaderboards::ReportTournament(int placement, int players) {
    // A start at 100 s and a report at 400 s give 300 seconds.
    const float seconds = tournamentStart ? static_cast<float>(Clock::RealTime() - *tournamentStart) : UsualTournament;
    // Without this, a later tournament with no recorded start would be measured from the old one.
    tournamentStart.reset();
    ReportMatch("tournament", placement, players, seconds, false);
}

// The score is clamped before the cast, because converting a double outside the range of int is
// undefined: 3e9 becomes 2000000000.
LeaderboardEntry OnlineLeaderboards::ToEntry(const LeaderboardRow& row) {
    LeaderboardEntry entry{.Rank = row.Rank,
                           .PlayerId = row.PlayerId,
                           .Score = static_cast<int>(std::clamp(std::nearbyint(row.Score), -2e9, 2e9)),
                           .IsPlayer = row.IsMe};
    if (row.IsMe) { // show the player's current name and look, not those of their last score
        entry.Name = GuestAccount::DisplayName();
        entry.Style = PlayerLook::StyleId();
        entry.Color = PlayerLook::ColorId();
        return entry;
    }
    const PublicLook look = PublicLook::Read(FlatJson::Read(row.Metadata));
    // Uses the overload with the id, so blocked players and offensive names are masked here too.
    entry.Name = OnlineServices::DisplayName(row.Name, row.PlayerId);
    entry.Style = look.Style;
    entry.Color = look.Color;
    return entry;
}

void OnlineLeaderboards::ResetStatics() {
    cache.clear();
    tournamentStart.reset();
}
