/*
 * Fetches settings from the server and answers lookups from them, with the game's own defaults
 * behind them.
 */
#include "game/backend/rest/ApiRemoteConfig.h"

#include "engine/base/Log.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"

#include <fmt/format.h>

Task<> ApiRemoteConfig::FetchAsync() {
    const ApiResult result = co_await ApiClient::GetAsync("/api/config", 6);
    ApiErrors::Ensure(result, "config");
    // Starts from the defaults again, so a key the server no longer sends loses its old value. A
    // failed fetch throws earlier and keeps the previous values.
    values = options.ConfigDefaults;
    values.SetAll(ApiErrors::Map(ApiJson::Object(result.Json, "values")));
    isLoaded = true;
    Log::Info(fmt::format("[Quorbel] API yapılandırması (sürüm {}, {} anahtar)",
                          ApiJson::Int(result.Json, "version", 1), values.Size()));
    Updated();
}

const std::string* ApiRemoteConfig::Find(std::string_view key) const {
    const std::string* value = values.Find(key);
    return value ? value : options.ConfigDefaults.Find(key);
}
