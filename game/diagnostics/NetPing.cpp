/*
 * Measures response times in two ways, which both end in Report(), where the samples become a
 * summary for Analytics. For the backend, Tick() waits until IsTimeForApi() agrees and then starts
 * MeasureApiAsync(), which times HTTP requests. For a match, MatchStarted() fills state.Match,
 * Tick() adds up to one sample a second from the session's round trip time, and MatchEnded()
 * reports and clears them.
 */
#include "game/diagnostics/NetPing.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/DeviceLocale.h"
#include "engine/base/Log.h"
#include "engine/base/Parse.h"
#include "engine/base/Statics.h"
#include "engine/base/Unicode.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Reachability.h"
#include "game/backend/rest/ApiClient.h"
#include "game/diagnostics/Analytics.h"
#include "game/net/MessageNames.h"
#include "game/net/NetCodec.h"
#include "game/net/session/NetSession.h"

#include <algorithm>
#include <fmt/format.h>
#include <memory>
#include <numeric>
#include <optional>
#include <utility>

namespace {
// At least 3 of the 5 counted requests must succeed. Sample() sends a sixth one, which is not
// counted.
constexpr std::size_t ApiSamples = 5, MinSamples = 3;
// Counts only the attempts that Tick() starts, not direct calls of MeasureApiAsync().
constexpr int MostApiAttempts = 2;
// Delays and timeout when measuring response times, in seconds.
constexpr float ApiDelay = 20, RetryDelay = 120, Spacing = 0.25f, RequestTimeout = 5;
constexpr double Milliseconds = 1000;

constexpr float MatchSpacing = 1; // seconds between two measurements in a match
// Number of measurements at the start of a match that are not counted, because they are slower.
constexpr int FirstProbes = 2;
// At one measurement per second, 1200 samples cover 20 minutes. After that the probes continue,
// but nothing more is stored.
constexpr std::size_t MinMatchSamples = 5, MaxMatchSamples = 1200;

struct MatchLatency {
    std::string Server, Network;
    float SinceProbe = 0;
    int Probes = 0;
    std::vector<double> Samples; // measured response times in milliseconds
};

struct State {
    bool IsOff = false;
    bool IsApiDone = false, IsApiRunning = false;
    int ApiAttempts = 0;
    float ApiWait = 0;
    std::string Summary, Transport;
    std::optional<MatchLatency> Match; // response times of the game server; only set during a match
} state;

const Statics::Entry reset{&NetPing::ResetStatics};

// Expects a result of ServerIdOf(), which is in lower case and has no scheme in front.
bool IsOnThisMachine(std::string_view server) { return server.starts_with("127.") || server.starts_with("localhost"); }

void Tell(std::string_view message) {
    if (CommandLine::Has("-analyticsdebug")) Log::Info(fmt::format("[Quorbel.NetPing] {}", message));
}

// When the response time is taken: as soon as the answer arrives on the network thread, or in the next frame.
enum class Stopwatch { OnArrival, InFrame };

// Sends several requests to a server. Returns the response time of each answer in milliseconds.
Task<std::vector<double>> Sample(std::string url, Stopwatch stopwatch) {
    std::vector<double> samples;
    for (std::size_t number = 0; number <= ApiSamples; ++number) {
        // Shared, because the request is moved into Send() together with its callback, while this
        // coroutine still has to read the time.
        const auto arrival = std::make_shared<double>(0);
        HttpRequest request{.Url = url, .Timeout = RequestTimeout};
        request.Headers.emplace_back("X-Quorbel-Version", Device::Facts().Version);
        request.Digest = [arrival](std::string_view) { *arrival = Clock::RealTime(); };
        const double departure = Clock::RealTime();
        const HttpAnswer answer = co_await HttpClient::Send(std::move(request));
        const double end = stopwatch == Stopwatch::OnArrival ? *arrival : Clock::RealTime();
        const bool isGood = answer.Error.empty() && answer.Status >= 200 && answer.Status < 300;
        // If even the first request fails, give up with no samples instead of sending five more. A
        // later failure only leaves out its own sample.
        if (number == 0 && !isGood) break;
        // The first request opens the connection and is not counted.
        if (number > 0 && isGood) samples.push_back((end - departure) * Milliseconds);
        // No pause after the last request: six requests have five pauses, 1.25 seconds in all.
        if (number < ApiSamples) co_await RealSeconds(Spacing);
    }
    co_return samples;
}

void Report(std::string_view target, std::string server, std::vector<double> samples, std::string_view transport,
            std::string network) {
    // Quantile() needs ascending order. The callers pass at least 3 or 5 samples, so the average
    // below never divides by zero.
    std::ranges::sort(samples);
    const LatencySummary summary{.Target = target,
                                 .Server = std::move(server),
                                 .Median = NetPing::Quantile(samples, 0.5),
                                 .Average = std::accumulate(samples.begin(), samples.end(), 0.0)
                                            / static_cast<double>(samples.size()),
                                 .P95 = NetPing::Quantile(samples, 0.95),
                                 .Samples = static_cast<int>(samples.size()),
                                 .Transport = transport,
                                 .Network = std::move(network)};
    // Read the network from the summary here: the parameter has been moved from.
    state.Summary = fmt::format("{} {:.0f} ms (p95 {:.0f}, {}, {} samples, {})", target, summary.Median, summary.P95,
                                transport, summary.Samples, summary.Network);
    Analytics::RecordPing(summary);
}

bool IsTimeForApi() {
    if (state.IsApiDone || state.IsApiRunning || state.ApiAttempts >= MostApiAttempts) return false;
    // The first attempt comes after 20 seconds, the second 120 seconds after the first has ended.
    // The wait goes on during a session or without a connection, so an attempt that is overdue
    // starts as soon as the other conditions hold.
    return state.ApiWait >= (state.ApiAttempts == 0 ? ApiDelay : RetryDelay) && ApiClient::Reachable()
           && !NetSession::IsActive() && NetPing::NetworkType() != "unknown";
}

void SampleMatch(MatchLatency& match, float seconds) {
    if (!NetSession::IsClient()) return;
    match.SinceProbe += seconds;
    if (match.SinceProbe < MatchSpacing) return;
    // Start again from zero instead of subtracting the spacing, so that a long frame is not
    // followed by a burst of probes.
    match.SinceProbe = 0;
    // This is the session's current value, read before the probe below is sent. Probes 0 and 1
    // give no sample, so the third one is the first that counts. A value of 0 or less is not a
    // measurement and is left out.
    const int roundTrip = NetSession::LocalRttMs();
    if (match.Probes >= FirstProbes && roundTrip > 0 && match.Samples.size() < MaxMatchSamples)
        match.Samples.push_back(roundTrip);
    NetWriter probe(1); // an empty message, ignored by the server: steady traffic makes the measurement reliable
    probe.WriteByte(match.Probes++);
    NetSession::SendToHost(NetProtocol::RttProbe, probe, NetDelivery::Reliable);
}

// True if the host is a dedicated server, which is no player itself.
bool IsOnGameServer() { return NetSession::IsClient() && std::ranges::none_of(NetSession::Peers(), &NetPeer::IsHost); }
} // namespace

void NetPing::Start() { state.IsOff = CommandLine::Has("-nonetping"); }

void NetPing::Tick(float seconds) {
    if (state.IsOff || NetSession::IsDedicated() || !Analytics::Enabled()) return;
    if (state.Match) SampleMatch(*state.Match, seconds);
    // The wait stands still during a measurement, so that RetryDelay counts from its end.
    if (!state.IsApiRunning) state.ApiWait += seconds;
    if (!IsTimeForApi()) return;
    // Counted before the start, so that a failed measurement uses up an attempt, too.
    ++state.ApiAttempts;
    state.ApiWait = 0;
    MeasureApiAsync().Detach();
}

Task<bool> NetPing::MeasureApiAsync() {
    if (state.IsApiRunning || state.IsOff || !ApiClient::Enabled()) co_return false;
    // Set before the first co_await, so that a second call during the measurement returns false.
    state.IsApiRunning = true;
    const std::string url = ApiClient::Url("/api/ping"), server = ServerIdOf(ApiClient::BaseUrl());
    // Taken before the requests, so that the report names the network on which they started.
    const std::string network = NetworkType();
    std::string_view transport = "https";
    std::vector<double> samples = co_await Sample(url, Stopwatch::OnArrival);
    if (samples.size() < MinSamples) {
        Tell("Yeterli yanıt gelmedi, bir kez daha deneniyor.");
        // The second round takes its times in the frame, which includes the wait for that frame.
        // The different name keeps the two kinds of measurement apart in the reports.
        transport = "https-uwr";
        // Replaces the few samples of the first round, because times taken in different ways must
        // not be mixed.
        samples = co_await Sample(url, Stopwatch::InFrame);
    }
    state.IsApiRunning = false;
    if (samples.size() < MinSamples) co_return false;
    // Set only after a success. It stops further attempts by Tick(), but a direct call can still
    // measure again.
    state.IsApiDone = true;
    state.Transport = transport;
    Report("api", server, std::move(samples), transport, network);
    Tell(state.Summary);
    co_return true;
}

void NetPing::MatchStarted() {
    // Drops the samples of an earlier match for which MatchEnded() was not called.
    state.Match.reset();
    // Server and network are noted now, so that MatchEnded() does not depend on a session that is
    // still connected.
    if (!state.IsOff && Analytics::Enabled() && IsOnGameServer())
        state.Match = {.Server = ServerIdOf(NetSession::RemoteAddress()), .Network = NetworkType()};
}

void NetPing::MatchEnded() {
    // Clears the match even if it is too short to report, so that Tick() stops sampling and a
    // second call does nothing. Consent is checked again below, because it may have changed during
    // the match.
    const std::optional<MatchLatency> match = std::exchange(state.Match, std::nullopt);
    if (match && match->Samples.size() >= MinMatchSamples && Analytics::Enabled())
        Report("gs", match->Server, match->Samples, "udp", match->Network);
}

std::string NetPing::LastSummary() { return state.Summary; }
std::string NetPing::LastTransport() { return state.Transport; }

std::string NetPing::DeviceTimeZone() {
    constexpr std::size_t longest = 64;
    const std::string zone = DeviceLocale::TimeZone();
    const std::size_t slash = zone.find('/');
    // A time zone such as "UTC" does not tell where the player is.
    const bool tellsPlace = slash != std::string::npos && slash > 0 && zone.size() <= longest;
    return tellsPlace ? zone : std::string();
}

std::string NetPing::DeviceRegion() {
    const std::string region = Unicode::ToUpper(DeviceLocale::Region());
    // Two letters are required, so a numeric region such as "419" gives an empty text.
    const bool isCode = region.size() == 2 && std::ranges::all_of(region, [](char c) { return c >= 'A' && c <= 'Z'; });
    // The invariant culture's code "IV" means that no country is set.
    return isCode && region != "IV" ? region : std::string();
}

// Returns a percentile of the samples. Interpolates between the two nearest ones.
double NetPing::Quantile(const std::vector<double>& sorted, double share) {
    // Must come first: for an empty list, size() - 1 would wrap around to a huge number.
    if (sorted.empty()) return 0;
    // For the samples 40, 44, 48, 52 and 62, a share of 0.95 gives place 3.8, so the result is 52
    // + 10 * 0.8 = 60. With a share of 1, `below` is already the last index, and the limit on
    // `above` keeps it inside the list.
    const double place = std::clamp(share, 0.0, 1.0) * static_cast<double>(sorted.size() - 1);
    const auto below = static_cast<std::size_t>(place);
    const std::size_t above = std::min(below + 1, sorted.size() - 1);
    return sorted[below] + (sorted[above] - sorted[below]) * (place - static_cast<double>(below));
}

std::string NetPing::ServerIdOf(std::string_view address) {
    constexpr std::size_t longest = 64;
    std::string id = Unicode::ToLower(Unicode::Trim(address));
    if (const std::size_t mark = id.find("://"); mark != std::string::npos) {
        const std::string scheme = id.substr(0, mark);
        id = id.substr(mark + 3);
        // Cut off the path and the query before looking for '@' and ':', which may occur in them
        // as well.
        id = id.substr(0, id.find_first_of("/?#"));
        // Without an '@', rfind() returns npos, and npos + 1 is 0, so the whole text is kept.
        id = id.substr(id.rfind('@') + 1); // remove a user name and password from the address
        if (const std::size_t colon = id.rfind(':'); colon != std::string::npos) {
            const std::string port = id.substr(colon + 1);
            if (!Parse::Int(port)) return "-";
            // Drop the scheme's usual port, so that a server has one name: with https,
            // "api.example:443" becomes "api.example", but "api.example:8080" stays.
            if (port == (scheme == "https" ? "443" : "80")) id.resize(colon);
        }
    }
    // An address without a scheme has skipped the steps above. If it contains a path or a user
    // name, the '/' or '@' makes the result "-".
    const bool isPlain = id.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789.-:") == std::string::npos;
    return isPlain && !id.empty() && id.size() <= longest ? id : "-";
}

// The result "unknown" also holds back the backend measurement, see IsTimeForApi().
std::string NetPing::NetworkType() {
    const std::string local = Device::Facts().IsMobile ? "wifi" : "lan";
    // If the server runs on this device, the network type doesn't matter.
    if (IsOnThisMachine(ServerIdOf(ApiClient::BaseUrl()))) return local;
    switch (Network::Reach()) {
    case Reachability::Carrier:
        return "cellular";
    case Reachability::LocalNetwork:
        return local;
    case Reachability::None:
        break;
    }
    return "unknown";
}

void NetPing::ResetStatics() { state = State(); }
