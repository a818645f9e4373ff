/*
 * Starts the status page on a local port and asks it over real HTTP, or over raw sockets where the
 * request must be broken. Show hands the page a ServerState, and later requests are answered from
 * it. The tests cover the paths, what is hidden from outside requests, how phases are reported and
 * how the page copes with clients that never finish a request.
 */
#include "game/server/StatusPage.h"

#include "engine/net/HttpClient.h"
#include "engine/store/Json.h"
#include "game/net/session/NetPeer.h"
#include "game/server/ServerState.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/NetGuest.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
struct StatusPageTest : testing::Test {
    GameFolder folder;
    ServerState state;
    StatusPage page;

    void SetUp() override {
        // A port that is free for the game's own protocol may already be in use for TCP, so try several.
        for (int attempt = 0; attempt < 10 && page.Port() == 0; ++attempt) page.StartStatusListener(FreePort());
        ASSERT_NE(page.Port(), 0);
    }
    // The client needs frames to make progress, so they are run until the task is done; its result
    // is read after that.
    HttpAnswer Get(const std::string& path, std::vector<std::pair<std::string, std::string>> headers = {}) const {
        const Task<HttpAnswer> answer = HttpClient::Send(
            {.Url = fmt::format("http://127.0.0.1:{}{}", page.Port(), path), .Headers = std::move(headers)});
        EXPECT_TRUE(NetFrames([&] { return answer.Done(); }));
        return answer.Result();
    }
    // Opens a raw connection, to send things that are not valid HTTP.
    int Connect() const {
        // Port and address go into the structure in network byte order, hence htons and htonl.
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(page.Port()))};
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return line;
    }
};

TEST_F(StatusPageTest, AnswersOnThreePaths) {
    // Before the first call of Show there is no state to tell, and the page says `booting`.
    EXPECT_EQ(Get("/status").Body, R"({"ok":true,"state":"booting"})");
    page.Show(state, {});
    // The query is ignored, so both requests give the same body. A trailing slash, however, makes
    // a different path, which is not found.
    EXPECT_EQ(Get("/").Body, Get("/status?now=1").Body);
    EXPECT_EQ(Get("/health?x=1").Body, R"({"ok":true,"service":"quorbel-gameserver"})");
    for (const char* path : {"/status/", "/nowhere", "/%0a"}) {
        EXPECT_EQ(Get(path).Status, 404) << path;
        EXPECT_EQ(Get(path).Body, R"({"ok":false,"reason":"not_found"})") << path;
    }
}

TEST_F(StatusPageTest, ShowsARoomsCodeOnlyToLocalRequests) {
    state.Room.ApplyReservation(JsonValue::Object{{"id", "m1"}, {"room", "ABCD12"}}, true, false, 8);
    page.Show(state, {});
    EXPECT_EQ((*Json::Parse(Get("/status").Body))["room"].Text(), "ABCD12");
    // The connection still comes from this machine, but the header says that a proxy passed on
    // somebody else's request. The code is then left empty, while the match id stays visible.
    const JsonValue shown = *Json::Parse(Get("/status", {{"X-Forwarded-For", "203.0.113.9"}}).Body);
    EXPECT_EQ(shown["room"].Text(), "");
    EXPECT_EQ(shown["match"].Text(), "m1");
}

TEST_F(StatusPageTest, RoundsTheCountdownUp) {
    // Builds the JSON directly, without a request, and reads the state anew on each call, so the
    // changes below show at once.
    const auto shown = [this] { return *Json::Parse(StatusPage::BuildStatusJson(state, {}, true)); };
    // Outside a countdown the value is -1, which keeps it apart from a countdown that has reached
    // 0.
    EXPECT_EQ(shown()["countdown"].Int(), -1);
    state.Phase = ServerPhase::Countdown;
    state.Countdown = 2.5f;
    EXPECT_EQ(shown()["countdown"].Int(), 3);
    // Starting is reported as `countdown` and Results as `playing`, so clients of the page see
    // fewer states than the server has.
    state.Phase = ServerPhase::Starting;
    state.Countdown = 0;
    EXPECT_EQ(shown()["countdown"].Int(), 0);
    EXPECT_EQ(shown()["state"].Text(), "countdown");
    state.Phase = ServerPhase::Results;
    EXPECT_EQ(shown()["state"].Text(), "playing");
}

// A hundred clients send one byte about every 50 ms, so none of them is ever quiet for long. A
// proper request must still be answered within 700 ms.
TEST_F(StatusPageTest, SlowClientsBlockNeitherOthersNorTheEnd) {
    std::vector<int> pests;
    for (int count = 0; count < 100; ++count) pests.push_back(Connect());
    std::jthread drip([&pests](const std::stop_token& end) { // each sends a request that never ends
        for (; !end.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(50)))
            for (const int pest : pests) send(pest, "a", 1, MSG_NOSIGNAL);
    });
    const auto asked = std::chrono::steady_clock::now();
    EXPECT_EQ(Get("/health").Status, 200);
    EXPECT_LT(std::chrono::steady_clock::now() - asked, std::chrono::milliseconds(700));
    page.Close(); // must not wait for these clients
    // The thread must be finished before the sockets are closed, or it could send to a descriptor
    // that has since been given to something else.
    drip.request_stop();
    drip.join();
    for (const int pest : pests) close(pest);
}

TEST_F(StatusPageTest, DisconnectsWhoSendsAnEndlessRequest) {
    const int pest = Connect();
    const std::string noise(100'000, 'a');
    constexpr std::size_t Most = 100'000'000; // more than the system itself buffers
    std::size_t sent = 0;
    // The loop ends when send fails with -1, which happens once the server has disconnected. The
    // -1 is counted as 0, since as an unsigned number it would make `sent` wrap around.
    for (ssize_t size = 0; sent < Most && size >= 0; sent += static_cast<std::size_t>(std::max<ssize_t>(size, 0)))
        size = send(pest, noise.data(), noise.size(), MSG_NOSIGNAL);
    EXPECT_LT(sent, Most);
    close(pest);
}
} // namespace
