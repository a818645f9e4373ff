#include "engine/net/ConnectGuard.h"

#include "engine/base/Crypto.h"

#include <cstring>
#include <enet/enet.h>
#include <string_view>

namespace {
constexpr std::uint32_t Period = 16'000; // lifetime of a cookie in milliseconds; it is valid for one to two periods

// Question asks for a cookie, and Answer brings it. ENet packets never begin like these. The answer is no longer than
// the question, so it is useless for flooding others.
constexpr std::string_view Question = "\xff\xffhello?....", Answer = "\xff\xffhello!";

std::string_view Received(const ENetHost& host) {
    return {reinterpret_cast<const char*>(host.receivedData), host.receivedDataLength};
}

void Post(ENetHost& host, const ENetAddress& to, std::string bytes) {
    const ENetBuffer buffer{.data = bytes.data(), .dataLength = bytes.size()};
    enet_socket_send(host.socket, &to, &buffer, 1);
}

// Whether the packet's sender is not connected yet: such packets carry a special peer number.
bool IsFromStranger(std::string_view packet) {
    std::uint16_t sender;
    if (packet.size() < sizeof sender) return true;
    std::memcpy(&sender, packet.data(), sizeof sender);
    return (ENET_NET_TO_HOST_16(sender) & ENET_PROTOCOL_MAXIMUM_PEER_ID) == ENET_PROTOCOL_MAXIMUM_PEER_ID;
}

// The number that the application may add to a request to connect: here it is the cookie.
std::optional<std::uint32_t> ConnectData(std::string_view packet) {
    ENetProtocolConnect connect;
    if (packet.size() != sizeof(ENetProtocolHeader) + sizeof connect) return {};
    std::memcpy(&connect, packet.data() + sizeof(ENetProtocolHeader), sizeof connect);
    return ENET_NET_TO_HOST_32(connect.data);
}
} // namespace

ConnectGuard::ConnectGuard() : secret(Crypto::RandomBytes(32)) {}

bool ConnectGuard::Takes(ENetHost& host) const {
    const std::string_view packet = Received(host);
    const std::uint32_t period = enet_time_get() / Period;
    if (packet == Question) {
        const std::uint32_t cookie = Cookie(host.receivedAddress, period);
        std::string answer(Answer);
        answer.append(reinterpret_cast<const char*>(&cookie), sizeof cookie);
        Post(host, host.receivedAddress, std::move(answer));
        return true;
    }
    if (!IsFromStranger(packet)) return false;
    const std::optional<std::uint32_t> shown = ConnectData(packet);
    return !shown
           || (*shown != Cookie(host.receivedAddress, period) && *shown != Cookie(host.receivedAddress, period - 1));
}

bool ConnectGuard::IsConnect(const ENetHost& host) { return IsFromStranger(Received(host)); }

void ConnectGuard::Ask(ENetHost& host, const ENetAddress& listener) { Post(host, listener, std::string(Question)); }

std::optional<std::uint32_t> ConnectGuard::ReadCookie(const ENetHost& host, const ENetAddress& listener) {
    const std::string_view packet = Received(host);
    std::uint32_t cookie;
    if (packet.size() != Answer.size() + sizeof cookie || !packet.starts_with(Answer)) return {};
    if (host.receivedAddress.host != listener.host || host.receivedAddress.port != listener.port) return {};
    std::memcpy(&cookie, packet.data() + Answer.size(), sizeof cookie);
    return cookie;
}

std::uint32_t ConnectGuard::Cookie(const ENetAddress& client, std::uint32_t period) const {
    std::string where(sizeof client.host + sizeof client.port + sizeof period, '\0');
    std::memcpy(where.data(), &client.host, sizeof client.host);
    std::memcpy(where.data() + sizeof client.host, &client.port, sizeof client.port);
    std::memcpy(where.data() + sizeof client.host + sizeof client.port, &period, sizeof period);
    std::uint32_t cookie;
    std::memcpy(&cookie, Crypto::HmacSha256(secret, where).data(), sizeof cookie);
    return cookie;
}
