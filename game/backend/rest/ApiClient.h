#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"
#include "engine/store/Json.h"
#include "game/backend/TextMap.h"

#include <optional>
#include <string>
#include <string_view>

// The result of a request to the game's server.
struct ApiResult {
    bool Ok = false; // the server answered with a status below 400
    int Status = 0;  // HTTP status, 0 if there was no answer
    std::string Text;
    std::string Error;
    bool Unreachable = false; // the server gave no answer, or failed itself
    JsonValue Json;           // the parsed answer; null unless it is a JSON object

    std::string Reason() const; // why the request failed: the server's reason code, else Error
};

// An access token and its account. Nobody is signed in if Text is empty.
struct ApiToken {
    std::string Text;
    std::string AccountId;
};

// Provides the access token of the signed-in account.
class IApiTokens : public Referable {
public:
    // `renew`: get a new token, because the server refused the old one.
    virtual Task<ApiToken> TokenAsync(bool renew) = 0;

protected:
    ~IApiTokens() = default;
};

// Sends requests to the game's server. They never throw: errors are reported in the ApiResult.
//     const ApiResult schedule = co_await ApiClient::GetAsync("/api/tournaments/schedule", 5);
namespace ApiClient {
inline constexpr float DefaultTimeout = 6; // timeout of a request, in seconds

// An empty address keeps the default one that was set when the game was built.
void Configure(std::string_view url, bool off);
std::string BaseUrl();
bool Enabled();
// False for a minute after a request got no answer. Background updates check this and wait; requests themselves are
// always sent.
bool Reachable();
std::string Url(std::string_view path);
std::string Escape(std::string_view text); // escapes text for use in a URL path

Task<ApiResult> GetAsync(std::string path, float timeout = DefaultTimeout);
Task<ApiResult> PostAsync(std::string path, std::string json = "{}", std::string bearer = {},
                          float timeout = DefaultTimeout);
Task<ApiResult> PutAsync(std::string path, std::string json = "{}", std::string bearer = {},
                         float timeout = DefaultTimeout);
Task<ApiResult> SendAsync(std::string verb, std::string path, std::optional<std::string> body = {},
                          std::string bearer = {}, TextMap headers = {}, float timeout = DefaultTimeout);

// Sends a request with the signed-in account's token, and once more with a new token if the server refuses it. If
// `onlyAs` is set, the request fails unless that account is signed in.
Task<ApiResult> SendAuthedAsync(std::string verb, std::string path, std::optional<std::string> json = {},
                                TextMap headers = {}, float timeout = DefaultTimeout, std::string onlyAs = {});
extern Ref<IApiTokens> TokenSource;

void ResetStatics();
} // namespace ApiClient
