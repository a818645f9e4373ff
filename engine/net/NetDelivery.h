#pragma once

// How reliably a network message arrives.
enum class NetDelivery {
    Unreliable,          // may get lost
    UnreliableSequenced, // may get lost, and never arrives after a newer one
    Reliable,            // always arrives, in the order of sending
    ReliableFragmented,  // the same, and may be larger than a packet
};
