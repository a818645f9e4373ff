/*
 * Takes in what the game reports about itself and hands out its configuration. Analytics go
 * through Count into event totals and a list of pings, which the admin routes read back after
 * RequireAdmin. Configure changes the values that the config route returns together with their
 * version. Crashes and reports about players are only checked and acknowledged, not kept.
 */
#include "tools/apiserver/Reports.h"

#include "engine/base/Parse.h"
#include "tools/apiserver/World.h"

#include <algorithm>
#include <array>

using namespace Served;

namespace {
// The 64-bit type matters when this is multiplied by a number of days: 30 days are 2,592,000,000
// milliseconds, more than a 32-bit int can hold.
constexpr std::int64_t Day = 86'400'000; // milliseconds
constexpr std::array Reasons{"name", "cheating", "other"};

bool IsPing(const JsonValue& ping) {
    const std::string target = ping["target"].Text();
    // A missing median becomes -1 and so fails the check below, while a measured 0 passes.
    const double median = ping["rtt_ms_median"].Number(-1);
    return (target == "api" || target == "gs") && median >= 0 && ping["samples"].Int() > 0;
}
} // namespace

void Reports::AddRoutes(Router& router) {
    const auto thanks = [](const Call&) { return JsonValue::Object(); };
    router.On("GET /api/ping", thanks);
    router.On("GET /api/config",
              [this](const Call&) { return JsonValue::Object{{"values", config}, {"version", configVersion}}; });
    router.On("POST /api/analytics", [this](const Call& call) { return Count(call); });
    router.On("GET /api/admin/analytics/ping", [this](const Call& call) { return PingsByRegion(call); });
    router.On("GET /api/admin/analytics/events", [this](const Call& call) {
        RequireAdmin(call);
        return JsonValue::Object(events.begin(), events.end());
    });
    router.On("POST /api/crash", [](const Call& call) {
        // Called for its check alone; the value isn't used.
        RequiredText(call.Body, "kind");
        return JsonValue::Object();
    });
    router.On("POST /api/reports", [this](const Call& call) {
        world.Accounts.Require(call);
        // The id only has to be there; it isn't looked up among the accounts.
        if (RequiredText(call.Body["target"], "id").empty()) throw Refusal{400, "id_missing"};
        if (std::ranges::find(Reasons, RequiredText(call.Body, "reason")) == Reasons.end())
            throw Refusal{400, "bad_reason"};
        return JsonValue::Object();
    });
}

void Reports::Configure(std::string_view key, JsonValue value) {
    config.Set(key, std::move(value));
    // The version rises with each call, even if the value is the same as before.
    ++configVersion;
}

JsonValue::Object Reports::Count(const Call& call) {
    if (!call.Body["events"].IsList()) throw Refusal{400, "events_missing"};
    // A new name starts at 0, so two entries of one name with counts 2 and 3 give 5. Events are
    // added before the pings are looked at, whatever becomes of those.
    for (const JsonValue& event : call.Body["events"].Items()) events[event["name"].Text()] += event["count"].Int();
    if (!call.Body.Find("pings")) return {};
    const std::string country = call.Body["geo"]["locale"].Text("-");
    const JsonValue::List& sent = call.Body["pings"].Items();
    int accepted = 0;
    for (const JsonValue& ping : sent) {
        // A bad ping is skipped without refusing the rest: of three with one bad, the answer says
        // 2 accepted and 1 rejected.
        if (!IsPing(ping)) continue;
        pings.push_back({world.Now(), country, ping["target"].Text()});
        ++accepted;
    }
    return {{"pings", JsonValue::Object{{"accepted", accepted},
                                        {"rejected", sent.size() - accepted},
                                        {"country", country},
                                        {"region", call.Body["geo"]["tz"].Text("-")}}}};
}

void Reports::RequireAdmin(const Call& call) const {
    const std::string& token = world.Settings.AdminToken;
    // Without a configured token everyone is refused. Otherwise a call with an empty token would
    // equal the empty setting and get in.
    if (token.empty() || call.Bearer != token) throw Refusal{401, "no_admin"};
}

JsonValue::Object Reports::PingsByRegion(const Call& call) const {
    RequireAdmin(call);
    const auto given = call.Query.find("days");
    // A missing or unreadable number of days means 7.
    const int days = given == call.Query.end() ? 7 : Parse::Int(given->second).value_or(7);
    // Entries appear only when a ping is counted, so countries and targets without pings in the
    // window are absent and not listed with 0.
    std::map<std::string, std::map<std::string, int>> counts; // by country and target
    for (const Pings& ping : pings)
        if (ping.At > world.Now() - days * Day) ++counts[ping.Country][ping.Target];
    JsonValue::List regions;
    for (const auto& [country, targets] : counts) {
        JsonValue region = JsonValue::Object{{"region", country}};
        for (const auto& [target, reports] : targets) region.Set(target, JsonValue::Object{{"reports", reports}});
        regions.emplace_back(std::move(region));
    }
    return {{"windows", JsonValue::List{JsonValue::Object{{"days", days}, {"regions", std::move(regions)}}}}};
}
