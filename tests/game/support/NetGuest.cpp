/*
 * Acts as a second device that talks to the game over a real local connection, and picks ports
 * that parallel test programs won't share. The callbacks of Line fill Clients, Heard and End while
 * NetFrames pumps the transport, so Join starts a connection and then runs frames until an answer
 * is there. Each frame receives before the scene steps and flushes after it, so replies leave in
 * the same frame.
 */
#include "tests/game/support/NetGuest.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Scene.h"
#include "game/net/NetRecord.h"
#include "game/net/session/NetSession.h"

#include <chrono>
#include <cstring>
#include <fmt/format.h>
#include <thread>

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {
// Keeps other test programs away from the port until this one ends, even while nobody listens there. The mark is a
// local socket without a file, whose name holds the port.
bool Reserve(int port) {
    sockaddr_un mark{.sun_family = AF_UNIX, .sun_path = {}};
    const std::string name = fmt::format("quorbel-test-port-{}", port);
    std::memcpy(mark.sun_path + 1, name.data(), name.size()); // the leading zero byte means: no file
    // Ends right after the name, because trailing zero bytes would count as part of it. Port 20005
    // gives a name of 23 characters, so the length is 2 + 1 + 23 = 26.
    const auto length = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + name.size());
    const int holder = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    // The socket stays open on purpose: the system frees the name when the process ends.
    if (bind(holder, reinterpret_cast<const sockaddr*>(&mark), length) == 0) return true;
    close(holder);
    return false;
}
} // namespace

bool NetFrames(const std::function<bool()>& until, float most) {
    constexpr float Step = 0.001f; // seconds
    // The condition is tested before the first frame, so one that already holds costs no time.
    for (float passed = 0; !until(); passed += Step) {
        if (passed > most) return false;
        std::this_thread::sleep_for(std::chrono::duration<float>(Step));
        Clock::Advance(Step);
        MainThread::RunPosted();
        Transport::ReceiveAll();
        Scene::Step();
        Transport::FlushAll();
        Scene::EndFrame();
    }
    return true;
}

int FreePort() {
    constexpr int First = 20'000, Count = 12'000; // the system gives these to nobody who asks for any free port
    // Starting at the process id spreads parallel programs over the range: id 30001 begins at port
    // 26001, and the next attempt takes 26002.
    static int next = getpid();
    for (int attempt = 0; attempt < Count; ++attempt) {
        const int port = First + next++ % Count;
        // The temporary Transport only proves that the port can be opened. It is gone before the
        // caller gets the number.
        if (Reserve(port) && Transport().Listen(port)) return port;
    }
    return 0;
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
    // Sends what Close left to send, as no later frame will do it for this guest.
    Line.Flush();
}

bool NetGuest::Join(int port) {
    NetWriter request;
    NetRecord::Write(request, Request);
    // Leftovers of an earlier connection would otherwise count as the answer to this one.
    Heard.clear();
    End.reset();
    Clients.clear();
    if (!NetFrames([&] { return !Line.IsOpen() && !Line.IsClosing(); })) return false;
    if (!Line.Connect("127.0.0.1", port, request.Bytes())) return false;
    return NetFrames([&] { return End || !Clients.empty(); }) && !End;
}

int NetGuest::Host() { return Line.Listen(0) ? Line.Port() : 0; }

void NetGuest::Say(MessageName name, const NetWriter& message, NetDelivery delivery) {
    // After Host the local id is the host's, so the same call serves both roles.
    if (Line.LocalId() == Transport::HostId)
        (void)Line.SendToClients(name, message.Bytes(), delivery);
    else
        (void)Line.Send(Transport::HostId, name, message.Bytes(), delivery);
}

const std::vector<std::uint8_t>* NetGuest::Last(MessageName name) const {
    const auto found = Heard.find(name);
    // A list is created together with its first message, so it isn't empty. The pointer may become
    // invalid when another message of that name arrives.
    return found == Heard.end() ? nullptr : &found->second.back();
}
