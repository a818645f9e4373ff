/*
 * Sends HTTP requests to the game's server and turns answers and network failures alike into an
 * ApiResult. SendAsync builds the request, Send runs it and has the body parsed, and Judge sets
 * the result's flags and the shared reachability that Reachable reports. SendAuthedAsync goes
 * through SendAs, which gets a token from TokenSource and tries once more with a renewed one after
 * a 401. The settings, the reachability and the owner of running requests share one State, so
 * ResetStatics drops them together.
 */
#include "game/backend/rest/ApiClient.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/net/HttpClient.h"
#include "game/backend/rest/ApiJson.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <memory>

namespace {
constexpr double RestSeconds = 60; // how long background updates wait after a request got no answer

struct State {
    // Owns the running requests: destroying it cancels them.
    struct Requests final : Tasks::Host {};

    bool IsOff = false;
    std::optional<std::string> Address; // server address to use instead of the one the game was built with
    bool IsReachable = true;
    double UnreachableSince = 0; // when a request got no answer, in seconds since the game started
    std::unique_ptr<Requests> Running = std::make_unique<Requests>();
} state;

const Statics::Entry reset{&ApiClient::ResetStatics};

void MarkUnreachable(std::string_view url, std::string_view error) {
    // Logs only the change from reachable to unreachable, but every failure restarts the waiting
    // time.
    if (state.IsReachable) Log::Info(fmt::format("[Quorbel] API ulaşılamıyor ({}): {}", url, error));
    state.IsReachable = false;
    state.UnreachableSince = Clock::RealTime();
}

// Sorts an outcome into three cases. A complete 404 is not Ok, yet the server counts as reachable;
// a 503 is neither Ok nor reachable and gets the error "http 503"; an answer with a transport
// error is unreachable even if its status is 200.
ApiResult Judge(HttpAnswer answer, JsonValue json, std::string_view url) {
    ApiResult result{.Status = answer.Status, .Text = std::move(answer.Body), .Error = std::move(answer.Error)};
    // Other JSON, such as a list, is not passed on as Json; the body remains in Text.
    if (json.IsObject()) result.Json = std::move(json);
    const bool isWhole = result.Error.empty();
    result.Ok = isWhole && result.Status < 400;
    result.Unreachable = !isWhole || result.Status >= 500;
    if (isWhole && !result.Ok) result.Error = fmt::format("http {}", result.Status);
    if (result.Unreachable)
        MarkUnreachable(url, result.Error);
    else
        state.IsReachable = true;
    return result;
}

Task<ApiResult> Send(const State::Requests& /*host*/, HttpRequest request) {
    // Copied because the request is moved away before Judge needs the address.
    const std::string url = request.Url;
    // Parse the JSON on the network thread: a long answer would take longer than a frame.
    const auto json = std::make_shared<JsonValue>();
    request.Digest = [json](std::string_view body) { *json = ApiJson::Parse(body); };
    HttpAnswer answer;
    try {
        answer = co_await HttpClient::Send(std::move(request));
    } catch (const std::exception& failure) {
        answer.Error = failure.what();
    }
    co_return Judge(std::move(answer), std::move(*json), url);
}

// Made here without asking the server. The error and the JSON reason agree, so Reason() gives
// "not_signed_in".
ApiResult NotSignedIn() {
    return {
        .Status = 401, .Error = "not_signed_in", .Json = JsonValue::Object{{"ok", false}, {"reason", "not_signed_in"}}};
}

// Returns the signed-in account's access token, or an empty one if `onlyAs` names another account.
Task<ApiToken> TokenFor(const State::Requests& /*host*/, std::string onlyAs, bool renew) {
    ApiToken token;
    try {
        if (ApiClient::TokenSource) token = co_await ApiClient::TokenSource->TokenAsync(renew);
    } catch (const TaskEnded&) { // the session that provides the token was destroyed meanwhile
    }
    // An empty `onlyAs` accepts whichever account is signed in.
    if (!onlyAs.empty() && token.AccountId != onlyAs) token = {};
    co_return token;
}

Task<ApiResult> SendAs(const State::Requests& host, std::string verb, std::string path, std::optional<std::string> json,
                       TextMap headers, float timeout, std::string onlyAs) {
    const ApiToken token = co_await TokenFor(host, onlyAs, false);
    if (token.Text.empty()) co_return NotSignedIn();
    // The arguments are copied, not moved, because the second attempt needs them again.
    ApiResult result = co_await ApiClient::SendAsync(verb, path, json, token.Text, headers, timeout);
    if (result.Status != 401 || !ApiClient::TokenSource) co_return result;
    // The account is checked again, since it may have changed during the first request. Without a
    // usable token the caller gets the first 401; otherwise the second answer is final, whatever
    // its status.
    const ApiToken renewed = co_await TokenFor(host, onlyAs, true);
    if (renewed.Text.empty()) co_return result;
    co_return co_await ApiClient::SendAsync(verb, path, json, renewed.Text, headers, timeout);
}
} // namespace

Ref<IApiTokens> ApiClient::TokenSource;

// Prefers the server's own reason; a 500 without one gives "http 500".
std::string ApiResult::Reason() const {
    const JsonValue& reason = Json["reason"];
    return reason.IsText() ? reason.Text() : Error;
}

void ApiClient::Configure(std::string_view url, bool off) {
    state.IsOff = off;
    // An empty url thus returns to the built-in address.
    state.Address.reset();
    if (url.empty()) return;
    // Url adds the slash between address and path itself. If nothing is left after trimming, the
    // address is empty and Enabled returns false.
    url = Unicode::Trim(url);
    while (url.ends_with('/')) url.remove_suffix(1);
    state.Address = url;
}

std::string ApiClient::BaseUrl() { return state.Address.value_or(QUORBEL_API); }
bool ApiClient::Enabled() { return !state.IsOff && !BaseUrl().empty(); }

bool ApiClient::Reachable() {
    if (!Enabled()) return false;
    // Asking can change the state: after a failure at second 100 this returns false up to second
    // 160, then true until a request fails again. SendAsync does not ask, so other requests still
    // go out and a success ends the wait early.
    if (Clock::RealTime() - state.UnreachableSince > RestSeconds) state.IsReachable = true;
    return state.IsReachable;
}

std::string ApiClient::Url(std::string_view path) {
    if (path.empty()) return BaseUrl();
    // A path that starts with "http" in capital or small letters is taken as a complete address.
    // Otherwise "api/me" and "/api/me" lead to the same place.
    if (Unicode::ToLower(path.substr(0, 4)) == "http") return std::string(path);
    return fmt::format("{}{}{}", BaseUrl(), path.starts_with('/') ? "" : "/", path);
}

std::string ApiClient::Escape(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        const bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z')
                             || (letter >= 'a' && letter <= 'z') || letter == '-' || letter == '.' || letter == '_'
                             || letter == '~';
        // Works on bytes, so "é" in UTF-8 becomes "%C3%A9" and a space "%20". The cast keeps bytes
        // from 0x80 up from turning negative.
        escaped += isPlain ? std::string(1, letter) : fmt::format("%{:02X}", static_cast<unsigned char>(letter));
    }
    return escaped;
}

Task<ApiResult> ApiClient::GetAsync(std::string path, float timeout) {
    return SendAsync("GET", std::move(path), {}, {}, {}, timeout);
}

Task<ApiResult> ApiClient::PostAsync(std::string path, std::string json, std::string bearer, float timeout) {
    return SendAsync("POST", std::move(path), std::move(json), std::move(bearer), {}, timeout);
}

Task<ApiResult> ApiClient::PutAsync(std::string path, std::string json, std::string bearer, float timeout) {
    return SendAsync("PUT", std::move(path), std::move(json), std::move(bearer), {}, timeout);
}

Task<ApiResult> ApiClient::SendAsync(std::string verb, std::string path, std::optional<std::string> body,
                                     std::string bearer, TextMap headers, float timeout) {
    // Finishes at once without going through Judge, so the stored reachability does not change.
    if (!Enabled()) return Finished(ApiResult{.Error = "api disabled", .Unreachable = true});
    HttpRequest request{.Verb = std::move(verb), .Url = Url(path), .Body = std::move(body)};
    if (request.Body) request.Headers.emplace_back("Content-Type", "application/json");
    request.Headers.emplace_back("Accept", "application/json");
    request.Headers.emplace_back("X-Quorbel-Version", Device::Facts().Version);
    if (!bearer.empty()) request.Headers.emplace_back("Authorization", "Bearer " + bearer);
    request.Headers.insert(request.Headers.end(), headers.begin(), headers.end());
    // Whole seconds, at least one: 0.3 becomes 1 and 2.5 becomes 3.
    request.Timeout = std::max(std::ceil(timeout), 1.0f);
    request.LongestAnswer = Json::MaxLength;
    return Send(*state.Running, std::move(request));
}

Task<ApiResult> ApiClient::SendAuthedAsync(std::string verb, std::string path, std::optional<std::string> json,
                                           TextMap headers, float timeout, std::string onlyAs) {
    return SendAs(*state.Running, std::move(verb), std::move(path), std::move(json), std::move(headers), timeout,
                  std::move(onlyAs));
}

void ApiClient::ResetStatics() {
    // Replacing the state destroys the old Requests and so cancels what is running. TokenSource
    // lies outside State and needs its own reset.
    state = State();
    TokenSource = nullptr;
}
