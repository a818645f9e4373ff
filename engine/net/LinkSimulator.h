#pragma once

#include <cstdint>
#include <memory>
#include <string>

// How a simulated connection treats packets, in each direction.
struct LinkQuality {
    float Delay = 0;      // seconds by which every packet is late
    float Jitter = 0;     // up to this many seconds of random extra delay; packets may overtake each other
    float Loss = 0;       // fraction of packets that never arrive
    float Duplicates = 0; // fraction of packets that arrive twice
    float Damage = 0;     // fraction of packets that arrive with changed bytes
    std::uint32_t Seed = 1;
};

// Simulates a bad connection on a good machine: clients that connect to its port reach the target through it. It runs
// on a thread of its own, so it works for tests in one process and for several programs. The target sees all clients
// come from ownAddress, which must be an address of this machine.
class LinkSimulator {
public:
    LinkSimulator(const std::string& host, int port, const LinkQuality& quality, int ownPort = 0,
                  const std::string& ownAddress = "0.0.0.0");
    ~LinkSimulator();

    int Port() const; // the port for clients; 0 when none could be opened
    void Change(const LinkQuality& quality);

private:
    struct Relay;
    std::unique_ptr<Relay> relay;
};
