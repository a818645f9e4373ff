#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

struct NetPeer;
struct ServerState;

// A small web page with a game server's state, for its operators and load balancers: /status and /health.
//     curl http://play.example:7778/status
class StatusPage {
public:
    StatusPage();
    ~StatusPage();

    // Opens the status page on all of the machine's addresses; a failure is only logged.
    void StartStatusListener(int port);
    void Close();
    int Port() const; // port of the status page, 0 while it is closed

    void Show(const ServerState& state, const std::vector<NetPeer>& players);
    // Builds the text for /status. The room's code is shown only to requests from the same machine, because anybody who
    // knows it can join the room.
    static std::string BuildStatusJson(const ServerState& state, const std::vector<NetPeer>& players, bool showsRoom);

private:
    struct Texts {
        std::string Own, Others;
    };
    class Listener;

    // The answers of the status page. They are replaced as a whole, and are the only data that the listener's thread
    // reads.
    std::atomic<std::shared_ptr<const Texts>> texts;
    std::unique_ptr<Listener> listener;
};
