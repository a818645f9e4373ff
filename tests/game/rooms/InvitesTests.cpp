/*
 * Plays through invitations from both sides: the panel in which the player searches for others and
 * invites them, and the banner that shows invitations from simulated friends. InviteStage supplies
 * the menu and the simulated world, and the tests tap real buttons and let time pass until the
 * expected state appears. RoomInvites holds the pending invitations, InviteToast shows one of them
 * at a time, and RoomSession tells whether inviting or joining worked.
 */
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/online/PlayerSafety.h"
#include "game/rooms/invites/InvitePanel.h"
#include "game/rooms/invites/InviteToast.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/rooms/InviteStage.h"

#include <gtest/gtest.h>

namespace {
struct Invites : testing::Test {
    SceneObject* Part(const char* path) const { return UiRoot::PopupLayer().Object().Find(path); }
    // The button of somebody in a list of the panel; none when there is no such row.
    UiButton* RowButton(const char* list, int row) const {
        // The panel itself must be open: only the list and the row are checked for null.
        SceneObject* object = Part("InvitePanel")->FindDeep(list);
        SceneObject* found = object ? object->FindDeep("Row" + std::to_string(row)) : nullptr;
        return found ? found->FindDeep("Invite")->Get<UiButton>() : nullptr;
    }
    // Checks nothing, so the row must exist. The wait in the first test asks RowButton beforehand
    // for this reason.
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
    stage.Run(0.62f); // on its way
    // The answer for "pa" can still arrive after this change, and must not replace the rows for
    // "momo".
    field.SetText("momo");
    ASSERT_TRUE(stage.Until([&] { return RowButton("Results", 0) && NameInRow(0) == "Momo"; }));
    EXPECT_EQ(NameInRow(1), "Momo99"); // nobody wants to meet the blocked one
    stage.Run(1);
    field.SetText("m");
    stage.Run(1);
    // Names such as Momo begin with this letter, so the empty list shows that a single letter
    // finds nobody.
    EXPECT_FALSE(RowButton("Results", 0));
}

TEST_F(Invites, CanBeSentAgainAfterARefusal) {
    ASSERT_TRUE(stage.Get(RoomSession::CreateAsync()));
    const auto setSeats = [&](const char* state) {
        // Seat 0 is left as it is. Each change is awaited before the next one is sent.
        for (int seat = 1; seat < RoomSession::SeatCount; ++seat) {
            stage.Get(RoomSession::SetSeatAsync(seat, state));
        }
    };
    setSeats("locked");
    InvitePanel::Open().SearchNow("pa");
    ASSERT_TRUE(stage.Until([&] { return RowButton("Results", 1) != nullptr; }));
    stage.Run(0.5f);
    const auto press = [&] {
        stage.Tap(RowButton("Results", 1)->Object());
        // The button is locked as soon as it is tapped, so a second tap can't send the invitation
        // twice.
        EXPECT_FALSE(RowButton("Results", 1)->IsInteractable());
    };
    press();
    EXPECT_TRUE(stage.Until([&] { return RowButton("Results", 1)->IsInteractable(); })); // no seat was left
    setSeats("open");
    press();
    EXPECT_TRUE(stage.Until([] { return RoomSession::IsInvited("m_search_pastar"); }));
    // After a success the button stays locked, unlike after the refusal above.
    EXPECT_FALSE(RowButton("Results", 1)->IsInteractable());
}

TEST_F(Invites, WaitUntilThePlayerCanAnswer) {
    UiPopup& popup = UiPopups::Alert("common.ok", "common.ok");
    ASSERT_TRUE(stage.Receive());
    ASSERT_TRUE(stage.Receive());
    stage.Run(1);
    // Both invitations are pending, but no banner may cover or follow the open popup until it is
    // closed.
    EXPECT_FALSE(InviteToast::Showing());
    popup.Close();
    ASSERT_TRUE(stage.Until([] { return InviteToast::Showing() != nullptr; }));
    // Pending lists the oldest first. The ids are copied because declining and joining change that
    // list.
    const std::string newest = RoomInvites::Pending().back().Id, older = RoomInvites::Pending().front().Id;
    EXPECT_EQ(InviteToast::Showing()->Id, newest);
    stage.Run(1);
    SceneObject& card = *Part("InviteToast")->FindDeep("Card");
    stage.Menu.PressPlay(); // the banner gives way, and comes back
    stage.Run(1);
    EXPECT_FALSE(card.IsActive());
    stage.Menu.CancelMatchmaking();
    stage.Run(1);
    EXPECT_TRUE(card.IsActive());

    stage.Tap(*card.FindDeep("Decline"));
    // The banner moves on to the older invitation and reuses the same card, so the reference stays
    // valid.
    ASSERT_TRUE(stage.Until([&] { return InviteToast::Showing() && InviteToast::Showing()->Id == older; }));
    stage.Run(1);
    stage.Tap(*card.FindDeep("Join"));
    EXPECT_TRUE(stage.Until([] { return RoomSession::InRoom(); }));
    EXPECT_TRUE(RoomInvites::Pending().empty());
    EXPECT_FALSE(RoomSession::IsHost());
    stage.Run(1);
    EXPECT_FALSE(card.IsActive());
}

TEST_F(Invites, LeaveTheScreenWhenTheyRunOut) {
    ASSERT_TRUE(stage.Receive());
    ASSERT_TRUE(stage.Until([] { return InviteToast::Showing() != nullptr; }));
    // The clock stands exactly at the second of expiry, which already counts as expired.
    Clock::FreezeUtc(InviteToast::Showing()->ExpiresUtc * 1000);
    stage.Run(1);
    EXPECT_FALSE(InviteToast::Showing());
    EXPECT_FALSE(Part("InviteToast")->FindDeep("Card")->IsActive());
}
