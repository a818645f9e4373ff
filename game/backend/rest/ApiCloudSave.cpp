#include "game/backend/rest/ApiCloudSave.h"

#include "engine/app/Device.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"
#include "game/backend/rest/ApiSession.h"

#include <fmt/format.h>

namespace {
void RequireProfile(std::string_view key) {
    if (key != "profile") throw BackendException(BackendErrorCode::Unsupported, "the API stores one save per account");
}

CloudRecord Read(const JsonValue& save, std::string key) {
    return {
        .Key = std::move(key),
        .Json = ApiJson::String(save, "data"),
        .UpdatedUtc = ApiErrors::Utc(ApiJson::String(save, "updatedAt")),
        .Version = ApiJson::Long(save, "version"),
        .Device = ApiJson::String(save, "device"),
    };
}
} // namespace

Task<std::optional<CloudRecord>> ApiCloudSave::LoadAsync(std::string key) {
    RequireProfile(key);
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", "/api/save", {}, {}, 12, session.AccountId());
    // A 404 means "no save" only if it comes from the game's server, as JSON. If a proxy's error page were taken for
    // it, the next upload would overwrite an existing save.
    if (result.Status == 404) {
        if (result.Json.IsObject()) co_return std::nullopt;
        throw BackendException(BackendErrorCode::Offline, "save load: unreadable answer");
    }
    ApiErrors::Ensure(result, "save load");
    co_return Read(result.Json, std::move(key));
}

Task<CloudRecord> ApiCloudSave::SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) {
    RequireProfile(key);
    // Don't let the request sign in a guest account: that account has a save of its own.
    if (session.AccountId().empty()) throw BackendException(BackendErrorCode::NotSignedIn, "save: not_signed_in");
    const JsonValue body = JsonValue::Object{{"data", json}, {"device", Device::Facts().Model}};
    const TextMap headers{{"If-Match", fmt::format("{}", expectedVersion)}};
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("PUT", "/api/save", ApiJson::Write(body), headers, 15, session.AccountId());
    if (result.Status == 409 && result.Reason() == "save_conflict")
        throw CloudConflictException(Read(ApiJson::Object(result.Json, "server"), std::move(key)));
    ApiErrors::Ensure(result, "save");
    CloudRecord stored = Read(result.Json, std::move(key));
    stored.Json = std::move(json);
    stored.Device.clear();
    co_return stored;
}
