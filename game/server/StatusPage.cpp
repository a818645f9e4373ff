/*
 * Serves the server's state as JSON over HTTP from threads of its own. The game calls Show, which
 * builds two finished texts, one with the room's code and one without, and swaps them in
 * atomically; a request only picks one of them, so it never touches the game's live state.
 * Listener adapts the HTTP library: it limits the number of connections and handles each through a
 * Visit, which limits time and size. StartStatusListener opens the page, and Close or the
 * destructor ends it.
 */
#include "game/server/StatusPage.h"

#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "game/backend/rest/ApiJson.h"
#include "game/net/session/NetPeer.h"
#include "game/server/ServerState.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <deque>
#include <fmt/format.h>
#include <httplib.h>
#include <mutex>
#include <stdexcept>
#include <thread>

#include <arpa/inet.h>
#include <poll.h>
#include <pthread.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
constexpr const char* EveryAddress = "0.0.0.0";
constexpr std::chrono::seconds Patience{1}; // for a whole request and its answer
constexpr int LongestRequest = 8'192;       // bytes
// Number of simultaneous connections. If more clients connect, the oldest connection is closed, so that silent or slow
// clients can't block others.
constexpr std::size_t MostVisitors = 32;

// A client's connection. The library itself would wait for a slow client and store an endless request without limit.
class Visit final : public httplib::Stream {
public:
    explicit Visit(socket_t connected) : descriptor(connected) {}

    bool is_readable() const override { return WaitFor(POLLIN); }
    bool is_writable() const override { return WaitFor(POLLOUT); }
    ssize_t read(char* into, size_t size) override {
        // Once the limit or the deadline is reached, -1 tells the library that reading failed,
        // which ends the request.
        const ssize_t count = received < LongestRequest && is_readable() ? recv(descriptor, into, size, 0) : -1;
        received += count;
        return count;
    }
    ssize_t write(const char* from, size_t size) override {
        // Without MSG_NOSIGNAL, writing to a client that has left would raise SIGPIPE and by
        // default end the whole program. MSG_DONTWAIT sends just what fits now, because a blocking
        // send of a long answer could outlast the deadline.
        return is_writable() ? send(descriptor, from, size, MSG_NOSIGNAL | MSG_DONTWAIT) : -1;
    }
    void get_remote_ip_and_port(std::string& ip, int& port) const override { Read(&getpeername, ip, port); }
    void get_local_ip_and_port(std::string& ip, int& port) const override { Read(&getsockname, ip, port); }
    socket_t socket() const override { return descriptor; }

private:
    using Time = std::chrono::steady_clock;

    // Waits at most until the common deadline: if reading the request took 700 ms, about 300 ms
    // are left for the answer. Rounding up keeps a remainder of less than a millisecond from
    // counting as none.
    bool WaitFor(short what) const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Time::now());
        pollfd waiting{descriptor, what, 0};
        return left.count() > 0 && poll(&waiting, 1, static_cast<int>(left.count())) > 0;
    }
    // Works for either end of the connection, depending on the function passed as name. If that
    // fails, ip and port keep their values. An IPv4 address structure is enough because the
    // listener binds to an IPv4 address.
    void Read(int (*name)(int, sockaddr*, socklen_t*), std::string& ip, int& port) const {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        std::array<char, INET_ADDRSTRLEN> text{};
        if (name(descriptor, reinterpret_cast<sockaddr*>(&address), &size) != 0) return;
        if (inet_ntop(AF_INET, &address.sin_addr, text.data(), text.size())) ip = text.data();
        port = ntohs(address.sin_port);
    }

    socket_t descriptor;
    ssize_t received = 0;
    // Runs from the creation of the Visit, when a thread starts to handle the connection.
    Time::time_point deadline = Time::now() + Patience;
};

// Whether a request was made on this machine. Those forwarded by a proxy on this machine come from somebody else and
// don't count.
bool IsFromThisMachine(const httplib::Request& request) {
    if (request.has_header("X-Forwarded-For") || request.has_header("Forwarded")) return false;
    // A client on this machine may also use the machine's outside address; then both ends have the
    // same one. The check for an empty address keeps two unknown addresses from counting as equal.
    return request.remote_addr.starts_with("127.")
           || (!request.remote_addr.empty() && request.remote_addr == request.local_addr);
}
} // namespace

// Runs the HTTP server on its own thread. The constructor returns once the server is running, and
// throws if the port can't be bound. Its handler keeps a reference to the page, so a Listener must
// not outlive it.
class StatusPage::Listener final : public httplib::Server {
public:
    Listener(const StatusPage& page, int port) {
        // Answers each request before the library looks for a route, so no routes are registered;
        // unknown paths get the 404 text.
        set_pre_routing_handler([&page](const httplib::Request& request, httplib::Response& response) {
            const bool isHealth = request.path == "/health",
                       isStatus = request.path == "/status" || request.path == "/";
            std::string text = R"({"ok":false,"reason":"not_found"})";
            if (isHealth) text = R"({"ok":true,"service":"quorbel-gameserver"})";
            if (isStatus) {
                // This copy of the pointer keeps the texts alive while one is copied, even if Show
                // replaces them meanwhile.
                const std::shared_ptr<const Texts> texts = page.texts.load(std::memory_order_acquire);
                text = IsFromThisMachine(request) ? texts->Own : texts->Others;
            }
            response.status = isHealth || isStatus ? 200 : 404;
            response.set_content(text, "application/json; charset=utf-8");
            return HandlerResponse::Handled;
        });
        // Twice as many threads as connections, so that a new client never waits for an old one to leave.
        new_task_queue = [] { return new httplib::ThreadPool(2 * MostVisitors); };
        set_socket_options([](int socket) { // allows a port that was in use a moment ago, but not one that still is
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        if (!bind_to_port(EveryAddress, port)) throw std::runtime_error("the port can't be used");
        // The library lets only five new clients wait. The system then ignores others, who try again after a second.
        ::listen(svr_sock_, SOMAXCONN);
        Port = port;
        // The port is already bound here, so a failure has been thrown before a thread exists that
        // would need to be joined.
        thread = std::thread([this] { listen_after_bind(); });
        // Linux allows 15 characters for a thread's name and refuses longer ones; this one has 13.
        pthread_setname_np(thread.native_handle(), "QuorbelStatus");
        while (!is_running()) std::this_thread::yield();
    }
    ~Listener() override {
        // Stopping lets listen_after_bind return, which ends the thread. It must be joined before
        // its destruction, because destroying a joinable std::thread terminates the program.
        stop();
        thread.join();
    }

    int Port;

private:
    // Replaces the library's own handling of a connection so that the request goes through a
    // Visit. The true passed to process_request closes the connection after one answer. Each Enter
    // needs its Leave, which alone closes the socket.
    bool process_and_close_socket(socket_t connected) override {
        Enter(connected);
        Visit visit(connected);
        bool closed = false;
        const bool isAnswered = process_request(visit, true, closed, nullptr);
        Leave(connected);
        return isAnswered;
    }
    void Enter(socket_t connected) {
        const std::lock_guard guard(lock);
        visitors.push_back(connected);
        if (visitors.size() <= MostVisitors) return;
        // Only shuts the oldest connection down, which wakes its thread if that is waiting in
        // poll. Closing it here would free the descriptor's number while that thread still uses
        // it, and a new client could get the same number. With 32 visitors, the 33rd pushes out
        // the first.
        shutdown(visitors.front(), SHUT_RDWR);
        visitors.pop_front();
    }
    void Leave(socket_t connected) {
        // Removing and closing happen under one lock, so Enter can't shut down a number that
        // already belongs to another connection. If Enter has removed the visitor before, the
        // erase finds nothing.
        const std::lock_guard guard(lock);
        std::erase(visitors, connected);
        shutdown(connected, SHUT_RDWR);
        close(connected);
    }

    std::mutex lock;
    std::deque<socket_t> visitors; // the oldest connection first
    std::thread thread;
};

StatusPage::StatusPage() {
    const std::string booting = R"({"ok":true,"state":"booting"})";
    // Set before a listener can exist, so a request that comes before the first Show finds a text
    // instead of a null pointer.
    texts = std::make_shared<const Texts>(Texts{booting, booting});
}
// Defined here because deleting the Listener needs its full definition. As listener is declared
// after texts, it is destroyed first, and its thread ends while texts still exists.
StatusPage::~StatusPage() = default;

void StatusPage::StartStatusListener(int port) {
    // Binding to port 0 would make the system choose a free port, so 0 has to be caught here to
    // mean no page.
    if (port == 0) return;
    try {
        // If the constructor throws, listener is not assigned, and the server runs on without a
        // new page.
        listener = std::make_unique<Listener>(*this, port);
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("[Quorbel] Sunucu durum sayfası açılamadı (:{}): {}", port, error.what()));
    }
}

void StatusPage::Close() { listener.reset(); }
int StatusPage::Port() const { return listener ? listener->Port : 0; }

void StatusPage::Show(const ServerState& state, const std::vector<NetPeer>& players) {
    // Both texts are built on the caller's thread before the swap. The release order pairs with
    // the acquire in the request handler, which therefore sees complete texts.
    texts.store(std::make_shared<const Texts>(
                    Texts{BuildStatusJson(state, players, true), BuildStatusJson(state, players, false)}),
                std::memory_order_release);
}

std::string StatusPage::BuildStatusJson(const ServerState& state, const std::vector<NetPeer>& players, bool showsRoom) {
    const ServerConfig& config = state.Config;
    const auto& room = state.Room.Held();
    JsonValue::List names;
    for (const NetPeer& player : players) names.emplace_back(player.DisplayName());
    // The countdown is rounded up, so 3.2 seconds show as 4 and 0 appears only at the start of the
    // match; a negative value becomes -1. The match id is shown to everybody, unlike the room's
    // code.
    return ApiJson::Write(
        JsonValue::Object{{"ok", true},
                          {"id", config.Id},
                          {"name", config.Name},
                          {"region", config.Region},
                          {"state", state.ApiState()},
                          {"phase", state.PhaseName()},
                          {"countdown", state.Countdown < 0 ? -1 : static_cast<int>(std::ceil(state.Countdown))},
                          {"mode", state.ModeId()},
                          {"players", players.size()},
                          {"capacity", config.MaxPlayers},
                          {"matches", state.Matches},
                          {"uptime", state.Uptime()},
                          {"version", Device::Facts().Version},
                          {"port", config.Port},
                          {"room", room && showsRoom ? room->Code : std::string()},
                          {"match", room ? room->Match : std::string()},
                          {"names", std::move(names)}});
}
