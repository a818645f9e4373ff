#pragma once

#include "engine/base/Ref.h"
#include "game/core/Seat.h"
#include "game/player/ModeCatalog.h"

#include <span>
#include <string>
#include <vector>

class NorbleBody;
struct BotProfile;

// One round of a tournament: how many play it, how many reach the next one, and which games are possible.
struct TournamentStage {
    int Players, Survivors;
    std::vector<GameModeKind> Pool;

    bool IsFinal() const { return Survivors < 2; }
    int Leavers() const { return Players - Survivors; }
};

namespace TournamentRules {
inline constexpr int PlayerCount = 8;

const std::vector<TournamentStage>& Stages();
// Picks a random game from the stage's pool that has not been played yet. Repeats one only if all have been played.
GameModeKind Draw(const TournamentStage& stage, std::span<const GameModeKind> played);
} // namespace TournamentRules

struct TournamentEntry {
    Seat Who;                    // who takes part: the player or a bot, the same in every round
    std::vector<int> RoundRanks; // the entrant's rank in each round it played; 1 is best
    int EliminatedRound = 0;     // round in which the entrant was eliminated; 0: still in
    int Placement = 0;           // final place in the tournament; 0: not decided
    Ref<NorbleBody> Body;        // the entrant's body in the current round

    bool IsPlayer() const { return Who.Driver == SeatDriver::Player; }
    bool Alive() const { return EliminatedRound == 0; }
    int LastRank() const { return RoundRanks.empty() ? 0 : RoundRanks.back(); }
};

// The record of a tournament: who takes part, which games were played, and who was eliminated when. It does not run the
// rounds itself.
class Tournament {
public:
    using Order = std::vector<TournamentEntry*>; // entrants, the best first

    explicit Tournament(std::span<const BotProfile> lineup); // creates a tournament for these bots and the player
    Tournament(Tournament&&) = default;
    // Creates a finished tournament that the player won, to try out the podium.
    static Tournament Preview(std::span<const BotProfile> lineup);

    std::vector<TournamentEntry>& Entries() { return entries; }
    const std::vector<TournamentEntry>& Entries() const { return entries; }
    int EntryCount() const { return static_cast<int>(entries.size()); }
    TournamentEntry& Player() { return entries.front(); }
    const TournamentEntry& Player() const { return entries.front(); }
    const TournamentEntry* Champion() const { return champion; }

    int RoundNumber() const { return stage + 1; }
    static int RoundCount() { return static_cast<int>(TournamentRules::Stages().size()); }
    const TournamentStage& Stage() const;
    bool Finished() const { return finished; }
    const std::vector<GameModeKind>& Games() const { return games; } // games played in the finished rounds
    int RoundsPlayed() const { return static_cast<int>(games.size()); }
    int AliveCount() const;
    Order AliveEntries();

    GameModeKind DrawGame(); // picks a game for this stage; it counts as played once the round is applied
    // Records the result of a round, the best first. Entrants missing from the ranking come last. Returns true if the
    // tournament is over.
    bool ApplyRound(std::span<NorbleBody* const> ranking);
    bool ApplyRanked(Order ranked);
    void Forfeit(); // eliminates the player, in last place of this stage

    std::vector<const TournamentEntry*> Standings() const;
    int PlayerPlacement() const;
    bool EliminatedLastRound(const TournamentEntry& entry) const;

private:
    void Drop(TournamentEntry& entry, int placement);

    std::vector<TournamentEntry> entries; // the player and the bots; never resized, because pointers to them are in use
    std::vector<GameModeKind> games;
    GameModeKind current = GameModeKind::Sumo;
    int stage = 0;
    bool finished = false;
    const TournamentEntry* champion = nullptr;
};
