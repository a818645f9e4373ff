/*
 * Lets the gallery tour run within the application loop and checks that its pictures were saved
 * with some content.
 */
#include "game/devtools/GalleryTour.h"

#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "tests/support/Screen.h"
#include "tests/support/TemporaryFolder.h"

namespace {
struct GalleryTourTest : ScreenTest {};

TEST_F(GalleryTourTest, PhotographsToastsPagesAndAQuestion) {
    const TemporaryFolder folder;
    Clock::SetCaptureRate(60);
    // The detached task goes on during Application::Run, which returns once the tour is over.
    GalleryTour::Run(folder / "tour.png", 0).Detach();
    EXPECT_EQ(Application::Run(window.get()), 0);
    for (const char* name : {"tour.png", "tour_4.png", "tour_5.png", "tour_6.png", "tour_7.png"})
        EXPECT_GT(folder.Text(name).size(), 1000u) << name;
}
} // namespace
