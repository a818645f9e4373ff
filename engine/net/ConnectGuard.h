#pragma once

#include <cstdint>
#include <optional>
#include <string>

struct _ENetAddress;
struct _ENetHost;

// ENet keeps a place for whoever sends a first packet, and the sender's address is easily forged. So a client first
// asks for a cookie made from its address: it arrives only where the client really is, and a connect without it never
// reaches ENet.
class ConnectGuard {
public:
    ConnectGuard();

    // Looks at the packet that the listening host has just received. True when it is none for ENet.
    bool Takes(_ENetHost& host) const;
    // What was not taken: somebody new, or one who is connected.
    static bool IsConnect(const _ENetHost& host);

    // The client's side.
    static void Ask(_ENetHost& host, const _ENetAddress& listener);
    static std::optional<std::uint32_t> ReadCookie(const _ENetHost& host, const _ENetAddress& listener);

private:
    std::uint32_t Cookie(const _ENetAddress& client, std::uint32_t period) const;

    std::string secret;
};
