// The wait at the start for a player who owns everything: their profile is loaded, repaired and saved again. Limit: 5
// ms on the main thread. Writing to disk happens on another thread.
#include "bench/support/BenchFolder.h"
#include "engine/base/MainThread.h"
#include "engine/store/SettingsStore.h"
#include "game/player/GuestAccount.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/SeasonPass.h"

#include <benchmark/benchmark.h>

namespace {
// Builds the profile from the game's own catalogues, so it grows with them and the limit is tested
// against the current content.
PlayerProfile WithEverything() {
    PlayerProfile profile;
    profile.Id = "g_0123456789abcdef0123456789abcdef";
    profile.Name = "Köpüklü Ördek";
    profile.Xp = 50'000'000;
    for (const NorbleClassDef& def : NorbleClasses::All())
        profile.Norbles.push_back({def.Id, {100, 100, 100, 100, 100}, true, true});
    for (const CosmeticDef& item : CosmeticCatalog::All()) profile.Cosmetics.push_back(item.Id);
    // Marks every item as new too, which makes the second list as long as the first.
    profile.NewCosmetics = profile.Cosmetics;
    for (const AchievementDef& def : Achievements::All()) {
        // Adds one entry per definition, so a statistic used by several achievements or challenges
        // appears several times.
        profile.Stats.push_back({def.Stat, 1'000'000});
        for (int tier = 0; tier < def.TierCount(); ++tier)
            profile.AchievementsClaimed.push_back(Achievements::Key(def, tier));
    }
    for (const ChallengeDef& def : Challenges::Pool()) profile.Stats.push_back({def.Stat, 1'000'000});
    // Season tiers count from 1 up to and including TierCount, whereas the tiers of achievements
    // above start at 0.
    for (int tier = 1; tier <= SeasonDefaults::TierCount; ++tier) profile.SeasonClaimedFree.push_back(tier);
    profile.SeasonClaimedPremium = profile.SeasonClaimedFree;
    profile.Friends.assign(100, {"Köpüklü Ördek 42", "", "7ZHT5GEL", "galaxy", "purple", false, 1'790'000'000});
    profile.Recent.assign(8, {"=Köpüklü Ördek 42", "galaxy", "purple"});
    profile.Blocked.assign(100, {"0123456789abcdef", "Köpüklü Ördek 42", 638'000'000'000'000'000});
    return profile;
}

void LoadRepairAndSaveProfile(benchmark::State& state) {
    const BenchFolder folder;
    GuestAccount::Replace(WithEverything());
    for (auto _ : state) {
        // Brings back the state of a fresh start without counting it. The previous save is written
        // out first and its messages to the main thread are handled, and only then are the
        // settings in memory dropped. In another order, work left over from one iteration could
        // reach into the next.
        state.PauseTiming();
        Files::Flush();
        MainThread::RunPosted();
        SettingsStore::ResetStatics();
        GuestAccount::UseSlot("");
        state.ResumeTiming();
        // The only timed call: it loads, repairs and saves the profile that Replace has stored.
        GuestAccount::BeginSession();
    }
    // Shows how large the saved profile is, to judge the time by. It is computed after the loop
    // and costs no measured time.
    state.counters["bytes"] = static_cast<double>(GuestAccount::ToJson(*GuestAccount::Current(), true).size());
}
BENCHMARK(LoadRepairAndSaveProfile)->Unit(benchmark::kMillisecond);
} // namespace
