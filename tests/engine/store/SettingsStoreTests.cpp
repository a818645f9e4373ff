#include "engine/store/SettingsStore.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <sys/stat.h>

TEST(SettingsStore, RemembersWhatWasSaved) {
    const TemporaryFolder folder;
    EXPECT_EQ(SettingsStore::Int("Quorbel.Music", 1), 1);
    SettingsStore::SetInt("Quorbel.Music", 0);
    SettingsStore::SetFloat("Quorbel.MusicVolume", 0.7f);
    SettingsStore::SetFloat("Quorbel.SfxVolume", 1);
    SettingsStore::SetText("Quorbel.Language", "pt-BR \"\n ü");
    SettingsStore::SetInt("gone", 1);
    SettingsStore::Delete("gone");
    SettingsStore::Save();
    SettingsStore::SetInt("Quorbel.Music", 5);
    SettingsStore::ResetStatics(); // simulates a restart of the game

    EXPECT_EQ(SettingsStore::Int("Quorbel.Music", 1), 0);
    EXPECT_EQ(SettingsStore::Float("Quorbel.MusicVolume"), 0.7f);
    EXPECT_EQ(SettingsStore::Float("Quorbel.SfxVolume"), 1);
    EXPECT_EQ(SettingsStore::Text("Quorbel.Language"), "pt-BR \"\n ü");
    EXPECT_FALSE(SettingsStore::Has("gone"));
    EXPECT_EQ(SettingsStore::Int("Quorbel.Language", 3), 3); // the stored value has another type, so the default counts
    EXPECT_EQ(SettingsStore::Text("Quorbel.Music", "none"), "none");

    struct stat facts{};
    ASSERT_EQ(stat((folder / "settings.json").c_str(), &facts), 0);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);
}

TEST(SettingsStore, KeepsValuesThatAnotherProgramSavedMeanwhile) {
    const TemporaryFolder folder;
    folder.Put("settings.json", R"({"Music": 1, "Token": "old", "Gone": 1})");
    EXPECT_EQ(SettingsStore::Int("Music"), 1);
    folder.Put("settings.json", R"({"Music": 1, "Token": "new", "Gone": 1, "Later": 2})");
    SettingsStore::SetInt("Music", 0);
    SettingsStore::Delete("Gone");
    SettingsStore::Delete("Later"); // this key was added to the file after it was read
    SettingsStore::Save();
    Files::Flush();
    EXPECT_EQ(Json::Parse(folder.Text("settings.json"))->Members().size(), 2u);
    MainThread::RunPosted();
    folder.Put("settings.json", R"({"Music": 1, "Token": "newest"})");
    SettingsStore::SetInt("Volume", 3);
    EXPECT_EQ(SettingsStore::Text("Token"), "old");
    for (const char* key : {"Token", "Volume"}) SettingsStore::Reread(key);
    EXPECT_EQ(SettingsStore::Text("Token"), "newest");
    EXPECT_EQ(SettingsStore::Int("Volume"), 3); // keeps our value, which is not saved yet
    EXPECT_TRUE(SettingsStore::SaveNow());
    SettingsStore::ResetStatics();
    EXPECT_EQ(SettingsStore::Text("Token"), "newest");
    EXPECT_EQ(SettingsStore::Int("Music"), 1) << "ours was saved before the other one changed it";
    EXPECT_EQ(SettingsStore::Int("Volume"), 3);
}

TEST(SettingsStore, SavingNowAlsoAnswersForASaveThatIsUnderWay) {
    const TemporaryFolder folder;
    folder.Put("file", "");
    Files::SetPersistentFolder(folder / "file/below"); // can't be made
    SettingsStore::SetInt("Music", 1);
    SettingsStore::Save();
    EXPECT_FALSE(SettingsStore::SaveNow());
}

TEST(SettingsStore, KeepsADamagedFileAndStartsANewOne) {
    for (const char* damaged : {"{\"Quorbel.Music\": 0", "[1]", ""}) {
        const TemporaryFolder folder;
        folder.Put("settings.json", damaged);
        const Log::Recorder log;
        EXPECT_EQ(SettingsStore::Int("Quorbel.Music", 1), 1);
        SettingsStore::SetInt("Quorbel.Music", 2);
        SettingsStore::Save();
        SettingsStore::ResetStatics();
        EXPECT_EQ(SettingsStore::Int("Quorbel.Music"), 2);
        EXPECT_EQ(log.Count("[Settings]"), 1);
        EXPECT_EQ(folder.Text("settings.damaged.json"), damaged);
    }
}
