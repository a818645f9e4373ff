#pragma once

// By what this device reaches others, as far as its own connections tell.
enum class Reachability { None, Carrier, LocalNetwork };

namespace Network {
Reachability Reach();
} // namespace Network
