/*
 * Performs random actions on random profiles and checks after each one that the player owns what
 * separate bookkeeping predicts. An Action calls the game and enters into the Ledger what the call
 * reports; level rewards are then added from the change in experience, and the Purse counted from
 * the profile must match. Standing snapshots taken at each save show whether an action was saved
 * halfway. The number of a sequence is also its random seed, so a failure can be repeated from its
 * message.
 */
#include "engine/base/Random.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/player/progress/SeasonPass.h"
#include "tests/game/player/PlayerTest.h"

#include <fmt/format.h>

namespace {
// Everything that a player owns, as numbers.
struct Purse {
    int Damla = 0, Kristal = 0;
    int Copies = 0;    // copies of creatures; a level 2 creature counts as the three it was merged from
    int Cosmetics = 0; // without those that come with levels

    bool operator==(const Purse&) const = default;
    friend void PrintTo(const Purse& purse, std::ostream* out) {
        *out << fmt::format("{} Damla, {} Kristal, {} copies, {} cosmetics", purse.Damla, purse.Kristal, purse.Copies,
                            purse.Cosmetics);
    }
};

// Needs a current profile, which is dereferenced without a check.
Purse OfProfile() {
    const PlayerProfile& profile = *GuestAccount::Current();
    Purse purse{profile.Damla, profile.Kristal};
    // The worth triples with each level, so counts of {2, 1} are 2 * 1 + 1 * 3 = 5 copies. Merging
    // three copies into one of the next level therefore leaves the sum unchanged.
    for (const NorbleEntry& entry : profile.Norbles)
        for (std::size_t level = 0, worth = 1; level < entry.Counts.size(); ++level, worth *= 3)
            purse.Copies += entry.Counts[level] * static_cast<int>(worth);
    // An owned id has to exist in the catalog. Cosmetics from other sources are left out, because
    // the ledger does not predict them.
    for (const std::string& id : profile.Cosmetics)
        purse.Cosmetics += CosmeticCatalog::Find(id)->Source == CosmeticSource::Shop;
    return purse;
}

// What the player owns, and the records that prevent rewards from being paid twice.
struct Standing {
    // Filled from the current profile by its initializer, so merely creating a Standing takes a
    // snapshot.
    Purse Owned = OfProfile();
    int Xp = 0, Marks = 0;

    Standing() {
        const PlayerProfile& profile = *GuestAccount::Current();
        Xp = profile.Xp;
        // Claiming changes a day, a flag or a list, and with it this sum. A save that contains a
        // reward without its mark, or a mark without its reward, then equals neither the snapshot
        // before the action nor the one after it.
        Marks = profile.SeasonPremium + profile.DailyDay + profile.ChestDay + profile.DailyBonusDay;
        for (const auto* tiers : {&profile.SeasonClaimedFree, &profile.SeasonClaimedPremium})
            Marks += static_cast<int>(tiers->size());
        for (const auto* states : {&profile.DailyChallenges, &profile.WeeklyChallenges})
            for (const ChallengeState& state : *states) Marks += state.Claimed;
        Marks += static_cast<int>(profile.AchievementsClaimed.size());
    }
    bool operator==(const Standing&) const = default;
};

// Records independently of the game what every action claims to give or take.
struct Ledger {
    // Starts as the purse of the profile and from then on changes through the entries alone.
    Purse Books;

    // Amounts are positive; the sign decides between gift and payment.
    void Add(Price price, int sign = 1) {
        (price.Currency == Currency::Damla ? Books.Damla : Books.Kristal) += sign * price.Amount;
    }
    void Pay(Price price) { Add(price, -1); }
    void Add(const ChallengeReward& reward) {
        Books.Damla += reward.Damla;
        Books.Kristal += reward.Kristal;
    }
    // An empty result means that nothing was hatched or bought, so nothing is entered. Otherwise
    // there is one more copy, plus the Damla that the result reports.
    void Add(const std::optional<HatchResult>& hatch) {
        if (!hatch) return;
        ++Books.Copies;
        Books.Damla += hatch->Damla;
    }
    void Add(const RewardDef::Granted& granted) {
        Books.Damla += granted.Damla;
        Books.Kristal += granted.Kristal;
        Books.Cosmetics += granted.Cosmetic != nullptr;
        Add(granted.Hatch);
    }
    // Level n is reached at (n - 1) * (20n + 60) experience: 100 for level 2, 240 for level 3.
    // Going from 90 to 250 passes both and pays 100 + 125 = 225 Damla. The lower bound is excluded
    // and the upper one included, so a level reached exactly is paid once and not again by the
    // next action.
    void AddLevels(int xpBefore, int xpAfter) {
        for (int level = 2; level <= 60; ++level) {
            const int needed = (level - 1) * (20 * level + 60);
            if (needed <= xpBefore || needed > xpAfter) continue;
            Books.Damla += 50 + 25 * level;
            if (level % 5 == 0) Books.Kristal += 10;
        }
    }
    // Adds the rewards of the season track that are paid out when the season ends.
    void AddUnclaimed() {
        // Must run while the old season is still current, because the pass itself is asked what
        // can still be claimed.
        for (int tier = 1; tier <= SeasonPass::Tier(); ++tier)
            for (const bool premium : {false, true}) {
                if (!SeasonPass::CanClaim(tier, premium)) continue;
                const RewardDef reward = SeasonPass::RewardOf(tier, premium);
                if (reward.Kind == RewardKind::Damla) Books.Damla += reward.Amount;
                if (reward.Kind == RewardKind::Kristal) Books.Kristal += reward.Amount;
                // An unclaimed egg is not hatched but paid in Damla, so no copy is added. A
                // cosmetic is likewise replaced by its fallback amount.
                if (reward.Kind == RewardKind::Egg)
                    Books.Damla += reward.Id == "legend" ? 1200 : reward.Id == "rare" ? 600 : 250;
                if (reward.Kind == RewardKind::Cosmetic) Books.Damla += reward.CosmeticFallbackDamla();
            }
    }
};

// The upper bound of Range is exclusive, so the list must not be empty. The result refers to the
// element itself, which lets callers change it or work out its index.
template <class List> auto& Any(List& list) {
    return list[static_cast<std::size_t>(Random::Range(0, static_cast<int>(std::size(list))))];
}

// Global because the actions are plain function pointers and cannot capture anything. The test
// sets it for each sequence, and sleeping moves it on.
int day = 0;

struct Action {
    const char* Name;
    void (*Do)(Ledger& ledger);
};
const Action Actions[] = {
    {"earn",
     [](Ledger& ledger) {
         const bool isRare = Random::Range(0, 2) == 1;
         const Price gift = isRare ? Price::Kristal(Random::Range(1, 250)) : Price::Damla(Random::Range(1, 2500));
         PlayerWallet::Add(gift);
         ledger.Add(gift);
     }},
    {"play a match",
     [](Ledger& ledger) {
         const auto kind = static_cast<GameModeKind>(Random::Range(0, 8));
         const int place = Random::Range(1, 9);
         // The experience from the match is not entered here. The test compares it before and
         // after the action and adds the rewards of the levels in between.
         Progression::OnMatch(kind, place, 8, place == 1, place < 4, 60);
         const auto reward = MatchRewards::Grant(place, 8, place == 1);
         ledger.Add(Price::Damla(reward->Damla));
     }},
    {"play a tournament",
     [](Ledger& ledger) {
         const auto reward = MatchRewards::GrantTournament(Random::Range(1, 9), 8, 3);
         ledger.Add(Price::Damla(reward->Damla));
         ledger.Add(Price::Kristal(reward->Kristal));
     }},
    {"watch an advertisement",
     [](Ledger& ledger) {
         // Whether the reward was doubled already is read before Double is called. Doubling pays
         // the same amount once more, so that amount is entered and not twice as much.
         const auto reward = MatchRewards::Unshown;
         if (reward && !reward->Doubled) ledger.Add(Price::Damla(reward->Damla));
         MatchRewards::Double(reward);
     }},
    {"practise",
     [](Ledger&) {
         const ChallengeState state = Any(Challenges::Of(ChallengePeriod::Daily));
         // Counts between 1 and the whole target, so a single call can complete the challenge.
         // Nothing is entered, because the reward has to be claimed separately.
         Progression::Count(Challenges::Find(state.Id)->Stat, Random::Range(1, state.Target + 1));
     }},
    {"claim the day",
     [](Ledger& ledger) {
         Price reward;
         if (DailyRewards::TryClaim(reward)) ledger.Add(reward);
     }},
    {"buy a cosmetic",
     [](Ledger& ledger) {
         const CosmeticDef& item = Any(CosmeticCatalog::All());
         // The price is taken before the purchase, so the ledger is charged what was offered even
         // if buying changes the offer. The same order is kept for eggs and copies.
         const Price price = PlayerCosmetics::PriceOf(item);
         if (!PlayerCosmetics::Buy(item)) return;
         ledger.Pay(price);
         ++ledger.Books.Cosmetics;
     }},
    {"hatch",
     [](Ledger& ledger) {
         const EggDef& egg = Any(NorbleClasses::Eggs());
         const Price price = NorbleCollection::DealPrice(egg);
         const std::optional<HatchResult> hatch = NorbleCollection::Hatch(&egg);
         if (hatch) ledger.Pay(price);
         ledger.Add(hatch);
     }},
    {"open the chest", [](Ledger& ledger) { ledger.Add(NorbleCollection::Hatch(NorbleClasses::DailyChest())); }},
    {"buy a copy",
     [](Ledger& ledger) {
         const NorbleClassDef& def = NorbleCollection::CopyOfTheDay();
         const Price price = NorbleClasses::Config().CopyPriceOf(def.Rarity);
         const std::optional<HatchResult> copy = NorbleCollection::BuyCopy(def.Id, price);
         if (copy) ledger.Pay(price);
         ledger.Add(copy);
     }},
    {"merge",
     [](Ledger&) {
         // Nothing is entered: the purse counts a merged creature as the three copies it was made
         // from.
         for (const NorbleClassDef& def : NorbleClasses::All()) NorbleCollection::Merge(def.Id);
     }},
    {"claim a challenge",
     [](Ledger& ledger) {
         ChallengeReward reward;
         ChallengeState& state = Any(Challenges::Of(static_cast<ChallengePeriod>(Random::Range(0, 2))));
         if (Challenges::Claim(&state, reward)) ledger.Add(reward);
     }},
    {"claim the bonus for three",
     [](Ledger& ledger) {
         ChallengeReward reward;
         if (Challenges::ClaimDailyBonus(reward)) ledger.Add(reward);
     }},
    {"claim an achievement",
     [](Ledger& ledger) {
         const Achievements::ClaimAllResult claimed = Achievements::ClaimAll();
         ledger.Add(Price::Damla(claimed.Damla));
         ledger.Add(Price::Kristal(claimed.Kristal));
     }},
    {"claim a season tier",
     [](Ledger& ledger) {
         // Also tries tier 0 and the tier after the one reached. At tier 5 the range is 0 to 6,
         // and a refused claim must not change anything.
         const int tier = Random::Range(0, SeasonPass::Tier() + 2);
         if (const auto granted = SeasonPass::Claim(tier, Random::Range(0, 2) == 1)) ledger.Add(*granted);
     }},
    {"buy the premium track",
     [](Ledger& ledger) {
         if (SeasonPass::BuyPremium()) ledger.Pay(Price::Kristal(SeasonPass::Def().PremiumKristal));
     }},
    {"sleep",
     [](Ledger& ledger) {
         // Brings the pass up to date first, so the number and the unclaimed rewards belong to the
         // same season.
         SeasonPass::Sync();
         const int season = SeasonPass::Number();
         // Computed in advance on a copy, since the old season can no longer be asked once the day
         // has changed. The copy replaces the ledger if the season number turns out to be
         // different.
         Ledger withUnclaimed = ledger;
         withUnclaimed.AddUnclaimed();
         // One time in eight a whole month passes, which makes changes of season frequent enough
         // to be tested.
         day += Random::Range(0, 8) == 0 ? 30 : 1;
         PlayerTest::GoTo(day);
         if (SeasonPass::Number() != season) ledger = withUnclaimed;
         SeasonPass::Sync();
         Challenges::Sync();
     }},
};

struct Economy : PlayerTest {};
} // namespace

// Whatever players do, they must own exactly what the ledger says. The same holds for every single save: if the game is
// killed, a purchase is either complete or has not happened.
TEST_F(Economy, NeverCreatesOrLosesAnything) {
    std::vector<Standing> saved;
    // The new element is created by the constructor of Standing and so records the profile at the
    // moment of the save.
    GuestAccount::Saved.Add([&] { saved.emplace_back(); });
    int changes[std::size(Actions)]{};
    for (int sequence = 0; sequence < 10'000; ++sequence) {
        Random::Seed(static_cast<std::uint32_t>(sequence));
        // Static state outlives a sequence: a match reward left over from the previous player
        // could otherwise be doubled for this one.
        MatchRewards::Unshown.reset();
        GoTo(day = FirstDay + Random::Range(0, 60));
        PlayerProfile player;
        player.Id = fmt::format("g_{}", sequence); // challenges and eggs depend on the id
        player.Name = "Deniz";
        player.Damla = Random::Range(0, 5'000);
        player.Kristal = Random::Range(0, 500);
        player.Xp = Random::Range(0, 20'000);
        player.SeasonId = SeasonPass::Number();
        player.SeasonPoints = Random::Range(0, 7'000);
        GuestAccount::Replace(player);
        for (ChallengeState& state : Challenges::Of(ChallengePeriod::Daily)) {
            // Progress goes from 0 to one above the target. A challenge that is complete from the
            // beginning is marked as claimed, so rewards come from challenges completed during the
            // sequence.
            state.Progress = Random::Range(0, state.Target + 2);
            state.Claimed = state.Done();
        }
        // Read after Replace, so anything that accepting the profile adds is already part of the
        // opening balance.
        Ledger ledger{OfProfile()};
        std::string story;
        for (int step = 0; step < 12; ++step) {
            const Action& action = Any(Actions);
            story += fmt::format("{}, ", action.Name);
            // Saves from earlier actions would match neither of the two snapshots taken around
            // this one.
            saved.clear();
            const Standing before;
            action.Do(ledger);
            ledger.AddLevels(before.Xp, Profile().Xp);
            ASSERT_EQ(OfProfile(), ledger.Books) << sequence << ": " << story;
            const Standing after;
            if (std::string_view(action.Name) != "sleep") // a new day first changes the season, then the challenges
                for (const Standing& standing : saved)
                    ASSERT_TRUE(standing == before || standing == after) << sequence << ": " << story;
            // The action refers into the array, so the pointer difference is its index.
            changes[&action - Actions] += before.Owned != after.Owned;
        }
    }
    // Without this count the test could pass although an action was always refused. Merging keeps
    // the purse the same by design, and practising pays nothing directly, so neither can be
    // counted this way.
    for (const Action& action : Actions)
        if (const std::string name = action.Name; name != "merge" && name != "practise")
            EXPECT_GT(changes[&action - Actions], 50) << name; // every action has succeeded often enough
}
