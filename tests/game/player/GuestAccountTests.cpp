/*
 * Follows the guest profile through creating, loading, saving, repairing, locking and deleting.
 * The profile is kept in guest_profile.json and as a copy in the settings, so many tests damage or
 * block one of them and check which is loaded. GuestAccount and SettingsStore hold static state,
 * so a new run of the game is simulated by Restart, together with SettingsStore::ResetStatics
 * where the settings must be read from disk again. Writes can still be pending after a save, so
 * tests call Files::Flush before they rely on what is on disk.
 */
#include "engine/app/Lifecycle.h"
#include "engine/base/MainThread.h"
#include "engine/store/FileLock.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "engine/store/Record.h"
#include "engine/store/SettingsStore.h"
#include "game/player/PlayerNames.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>
#include <thread>

namespace {
using testing::ElementsAre;

struct Account : PlayerTest {};

struct NoAccount : testing::Test {
    // Runs before the member below is destroyed, so the statics are reset while the folder still
    // exists.
    ~NoAccount() override { Statics::ResetAll(); }
    TemporaryFolder folder;
};

// Prevents this file from being written while the object exists.
class Blocked {
public:
    // Occupies the name of the temporary file with a folder that is not empty, so the file cannot
    // be written under that name first. Pending writes are finished beforehand, since they should
    // still succeed.
    explicit Blocked(const std::filesystem::path& path) : temporary(WholeFile::TemporaryOf(path)) {
        Files::Flush();
        std::filesystem::create_directories(temporary / "full");
    }
    ~Blocked() {
        // Writes requested during the block have to fail now. Without the flush they could run
        // after the folder is gone and succeed.
        Files::Flush();
        std::filesystem::remove_all(temporary);
    }

private:
    std::filesystem::path temporary;
};
} // namespace

TEST_F(NoAccount, StartsWithoutAProfileAndCreatesOne) {
    const Log::Recorder log;
    EXPECT_EQ(GuestAccount::Current(), nullptr);
    EXPECT_FALSE(GuestAccount::HasProfile());
    // Having no profile yet is normal, so nothing may be logged about it.
    EXPECT_EQ(log.All(), "");

    int changes = 0;
    GuestAccount::Changed.Add([&] { ++changes; });
    // Without a profile, renaming creates one. Outer spaces are removed and inner ones reduced to
    // one, and this first name does not count as a change.
    GuestAccount::Rename("  Mavi   Kaplan ");
    const PlayerProfile& profile = *GuestAccount::Current();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(profile.Name, "Mavi Kaplan");
    EXPECT_EQ(profile.Id.size(), 34u);
    EXPECT_EQ(profile.NameChanges, 0);
    EXPECT_THAT((std::vector{profile.Version, profile.Damla, profile.Kristal}), ElementsAre(6, 250, 20));
    EXPECT_THAT((std::vector{profile.Style, profile.Color, profile.Mode}), ElementsAre("jelly", "blue", "sumo"));
    ASSERT_EQ(profile.Norbles.size(), 1u);
    EXPECT_THAT(profile.Norbles[0].Counts, ElementsAre(1, 0, 0, 0, 0));
    EXPECT_TRUE(profile.Norbles[0].Seen);

    // The same name again is not a change, so nobody is notified.
    GuestAccount::Rename("Mavi Kaplan");
    EXPECT_EQ(changes, 1);
    // Counts as the first change of name. Whatever is entered, the name on display has to pass the
    // validation.
    GuestAccount::Rename("!");
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(GuestAccount::Current()->NameChanges, 1);
    EXPECT_EQ(PlayerNames::Validate(GuestAccount::DisplayName()), NameIssue::None);
}

// Players' files and the cloud contain these names in this order.
TEST(PlayerProfile, KeepsItsFormat) {
    const std::string text =
        R"({"Version":6,"Id":"g_1","Name":"Ayşe","CreatedUtc":1760000000,"LastPlayedUtc":1760000001,"Sessions":1,)"
        R"("NameChanges":2,"Damla":3,"Kristal":4,"Xp":5,"Matches":6,"Wins":7,"WeekWins":8,"WeekId":9,"Tournaments":10,)"
        R"("Crowns":11,"Podiums":12,"BestPlacement":13,"Style":"ink","Color":"red","OwnedStyles":["gold"],)"
        R"("Mode":"race","DailyDay":14,"DailyStreak":15,"Friends":[{"Name":"a","NameKey":"b","Code":"c","Style":"d",)"
        R"("Color":"e","Pending":true,"AddedUtc":16}],"Recent":[{"NameKey":"f","Style":"g","Color":"h"}],)"
        R"("Norbles":[{"Id":"ink","Counts":[1,2],"Variant":true,"Seen":true}],"ChestDay":17,"Hatches":18,"Merges":19,)"
        R"("Cosmetics":["i"],"NewCosmetics":["j"],"Hat":"k","Accessory":"l","Eyes":"m","Mouth":"n","Skin":"o",)"
        R"("Stats":[{"Key":"p","Value":20}],"SeasonId":21,"SeasonPoints":22,"SeasonPremium":true,)"
        R"("SeasonClaimedFree":[23],"SeasonClaimedPremium":[24],"ChallengeDay":25,"ChallengeWeek":26,)"
        R"("DailyChallenges":[{"Id":"q","Target":27,"Progress":28,"Claimed":true}],)"
        R"("WeeklyChallenges":[{"Id":"r","Target":29,"Progress":30,"Claimed":false}],"RerollDay":31,)"
        R"("DailyBonusDay":32,"AchievementsClaimed":["wins:0"],"AdDay":33,"AdDoubleCount":34,"AdKristalCount":35,)"
        R"("AdsWatched":36,"Blocked":[{"PlayerId":"s","Name":"t","AtUtc":638000000000000000}]})";
    const Result<PlayerProfile> profile = Record::FromJson<PlayerProfile>(text);
    ASSERT_TRUE(profile) << profile.Error();
    // Compared as text, so a field that is renamed, moved or dropped fails here even if the values
    // could still be read.
    EXPECT_EQ(GuestAccount::ToJson(*profile, false), text);
}

TEST_F(NoAccount, LoadsProfilesOfOldVersions) {
    // Version 1 loses its balance and gets the 250 and 20 of a new profile, while later versions
    // keep their 9000 Damla. Styles owned in versions 1 and 2 become creatures, except unknown
    // ones such as "no"; in version 4 they are ignored. "jelly" is added in all cases. Null
    // entries in lists are dropped, and whole numbers may be written as 9000.0.
    const struct {
        const char* Text;
        int Damla, Kristal;
        std::vector<std::string> Owned;
    } cases[] = {
        {R"({"Version":1,"Id":"g_1","Name":"Deniz","Damla":9000,"OwnedStyles":["lava","no"]})",
         250,
         20,
         {"lava", "jelly"}},
        {R"({"Version":2,"Id":"g_1","Name":"Deniz","Damla":9000,"Style":"gone","OwnedStyles":["lava"]})",
         9000,
         0,
         {"lava", "jelly"}},
        {R"({"Version":4,"Id":"g_1","Name":"De\u0000!","Damla":9000,"OwnedStyles":["lava"],"Future":[{}],"Stats":null})",
         9000,
         0,
         {"jelly"}},
        {R"({"Version":6,"Id":"g_1","Name":"Deniz","Damla":9000.0,"Norbles":[null,{"Id":"ink","Counts":[null,1.0]}],)"
         R"("Stats":[null],"Friends":[null],"Recent":[null],"Blocked":[null],"SeasonClaimedFree":[null]})",
         9000,
         0,
         {"ink", "jelly"}},
    };
    for (const auto& each : cases) {
        folder.Put("guest_profile.json", each.Text);
        // Choosing the slot again drops the loaded profile, so Current reads the file that was
        // just put there.
        GuestAccount::UseSlot("");
        const PlayerProfile* profile = GuestAccount::Current();
        ASSERT_TRUE(profile) << each.Text;
        EXPECT_EQ(profile->Version, 6);
        EXPECT_EQ(profile->Damla, each.Damla);
        EXPECT_EQ(profile->Kristal, each.Kristal);
        EXPECT_EQ(profile->Style, "jelly");
        EXPECT_EQ(PlayerNames::Validate(profile->Name), NameIssue::None);
        std::vector<std::string> owned;
        for (const NorbleEntry& entry : profile->Norbles) owned.push_back(entry.Id);
        EXPECT_EQ(owned, each.Owned);
        EXPECT_EQ(profile->Friends.size() + profile->Recent.size() + profile->Blocked.size(), 0u);
    }
    EXPECT_FALSE(GuestAccount::Parse(R"({"Name":"Deniz"})")); // refused, because the profile has no id
}

TEST_F(Account, RestoresTheBackupWhenTheFileIsDamaged) {
    Profile().Damla = 777;
    GuestAccount::Save();
    Files::Flush();
    const std::string whole = folder.Text("guest_profile.json");
    // Covers content that is no JSON, an empty file and one that was cut off in the middle.
    for (const std::string& damaged : {std::string("\x01garbage"), std::string(), whole.substr(0, whole.size() / 2)}) {
        folder.Put("guest_profile.json", damaged);
        const Log::Recorder log;
        Restart();
        EXPECT_EQ(Profile().Damla, 777);
        EXPECT_EQ(log.Count("[Quorbel]"), 1) << log.All();
        Files::Flush();
        // The backup is also written back to the file, so the damage is reported once and not at
        // the next start again.
        EXPECT_TRUE(GuestAccount::Parse(folder.Text("guest_profile.json")));
    }
}

TEST_F(NoAccount, KeepsAnUnreadableFileAndWarns) {
    std::vector<std::string> warnings;
    GuestAccount::Warned.Add([&](std::string_view key) { warnings.emplace_back(key); });
    const Log::Recorder log;
    // Valid JSON with text where a number belongs. The message below names the field that could
    // not be read.
    folder.Put("guest_profile.json", R"({"Id":"g_1","Name":"Deniz","Damla":"many"})");
    EXPECT_FALSE(GuestAccount::HasProfile());
    GuestAccount::Create("Bora");
    GuestAccount::BeginSession();
    EXPECT_EQ(log.Count("[Quorbel] Misafir profili okunamadı: Damla"), 1) << log.All();
    // Creating a profile and beginning a session both follow the failed load, but the player is
    // told a single time.
    EXPECT_THAT(warnings, ElementsAre("profile.unreadable"));
    // The unreadable file was set aside before the new profile took its name, so its content is
    // not lost.
    EXPECT_NE(folder.Text("guest_profile.damaged.json").find("many"), std::string::npos);

    // A file that exists but cannot be read is not a missing file.
    SettingsStore::ResetStatics();
    Files::Flush();
    // Without the settings there is no copy to load, so the result depends on the profile file
    // alone.
    std::filesystem::remove(folder / "settings.json");
    std::filesystem::remove(folder / "guest_profile.json");
    folder.Put("guest_profile.json/inside", "a folder by that name");
    GuestAccount::UseSlot("");
    EXPECT_FALSE(GuestAccount::HasProfile());
    // The first name for damaged files is taken since the step above, so the next number is used
    // instead of overwriting it.
    EXPECT_EQ(folder.Text("guest_profile.damaged2.json/inside"), "a folder by that name");
}

TEST_F(NoAccount, DoesNotChangeTheProfileOfANewerGame) {
    const std::string newer = R"({"Id":"g_1","Name":"Deniz","Version":7,"Damla":777,"Pets":["cat"]})";
    folder.Put("guest_profile.json", newer);
    ASSERT_TRUE(GuestAccount::HasProfile());
    EXPECT_EQ(GuestAccount::Current()->Damla, 777);
    EXPECT_EQ(folder.Text("guest_profile.json"), newer) << "it was only read";
    for (int session = 0; session < 2; ++session) {
        GuestAccount::BeginSession();
        Files::Flush();
        // Saving drops fields that this version does not know. That is why the original text has
        // to be kept in a second file before the first save.
        EXPECT_EQ(folder.Text("guest_profile.json").find("Pets"), std::string::npos);
        EXPECT_EQ(folder.Text("guest_profile.damaged.json"), newer);
        GuestAccount::UseSlot("");
    }
    // The second session finds a file that this version has already written, so it sets nothing
    // aside.
    EXPECT_EQ(Files::List(folder.Path(), "guest_profile.damaged*").size(), 1);

    std::filesystem::remove(folder / "guest_profile.json");
    // The same rule applies when the newer profile comes from the settings: it gets a file of its
    // own, as the first name is in use.
    SettingsStore::SetText(GuestAccount::PrefKey(), newer);
    EXPECT_TRUE(GuestAccount::HasProfile());
    Files::Flush();
    EXPECT_EQ(folder.Text("guest_profile.damaged2.json"), newer) << "from the copy in the settings";
}

// The settings hold a copy of the profile, so a profile that is too long would make them unreadable, too.
TEST_F(NoAccount, RefusesAProfileThatIsTooLong) {
    PlayerProfile profile;
    profile.Id = "g_1";
    profile.Stats.assign(40'000, {"dashes", 1});
    const std::string text = GuestAccount::ToJson(profile, false);
    // Shows that the text is far below the limit of the JSON reader, so the refusal comes from a
    // tighter limit for profiles.
    ASSERT_LT(text.size(), Json::MaxLength / 4);
    folder.Put("guest_profile.json", text);
    EXPECT_FALSE(GuestAccount::HasProfile());
    EXPECT_EQ(folder.Text("guest_profile.damaged.json"), text);
}

// Every call is one run of the game.
TEST_F(Account, AcceptsAFileThatThePlayerRestored) {
    // Pausing is what a device does before a game may be closed. Both stores are then read again
    // from disk, as in a new run.
    const auto playUntilItEnds = [](int damla) {
        GuestAccount::BeginSession();
        Profile().Damla = damla;
        GuestAccount::Save();
        Lifecycle::Pause();
        Lifecycle::Resume();
        SettingsStore::ResetStatics();
        Restart();
    };
    playUntilItEnds(777);
    const std::string kept = folder.Text("guest_profile.json");
    playUntilItEnds(5);
    EXPECT_EQ(Profile().Damla, 5);
    // The settings still hold the later profile with 5. Choosing the newest copy would undo what
    // the player did, so the replaced file has to win.
    folder.Put("guest_profile.json", kept);
    Restart();
    EXPECT_EQ(Profile().Damla, 777);
    Restart(); // restarts without a save in between
    EXPECT_EQ(Profile().Damla, 777);
    // After the older file has been accepted, new progress must be saved on top of it and not lose
    // against the copy from before.
    playUntilItEnds(778);
    EXPECT_EQ(Profile().Damla, 778);
}

TEST_F(Account, ASecondCopyOfTheGameSavesNothing) {
    // Gives up the lock held by the game, so the test can take it in the role of the first copy.
    GuestAccount::UseSlot("");
    std::optional<FileLock> first(folder / "guest_profile.lock");
    ASSERT_TRUE(first->IsOurs());
    std::vector<std::string> warnings;
    int saves = 0;
    GuestAccount::Warned.Add([&](std::string_view key) { warnings.emplace_back(key); });
    GuestAccount::Saved.Add([&] { ++saves; });
    GuestAccount::BeginSession();
    EXPECT_THAT(warnings, ElementsAre("profile.open_elsewhere"));
    Profile().Damla = 1;
    GuestAccount::Save();
    Lifecycle::Pause();
    EXPECT_EQ(GuestAccount::DisplayName(), "Deniz");
    // Deleting fails, yet the profile is dropped from memory here, as the next check shows.
    EXPECT_FALSE(GuestAccount::Delete()) << "the first copy would bring it back";
    EXPECT_EQ(GuestAccount::Current(), nullptr);
    EXPECT_EQ(saves, 0);

    first.reset();
    Restart();
    EXPECT_TRUE(GuestAccount::SavesHere());
    // The 1 set above never reached the disk, so the balance from before is loaded.
    EXPECT_EQ(Profile().Damla, 250);
    // A further lock on the file is refused, which proves that the game itself holds it now.
    EXPECT_FALSE(FileLock(folder / "guest_profile.lock").IsOurs());
}

TEST_F(Account, SavesWhenTheFirstCopyIsJustEnding) {
    GuestAccount::UseSlot("");
    std::optional<FileLock> killed(folder / "guest_profile.lock");
    // Releases the lock after 120 milliseconds, so SavesHere has to wait a little instead of
    // giving up at the first attempt. The thread is declared after the lock and therefore joined
    // before the lock is destroyed.
    std::jthread leaving([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(120));
        killed.reset();
    });
    EXPECT_TRUE(GuestAccount::SavesHere());
}

// A crashed game may keep its files locked for longer than the next one waits.
TEST_F(Account, SavesOnceACrashedCopyIsGoneUnlessItSavedSomethingNewer) {
    // The stamp is large enough to be newer than anything this run saves.
    const std::string_view newer = R"({"Id":"g_1","Name":"Deniz","Damla":300,"SaveStamp":9000000000000})";
    // Without another save, the 777 is written once the lock is free. If the other copy has saved
    // 300 with a newer stamp, that profile must stay.
    for (const auto& [savedMeanwhile, kept] : {std::pair(false, 777), std::pair(true, 300)}) {
        GuestAccount::UseSlot("");
        std::optional<FileLock> crashed(folder / "guest_profile.lock");
        Profile().Damla = 777;
        GuestAccount::Save();
        if (savedMeanwhile) folder.Put("guest_profile.json", newer);
        crashed.reset();
        // The first save came while the file was locked. This one finds the lock free and has to
        // decide which profile is the newer one.
        GuestAccount::Save();
        Restart();
        EXPECT_EQ(Profile().Damla, kept);
    }
}

TEST_F(Account, SavesBeforeAPauseOrTheEnd) {
    for (void (*const end)() : {&Lifecycle::Pause, &Lifecycle::Quit}) {
        const int before = PlayerStats::Get(Stat::Dashes);
        // The test does not save, so the count has to reach the disk at the latest when the game
        // pauses or quits.
        PlayerStats::Count(Stat::Dashes, 3);
        end();
        Restart();
        EXPECT_EQ(PlayerStats::Get(Stat::Dashes), before + 3);
    }
}

TEST_F(Account, CountersStopAtTheLargestNumber) {
    constexpr int Most = std::numeric_limits<int>::max();
    PlayerProfile& profile = Profile();
    NorbleCollection::GetOrAdd(profile, "jelly").Counts = {Most, Most, 0, 0, 0};
    // These point into the current profile, so they are valid as long as the calls below change it
    // in place.
    int* const counters[] = {&profile.Sessions,    &profile.NameChanges, &profile.Matches, &profile.Wins,
                             &profile.WeekWins,    &profile.Tournaments, &profile.Crowns,  &profile.Podiums,
                             &profile.DailyStreak, &profile.Hatches,     &profile.Merges};
    for (int* counter : counters) *counter = Most;
    // With the current week the weekly wins are not reset, and a claim dated yesterday continues
    // the streak. Otherwise both counters would start again and never meet the limit.
    profile.WeekId = MatchRewards::CurrentWeek();
    profile.DailyDay = DailyRewards::Today() - 1;

    // Together these calls raise the counters that are already full. Adding to the largest int is
    // undefined behaviour in C++, so they have to stop there.
    GuestAccount::BeginSession();
    GuestAccount::Rename("Bora");
    MatchRewards::Grant(1, 8, true);
    MatchRewards::GrantTournament(1, 8, 3);
    Price reward;
    EXPECT_TRUE(DailyRewards::TryClaim(reward));
    EXPECT_EQ(NorbleCollection::AddCopy("jelly")->Copies, Most);
    EXPECT_TRUE(NorbleCollection::Merge("jelly"));
    EXPECT_EQ(NorbleCollection::CountAt("jelly", 2), Most);
    NorbleCollection::HatchFree(NorbleClasses::FindEgg("common"));
    for (const int* counter : counters) EXPECT_EQ(*counter, Most);

    profile.Wins = -5; // as in a damaged file
    MatchRewards::Grant(1, 8, true);
    // A negative count is treated as zero before the win is added, hence 1 and not -4.
    EXPECT_EQ(profile.Wins, 1);
}

TEST_F(Account, LoadsTheNewerCopyWhenTheOtherCouldNotBeWritten) {
    const struct {
        const char* File;
        const char* Message;
    } cases[] = {{"guest_profile.json", "[Quorbel] Misafir profili dosyaya yazılamadı: "},
                 {"settings.json", "[Settings] not saved"}};
    for (const auto& each : cases) {
        const int before = Profile().Damla;
        const Log::Recorder log;
        {
            // One of the two stores cannot be written in each round, so the other alone holds the
            // new balance.
            const Blocked blocked(folder / each.File);
            Clock::FreezeUtc(Clock::UtcMilliseconds() - 3'600'000); // it must not matter that the clock was set back
            Profile().Damla = before + 1;
            GuestAccount::Save();
        }
        // Failures are reported on the main thread, so the message appears after the posted work
        // has run. The end of the block above has already finished the writes.
        MainThread::RunPosted();
        EXPECT_EQ(log.Count(each.Message), 1) << log.All();
        SettingsStore::ResetStatics(); // simulates a restart of the game
        Restart();
        EXPECT_EQ(Profile().Damla, before + 1) << each.File;
    }
}

TEST_F(Account, WarnsThePlayerOnceThatNothingCanBeSaved) {
    std::vector<std::string> warnings;
    GuestAccount::Warned.Add([&](std::string_view key) { warnings.emplace_back(key); });
    const auto save = [] {
        ++Profile().Damla;
        GuestAccount::Save();
        Files::Flush();
        MainThread::RunPosted();
    };
    GuestAccount::BeginSession();
    const Log::Recorder log;
    {
        const Blocked profile(folder / "guest_profile.json");
        save();
        // One store is blocked and the other still works, so nothing is lost and the player is not
        // troubled.
        EXPECT_THAT(warnings, ElementsAre()) << "the settings have a copy";
        const Blocked settings(folder / "settings.json");
        save();
        // Still the same failure, so there is no second warning.
        save();
        EXPECT_THAT(warnings, ElementsAre("profile.not_saved"));
    }
    // A successful save ends the failure. The next one is therefore new and is reported again.
    save(); // the disk has space again
    const Blocked profile(folder / "guest_profile.json"), settings(folder / "settings.json");
    save();
    EXPECT_THAT(warnings, ElementsAre("profile.not_saved", "profile.not_saved"));
}

TEST_F(Account, DeletesEveryCopyOrReportsTheFailure) {
    Files::Flush();
    // Leftovers of interrupted writes and earlier repairs contain profiles too, so deleting has to
    // find them all.
    folder.Put("guest_profile.json.tmp", "half a profile");
    folder.Put("guest_profile.damaged.json", "an old profile");
    folder.Put("settings.damaged.json", "old settings with a profile");
    EXPECT_TRUE(GuestAccount::Delete());
    EXPECT_EQ(GuestAccount::Current(), nullptr);
    // The lock file stays, but empty, and the settings stay without the profile.
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("guest_profile.lock", "settings.json"));
    EXPECT_EQ(folder.Text("guest_profile.lock"), "");
    EXPECT_EQ(folder.Text("settings.json").find("Deniz"), std::string::npos);

    GuestAccount::Create("Deniz");
    Files::Flush();
    // A folder with content cannot be removed like a file, so one of the copies survives and
    // Delete has to say so.
    std::filesystem::create_directories(folder / "guest_profile.json.tmp/locked");
    const Log::Recorder log;
    EXPECT_FALSE(GuestAccount::Delete());
    EXPECT_EQ(GuestAccount::Current(), nullptr);
    EXPECT_EQ(log.Count("[Quorbel] Misafir profili silinemedi: "), 1);
    std::filesystem::remove_all(folder / "guest_profile.json.tmp");

    GuestAccount::Create("Deniz");
    // The copy in the settings cannot be erased while that file is blocked, which also counts as a
    // failure.
    const Blocked blocked(folder / "settings.json");
    EXPECT_FALSE(GuestAccount::Delete());
}

TEST_F(Account, SavesABatchOnce) {
    int saves = 0;
    GuestAccount::Saved.Add([&] { ++saves; });
    // Ending a batch that was never begun must have no effect; otherwise the count of open batches
    // would be wrong for those below.
    GuestAccount::EndBatch();
    {
        const GuestAccount::Batch outer;
        for (int time = 0; time < 3; ++time) GuestAccount::Persist();
        {
            const GuestAccount::Batch inner;
            GuestAccount::Persist();
        }
        // The inner batch has ended, but the outer one is still open. Four requests so far lead to
        // a single save when it closes.
        EXPECT_EQ(saves, 0);
    }
    EXPECT_EQ(saves, 1);
    {
        // A batch without a request does not save.
        const GuestAccount::Batch nothing;
    }
    EXPECT_EQ(saves, 1);
    GuestAccount::Persist();
    EXPECT_EQ(saves, 2);
}

TEST_F(Account, KeepsSlotsApart) {
    // Characters such as the space and the slash are left out, so the name of a slot cannot point
    // to another folder. The file and the key in the settings use the same shortened name.
    GuestAccount::UseSlot("a b/c_1-x");
    EXPECT_FALSE(GuestAccount::HasProfile());
    EXPECT_EQ(GuestAccount::FilePath(), folder / "guest_profile_abc_1-x.json");
    EXPECT_EQ(GuestAccount::PrefKey(), "Quorbel.GuestProfile.abc_1-x");
    GuestAccount::Create("Bora");
    GuestAccount::UseSlot("");
    EXPECT_EQ(GuestAccount::DisplayName(), "Deniz");
}

TEST_F(Account, AcceptsAProfileFromAnotherDevice) {
    // A profile without an id is ignored and the current one is kept.
    GuestAccount::Replace({});
    EXPECT_EQ(GuestAccount::DisplayName(), "Deniz");
    PlayerProfile restored;
    restored.Id = "g_cloud";
    restored.Name = "Bulut";
    // Exactly the experience for level 3: 2 * (20 * 3 + 60) = 240. The cosmetics of the levels
    // reached are added although the profile arrived without them.
    restored.Xp = 240;
    GuestAccount::Replace(restored);
    Restart();
    EXPECT_EQ(GuestAccount::DisplayName(), "Bulut");
    EXPECT_THAT(Profile().Cosmetics, ElementsAre("hat.party", "mouth.big")); // the rewards of its level
}
