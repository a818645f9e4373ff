/*
 * Checks that saves come back unchanged and that devices cannot overwrite each other's. Each save
 * names the version it replaces, 0 if there is none, and gets the next number.
 */
#include "tests/game/backend/suite/BackendSuite.h"

class SaveSuite : public BackendSuite {
protected:
    // Saves with a wrong version number. Returns the server's copy, which comes with the refusal.
    CloudRecord Conflict(const std::string& json, int expected) {
        try {
            Get(Saves().SaveAsync("profile", json, expected));
        } catch (const CloudConflictException& conflict) {
            return conflict.Server;
        }
        throw std::runtime_error("no conflict");
    }
};
RUN_SUITE(SaveSuite);

TEST_P(SaveSuite, ComesBackAsItWasStored) {
    EXPECT_FALSE(Get(Saves().LoadAsync("profile")));
    // JSON does not allow a bare tab inside a string, so this text survives only if the service
    // keeps it as it is, without parsing and rewriting it.
    const std::string text =
        "{\"name\":\"Çağrı \\\"7\\\" 🐙\",\"tab\":\"\t\",\"long\":\"" + std::string(300'000, 'x') + "\"}";
    const CloudRecord stored = Get(Saves().SaveAsync("profile", text, 0));
    EXPECT_EQ(stored.Version, 1);
    EXPECT_GT(stored.UpdatedUtc, 0);
    EXPECT_EQ(Get(Saves().SaveAsync("profile", text + " ", 1)).Version, 2);

    // The restart makes a new provider, so the save cannot come from the old one's memory.
    realm->Start();
    const std::optional<CloudRecord> loaded = Get(Saves().LoadAsync("profile"));
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->Json, text + " ");
    EXPECT_EQ(loaded->Version, 2);
    EXPECT_EQ(loaded->Key, "profile");
}

TEST_P(SaveSuite, AnotherDevicesSaveIsNotOverwritten) {
    EXPECT_EQ(Conflict("too early", 5).Version, 0); // there is no save yet
    Get(Saves().SaveAsync("profile", "first", 0));
    Get(Saves().SaveAsync("profile", "second", 1));
    // The stored version is 2: 0 and 1 are behind it, and 3 is ahead. Refused saves must not raise
    // it.
    for (const int stale : {0, 1, 3}) {
        const CloudRecord server = Conflict("late", stale);
        EXPECT_EQ(server.Json, "second");
        EXPECT_EQ(server.Version, 2);
    }
    EXPECT_EQ(Get(Saves().LoadAsync("profile"))->Json, "second");
    EXPECT_EQ(Get(Saves().SaveAsync("profile", "third", 2)).Version, 3);
}
