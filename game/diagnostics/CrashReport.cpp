#include "game/diagnostics/CrashReport.h"

#include "engine/base/Math.h"
#include "engine/base/Unicode.h"
#include "game/backend/rest/ApiJson.h"

namespace {
// Longest message and stack trace in a crash report, in UTF-16 units like the server's limits.
constexpr int LongestMessage = 2000, LongestStack = 4000;
} // namespace

std::string CrashReport::ToJson() const {
    const std::string json =
        ApiJson::Write(JsonValue::Object{{"kind", Kind},
                                         {"message", Unicode::FirstUnits(Message, LongestMessage)},
                                         {"stack", Unicode::FirstUnits(Stack, LongestStack)},
                                         {"platform", Facts.Platform},
                                         {"version", Facts.Version},
                                         {"device", Facts.Device},
                                         {"os", Facts.System},
                                         {"locale", Facts.Locale},
                                         {"sessionSeconds", RoundToInt(Facts.SessionSeconds)},
                                         {"screen", Screen},
                                         {"playerHash", Facts.PlayerHash},
                                         {"breadcrumbs", JsonValue::List(Breadcrumbs.begin(), Breadcrumbs.end())}});
    // Messages and breadcrumbs may contain invalid UTF-8, which the server would refuse.
    return Unicode::Repaired(json);
}
