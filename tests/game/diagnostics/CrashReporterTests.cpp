#include "game/diagnostics/CrashReporter.h"

#include "engine/base/Clock.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/UiStage.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
TEST(Breadcrumbs, TellWhatThePlayerDidLast) {
    const UiStage stage;
    UiPopups::Alert("settings.title", "settings.title");
    CrashReporter::Breadcrumb("");
    ASSERT_EQ(CrashReporter::Breadcrumbs().size(), 1u);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().front().ends_with(" popup:Alert"));
    EXPECT_NEAR(std::stod(CrashReporter::Breadcrumbs().front()), Clock::RealTime(), 5);
    for (std::size_t index = 0; index < CrashReporter::MaxBreadcrumbs; ++index)
        CrashReporter::Breadcrumb(std::to_string(index));
    EXPECT_EQ(CrashReporter::Breadcrumbs().size(), CrashReporter::MaxBreadcrumbs);
    EXPECT_TRUE(CrashReporter::Breadcrumbs().front().ends_with(" 0"));
}
} // namespace
