#include "game/backend/Backend.h"

#include "engine/base/Log.h"
#include "game/backend/BackendOptions.h"

#include <fmt/format.h>
#include <optional>

namespace {
std::optional<BackendOptions> options;
}

Event<> Backend::StatusChanged;

const BackendOptions* Backend::Options() { return options ? &*options : nullptr; }

BackendErrorCode Backend::CodeOf(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const BackendException& failure) {
        return failure.Code;
    } catch (...) {
    }
    return BackendErrorCode::Unknown;
}

void Backend::Log(std::string_view message) {
    if (options && options->Log) return options->Log(message);
    ::Log::Info(fmt::format("[Quorbel.Backend] {}", message));
}

void Backend::Warn(std::string_view message) {
    if (options && options->LogWarning) return options->LogWarning(message);
    ::Log::Warning(fmt::format("[Quorbel.Backend] {}", message));
}
