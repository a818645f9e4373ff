#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"
#include "engine/store/Json.h"
#include "game/backend/TextMap.h"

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

// What lets a request speak for an account. Nobody is signed in while the text is empty.
struct ApiToken {
    std::string Text;
    std::string AccountId;
};

// Whoever is signed in.
class IApiTokens : public Referable {
public:
    // A new one when the server refused the old one.
    virtual Task<ApiToken> TokenAsync(bool renew) = 0;

protected:
    ~IApiTokens() = default;
};

// The way to the game's server. Requests don't fail: how they went stands in their result.
//     const ApiResult schedule = co_await ApiClient::GetAsync("/api/tournaments/schedule", 5);
namespace ApiClient {
inline constexpr float DefaultTimeout = 6; // seconds

// An empty address leaves the one that the game was built with.
void Configure(std::string_view url, bool off);
std::string BaseUrl();
bool Enabled();
// False for a minute after a request that reached nobody. Only what can wait asks here; every request is tried.
bool Reachable();
std::string Url(std::string_view path);
std::string Escape(std::string_view text); // as a piece of a path

Task<ApiResult> GetAsync(std::string path, float timeout = DefaultTimeout);
Task<ApiResult> PostAsync(std::string path, std::string json = "{}", std::string bearer = {},
                          float timeout = DefaultTimeout);
Task<ApiResult> PutAsync(std::string path, std::string json = "{}", std::string bearer = {},
                         float timeout = DefaultTimeout);
Task<ApiResult> SendAsync(std::string verb, std::string path, std::optional<std::string> body = {},
                          std::string bearer = {}, TextMap headers = {}, float timeout = DefaultTimeout);

// As whoever is signed in. A refused token is renewed once. What is meant for one account only is not sent as another.
Task<ApiResult> SendAuthedAsync(std::string verb, std::string path, std::optional<std::string> json = {},
                                TextMap headers = {}, float timeout = DefaultTimeout, std::string onlyAs = {});
extern Ref<IApiTokens> TokenSource;

void ResetStatics();
} // namespace ApiClient
