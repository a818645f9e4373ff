#pragma once

#include "engine/base/Ref.h"
#include "game/core/Seat.h"
#include "game/player/ModeCatalog.h"

#include <span>
#include <string>
#include <vector>

class NorbleBody;
struct BotProfile;

// A round of a tournament: how many begin it, how many go on, and what may be played.
struct TournamentStage {
    int Players, Survivors;
    std::vector<GameModeKind> Pool;

    bool IsFinal() const { return Survivors < 2; }
    int Leavers() const { return Players - Survivors; }
};

namespace TournamentRules {
inline constexpr int PlayerCount = 8;

const std::vector<TournamentStage>& Stages();
// Nothing is played twice, as long as there is something else.
GameModeKind Draw(const TournamentStage& stage, std::span<const GameModeKind> played);
} // namespace TournamentRules

struct TournamentEntry {
    Seat Who;                    // in every round
    std::vector<int> RoundRanks; // in the rounds it played, 1 is best
    int EliminatedRound = 0;     // 0: still in
    int Placement = 0;           // 0: not decided
    Ref<NorbleBody> Body;        // in the round that is played

    bool IsPlayer() const { return Who.Driver == SeatDriver::Player; }
    bool Alive() const { return EliminatedRound == 0; }
    int LastRank() const { return RoundRanks.empty() ? 0 : RoundRanks.back(); }
};

// A tournament's book: who is in it, what was played, and who fell when. It plays nothing itself.
class Tournament {
public:
    using Order = std::vector<TournamentEntry*>; // the best first

    explicit Tournament(std::span<const BotProfile> lineup); // the player joins them
    Tournament(Tournament&&) = default;
    // One that is over, and the player won it.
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
    const std::vector<GameModeKind>& Games() const { return games; } // that are over
    int RoundsPlayed() const { return static_cast<int>(games.size()); }
    int AliveCount() const;
    Order AliveEntries();

    GameModeKind DrawGame(); // for this stage; it counts once its round does
    // How the round ended. Who is missing there comes last. True when the tournament is over.
    bool ApplyRound(std::span<NorbleBody* const> ranking);
    bool ApplyRanked(Order ranked);
    void Forfeit(); // the player leaves

    std::vector<const TournamentEntry*> Standings() const;
    int PlayerPlacement() const;
    bool FellJustNow(const TournamentEntry& entry) const;

private:
    void Drop(TournamentEntry& entry, int placement);

    std::vector<TournamentEntry> entries; // never grows: others point into it
    std::vector<GameModeKind> games;
    GameModeKind current = GameModeKind::Sumo;
    int stage = 0;
    bool finished = false;
    const TournamentEntry* champion = nullptr;
};
