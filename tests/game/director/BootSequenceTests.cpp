/*
 * Steps the game frame by frame from the launch screen until the home screen is in sight or the
 * time is up. One test follows a new player through the loading texts and the name card, the other
 * runs a table of starts in which nobody types a name. Both end at the same condition, InSight,
 * and then look at the guest account that the start has left.
 */
#include "game/director/BootSequence.h"

#include "engine/net/HttpClient.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "game/director/launch/BootScreen.h"
#include "game/player/GuestAccount.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/UiButton.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
using Beginning = RunningGame::Beginning;

// Both conditions are needed: the flow has moved on and the launch screen is gone as well.
bool InSight(const RunningGame& game) {
    return game.Director().CurrentFlow() != GameBootstrap::Flow::Boot && !RunningGame::Launch();
}

TEST(BootSequence, AsksANewPlayerForAName) {
    RunningGame game({"-noapi"}, Beginning::Launch);
    ASSERT_TRUE(RunningGame::Launch());
    std::vector<std::string> texts; // texts of the progress bar, without the percentage
    ASSERT_TRUE(game.RunUntil([&] {
        const SceneObject* label = Scene::Find("Quorbel/BootCanvas/Content/Loading/Bar/Label");
        const std::string shown = label ? label->Get<Label>()->Text() : " ";
        // Cuts off the last word, so "Filling the sea… 12%" becomes "Filling the sea…" and is
        // collected once, however long it stays. A missing label gives an empty text, and "0%" has
        // no space and stays whole. Both are removed below.
        const std::string text = shown.substr(0, shown.rfind(' '));
        if (texts.empty() || texts.back() != text) texts.push_back(text);
        return RunningGame::Launch()->Stage() == BootStage::NamePick;
    }));
    // These appear before the first step of loading.
    std::erase_if(texts, [](const std::string& text) { return text.empty() || text == "0%"; });
    EXPECT_EQ(texts, (std::vector<std::string>{"Filling the sea…", "Shaking the bubbles…", "Tuning the ukulele…",
                                               "Polishing the buttons…", "Raising the island…", "Waking the Norbles…",
                                               "Looking for your towel…", "Calling the others…", "In you go!"}));
    game.Screen.Frame(120);
    EXPECT_FALSE(GuestAccount::HasProfile()) << "nobody goes on without a name";
    NamePickerPanel& picker = *RunningGame::Launch()->NamePicker();
    picker.SetName("Deniz", false);
    picker.TrySubmit();
    picker.TrySubmit();   // a double tap
    // The second submit and the tap on the dice come after the name was accepted, and neither may
    // change it.
    game.Screen.Frame(5); // the name card is still visible
    game.Screen.Tap(picker.DiceButton().Root().ScreenRect().Center());
    game.Screen.Frame();
    EXPECT_EQ(picker.CurrentName(), "Deniz") << "he sees the name that he got";
    ASSERT_TRUE(game.RunUntil([&] { return InSight(game); }, 3));
    EXPECT_EQ(GuestAccount::DisplayName(), "Deniz");
}

TEST(BootSequence, FinishesWithoutANameOrAServer) {
    struct {
        const char* Name;
        std::vector<std::string> Options;
        bool IsKnown, ServerIsSilent;
        float Longest; // seconds until the home screen must be reached
    } const runs[] = {
        {"known player", {"-noapi"}, true, false, 7},
        {"in a hurry", {"-noapi", "-quickplay"}, false, false, 7},
        {"silent server", {"-api", "http://api.test"}, true, true, 15},
    };
    for (const auto& run : runs) {
        SCOPED_TRACE(run.Name);
        RunningGame game(run.Options, Beginning::Launch);
        // Done after the game is built but before RunUntil steps it. The hurried player gets no
        // account here, so the check at the end shows that the start made one by itself.
        if (run.IsKnown) GuestAccount::Create("Deniz");
        // The task source is never given an answer, so each request stays pending and the start
        // has to go on without it. That run may therefore take 15 seconds instead of 7.
        if (run.ServerIsSilent)
            HttpClient::AnswerWith([](const HttpRequest&) { return TaskSource<HttpAnswer>().Answer(); });
        EXPECT_TRUE(game.RunUntil([&] { return InSight(game); }, run.Longest));
        EXPECT_TRUE(GuestAccount::HasProfile());
    }
}
} // namespace
