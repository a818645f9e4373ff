#pragma once

#include "engine/base/Task.h"

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>

struct CloudRecord {
    std::string Key;
    std::string Json;
    std::int64_t UpdatedUtc = 0;
    std::int64_t Version = 0; // the next save must name it
    std::string Device;       // that saved it
};

// Somebody else saved since. Whoever catches it decides which of the two saves wins.
class CloudConflictException final : public std::runtime_error {
public:
    explicit CloudConflictException(CloudRecord server)
        : std::runtime_error("cloud save conflict"), Server(std::move(server)) {}

    CloudRecord Server;
};

class ICloudSaveService {
public:
    virtual ~ICloudSaveService() = default;

    // None when nothing is stored.
    virtual Task<std::optional<CloudRecord>> LoadAsync(std::string key) = 0;
    // The record as it is stored now, or a CloudConflictException unless the stored version is the expected one.
    virtual Task<CloudRecord> SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) = 0;
};
