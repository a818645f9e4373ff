#include "game/server/StatusPage.h"

#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "game/backend/rest/ApiJson.h"
#include "game/net/session/NetPeer.h"
#include "game/server/ServerState.h"

#include <cmath>
#include <fmt/format.h>
#include <httplib.h>
#include <stdexcept>
#include <thread>

#include <pthread.h>
#include <sys/socket.h>

namespace {
constexpr const char* EveryAddress = "0.0.0.0";
constexpr int Patience = 1; // seconds after which a client that sends nothing is disconnected
// Number of simultaneous connections; many, so that silent clients can't block others.
constexpr std::size_t MostVisitors = 64;

// Whether a request was made on this machine. Those forwarded by a proxy on this machine come from somebody else and
// don't count.
bool IsFromThisMachine(const httplib::Request& request) {
    if (request.has_header("X-Forwarded-For") || request.has_header("Forwarded")) return false;
    return request.remote_addr.starts_with("127.")
           || (!request.remote_addr.empty() && request.remote_addr == request.local_addr);
}
} // namespace

class StatusPage::Listener final : public httplib::Server {
public:
    Listener(const StatusPage& page, int port) {
        set_pre_routing_handler([&page](const httplib::Request& request, httplib::Response& response) {
            const bool isHealth = request.path == "/health",
                       isStatus = request.path == "/status" || request.path == "/";
            std::string text = R"({"ok":false,"reason":"not_found"})";
            if (isHealth) text = R"({"ok":true,"service":"quorbel-gameserver"})";
            if (isStatus) {
                const std::shared_ptr<const Texts> texts = page.texts.load(std::memory_order_acquire);
                text = IsFromThisMachine(request) ? texts->Own : texts->Others;
            }
            response.status = isHealth || isStatus ? 200 : 404;
            response.set_content(text, "application/json; charset=utf-8");
            return HandlerResponse::Handled;
        });
        new_task_queue = [] { return new httplib::ThreadPool(MostVisitors); };
        set_read_timeout(Patience);
        set_keep_alive_timeout(Patience);
        set_keep_alive_max_count(1);
        set_socket_options([](int socket) { // allows a port that was in use a moment ago, but not one that still is
            const int yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        if (!bind_to_port(EveryAddress, port)) throw std::runtime_error("the port can't be used");
        Port = port;
        thread = std::thread([this] { listen_after_bind(); });
        pthread_setname_np(thread.native_handle(), "QuorbelStatus");
        while (!is_running()) std::this_thread::yield();
    }
    ~Listener() override {
        stop();
        thread.join();
    }

    int Port;

private:
    std::thread thread;
};

StatusPage::StatusPage() {
    const std::string booting = R"({"ok":true,"state":"booting"})";
    texts = std::make_shared<const Texts>(Texts{booting, booting});
}
StatusPage::~StatusPage() = default;

void StatusPage::StartStatusListener(int port) {
    if (port == 0) return;
    try {
        listener = std::make_unique<Listener>(*this, port);
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("[Quorbel] Sunucu durum sayfası açılamadı (:{}): {}", port, error.what()));
    }
}

void StatusPage::Close() { listener.reset(); }
int StatusPage::Port() const { return listener ? listener->Port : 0; }

void StatusPage::Show(const ServerState& state, const std::vector<NetPeer>& players) {
    texts.store(std::make_shared<const Texts>(
                    Texts{BuildStatusJson(state, players, true), BuildStatusJson(state, players, false)}),
                std::memory_order_release);
}

std::string StatusPage::BuildStatusJson(const ServerState& state, const std::vector<NetPeer>& players, bool showsRoom) {
    const ServerConfig& config = state.Config;
    const auto& room = state.Room.Held();
    JsonValue::List names;
    for (const NetPeer& player : players) names.emplace_back(player.DisplayName());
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
