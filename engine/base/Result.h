#pragma once

#include <optional>
#include <string>
#include <utility>

// The reason why an operation failed, as text for the log.
struct Failure {
    std::string Why;
};

// A value, or the reason why there is none.
//     const Result<PlayerProfile> profile = ...;
//     if (!profile) Log::Warning(profile.Error());
template <class T = void> class Result {
public:
    Result(T made) : value(std::move(made)) {}
    Result(Failure failure) : error(std::move(failure.Why)) {}

    explicit operator bool() const { return value.has_value(); }
    const T& operator*() const& { return *value; }
    T& operator*() & { return *value; }
    T&& operator*() && { return *std::move(value); }
    const T* operator->() const { return &*value; }
    T* operator->() { return &*value; }
    const std::string& Error() const { return error; } // the reason for the failure; empty when there is a value

private:
    std::optional<T> value;
    std::string error;
};

// Result of an operation that returns no value: success, or the reason for the failure.
template <> class Result<void> {
public:
    Result() = default;
    Result(Failure failure) : failed(true), error(std::move(failure.Why)) {}

    explicit operator bool() const { return !failed; }
    const std::string& Error() const { return error; }

private:
    bool failed = false;
    std::string error;
};
