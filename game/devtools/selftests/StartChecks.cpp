/*
 * Checks the sign-in at startup and the measuring and reporting of network latency. CheckStart
 * waits for the guest account and stores its id in `deviceAccount`; its result tells the caller
 * whether there is an account to go on with. CheckLatency follows one ping from the measurement
 * through the analytics batch to the admin view.
 */
#include "engine/base/CommandLine.h"
#include "game/backend/Backend.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/rest/ApiJson.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/devtools/selftests/Until.h"
#include "game/diagnostics/Analytics.h"
#include "game/diagnostics/NetPing.h"
#include "game/director/GameBootstrap.h"
#include "game/online/CloudSync.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/ui/UiToasts.h"

#include <fmt/format.h>

Task<bool> BackendSelfTest::CheckStart() {
    const bool signedIn = co_await Until(
        [] {
            return GameBootstrap::Instance()->InMenu() && Backend::IsOnline() && Backend::Auth().IsSignedIn()
                   && GuestAccount::HasProfile();
        },
        30);
    Check(signedIn, fmt::format("boot: signed in to the API as this device's guest ({})", Backend::ProviderName()));
    // The checks below read the signed-in account, so they are skipped without one.
    if (!signedIn) co_return false;

    UiToasts::Clear();
    deviceAccount = Me().PlayerId;
    Check(Me().IsDeviceAccount && Me().Has(AuthProvider::Guest),
          fmt::format("boot: account {} is the device account", deviceAccount));
    Check(!Me().FriendCode.empty(),
          fmt::format("boot: server-assigned friend code {}", FriendCodes::Pretty(Me().FriendCode)));
    // Gives a running sync up to 10 seconds to finish. A timeout isn't counted as a failure.
    co_await Until([] { return !CloudSync::Syncing() && CloudSync::LastSyncUtc() > 0; }, 10);
    co_return true;
}

Task<> BackendSelfTest::CheckLatency() {
    // The player's own choice is kept and put back at the end.
    const bool consent = Privacy::AnalyticsConsent();
    Privacy::SetAnalyticsConsent(true); // without consent nothing is sent
    const bool measured = co_await NetPing::MeasureApiAsync();
    Check(measured && Analytics::PendingPings() > 0,
          fmt::format("net ping: API round trip measured ({})", NetPing::LastSummary()));
    Check(NetPing::LastTransport() == "https",
          fmt::format("net ping: timed off the main thread with HttpClient ({})", NetPing::LastTransport()));
    const bool sent = co_await SendPings();
    // The comma makes the count exact: "accepted 1," passes, "accepted 12," doesn't.
    Check(sent && Analytics::LastPingReply().starts_with("accepted 1,"),
          fmt::format("net ping: sent with the analytics batch ({})", Analytics::LastPingReply()));

    const std::string adminToken = CommandLine::Value("-admintoken").value_or("");
    // The admin view is checked only when a token is given on the command line.
    if (!adminToken.empty()) {
        const ApiResult view = co_await Ask("GET", "/api/admin/analytics/ping?days=7&min=1", {}, adminToken);
        int reports = 0;
        // Adds up the API reports of all regions in the first window: regions with 3 and 2 reports
        // give 5. A sum of 0 fails the check.
        for (const JsonValue& region : ApiJson::Array(view.Json, "windows")[0]["regions"].Items())
            reports += ApiJson::Int(region["api"], "reports");
        Check(view.Ok && reports > 0,
              fmt::format("net ping: admin ping-by-region view counts it ({} api reports, last 7 days)", reports));
    }
    Privacy::SetAnalyticsConsent(consent);
}
