#pragma once

#include <atomic>
#include <enet/enet.h>
#include <memory>
#include <string>

// Resolves a host name on another thread, because that can take seconds. The caller checks State once a frame.
struct HostLookup {
    enum { Busy, Found, Unknown };
    std::atomic<int> State = Busy;
    ENetAddress Address{}; // the host's address, valid once State is Found

    static std::shared_ptr<HostLookup> Begin(const std::string& host, int port);
};
