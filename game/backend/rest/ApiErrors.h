#pragma once

#include "game/backend/BackendError.h"
#include "game/backend/IAuthService.h"
#include "game/backend/rest/ApiClient.h"

#include <optional>

// From the server's answers to what the game knows. The purpose is a word or two for the log, such as "join room".
namespace ApiErrors {
BackendException From(const ApiResult& result, std::string_view purpose);
// Throws unless the server has said yes. A page that somebody on the way put in its place is no answer.
void Ensure(const ApiResult& result, std::string_view purpose);

// Seconds since 1970 of "2026-12-25T09:30:00.5Z"; 0 for what is no time.
std::int64_t Utc(std::string_view iso);
TextMap Map(const JsonValue& object);
JsonValue Obj(const TextMap& map);
std::optional<AccountInfo> Account(const JsonValue& object);
AccountSummary Summary(const JsonValue& object);
} // namespace ApiErrors
