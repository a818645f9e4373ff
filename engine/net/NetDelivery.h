#pragma once

// How reliably a network message arrives.
enum class NetDelivery {
    Unreliable,          // the message may get lost
    UnreliableSequenced, // the message may get lost, and never arrives after a newer one
    Reliable,            // the message always arrives, in the order of sending
    ReliableFragmented,  // like Reliable, and the message may be larger than a packet
};
