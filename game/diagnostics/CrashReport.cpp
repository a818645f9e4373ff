#include "game/diagnostics/CrashReport.h"

#include "engine/base/Math.h"
#include "engine/base/Unicode.h"
#include "game/backend/rest/ApiJson.h"

namespace {
constexpr int LongestMessage = 2000, LongestStack = 4000; // UTF-16 units, as the server counts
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
    // A message, or the trail that a crash left, may hold any bytes; the server refuses what is no UTF-8.
    return Unicode::Repaired(json);
}
