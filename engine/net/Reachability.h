#pragma once

// The kind of network that this device is connected to, judging by its own network interfaces.
enum class Reachability { None, Carrier, LocalNetwork };

namespace Network {
Reachability Reach();
} // namespace Network
