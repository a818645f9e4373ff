/*
 * Changes the signed-in account on the server, by linking a sign-in method or renaming the player,
 * and fetches its summary and match tickets. Methods that touch the local account note the
 * session's SignInCount before they send and compare it once the answer is there, because another
 * account may sign in while the coroutine waits.
 */
#include "game/backend/rest/ApiAuth.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"

Task<> ApiAuth::LinkUsernamePasswordAsync(std::string username, std::string password) {
    // Must be read before the co_await: UpdateAccount compares it with the count at the time of
    // the answer.
    const int signIn = session.SignInCount();
    const ApiResult result =
        co_await Send("POST", "/api/auth/link/password",
                      JsonValue::Object{{"username", std::move(username)}, {"password", std::move(password)}}, 15);
    ApiErrors::Ensure(result, "link");
    UpdateAccount(result, signIn);
}

Task<GoogleLinkResult> ApiAuth::LinkGoogleAsync(std::string serverAuthCode) {
    const int signIn = session.SignInCount();
    const ApiResult result =
        co_await Send("POST", "/api/auth/google", JsonValue::Object{{"serverAuthCode", std::move(serverAuthCode)}}, 20);
    // This conflict is a result for the caller, not an error, so it must be handled before Ensure.
    // Nothing is linked yet; ResolveGoogleConflictAsync sends a link token together with the
    // choice.
    if (result.Status == 409 && result.Reason() == "google_linked_elsewhere") {
        co_return GoogleLinkResult{
            .Conflict = true,
            .Current = ApiErrors::Summary(ApiJson::Object(result.Json, "current")),
            .Other = ApiErrors::Summary(ApiJson::Object(result.Json, "other")),
            .LinkToken = ApiJson::String(result.Json, "linkToken"),
        };
    }
    ApiErrors::Ensure(result, "google");
    UpdateAccount(result, signIn);
    co_return GoogleLinkResult{.Linked = true};
}

Task<> ApiAuth::ResolveGoogleConflictAsync(std::string linkToken, bool switchAccount) {
    const int signIn = session.SignInCount();
    const ApiResult result = co_await Send(
        "POST", "/api/auth/google/resolve",
        JsonValue::Object{{"linkToken", std::move(linkToken)}, {"choice", switchAccount ? "switch" : "keep"}}, 15);
    ApiErrors::Ensure(result, "google resolve");
    // The server's answer decides, not the argument: without "switched" the session stays as it
    // is.
    if (!ApiJson::Bool(result.Json, "switched")) co_return;
    // UpdateAccount would quietly drop a late answer, but here the caller must learn that the
    // switch did not happen. Adopting it would push out the newer sign-in.
    if (signIn != session.SignInCount())
        throw BackendException(BackendErrorCode::Conflict, "google resolve: somebody else has signed in meanwhile");
    co_await SwitchTo(result.Json);
}

Task<> ApiAuth::UpdatePlayerNameAsync(std::string name) {
    const int signIn = session.SignInCount();
    const ApiResult result = co_await Send("PUT", "/api/me/name", JsonValue::Object{{"name", std::move(name)}}, 8);
    ApiErrors::Ensure(result, "name");
    UpdateAccount(result, signIn);
}

Task<AccountSummary> ApiAuth::GetSummaryAsync() {
    const ApiResult result = co_await Send("GET", "/api/me/summary", {}, 8);
    ApiErrors::Ensure(result, "summary");
    co_return ApiErrors::Summary(ApiJson::Object(result.Json, "summary"));
}

Task<std::string> ApiAuth::GetMatchTicketAsync(std::string roomMatch) {
    JsonValue body = JsonValue::Object();
    // Without a match the body stays an empty object, which Send still sends; it leaves out only a
    // null body.
    if (!roomMatch.empty()) body.Set("match", std::move(roomMatch));
    const ApiResult result = co_await Send("POST", "/api/matches/ticket", std::move(body), 6);
    ApiErrors::Ensure(result, "ticket");
    co_return ApiJson::String(result.Json, "ticket");
}
