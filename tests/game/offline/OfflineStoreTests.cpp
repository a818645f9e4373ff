/*
 * Checks what the offline backend keeps in files: cloud saves with versions, damaged files, the
 * folder of a slot, and configuration values. The tests write or block files through the temporary
 * folder and then look at the result through the services. Calling Start again gives a new backend
 * over the same folder, which shows what was really stored.
 */
#include "engine/base/Log.h"
#include "game/backend/ICloudSaveService.h"
#include "game/backend/IRemoteConfigService.h"
#include "tests/game/offline/OfflineDevice.h"

namespace {
struct OfflineSaves : OfflineDevice {
    // The version is the one the caller last saw, and a successful save stores the next: saving at
    // 0 gives 1.
    CloudRecord Save(const char* json, std::int64_t version) {
        return Await(backend->CloudSave().SaveAsync("profile", json, version));
    }
    // Expects a save to be refused and returns the record that the exception carries. If it
    // succeeds, the test is marked as failed and gets an empty record.
    CloudRecord Conflict(std::int64_t version) {
        try {
            Save("late", version);
        } catch (const CloudConflictException& conflict) {
            return conflict.Server;
        }
        ADD_FAILURE() << "no conflict at version " << version;
        return {};
    }
};

struct OfflineConfig : OfflineDevice {};
struct OfflineFiles : OfflineDevice {};
} // namespace

TEST_F(OfflineSaves, AcceptOnlyTheNextVersion) {
    Start();
    EXPECT_FALSE(Await(backend->CloudSave().LoadAsync("profile")));
    // With nothing stored, the conflict reports version 0, which is the version the first save
    // must name.
    EXPECT_EQ(Conflict(5).Version, 0);
    EXPECT_EQ(Save("one", 0).Version, 1);
    EXPECT_EQ(Save("two", 1).Version, 2);
    const CloudRecord stored = Conflict(1);
    EXPECT_EQ(stored.Version, 2);
    EXPECT_EQ(stored.Json, "two");
    // A new backend has no memory of the save, so this text comes from the file.
    EXPECT_EQ(Await(Start().CloudSave().LoadAsync("profile"))->Json, "two");
}

TEST_F(OfflineSaves, FailWhenTheyCannotBeWritten) {
    const std::string player = Start().PlayerId();
    Save("one", 0);
    {
        const Unwritable full(folder / ("mock_backend/cloud/" + player + ".json"));
        EXPECT_EQ(Refusal(backend->CloudSave().SaveAsync("profile", "two", 1)).Code, BackendErrorCode::Unknown);
    }
    // The failed save must not have raised the version, so version 1 is still the right one to
    // name.
    EXPECT_EQ(Save("two", 1).Version, 2);
}

TEST_F(OfflineFiles, DamagedFilesAreKeptUntilTheAccountIsDeleted) {
    const std::string player = Start().PlayerId();
    const std::string save = "mock_backend/cloud/" + player + ".json";
    // The text breaks off inside a string, as if writing had stopped halfway.
    folder.Put(save, R"({"Items": [{"Key": "profile", "Json": "my progr)");
    const Log::Recorder log;
    EXPECT_FALSE(Await(backend->CloudSave().LoadAsync("profile")));
    EXPECT_EQ(log.Count("Mock dosyası okunamadı (cloud/" + player + ".json): "), 1);
    // The damaged file counts as no save, so version 0 is accepted.
    Await(backend->CloudSave().SaveAsync("profile", "new", 0));
    const std::string aside = "mock_backend/cloud/" + player + ".json.damaged";
    // This is not JSON either. The second damaged copy gets a number, so it does not overwrite the
    // first, which may hold the player's progress.
    folder.Put(save, "again");
    EXPECT_FALSE(Await(backend->CloudSave().LoadAsync("profile")));
    EXPECT_NE(folder.Text(aside).find("my progr"), std::string::npos);
    EXPECT_EQ(folder.Text(aside + "2"), "again");

    Await(backend->Auth().DeleteAccountAsync({}));
    EXPECT_FALSE(std::filesystem::exists(folder / aside));
    EXPECT_FALSE(std::filesystem::exists(folder / (aside + "2")));
    EXPECT_FALSE(std::filesystem::exists(folder / save));
}

TEST_F(OfflineFiles, EverySlotHasItsOwnFolder) {
    // Spaces, dots and slashes are dropped from the slot, while letters beyond ASCII, underscores
    // and dashes stay. Nothing is left of "../", so it gives the same folder as an empty slot.
    const std::pair<const char*, const char*> folders[] = {{"", "mock_backend"},
                                                           {"Shot 1/b", "mock_backend_Shot1b"},
                                                           {"../", "mock_backend"},
                                                           {"şık_2-a", "mock_backend_şık_2-a"}};
    for (const auto& [slot, expected] : folders) {
        Options.Slot = slot;
        EXPECT_EQ(Start().Store.Root(), folder / expected);
    }
    Options.DataPath.clear();
    Options.Slot.clear();
    // Without a data path the backend uses the temporary folder, which is pointed at the test's
    // own folder here.
    Files::SetTemporaryFolder(folder.Path());
    EXPECT_EQ(Start().Store.Root(), folder / "Quorbel/mock_backend");
}

TEST_F(OfflineConfig, AFileOnTheDeviceOverridesTheDefaults) {
    Options.ConfigDefaults = {{"friends_max", "50"}, {"motd", ""}, {"double_xp", "1"}};
    const IRemoteConfigService& config = Start().Config();
    EXPECT_EQ(config.GetInt("friends_max", 1), 50);
    // The text begins with a byte order mark and mixes both kinds of line ends. For a repeated key
    // the last line wins, so friends_max is 12, and a line is split at its first equals sign, so
    // motd keeps the others.
    folder.Put("mock_backend/remote_config.txt", "\uFEFFcolor = red\r\n"
                                                 "# tuned on this device\r\n"
                                                 "friends_max = 5\r\n"
                                                 "  friends_max = 12  \n"
                                                 "=5\n"
                                                 "nothing\n"
                                                 "motd = a = b = c\n"
                                                 "double_xp =");
    EXPECT_EQ(config.GetInt("friends_max", 1), 50); // unchanged until it is fetched again

    int updates = 0;
    // Added after the start, so the count covers just the fetch below.
    backend->Config().Updated.Add([&] { ++updates; });
    Await(backend->Config().FetchAsync());
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(config.GetInt("friends_max", 1), 12);
    EXPECT_EQ(config.GetString("color", ""), "red");
    EXPECT_EQ(config.GetString("motd", ""), "a = b = c");
    EXPECT_TRUE(config.Has("double_xp"));
    EXPECT_TRUE(config.GetBool("double_xp", true)); // an empty value leaves the default
    EXPECT_FALSE(config.Has("nothing"));
}
