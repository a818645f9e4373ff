/*
 * Follows invitations from both sides: the panel that searches for players and invites them, and
 * the banner that offers a received invitation. The fixture finds parts by name in the popup
 * layer, so the panel has to be open before its rows are read. Most steps wait with Until or Run,
 * since searches, banners and answers take time. The last test uses a server that holds back its
 * answers, to see what the invite button does meanwhile.
 */
#include "engine/base/Log.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/online/PlayerSafety.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/rooms/invites/InviteToast.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/rooms/InviteStage.h"
#include "tests/game/rooms/RoomStage.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {
struct Invites : testing::Test {
    SceneObject* Part(const char* path) const { return UiRoot::PopupLayer().Object().Find(path); }
    // Returns the invite button in a row of a list, or null if there is no such row.
    UiButton* RowButton(const char* list, int row) const {
        // The panel must be open, as it is used without a check. A missing list or row gives null,
        // but a row that exists must contain "Invite".
        SceneObject* object = Part("InvitePanel")->FindDeep(list);
        SceneObject* found = object ? object->FindDeep("Row" + std::to_string(row)) : nullptr;
        return found ? found->FindDeep("Invite")->Get<UiButton>() : nullptr;
    }
    // The row must exist. Callers that are still waiting ask RowButton first.
    std::string NameInRow(int row) const {
        return Part("InvitePanel")
            ->FindDeep("Results")
            ->FindDeep("Row" + std::to_string(row))
            ->FindDeep("Name")
            ->Get<Label>()
            ->Text();
    }

    InviteStage stage;
};
} // namespace

TEST_F(Invites, FindThePlayerWhomTheFieldNamesInTheEnd) {
    ASSERT_TRUE(stage.Get(RoomSession::CreateAsync()));
    PlayerSafety::Block("m_search_momostar", "MomoStar");
    InvitePanel::Open();
    stage.Run(0.6f);
    InputField& field = *Part("InvitePanel")->FindDeep("Query")->Get<InputField>();
    stage.Tap(field.Object());
    stage.Type("pa");
    stage.Run(0.62f); // until the search for "pa" is running
    // The text changes while the first search is under way, so its late hits must not replace
    // those for "momo".
    field.SetText("momo");
    ASSERT_TRUE(stage.Until([&] { return RowButton("Results", 0) && NameInRow(0) == "Momo"; }));
    EXPECT_EQ(NameInRow(1), "Momo99"); // the blocked player between them is left out
    stage.Run(1);
    field.SetText("m");
    // With a single letter left in the field, the earlier hits must be gone.
    stage.Run(1);
    EXPECT_FALSE(RowButton("Results", 0));
}

TEST_F(Invites, WaitUntilThePlayerCanAnswer) {
    // An open popup holds the banner back, though both invitations have been received by then.
    UiPopup& popup = UiPopups::Alert("common.ok", "common.ok");
    ASSERT_TRUE(stage.Receive());
    ASSERT_TRUE(stage.Receive());
    stage.Run(1);
    EXPECT_FALSE(InviteToast::Showing());
    popup.Close();
    ASSERT_TRUE(stage.Until([] { return InviteToast::Showing() != nullptr; }));
    // Pending runs from oldest to newest, and the newest is shown first. The ids are copied
    // because declining and joining change the list.
    const std::string newest = RoomInvites::Pending().back().Id, older = RoomInvites::Pending().front().Id;
    EXPECT_EQ(InviteToast::Showing()->Id, newest);
    stage.Run(1);
    // The same card is used for both invitations, so this reference serves until the end of the
    // test.
    SceneObject& card = *Part("InviteToast")->FindDeep("Card");
    stage.Menu.PressPlay(); // hides the banner until the search for a match is cancelled
    stage.Run(1);
    EXPECT_FALSE(card.IsActive());
    stage.Menu.CancelMatchmaking();
    stage.Run(1);
    EXPECT_TRUE(card.IsActive());

    stage.Tap(*card.FindDeep("Decline"));
    ASSERT_TRUE(stage.Until([&] { return InviteToast::Showing() && InviteToast::Showing()->Id == older; }));
    stage.Run(1);
    stage.Tap(*card.FindDeep("Join"));
    EXPECT_TRUE(stage.Until([] { return RoomSession::InRoom(); }));
    // Joining also clears the list, so no further banner follows.
    EXPECT_TRUE(RoomInvites::Pending().empty());
    EXPECT_FALSE(RoomSession::IsHost());
    stage.Run(1);
    EXPECT_FALSE(card.IsActive());
}

TEST_F(Invites, LeaveTheScreenWhenTheyRunOut) {
    ASSERT_TRUE(stage.Receive());
    ASSERT_TRUE(stage.Until([] { return InviteToast::Showing() != nullptr; }));
    // ExpiresUtc is in seconds and the clock takes milliseconds: 100 becomes 100000. The clock
    // stands exactly at the expiry, so the invitation must count as over in that very second.
    Clock::FreezeUtc(InviteToast::Showing()->ExpiresUtc * 1000);
    stage.Run(1);
    EXPECT_FALSE(InviteToast::Showing());
    EXPECT_FALSE(Part("InviteToast")->FindDeep("Card")->IsActive());
}

TEST(InviteRequests, GoOutOnceAndAgainAfterARefusal) {
    const Log::Recorder log;
    // Set before the stage is built, because its constructor starts the online services.
    OnlineServices::SimulateWorld = true; // simulates other players who can be found
    RoomStage stage;
    stage.Enter(RoomStage::FullHouse(true));
    InvitePanel& panel = InvitePanel::Open(6);
    panel.SearchNow("pa");
    SceneObject& results = *panel.Object().FindDeep("Results");
    ASSERT_TRUE(stage.Until([&] { return results.FindDeep("Row1") != nullptr; }));
    stage.Run(0.5f);
    UiButton& invite = *results.FindDeep("Row1")->FindDeep("Invite")->Get<UiButton>();
    const auto asked = [&] { return std::ranges::count(stage.Server->Asked, "invite m_search_pastar"); };

    for (int time = 1; time <= 2; ++time) {
        stage.Tap(invite.Object());
        stage.Tap(invite.Object()); // a double tap must not invite twice
        // The record keeps growing: one request after the first round, two after the second.
        EXPECT_EQ(asked(), time);
        // The button stays locked until the server answers, which is what stops the second tap.
        EXPECT_FALSE(invite.IsInteractable());
        stage.Server->Refuse(BackendErrorCode::Full);
        stage.Run(0.2f);
        EXPECT_TRUE(invite.IsInteractable());
    }
    stage.Tap(invite.Object());
    // Closes the panel with the third request unanswered. From here on panel, results and invite
    // are not used again.
    UiPopups::CloseAll();
    stage.Run(1);
    stage.Server->Answer(); // the page was closed before this answer
    stage.Run(0.2f);
    EXPECT_EQ(log.Count("exception"), 0) << log.All();
}
