#pragma once

#include "engine/net/NetDelivery.h"

#include <cstdint>
#include <functional>
#include <string>

class NetReader;
class NetWriter;
struct NetPeer;

// The functions of a network session that a match uses. Tests can replace them.
class NetLink {
public:
    using Handler = std::function<void(std::uint64_t sender, NetReader& message)>;

    static NetLink& OfSession();

    virtual ~NetLink() = default;
    virtual void Register(const std::string& name, Handler handler) = 0;
    virtual void Unregister(const std::string& name) = 0;
    virtual void SendToClients(const std::string& name, const NetWriter& message, NetDelivery delivery) = 0;
    virtual void SendToHost(const std::string& name, const NetWriter& message, NetDelivery delivery) = 0;
    virtual std::uint64_t LocalId() const = 0;
    virtual const NetPeer* Find(std::uint64_t client) const = 0; // null once the client has left
};
