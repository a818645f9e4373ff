#include "engine/net/Reachability.h"

#include <algorithm>
#include <array>
#include <memory>
#include <string_view>

#include <ifaddrs.h>
#include <net/if.h>

namespace {
// Whether a network interface has a name that drivers give to the modems of phones.
bool IsModem(std::string_view name) {
    constexpr std::array<std::string_view, 5> beginnings{"rmnet", "wwan", "ccmni", "pdp", "ppp"};
    return std::ranges::any_of(beginnings, [name](std::string_view beginning) { return name.starts_with(beginning); });
}
} // namespace

Reachability Network::Reach() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return Reachability::None;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, &freeifaddrs);
    Reachability reach = Reachability::None;
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        constexpr unsigned working = IFF_UP | IFF_RUNNING;
        const bool hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        if (!hasAddress || (one->ifa_flags & (working | IFF_LOOPBACK)) != working) continue;
        if (!IsModem(one->ifa_name)) return Reachability::LocalNetwork; // systems prefer a local network to mobile data
        reach = Reachability::Carrier;
    }
    return reach;
}
