/*
 * Plays one long story through the real menus with the mock services: naming, consent, friends,
 * blocking, settings, accounts and leaderboards. The steps are methods of the fixture and depend
 * on their order, because each starts on the page or popup where the one before stopped. The test
 * wraps them in ASSERT_NO_FATAL_FAILURE, since a failed ASSERT leaves just the method it stands in
 * and the story would otherwise go on from a wrong place. The account of an earlier player is
 * written to disk as files that the mock server then finds.
 */
#include "engine/base/Crypto.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/Files.h"
#include "engine/store/Json.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/IAuthService.h"
#include "game/menu/MainMenu.h"
#include "game/offline/MockAuth.h"
#include "game/online/CloudSync.h"
#include "game/online/FriendsHub.h"
#include "game/online/OnlineServices.h"
#include "game/online/PlayerSafety.h"
#include "game/online/Privacy.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/social/account/AccountFlows.h"
#include "game/social/leaderboards/LeaderboardPage.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToggle.h"
#include "game/ui/text/Loc.h"
#include "tests/game/support/NewPlayer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// Everything that players do with their name, their account and other players, from the first start on a device without
// a server.
struct SocialRoad : testing::Test {
    NewPlayer player;
    // Dereferences the instance, so it may be called only after EnterMenu has led to the menu.
    MainMenu& Menu() const { return *MainMenu::Instance(); }

    // Creates the account of an earlier player on this device.
    static void LeaveBehind(const std::string& username, const std::string& password) {
        // The hash is made from a fixed prefix and the password. It has to match the way the mock
        // server hashes what is typed, or the sign-in would be refused.
        const MockAccountFile account{.PlayerId = "m_0123456789abcdef01234567",
                                      .PlayerName = "Pudding",
                                      .Username = username,
                                      .PasswordHash = Crypto::Hex(Crypto::Sha256("vextramol:" + password)),
                                      .Linked = "Guest,Username",
                                      .CreatedUtc = 1};
        // A copy, so the player who is signed in keeps his own values. The 5000 XP are what the
        // menu is expected to show after the switch.
        PlayerProfile profile = *GuestAccount::Current();
        profile.Id = "g_0123456789abcdef0123456789abcdef";
        profile.Name = "Pudding";
        profile.Color = "pink";
        profile.Xp = 5000;
        profile.SeasonPoints = 500;
        // The profile is JSON inside JSON: it is written to a text first, and that text becomes
        // the value of "Json" in the saved item.
        const std::string envelope =
            Json::Write(JsonValue::Object{{"V", 1}, {"Profile", GuestAccount::ToJson(profile, false)}});
        const JsonValue save = JsonValue::Object{
            {"PlayerId", account.PlayerId},
            {"Items", JsonValue::List{JsonValue::Object{{"Key", "profile"}, {"Json", envelope}, {"Version", 1}}}}};
        const Files::Path folder = Files::PersistentFolder() / "mock_backend";
        // The account is filed under its username and the save under its player id. For "pudding"
        // that is accounts/pudding.json, whose PlayerId leads to the file in the cloud folder.
        ASSERT_TRUE(Files::WriteNow(folder / "accounts" / (username + ".json"), Record::ToJson(account)));
        ASSERT_TRUE(Files::WriteNow(folder / "cloud" / (account.PlayerId + ".json"), Json::Write(save)));
    }
    // Empty while there is no account, so the waits below can ask at any moment of a switch.
    static std::string Username() { return OnlineServices::Account() ? OnlineServices::Account()->Username : ""; }

    // Starts at the home page and ends on the friends page with two friends: one who was asked and
    // one who asked.
    void FindFriends() {
        player.Tap("Social");
        ASSERT_EQ(Menu().AuditState(), "page:FriendsPage");
        // The code is computed from the id, so nothing here depends on how codes are spelled.
        player.Type({"Code", "Field"}, FriendCodes::Pretty(FriendCodes::FromPlayerId("pamuk")));
        player.Tap({"Code", "Add"});
        ASSERT_TRUE(player.Wait([] { return FriendsHub::FriendCount() == 1; })) << "he says yes";
        ASSERT_TRUE(player.Wait([] { return FriendsHub::IncomingCount() > 0; })) << "somebody asks";
        // Gives the rows time to settle, so that Row0 is the request and stays in place while its
        // button is tapped.
        player.Game.Screen.Frame(60);
        player.Tap({"Row0", "Accept"});
        ASSERT_TRUE(player.Game.RunUntil([] { return FriendsHub::FriendCount() == 2; }));
        player.Game.Screen.Frame(60);
    }

    // Needs the two friends from before, since blocking must take one of them away and leave 1. It
    // ends with the settings still open on Tab3, where the next step goes on.
    void BlockOneAndForgiveHim() {
        player.Tap({"Row0", "Safety"});
        player.Tap("Block");
        player.Tap("Button1");
        ASSERT_EQ(PlayerSafety::Blocked().size(), 1u);
        EXPECT_EQ(FriendsHub::FriendCount(), 1);
        player.Tap("Back");
        player.Tap("Menu");
        player.Tap("Tab3");
        player.Tap("Blocked");
        player.Tap({"Row0", "Unblock"});
        EXPECT_TRUE(PlayerSafety::Blocked().empty());
        EXPECT_TRUE(player.Sees("Empty"));
        player.Tap("Close");
    }

    void VisitEverySetting() {
        // Tab0 comes last because the loop leaves its page open, and the language buttons tapped
        // afterwards are on it.
        const struct {
            const char *Tab, *Page;
            std::vector<std::string_view> Switches;
        } tabs[] = {{"Tab1", "Audio", {"Music", "Sfx", "Haptics"}},
                    {"Tab2", "Graphics", {"Battery"}},
                    {"Tab3", "Privacy", {"Analytics", "Diagnostics", "PersonalizedAds"}},
                    {"Tab4", "About", {}},
                    {"Tab0", "General", {}}};
        for (const auto& [tab, page, switches] : tabs) {
            SCOPED_TRACE(page);
            player.Tap(tab);
            EXPECT_TRUE(player.Sees(page));
            for (const std::string_view name : switches) {
                // The value is read before the tap and compared with its opposite, so the defaults
                // don't matter. The switches aren't set back, and the later steps run with the
                // changed settings.
                const UiToggle& toggle = *NewPlayer::Find({page, name, "Toggle"}).Get<UiToggle>();
                const bool before = toggle.Value();
                player.Tap({page, name, "Toggle"});
                EXPECT_EQ(toggle.Value(), !before) << name;
            }
        }
        // Buttons are found by the names of their objects and not by their texts, so Lang_en is
        // found while the game speaks Turkish.
        player.Tap("Lang_tr");
        EXPECT_EQ(Loc::CurrentCode(), "tr");
        player.Tap("Lang_en");
    }

    void KeepTheAccountSafeAndTryAnother() {
        // The username can change before the flow and the sync are done. Going on too early would
        // tap buttons while a request is still running.
        const auto isIdle = [] { return !AccountFlows::Busy() && !CloudSync::Syncing(); };
        LeaveBehind("pudding", "another-secret-2");
        player.Tap("Account");
        // The guest gets a username first. This is the account that signing out has to lead back
        // to at the end.
        player.Type({"LinkPage", "Name"}, "wobbles");
        player.Type({"LinkPage", "Pass"}, "my-own-secret-1");
        player.Tap("LinkUser");
        ASSERT_TRUE(player.Game.RunUntil([&] { return Username() == "wobbles" && isIdle(); }));

        player.Tap("Tab1");
        player.Type({"SignInPage", "Name"}, "pudding");
        player.Type({"SignInPage", "Pass"}, "another-secret-2");
        player.Tap("SignIn");
        // Signing in to another account replaces the progress on this device, so nothing is
        // switched until Button1 agrees.
        ASSERT_TRUE(player.Shows("Confirm"));
        int celebrations = 0, looks = 0;
        Menu().Profile().LevelReached.Add([&](int) { ++celebrations; });
        Menu().Season().TierReached.Add([&](int) { ++celebrations; });
        PlayerLook::Changed.Add([&] { ++looks; });
        player.Tap("Button1");
        ASSERT_TRUE(player.Game.RunUntil([&] { return Username() == "pudding" && isIdle(); }));
        EXPECT_EQ(GuestAccount::DisplayName(), "Pudding");
        player.Game.Screen.Frame(60);
        // The XP must arrive with the other account's save, but as its state and not as something
        // just earned. Hence no level or tier may be celebrated.
        EXPECT_EQ(Menu().Profile().ShownXp(), 5000);
        EXPECT_EQ(celebrations, 0) << "he was that far before";
        EXPECT_GT(looks, 0) << "another creature plays now";
        player.Tap("SignOut");
        player.Tap("Button1");
        ASSERT_TRUE(player.Game.RunUntil([&] { return Username() == "wobbles" && isIdle(); }));
        // Two popups are open by now, the account on top of the settings, and each needs a Close
        // of its own.
        player.Tap("Close");
        player.Tap("Close");
        ASSERT_FALSE(UiPopups::AnyOpen());
    }

    // Goes through 2 boards, 2 periods and 3 scopes, which makes 12 combinations.
    void LookAtEveryBoard() {
        player.Tap("Crowns");
        ASSERT_EQ(Menu().AuditState(), "page:LeaderboardPage");
        // The reference is valid until Back closes the page, so it isn't used after the loops.
        const auto& page = static_cast<const LeaderboardPage&>(*Menu().CurrentPage());
        for (const bool isSolo : {false, true}) {
            if (isSolo) player.Tap("Board");
            for (const char* period : {"Tab0", "Tab1"}) {
                // Both rows of tabs name their buttons Tab0, Tab1 and so on, so the path has to
                // say which row is meant.
                player.Tap({"Tabs", period});
                for (const char* scope : {"Tab0", "Tab1", "Tab2"}) {
                    SCOPED_TRACE(fmt::format("{} {} {}", isSolo, period, scope));
                    player.Tap({"Scope", scope});
                    ASSERT_TRUE(player.Game.RunUntil([&] { return page.Loaded(); }));
                    EXPECT_FALSE(player.Sees("Error"));
                    EXPECT_GT(NewPlayer::Find({"Pinned"}).ChildCount(), 0);
                }
            }
        }
        player.Tap("Back");
        EXPECT_EQ(Menu().AuditState(), "home");
    }
};

TEST_F(SocialRoad, LeadsFromTheFirstNameToEveryLeaderboard) {
    ASSERT_NO_FATAL_FAILURE(player.EnterMenu("Wobbles"));
    EXPECT_EQ(GuestAccount::DisplayName(), "Wobbles");
    ASSERT_TRUE(player.Shows("Consent"));
    player.Tap("Button1");
    EXPECT_TRUE(Privacy::AnalyticsConsent());
    ASSERT_NO_FATAL_FAILURE(FindFriends());
    ASSERT_NO_FATAL_FAILURE(BlockOneAndForgiveHim());
    ASSERT_NO_FATAL_FAILURE(VisitEverySetting());
    ASSERT_NO_FATAL_FAILURE(KeepTheAccountSafeAndTryAnother());
    // Signing out must bring back the name of this player too, after "Pudding" was shown for the
    // other account.
    EXPECT_EQ(GuestAccount::DisplayName(), "Wobbles");
    ASSERT_NO_FATAL_FAILURE(LookAtEveryBoard());
}
} // namespace
