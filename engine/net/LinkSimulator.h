#pragma once

#include <cstdint>
#include <memory>
#include <string>

// What a line does to packets, each way.
struct LinkQuality {
    float Delay = 0;      // seconds
    float Jitter = 0;     // seconds more, at most; packets overtake each other
    float Loss = 0;       // share that never arrives
    float Duplicates = 0; // share that arrives twice
    float Damage = 0;     // share that arrives with other bytes
    std::uint32_t Seed = 1;
};

// A bad line on a good machine: who connects to its port reaches the target through it. It works on a thread of its
// own, so it serves tests in one process as well as several programs. The target sees everybody come from the given
// address, which is one of this machine's.
class LinkSimulator {
public:
    LinkSimulator(const std::string& host, int port, const LinkQuality& quality, int ownPort = 0,
                  const std::string& ownAddress = "0.0.0.0");
    ~LinkSimulator();

    int Port() const; // 0 when it could not open one
    void Change(const LinkQuality& quality);

private:
    struct Relay;
    std::unique_ptr<Relay> relay;
};
