/*
 * Gives test suites one set of shortcuts to a backend, whichever realm provides it. Each test gets
 * a fresh realm from its parameter, a function, and starts it before the test's body runs. Tasks
 * are handed to the realm, which plays the game until they end.
 */
#pragma once

#include "tests/game/backend/suite/Realm.h"

#include <gtest/gtest.h>

// Tests that must pass online and offline.
class BackendSuite : public testing::TestWithParam<std::unique_ptr<Realm> (*)()> {
protected:
    BackendSuite() { realm->Start(); }

    IAuthService& Auth() { return realm->Backend().Auth(); }
    ICloudSaveService& Saves() { return realm->Backend().CloudSave(); }
    IFriendsService& Friends() { return realm->Backend().Friends(); }
    ILobbyService& Rooms() { return realm->Backend().Lobbies(); }
    ILeaderboardService& Boards() { return realm->Backend().Leaderboards(); }
    IRemoteConfigService& Config() { return realm->Backend().Config(); }

    template <class T> T Get(Task<T> task) { return realm->Get(std::move(task)); }
    // Returns the error with which a task fails.
    template <class T> BackendException Refusal(Task<T> task) {
        try {
            Get(std::move(task));
        } catch (const BackendException& refusal) {
            return refusal;
        }
        // A task that succeeds where an error was expected must fail the test, so this is not a
        // BackendException.
        throw std::runtime_error("nobody refused");
    }
    template <class T> BackendErrorCode Code(Task<T> task) { return Refusal(std::move(task)).Code; }

    // Initialized before the constructor's body, which already starts the realm.
    std::unique_ptr<Realm> realm = GetParam()();
};

// Runs a suite with the game's server, and again without one.
#define RUN_SUITE(Suite)                                                                                               \
    INSTANTIATE_TEST_SUITE_P(Online, Suite, testing::Values(&Realm::Online));                                          \
    INSTANTIATE_TEST_SUITE_P(Offline, Suite, testing::Values(&Realm::Offline))
