#pragma once

#include <optional>

// By what this device reaches others, as far as its own connections tell.
enum class Reachability { None, Carrier, LocalNetwork };

namespace Network {
Reachability Reach();

// Tests choose; none is the device's own.
void Pretend(std::optional<Reachability> reach);
void ResetStatics();
} // namespace Network
