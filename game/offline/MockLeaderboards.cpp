/*
 * Builds leaderboard pages by generating rivals in order of rank and fitting the player's stored
 * score in between. Only real scores are kept, in one file with an entry per board and player. A
 * page just reads that file, while a reported solo match reads it, changes it and writes it back
 * before answering. Nothing is cached between calls.
 */
#include "game/offline/MockLeaderboards.h"

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "game/backend/BackendClock.h"
#include "game/backend/BackendError.h"
#include "game/offline/MockBackend.h"

#include <cmath>
#include <fmt/format.h>

namespace {
// Number of rivals compared with the player; with a lower score, the player is ranked behind them all.
constexpr int DeepestRival = 4000;
constexpr int SmallestTotal = 1200;

struct MockScoreItem {
    std::string PlayerId;
    std::string BoardId;
    double Score = 0;
    std::string Metadata;
    std::int64_t UpdatedUtc = 0;

    void Describe(RecordFields& field) {
        field("PlayerId", PlayerId);
        field("BoardId", BoardId);
        field("Score", Score);
        field("Metadata", Metadata);
        field("UpdatedUtc", UpdatedUtc);
    }
};

struct MockScoresFile {
    std::vector<MockScoreItem> Items;

    void Describe(RecordFields& field) { field("Items", Items); }
    // Returns the player's score entry, creating one with 0 points if needed.
    MockScoreItem& Of(std::string_view board, std::string_view player) {
        for (MockScoreItem& item : Items)
            if (item.BoardId == board && item.PlayerId == player) return item;
        return Items.emplace_back(MockScoreItem{.PlayerId = std::string(player), .BoardId = std::string(board)});
    }
};
} // namespace

// Score of the rival at this zero-based place. The MockScore option decides if it is set; if it
// throws, the built-in curve is used. At index 25 the curve gives about 331.09, and the random
// part of up to 0.8 turns that into 331 or 332.
double MockLeaderboards::Score(std::string_view boardId, int index, SeededRandom& random) const {
    try {
        if (owner.Options.MockScore) return std::max(0.0, owner.Options.MockScore(boardId, index, random));
    } catch (...) {
    }
    const double curve = 900 * std::exp(-0.04 * index);
    return std::max(0.0, std::nearbyint(curve + random.NextDouble() * 0.8));
}

Task<LeaderboardPageData> MockLeaderboards::GetPageAsync(std::string boardId, int limit, LeaderboardScope scope) {
    co_await owner.Latency(1.5f);
    owner.RequireWorld("leaderboards");

    const AccountInfo* account = owner.Auth().Account();
    auto scores = owner.Store.Read<MockScoresFile>(FileName);
    // Of may add an empty entry here, but only to this local copy: the page does not write the
    // file.
    const MockScoreItem& own = scores.Of(boardId, owner.PlayerId());
    LeaderboardRow me{.PlayerId = own.PlayerId,
                      .Name = account ? account->PlayerName : "You",
                      .Score = own.Score,
                      .Metadata = own.Metadata,
                      .IsMe = true};

    LeaderboardPageData page{.BoardId = boardId,
                             .Scope = scope,
                             .Period = boardId.find("weekly") == std::string::npos ? "all" : "week",
                             .FetchedUtc = BackendClock::NowUtc()};
    // Raises a small limit to 3 and caps a large one: a limit of 50 gives 6 rows for Friends and
    // 50 for other scopes.
    const auto length =
        static_cast<std::size_t>(std::clamp(limit, 3, scope == LeaderboardScope::Friends ? 6 : DeepestRival));
    const auto place = [&](int rank) {
        me.Rank = rank;
        page.Me = me;
        page.HasMe = true;
    };

    // All rivals are generated again for each page. The fixed seed makes them the same every time.
    SeededRandom random(MockBackend::StableHash(boardId) ^ 0x5BD1E995);
    int rank = 1;
    // Continues after the page is full until the player has a place, so that page.Me holds a rank
    // even when the player's row is not among page.Rows.
    for (int rival = 0; !page.HasMe || page.Rows.size() < length;) {
        const double score = Score(boardId, rival, random);
        LeaderboardRow row;
        // A tie goes to the player. The rival number does not advance in this case, so that rival
        // takes the next row.
        if (!page.HasMe && me.Score >= score) {
            place(rank);
            row = me;
        } else {
            row.Rank = rank;
            row.PlayerId = fmt::format("m_rank_{}_{}", boardId, rival);
            row.Name = owner.RandomName(random);
            row.Score = score;
            row.Metadata = owner.RandomMetadata(random);
            ++rival;
        }
        ++rank;
        if (page.Rows.size() < length) page.Rows.push_back(std::move(row));
        if (!page.HasMe && rival > DeepestRival) place(rank);
    }
    // The rank is already one past the last row made: a player placed at 1500 far below a short
    // page gives 1501. Smaller results are raised to 1200.
    page.Total = std::max({static_cast<int>(page.Rows.size()), rank, SmallestTotal});
    co_return page;
}

Task<SoloMatchResult> MockLeaderboards::ReportSoloMatchAsync(SoloMatchReport report) {
    co_await owner.Latency(0.8f);
    owner.RequireWorld("leaderboards");
    const std::string player = owner.RequirePlayerId();

    SoloMatchResult result{.Counted = report.Placement == 1};
    auto scores = owner.Store.Read<MockScoresFile>(FileName);
    const auto count = [&](std::string_view board) {
        MockScoreItem& item = scores.Of(board, player);
        // A placement other than first adds no point, but the time is still set and the caller
        // gets the current totals.
        if (result.Counted) ++item.Score;
        item.UpdatedUtc = BackendClock::NowUtc();
        // Limits the score: a damaged file may contain any number.
        return static_cast<int>(std::clamp(item.Score, 0.0, 2e9));
    };
    result.Weekly = count("solo_weekly");
    result.Total = count("solo_total");
    // Writes at once, so that a failure reaches the caller instead of counts that were not stored.
    if (const Result<> written = owner.Store.WriteNow(FileName, scores); !written)
        throw BackendException(BackendErrorCode::Unknown, written.Error());
    co_return result;
}
