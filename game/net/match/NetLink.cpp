/*
 * Connects matches to the running network session by forwarding each call of NetLink to
 * NetSession. SessionLink holds no data of its own, so all matches can share one object.
 */
#include "game/net/match/NetLink.h"

#include "game/net/session/NetSession.h"

namespace {
class SessionLink final : public NetLink {
    void Register(const std::string& name, Handler handler) override { NetSession::Register(name, std::move(handler)); }
    void Unregister(const std::string& name) override { NetSession::Unregister(name); }
    void SendToClients(const std::string& name, const NetWriter& message, NetDelivery delivery) override {
        NetSession::SendToClients(name, message, delivery);
    }
    void SendToHost(const std::string& name, const NetWriter& message, NetDelivery delivery) override {
        NetSession::SendToHost(name, message, delivery);
    }
    std::uint64_t LocalId() const override { return NetSession::LocalClientId(); }
    const NetPeer* Find(std::uint64_t client) const override { return NetSession::FindPeer(client); }
};
} // namespace

NetLink& NetLink::OfSession() {
    // Created on the first call and kept until the program ends, so NetMatchClient can hold a
    // pointer to it.
    static SessionLink session;
    return session;
}
