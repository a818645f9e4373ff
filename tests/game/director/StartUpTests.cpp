/*
 * Boots the game repeatedly in one process, with other options each time, to check what a run
 * keeps, forgets or takes from its command line. Launch stands for starting the program, and
 * GameFolder provides the files and a small table of texts in two languages.
 */
#include "engine/base/CommandLine.h"
#include "engine/scene/Scene.h"
#include "engine/store/Files.h"
#include "game/director/GameBootstrap.h"
#include "game/player/GuestAccount.h"
#include "game/ui/text/Loc.h"
#include "tests/game/GameFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
struct StartUp : testing::Test {
    GameFolder folder{"key,en,tr\n@name,English,Türkçe\nname.you,You,Sen\n"};

    // The old scene goes first, or its director would still be there. The options must be set
    // before AutoBoot, with the program's name in front as in argv. Static state, such as the
    // loaded language, survives from one launch to the next.
    static void Launch(std::vector<std::string> options) {
        Scene::Clear();
        options.insert(options.begin(), "quorbel");
        CommandLine::Set(std::move(options));
        GameBootstrap::AutoBoot();
        Scene::Step();
    }
    // Leaves the game on the slot that it looked into, so the slot chosen by a launch has to be
    // checked before this is called.
    static std::string PlayerIn(std::string_view slot) {
        GuestAccount::UseSlot(slot);
        return GuestAccount::Current() ? GuestAccount::Current()->Name : "nobody";
    }
};

TEST_F(StartUp, ForgetsOnlyTheProfileOfItsOwnSlot) {
    struct {
        std::vector<std::string> Options;
        std::string Slot;
    } const runs[] = {
        {{"-resetprofile"}, ""},
        {{"-resetprofile", "-profile", "second"}, "second"},
        {{"-resetprofile", "-server"}, "server"},
        {{"-resetprofile", "-server", "-profile", "second"}, "second"},
        {{"-resetprofile", "-norbleshot", "match.png"}, "shot"},
        {{"-resetprofile", "-norbleshot", ""}, ""}, // without a file name, this is a normal game and no tour
        {{"-resetprofile", "-frames", "10"}, "shot"},
        {{"-resetprofile", "-profile"}, ""}, // the option lacks the name of the slot
    };
    for (const auto& run : runs) {
        for (const char* slot : {"", "second", "server", "shot"}) {
            GuestAccount::UseSlot(slot);
            GuestAccount::Create("Deniz");
        }
        // Back to the default slot, so that the one found after the launch is the launch's own
        // choice and not the last one filled here.
        GuestAccount::UseSlot("");
        Launch(run.Options);
        EXPECT_EQ(GuestAccount::Slot(), run.Slot);
        for (const char* slot : {"", "second", "server", "shot"})
            EXPECT_EQ(PlayerIn(slot) == "Deniz", slot != run.Slot)
                << fmt::format("{}", fmt::join(run.Options, " ")) << ", " << slot;
    }
}

// Tours start with a new player. Data of the simulated server from an earlier tour would bring the old player back.
TEST_F(StartUp, ATourStartsWithoutDataOfEarlierTours) {
    const Files::Path saves = Files::PersistentFolder() / "mock_backend_shot",
                      others = saves.parent_path() / "mock_backend";
    // The second option has nothing to do with profiles and shows what happens without the first.
    // In both cases the data of normal games stays.
    for (const char* option : {"-keepprofile", "-nohud"}) {
        for (const Files::Path& folder : {saves, others}) ASSERT_TRUE(Files::WriteNow(folder / "device.json", "{}"));
        Launch({"-norbleshot", "a.png", "-norbleshotboot", option});
        EXPECT_EQ(Files::Exists(saves / "device.json"), option == std::string_view("-keepprofile"));
        EXPECT_TRUE(Files::Exists(others / "device.json"));
    }
}

TEST_F(StartUp, UsesTheLanguageOptionForThisRunOnly) {
    Launch({"-lang", "tr"});
    EXPECT_EQ(Loc::Get("name.you"), "Sen");
    Launch({"-lang", "xx"});
    // An unknown language changes nothing, so the Turkish of the launch before is still loaded.
    EXPECT_EQ(Loc::Get("name.you"), "Sen");
    // Forgets the language in memory, as a new process would. Had the first launch saved it, "Sen"
    // would come back below.
    Loc::ResetStatics();
    Launch({"-lang=tr"});
    EXPECT_EQ(Loc::Get("name.you"), "You") << "it was not kept, and there is no such option";
}

TEST_F(StartUp, HasOneDirector) {
    Launch({});
    // The second director has to give way to the first, and its whole object is gone once the
    // frame has ended.
    SceneObject::Create("Another").Add<GameBootstrap>();
    Scene::Step();
    Scene::EndFrame();
    EXPECT_FALSE(Scene::Find("Another"));
    ASSERT_TRUE(GameBootstrap::Instance());
    EXPECT_EQ(GameBootstrap::Instance()->Object().Name(), "Quorbel");
}
} // namespace
