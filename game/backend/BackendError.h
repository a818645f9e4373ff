#pragma once

#include "game/backend/TextMap.h"

#include <stdexcept>
#include <string>

enum class BackendErrorCode {
    Unknown,
    Offline,     // no connection, or the operation needs one
    NotSignedIn, // no account, or the server no longer accepts the session
    InvalidInput,
    NotFound,
    AlreadyExists, // the name is taken, or the sign-in is linked already
    RateLimited,
    Conflict,
    Full,      // a friend list or a room
    Forbidden, // also wrong credentials
    Unsupported,
    Timeout,
};

// How every operation of the backend fails, save a conflict between two cloud saves (CloudConflictException).
class BackendException final : public std::runtime_error {
public:
    BackendException(BackendErrorCode code, const std::string& message) : std::runtime_error(message), Code(code) {}

    BackendErrorCode Code;
    std::string Reason; // the server's word for it, such as "room_full"
    TextMap Details;    // what else the server told: "level", "levelMin", "levelMax", "why"
};
