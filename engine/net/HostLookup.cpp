/*
 * Fills in an ENet address from a host and port, at once for a numeric IP, otherwise on a thread
 * that shares ownership of the result.
 */
#include "engine/net/HostLookup.h"

#include <thread>

std::shared_ptr<HostLookup> HostLookup::Begin(const std::string& host, int port) {
    auto lookup = std::make_shared<HostLookup>();
    lookup->Address.port = static_cast<enet_uint16>(port);
    if (enet_address_set_host_ip(&lookup->Address, host.c_str()) == 0) {
        lookup->State = Found;
        return lookup;
    }
    std::thread([lookup, host] {
        const bool found = enet_address_set_host(&lookup->Address, host.c_str()) == 0;
        // Stored after the address is written, so whoever reads Found can read Address.
        lookup->State = found ? Found : Unknown;
    }).detach(); // detached, because the caller may be gone before the lookup ends
    return lookup;
}
