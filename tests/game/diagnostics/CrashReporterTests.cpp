#include "game/diagnostics/CrashReporter.h"

#include "engine/base/Clock.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>
#include <string>

namespace {
TEST(Breadcrumbs, TellWhatThePlayerDidLast) {
    const UiStage stage;
    const double before = Clock::RealTime();
    UiPopups::Alert("settings.title", "settings.title");
    CrashReporter::Breadcrumb("");
    ASSERT_EQ(CrashReporter::Breadcrumbs().size(), 1u);
    const std::string crumb = CrashReporter::Breadcrumbs().front();
    EXPECT_TRUE(crumb.ends_with(" popup:Alert")) << crumb;
    EXPECT_GT(std::stod(crumb), before - 0.1); // seconds since the start, in tenths
    EXPECT_LT(std::stod(crumb), Clock::RealTime() + 0.1);
    for (std::size_t index = 0; index < CrashReporter::MaxBreadcrumbs; ++index)
        CrashReporter::Breadcrumb(std::to_string(index));
    EXPECT_EQ(CrashReporter::Breadcrumbs().size(), CrashReporter::MaxBreadcrumbs);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().front().ends_with(" 0"));
}
} // namespace
