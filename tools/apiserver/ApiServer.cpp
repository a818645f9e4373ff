/*
 * Runs the server: it takes HTTP requests, spoils the answers that a test wants spoilt and passes
 * the rest to the router. Requests under /api/ go through Answer, which asks NextFault whether to
 * fail and calls Do for the real work. All others go to Control, which sets up faults from outside
 * the process. The methods of ApiServer reach the same world and faults directly. One mutex guards
 * this shared state; it is held while a handler runs, but not while a fault makes a request wait.
 */
#include "tools/apiserver/ApiServer.h"

#include "engine/base/Log.h"
#include "tools/apiserver/HttpListener.h"
#include "tools/apiserver/World.h"

#include <algorithm>
#include <deque>
#include <fmt/format.h>
#include <mutex>

using namespace Served;

namespace {
constexpr std::size_t MostRequests = 10'000; // number of received requests to remember
constexpr double Forever = 1e6;              // seconds
constexpr int TooDeep = 10'000;              // levels of JSON

// The names that POST /faults accepts as "kind". A trouble without an entry here can only be set
// up through ApiServer::Fail.
constexpr std::pair<std::string_view, ApiTrouble> Troubles[] = {
    {"late", ApiTrouble::Late},
    {"status", ApiTrouble::Status},
    {"silence", ApiTrouble::Silence},
    {"cut", ApiTrouble::Cut},
    {"cutamid", ApiTrouble::CutAmid},
    {"webpage", ApiTrouble::WebPage},
    {"brokenjson", ApiTrouble::BrokenJson},
    {"endlessjson", ApiTrouble::EndlessJson},
    {"deepjson", ApiTrouble::DeepJson},
};

// The pattern must cover the whole text, so "/api" does not match "/api/save". A star first tries
// to stand for nothing, then takes one more character at a time: for "a*c" and "abc", "c" fails
// against "bc", the star takes the b, and "c" matches "c".
bool Matches(std::string_view pattern, std::string_view text) {
    if (pattern.empty()) return text.empty();
    if (pattern[0] != '*') return !text.empty() && text[0] == pattern[0] && Matches(pattern.substr(1), text.substr(1));
    return Matches(pattern.substr(1), text) || (!text.empty() && Matches(pattern, text.substr(1)));
}

// A space in the pattern means that it names a verb too: "/api/save" fits GET and PUT, "PUT
// /api/save" only PUT. The query after "?" is ignored.
bool IsAbout(std::string_view where, std::string_view verb, std::string_view target) {
    const std::string_view path = target.substr(0, target.find('?'));
    return Matches(where, where.find(' ') == std::string_view::npos ? path : fmt::format("{} {}", verb, path));
}

// Fields that are left out keep the defaults of ApiFault. An unknown kind throws before the caller
// has stored anything.
ApiFault ReadFault(const JsonValue& told) {
    ApiFault fault;
    fault.Where = told["where"].Text(fault.Where);
    fault.Status = told["status"].Int(fault.Status);
    fault.Delay = told["delay"].Number();
    fault.Count = told["count"].Int(fault.Count);
    fault.Acts = told["acts"].Bool();
    const std::string kind = told["kind"].Text("status");
    const auto known = std::ranges::find(Troubles, kind, &std::pair<std::string_view, ApiTrouble>::first);
    if (known == std::end(Troubles)) throw Refusal{400, "unknown_kind"};
    fault.Kind = known->second;
    return fault;
}

// Makes the answers that need no real result. Silence and Cut share the default case, which sends
// nothing; Late and CutAmid are handled in Answer.
HttpAnswer Spoilt(const ApiFault& fault) {
    using Ending = HttpAnswer::Ending;
    const std::string deep(TooDeep, '[');
    switch (fault.Kind) {
    case ApiTrouble::Status:
        return {fault.Status, "application/json", R"({"ok":false,"reason":"on_demand"})"};
    case ApiTrouble::WebPage:
        return {200, "text/html", "<!doctype html><title>Welcome</title><p>Please sign in to use this network.</p>"};
    case ApiTrouble::BrokenJson:
        return {200, "application/json", R"({"ok":true,"account":{"id":)"};
    case ApiTrouble::EndlessJson:
        return {200, "application/json", std::string(1 << 16, '['), Ending::Endless};
    case ApiTrouble::DeepJson:
        // Each opening bracket has its closing one, so this is valid JSON and tests only the
        // depth. Doubled braces are single ones in the output.
        return {200, "application/json", fmt::format(R"({{"ok":true,"deep":{}{}}})", deep, std::string(TooDeep, ']'))};
    default:
        return {200, "", "", Ending::Unsent};
    }
}
} // namespace

class ApiServer::Core {
public:
    explicit Core(ApiServerSettings settings) : world(std::move(settings)) {
        world.AddRoutes(router);
        // Requests can arrive as soon as the listener exists, so the routes must be added before.
        listener.emplace(world.Settings.Port, [this](const HttpRequest& request, const HttpListener::Pause& pause) {
            // Control requests meet no faults and are not recorded. A test can therefore still
            // clear a fault whose pattern is "*".
            return request.Target.starts_with("/api/") ? Answer(request, pause) : Control(request);
        });
    }

private:
    friend class ApiServer;

    HttpAnswer Answer(const HttpRequest& request, const HttpListener::Pause& pause);
    HttpAnswer Do(const HttpRequest& request);
    HttpAnswer Control(const HttpRequest& request); // lets other programs set up faults
    std::optional<ApiFault> NextFault(const HttpRequest& request);

    // Mutable so that the const method Received can lock it.
    mutable std::mutex lock; // guards everything below except the listener
    World world;
    Router router;
    std::vector<ApiFault> faults;
    std::deque<ApiRequest> received;

    std::optional<HttpListener> listener; // last member: starts after and stops before the rest
};

// Acts decides when the request takes effect: before the delay if set. Otherwise Late and CutAmid
// carry it out after the delay, and the other kinds not at all.
HttpAnswer ApiServer::Core::Answer(const HttpRequest& request, const HttpListener::Pause& pause) {
    const std::optional<ApiFault> fault = NextFault(request);
    if (!fault) return Do(request);
    const bool done = fault->Acts;
    HttpAnswer answer;
    if (done) answer = Do(request);
    // The lock is not held here, so other requests are answered in the meantime.
    pause(fault->Delay);
    switch (fault->Kind) {
    case ApiTrouble::Late:
    case ApiTrouble::CutAmid:
        if (!done) answer = Do(request);
        if (fault->Kind == ApiTrouble::CutAmid) answer.End = HttpAnswer::Ending::Half;
        return answer;
    case ApiTrouble::Silence:
        // About eleven and a half days, far longer than any client waits.
        pause(Forever);
        [[fallthrough]];
    default:
        // Drops the real answer if there was one: the change has been made, but the client does
        // not learn of it.
        return Spoilt(*fault);
    }
}

std::optional<ApiFault> ApiServer::Core::NextFault(const HttpRequest& request) {
    const std::lock_guard hold(lock);
    // Recorded before anything can go wrong, so Received also lists requests that were spoilt.
    received.push_back({request.Verb, request.Target, request.Body, request.Headers});
    if (received.size() > MostRequests) received.pop_front();
    // If several faults fit, the one set up first is used until its count runs out.
    const auto fault = std::ranges::find_if(
        faults, [&](const ApiFault& one) { return IsAbout(one.Where, request.Verb, request.Target); });
    if (fault == faults.end()) return std::nullopt;
    // A copy, because the next line may erase the original and Heal may clear the list while the
    // request waits.
    ApiFault found = *fault;
    // A count of 2 spoils two answers: it drops to 1, then to 0 and the fault goes. A count of 0
    // fails the first test and stays.
    if (fault->Count > 0 && --fault->Count == 0) faults.erase(fault);
    return found;
}

HttpAnswer ApiServer::Core::Do(const HttpRequest& request) {
    constexpr std::string_view Scheme = "Bearer ";
    const auto header = [&](const char* name) {
        const auto found = request.Headers.find(name);
        return found == request.Headers.end() ? std::string() : found->second;
    };
    const std::string authorization = header("authorization");
    Call call{.Verb = request.Verb, .Path = request.Target, .IfMatch = header("if-match")};
    if (authorization.starts_with(Scheme)) call.Bearer = authorization.substr(Scheme.size());
    Served::Answer answer{400, JsonValue::Object{{"ok", false}, {"reason", "unreadable_body"}}};
    // An empty body is fine, since many requests have none. Only text that is not JSON keeps the
    // 400 set above. Parsing needs no lock.
    Result<JsonValue> body = request.Body.empty() ? JsonValue() : Json::Parse(request.Body);
    if (body) {
        call.Body = std::move(*body);
        const std::lock_guard hold(lock);
        answer = router.Ask(std::move(call));
    }
    if (answer.Status >= 400)
        Log::Info(fmt::format("[ApiServer] {} {}: {} {}", request.Verb, request.Target, answer.Status,
                              answer.Body["reason"].Text()));
    return {answer.Status, "application/json", Json::Write(answer.Body)};
}

HttpAnswer ApiServer::Core::Control(const HttpRequest& request) {
    const std::lock_guard hold(lock);
    // Built anew for each request, so its handlers can refer to local variables and run under the
    // lock taken above.
    Router control;
    control.On("POST /faults", [&](const Call& call) {
        faults.push_back(ReadFault(call.Body));
        return JsonValue::Object();
    });
    control.On("DELETE /faults", [&](const Call&) {
        faults.clear();
        return JsonValue::Object();
    });
    control.On("GET /requests", [&](const Call&) {
        JsonValue::List lines; // leaves out the bodies, which contain passwords
        for (const ApiRequest& one : received) lines.emplace_back(fmt::format("{} {}", one.Verb, one.Path));
        return JsonValue::Object{{"requests", std::move(lines)}};
    });
    const Result<JsonValue> body = Json::Parse(request.Body);
    // Requests without a readable body, such as GET and DELETE, are passed on with an empty value.
    const Served::Answer answer =
        control.Ask({.Verb = request.Verb, .Path = request.Target, .Body = body ? *body : JsonValue()});
    return {answer.Status, "application/json", Json::Write(answer.Body)};
}

ApiServer::ApiServer(ApiServerSettings settings) : core(std::make_unique<Core>(std::move(settings))) {}
// Defined here because the unique_ptr can only destroy Core where the class is complete.
ApiServer::~ApiServer() = default;

// Asks the listener for the port, as the one in the settings may be 0.
std::string ApiServer::Address() const { return fmt::format("http://127.0.0.1:{}", core->listener->Port()); }

// Added at the end, so earlier faults for the same requests come first.
void ApiServer::Fail(ApiFault fault) {
    const std::lock_guard hold(core->lock);
    core->faults.push_back(std::move(fault));
}

void ApiServer::Heal() {
    const std::lock_guard hold(core->lock);
    core->faults.clear();
}

// Returns copies, oldest first, as the list may change once the lock is released. Calls through
// Ask are not among them.
std::vector<ApiRequest> ApiServer::Received(std::string_view where) const {
    const std::lock_guard hold(core->lock);
    std::vector<ApiRequest> found;
    std::ranges::copy_if(core->received, std::back_inserter(found),
                         [&](const ApiRequest& one) { return IsAbout(where, one.Verb, one.Path); });
    return found;
}

ApiAnswer ApiServer::Ask(std::string_view verb, std::string_view path, JsonValue body, std::string_view bearer,
                         std::string_view ifMatch) {
    // The mutex is not recursive, so a handler that runs in the router must not call this.
    const std::lock_guard hold(core->lock);
    Served::Answer answer = core->router.Ask({.Verb = std::string(verb),
                                              .Path = std::string(path),
                                              .Bearer = std::string(bearer),
                                              .IfMatch = std::string(ifMatch),
                                              .Body = std::move(body)});
    return {answer.Status, std::move(answer.Body)};
}

void ApiServer::PassTime(double seconds) {
    const std::lock_guard hold(core->lock);
    core->world.PassTime(seconds);
}

void ApiServer::Configure(std::string_view key, JsonValue value) {
    const std::lock_guard hold(core->lock);
    core->world.Reports.Configure(key, std::move(value));
}
