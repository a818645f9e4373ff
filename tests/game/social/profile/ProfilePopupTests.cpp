/*
 * Checks what the profile popup shows of the guest account and which parts follow later changes.
 * Each test sets up the stage and the account first, opens the popup, and reads its labels by
 * their path in the body.
 */
#include "game/social/profile/ProfilePopup.h"

#include "engine/ui/Label.h"
#include "game/online/FriendsHub.h"
#include "game/ui/UiPopup.h"
#include "tests/game/social/AccountStage.h"
#include "tests/game/social/StagedServer.h"

namespace {
std::string Text(const UiPopup& popup, std::string_view path) {
    return popup.Body().Object().Find(path)->Get<Label>()->Text();
}
} // namespace

TEST(Profile, UpdatesTheNameButNotTheStatistics) {
    OnlinePlayer stage;
    PlayerProfile& profile = *GuestAccount::Current();
    profile.Matches = 12'345;
    UiPopup& popup = ProfilePopup::Open();
    stage.Run(0.6f);
    EXPECT_EQ(Text(popup, "Stat0/Value"), "12,345");
    // The number of matches is read when the popup opens, so this change must not appear, whereas
    // the new name must appear at once.
    profile.Matches = 1;
    GuestAccount::Rename("Pamuk");
    EXPECT_EQ(Text(popup, "Name"), "Pamuk");
    EXPECT_EQ(Text(popup, "Stat0/Value"), "12,345");
    popup.Close();
    stage.Run(0.6f);
    // Renaming after the popup has closed must not reach its destroyed labels or open it again.
    GuestAccount::Rename("Minik");
    EXPECT_FALSE(UiPopups::AnyOpen());
}

TEST(Profile, OpensWithoutAProfile) {
    OnlinePlayer stage;
    // Without a profile the popup falls back to a general name and to zeros.
    GuestAccount::Delete();
    UiPopup& popup = ProfilePopup::Open();
    stage.Run(0.6f);
    EXPECT_EQ(Text(popup, "Name"), Loc::Get("name.you"));
    EXPECT_EQ(Text(popup, "Stat1/Value"), "0");
}

// A friend code is of use only with a server, so a player who is alone sees a text about being
// offline in its place.
TEST(Profile, ShowsACodeOnlyWhereFriendsCanUseIt) {
    for (const auto place : {AccountStage::Place::Server, AccountStage::Place::Alone}) {
        AccountStage stage(place);
        UiPopup& popup = ProfilePopup::Open();
        stage.Run(0.6f);
        EXPECT_EQ(Text(popup, "Code/Value"),
                  place == AccountStage::Place::Server ? FriendsHub::MyCode() : Loc::Get("friends.code_offline"));
    }
}
