#pragma once

#include "engine/base/Task.h"
#include "engine/store/Json.h"
#include "game/backend/TextMap.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// How a request to the game's server went.
struct ApiResult {
    bool Ok = false; // answered with a status below 400
    int Status = 0;  // 0 when no answer came
    std::string Text;
    std::string Error;
    bool Unreachable = false; // nobody answered, or the server itself has failed
    JsonValue Json;           // the answer; null unless it is an object

    std::string Reason() const; // the server's word for a refusal, else Error
};

// Names the account of a request. Nobody is signed in while the text is empty.
struct ApiToken {
    std::string Text;
    std::string AccountId;
};

// The way to the game's server. Requests don't fail: how they went stands in their result.
//     const ApiResult schedule = co_await ApiClient::GetAsync("/api/tournaments/schedule", 5);
namespace ApiClient {
inline constexpr float DefaultTimeout = 6; // seconds

// An empty address leaves the one that the game was built with.
void Configure(std::string_view url, bool off);
std::string BaseUrl();
bool Enabled();
// False for a while after a request that reached nobody. Only what can wait asks; every request is tried.
bool Reachable();
std::string Url(std::string_view path);

Task<ApiResult> GetAsync(std::string path, float timeout = DefaultTimeout);
Task<ApiResult> PostAsync(std::string path, std::string json = "{}", std::string bearer = {},
                          float timeout = DefaultTimeout);
Task<ApiResult> PutAsync(std::string path, std::string json = "{}", std::string bearer = {},
                         float timeout = DefaultTimeout);
Task<ApiResult> SendAsync(std::string verb, std::string path, std::optional<std::string> body = {},
                          std::string bearer = {}, TextMap headers = {}, float timeout = DefaultTimeout);

// As whoever is signed in. A refused token is renewed once. A request for one account is not sent as another.
Task<ApiResult> SendAuthedAsync(std::string verb, std::string path, std::optional<std::string> json = {},
                                TextMap headers = {}, float timeout = DefaultTimeout, std::string onlyAs = {});

// Gives the token of whoever is signed in, and a new one when the old one was refused.
using Tokens = std::function<Task<ApiToken>(bool renew)>;
extern Tokens TokenSource;

void ResetStatics();
} // namespace ApiClient
