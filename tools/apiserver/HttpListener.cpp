/*
 * Runs an httplib server on the loopback address and replaces the library's handling of
 * connections with its own. Each accepted socket is queued in Threads, and one thread then serves
 * it until it closes, with a Line as the library's view of the socket. Requests are turned into
 * HttpRequest for the given handler, and Write turns its answer back, including the deliberately
 * broken endings. Line::Current lets code deep inside a request pause or cut its own connection.
 * To end, the sockets are shut down first, so that waiting threads wake up and can be joined.
 */
#include "tools/apiserver/HttpListener.h"

#include "engine/base/Unicode.h"
#include "engine/store/Json.h"

#include <condition_variable>
#include <deque>
#include <fmt/format.h>
#include <httplib.h>
#include <mutex>
#include <poll.h>
#include <set>
#include <stdexcept>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

using namespace Served;

namespace {
constexpr const char* OwnAddress = "127.0.0.1";
// This limits the threads and also the backlog of the listening socket. A further connection waits
// until a thread is free.
constexpr std::size_t MostConnections = 64;          // at the same time, including idle ones
constexpr double IdleSeconds = 60, ReadSeconds = 10; // longest wait for the next request, and for the rest of one

// A hangup or socket error also counts as an event, so true doesn't promise data. False means that
// the time ran out or poll failed.
bool WaitFor(int socket, short what, double seconds) {
    pollfd waiting{socket, what, 0};
    return poll(&waiting, 1, static_cast<int>(seconds * 1000)) > 0;
}

// One client's connection. All of its requests are handled on the same thread.
class Line final : public httplib::Stream {
public:
    explicit Line(int connected) : descriptor(connected) { current = this; }
    ~Line() override { current = nullptr; }
    static Line& Current() { return *current; }

    // This waits for the client's hangup, not for data, so running out of time is the good case.
    // The shutdown in ~Server ends the wait too.
    bool Pause(double seconds) const { return !WaitFor(descriptor, POLLRDHUP, seconds); }
    // The descriptor is only shut down here. process_and_close_socket closes it later; closing it
    // twice could hit a new connection that was given the same number.
    void Cut() const { shutdown(descriptor, SHUT_RDWR); }

    bool is_readable() const override { return WaitFor(descriptor, POLLIN, ReadSeconds); }
    bool is_writable() const override { return true; }
    ssize_t read(char* into, size_t size) override { return is_readable() ? recv(descriptor, into, size, 0) : -1; }
    // Without MSG_NOSIGNAL, writing to a connection the client has closed would raise SIGPIPE,
    // which ends the process by default.
    ssize_t write(const char* from, size_t size) override { return send(descriptor, from, size, MSG_NOSIGNAL); }
    void get_remote_ip_and_port(std::string& ip, int&) const override { ip = OwnAddress; }
    void get_local_ip_and_port(std::string& ip, int&) const override { ip = OwnAddress; }
    socket_t socket() const override { return descriptor; }

private:
    static thread_local Line* current;
    int descriptor;
};
thread_local Line* Line::current = nullptr;

// A thread pool that grows: when all threads are busy, a new connection gets a new one.
class Threads final : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> work) override {
        const std::lock_guard hold(lock);
        waiting.push_back(std::move(work));
        // A thread that was notified but hasn't woken yet still counts as idle, so idle is
        // compared with the queue. With one idle thread, the first connection starts none, but a
        // second one queued before it wakes does (1 < 2).
        if (idle < waiting.size() && threads.size() < MostConnections) threads.emplace_back([this] { Run(); });
        changed.notify_one();
    }
    void shutdown() override {
        {
            const std::lock_guard hold(lock);
            closing = true;
        }
        changed.notify_all();
        // The lock must be free by now, since the threads need it to wake up. Joining also waits
        // for work in progress.
        for (std::thread& thread : threads) thread.join();
    }

private:
    void Run() {
        std::unique_lock hold(lock);
        for (;;) {
            ++idle;
            changed.wait(hold, [this] { return closing || !waiting.empty(); });
            --idle;
            // The queue can be empty here only when closing, so work that was already queued is
            // still done before the threads end.
            if (waiting.empty()) return;
            const std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            hold.unlock();
            work();
            hold.lock();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    std::vector<std::thread> threads;
    std::size_t idle = 0;
    bool closing = false;
};

HttpRequest Read(const httplib::Request& from) {
    HttpRequest request{from.method, from.target, from.body};
    // If a header is repeated, the last value replaces the earlier ones.
    for (const auto& [name, value] : from.headers) request.Headers[Unicode::ToLower(name)] = value;
    return request;
}

void Write(const HttpAnswer& answer, httplib::Response& into) {
    into.status = answer.Status;
    switch (answer.End) {
    case HttpAnswer::Ending::Whole:
        into.set_content(answer.Text, answer.Type);
        break;
    case HttpAnswer::Ending::Unsent:
        Line::Current().Cut();
        break;
    case HttpAnswer::Ending::Half:
        // The full length is announced but only half is sent: of 100 bytes the client gets 50 and
        // then the connection ends. The text is copied because the library calls this after Write
        // has returned.
        into.set_content_provider(answer.Text.size(), answer.Type,
                                  [text = answer.Text](size_t, size_t, httplib::DataSink& sink) {
                                      sink.write(text.data(), text.size() / 2);
                                      return false;
                                  });
        break;
    case HttpAnswer::Ending::Endless:
        into.set_chunked_content_provider(answer.Type, [text = answer.Text](size_t, httplib::DataSink& sink) {
            return sink.write(text.data(), text.size());
        });
    }
}
} // namespace

class HttpListener::Server final : public httplib::Server {
public:
    Server(int port, HttpListener::Handler answering) {
        const auto handle = [answer = std::move(answering)](const httplib::Request& request,
                                                            httplib::Response& response) {
            // The handler runs on the connection threads, several at once, so it must guard what
            // it shares. Its pause looks up the current Line when called and so works only on the
            // thread of the request.
            Write(answer(Read(request), [](double seconds) { return Line::Current().Pause(seconds); }), response);
        };
        Get(".*", handle).Put(".*", handle).Post(".*", handle).Delete(".*", handle);
        new_task_queue = [] { return new Threads; };
        set_payload_max_length(Json::MaxLength);
        set_keep_alive_timeout(static_cast<time_t>(IdleSeconds));
        set_tcp_nodelay(true);
        set_socket_options([](int socket) { // allows a port that was closed a moment ago, but not one in use
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });

        Port = port == 0 ? bind_to_any_port(OwnAddress) : bind_to_port(OwnAddress, port) ? port : -1;
        // This has to throw before the thread starts, because destroying a thread that is still
        // joinable ends the program.
        if (Port < 0) throw std::runtime_error(fmt::format("port {} of {} can't be used", port, OwnAddress));
        ::listen(svr_sock_, static_cast<int>(MostConnections));
        // The constructor then waits until the loop runs, since a stop() before that would have no
        // effect and the destructor would hang in join.
        thread = std::thread([this] { listen_after_bind(); });
        while (!is_running()) std::this_thread::yield();
    }

    ~Server() override {
        {
            const std::lock_guard hold(lock);
            stopping = true;
            // Without this, joining could take up to IdleSeconds for each quiet connection. The
            // threads close their sockets themselves, for which they need the lock, so it is
            // released before the join.
            for (const int connected : connections) shutdown(connected, SHUT_RDWR);
        }
        stop();
        thread.join();
    }

    int Port;

private:
    bool process_and_close_socket(socket_t connected) override {
        if (Enter(connected)) {
            Line line(connected);
            bool closed = false;
            const auto complete = [](httplib::Request& request) { // without a length, the library would wait for a body
                if (!request.has_header("Content-Length") && !request.has_header("Transfer-Encoding"))
                    request.set_header("Content-Length", "0");
            };
            // One round per request. The loop ends when the client stays quiet for IdleSeconds,
            // when a request fails, or when the library reports the connection as closed.
            while (!closed && WaitFor(connected, POLLIN, IdleSeconds))
                if (!process_request(line, false, closed, complete)) break;
        }
        const std::lock_guard hold(lock);
        // The number must leave the set before close, and under the same lock: once closed, it can
        // be given to a new connection, which would then be erased in its place.
        connections.erase(connected);
        return close(connected) == 0;
    }

    bool Enter(int connected) {
        const std::lock_guard hold(lock);
        // Checking and inserting under one lock means that a connection is either in the set when
        // ~Server shuts them down or is turned away here.
        if (!stopping) connections.insert(connected);
        return !stopping;
    }

    std::mutex lock;
    std::set<int> connections;
    bool stopping = false;
    std::thread thread;
};

HttpListener::HttpListener(int port, Handler handler) : server(std::make_unique<Server>(port, std::move(handler))) {}
// Defined here because unique_ptr needs the complete Server to delete it, and the header only
// declares it.
HttpListener::~HttpListener() = default;
int HttpListener::Port() const { return server->Port; }
