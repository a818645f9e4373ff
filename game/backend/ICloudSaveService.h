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
    std::int64_t Version = 0; // version of this cloud save; pass it to the next SaveAsync()
    std::string Device;       // name of the device that uploaded this save
};

// Thrown when another device has saved in the meantime. The caller must decide which of the two saves to keep.
class CloudConflictException final : public std::runtime_error {
public:
    explicit CloudConflictException(CloudRecord server)
        : std::runtime_error("cloud save conflict"), Server(std::move(server)) {}

    CloudRecord Server;
};

class ICloudSaveService {
public:
    virtual ~ICloudSaveService() = default;

    // Loads the player's cloud save. Returns none if there is none.
    virtual Task<std::optional<CloudRecord>> LoadAsync(std::string key) = 0;
    // Uploads a cloud save and returns the stored record. Throws CloudConflictException if the version on the server is
    // not the expected one.
    virtual Task<CloudRecord> SaveAsync(std::string key, std::string json, std::int64_t expectedVersion) = 0;
};
