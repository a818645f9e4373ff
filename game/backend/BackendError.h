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
    AlreadyExists, // the username is taken, or the sign-in is already linked to an account
    RateLimited,
    Conflict,
    Full,      // the friend list or the room is full
    Forbidden, // not allowed, or wrong username or password
    Unsupported,
    Timeout,
};

// Thrown by all backend operations that fail. The only exception is a conflict between two cloud saves, which throws
// CloudConflictException.
class BackendException final : public std::runtime_error {
public:
    BackendException(BackendErrorCode code, const std::string& message) : std::runtime_error(message), Code(code) {}

    BackendErrorCode Code;
    std::string Reason; // the server's reason code, such as "room_full"
    TextMap Details;    // further values from the server: "level", "levelMin", "levelMax", "why"
};
