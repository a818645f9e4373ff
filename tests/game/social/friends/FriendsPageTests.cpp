/*
 * Tests the friends page inside the main menu, against a staged server whose answers can be held
 * back or refused. The fixture shows the menu, and Open goes online before it opens the page. One
 * group of tests runs the same checks for each kind of request: sent once, possible again after an
 * error, and harmless when the page closes before the answer. The others change the staged list
 * and look at which rows are built, replaced or left alone, and at what the page says about codes
 * and the connection.
 */
#include "game/social/friends/FriendsPage.h"

#include "engine/app/Clipboard.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ScrollView.h"
#include "game/menu/MainMenu.h"
#include "game/online/FriendsHub.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "tests/game/social/StagedServer.h"

namespace {
struct FriendsPageTest : testing::Test {
    // The members depend on this order: the friends are part of the stage's server, and the menu
    // is built on the UI root after the stage exists.
    OnlinePlayer stage;
    StagedFriends& people = stage.Server->People;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());

    FriendsPageTest() { menu.Show(true); }
    void Open() {
        stage.GoOnline();
        stage.Run(4); // until the welcome messages are gone
        menu.OpenPage<FriendsPage>();
        stage.Run(1);
    }
    // Follows a path whose parts may lie at any depth below each other. "Row0/Accept" first finds
    // Row0, cuts off five characters, and then searches for Accept inside that row. A missing part
    // gives null, and min keeps the last part from being cut beyond its end.
    SceneObject* Find(std::string_view path) const {
        SceneObject* from = &menu.Object();
        for (std::size_t end; from && !path.empty(); path.remove_prefix(std::min(end + 1, path.size()))) {
            end = std::min(path.find('/'), path.size());
            from = from->FindDeep(path.substr(0, end));
        }
        return from;
    }
    UiButton& Button(std::string_view path) const { return *Find(path)->Get<UiButton>(); }
    std::string Text(std::string_view path) const { return Find(path)->Get<Label>()->Text(); }
    void Tap(std::string_view path) { stage.Tap(*Find(path)); }
    static int Toasts() { return UiRoot::ToastLayer().Object().ChildCount(); }
};

// A request to the server, the player it concerns, and the button that sends it.
struct Request {
    const char* Name;
    FriendState State;
    const char* Button;
    // The button first opens a question, and only Button1 in its footer sends the request.
    bool Confirms = false;
};
const Request Requests[] = {{"Accept", FriendState::IncomingRequest, "Row0/Accept"},
                            {"Decline", FriendState::IncomingRequest, "Row0/Decline"},
                            {"Cancel", FriendState::OutgoingRequest, "Row0/Remove"},
                            {"Remove", FriendState::Friend, "Row0/Remove", true},
                            {"Add", FriendState::Friend, "Code/Add"}};

struct FriendRequests : FriendsPageTest, testing::WithParamInterface<Request> {
    void Ask() {
        // Filled in before every attempt, because a successful request empties the field.
        if (std::string_view(GetParam().Name) == "Add") Find("Field")->Get<InputField>()->SetText("some_body");
        Tap(GetParam().Button);
        if (!GetParam().Confirms) return;
        stage.Run(0.6f);
        stage.Tap(*UiPopups::Top()->Footer().Object().Find("Button1"));
    }
};
} // namespace

TEST_P(FriendRequests, AreSentOnceAndCanBeRetried) {
    people.Know("Momo", GetParam().State);
    Open();
    int asked = 0;
    // Covers the error codes from 0 to Timeout. A code added after Timeout would not be tried
    // until this limit is changed.
    for (int code = 0; code <= static_cast<int>(BackendErrorCode::Timeout); ++code) {
        UiToasts::Clear();
        people.Server.Refusal = static_cast<BackendErrorCode>(code);
        // With the answer held back, the second tap comes while the first request is still
        // running. It must neither send another one nor open the question again, so the counter
        // rises by one per round.
        people.Server.Held = true;
        Ask();
        Tap(GetParam().Button);
        stage.Run(0.3f);
        EXPECT_EQ(people.Server.Asked, ++asked) << code;
        EXPECT_FALSE(UiPopups::AnyOpen());
        people.Server.Held = false;
        stage.Run(0.3f);
        // A refused request may show one toast at most, and its button has to work again for the
        // next round.
        EXPECT_LE(Toasts(), 1) << code;
        ASSERT_TRUE(Button(GetParam().Button).IsInteractable()) << code;
    }
    // Without a refusal the same button must succeed, which proves that the earlier errors left
    // nothing blocked.
    people.Server.Refusal.reset();
    Ask();
    stage.Run(0.5f);
    EXPECT_EQ(people.Server.Asked, asked + 1);
}

TEST_P(FriendRequests, EndWithThePage) {
    people.Know("Momo", GetParam().State);
    Open();
    people.Server.Held = true;
    Ask();
    // The page closes while its request is unanswered. The answer released below then finds no
    // page, and must neither send anything again nor disturb the home screen.
    menu.ClosePage();
    stage.Run(1);
    ASSERT_TRUE(menu.IsHome());
    people.Server.Held = false;
    stage.Run(0.5f);
    EXPECT_EQ(people.Server.Asked, 1);
    EXPECT_EQ(menu.AuditState(), "home");
}
INSTANTIATE_TEST_SUITE_P(Each, FriendRequests, testing::ValuesIn(Requests),
                         [](const auto& request) { return std::string(request.param.Name); });

// The page reloads the list regularly while it is open.
TEST_F(FriendsPageTest, RebuildsOnlyChangedRows) {
    people.Know("Pudding", FriendState::IncomingRequest);
    people.Know("Momo", FriendState::Friend);
    people.Know("Waffle", FriendState::Friend);
    // Undress everybody: a hat appears only when its picture is loaded, which would change the number of objects.
    for (FriendInfo& info : people.List) info.Activity.clear();
    Open();
    // Counts the objects of the whole menu, so rows that were added without removing the old ones
    // would show.
    const auto count = [&] {
        std::vector<RectTransform*> all;
        menu.Object().Collect(all, true);
        return all.size();
    };
    // These references become false when their object is destroyed, so they tell a kept row from
    // one that was built anew.
    const Ref accept(Find("Row0/Accept")), waffle(Find("Row2"));
    const std::size_t before = count();
    // The list reloads while the finger is down. If the unchanged row were rebuilt, the button
    // under the finger would be gone and lifting it would send no request.
    stage.Press(*accept);
    people.Changed();
    stage.Run(0.1f);
    EXPECT_EQ(count(), before);
    stage.Lift();
    stage.Run(0.5f);
    EXPECT_EQ(people.Server.Asked, 1) << "the finger was on the button all the time";

    // The ids follow the order of the Know calls, so player2 is Waffle, who was in Row2. Coming
    // online changes both his place and his looks, so his old row must not be reused as it was.
    people.Find("player2").Presence = Presence::Online; // this friend is now the first one in the list
    people.Find("player0").SinceUtc = 5000;
    people.Changed();
    stage.Run(1);
    EXPECT_EQ(Text("Row0/Name"), "Waffle");
    EXPECT_FALSE(waffle) << "he looks different";
}

TEST_F(FriendsPageTest, BuildsOnlyVisibleRows) {
    for (int friends = 0; friends < 50; ++friends) people.Know(fmt::format("Waffle {}", friends), FriendState::Friend);
    Open();
    // At the top of the list Row4 already exists and Row7 does not, although there are 50 friends.
    EXPECT_TRUE(Find("Row4"));
    EXPECT_FALSE(Find("Row7"));
    // Position 0 is the bottom of the list, where the last of the 50 rows gets built. Row0 still
    // exists then but is switched off.
    Find("FriendsPage/List")->Get<ScrollView>()->SetVerticalPosition(0);
    stage.Run(0.1f);
    EXPECT_EQ(Text("Row49/Name"), "Waffle 49");
    EXPECT_FALSE(Find("Row0")->IsActive());
}

TEST_F(FriendsPageTest, FollowsTheConnection) {
    menu.OpenPage<FriendsPage>();
    stage.Run(0.5f);
    EXPECT_EQ(Text("CodeRow/Code"), "Offline");
    // Gives the clipboard a known text, which copying must leave alone as long as there is no code
    // to copy.
    Clipboard::SetText("mine");
    FriendsPage::CopyCode();
    EXPECT_EQ(Clipboard::Text(), "mine");
    // Holds the list back before going online, so that the page can be seen loading. It may say
    // that there are no friends only after the answer has come, not while it is still waiting.
    people.RefreshHeld = true;
    stage.GoOnline();
    EXPECT_EQ(Text("CodeRow/Code"), FriendsHub::MyCode());
    EXPECT_TRUE(Find("Loading")->IsActive());
    EXPECT_FALSE(Find("FriendsPage/Empty")->IsActive());
    people.RefreshHeld = false;
    stage.Run(0.5f);
    EXPECT_TRUE(Find("FriendsPage/Empty")->IsActive());
    Tap("Copy");
    EXPECT_EQ(Clipboard::Text(), FriendsHub::MyCode());
}

// The field accepts friend codes in any spelling and says what is wrong with others.
TEST_F(FriendsPageTest, ReportsTheResultOfAddingACode) {
    people.Know("Momo", FriendState::Friend);
    Open();
    const std::string known = people.List.front().Code;
    // The first three are turned down on the device, so the server is asked only once in all. The
    // last one has lower case letters and extra spaces and is accepted nevertheless.
    const std::pair<std::string, std::string_view> cases[] = {{"", "friends.status.invalid"},
                                                              {FriendsHub::MyCode(), "friends.status.self"},
                                                              {known, "friends.status.duplicate"},
                                                              {" norble 7zht 5gel ", "friends.status.sent"}};
    auto& field = *Find("Field")->Get<InputField>();
    for (const auto& [typed, status] : cases) {
        field.SetText(typed);
        Tap("Code/Add");
        stage.Run(0.5f);
        EXPECT_EQ(Text("Status"), Loc::Get(status)) << typed;
    }
    // Only a code that was sent clears the field.
    EXPECT_EQ(field.Text(), "");
    EXPECT_EQ(people.Server.Asked, 1);
}
