/*
 * Turns answers of the game's server into the game's own values and exceptions. A caller passes
 * its ApiResult to Ensure, which throws the exception built by From, and then reads the JSON with
 * the converters. From picks the error code from the HTTP status and the reason together. Utc
 * parses timestamps by hand: Day and TimeOfDay consume one shared TimeText from the front, so they
 * must run in the order of the text.
 */
#include "game/backend/rest/ApiErrors.h"

#include "game/backend/BackendClock.h"
#include "game/backend/rest/ApiJson.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <fmt/format.h>

namespace {
using enum BackendErrorCode;

// The status alone is not enough for 401 and 409, so the reason decides there. A 409 with a reason
// not listed here, such as "save_conflict", gives Conflict.
BackendErrorCode CodeOf(int status, std::string_view reason) {
    switch (status) {
    case 400:
    case 413:
    case 428:
        return InvalidInput;
    case 401:
        return reason == "invalid_credentials" ? Forbidden : NotSignedIn;
    case 403:
        return Forbidden;
    case 404:
    case 410:
        return NotFound;
    case 409:
        if (reason == "username_taken" || reason == "already_linked") return AlreadyExists;
        return reason == "friends_full" || reason == "room_full" ? Full : Conflict;
    case 429:
        return RateLimited;
    default:
        return Unknown;
    }
}

// Parses a timestamp from front to back.
class TimeText {
public:
    explicit TimeText(std::string_view iso) : text(iso) {}

    bool Take(char letter) {
        if (!text.starts_with(letter)) return false;
        text.remove_prefix(1);
        return true;
    }
    // Reads exactly `count` digits, or returns nothing and leaves the text as it was.
    // std::from_chars accepts a minus sign and stops early at other characters, so both are
    // checked: "-5" and "5:" fail for a count of 2. The length is tested first because
    // `digits.data() + count` could lie past the end of a shorter text.
    std::optional<int> Digits(std::size_t count) {
        int number = 0;
        const std::string_view digits = text.substr(0, count);
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
        if (digits.size() < count || digits.starts_with('-') || end != digits.data() + count) return std::nullopt;
        text.remove_prefix(count);
        return number;
    }
    void SkipFraction() {
        // If the fraction runs to the end of the text, the search returns npos, which the minimum
        // turns into the remaining length.
        if (Take('.')) text.remove_prefix(std::min(text.find_first_not_of("0123456789"), text.size()));
    }
    bool AtEnd() const { return text.empty(); }

private:
    std::string_view text;
};

std::optional<std::int64_t> Day(TimeText& text) {
    const auto year = text.Digits(4);
    if (!year || !text.Take('-')) return std::nullopt;
    const auto month = text.Digits(2);
    if (!month || !text.Take('-')) return std::nullopt;
    const auto day = text.Digits(2);
    if (!day) return std::nullopt;
    const std::chrono::year_month_day date{std::chrono::year(*year), std::chrono::month(static_cast<unsigned>(*month)),
                                           std::chrono::day(static_cast<unsigned>(*day))};
    // Rejects dates that are not in the calendar, such as February 30, before they become a day
    // count.
    if (!date.ok()) return std::nullopt;
    return std::chrono::sys_days(date).time_since_epoch().count();
}

// Reads "09:30" or "09:30:15" and returns it in seconds.
std::optional<int> TimeOfDay(TimeText& text) {
    const auto hours = text.Digits(2);
    // The colon is optional, so an offset of "0300" reads like "03:00".
    text.Take(':');
    const auto minutes = text.Digits(2);
    if (!hours || !minutes || *hours > 23 || *minutes > 59) return std::nullopt;
    const auto seconds = text.Take(':') ? text.Digits(2) : 0;
    if (!seconds || *seconds > 59) return std::nullopt;
    return (*hours * 60 + *minutes) * 60 + *seconds;
}
} // namespace

BackendException ApiErrors::From(const ApiResult& result, std::string_view purpose) {
    // A status of 0 would otherwise reach CodeOf and come out as Unknown instead of Offline.
    if (result.Unreachable) return {Offline, fmt::format("{}: {}", purpose, result.Error)};
    const std::string reason = result.Reason();
    const std::string why = reason.empty() ? fmt::format("http {}", result.Status) : reason;
    BackendException error(CodeOf(result.Status, reason), fmt::format("{}: {}", purpose, why));
    error.Reason = reason;
    for (const char* key : {"level", "levelMin", "levelMax", "why"})
        if (!result.Json[key].IsNull()) error.Details.Set(key, ApiJson::String(result.Json, key));
    return error;
}

void ApiErrors::Ensure(const ApiResult& result, std::string_view purpose) {
    if (!result.Ok) throw From(result, purpose);
    if (!result.Json.IsObject()) throw BackendException(Offline, fmt::format("{}: unreadable answer", purpose));
}

std::int64_t ApiErrors::Utc(std::string_view iso) {
    TimeText text(iso);
    const std::optional<std::int64_t> day = Day(text);
    if (!day) return 0;
    std::int64_t seconds = *day * 24 * 60 * 60;
    if (text.AtEnd()) return seconds;
    if (!text.Take('T') && !text.Take(' ')) return 0;
    const std::optional<int> time = TimeOfDay(text);
    if (!time) return 0;
    seconds += *time;
    text.SkipFraction();
    // A time without a zone counts as UTC. After "Z" the text must end, else the result is 0.
    if (text.Take('Z') || text.AtEnd()) return text.AtEnd() ? seconds : 0;
    const int side = text.Take('+') ? 1 : text.Take('-') ? -1 : 0;
    const std::optional<int> offset = TimeOfDay(text);
    // Local time is ahead of UTC for "+", so the offset is subtracted: 09:30 with "+03:00" becomes
    // 06:30 UTC. With neither sign, `side` is 0 and the text is invalid.
    return side != 0 && offset && text.AtEnd() ? seconds - side * *offset : 0;
}

// Lists, objects and nulls become empty text, since TextOf has no form for them.
TextMap ApiErrors::Map(const JsonValue& object) {
    std::vector<TextMap::Entry> entries;
    for (const auto& [key, value] : object.Members()) entries.emplace_back(key, ApiJson::TextOf(value));
    return TextMap(std::move(entries));
}

// Values stay text: a number 42 that went through Map comes back as the string "42".
JsonValue ApiErrors::Obj(const TextMap& map) {
    JsonValue::Object members;
    for (const auto& [key, value] : map) members.emplace_back(key, value);
    return members;
}

std::optional<AccountInfo> ApiErrors::Account(const JsonValue& object) {
    if (!object.IsObject()) return std::nullopt;
    AccountInfo account{
        .PlayerId = ApiJson::String(object, "id"),
        .PlayerName = ApiJson::String(object, "name"),
        .Username = ApiJson::String(object, "username"),
        .FriendCode = ApiJson::String(object, "friendCode"),
        .CreatedUtc = Utc(ApiJson::String(object, "createdAt")),
        .SignedInUtc = BackendClock::NowUtc(),
    };
    for (const JsonValue& way : object["linked"].Items()) {
        if (way.Text() == "guest") account.Linked.push_back(AuthProvider::Guest);
        if (way.Text() == "password") account.Linked.push_back(AuthProvider::Username);
        if (way.Text() == "google") account.Linked.push_back(AuthProvider::Google);
    }
    // If the list is missing or has only unknown words, the account counts as a guest, so Linked
    // is never empty.
    if (account.Linked.empty()) account.Linked.push_back(AuthProvider::Guest);
    return account;
}

// `savedAt` is read as a number, unlike `createdAt` above, and divided by 1000 with the remainder
// cut off: 1999 gives 1.
AccountSummary ApiErrors::Summary(const JsonValue& object) {
    return {
        .PlayerId = ApiJson::String(object, "id"),
        .Name = ApiJson::String(object, "name"),
        .Username = ApiJson::String(object, "username"),
        .Xp = ApiJson::Long(object, "xp"),
        .Wins = ApiJson::Int(object, "wins"),
        .Matches = ApiJson::Int(object, "matches"),
        .SavedUtc = ApiJson::Long(object, "savedAt") / 1000,
        .HasSave = ApiJson::Bool(object, "hasSave"),
    };
}
