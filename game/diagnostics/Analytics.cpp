/*
 * Counts game events for players who agreed and uploads the totals about once a minute. Game code
 * and the listeners set up by Start go through Track, which adds to the counts in `state`; Tick
 * later moves them into a letter for the server. If an upload fails, its counts are merged back,
 * unless consent was withdrawn in the meantime. Start must come first, because nothing is counted
 * before it. Event details stay in the log, and only names, totals and ping figures are sent.
 */
#include "game/diagnostics/Analytics.h"

#include "engine/app/Device.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "game/backend/rest/ApiJson.h"
#include "game/diagnostics/Counts.h"
#include "game/diagnostics/CrashReporter.h"
#include "game/diagnostics/NetPing.h"
#include "game/diagnostics/Performance.h"
#include "game/diagnostics/Upload.h"
#include "game/online/OnlineServices.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Holds everything that changes while analytics runs, so that ResetStatics can clear it with one
// assignment.
struct State {
    bool IsStarted = false, IsOff = false, IsTalkative = false;
    // Counts that are in no upload at the moment. SendCounts takes them out and puts them back if
    // the server does not accept them.
    Counts Untold;
    // Raised before the request and lowered after it. The first keeps FlushNowAsync from starting
    // a second upload, the second lets PendingPings include reports that are on their way.
    int UploadsUnderWay = 0, PingsUnderWay = 0;
    int Withdrawals = 0; // how often the player withdrew consent: counts from before are never sent again
    double Begun = 0;    // when analytics started, in seconds since the program started
    float SinceUpload = 0;
    int Events = 0;
    std::string PingReply;
} state;

const Statics::Entry reset{&Analytics::ResetStatics};

void Tell(std::string_view message) { Log::Info(fmt::format("[Quorbel.Analytics] {}", message)); }

// Gives one piece of a log line with a space in front, such as " level=5" or " online=true".
std::string TextOf(const Analytics::Detail& detail) {
    return std::visit([&](const auto& value) { return fmt::format(" {}={}", detail.first, value); }, detail.second);
}

std::string_view OrDash(std::string_view text) { return text.empty() ? "-" : text; }
// 23.46 becomes 234.6, then 235, then 23.5.
double ToTenths(double number) { return std::nearbyint(number * 10) / 10; }

// The tier's value is the index, so the names must keep the order of the enum.
std::string_view TierName() {
    constexpr std::string_view names[] = {"low", "medium", "high"};
    return names[static_cast<std::size_t>(Performance::Tier())];
}

// Clearing alone would not be enough: an upload under way holds its own copy of the counts, and
// the raised number keeps it from putting them back after a failure.
void Forget() {
    state.Untold = {};
    ++state.Withdrawals;
}

// Must run only once, since each further call would add the listeners again and count these events
// twice.
void ListenToGame() {
    PlayerLevel::Changed.Add([](int before, int after) {
        // `before` and `after` are turned into levels first, so a gain within one level is not an
        // event, and a jump from level 3 to 5 is one event with level 5.
        const int level = PlayerLevel::LevelOf(after);
        if (level > PlayerLevel::LevelOf(before)) Analytics::Track("level_up", {{"level", level}});
    });
    Achievements::Reached.Add([](const AchievementDef& achievement, int tier) {
        Analytics::Track("achievement", {{"id", achievement.Id}, {"tier", tier}});
    });
    Loc::LanguageChanged.Add([] { Analytics::Track("language", {{"lang", Loc::CurrentCode()}}); });
    Performance::Changed.Add(
        [] { Analytics::Track("quality", {{"setting", Performance::Setting()}, {"tier", TierName()}}); });
}

// Writes the request body: player hash, platform, version and one entry with name and count for
// each event. The time zone and region are added only together with pings.
std::string Letter(const Counts& counts) {
    JsonValue::List events;
    for (const auto& [event, times] : counts.Events)
        events.emplace_back(JsonValue::Object{{"name", event}, {"count", times}});
    JsonValue letter = JsonValue::Object{{"player", Privacy::PlayerHash()},
                                         {"platform", Device::Facts().Platform},
                                         {"version", Device::Facts().Version},
                                         {"events", std::move(events)}};
    if (counts.Pings.empty()) return ApiJson::Write(letter);
    letter.Set("pings", JsonValue::List(counts.Pings.begin(), counts.Pings.end()));
    JsonValue::Object place;
    // An unknown time zone or region is left out, so "geo" may be an empty object.
    if (const std::string zone = NetPing::DeviceTimeZone(); !zone.empty()) place.emplace_back("tz", zone);
    if (const std::string region = NetPing::DeviceRegion(); !region.empty()) place.emplace_back("locale", region);
    letter.Set("geo", std::move(place));
    return ApiJson::Write(letter);
}

void ReadReply(const JsonValue& reply) {
    const JsonValue& pings = ApiJson::Object(reply, "pings");
    // An answer without a "pings" object leaves the last ping reply as it was.
    if (!pings.IsObject()) return;
    state.PingReply = fmt::format("accepted {}, rejected {}, {} / {}", ApiJson::Int(pings, "accepted"),
                                  ApiJson::Int(pings, "rejected"), ApiJson::String(pings, "country"),
                                  ApiJson::String(pings, "region"));
    if (state.IsTalkative) Tell("Gecikme ölçümleri gönderildi: " + state.PingReply);
}

// Sends the event counts. They are taken out of `state` first, so that overlapping uploads never send the same counts
// twice.
Task<bool> SendCounts() {
    const Counts told = std::exchange(state.Untold, {});
    // Remembered before the wait, to see afterwards whether the player withdrew consent while the
    // request was running.
    const int withdrawals = state.Withdrawals, pings = static_cast<int>(told.Pings.size());
    ++state.UploadsUnderWay;
    state.PingsUnderWay += pings;
    const ApiResult answer = co_await ApiClient::PostAsync("/api/analytics", Letter(told), {}, Upload::Timeout);
    --state.UploadsUnderWay;
    state.PingsUnderWay -= pings;
    if (Upload::IsTaken(answer)) {
        ReadReply(answer.Json);
        if (state.IsTalkative) Tell(fmt::format("API sayaçları gönderildi ({} olay türü).", told.Events.size()));
        co_return true;
    }
    // Puts the failed counts back first and adds the newer ones on top: 3 unsent and 2 new events
    // of one name become 5. This order also keeps the pings oldest first, so the oldest go when
    // there are too many.
    if (withdrawals == state.Withdrawals) {
        const Counts later = std::exchange(state.Untold, told);
        state.Untold.Add(later);
    }
    co_return false;
}
} // namespace

void Analytics::Start() {
    // Further calls do nothing, so the listeners below are added once.
    if (std::exchange(state.IsStarted, true)) return;
    state.Begun = Clock::RealTime();
    state.IsOff = CommandLine::Has("-noanalytics");
    state.IsTalkative = CommandLine::Has("-analyticsdebug");
    // Drops waiting counts as soon as a privacy change leaves analytics disabled.
    Privacy::Changed.Add([] {
        if (!Enabled()) Forget();
    });
    NetPing::Start();
    ListenToGame();
    // There may be no profile, in which case the number of sessions is given as 0.
    const PlayerProfile* profile = GuestAccount::Current();
    Track("session_start", {{"platform", Device::Facts().Platform},
                            {"version", Device::Facts().Version},
                            {"lang", Loc::CurrentCode()},
                            {"tier", TierName()},
                            {"device", Device::Facts().Model},
                            {"sessions", profile ? profile->Sessions : 0},
                            {"level", PlayerLevel::Level()},
                            {"online", OnlineServices::IsOnline()}});
}

bool Analytics::Started() { return state.IsStarted; }
// Consent is asked for on each call and not stored, so a change takes effect with the next event.
bool Analytics::Enabled() { return state.IsStarted && !state.IsOff && Privacy::AnalyticsConsent(); }

void Analytics::Track(std::string_view event, std::initializer_list<Detail> details) {
    // Comes before the check below, so the crash reporter gets the event even when analytics is
    // disabled.
    CrashReporter::Breadcrumb(event);
    if (event.empty() || !Enabled()) return;
    // Goes up even if the counts are full and ignore a new name, so it can be higher than the sum
    // of the counts.
    ++state.Events;
    state.Untold.Count(event);
    if (!state.IsTalkative) return;
    std::string line(event);
    for (const Detail& detail : details) line += TextOf(detail);
    Tell(line);
}

void Analytics::Screen(std::string_view name) {
    CrashReporter::SetCurrentScreen(name);
    Track("screen", {{"name", name}});
}

void Analytics::MatchStart(std::string_view mode, bool online, int players, bool tournament) {
    Track("match_start",
          {{"mode", OrDash(mode)}, {"online", online}, {"players", players}, {"tournament", tournament}});
}

void Analytics::MatchEnd(std::string_view mode, int placement, int total, bool won, float seconds, bool online) {
    // The mode in the details below never leaves the log, so it gets a count of its own, such as
    // "match_mode_tournament". An empty mode or "-" gets none.
    if (Enabled() && OrDash(mode) != "-") state.Untold.Count(fmt::format("match_mode_{}", mode));
    Track("match_end", {{"mode", OrDash(mode)},
                        {"placement", placement},
                        {"players", total},
                        {"won", won},
                        {"seconds", RoundToInt(seconds)},
                        {"online", online}});
    if (online) NetPing::MatchEnded();
}

void Analytics::Ad(std::string_view placement, std::string_view outcome) {
    Track("ad", {{"placement", OrDash(placement)}, {"outcome", OrDash(outcome)}});
}

void Analytics::RecordPing(const LatencySummary& ping) {
    const double median = ToTenths(ping.Median), p95 = ToTenths(ping.P95);
    // A detail cannot hold a double, so the times are passed as text. The temporary strings live
    // until the call has returned.
    Track("net_ping", {{"target", ping.Target},
                       {"server", ping.Server},
                       {"median", fmt::format("{}", median)},
                       {"p95", fmt::format("{}", p95)},
                       {"samples", ping.Samples},
                       {"transport", ping.Transport},
                       {"network", ping.Network}});
    if (!Enabled()) return;
    // Unlike event details, these figures are sent to the server, so they are kept only with
    // consent.
    state.Untold.Keep(JsonValue::Object{{"target", ping.Target},
                                        {"server_id", ping.Server},
                                        {"rtt_ms_median", median},
                                        {"rtt_ms_avg", ToTenths(ping.Average)},
                                        {"rtt_ms_p95", p95},
                                        {"samples", ping.Samples},
                                        {"transport", ping.Transport},
                                        {"network_type", ping.Network},
                                        {"platform", Device::Facts().Platform}});
}

void Analytics::Tick(float seconds) {
    if (!state.IsStarted) return;
    NetPing::Tick(seconds);
    state.SinceUpload += seconds;
    if (state.SinceUpload < FlushSeconds) return;
    // Reset even if the call below sends nothing, so a refused attempt is repeated after another
    // full interval and not on the next tick.
    state.SinceUpload = 0;
    FlushNowAsync().Detach();
}

// Called when the program may end: sends at once, even while another upload is running or the server did not answer
// recently.
void Analytics::Flush() {
    if (Enabled() && !state.Untold.IsEmpty() && ApiClient::Enabled()) SendCounts().Detach();
}

// False can mean that nothing was sent: analytics is disabled, another upload is running, no
// counts are waiting, or the server is not reachable.
Task<bool> Analytics::FlushNowAsync() {
    if (!Enabled() || state.UploadsUnderWay > 0 || state.Untold.IsEmpty() || !ApiClient::Reachable())
        return Finished(false);
    return SendCounts();
}

// Also keeps the counts of a running upload from coming back if it fails.
void Analytics::RequestDeletion() { Forget(); }

int Analytics::EventsThisSession() { return state.Events; }
// Reports on their way still count as pending, so the number does not drop until the server has
// answered.
int Analytics::PendingPings() { return static_cast<int>(state.Untold.Pings.size()) + state.PingsUnderWay; }
std::string Analytics::LastPingReply() { return state.PingReply; }
// Never negative, and 0 before Start.
float Analytics::SessionSeconds() {
    return state.IsStarted ? static_cast<float>(std::max(Clock::RealTime() - state.Begun, 0.0)) : 0;
}

void Analytics::ResetStatics() { state = State(); }
