/*
 * Drives the backend's start with a server whose answer the test controls: it connects, then goes
 * online, or offline with a reason, and a late answer can still change the result. The server
 * writes into a diary owned by the fixture, which also records each status change. Nothing moves
 * on until a test steps the clock and the scene.
 */
#include "game/backend/Backend.h"

#include "engine/base/Clock.h"
#include "engine/scene/Scene.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/IAuthService.h"
#include "game/backend/ICloudSaveService.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

namespace {
// An online provider without services. The test decides when and how its start ends.
struct SlowServer final : IBackendProvider {
    // Kept outside the server, so that its counts can be read after the server is gone. Start is
    // the pending answer to InitializeAsync.
    struct Diary {
        TaskSource<bool> Start;
        int Made = 0, ShutDown = 0, Gone = 0;
        float LongestStep = 0;
    };
    explicit SlowServer(Diary& kept) : diary(kept) { ++diary.Made; }
    ~SlowServer() override { ++diary.Gone; }

    std::string Name() const override { return "slow"; }
    BackendMode Mode() const override { return BackendMode::Online; }
    // The tests need no services, so using one by mistake fails loudly.
    IAuthService& Auth() override { throw std::logic_error("no services"); }
    ICloudSaveService& CloudSave() override { throw std::logic_error("no services"); }
    ILeaderboardService& Leaderboards() override { throw std::logic_error("no services"); }
    IFriendsService& Friends() override { throw std::logic_error("no services"); }
    ILobbyService& Lobbies() override { throw std::logic_error("no services"); }
    IRemoteConfigService& Config() override { throw std::logic_error("no services"); }
    // Stays unfinished until the test completes or fails the diary's source.
    Task<bool> InitializeAsync(BackendOptions) override { return diary.Start.Answer(); }
    void Tick(float seconds) override { diary.LongestStep = std::max(diary.LongestStep, seconds); }
    void Shutdown() override { ++diary.ShutDown; }

    Diary& diary;
};

struct BackendStart : testing::Test {
    // The members are constructed before this body, so the reset in GameFolder can't undo the
    // registration.
    BackendStart() {
        Backend::RegisterOnlineProvider([this] { return std::make_unique<SlowServer>(diary); });
        Backend::StatusChanged.Add([this] { statuses.push_back(Backend::Status()); });
    }
    // Goes in small steps, because tasks and timers need several frames to react to each other.
    static void Live(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.1f) Step(0.1f);
    }
    static void Step(float seconds) {
        Clock::Advance(seconds);
        Scene::Step();
        Scene::EndFrame();
    }

    SlowServer::Diary diary; // must outlive every server, because they write to it
    GameFolder game;
    std::vector<BackendStatus> statuses;
};

using enum BackendStatus;
using Statuses = std::vector<BackendStatus>;
} // namespace

TEST_F(BackendStart, UsesTheServerWhenItAnswers) {
    EXPECT_EQ(Backend::ProviderName(), "-");
    EXPECT_FALSE(Backend::Auth().IsSignedIn()); // the offline provider answers until the start
    const Task<> start = Backend::InitializeAsync({});
    Backend::InitializeAsync({}).Detach(); // ignored, because a start is already running
    diary.Start.Complete(true);
    Live(0.3f);
    EXPECT_TRUE(start.Done());
    EXPECT_EQ(statuses, (Statuses{Connecting, Online}));
    EXPECT_EQ(Backend::ProviderName(), "slow");
    EXPECT_EQ(diary.Made, 1);

    Step(3);
    EXPECT_EQ(diary.LongestStep, 0.25f); // a long frame counts as a quarter second, so that timers do not all run out
    // Already online, so a retry makes no second server.
    Backend::RetryOnlineAsync().Detach();
    EXPECT_EQ(diary.Made, 1);

    Backend::GoOfflineAsync().Detach();
    Live(0.3f);
    EXPECT_EQ(Backend::ProviderName(), "Offline");
    EXPECT_EQ(diary.ShutDown, 1);
    EXPECT_EQ(diary.Gone, 1);
}

TEST_F(BackendStart, GoesOfflineWithoutAServerAndSaysWhy) {
    struct Case {
        const char* Why;
        std::function<void()> Prepare;
    };
    // The text of this exception is expected to come back as the last error.
    const auto refuse = [this] {
        diary.Start.Fail(std::make_exception_ptr(BackendException(BackendErrorCode::Offline, "api disabled")));
    };
    // The order matters: the first case needs the fixture's provider, the second removes it, and
    // the third registers one that can't be created.
    const Case cases[] = {
        {"api disabled", refuse},
        {"no online provider assembly", [] { Backend::RegisterOnlineProvider(nullptr); }},
        {"provider factory: broken",
         [] {
             Backend::RegisterOnlineProvider(
                 []() -> std::unique_ptr<IBackendProvider> { throw std::runtime_error("broken"); });
         }},
    };
    for (const Case& one : cases) {
        one.Prepare();
        statuses.clear();
        Backend::InitializeAsync({}).Detach();
        Live(0.3f);
        EXPECT_EQ(Backend::LastError(), one.Why);
        EXPECT_EQ(statuses, (Statuses{Connecting, Offline}));
    }
    // Only the first case got as far as having a server to shut down.
    EXPECT_EQ(diary.ShutDown, 1);
}

TEST_F(BackendStart, ContactsNoServerWhenForcedOffline) {
    Backend::InitializeAsync({.ForceOffline = true}).Detach();
    Live(2);
    EXPECT_EQ(Backend::LastError(), "offline flag");
    EXPECT_EQ(diary.Made, 0);
    EXPECT_NE(Backend::PlayerId(), ""); // signed in as this device's guest
    // An explicit retry contacts the server despite the flag given at the start.
    Backend::RetryOnlineAsync().Detach();
    EXPECT_EQ(diary.Made, 1);
}

TEST_F(BackendStart, ALateServerTakesOver) {
    // A timeout of zero is raised to a minimum: after 0.8 seconds the start still waits, after 1.2
    // it has given up.
    Backend::InitializeAsync({.InitTimeoutSeconds = 0}).Detach();
    Live(0.8f);
    EXPECT_EQ(Backend::Status(), Connecting);
    Live(0.4f);
    EXPECT_EQ(Backend::Status(), Offline);
    EXPECT_EQ(Backend::LastError(), "timeout");
    // The timeout doesn't abandon the server. Its late answer brings the backend online without a
    // retry and clears the error.
    diary.Start.Complete(true);
    Live(0.3f);
    EXPECT_EQ(statuses, (Statuses{Connecting, Offline, Online}));
    EXPECT_EQ(Backend::LastError(), "");
}

TEST_F(BackendStart, ALateServerDoesNotReplaceANewerOne) {
    Backend::InitializeAsync({.InitTimeoutSeconds = 0}).Detach();
    Live(1.2f);
    // Keeps the first server's pending answer and puts a fresh one in the diary, so the second
    // server waits for its own.
    const TaskSource<bool> late = std::exchange(diary.Start, {});
    Backend::RetryOnlineAsync().Detach();
    TaskSource<bool>(late).Complete(true);
    Live(0.3f);
    EXPECT_EQ(Backend::Status(), Connecting);
    // The first server has been discarded, although its start succeeded, and the second is still
    // awaited.
    EXPECT_EQ(diary.Gone, 1);
    diary.Start.Complete(true);
    Live(0.3f);
    EXPECT_EQ(Backend::Status(), Online);
    EXPECT_EQ(diary.Gone, 1);
}

TEST(Backend, KnowsTheCodeOfEveryError) {
    EXPECT_EQ(Backend::CodeOf(std::make_exception_ptr(BackendException(BackendErrorCode::Full, ""))),
              BackendErrorCode::Full);
    EXPECT_EQ(Backend::CodeOf(std::make_exception_ptr(CloudConflictException({}))), BackendErrorCode::Unknown);
    // A null pointer must be caught before it is rethrown, since rethrowing one is undefined.
    EXPECT_EQ(Backend::CodeOf(nullptr), BackendErrorCode::Unknown);
}
