#pragma once

#include "engine/net/NetDelivery.h"

#include <cstdint>
#include <functional>
#include <string>

class NetReader;
class NetWriter;
struct NetPeer;

// What a match needs of the session that carries it.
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
    virtual const NetPeer* Find(std::uint64_t client) const = 0; // none once he is gone
};
