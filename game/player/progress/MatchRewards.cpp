/*
 * Works out what a finished round or tournament pays, credits it and keeps the result for the
 * menu. A round enters through Settle, which updates the statistics first and then lets Grant pay;
 * a tournament goes straight to GrantTournament. Both fill a shared MatchReward in the same order:
 * base amounts, win counters in the profile, wallet and experience through Pay, then season
 * points. The finished object is stored in Unshown and also returned, so a later Double changes
 * the same object that the menu reads.
 */
#include "game/player/progress/MatchRewards.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"

#include <algorithm>

std::shared_ptr<MatchReward> MatchRewards::Unshown;

namespace {
constexpr int SecondsPerWeek = 604'800;

// Number of opponents placed behind the player. The placement is clamped first, so 0 counts as
// first place; the outer max gives 0 when the total is 0 or negative.
int Beaten(int placement, int total) { return std::max(total - Progression::PlaceOf(placement, total), 0); }

void CountWin(PlayerProfile& profile, bool won) {
    // The weekly count restarts at the first result of a new week, even a lost one. With 5 wins
    // stored for week 2900, a loss in week 2901 leaves WeekWins at 0 and WeekId at 2901.
    if (const int week = MatchRewards::CurrentWeek(); profile.WeekId != week) {
        profile.WeekWins = 0;
        profile.WeekId = week;
    }
    if (!won) return;
    CountUp(profile.Wins);
    CountUp(profile.WeekWins);
}

// Expects BaseXp, Damla and Kristal to be filled in already. XpBefore has to be read before AddXp
// and XpAfter after it, because together they describe the change. AddXp also pays the currency
// for each level gained; those amounts appear in Levels, not in the reward's own Damla and
// Kristal.
void Pay(MatchReward& reward) {
    reward.DoubleXp = LiveEvents::DoubleXpActive();
    reward.Xp = reward.DoubleXp ? reward.BaseXp * 2 : reward.BaseXp;
    reward.XpBefore = PlayerLevel::TotalXp();
    PlayerWallet::Add(Currency::Damla, reward.Damla);
    PlayerWallet::Add(Currency::Kristal, reward.Kristal);
    reward.Levels = PlayerLevel::AddXp(reward.Xp);
    reward.XpAfter = PlayerLevel::TotalXp();
}

const Statics::Entry reset{&MatchRewards::ResetStatics};
} // namespace

// Second of 8 without a win has beaten 6, which gives 6 * 6 + 20 = 56 experience and 4 * 6 + 10 =
// 34 Damla.
void MatchRewards::Compute(int placement, int total, bool won, int& xp, int& damla) {
    const int beaten = Beaten(placement, total);
    xp = 6 * beaten + (won ? 60 : 20);
    damla = 4 * beaten + (won ? 40 : 10);
}

std::shared_ptr<MatchReward> MatchRewards::Settle(const RoundOutcome& round, bool pays) {
    const GuestAccount::Batch batch;
    Progression::OnMatch(round.Kind, round.Placement, round.Total, round.Won, round.Survived, round.Score);
    // A tournament round stops here with null: its statistics are counted, but the profile's match
    // and win counters wait for GrantTournament.
    return pays ? Grant(round.Placement, round.Total, round.Won) : nullptr;
}

std::shared_ptr<MatchReward> MatchRewards::Grant(int placement, int total, bool won) {
    const GuestAccount::Batch batch;
    const auto reward = std::make_shared<MatchReward>();
    reward->Placement = placement;
    reward->Total = total;
    reward->Won = won;
    Compute(placement, total, won, reward->BaseXp, reward->Damla);
    if (PlayerProfile* profile = GuestAccount::Current()) {
        CountUp(profile->Matches);
        CountWin(*profile, won);
    }
    Pay(*reward);
    GrantSeasonPoints(*reward, Progression::MatchPoints(placement, total, won));
    GuestAccount::Persist();
    Unshown = reward;
    return reward;
}

// First of 8 after 3 rounds gives 75 + 70 + 120 = 265 experience, 45 + 56 + 100 = 201 Damla and 3
// Kristal. The bonuses go by the clamped place, and at least one round is always credited.
void MatchRewards::ComputeTournament(int placement, int total, int rounds, int& xp, int& damla, int& kristal) {
    const int played = std::max(rounds, 1), beaten = Beaten(placement, total);
    const int place = Progression::PlaceOf(placement, total);
    xp = 25 * played + 10 * beaten + (place == 1 ? 120 : place <= 3 ? 50 : 0);
    damla = 15 * played + 8 * beaten + (place == 1 ? 100 : place <= 3 ? 40 : 0);
    kristal = place == 1 ? 3 : place <= 3 ? 1 : 0;
}

std::shared_ptr<MatchReward> MatchRewards::GrantTournament(int placement, int total, int rounds) {
    const GuestAccount::Batch batch;
    const auto reward = std::make_shared<MatchReward>();
    reward->Rounds = rounds;
    reward->Tournament = true;
    reward->Placement = placement;
    reward->Total = total;
    reward->Won = placement == 1;
    ComputeTournament(placement, total, rounds, reward->BaseXp, reward->Damla, reward->Kristal);
    if (PlayerProfile* profile = GuestAccount::Current()) {
        // Adds all rounds of the tournament as matches at once, since Grant did not run for them.
        // The wins below grow by one at most, for the tournament as a whole.
        CountUp(profile->Matches, std::max(rounds, 1));
        CountUp(profile->Tournaments);
        CountWin(*profile, reward->Won);
        if (reward->Won) CountUp(profile->Crowns);
        if (placement <= 3) CountUp(profile->Podiums);
        // Zero means that no placement has been recorded yet, so the first tournament always sets
        // the value.
        if (profile->BestPlacement == 0 || placement < profile->BestPlacement) profile->BestPlacement = placement;
    }
    Pay(*reward);
    GrantSeasonPoints(*reward, Progression::TournamentPoints(placement, total, rounds));
    GuestAccount::Persist();
    // Must come after the counters above: the tournament, podium and crown statistics are read
    // back from the profile, and listeners would otherwise get the old values.
    Progression::OnTournament(placement, total, rounds);
    Unshown = reward;
    OnlineLeaderboards::ReportTournament(placement, total);
    return reward;
}

// Pays the same Damla and experience a second time, once per reward; Kristal and season points are
// not doubled. Experience already doubled by the event is doubled again: a base of 60 was paid as
// 120 and ends as 240.
void MatchRewards::Double(const std::shared_ptr<MatchReward>& reward) {
    if (!reward || reward->Doubled) return;
    const GuestAccount::Batch batch;
    reward->Doubled = true;
    PlayerWallet::Add(Currency::Damla, reward->Damla);
    const std::vector<LevelReward> levels = PlayerLevel::AddXp(reward->Xp);
    // Levels gained by the second payment are appended, so the list covers everything from
    // XpBefore to XpAfter.
    reward->Levels.insert(reward->Levels.end(), levels.begin(), levels.end());
    reward->Damla *= 2;
    reward->Xp *= 2;
    reward->XpAfter = PlayerLevel::TotalXp();
    GuestAccount::Persist();
    Unshown = reward;
}

void MatchRewards::GrantSeasonPoints(MatchReward& reward, int points) {
    // Sync runs before the points and tier are read, so the "before" values include whatever it
    // changes and the difference comes from this reward alone.
    SeasonPass::Sync();
    reward.SeasonPoints = points;
    reward.SeasonPointsBefore = SeasonPass::Points();
    reward.SeasonTierBefore = SeasonPass::Tier();
    SeasonPass::AddPoints(points);
    reward.SeasonTierAfter = SeasonPass::Tier();
}

int MatchRewards::CurrentWeek() { return static_cast<int>(Clock::UtcSeconds() / SecondsPerWeek); }

int MatchRewards::WeekWins() {
    const PlayerProfile* profile = GuestAccount::Current();
    // A count stored in an earlier week reads as 0 here, because CountWin clears it only when the
    // next result comes in.
    return profile && profile->WeekId == CurrentWeek() ? profile->WeekWins : 0;
}

int MatchRewards::TotalWins() {
    const PlayerProfile* profile = GuestAccount::Current();
    return profile ? profile->Wins : 0;
}

void MatchRewards::ResetStatics() { Unshown.reset(); }
