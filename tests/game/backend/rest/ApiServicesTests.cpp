/*
 * Tests the services for friends, public rooms, leaderboards, cloud saves and configuration on top
 * of a signed-in session. Each test prepares answers in FakeApi, calls a service and then checks
 * both what was sent and what the service made of the answer. The requests take their token from
 * the fixture's session, which also tells the leaderboards and saves who the player is.
 */
#include "game/backend/rest/ApiCloudSave.h"
#include "game/backend/rest/ApiFriends.h"
#include "game/backend/rest/ApiJson.h"
#include "game/backend/rest/ApiLeaderboards.h"
#include "game/backend/rest/ApiRemoteConfig.h"
#include "game/backend/rest/ApiRooms.h"
#include "game/backend/rest/ApiSession.h"
#include "tests/game/backend/FakeApi.h"

#include <gtest/gtest.h>

namespace {
// Signs in as "me" without a request by adopting a ready answer. TokenSource is static, so each
// test has to point it at its own session.
struct Services : testing::Test {
    Services() {
        Session.Adopt(ApiJson::Parse(R"({"accountId":"me","accessToken":"a","account":{"id":"me","name":"Deniz"}})"));
        ApiClient::TokenSource = Session;
    }

    FakeApi Api;
    ApiSession Session;
};
} // namespace

TEST_F(Services, FriendsAreRefreshedWhileTheServerAnswers) {
    ApiFriends friends;
    // Time passes for the server first and for the friends second, one second at a time, so an
    // answer is there before the next tick looks at it.
    const auto live = [&](int seconds) {
        for (; seconds > 0; --seconds) {
            Api.Step(1);
            friends.Tick(1);
        }
    };
    const std::string list = "GET /api/friends", presence = "POST /api/presence";
    Api.Say(list, R"({"friends":[{"id":"a"},7,{"id":"b","state":"Incoming","presence":"busy"}]})");
    Api.Say(presence, "{}");
    live(130);
    EXPECT_EQ(Api.Count(list), 2);
    EXPECT_EQ(Api.Count(presence), 0); // the player has not set a presence yet
    ASSERT_EQ(friends.All().size(), 2);
    // "Incoming" with a capital is not recognised and falls back to Friend, as a missing state
    // does. The entry 7 is no object and is skipped.
    EXPECT_EQ(friends.All()[1].State, FriendState::Friend);
    EXPECT_EQ(friends.All()[1].Presence, Presence::Busy);

    Api.Get(friends.SetPresenceAsync(Presence::Away, ""));
    live(61);
    // Setting the presence sends it at once, and the 61 seconds that follow send it once more.
    EXPECT_EQ(Api.Count(presence), 2);
    EXPECT_EQ(*Api.Last(presence).Body, R"({"status":"away","activity":"{}"})");

    Api.Fall(list);
    // This failing request is not made by the friends service, yet the service must hold back
    // after it too.
    Api.Get(ApiClient::GetAsync("/api/friends"));
    const long asked = Api.Count(list);
    live(60); // no requests for a minute after a failed one
    EXPECT_EQ(Api.Count(list), asked);
}

// Each friend becomes a row on the screen, and thousands of them would freeze the game.
TEST_F(Services, OnlyTheBeginningOfAnEndlessListIsRead) {
    std::string items = R"({"id":"first"})";
    for (int item = 0; item < 20'000; ++item) items += R"(,{"id":"x"})";
    Api.Say("GET /api/friends", R"({"friends":[)" + items + "]}");
    ApiFriends friends;
    Api.Get(friends.RefreshAsync());
    EXPECT_EQ(friends.All().size(), 400);
    EXPECT_EQ(friends.All().front().PlayerId, "first");
    // Public rooms have the same limit of 400, and the same items serve as rooms because only
    // their ids matter here.
    EXPECT_EQ(ApiRooms::ReadPublic(ApiJson::Parse(R"({"rooms":[)" + items + "]}")).Rooms.size(), 400);
}

TEST_F(Services, ChangedFriendsMoveWithinTheList) {
    ApiFriends friends;
    int changes = 0;
    friends.Changed.Add([&] { ++changes; });
    const auto ids = [&] {
        std::string all;
        for (const FriendInfo& one : friends.All()) all += one.PlayerId;
        return all;
    };
    Api.Say("GET /api/friends", R"({"friends":[{"id":"a"},{"id":"b","state":"incoming"}]})");
    Api.Get(friends.RefreshAsync());
    Api.Say("POST /api/friends", R"({"friend":{"id":"c","state":"outgoing"}})");
    // The spaces around the name are removed before it is sent.
    Api.Get(friends.AddByNameAsync("  cem "));
    EXPECT_EQ(*Api.Sent.back().Body, R"({"username":"cem"})");
    Api.Say("POST /api/friends/b/accept", R"({"friend":{"id":"b"}})");
    Api.Get(friends.AcceptAsync("b"));
    // The new friend c comes before those already loaded, and the accepted b replaces its old
    // entry instead of appearing twice.
    EXPECT_EQ(ids(), "cab");
    EXPECT_EQ(friends.All()[2].State, FriendState::Friend);

    Api.Say("POST /api/friends", "{}");
    // An answer without a friend gives an empty one and raises no event. The three changes are the
    // refresh, the added friend and the accepted one.
    EXPECT_EQ(Api.Get(friends.AddByCodeAsync("x")).PlayerId, "");
    EXPECT_EQ(changes, 3);
    Api.Say("DELETE /api/friends/a", "{}");
    Api.Get(friends.RemoveAsync("a"));
    EXPECT_EQ(ids(), "cb");
}

TEST_F(Services, ThePlayersOwnRowMayBeMissingFromThePage) {
    ApiLeaderboards boards(Session);
    // The id of the board is escaped as one part of the path, so its slash becomes %2F, and the
    // wish for 250 rows is cut to 100.
    const std::string page = "GET /api/leaderboards/a%20b%2F?scope=around&limit=100";
    Api.Say(page,
            R"({"rows":[{"rank":1,"id":"x","look":"{\"color\":\"red\"}"}],"me":{"rank":57,"score":1234,"id":"?"}})");
    LeaderboardPageData data = Api.Get(boards.GetPageAsync("a b/", 250, LeaderboardScope::Around));
    EXPECT_EQ(data.Rows.size(), 1);
    EXPECT_EQ(data.Me.Rank, 57);
    // The player is not among the rows, so rank and score come from "me", while id and name come
    // from the session and the "?" is ignored.
    EXPECT_EQ(data.Me.PlayerId, "me");
    EXPECT_EQ(data.Me.Name, "Deniz");
    Api.Say(page, R"({"rows":[{"rank":3,"id":"me","isMe":"1"}],"me":{"rank":57}})");
    data = Api.Get(boards.GetPageAsync("a b/", 250, LeaderboardScope::Around));
    // A row marked as the player's own takes precedence over the separate "me", so the rank is 3
    // and not 57.
    EXPECT_EQ(data.Me.Rank, 3);
    EXPECT_EQ(data.Me.Metadata, "{}");
}

TEST_F(Services, ASaveNamesTheVersionItReplaces) {
    ApiCloudSave saves(Session);
    Api.Say("PUT /api/save", R"({"version":8,"device":"phone"})");
    const CloudRecord stored = Api.Get(saves.SaveAsync("profile", "text", 7));
    // If-Match carries the version the save was based on, so the server can refuse to overwrite a
    // newer one.
    EXPECT_EQ(FakeApi::Header(Api.Sent.back(), "If-Match"), "7");
    EXPECT_EQ(stored.Version, 8);
    // The answer holds no data, so the record is put together from the text just sent and the
    // version and device in the answer.
    EXPECT_EQ(stored.Json, "text");
    Api.Say("PUT /api/save", R"({"reason":"save_conflict","server":{"data":"other","version":9}})", 409);
    try {
        Api.Get(saves.SaveAsync("profile", "text", 8));
        FAIL();
    } catch (const CloudConflictException& conflict) {
        // The exception brings the server's save along, so the caller can offer a choice without
        // asking again.
        EXPECT_EQ(conflict.Server.Json, "other");
        EXPECT_EQ(conflict.Server.Version, 9);
    }
    // The call runs inside a coroutine, so CodeOf receives its failure through the task, whether
    // it fails at once or later.
    EXPECT_EQ(Api.CodeOf([](ApiCloudSave& all) -> Task<> { co_await all.LoadAsync("other"); }(saves)),
              BackendErrorCode::Unsupported);
}

TEST_F(Services, ASaveIsOnlyMissingWhenTheServerSaysSo) {
    ApiCloudSave saves(Session);
    Api.Say("GET /api/save", R"({"reason":"no_save"})", 404);
    EXPECT_FALSE(Api.Get(saves.LoadAsync("profile")));
    Api.Say("GET /api/save", "<html>", 404);
    // A 404 with a web page proves nothing about the save. Taking it for a missing one could lead
    // the game to overwrite real progress.
    EXPECT_EQ(Api.CodeOf(saves.LoadAsync("profile")), BackendErrorCode::Offline);

    Session.Clear();
    Api.Say("POST /api/auth/guest", R"({"accountId":"guest","accessToken":"g","account":{"id":"guest"}})");
    Api.Say("PUT /api/save", R"({"version":1})");
    // With nobody signed in, a new guest may be created for the request. The text belongs to the
    // last player and must not be stored under that guest.
    EXPECT_EQ(Api.CodeOf(saves.SaveAsync("profile", "the last player's", 0)), BackendErrorCode::NotSignedIn);
    EXPECT_EQ(Api.Count("PUT /api/save"), 0);
}

TEST_F(Services, ConfigurationOverridesTheDefaults) {
    const BackendOptions options{.ConfigDefaults = {{"players", "8"}, {"motd", "hi"}}};
    ApiRemoteConfig config(options);
    EXPECT_EQ(config.GetInt("players", 1), 8);
    Api.Say("GET /api/config",
            R"({"version":2,"values":{"players":6,"half":2.5,"on":true," ":"x","padded":" 42 ","comma":"1,000",
        "yes":" Yes ","off":"OFF","word":"maybe"}})");
    Api.Get(config.FetchAsync());
    EXPECT_EQ(config.GetInt("players", 1), 6);
    EXPECT_EQ(config.GetString("motd", ""), "hi");
    // 2.5 is no whole number, so GetInt gives the fallback instead of rounding, while GetFloat
    // reads it.
    EXPECT_EQ(config.GetInt("half", 7), 7);
    EXPECT_EQ(config.GetFloat("half", 7), 2.5f);
    EXPECT_EQ(config.GetInt("padded", 7), 42);
    EXPECT_EQ(config.GetFloat("comma", 7), 7);
    // Spaces and capitals do not matter for switches, and a word that is neither yes nor no gives
    // the fallback, here true.
    EXPECT_TRUE(config.GetBool("on", false) && config.GetBool("yes", false) && config.GetBool("word", true));
    EXPECT_FALSE(config.GetBool("off", true));

    Api.Say("GET /api/config", "<html>");
    EXPECT_EQ(Api.CodeOf(config.FetchAsync()), BackendErrorCode::Offline);
    // A failed fetch keeps the values of the last good one, 6, and does not go back to the default
    // 8.
    EXPECT_EQ(config.GetInt("players", 1), 6);
}
