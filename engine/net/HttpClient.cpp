#include "engine/net/HttpClient.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Statics.h"
#include "engine/net/HttpExchange.h"

#include <algorithm>
#include <chrono>
#include <mutex>
#include <thread>
#include <unordered_map>

namespace {
using Steady = std::chrono::steady_clock;

constexpr int IdleMilliseconds = 60'000; // longest sleep of the network thread; a new request wakes it at once

// The requests that wait for an answer. Used on the main thread only.
struct State {
    std::unordered_map<int, TaskSource<HttpAnswer>> Waiting;
    HttpClient::Responder Responder;
} state;
int lastNumber = 0; // number of the latest request; never reset, so that an old answer can't match a new request

void Deliver(int number, HttpAnswer answer) {
    const auto found = state.Waiting.find(number);
    if (found == state.Waiting.end()) return;
    TaskSource<HttpAnswer> source = std::move(found->second);
    state.Waiting.erase(found);
    source.Complete(std::move(answer));
}

// The network thread that sends the requests. It starts with the first one.
class Courier {
public:
    ~Courier() { Stop(0); }

    void Take(int number, HttpRequest request) {
        const std::lock_guard guard(lock);
        arrivals.emplace_back(number, std::move(request));
        if (!thread.joinable()) thread = std::thread([this] { Run(); });
        Wake();
    }

    void Stop(float seconds) {
        if (!thread.joinable()) return;
        {
            const std::lock_guard guard(lock);
            deadline = Steady::now() + std::chrono::milliseconds(static_cast<int>(seconds * 1000));
            Wake();
        }
        thread.join();
        thread = {};
        arrivals.clear();
        deadline.reset();
    }

private:
    void Wake() const {
        if (multi) curl_multi_wakeup(multi); // without a handle, the network thread is not asleep
    }

    void Run() {
        // Prepares the library on the network thread, because this takes two milliseconds, too long for a frame.
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        if (ready != CURLE_OK) Log::Error("[Http] the library does not start");
        CURLM* const own = curl_multi_init();
        SetMulti(own);
        while (true) {
            const std::optional<Steady::time_point> end = Welcome();
            int running = 0;
            curl_multi_perform(own, &running);
            ReturnDone();
            if (end && (Steady::now() >= *end || std::ranges::all_of(underWay, &HttpExchange::OnlyAsks, Of))) break;
            curl_multi_poll(own, nullptr, 0, end ? 10 : IdleMilliseconds, nullptr);
        }
        for (const auto& exchange : underWay) curl_multi_remove_handle(own, exchange->Handle());
        underWay.clear();
        SetMulti(nullptr);
        curl_multi_cleanup(own);
    }

    void SetMulti(CURLM* current) {
        const std::lock_guard guard(lock);
        multi = current;
    }

    static const HttpExchange& Of(const std::unique_ptr<HttpExchange>& exchange) { return *exchange; }

    // Starts the requests that have arrived. Returns the time by which all must be done, if the program is ending.
    std::optional<Steady::time_point> Welcome() {
        std::vector<std::pair<int, HttpRequest>> fresh;
        std::optional<Steady::time_point> end;
        {
            const std::lock_guard guard(lock);
            std::swap(fresh, arrivals);
            end = deadline;
        }
        for (auto& [number, request] : fresh) {
            underWay.push_back(std::make_unique<HttpExchange>(number, std::move(request)));
            curl_multi_add_handle(multi, underWay.back()->Handle());
        }
        return end;
    }

    void ReturnDone() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            // Read the result first: the message is freed with its handle.
            const CURLcode outcome = message->data.result;
            CURL* const handle = message->easy_handle;
            const auto done = std::ranges::find(underWay, handle, [](const auto& one) { return one->Handle(); });
            MainThread::Post([number = (*done)->Number, answer = (*done)->Finish(outcome)]() mutable {
                Deliver(number, std::move(answer));
            });
            curl_multi_remove_handle(multi, handle);
            underWay.erase(done);
        }
    }

    std::thread thread;
    std::vector<std::unique_ptr<HttpExchange>> underWay; // the requests in progress; used by the network thread only
    std::mutex lock;                                     // protects the members below
    // The library's handle for all requests; changed by the network thread only.
    CURLM* multi = nullptr;
    std::vector<std::pair<int, HttpRequest>> arrivals;
    std::optional<Steady::time_point> deadline; // when all requests must be done; set when the program is ending
};

// The network thread. It is created by the first request, after everything that it uses, and so destroyed before all
// that.
Courier& TheCourier() {
    static Courier courier;
    return courier;
}

Task<HttpAnswer> Respond(HttpClient::Responder responder, HttpRequest request) {
    const auto digest = request.Digest;
    HttpAnswer answer = co_await responder(std::move(request));
    if (digest) digest(answer.Body);
    co_return answer;
}

const Statics::Entry reset{&HttpClient::ResetStatics};
} // namespace

Task<HttpAnswer> HttpClient::Send(HttpRequest request) {
    if (state.Responder) return Respond(state.Responder, std::move(request));
    TaskSource<HttpAnswer> source;
    state.Waiting.emplace(++lastNumber, source);
    TheCourier().Take(lastNumber, std::move(request));
    return source.Answer();
}

int HttpClient::UnderWay() { return static_cast<int>(state.Waiting.size()); }

void HttpClient::Finish(float seconds) {
    if (lastNumber > 0) TheCourier().Stop(seconds);
}

void HttpClient::AnswerWith(Responder responder) { state.Responder = std::move(responder); }

void HttpClient::ResetStatics() {
    Finish(0);
    state = State();
}
