/*
 * Checks how the client builds addresses and headers, how it remembers a server that doesn't
 * respond, and how it renews tokens. The fake server records what was sent, so the tests can tell
 * a refused request from one that never left. Reachability and the token source are static state
 * of the client.
 */
#include "game/backend/rest/ApiClient.h"

#include "engine/base/Log.h"
#include "tests/game/backend/FakeApi.h"

#include <gtest/gtest.h>

TEST(ApiClient, BuildsAddresses) {
    const GameFolder game;
    // Surrounding spaces and final slashes are dropped, so a path joins with exactly one slash,
    // whether or not it begins with one.
    ApiClient::Configure("  https://api.test//  ", false);
    for (const char* path : {"/api/config", "api/config"})
        EXPECT_EQ(ApiClient::Url(path), "https://api.test/api/config");
    EXPECT_EQ(ApiClient::Url("HTTPS://else.test/x"), "HTTPS://else.test/x");
    EXPECT_EQ(ApiClient::Url(""), "https://api.test");
    // Escaping works on UTF-8 bytes, so the single letter ç becomes two escapes.
    EXPECT_EQ(ApiClient::Escape("a b/ç~-._"), "a%20b%2F%C3%A7~-._");
    ApiClient::Configure("   ", false);
    EXPECT_FALSE(ApiClient::Enabled());
}

TEST(ApiClient, SendsTheUsualHeaders) {
    FakeApi api;
    api.Say("POST /a", "{}");
    EXPECT_TRUE(api.Get(ApiClient::PostAsync("/a", "{}", "token", 5.01f)).Ok);
    EXPECT_EQ(api.Sent[0].Body, "{}");
    // Timeouts are rounded up to whole seconds, and zero becomes one second, as the next request
    // shows.
    EXPECT_EQ(api.Sent[0].Timeout, 6);
    EXPECT_EQ(FakeApi::Header(api.Sent[0], "Content-Type"), "application/json");
    EXPECT_EQ(FakeApi::Header(api.Sent[0], "Accept"), "application/json");
    EXPECT_EQ(FakeApi::Header(api.Sent[0], "Authorization"), "Bearer token");
    EXPECT_NE(FakeApi::Header(api.Sent[0], "X-Quorbel-Version"), "");

    api.Get(ApiClient::GetAsync("/a", 0));
    // A request without a body differs from one with an empty body, and so has no content type.
    EXPECT_EQ(api.Sent[1].Body, std::nullopt);
    EXPECT_EQ(api.Sent[1].Timeout, 1);
    EXPECT_EQ(FakeApi::Header(api.Sent[1], "Content-Type"), "");

    ApiClient::Configure("", true);
    EXPECT_EQ(api.Get(ApiClient::GetAsync("/a")).Error, "api disabled");
    EXPECT_EQ(api.Sent.size(), 2);
}

TEST(ApiClient, AvoidsASilentServerForAMinuteAndLogsItOnce) {
    FakeApi api;
    const Log::Recorder log;
    const auto ask = [&] { return api.Get(ApiClient::GetAsync("/a")); };
    api.Say("GET /a", R"({"reason":"gone"})", 404);
    EXPECT_EQ(ask().Reason(), "gone");
    EXPECT_TRUE(ApiClient::Reachable()); // a refusal is an answer, too

    api.Fall("GET /a");
    EXPECT_TRUE(ask().Unreachable);
    api.Step(30);
    // A 503 counts as silence too and starts the minute again. 59 seconds later, 89 after the
    // first failure, the server is still avoided; 61 seconds later it is not.
    api.Say("GET /a", R"({"reason":"overloaded"})", 503);
    EXPECT_TRUE(ask().Unreachable);
    EXPECT_EQ(log.Count("API ulaşılamıyor"), 1);
    api.Step(59);
    EXPECT_FALSE(ApiClient::Reachable());
    api.Step(2);
    EXPECT_TRUE(ApiClient::Reachable());

    // The route still answers 503. The minute had passed, so this is a new outage with its own
    // message.
    ask();
    EXPECT_EQ(log.Count("API ulaşılamıyor"), 2);
    api.Say("GET /a", "{}");
    ask();
    // One good answer ends the outage at once, without waiting for the minute.
    EXPECT_TRUE(ApiClient::Reachable());
}

namespace {
// Hands out the tokens "token1" and "token2" for the account that the test sets.
struct Doorman final : IApiTokens {
    Task<ApiToken> TokenAsync(bool renew) override {
        // A renewal lasts: later calls without one get the new token. Past the last number the
        // token is empty, which means that none is left.
        if (renew) ++Number;
        return Finished(ApiToken{Number > Last ? "" : "token" + std::to_string(Number), Account});
    }
    int Number = 1, Last = 2;
    std::string Account = "me";
};
} // namespace

TEST(ApiClient, RenewsARefusedTokenOnce) {
    FakeApi api;
    // There is no source of tokens yet.
    EXPECT_EQ(api.Get(ApiClient::SendAuthedAsync("GET", "/a")).Reason(), "not_signed_in");
    EXPECT_TRUE(api.Sent.empty());

    Doorman doorman;
    ApiClient::TokenSource = doorman;
    api.Say("GET /a", R"({"reason":"token"})", 401);
    EXPECT_EQ(api.Get(ApiClient::SendAuthedAsync("GET", "/a")).Reason(), "token");
    ASSERT_EQ(api.Sent.size(), 2);
    EXPECT_EQ(FakeApi::Header(api.Sent[0], "Authorization"), "Bearer token1");
    EXPECT_EQ(FakeApi::Header(api.Sent[1], "Authorization"), "Bearer token2");
    // There is no third token, so the refusal is final.
    EXPECT_EQ(api.Get(ApiClient::SendAuthedAsync("GET", "/a")).Status, 401);
    // This call begins with "token2", is refused, and can't get another token, so it adds one
    // request and not two.
    EXPECT_EQ(api.Sent.size(), 3);
}

TEST(ApiClient, NeverSendsARequestAsAnotherAccount) {
    FakeApi api;
    Doorman doorman;
    ApiClient::TokenSource = doorman;
    api.Hold("PUT /api/save");
    // The last argument names the account for which the request is meant.
    const Task<ApiResult> save = ApiClient::SendAuthedAsync("PUT", "/api/save", "{}", {}, 6, "me");
    // The account changes while the answer is pending. The renewed token would belong to somebody
    // else, so the save must not be sent again.
    doorman.Account = "somebody else";
    api.Release("PUT /api/save", R"({"reason":"token"})", 401);
    EXPECT_EQ(api.Get(save).Status, 401);
    // Here the account is wrong from the beginning, so the client refuses by itself and the count
    // of requests stays at one.
    EXPECT_EQ(api.Get(ApiClient::SendAuthedAsync("PUT", "/api/save", "{}", {}, 6, "me")).Status, 401);
    EXPECT_EQ(api.Sent.size(), 1);
}
