/*
 * Drives the friends list of the simulated backend through requests, presence changes, searches
 * and refusals. The tests change the list through the service, let simulated time pass with Wait,
 * and read the list again through Find or Names. After a start the list has to be fetched with
 * RefreshAsync before stored friends show up. Expected values are exact, so they also fix the
 * order of the list and the form of the generated ids.
 */
#include "game/backend/FlatJson.h"
#include "game/backend/FriendCodes.h"
#include "game/backend/IFriendsService.h"
#include "tests/game/offline/OfflineDevice.h"

#include <fmt/format.h>

namespace {
using testing::ElementsAre;
using enum BackendErrorCode;

struct OfflineFriends : OfflineDevice {
    IFriendsService& Friends() { return backend->Friends(); }
    // Returns a pointer into the service's own list, or null if the name is absent. Copy the entry
    // before time passes, because the list can change then.
    const FriendInfo* Find(std::string_view name) {
        const auto found = std::ranges::find(Friends().All(), name, &FriendInfo::Name);
        return found == Friends().All().end() ? nullptr : &*found;
    }
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const FriendInfo& entry : Friends().All()) names.push_back(entry.Name);
        return names;
    }
};
} // namespace

TEST_F(OfflineFriends, AcceptARequestThenComeAndGo) {
    Options.RandomMetadata = [](SeededRandom&) { return R"({"style":"lava"})"; };
    Start();
    Await(Friends().RefreshAsync());
    // The spaces around the name are dropped, and the id comes from the name in lower case with an
    // underscore for the inner space.
    const FriendInfo asked = Await(Friends().AddByNameAsync(" Mavi Kaplan "));
    EXPECT_EQ(asked.PlayerId, "m_name_mavi_kaplan");
    EXPECT_EQ(asked.State, FriendState::OutgoingRequest);
    EXPECT_EQ(asked.Presence, Presence::Offline);
    // The answer comes later than 3 seconds after the request and within 11, which is 3 + 8.
    Wait(3);
    EXPECT_EQ(Find("Mavi Kaplan")->State, FriendState::OutgoingRequest);
    Wait(8);
    const FriendInfo accepted = *Find("Mavi Kaplan");
    EXPECT_EQ(accepted.State, FriendState::Friend);
    EXPECT_EQ(accepted.Presence, Presence::Online);
    // The backend adds the mode to the metadata supplied by the option and keeps the style.
    EXPECT_EQ(accepted.Activity, R"({"style":"lava","mode":"menu"})");

    std::set<Presence> seen;
    // One look per minute for an hour gives the friend time to pass through all three presences.
    for (int minutes = 0; minutes < 60; ++minutes) {
        Wait(60);
        const FriendInfo now = *Find("Mavi Kaplan");
        seen.insert(now.Presence);
        EXPECT_EQ(FlatJson::Read(now.Activity).Get("mode"), now.Presence == Presence::Busy ? "match" : "menu");
    }
    EXPECT_THAT(seen, ElementsAre(Presence::Offline, Presence::Online, Presence::Busy));
    EXPECT_EQ(Start().Friends().All().size(), 0u); // the list is empty until it is fetched
    Await(Friends().RefreshAsync());
    EXPECT_TRUE(Find("Mavi Kaplan"));
}

TEST_F(OfflineFriends, HaveOneRequestFromAStrangerAtATime) {
    Start();
    Await(Friends().RefreshAsync());
    const auto requests = [&] {
        return std::ranges::count(Friends().All(), FriendState::IncomingRequest, &FriendInfo::State);
    };
    Wait(300);
    EXPECT_EQ(requests(), 0); // players without friends get no requests
    Await(Friends().AddByNameAsync("Mavi"));
    Wait(15);
    ASSERT_EQ(requests(), 1);
    // A long wait brings no second request while the first is unanswered.
    Wait(1000);
    ASSERT_EQ(requests(), 1);

    // Incoming requests are sorted before other entries, so the front is the stranger and not
    // Mavi.
    const FriendInfo stranger = Friends().All().front();
    Await(Friends().AddByIdAsync(stranger.PlayerId)); // the stranger has sent a request already
    EXPECT_EQ(Find(stranger.Name)->State, FriendState::Friend);
    Wait(2);
    EXPECT_EQ(requests(), 1); // the next request was waiting
    // Removing an incoming request declines it. The front is again the request, now ahead of two
    // other entries.
    Await(Friends().RemoveAsync(Friends().All().front().PlayerId));
    EXPECT_EQ(requests(), 0);
}

TEST_F(OfflineFriends, AreSortedByImportance) {
    const std::string me = Start().PlayerId();
    std::string items;
    const auto add = [&](const std::string& owner, const char* name, int state, int presence, int since) {
        items +=
            (items.empty() ? "" : ",")
            + fmt::format(
                R"({{"OwnerId":"{}","PlayerId":"{}","Name":"{}","State":{},"Presence":{},"SinceUtc":{},"NextFlipUtc":9000000000}})",
                owner, name, name, state, presence, since);
    };
    // The request to answer comes first and the one still unanswered by the other side last,
    // although its time of 99 is the highest. Friends who are present go before those who are
    // away. Busy and online count the same, so their times decide: 40, 30, 20.
    add(me, "asked", 2, 0, 99);
    add(me, "away", 0, 0, 50);
    add(me, "online", 0, 1, 20);
    add(me, "busy", 0, 2, 30);
    add(me, "asks", 1, 1, 10);
    add(me, "online later", 0, 1, 40);
    // This entry belongs to another owner and must not appear in the list.
    add("m_other", "somebody else's", 0, 1, 40);
    // The file is written after the start, so the refresh below has to read it from the folder.
    folder.Put("mock_backend/friends.json", "{\"Items\":[" + items + "]}");
    Await(Friends().RefreshAsync());
    EXPECT_THAT(Names(), ElementsAre("asks", "online later", "busy", "online", "away", "asked"));

    Await(backend->Auth().SignOutAsync());
    EXPECT_THAT(Names(), ElementsAre());
}

TEST_F(OfflineFriends, AreFoundByTheirNamesAmongStrangers) {
    Start();
    Await(Friends().RefreshAsync());
    Await(Friends().AddByNameAsync("Big MOCHI"));
    Wait(10);
    // Spaces and case do not matter. The friend is found by letters in the middle of the name and
    // listed before the strangers.
    const std::vector<PlayerSearchResult> found = Await(Friends().SearchPlayersAsync(" mO "));
    std::vector<std::string> names;
    for (const PlayerSearchResult& player : found) names.push_back(player.Name);
    EXPECT_THAT(names, ElementsAre("Big MOCHI", "Mo", "MoStar", "Mo99", "Mo_TR", "MoKid", "MoJelly", "MoPro"));
    EXPECT_TRUE(found[0].IsFriend);
    EXPECT_FALSE(found[1].IsFriend);
    EXPECT_EQ(found[2].PlayerId, "m_search_mostar");
    // The same query in another case must give a stranger the same presence, so results do not
    // flicker between searches.
    EXPECT_EQ(Await(Friends().SearchPlayersAsync("MO"))[5].Presence, found[5].Presence);
}

TEST_F(OfflineFriends, ReportWhyTheyRefuse) {
    Start();
    const std::string own = FriendCodes::Pretty(FriendCodes::FromPlayerId(backend->PlayerId()));
    EXPECT_EQ(Refusal(Friends().AddByCodeAsync("hello")), Refused(InvalidInput, "not a friend code"));
    EXPECT_EQ(Refusal(Friends().AddByCodeAsync(own)), Refused(InvalidInput, "own code"));
    EXPECT_EQ(Refusal(Friends().AddByNameAsync(" x ")), Refused(InvalidInput, "name too short"));
    EXPECT_EQ(Refusal(Friends().AddByIdAsync("")), Refused(InvalidInput, "no id"));
    EXPECT_EQ(Refusal(Friends().AcceptAsync("m_nobody")), Refused(NotFound, "no request"));
    EXPECT_EQ(Refusal(Friends().SearchPlayersAsync(" x ")), Refused(InvalidInput, "query too short"));

    // Fifty entries fill the list. The duplicate check comes before the check for space, so m_7 is
    // reported as already there and not as a full list.
    for (int number = 0; number < 50; ++number) Await(Friends().AddByIdAsync("m_" + std::to_string(number)));
    EXPECT_EQ(Refusal(Friends().AddByIdAsync("m_7")), Refused(AlreadyExists, "already on the list"));
    EXPECT_EQ(Refusal(Friends().AddByIdAsync("m_50")), Refused(Full, "list full"));

    Options.SimulateWorld = false;
    Start();
    EXPECT_EQ(Refusal(Friends().AddByIdAsync("m_50")), Refused(Offline, "friends needs a connection"));
    // Without the simulated world a refresh does not fail; it leaves an empty list.
    Await(Friends().RefreshAsync());
    EXPECT_THAT(Names(), ElementsAre());
}
