/*
 * Checks the boot screen from splash to loading, name card and reveal, and its layout in the
 * supported languages. The Launch fixture puts a BootScreen on a UiStage, and time passes only
 * when a test asks the stage for frames. Tests then read the texts and rectangles by their path in
 * the scene. Most wait for the splash to end first, since loading and the name card come after it.
 */
#include "game/director/launch/BootScreen.h"

#include "engine/app/Display.h"
#include "engine/store/Resources.h"
#include "engine/ui/InputField.h"
#include "game/scene/sound/Sfx.h"
#include "game/social/account/NamePickerPanel.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiSafeArea.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/UiStage.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
struct Launch : testing::Test {
    explicit Launch(std::string_view player = "") : screen(BootScreen::Create(UiRoot::Host(), player)) {}

    // Gives null for an unknown path, so a test can report which part is missing; Text needs a
    // path that exists.
    Ref<RectTransform> Rect(std::string_view path) const {
        const SceneObject* found = screen->Object().Find(path);
        return found ? found->Get<RectTransform>() : nullptr;
    }
    std::string Text(std::string_view path) const { return screen->Object().Find(path)->Get<Label>()->Text(); }
    void FinishSplash() {
        while (screen->Stage() == BootStage::Splash) stage.Frame();
    }
    // The text of the tagline, put together from its letters or words from left to right.
    std::string Tagline() const {
        const SceneObject& front = *screen->Object().Find("Content/Logo/Front");
        // The map sorts by x, which puts the pieces in reading order from the left whatever their
        // order as children. Pieces with the same x would replace each other.
        std::map<float, std::string> pieces;
        // Pieces at or above the middle of the logo are left out; the tagline lies below it.
        for (int child = 0; child < front.ChildCount(); ++child)
            if (RectTransform& rect = *front.Child(child).Get<RectTransform>(); rect.Position().y < 0)
                pieces[rect.Position().x] = front.Child(child).Get<Label>()->Text();
        std::string text;
        for (const auto& [x, piece] : pieces) text += piece;
        return text;
    }

    // Declared before the screen, so it is built first and destroyed last. The screen's creation
    // needs the stage's UI host.
    UiStage stage;
    Ref<BootScreen> screen;
};
// W is a wide letter, so this name tests the room for the player tag.
struct LaunchOfKnownPlayer : Launch {
    LaunchOfKnownPlayer() : Launch("WWWWWWWWWWWWWWWWWW") {}
};

TEST(LaunchSplash, EndsByItselfOrWithTheFirstTap) {
    // A tap at 0.3 seconds still ends the splash at 0.6, while one at 1.2 ends it at once. With -1
    // the distance to the tap is never below half a frame, so none happens.
    struct {
        float Tap, End; // seconds; no tap when negative
    } const runs[] = {{-1, 2.75f}, {0.3f, 0.6f}, {1.2f, 1.2f}};
    for (const auto& run : runs) {
        UiStage stage;
        const BootScreen& screen = BootScreen::Create(UiRoot::Host(), {});
        float time = 0;
        for (; screen.Stage() == BootStage::Splash; time += UiStage::FrameTime) {
            // Taps on the creature's head.
            if (std::abs(time - run.Tap) < UiStage::FrameTime / 2) stage.Press(Vec2{800, 400});
            stage.Frame();
        }
        EXPECT_NEAR(time, run.End, 0.1f); // the picture takes a few frames to appear
    }
}

TEST_F(Launch, TheProgressBarNeverGoesBackAndIsShownFull) {
    screen->SetProgress(1); // all progress arrives at once
    // Lower than before: the bar must keep the 1 it was given and take over just the text of this
    // step.
    screen->SetProgress(0.3f, "boot.step.world");
    FinishSplash();
    float time = 0;
    // The limit of 5 seconds keeps a bar that never fills from hanging the test.
    for (; !screen->LoadingFinished() && time < 5; time += UiStage::FrameTime) stage.Frame();
    EXPECT_NEAR(time, 1.25f, 0.05f);
    EXPECT_EQ(Text("Content/Loading/Bar/Label"), "Filling the sea… 100%");
    // Even 0 after the end changes the text alone; the label stays at 100%.
    screen->SetProgress(0, "boot.welcome_back", {std::string("Deniz")});
    EXPECT_EQ(Text("Content/Loading/Bar/Label"), "Welcome back, Deniz! 100%");
}

TEST_F(Launch, TheTaglineFollowsTheLanguage) {
    stage.Run(3);
    // The pieces are joined without the spaces between words.
    EXPECT_EQ(Tagline(), "Lastonedrywins!");
    Loc::SetLanguage("ar", false);
    stage.Run(1.5f);
    // Arabic letters join, so words are not split. Reading the places from the left puts the last
    // word first.
    EXPECT_EQ(Tagline(), "يبتل!لامنيفوز") << "whole words, the first one on the right";
    EXPECT_EQ(Rect("Content/Logo/Front/من")->Scale().x > 0.9f, true);
}

TEST_F(Launch, TheNameCardAcceptsOnlyValidNames) {
    FinishSplash();
    std::vector<std::string> names;
    screen->ShowNamePicker("Merry Bubble", [&](const std::string& name) { names.push_back(name); });
    stage.Run(1.2f);
    const SceneObject& start = *screen->Object().Find("Content/NameCard/Body/NamePicker/Confirm");
    InputField& field = screen->NamePicker()->TextInput();
    ASSERT_TRUE(field.IsFocused()) << "one can type at once";
    // Typing replaces the suggested name. Were it added to the end, the name would be long enough
    // and the tap would confirm it.
    stage.Type("ab");
    stage.Tap(start);
    EXPECT_TRUE(names.empty());
    EXPECT_EQ(Text("Content/NameCard/Body/NamePicker/Status"), "A bit longer: at least 3 letters");
    field.SetText("  Bob   the Drop ");
    stage.Tap(start);
    // Spaces at the ends are cut and those inside shrink to one. The single entry also shows that
    // the short name was never passed on.
    EXPECT_EQ(names, std::vector<std::string>{"Bob the Drop"});
}

TEST_F(Launch, GoesAwayWithOrWithoutItsShader) {
    for (const bool hasShader : {true, false}) {
        if (!hasShader) {
            // No shader can be found in this folder, so the second pass takes the way without it.
            // The first screen is gone by then, so a new one is needed.
            Resources::SetFolder("nowhere");
            screen = BootScreen::Create(UiRoot::Host(), {});
        }
        int calls = 0;
        screen->Reveal([&] {
            ++calls;
            // The screen must already be destroyed when the callback runs.
            EXPECT_FALSE(screen);
        });
        // The reveal ends between 1 and 1.2 seconds; the callback must come neither early nor
        // twice.
        stage.Run(1);
        EXPECT_EQ(calls, 0);
        stage.Run(0.2f);
        EXPECT_EQ(calls, 1);
    }
}

TEST_F(LaunchOfKnownPlayer, KeepsItsCornersClearOfANotch) {
    Display::SetSize(1280, 590, {80, 20, 1120, 570});
    stage.Run(0.5f);
    // The global Rect type is meant; inside the fixture its method Rect hides that name.
    const ::Rect safe = UiSafeArea::Pixels();
    for (const char* path : {"SafeArea/Corners/PlayerTag", "SafeArea/Corners/Version"}) {
        const auto rect = Rect(path);
        ASSERT_TRUE(rect) << path;
        EXPECT_GE(rect->ScreenRect().Min().x, safe.Min().x);
        EXPECT_LE(rect->ScreenRect().Max().x, safe.Max().x);
        EXPECT_GE(rect->ScreenRect().Min().y, safe.Min().y);
    }
}

TEST(LaunchAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)})
        for (const char* language : Languages) {
            UiStage stage(size, language);
            BootScreen& screen = BootScreen::Create(UiRoot::Host(), "WWWWWWWWWWWWWWWWWW");
            const auto look = [&](std::string_view where) {
                ExpectNoFindings(fmt::format("{} {} {}", size.x, language, where));
            };
            // 60 frames of 0.05 seconds make 3 seconds, which is longer than the splash of about
            // 2.75.
            stage.Frame(60, 0.05f);
            for (const char* key : {"boot.step.world", "boot.step.effects", "boot.step.audio", "boot.step.ui",
                                    "boot.step.arena", "boot.step.norbles", "boot.step.profile", "boot.step.online"}) {
                // The first step then waits 20 frames, or 1 second, and the others 68 frames, or
                // 3.4 seconds.
                screen.SetProgress(1, key);
                // Waits long enough for another tip to appear.
                stage.Frame(key == std::string_view("boot.step.world") ? 20 : 68, 0.05f);
                look(key);
            }
            screen.SetProgress(1, "boot.welcome_back", {std::string("WWWWWWWWWWWWWWWWWW")});
            look("welcome");
            screen.ShowNamePicker("WWWWWWWWWWWWWWWWWW", {});
            stage.Frame(30, 0.05f);
            look("card");
            // Names that cannot be confirmed, so that the card is also measured with its status
            // messages.
            for (const char* name : {"", "ab", "???"}) {
                screen.NamePicker()->SetName(name, false);
                look(name);
            }
        }
}
} // namespace
