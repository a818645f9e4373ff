#include "game/hud/tournament/Tournament.h"

#include "engine/base/CommandLine.h"
#include "engine/base/Random.h"
#include "game/core/BotRoster.h"
#include "game/core/NorbleBody.h"

#include <algorithm>
#include <tuple>

const std::vector<TournamentStage>& TournamentRules::Stages() {
    using enum GameModeKind;
    static const std::vector<TournamentStage> table{
        {PlayerCount, 5, {DropGrab, Race, HotPotato, KingOfHill, Soccer, HexFall}},
        {5, 3, {DropGrab, Race, HotPotato, KingOfHill, HexFall}},
        {3, 1, {Sumo, HexFall, KingOfHill}},
    };
    return table;
}

GameModeKind TournamentRules::Draw(const TournamentStage& stage, std::span<const GameModeKind> played) {
    std::vector<GameModeKind> fresh;
    std::ranges::copy_if(stage.Pool, std::back_inserter(fresh),
                         [&](GameModeKind kind) { return std::ranges::find(played, kind) == played.end(); });
    const std::vector<GameModeKind>& candidates = fresh.empty() ? stage.Pool : fresh;
    return candidates[static_cast<std::size_t>(Random::Range(0, static_cast<int>(candidates.size())))];
}

Tournament::Tournament(std::span<const BotProfile> lineup) {
    entries.push_back({.Who = Seat::OfPlayer(true)});
    for (const BotProfile& bot : lineup.first(std::min(lineup.size(), std::size_t{TournamentRules::PlayerCount - 1})))
        entries.push_back({.Who = Seat::OfVaryingBot(bot, true)});
}

Tournament Tournament::Preview(std::span<const BotProfile> lineup) {
    Tournament tournament(lineup);
    while (!tournament.finished) {
        tournament.DrawGame();
        Order order = tournament.AliveEntries();
        for (std::size_t place = order.size() - 1; place > 1; --place)
            std::swap(order[place], order[static_cast<std::size_t>(Random::Range(1, static_cast<int>(place) + 1))]);
        tournament.ApplyRanked(std::move(order));
    }
    return tournament;
}

const TournamentStage& Tournament::Stage() const {
    const auto& stages = TournamentRules::Stages();
    return stages[std::min(static_cast<std::size_t>(stage), stages.size() - 1)];
}

int Tournament::AliveCount() const { return static_cast<int>(std::ranges::count_if(entries, &TournamentEntry::Alive)); }

Tournament::Order Tournament::AliveEntries() {
    Order alive;
    for (TournamentEntry& entry : entries)
        if (entry.Alive()) alive.push_back(&entry);
    return alive;
}

GameModeKind Tournament::DrawGame() { return current = TournamentRules::Draw(Stage(), games); }

bool Tournament::ApplyRound(std::span<NorbleBody* const> ranking) {
    Order order;
    for (const NorbleBody* body : ranking) {
        const auto entry = std::ranges::find_if(
            entries, [body](const TournamentEntry& one) { return one.Body && one.Body.Get() == body; });
        if (entry == entries.end() || !entry->Alive() || std::ranges::find(order, &*entry) != order.end()) continue;
        order.push_back(&*entry);
    }
    // Debug options that let the player win or lose every round, to see the screens that follow.
    const auto mine = std::ranges::find(order, &Player());
    if (mine != order.end() && CommandLine::Has("-tournamentcarry"))
        std::rotate(order.begin(), mine, mine + 1);
    else if (mine != order.end() && CommandLine::Has("-tournamentdrop"))
        std::rotate(mine, mine + 1, order.end());
    return ApplyRanked(std::move(order));
}

bool Tournament::ApplyRanked(Order ranked) {
    games.push_back(current);
    for (TournamentEntry* entry : AliveEntries())
        if (std::ranges::find(ranked, entry) == ranked.end()) ranked.push_back(entry);
    const TournamentStage& played = Stage();
    for (int rank = 1; TournamentEntry * entry : ranked) {
        entry->RoundRanks.push_back(rank);
        if (rank > played.Survivors) Drop(*entry, rank);
        ++rank;
    }
    for (TournamentEntry& entry : entries) entry.Body = nullptr;
    if (!played.IsFinal()) ++stage;
    const Order alive = AliveEntries();
    finished = played.IsFinal() || stage == RoundCount() || alive.size() < 2;
    if (finished && !alive.empty()) {
        champion = alive.front();
        alive.front()->Placement = 1;
    }
    return finished;
}

void Tournament::Drop(TournamentEntry& entry, int placement) {
    entry.EliminatedRound = RoundNumber();
    entry.Placement = placement;
}

void Tournament::Forfeit() {
    if (Player().Alive() && !finished) Drop(Player(), Stage().Players);
}

bool Tournament::EliminatedLastRound(const TournamentEntry& entry) const {
    return !entry.Alive() && entry.EliminatedRound == RoundsPlayed();
}

std::vector<const TournamentEntry*> Tournament::Standings() const {
    std::vector<const TournamentEntry*> order;
    for (const TournamentEntry& entry : entries) order.push_back(&entry);
    // Sorted by: still in before eliminated, then by place, later elimination, and rank in the last round.
    const auto rank = [](const TournamentEntry* entry) {
        constexpr int NoRound = 99;
        return std::tuple(!entry->Alive(), entry->Placement, -entry->EliminatedRound,
                          entry->RoundRanks.empty() ? NoRound : entry->LastRank(), entry);
    };
    std::ranges::sort(order, {}, rank);
    return order;
}

int Tournament::PlayerPlacement() const {
    if (Player().Placement > 0) return Player().Placement;
    const auto order = Standings();
    return static_cast<int>(std::ranges::find(order, &Player()) - order.begin()) + 1;
}
