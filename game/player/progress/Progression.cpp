/*
 * Translates finished rounds and tournaments into statistics counts and computes the season points
 * they earn. Count runs Init before passing a key on, so challenges and achievements are
 * initialized before the first count is announced. OnMatch and OnTournament make several counts
 * and then flush once. The point formulas only calculate; crediting the points is left to the
 * caller.
 */
#include "game/player/progress/Progression.h"

#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"

#include <algorithm>

namespace {
bool isInitialized = false;

const Statics::Entry reset{&Progression::ResetStatics};

// The profile was replaced, by the cloud or another account: notify everyone who shows a part of it.
void TellOfProfile() {
    if (!GuestAccount::HasProfile()) return;
    for (Event<>* changed : {&DailyRewards::Changed, &NorbleCollection::Changed, &PlayerCosmetics::Changed,
                             &Challenges::Changed, &SeasonPass::Changed, &Achievements::Changed, &ModeCatalog::Changed})
        (*changed)();
}
} // namespace

void Progression::Init() {
    if (isInitialized) return;
    // Set before the calls below, so that a Count made by one of them returns from Init at once
    // instead of starting it again.
    isInitialized = true;
    Challenges::Init();
    Achievements::Init();
    GuestAccount::Changed.Add(&TellOfProfile);
    if (!GuestAccount::HasProfile()) return;
    SeasonPass::Sync();
    Challenges::Sync();
}

void Progression::Count(std::string_view key, int amount) {
    Init();
    PlayerStats::Count(key, amount);
}

// The counts for all matches and all wins only notify listeners, because those keys are derived
// from the profile. The keys for the single mode are stored here.
void Progression::OnMatch(GameModeKind kind, int placement, int total, bool won, bool survived, int score) {
    const GuestAccount::Batch batch;
    Count(Stat::Matches);
    Count(Stat::MatchesIn(kind));
    if (won) {
        Count(Stat::Wins);
        Count(Stat::WinsIn(kind));
    }
    // With two players everyone would be in the top three, so a round needs at least three to
    // count.
    if (placement <= 3 && total > 2) Count(Stat::Top3);
    if (kind == GameModeKind::HexFall && survived) Count(Stat::HexSurvive);
    if (kind == GameModeKind::KingOfHill && score > 0) Count(Stat::KothPoints, score);
    if (kind == GameModeKind::HotPotato && survived) Count(Stat::PotatoSurvive);
    PlayerStats::Flush();
}

void Progression::OnTournament(int placement, int, int rounds) {
    const GuestAccount::Batch batch;
    Count(Stat::Tournaments);
    // A tournament reported with 0 rounds counts as one, as it does in TournamentPoints.
    Count(Stat::Rounds, std::max(rounds, 1));
    if (placement <= 3) Count(Stat::Podiums);
    if (placement == 1) Count(Stat::Crowns);
    PlayerStats::Flush();
}

// The inner max keeps the upper bound at 1 or more, which std::clamp needs. Place 0 becomes 1, and
// place 9 of 8 becomes 8.
int Progression::PlaceOf(int placement, int total) { return std::clamp(placement, 1, std::max(total, 1)); }

int Progression::MatchPoints(int placement, int total, bool won) {
    // Winning as first of 8 gives 20 + 2 * 7 = 34 points; third of 8 without a win gives 10 + 2 *
    // 5 = 20.
    return (won ? 20 : 10) + 2 * std::max(total - PlaceOf(placement, total), 0);
}

// Second of 8 after 3 rounds gives 45 + 24 + 20 = 89 points.
int Progression::TournamentPoints(int placement, int total, int rounds) {
    const int place = PlaceOf(placement, total);
    const int bonus = place == 1 ? 40 : place <= 3 ? 20 : 0;
    return 15 * std::max(rounds, 1) + 4 * std::max(total - place, 0) + bonus;
}

int Progression::AttentionCount() {
    if (!GuestAccount::HasProfile()) return 0;
    Init();
    return SeasonPass::ClaimableCount() + Challenges::ClaimableCount() + Achievements::ClaimableCount();
}

void Progression::Repair(PlayerProfile& profile) {
    PlayerStats::Repair(profile);
    Challenges::Repair(profile);
}

void Progression::ResetStatics() { isInitialized = false; }
