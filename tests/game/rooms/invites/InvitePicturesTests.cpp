/*
 * Plays through invitations and the wait for a match, and checks how the screens look. The picture
 * tests take photographs at two sizes and keep the drawing work within a budget. The audits build
 * a new stage for every pair of screen size and language, and look for layout faults at named
 * moments. In both, a step is followed by some running time, so that the screen has settled before
 * it is judged.
 */
#include "engine/render/ImageFile.h"
#include "game/menu/ModeSelectPage.h"
#include "game/online/rooms/Matchmaker.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/ui/UiPopup.h"
#include "tests/game/online/rooms/WaitingServer.h"
#include "tests/game/rooms/InviteStage.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <fmt/format.h>

// Shows how invitations are sent and received. Pictures are saved for a check by eye when QUORBEL_PICTURES names a
// folder.
namespace {
struct InvitePictures : ScreenPictures, testing::WithParamInterface<Int2> {
    // The pictures and the stage must get the same size. The base class is built first, and the
    // stage follows as a member.
    InvitePictures() : ScreenPictures(GetParam()), stage(GetParam()) { ShowSky(); }

    void Look(std::string_view name) {
        // A fixed 12 rounds of 2 frames, 24 in all; nothing here asks whether loading is done, so
        // more or slower pictures may need more rounds.
        for (int picture = 0; picture < 12; ++picture) { // until the pictures of all hats have loaded
            ImageFile::FinishSaving();
            stage.Frame(2);
        }
        const Picture picture = Photograph();
        // The width in the name keeps the two sizes apart, as in "invite_panel_1600" and
        // "invite_panel_1280".
        Save(fmt::format("{}_{}", name, picture.Width), picture);
        EXPECT_LE(renderer->Counters().DrawCalls, 50) << name;
        EXPECT_LE(renderer->Counters().TextureChanges, 20) << name;
    }

    InviteStage stage;
};
} // namespace

TEST_P(InvitePictures, ShowThePanelAndTheBannerInFewSteps) {
    stage.Menu.OpenPage<ModeSelectPage>();
    ASSERT_TRUE(stage.Receive());
    stage.Run(1.2f);
    Look("invite_toast");

    stage.Menu.ClosePage();
    stage.MakeFriends({"pudding", "momo", "splash", "waffle", "teapot"});
    ASSERT_TRUE(stage.Get(RoomSession::CreateAsync()));
    InvitePanel& panel = InvitePanel::Open(3);
    panel.SearchNow("pa");
    // The hits must have arrived before InviteFirstHit can invite one of them.
    stage.Run(1.5f);
    panel.InviteFirstHit();
    stage.Run(0.6f);
    Look("invite_panel");
}

TEST_P(InvitePictures, ShowThePlayersWhoWaitOnAServer) {
    WaitingServer server;
    Matchmaker::ConfigureDedicated(server.Address(), false);
    stage.Menu.PressPlay();
    server.Seat({41, "p1", "Pudding", "water", "blue", 9, {"hat.wizard"}});
    server.Seat({42, "", "Momo", "jelly", "green", 14, {"hat.cap"}});
    server.Seat({43, "p3", "Splash", "lava", "", 22, {"hat.viking"}});
    // One seat more than the three added above. The audit below follows the same count: one added,
    // two expected.
    ASSERT_TRUE(stage.Until([] { return Matchmaker::Seats().size() == 4; }));
    stage.Run(1.2f);
    Look("seats_online");
    server.Tell({.Phase = "starting", .Capacity = 8});
    stage.Run(0.9f);
    Look("seats_found");
}

INSTANTIATE_TEST_SUITE_P(Sizes, InvitePictures, testing::Values(Int2(1600, 900), Int2(1280, 590)),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.x, size.param.y); });

// All texts must fit, whatever the language.
namespace {
// Calls play once for each size and language. An ASSERT that fails inside play leaves that one
// call, so the remaining combinations still run.
void AuditEverywhere(const std::function<void(InviteStage&, const std::function<void(const char*)>& audit)>& play) {
    for (const Int2 pixels : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)}) {
        for (const char* language : Languages) {
            InviteStage stage(pixels, language);
            play(stage, [&](const char* state) {
                // More than 3 cards are required because a blank screen would also have no
                // findings. The label, such as "en 1600 banner", tells which combination failed.
                EXPECT_GT(ExpectNoFindings(fmt::format("{} {} {}", language, pixels.x, state)).Cards, 3);
            });
        }
    }
}
} // namespace

TEST(InviteAudit, FindsNothingInAnyLanguageOnAnyScreen) {
    AuditEverywhere([](InviteStage& stage, const auto& audit) {
        stage.Menu.OpenPage<ModeSelectPage>();
        ASSERT_TRUE(stage.Receive());
        stage.Run(1);
        audit("banner");
        ASSERT_TRUE(stage.Get(RoomSession::CreateAsync()));
        InvitePanel& panel = InvitePanel::Open();
        stage.Run(0.8f);
        audit("empty");
        // Friends are added after the "empty" audit, because that one is meant to see the panel
        // without them.
        stage.MakeFriends({"momo", "waffle"});
        panel.SearchNow("pa");
        stage.Run(1);
        panel.InviteFirstHit();
        stage.Run(0.5f);
        audit("full");
    });
}

TEST(InviteAudit, FindsNothingWhileSeatsFill) {
    AuditEverywhere([](InviteStage& stage, const auto& audit) {
        // Local to this call, so every combination gets its own server, which is gone before the
        // stage is.
        WaitingServer server;
        Matchmaker::ConfigureDedicated(server.Address(), false);
        stage.Menu.PressPlay();
        server.Seat({.ClientId = 41, .PlayerId = "p1", .Name = "Pudding"});
        ASSERT_TRUE(stage.Until([] { return Matchmaker::Seats().size() == 2; }));
        stage.Run(1);
        audit("waiting");
        // The phase goes to "playing" first and to "starting" afterwards, so the same screen has
        // to change from one message to the other.
        server.Tell({.Phase = "playing", .Capacity = 8});
        stage.Run(0.5f);
        audit("late");
        server.Tell({.Phase = "starting", .Capacity = 8});
        stage.Run(3.5f);
        audit("found");
    });
}
