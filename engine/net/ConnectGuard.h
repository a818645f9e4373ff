#pragma once

#include <cstdint>
#include <optional>
#include <string>

struct _ENetAddress;
struct _ENetHost;

// Keeps connection requests with a forged sender address away from ENet, which would reserve a place for each of them.
// A client must first ask for a cookie. The cookie is made from the client's address and sent there, so only the real
// owner of the address gets it. A request to connect without the cookie never reaches ENet.
class ConnectGuard {
public:
    ConnectGuard();

    // Checks the packet that the listening host has just received. Returns true when ENet must not get it.
    bool Takes(_ENetHost& host) const;
    // For packets meant for ENet: true when a new client connects, false when the sender is connected already.
    static bool IsConnect(const _ENetHost& host);

    // For the client: asks for the cookie, and reads it from the answer.
    static void Ask(_ENetHost& host, const _ENetAddress& listener);
    static std::optional<std::uint32_t> ReadCookie(const _ENetHost& host, const _ENetAddress& listener);

private:
    std::uint32_t Cookie(const _ENetAddress& client, std::uint32_t period) const;

    std::string secret;
};
