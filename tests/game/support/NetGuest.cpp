#include "tests/game/support/NetGuest.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Scene.h"
#include "game/net/NetRecord.h"
#include "game/net/session/NetSession.h"

#include <chrono>
#include <thread>

bool NetFrames(const std::function<bool()>& until, float most) {
    using Wall = std::chrono::steady_clock;
    for (const auto start = Wall::now(); !until();) {
        if (std::chrono::duration<float>(Wall::now() - start).count() > most) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Clock::Advance(0.001f);
        MainThread::RunPosted();
        Transport::ReceiveAll();
        Scene::Step();
        Transport::FlushAll();
        Scene::EndFrame();
    }
    return true;
}

int FreePort() {
    Transport probe;
    return probe.Listen(0) ? probe.Port() : 0;
}

NetGuest::NetGuest(std::string name) {
    Request.Version = NetSession::ProtocolVersion;
    Request.Player.Name = std::move(name);
    Line.Connected = [this](std::uint64_t peer) { Clients.push_back(peer); };
    Line.Disconnected = [this](std::uint64_t, const std::string& reason) { End = reason; };
    Line.Received = [this](std::uint64_t, MessageName message, Transport::Bytes body) {
        Heard[message].emplace_back(body.begin(), body.end());
    };
}

NetGuest::~NetGuest() {
    Line.Close();
    Line.Flush();
}

bool NetGuest::Join(int port) {
    NetWriter request;
    NetRecord::Write(request, Request);
    Heard.clear();
    End.reset();
    Clients.clear();
    if (!NetFrames([&] { return !Line.IsOpen() && !Line.IsClosing(); })) return false;
    if (!Line.Connect("127.0.0.1", port, request.Bytes())) return false;
    return NetFrames([&] { return End || !Clients.empty(); }) && !End;
}

int NetGuest::Host() { return Line.Listen(0) ? Line.Port() : 0; }

void NetGuest::Say(MessageName name, const NetWriter& message, NetDelivery delivery) {
    if (Line.LocalId() == Transport::HostId)
        (void)Line.SendToClients(name, message.Bytes(), delivery);
    else
        (void)Line.Send(Transport::HostId, name, message.Bytes(), delivery);
}

const std::vector<std::uint8_t>* NetGuest::Last(MessageName name) const {
    const auto found = Heard.find(name);
    return found == Heard.end() ? nullptr : &found->second.back();
}
