#pragma once

#include "game/backend/BackendError.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"

#include <optional>

// Converts the server's answers to the game's own types and errors. `purpose` is a word or two for the log, such as
// "join room".
namespace ApiErrors {
BackendException From(const ApiResult& result, std::string_view purpose);
// Throws unless the server reported success. A proxy's or login page in place of the server's JSON counts as a failure.
void Ensure(const ApiResult& result, std::string_view purpose);

// Converts a time like "2026-12-25T09:30:00.5Z" to seconds since 1970. Returns 0 if it is invalid.
std::int64_t Utc(std::string_view iso);
TextMap Map(const JsonValue& object);
JsonValue Obj(const TextMap& map);
std::optional<AccountInfo> Account(const JsonValue& object);
AccountSummary Summary(const JsonValue& object);
} // namespace ApiErrors
