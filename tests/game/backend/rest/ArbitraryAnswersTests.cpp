// Answers from a server can contain anything. Reading them must always end, and give valid values.
#include "engine/base/Random.h"
#include "engine/base/Unicode.h"
#include "game/backend/FlatJson.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiFriends.h"
#include "game/backend/rest/ApiJson.h"
#include "game/backend/rest/ApiRooms.h"

#include <chrono>
#include <ctime>
#include <gtest/gtest.h>

namespace {
// The first test below runs for this long, so the number of texts it tries depends on the speed of
// the machine.
constexpr std::chrono::seconds Duration{10};

// Correct answers to start from, since pure noise would fail at the first character and never
// reach the deeper code. Some numbers are already too big for an int, such as the level limit
// -2147483649.
const std::string Answers[] = {
    R"({"room":{"version":3,"id":"r","seats":[{"index":1,"state":"invited","invite":{"id":"i","expiresIn":30}}],
        "members":[{"id":"me","host":true,"data":{"name":"Deniz","ready":"1"}}],"notices":[{"name":"x","at":"2026-12-25T09:30:15.5Z"}],
        "data":{"mode":"sumo"},"updatedAt":"2026-12-25T09:30:15+03:00"}})",
    R"({"friends":[{"id":"a","state":"incoming","presence":"busy","activity":"{\"mode\":\"match\",\"n\":3}","since":"2026-01-01"}]})",
    R"({"level":1e9,"rooms":[{"id":"r","canJoin":false,"levelMin":-2147483649}],"invites":[{"id":"i","expiresIn":1e300}]})",
    R"({"a":"\u00e7\ud83d\ude00\n","b":[true,false,null,-0.5e-3,[[[{}]]]],"c":{"d":[1,2,{"e":"f"}]}})",
};
// Fragments that readers stumble over: unpaired brackets, half an escape, lone surrogates, broken
// UTF-8, and numbers beyond a double or a signed 64-bit integer.
constexpr std::string_view Pieces[] = {
    "{", "}",  "[",   "]",       "\"",   "\\",   ",",    ":",       "null", "1e999",
    "-", "\0", "\\u", "\\ud83d", "\xC3", "\xFF", "true", "\\ude00", "  ",   "9223372036854775808"};

// Callers use the result as an index, so count must not be zero.
int Below(std::size_t count) { return Random::Range(0, static_cast<int>(count)); }

std::string Spoilt(std::string text) {
    // Makes one to eight changes, because zero is counted too. It stops early when the text is
    // empty, as there is no place left to choose.
    for (int changes = Below(8); changes >= 0 && !text.empty(); --changes) {
        const auto place = static_cast<std::size_t>(Below(text.size()));
        const auto length = static_cast<std::size_t>(Below(20));
        switch (Below(5)) {
        case 0:
            text[place] = static_cast<char>(Below(256));
            break;
        case 1:
            text.insert(place, Pieces[Below(std::size(Pieces))]);
            break;
        case 2:
            // A length that reaches past the end removes only what is there, and 0 removes
            // nothing.
            text.erase(place, length);
            break;
        case 3:
            // The part is copied by substr before it is inserted, so the text can be put into
            // itself.
            text.insert(place, text.substr(static_cast<std::size_t>(Below(text.size())), length));
            break;
        default:
            text.resize(place);
        }
    }
    return text;
}

// Everything that was read must stay the same when it is written and read again.
void Read(const std::string& text) {
    const JsonValue answer = ApiJson::Parse(text);
    const std::string written = ApiJson::Write(answer);
    ASSERT_TRUE(Unicode::IsValid(written)) << text;
    // Compares with the first written text and not with the original, because reading already
    // replaces broken characters and drops what it ignores.
    ASSERT_EQ(ApiJson::Write(ApiJson::Parse(written)), written) << text;

    const TextMap flat = FlatJson::Read(text);
    ASSERT_EQ(FlatJson::Read(FlatJson::Write(flat)), flat) << text;

    // A seat can carry any index. If the list grew up to it, a short answer with an index of a
    // billion would use up the memory.
    if (const auto fresh = ApiRooms::Read(answer)) ASSERT_LE(fresh->Room.Seats.size(), text.size());
    ApiRooms::ReadPublic(answer);
    ApiRooms::ReadInvites(answer);
    // The activity is itself JSON inside a text, so it is read a second time, as a screen showing
    // it would do.
    for (const JsonValue& entry : answer["friends"].Items()) FlatJson::Read(ApiFriends::Info(entry).Activity);
    ApiErrors::Account(answer);
    ApiErrors::Summary(answer);
}
} // namespace

TEST(ArbitraryAnswers, AreReadWithoutFailing) {
    const auto end = std::chrono::steady_clock::now() + Duration;
    for (std::uint32_t seed = 0; std::chrono::steady_clock::now() < end; ++seed) {
        // The seed alone decides the changes, and the trace prints it on failure, so the same
        // broken text can be made again.
        Random::Seed(seed);
        SCOPED_TRACE(seed);
        // A failed ASSERT leaves only Read, so this macro is needed to end the loop as well.
        ASSERT_NO_FATAL_FAILURE(Read(Spoilt(Answers[Below(std::size(Answers))])));
    }
}

TEST(ArbitraryAnswers, AreReadInTimeProportionalToTheirLength) {
    const std::clock_t begin = std::clock(); // processor time of this process, however busy the machine is
    std::string members;
    // Makes 100,000 different names in one object. The trailing comma fits before "end" in the
    // first text, while the second breaks off after it and must still give its entries.
    for (int number = 0; number < 100'000; ++number) members += "\"" + std::to_string(number) + "\":1,";
    const std::string answer = R"({"room":{"data":{)" + members + R"("end":1}}})";
    EXPECT_EQ(ApiRooms::Read(ApiJson::Parse(answer))->Room.Get("end"), "1");
    EXPECT_EQ(FlatJson::Read("{" + members).Get("7"), "1");
    // The value consists of opening brackets only and is never closed. Searching for the end again
    // from each bracket would take time with the square of the length.
    EXPECT_EQ(FlatJson::Read("{\"a\":" + std::string(Json::MaxLength, '[')).Size(), 1);
    EXPECT_LT((std::clock() - begin) / CLOCKS_PER_SEC, 5); // comparing each name with all others would take minutes
}
