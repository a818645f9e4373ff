#pragma once

// How much a message insists on arriving.
enum class NetDelivery {
    Unreliable,          // at once or never
    UnreliableSequenced, // the same, and never after a newer one
    Reliable,            // always, and in the order in which it was sent
    ReliableFragmented,  // the same, and it may be larger than a packet
};
