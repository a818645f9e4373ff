/*
 * Drives the sync between the local profile and its copy in the cloud, and checks which side
 * survives when the two differ. The suite's tests run against a test server and again with
 * simulated players, while the plain tests always use the server because they break or count its
 * requests. A test starts the game, waits until the first sync has left a result key, changes the
 * profile, the stored save or both, and then syncs through OnReady, FlushNowAsync, PushAsync or
 * Tick.
 */
#include "game/online/CloudSync.h"

#include "engine/store/Json.h"
#include "game/backend/IAuthService.h"
#include "game/backend/ICloudSaveService.h"
#include "tests/game/online/OnlineGame.h"

namespace {
class CloudSyncSuite : public OnlineGameSuite {
protected:
    void StartInSync() {
        game.Start();
        // An empty key means that no sync has ended yet. Waiting for Syncing() alone could succeed
        // before the first sync has even begun.
        ASSERT_TRUE(game.Until([] { return !CloudSync::LastResultKey().empty() && !CloudSync::Syncing(); }));
        ASSERT_EQ(CloudSync::LastResultKey(), "cloud.synced");
    }
    // The save that the account holds in the cloud.
    CloudRecord Stored() { return game.Get(Backend::CloudSave().LoadAsync("profile")).value(); }
    int StoredXp() { return CloudSync::ProfileOf(Stored())->Xp; }

    // Saves as another device of the same player.
    void SaveElsewhere(const std::string& json) {
        // The version just loaded is sent along, so this write builds on what is stored now.
        // CloudSync is not told about it and has to find out by itself.
        game.Get(Backend::CloudSave().SaveAsync("profile", json, Stored().Version));
    }
    void PlayElsewhere(int xp) {
        // Works on a copy, so the two devices differ in Xp while the local profile keeps its
        // value.
        PlayerProfile profile = *GuestAccount::Current();
        profile.Xp = xp;
        SaveElsewhere(Json::Write(JsonValue::Object{{"V", 1}, {"Profile", GuestAccount::ToJson(profile, false)}}));
    }
    // Syncs like a device that sees this account for the first time.
    std::string SyncAsNewDevice() {
        // Without the stamp, the device no longer knows that it has synced this account, so
        // OnReady has to choose between the two profiles.
        CloudSync::ForgetStamp();
        CloudSync::OnReady();
        EXPECT_TRUE(game.Until([] { return !CloudSync::Syncing(); }));
        return CloudSync::LastResultKey();
    }
};
} // namespace
RUN_ONLINE_GAME(CloudSyncSuite);

TEST_P(CloudSyncSuite, ANewDeviceTakesTheProfileWithMoreProgress) {
    StartInSync();
    PlayElsewhere(500);
    EXPECT_EQ(SyncAsNewDevice(), "cloud.restored");
    EXPECT_EQ(GuestAccount::Current()->Xp, 500);

    // Now the device is ahead, with 700 against 500, so the same kind of sync uploads instead of
    // restoring.
    GuestAccount::Current()->Xp = 700;
    EXPECT_EQ(SyncAsNewDevice(), "cloud.synced");
    EXPECT_EQ(StoredXp(), 700);
}

TEST_P(CloudSyncSuite, TheDeviceWithMoreProgressWins) {
    StartInSync();
    PlayElsewhere(500);
    GuestAccount::Current()->Xp = 400;
    // A flush also takes over progress that it finds: 500 in the cloud beats 400 here, and the
    // call still succeeds.
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_EQ(GuestAccount::Current()->Xp, 500);

    // The other way round, 600 here beats 450 in the cloud, so the stored profile is the one that
    // changes.
    PlayElsewhere(450);
    GuestAccount::Current()->Xp = 600;
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_EQ(GuestAccount::Current()->Xp, 600);
    EXPECT_EQ(StoredXp(), 600);
}

TEST_P(CloudSyncSuite, WhatChangesDuringAPushIsStoredToo) {
    StartInSync();
    GuestAccount::Current()->Xp = 100;
    // The push is not awaited and no frame runs before the next change. The flush has to wait for
    // this push and still store the 200.
    const Task<bool> first = CloudSync::PushAsync();
    GuestAccount::Current()->Xp = 200;
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_TRUE(first.Done());
    EXPECT_EQ(StoredXp(), 200);
}

TEST_P(CloudSyncSuite, ANewDeviceDoesNotReplaceAnUnreadableSave) {
    StartInSync();
    SaveElsewhere(R"({"V":9,"Profile":"from the future"})");
    // Taken after the foreign write. If it is unchanged at the end, neither the sync nor the flush
    // has written, even though the device has 900 Xp.
    const std::int64_t version = Stored().Version;
    GuestAccount::Current()->Xp = 900;
    EXPECT_EQ(SyncAsNewDevice(), "cloud.failed");
    EXPECT_FALSE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_EQ(Stored().Version, version);
}

TEST_P(CloudSyncSuite, ADeviceReplacesItsOwnUnreadableSave) {
    StartInSync();
    // Unlike in the test above, the stamp of the first sync is kept, so the device may overwrite
    // text that cannot be read.
    SaveElsewhere("half a prof");
    GuestAccount::Current()->Xp = 900;
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_EQ(StoredXp(), 900);
}

TEST(CloudSync, AFailedSaveIsNotReportedAsSynced) {
    OnlineGame game(true);
    // Loading still works and the upload fails. A count of 0 keeps the trouble going until Heal().
    game.Server.Fail({.Where = "PUT /api/save*", .Count = 0});
    game.Start();
    ASSERT_TRUE(game.Until([] { return !CloudSync::LastResultKey().empty() && !CloudSync::Syncing(); }));
    EXPECT_EQ(CloudSync::LastResultKey(), "cloud.failed");
    EXPECT_EQ(CloudSync::LastSyncUtc(), 0);
    EXPECT_THROW(game.Get(CloudSync::FlushNowAsync()), BackendException) << "whoever leaves now would lose it";
    game.Server.Heal();
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
}

TEST(CloudSync, AFailedFetchOfAnAccountsProfileIsRetried) {
    OnlineGame game(true);
    const auto ends = [&](std::string_view result) {
        return game.Until([&] { return CloudSync::LastResultKey() == result && !CloudSync::Syncing(); });
    };
    game.Start();
    ASSERT_TRUE(ends("cloud.synced"));
    game.Server.Ask("POST", "/api/auth/register", JsonValue::Object{{"username", "berta"}, {"password", "vanilla42"}});
    game.Get(Backend::Auth().CommitSignInAsync(game.Get(Backend::Auth().PrepareSignInAsync("berta", "vanilla42"))));
    ASSERT_TRUE(ends("cloud.synced"));
    GuestAccount::Current()->Xp = 700;
    ASSERT_TRUE(game.Get(CloudSync::FlushNowAsync()));

    // Without a count the trouble passes by itself: the load after the sign-out fails, and the
    // retry gets through without Heal().
    game.Server.Fail({.Where = "GET /api/save*"});
    game.Get(Backend::Auth().SignOutAsync());
    ASSERT_TRUE(ends("cloud.failed"));
    // The old account's 700 Xp stay until the other account's profile can be loaded. The retry
    // then brings its 0.
    ASSERT_EQ(GuestAccount::Current()->Xp, 700);
    CloudSync::Tick(60);
    ASSERT_TRUE(ends("cloud.restored"));
    EXPECT_EQ(GuestAccount::Current()->Xp, 0);
}

TEST(CloudSync, ASaveReportedAsStoredIsStoredWhateverFails) {
    OnlineGame game(true);
    game.Start();
    ASSERT_TRUE(game.Until([] { return CloudSync::LastResultKey() == "cloud.synced" && !CloudSync::Syncing(); }));
    const auto storedXp = [&] {
        const auto record = game.Get(Backend::CloudSave().LoadAsync("profile"));
        return CloudSync::ProfileOf(record.value())->Xp;
    };
    constexpr ApiTrouble troubles[] = {ApiTrouble::Status, ApiTrouble::Cut, ApiTrouble::CutAmid, ApiTrouble::BrokenJson,
                                       ApiTrouble::WebPage};
    int stored = 0, failed = 0;
    // The remainders mix the kinds of trouble. Push 7, for example, gets CutAmid with a count of
    // 3, and push 8 gets BrokenJson until Heal().
    for (int push = 1; push <= 60; ++push) {
        GuestAccount::Current()->Xp = 10 * push;
        if (push % 3 != 0)
            game.Server.Fail(
                {.Where = "* /api/save*", .Kind = troubles[push % 5], .Count = push % 4, .Acts = push % 2 == 0});
        bool isStored = false;
        try {
            isStored = game.Get(CloudSync::FlushNowAsync());
        } catch (const std::exception&) { // the error went to the caller
        }
        // Has to come before storedXp(), whose load uses the same route and would run into the
        // trouble itself.
        game.Server.Heal();
        ++(isStored ? stored : failed);
        if (isStored) ASSERT_EQ(storedXp(), 10 * push) << push;
    }
    // 20 of the 60 pushes are multiples of 3 and meet no trouble, so at least these must be
    // stored. The other bound proves that the troubles have an effect.
    EXPECT_GE(stored, 20);
    EXPECT_GE(failed, 20);
    EXPECT_EQ(GuestAccount::Current()->Xp, 600);
    EXPECT_TRUE(game.Get(CloudSync::FlushNowAsync()));
    EXPECT_EQ(storedXp(), 600);
}

TEST(CloudSync, ManySavesLeadToOnePush) {
    OnlineGame game(true);
    game.Start();
    ASSERT_TRUE(game.Until([] { return CloudSync::LastResultKey() == "cloud.synced" && !CloudSync::Syncing(); }));
    const auto pushes = [&] { return game.Server.Received("PUT /api/save*").size(); };
    const std::size_t before = pushes();
    for (int save = 0; save < 10; ++save) {
        GuestAccount::Save();
        CloudSync::Tick(0.3f);
    }
    // After this tick the last save is PushDelay - 0.2 seconds old, but the first one PushDelay +
    // 2.5. That nothing was pushed shows that a save restarts the delay.
    CloudSync::Tick(CloudSync::PushDelay - 0.5f);
    EXPECT_EQ(pushes(), before);
    CloudSync::Tick(0.5f);
    EXPECT_TRUE(game.Until([&] { return pushes() > before; }));
    EXPECT_EQ(pushes(), before + 1);
}
