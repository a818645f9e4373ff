#include "game/diagnostics/CrashReport.h"

#include "engine/base/Math.h"
#include "engine/base/Unicode.h"
#include "game/backend/rest/ApiJson.h"

namespace {
constexpr int LongestMessage = 2000, LongestStack = 4000; // UTF-16 units, as the server counts

std::string_view Beginning(std::string_view text, int units) { return Unicode::FirstUnits(text, units); }
} // namespace

std::string CrashReport::ToJson() const {
    return ApiJson::Write(JsonValue::Object{{"kind", Kind},
                                            {"message", Beginning(Message, LongestMessage)},
                                            {"stack", Beginning(Stack, LongestStack)},
                                            {"platform", Facts.Platform},
                                            {"version", Facts.Version},
                                            {"device", Facts.Device},
                                            {"os", Facts.System},
                                            {"locale", Facts.Locale},
                                            {"sessionSeconds", RoundToInt(Facts.SessionSeconds)},
                                            {"screen", Screen},
                                            {"playerHash", Facts.PlayerHash},
                                            {"breadcrumbs", JsonValue::List(Breadcrumbs.begin(), Breadcrumbs.end())}});
}
