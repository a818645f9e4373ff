/*
 * Runs the HTTP client against a small server on this machine, which says prepared sentences,
 * whole or broken. The server works on its own thread and takes one connection after the other,
 * while the test thread delivers the client's results by running posted work and tasks. Each test
 * makes its own server, so the number and order of the sayings decide what the client meets.
 */
#include "engine/net/HttpClient.h"

#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"

#include <arpa/inet.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace {
// A server that sends one prepared answer per connection. It hangs up afterwards, or when the client wants more. It
// records the requests.
class Parrot {
public:
    explicit Parrot(std::vector<std::string> sayings) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        // The port is left at zero, so the system picks a free one, which getsockname then reads
        // back. Since listen comes before the thread starts, a client can connect as soon as the
        // constructor returns.
        bind(door, reinterpret_cast<sockaddr*>(&address), size);
        listen(door, 16);
        getsockname(door, reinterpret_cast<sockaddr*>(&address), &size);
        Url = fmt::format("http://127.0.0.1:{}/", ntohs(address.sin_port));
        thread = std::thread([this, sayings = std::move(sayings)] {
            for (const std::string& saying : sayings) Receive(saying);
        });
    }
    // The socket is closed after the join, because the thread may still use it until then.
    ~Parrot() {
        shutdown(door, SHUT_RDWR); // ends accept() if the thread is still waiting for a client
        thread.join();
        close(door);
    }
    // Waits until all connections are over, then returns the requests.
    std::string Heard() {
        // The thread writes the requests without a lock, so they may be read only after it has
        // ended. This blocks until every saying has found its client.
        thread.join();
        // The destructor joins too, which needs a thread that has not been joined yet.
        thread = std::thread([] {});
        return heard;
    }

    std::string Url;

private:
    void Receive(const std::string& saying) {
        const int visitor = accept(door, nullptr, nullptr);
        if (visitor < 0) return;
        std::string request;
        char bytes[4096];
        // One recv may bring just part of a request, so the loop goes on until the request is
        // whole or the client hangs up.
        for (ssize_t count; !IsWhole(request) && (count = recv(visitor, bytes, sizeof bytes, 0)) > 0;)
            request.append(bytes, static_cast<std::size_t>(count));
        heard += request;
        // Without the flag, a client that has already hung up would end the whole test program
        // with a signal.
        send(visitor, saying.data(), saying.size(), MSG_NOSIGNAL);
        // An empty saying plays a silent server. With "keep-alive" the client may send a second
        // request on this line; that also ends the wait, and the line closes without an answer.
        const bool waits = saying.empty() || saying.find("keep-alive") != std::string::npos;
        if (waits) recv(visitor, bytes, sizeof bytes, 0); // stay silent until the client hangs up
        close(visitor);
    }
    static bool IsWhole(const std::string& request) {
        const std::size_t body = request.find("\r\n\r\n");
        if (body == std::string::npos) return false;
        const std::size_t length = request.find("Content-Length: ");
        return length == std::string::npos || request.size() >= body + 4 + std::stoul(request.substr(length + 16));
    }

    int door = socket(AF_INET, SOCK_STREAM, 0);
    std::string heard;
    std::thread thread;
};

std::string Answer(std::string_view status, std::string_view body, std::string_view line = "close") {
    return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\nConnection: {}\r\n\r\n{}", status, body.size(), line,
                       body);
}

struct Http : testing::Test {
    ~Http() override { Statics::ResetAll(); }

    // Results come from another thread but are handed over on this one, so somebody has to run the
    // posted work and the tasks. The loop has no limit of its own and relies on the timeout of the
    // request.
    static HttpAnswer Get(const Task<HttpAnswer>& answer) {
        while (!answer.Done()) {
            MainThread::RunPosted();
            Tasks::Run();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return answer.Result();
    }
};
} // namespace

TEST_F(Http, SendsWhatItIsToldAndNothingThatAHeaderSmugglesIn) {
    Parrot server({Answer("404 Not Found", "nobody")});
    const HttpAnswer answer = Get(HttpClient::Send({
        .Verb = "PUT",
        .Url = server.Url + "friends?q=1",
        .Headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer x\r\nCookie: stolen"}},
        .Body = "{\"a\":1}",
    }));
    EXPECT_EQ(answer.Status, 404);
    EXPECT_EQ(answer.Body, "nobody");
    EXPECT_EQ(answer.Error, ""); // an error status is still an answer, not a failure

    const std::string heard = server.Heard();
    EXPECT_TRUE(heard.starts_with("PUT /friends?q=1 HTTP/1.1\r\n")) << heard;
    EXPECT_TRUE(heard.ends_with("\r\n\r\n{\"a\":1}")) << heard;
    EXPECT_NE(heard.find("\r\nContent-Type: application/json\r\n"), std::string::npos) << heard;
    // The line break within the Authorization value must not begin a header line of its own.
    EXPECT_EQ(heard.find("\r\nCookie"), std::string::npos) << heard;
}

TEST_F(Http, ReadsWhereTheAnswerArrivesAndTellsTheMainThread) {
    Parrot server({Answer("200 OK", "hello")});
    std::thread::id reader;
    std::string read;
    // The function fills local variables by reference, so they must live until the request is
    // over.
    const auto digest = [&](std::string_view body) {
        reader = std::this_thread::get_id();
        read = body;
    };
    const Task<HttpAnswer> answer = HttpClient::Send({.Url = server.Url, .Digest = digest});
    EXPECT_EQ(Get(answer).Body, "hello");
    EXPECT_EQ(read, "hello");
    // Digest runs away from the main thread and must not touch what belongs to that thread.
    EXPECT_NE(reader, std::this_thread::get_id());
}

TEST_F(Http, HalfAnAnswerIsNone) {
    struct Case {
        const char* Name;
        std::string Saying;
        int Status;
    };
    // Each case must give an error. The status is kept if a status line had arrived before the
    // failure, and is 0 otherwise.
    const Case cases[] = {
        {"cut amid the answer", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", 200},
        {"no answer at all", "\r\n", 0},
        {"more than anybody reads", Answer("200 OK", std::string(2000, 'x')), 200},
        {"silence", "", 0},
    };
    for (const Case& one : cases) {
        Parrot server({one.Saying});
        // The short timeout ends the silent case, and the limit of 1000 bytes stops the answer of
        // 2000.
        const HttpAnswer answer = Get(HttpClient::Send({.Url = server.Url, .Timeout = 0.3f, .LongestAnswer = 1000}));
        EXPECT_NE(answer.Error, "") << one.Name;
        EXPECT_EQ(answer.Status, one.Status) << one.Name;
    }
    EXPECT_NE(Get(HttpClient::Send({.Url = "http://127.0.0.1:9/"})).Error, "");
    EXPECT_NE(Get(HttpClient::Send({.Url = "file:///etc/hostname"})).Error, "");
}

TEST_F(Http, OnlyAQuestionIsRepeatedWhenTheServerHangsUpOnAnOpenLine) {
    // The second request goes out on the line kept open by the first, and the server hangs up on
    // it. A GET is sent again on a new line and hears "two". A POST may already have been carried
    // out, so it fails with an error instead of risking a second purchase.
    for (const bool asks : {true, false}) {
        Parrot server({Answer("200 OK", "one", "keep-alive"), Answer("200 OK", "two")});
        EXPECT_EQ(Get(HttpClient::Send({.Url = server.Url})).Body, "one");
        const HttpAnswer answer = Get(HttpClient::Send(
            asks ? HttpRequest{.Url = server.Url} : HttpRequest{.Verb = "POST", .Url = server.Url, .Body = "buy"}));
        EXPECT_EQ(answer.Body, asks ? "two" : "");
        EXPECT_EQ(answer.Error.empty(), asks) << answer.Error;
    }
}

TEST_F(Http, StaysWhereItWasSent) {
    // No client is expected here, so this server's thread waits until the destructor ends it.
    Parrot elsewhere({Answer("200 OK", "elsewhere")});
    Parrot server({fmt::format("HTTP/1.1 302 Found\r\nLocation: {}\r\nContent-Length: 0\r\n\r\n", elsewhere.Url)});
    EXPECT_EQ(Get(HttpClient::Send({.Url = server.Url})).Status, 302);
}

TEST_F(Http, AtTheEndOnlyWhatTellsSomethingIsWaitedFor) {
    constexpr float Long = 30; // in seconds; only a fault makes the test last this long
    const auto secondsOf = [](HttpRequest request, float most) {
        // The request's own timeout is longer than any wait below, so it cannot be what ends
        // Finish.
        request.Timeout = 2 * Long;
        const Task<HttpAnswer> answer = HttpClient::Send(std::move(request));
        const double begin = Clock::RealTime();
        HttpClient::Finish(most);
        return Clock::RealTime() - begin;
    };
    // Two empty sayings, one for each of the two requests sent to this server.
    Parrot silent({"", ""}), polite({Answer("200 OK", "")});
    // Nobody would read the answer to a GET any more, so Finish gives it up at once.
    EXPECT_LT(secondsOf({.Url = silent.Url}, Long), Long);
    // A POST carries news to the server, so it gets the full second that Finish allows.
    EXPECT_GE(secondsOf({.Verb = "POST", .Url = silent.Url, .Body = "bye"}, 1), 1);
    // Once the answer is there, Finish returns without using up the time it was given.
    EXPECT_LT(secondsOf({.Verb = "POST", .Url = polite.Url, .Body = "bye"}, Long), Long);
    EXPECT_TRUE(polite.Heard().ends_with("bye"));
}
