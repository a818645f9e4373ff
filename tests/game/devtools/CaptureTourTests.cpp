/*
 * Tests the capture tours, from the options that select them to the pictures they save. The
 * fixture starts the game as a command line would, lets the application run to its exit code, and
 * decodes the files left in its temporary folder. The other tests only set a command line and ask
 * CaptureTours how it reads it.
 */
#include "engine/app/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/store/WholeFile.h"
#include "game/devtools/CaptureTours.h"
#include "game/director/GameBootstrap.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/GameFolder.h"
#include "tests/support/Screen.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {
struct CaptureTour : ScreenTest {
    TemporaryFolder folder;

    // The first argument is the program's name, as in argv. The options must be in place before
    // AutoBoot, which has no other way here to learn what to start.
    int Run(std::vector<std::string> options) {
        options.insert(options.begin(), "quorbel");
        CommandLine::Set(std::move(options));
        Clock::SetCaptureRate(60);
        GameBootstrap::AutoBoot();
        return Application::Run(window.get());
    }
    std::optional<Picture> Shot(const char* name) const {
        const std::string bytes = folder.Text(name);
        return ImageFile::Decode({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}, name);
    }
};

TEST_F(CaptureTour, SavesThreePicturesOfAMatch) {
    EXPECT_EQ(Run({"-norbleshot", folder / "match.png", "-norbleshotdelay", "3.5", "-norbleshotsuper", "2"}), 0);
    for (const char* name : {"match.png", "match_2.png", "match_3.png"}) {
        const std::optional<Picture> shot = Shot(name);
        ASSERT_TRUE(shot) << name;
        EXPECT_EQ(shot->Width, 640);
        // Stone is a warm tone: (150, 120, 90) counts because 120 > 110, while (150, 120, 105)
        // does not, because 120 < 125.
        const auto isStone = [](Color32 pixel) { return pixel.R > pixel.G && pixel.G > pixel.B + 20; };
        EXPECT_GT(Find(*shot, isStone).Pixels, shot->Width * shot->Height / 8) << name;
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "sheet_match.png")) << "nobody asked for it";
}

TEST_F(CaptureTour, ToursOfTheMenuBeginInTheMenu) {
    const std::pair<const char*, bool> tours[] = {
        {"-nohud", true}, {"-norbleshotmenu", false}, {"-norbleshotboot", false}, {"-norbleshotapi", false}};
    for (const auto& [tour, beginsWithMatch] : tours) {
        CommandLine::Set(std::vector<std::string>{"quorbel", "-norbleshot", "a.png", tour});
        EXPECT_EQ(CaptureTours::BeginsWithMatch(), beginsWithMatch) << tour;
    }
}

TEST(CaptureTours, NumberTheirPictures) {
    // The first picture keeps its name. Later ones get their number before every ".png" in the
    // path, even in a folder's name, and a path without ".png" stays as it is.
    const std::tuple<const char*, int, const char*> names[] = {
        {"x.png", 1, "x.png"}, {"x.png", 12, "x_12.png"}, {"a.png/b.png", 2, "a_2.png/b_2.png"}, {"x.jpg", 3, "x.jpg"}};
    for (const auto& [path, number, name] : names) EXPECT_EQ(CaptureTours::NameOf(path, number), name);
    // Entries are compared whole, so "8" is not found within "18". An option that is not given
    // restricts nothing, which is why "sumo" is listed below.
    CommandLine::Set({"quorbel", "-launchonly", "1,18"});
    EXPECT_TRUE(CaptureTours::IsListed("-launchonly", "18"));
    EXPECT_FALSE(CaptureTours::IsListed("-launchonly", "8"));
    EXPECT_TRUE(CaptureTours::IsListed("-modeshotsonly", "sumo"));
}

TEST(ShotMode, ReportsAnUnknownMode) {
    const GameFolder folder;
    const auto shown = [](std::string wanted) {
        CommandLine::Set({"quorbel", "-norbleshotmode", std::move(wanted)});
        return CaptureTours::ShotMode().Id;
    };
    const Log::Recorder log;
    EXPECT_EQ(shown("soccer"), "soccer");
    EXPECT_EQ(log.All(), "");
    // An unknown mode falls back to sumo, and the log names the wrong word once.
    EXPECT_EQ(shown("soccr"), "sumo");
    EXPECT_EQ(log.Count("soccr"), 1);
}

TEST_F(CaptureTour, FailsWhenItCannotSave) {
    // A plain file stands where the path needs a folder, so no picture can be written there.
    folder.Put("file", "which is no folder");
    EXPECT_EQ(Run({"-norbleshot", folder / "file/match.png", "-norbleshotdelay", "soon"}), 1);
}
} // namespace
