#pragma once

#include <atomic>
#include <enet/enet.h>
#include <memory>
#include <string>

// Asking for an address by name can take seconds. It is done on another thread and looked at once a frame.
struct HostLookup {
    enum { Busy, Found, Unknown };
    std::atomic<int> State = Busy;
    ENetAddress Address{}; // once found

    static std::shared_ptr<HostLookup> Begin(const std::string& host, int port);
};
