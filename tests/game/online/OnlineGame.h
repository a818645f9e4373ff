#pragma once

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/net/Transport.h"
#include "engine/scene/Scene.h"
#include "game/backend/Backend.h"
#include "game/backend/rest/ApiClient.h"
#include "game/online/OnlineServices.h"
#include "game/player/GuestAccount.h"
#include "tests/game/GameFolder.h"
#include "tools/apiserver/ApiServer.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>

// The online part of the game, with a test server or with simulated players.
class OnlineGame {
public:
    explicit OnlineGame(bool atServer) : isAtServer(atServer) {
        ApiClient::Configure(atServer ? Server.Address() : "", !atServer);
        OnlineServices::SimulateWorld = !atServer;
        GuestAccount::Create("Deniz");
    }
    ~OnlineGame() { Backend::Shutdown(); }

    void Start() {
        Get(OnlineServices::StartAsync());
        ASSERT_EQ(OnlineServices::IsOnline(), isAtServer);
    }

    // Runs frames until the condition holds. Returns false when that takes too long.
    bool Until(const std::function<bool()>& condition) {
        constexpr int Most = 20'000; // a busy machine gets more time for them
        for (int frames = 0; !condition(); ++frames) {
            if (frames == Most) return false;
            Frame();
        }
        return true;
    }
    template <class T> T Get(Task<T> task) {
        if (!Until([&] { return task.Done(); })) throw std::runtime_error("the task does not end");
        return task.Result();
    }
    void Frame() {
        constexpr std::chrono::microseconds breath{500}; // gives the server time to answer
        if (isAtServer) std::this_thread::sleep_for(breath);
        Clock::Advance(isAtServer ? 0.001f : 0.05f);
        Transport::ReceiveAll();
        MainThread::RunPosted();
        Scene::Step();
        Transport::FlushAll();
        Scene::EndFrame();
    }

    // Tokens last a day, because hours pass in some tests.
    ApiServer Server{{.AdminToken = "admin", .TokenSeconds = 24 * 3600}};

private:
    GameFolder folder;
    bool isAtServer;
};

class OnlineGameSuite : public testing::TestWithParam<bool> {
protected:
    OnlineGame game{GetParam()};
};
#define RUN_ONLINE_GAME(Suite)                                                                                         \
    INSTANTIATE_TEST_SUITE_P(Everywhere, Suite, testing::Bool(),                                                       \
                             [](const auto& test) { return std::string(test.param ? "Server" : "Device"); })
