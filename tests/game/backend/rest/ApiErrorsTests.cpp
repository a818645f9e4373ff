/*
 * Checks how ApiErrors turns a refused or useless answer into a BackendException, and how it reads
 * times, accounts, save summaries and text maps. No server takes part: the tests build an
 * ApiResult by hand or with Refusal, or parse a short JSON text, and pass it straight to the
 * function under test. They share no state, so their order does not matter.
 */
#include "game/backend/rest/ApiErrors.h"

#include "game/backend/rest/ApiJson.h"

#include <gtest/gtest.h>

namespace {
using enum BackendErrorCode;

// A body that cannot be parsed, such as the empty one used with status 418, leaves Json null, so
// the refusal then has no reason.
ApiResult Refusal(int status, std::string_view body) {
    return {.Status = status, .Error = "http " + std::to_string(status), .Json = ApiJson::Parse(body)};
}
} // namespace

TEST(ApiErrors, EveryRefusalHasItsCode) {
    struct Case {
        int Status;
        const char* Reason;
        BackendErrorCode Code;
    };
    const Case cases[] = {
        {400, "bad", InvalidInput},
        {401, "invalid_credentials", Forbidden},
        {401, "token", NotSignedIn},
        {403, "", Forbidden},
        {404, "", NotFound},
        {409, "username_taken", AlreadyExists},
        {409, "already_linked", AlreadyExists},
        {409, "friends_full", Full},
        {409, "room_full", Full},
        {409, "other", Conflict},
        {410, "", NotFound},
        {413, "", InvalidInput},
        {418, "", Unknown},
        {428, "", InvalidInput},
        {429, "", RateLimited},
    };
    for (const Case& one : cases) {
        // The reason matters where one status has several meanings: 409 with "room_full" gives
        // Full, while 409 with a reason that is not known gives Conflict.
        const ApiResult result = Refusal(one.Status, std::string(R"({"reason":")") + one.Reason + "\"}");
        EXPECT_EQ(ApiErrors::From(result, "x").Code, one.Code) << one.Status << one.Reason;
    }
    EXPECT_EQ(ApiErrors::From({.Status = 503, .Error = "http 503", .Unreachable = true}, "x").Code, Offline);
}

TEST(ApiErrors, KeepTheServersReasonAndDetails) {
    const BackendException error = ApiErrors::From(
        Refusal(403, R"({"reason":"level_too_low","levelMin":5,"levelMax":20,"level":null})"), "join room");
    EXPECT_STREQ(error.what(), "join room: level_too_low");
    EXPECT_EQ(error.Reason, "level_too_low");
    // The reason has its own field and is not repeated here. The null level is left out, although
    // Map, tested below, turns null into an empty text.
    EXPECT_EQ(error.Details, (TextMap{{"levelMin", "5"}, {"levelMax", "20"}}));
    EXPECT_STREQ(ApiErrors::From(Refusal(418, ""), "tea").what(), "tea: http 418");
}

TEST(ApiErrors, AWebPageInsteadOfAnAnswerCountsAsOffline) {
    // Status 200 is not enough to pass, because the login page of a public network arrives with it
    // too. The body must also have been read as JSON.
    EXPECT_NO_THROW(ApiErrors::Ensure({.Ok = true, .Status = 200, .Json = JsonValue::Object()}, "x"));
    try {
        ApiErrors::Ensure({.Ok = true, .Status = 200, .Text = "<html>Welcome to our hotel"}, "friends");
        FAIL();
    } catch (const BackendException& error) {
        EXPECT_EQ(error.Code, Offline);
    }
}

TEST(ApiErrors, ReadTimes) {
    struct Case {
        std::string_view Iso;
        std::int64_t Utc;
    };
    // Fractions are cut off, a missing zone counts as UTC, and an offset is subtracted: 12:30:15
    // at +03:00 is 09:30:15 UTC. Impossible dates, such as 29 February 2026, and texts with
    // something left over give 0.
    const Case cases[] = {
        {"2026-12-25T09:30:15.999Z", 1798191015},
        {"2026-12-25T09:30:15", 1798191015},
        {"2026-12-25T12:30:15+03:00", 1798191015},
        {"2026-12-25 04:00:15-0530", 1798191015},
        {"2026-12-25", 1798156800},
        {"2024-02-29", 1709164800},
        {"2026-02-29", 0},
        {"2026-12-25T25:00Z", 0},
        {"2026-12-25T09:30:15Zulu", 0},
        {"yesterday", 0},
        {"", 0},
        {"-026-12-25", 0},
    };
    for (const Case& one : cases) EXPECT_EQ(ApiErrors::Utc(one.Iso), one.Utc) << one.Iso;
}

TEST(ApiErrors, ReadAccounts) {
    const auto linked = [](std::string_view json) { return ApiErrors::Account(ApiJson::Parse(json))->Linked; };
    EXPECT_EQ(linked(R"({"linked":["password",7,"google"]})"),
              (std::vector{AuthProvider::Username, AuthProvider::Google}));
    // Unknown providers are skipped, and an account with none left counts as a guest.
    EXPECT_EQ(linked(R"({"linked":["carrier pigeon"]})"), std::vector{AuthProvider::Guest});
    EXPECT_FALSE(ApiErrors::Account(ApiJson::Parse("[]")));
    // The server sends milliseconds and SavedUtc holds whole seconds, so 1999 becomes 1.
    EXPECT_EQ(ApiErrors::Summary(ApiJson::Parse(R"({"savedAt":1999,"xp":7.9})")).SavedUtc, 1);
    EXPECT_EQ(ApiErrors::Map(ApiJson::Parse(R"({"a":3,"b":true,"c":null})")),
              (TextMap{{"a", "3"}, {"b", "True"}, {"c", ""}}));
}
