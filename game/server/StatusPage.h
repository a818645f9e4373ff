#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

struct NetPeer;
struct ServerState;

// What a game server's operators and load balancers see of it in a browser: /status and /health.
//     curl http://play.example:7778/status
class StatusPage {
public:
    StatusPage();
    ~StatusPage();

    void StartStatusListener(int port); // on every address of this machine; without one it is told in the log
    void Close();
    int Port() const; // 0 while closed

    void Show(const ServerState& state, const std::vector<NetPeer>& players);
    // A room's code is the key to its door: only whoever asks from the server's own machine sees it.
    static std::string BuildStatusJson(const ServerState& state, const std::vector<NetPeer>& players, bool showsRoom);

private:
    struct Texts {
        std::string Own, Others;
    };
    class Listener;

    std::atomic<std::shared_ptr<const Texts>> texts; // replaced whole; the listener's thread reads nothing else
    std::unique_ptr<Listener> listener;
};
