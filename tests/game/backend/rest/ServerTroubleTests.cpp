// Failures of the network and the server must not cost players their account, save or room.
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/store/Files.h"
#include "engine/store/SettingsStore.h"
#include "game/backend/Backend.h"
#include "game/backend/BackendOptions.h"
#include "game/backend/IAuthService.h"
#include "game/backend/ICloudSaveService.h"
#include "game/backend/IFriendsService.h"
#include "game/backend/ILeaderboardService.h"
#include "game/backend/ILobbyService.h"
#include "game/backend/IRemoteConfigService.h"
#include "game/backend/rest/ApiBackend.h"
#include "game/backend/rest/ApiClient.h"
#include "game/backend/rest/TokenStore.h"
#include "tests/game/GameFolder.h"
#include "tools/apiserver/ApiServer.h"

#include <fstream>
#include <gtest/gtest.h>
#include <thread>

namespace {
using enum BackendErrorCode;

// Pairs one kind of failure with the error code that the game must report for it. A row that names
// no code expects Offline, so 429 expects RateLimited but 503 expects Offline.
struct Trouble {
    const char* Name;
    ApiFault Fault;
    BackendErrorCode Code = Offline;
};
// The rows leave out where the failure happens. A test copies the fault and fills in Where before
// it hands it to the server.
const Trouble PassingTroubles[] = {
    {"too many requests", {.Status = 429}, RateLimited},
    {"a failing server", {.Status = 503}},
    {"a cut", {.Kind = ApiTrouble::Cut, .Count = 2}}, // a request that fails this way is sent twice
    {"a cut amid the answer", {.Kind = ApiTrouble::CutAmid}},
    {"a web page", {.Kind = ApiTrouble::WebPage}},
    {"broken JSON", {.Kind = ApiTrouble::BrokenJson}},
    {"endless JSON", {.Kind = ApiTrouble::EndlessJson}},
    {"deep JSON", {.Kind = ApiTrouble::DeepJson}},
};

struct ServerTrouble : testing::Test {
    // The body runs after the members are constructed, so the server already has an address here.
    ServerTrouble() { ApiClient::Configure(Server.Address(), false); }

    // Stands for a start of the game. The folder outlives the provider, so a second call finds
    // what the first one stored. A failed start throws out of Get and fails the test.
    void Begin() {
        Game = std::make_unique<ApiBackend>();
        Get(Game->InitializeAsync({}));
    }
    // Plays one frame: posted work and tasks run before the provider's tick. Game may be null, as
    // a test destroys it while tasks still run. The short sleep gives other threads time, so that
    // waiting does not take up a whole core.
    void Step() const {
        Clock::Advance();
        MainThread::RunPosted();
        Tasks::Run();
        if (Game) Game->Tick(Clock::UnscaledDelta());
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    // Plays frames until the task ends, then returns its result or throws its error. The number of
    // frames has no limit, so a task that never ends makes the test hang.
    template <class T> T Get(const Task<T>& task) const {
        while (!task.Done()) Step();
        return task.Result();
    }
    // Returns nothing when the task succeeds.
    std::optional<BackendErrorCode> CodeOf(const Task<>& task) const {
        // Only a BackendException counts as a refusal. Other exceptions pass through and fail the
        // test.
        try {
            Get(task);
            return std::nullopt;
        } catch (const BackendException& error) {
            return error.Code;
        }
    }
    // The word "nobody" lets a lost sign-in show up as an ordinary difference between two strings.
    std::string Player() const { return Game->Auth().IsSignedIn() ? Game->Auth().Account()->PlayerId : "nobody"; }

    // Members are destroyed in reverse order: first the game, then the server it talks to, then
    // the folder.
    GameFolder folder;
    ApiServer Server;
    std::unique_ptr<ApiBackend> Game;
};

// Drops the result, so that tasks of every type fit into one table. The task is taken by value and
// thus lives in the coroutine until it ends; its error still reaches whoever waits.
template <class T> Task<> Silently(Task<T> task) { co_await task; }

// Every request of the game except signing in.
struct Request {
    // The method and path at which the server shall fail, where * stands for a changing part of
    // the path.
    const char* Where;
    std::function<Task<>(ApiBackend&)> Do;
    // False if the task succeeds even though its request failed, as for presence, which a player
    // need not hear about.
    bool Fails = true;
};
// Many arguments are invalid on purpose, such as "?": the requests need not achieve anything, and
// one that reaches the server must not change the room or the save. The save passes 99 where the
// first save passed 0, and "mine" must still be there afterwards.
const Request Requests[] = {
    {"GET /api/save", [](ApiBackend& game) { return Silently(game.CloudSave().LoadAsync("profile")); }},
    {"PUT /api/save", [](ApiBackend& game) { return Silently(game.CloudSave().SaveAsync("profile", "new", 99)); }},
    {"GET /api/leaderboards/*",
     [](ApiBackend& game) {
         return Silently(game.Leaderboards().GetPageAsync("solo_total", 9, LeaderboardScope::Global));
     }},
    {"POST /api/matches/solo", [](ApiBackend& game) { return Silently(game.Leaderboards().ReportSoloMatchAsync({})); }},
    {"GET /api/config", [](ApiBackend& game) { return game.Config().FetchAsync(); }},
    {"GET /api/friends", [](ApiBackend& game) { return game.Friends().RefreshAsync(); }},
    {"POST /api/friends", [](ApiBackend& game) { return Silently(game.Friends().AddByCodeAsync("?")); }},
    {"POST /api/friends/*/accept", [](ApiBackend& game) { return game.Friends().AcceptAsync("?"); }},
    {"DELETE /api/friends/*", [](ApiBackend& game) { return game.Friends().RemoveAsync("?"); }},
    {"POST /api/presence", [](ApiBackend& game) { return game.Friends().SetPresenceAsync(Presence::Busy, ""); }, false},
    {"GET /api/players/search", [](ApiBackend& game) { return Silently(game.Friends().SearchPlayersAsync("x")); }},
    {"PUT /api/blocks", [](ApiBackend& game) { return game.Friends().SyncBlocksAsync({}); }},
    {"POST /api/rooms/join", [](ApiBackend& game) { return Silently(game.Lobbies().JoinByCodeAsync("?", {})); }},
    {"GET /api/rooms/*", [](ApiBackend& game) { return Silently(game.Lobbies().RefreshAsync()); }},
    {"POST /api/rooms/*/data", [](ApiBackend& game) { return game.Lobbies().UpdateLobbyDataAsync({}); }},
    {"POST /api/rooms/*/member", [](ApiBackend& game) { return game.Lobbies().UpdateMemberDataAsync({}); }},
    {"POST /api/rooms/*/kick", [](ApiBackend& game) { return game.Lobbies().KickAsync("?"); }},
    {"POST /api/rooms/*/seats", [](ApiBackend& game) { return game.Lobbies().SetSeatAsync(1, "bot"); }},
    {"POST /api/rooms/*/settings", [](ApiBackend& game) { return game.Lobbies().SetSettingsAsync(true, 0, 0); }},
    {"POST /api/rooms/*/invite", [](ApiBackend& game) { return game.Lobbies().InviteAsync("?", 1); }},
    {"POST /api/rooms/*/start", [](ApiBackend& game) { return Silently(game.Lobbies().StartAsync("")); }},
    {"GET /api/rooms/public", [](ApiBackend& game) { return Silently(game.Lobbies().ListPublicAsync()); }},
    {"GET /api/invites", [](ApiBackend& game) { return Silently(game.Lobbies().GetInvitesAsync()); }},
    {"POST /api/invites/*/accept",
     [](ApiBackend& game) { return Silently(game.Lobbies().AcceptInviteAsync("?", {})); }},
    {"POST /api/invites/*/decline", [](ApiBackend& game) { return game.Lobbies().DeclineInviteAsync("?"); }},
    {"POST /api/auth/login", [](ApiBackend& game) { return Silently(game.Auth().PrepareSignInAsync("x", "y")); }},
    {"POST /api/auth/link/password", [](ApiBackend& game) { return game.Auth().LinkUsernamePasswordAsync("x", "y"); }},
    {"POST /api/auth/google", [](ApiBackend& game) { return Silently(game.Auth().LinkGoogleAsync("")); }},
    {"POST /api/auth/google/resolve",
     [](ApiBackend& game) { return game.Auth().ResolveGoogleConflictAsync("?", true); }},
    {"PUT /api/me/name", [](ApiBackend& game) { return game.Auth().UpdatePlayerNameAsync("Deniz"); }},
    {"GET /api/me/summary", [](ApiBackend& game) { return Silently(game.Auth().GetSummaryAsync()); }},
    {"POST /api/matches/ticket", [](ApiBackend& game) { return Silently(game.Auth().GetMatchTicketAsync("")); }},
};
} // namespace

// Tries 8 troubles at 32 requests, 256 pairs in all, with one provider, player and room. Whatever
// a failure leaves behind would therefore disturb the pairs after it.
TEST_F(ServerTrouble, EveryRequestSurvivesTemporaryFailures) {
    Begin();
    const std::string player = Player();
    Get(Game->CloudSave().SaveAsync("profile", "mine", 0));
    const std::string room = Get(Game->Lobbies().CreateAsync("Den", 8, true, {}, {}, RoomCreateOptions())).Id;
    for (const Trouble& trouble : PassingTroubles) {
        for (const Request& request : Requests) {
            SCOPED_TRACE(std::string(trouble.Name) + " at " + request.Where);
            ApiFault fault = trouble.Fault;
            fault.Where = request.Where;
            Server.Fail(fault);
            // A request that hides its failure must end without an error; the others must report
            // exactly the code of the trouble.
            EXPECT_EQ(CodeOf(request.Do(*Game)), request.Fails ? std::optional(trouble.Code) : std::nullopt);
            Server.Heal();
            EXPECT_EQ(Player(), player);
            // Stops the test here if the room is lost, because the check after the inner loop
            // dereferences the current room.
            ASSERT_TRUE(Game->Lobbies().InLobby());
            // The next request after a failure must succeed at once, and it shows that the server
            // still has the player in the room.
            EXPECT_EQ(CodeOf(Silently(Game->Lobbies().RefreshAsync())), std::nullopt);
        }
        EXPECT_EQ(Game->Lobbies().Current()->Id, room);
        // Loaded from the server after each trouble, so a write of "new" that slipped through
        // would be seen.
        EXPECT_EQ(Get(Game->CloudSave().LoadAsync("profile"))->Json, "mine");
    }
}

// Each of the 16 rounds breaks one start and then makes a whole one. The same player must come
// back, so a start that fails may not throw away the stored sign-in.
TEST_F(ServerTrouble, AFailedStartDoesNotLoseThePlayer) {
    Begin();
    const std::string player = Player();
    // The first start has left a session behind, which is why the later ones also pass through the
    // refresh. These places name only a path, without a method.
    for (const char* where : {"/api/auth/providers", "/api/auth/refresh"}) {
        for (const Trouble& trouble : PassingTroubles) {
            SCOPED_TRACE(std::string(trouble.Name) + " at " + where);
            Game = std::make_unique<ApiBackend>();
            ApiFault fault = trouble.Fault;
            fault.Where = where;
            Server.Fail(fault);
            // The start has to report the trouble. Going on quietly with a new guest would look
            // like success and cost the player the account.
            EXPECT_EQ(CodeOf(Silently(Game->InitializeAsync({}))), trouble.Code);
            Server.Heal();
            Begin();
            EXPECT_EQ(Player(), player);
        }
    }
}

// A deletion that failed must leave both sides as they were: the account on the server and the
// secret on the device.
TEST_F(ServerTrouble, AFailedDeletionKeepsTheAccount) {
    Begin();
    const std::string player = Player(), secret = TokenStore::DeviceSecret();
    for (const Trouble& trouble : PassingTroubles) {
        if (trouble.Fault.Kind == ApiTrouble::CutAmid) continue; // here the server does delete the account
        SCOPED_TRACE(trouble.Name);
        ApiFault fault = trouble.Fault;
        fault.Where = "/api/me/delete";
        Server.Fail(fault);
        EXPECT_EQ(CodeOf(Game->Auth().DeleteAccountAsync({})), trouble.Code);
        Server.Heal();
        // The summary comes from the server, so it proves more than the account the game
        // remembers: the account still exists and the sign-in still works.
        EXPECT_EQ(Get(Game->Auth().GetSummaryAsync()).PlayerId, player);
        EXPECT_EQ(TokenStore::DeviceSecret(), secret);
    }
}

TEST_F(ServerTrouble, RequestsToASilentServerTimeOut) {
    Begin();
    Get(Game->Lobbies().CreateAsync("Den", 8, true, {}, {}, RoomCreateOptions()));
    // This one fault has to hold for all the requests below, so it names no place and has a Count
    // of 0.
    Server.Fail({.Kind = ApiTrouble::Silence, .Count = 0});
    const double begin = Clock::RealTime();
    // All three start before the first wait, so their time limits run side by side. The limit of 7
    // seconds below is for all of them together; one after another they would add up.
    const Task<> config = Game->Config().FetchAsync(), invites = Silently(Game->Lobbies().GetInvitesAsync()),
                 leave = Game->Lobbies().LeaveAsync();
    EXPECT_EQ(CodeOf(config), Offline);
    EXPECT_EQ(CodeOf(invites), Offline);
    // Leaving succeeds even without an answer, so a silent server cannot hold a player in a room.
    EXPECT_EQ(CodeOf(leave), std::nullopt);
    EXPECT_LT(Clock::RealTime() - begin, 7);
    // Reachable turns false after the unanswered requests and true again with the first answered
    // one.
    EXPECT_FALSE(ApiClient::Reachable());
    Server.Heal();
    EXPECT_EQ(CodeOf(Silently(Game->Auth().GetSummaryAsync())), std::nullopt);
    EXPECT_TRUE(ApiClient::Reachable());
}

// The provider is destroyed when another one replaces it, even in the middle of requests.
TEST_F(ServerTrouble, AProviderCanBeDestroyedDuringRequests) {
    // Each round lets the start run one frame longer, from 0 to 59, so the provider is destroyed
    // at many different points of its start.
    for (int frames = 0; frames < 60; ++frames) {
        Game = std::make_unique<ApiBackend>();
        // Nobody waits for the start. The task is kept until the end of the round and so outlives
        // the provider.
        const Task<bool> start = Game->InitializeAsync({});
        for (int frame = 0; frame < frames; ++frame) Step();
        std::vector<Task<>> running;
        // Outside a room, the requests whose place begins with "POST /api/rooms/" are left out,
        // joining included. All others are started, whether or not the sign-in is complete.
        for (const Request& request : Requests)
            if (Game->Lobbies().InLobby() || !std::string_view(request.Where).starts_with("POST /api/rooms/"))
                running.push_back(request.Do(*Game));
        // One frame lets the new requests get under way before their provider disappears.
        Step();
        Game.reset();
        // Step goes on without a provider and still runs posted work and tasks, which is all that
        // the remaining tasks get to finish with.
        for (const Task<>& task : running) {
            try {
                Get(task);
            } catch (const std::exception&) { // requests may fail, but they must end
            }
        }
        // This callback is static and would otherwise outlive the provider, so it must be empty
        // once the provider is gone.
        EXPECT_FALSE(ApiClient::TokenSource);
    }
    // After 60 interrupted starts, an ordinary one must still sign a player in.
    Begin();
    EXPECT_NE(Player(), "nobody");
}

TEST_F(ServerTrouble, NoSecretIsWrittenToTheLogOrToFiles) {
    // Has to exist before the start, or the messages of the first sign-in would be missed.
    const Log::Recorder log;
    Begin();
    const std::string password = "jelly4321beans";
    Get(Game->Auth().LinkUsernamePasswordAsync("deniz", password));
    // Tokens are replaced during the test, so the first ones are noted now and the later ones
    // after the new sign-in.
    std::vector<std::string> secrets{password, TokenStore::DeviceSecret(), Game->Auth().AccessToken(),
                                     TokenStore::ReadSession()->RefreshToken};
    for (const Trouble& trouble : PassingTroubles) {
        Server.Fail(trouble.Fault);
        // The result does not matter here. The request carries the password, and each trouble
        // makes the game deal with a different error that it might log.
        CodeOf(Silently(Game->Auth().PrepareSignInAsync("deniz", password)));
        Server.Heal();
    }
    Server.PassTime(2000); // every token has expired
    Get(Game->Auth().GetSummaryAsync());
    Get(Game->Auth().CommitSignInAsync(Get(Game->Auth().PrepareSignInAsync("deniz", password))));
    secrets.push_back(Game->Auth().AccessToken());
    secrets.push_back(TokenStore::ReadSession()->RefreshToken);
    // Puts waiting writes on the disk before the folder is searched.
    SettingsStore::Save();
    Files::Flush();

    // Gathers the log and the bytes of all stored files in one text, so that a single search
    // covers both.
    std::string told = log.All();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Files::PersistentFolder())) {
        std::ifstream file(entry.path(), std::ios::binary);
        told.append(std::istreambuf_iterator<char>(file), {});
    }
    for (const std::string& secret : secrets) {
        // An empty string is found in any text and a short one may turn up by chance, so only a
        // longer secret makes the search meaningful.
        ASSERT_GT(secret.size(), 8);
        EXPECT_EQ(told.find(secret), std::string::npos) << secret;
    }
}
