/*
 * Checks the friends list from the first request to the removal, along with its limits and the
 * search. The realm plays the other people: it supplies codes, answers requests and sends its own.
 * Such changes are read from the list only after a refresh, while the player's own actions show in
 * it at once.
 */
#include "game/backend/FriendCodes.h"
#include "tests/game/backend/suite/BackendSuite.h"

#include <algorithm>

class FriendSuite : public BackendSuite {
protected:
    // The current entry of this player in the friends list.
    FriendInfo Entry(const std::string& playerId) {
        const auto& all = Friends().All();
        const auto found = std::ranges::find(all, playerId, &FriendInfo::PlayerId);
        if (found == all.end()) throw std::runtime_error("not on the list");
        // Returns a copy, which stays valid when a later refresh changes the list.
        return *found;
    }
    // Goes the whole way to a friendship: ask, let the other player answer, refresh. The entry is
    // looked up again at the end because the one returned by the request still says
    // OutgoingRequest.
    FriendInfo Befriend() {
        const std::string id = Get(Friends().AddByCodeAsync(realm->FriendCode())).PlayerId;
        realm->AnswerRequests();
        Get(Friends().RefreshAsync());
        return Entry(id);
    }
};
RUN_SUITE(FriendSuite);

TEST_P(FriendSuite, ARequestBecomesAFriendship) {
    Get(Friends().RefreshAsync());
    EXPECT_TRUE(Friends().All().empty());
    int changes = 0;
    Friends().Changed.Add([&] { ++changes; });

    const std::string code = realm->FriendCode();
    // A code typed in its form for display must work as well; the entry then holds the plain code.
    const FriendInfo asked = Get(Friends().AddByCodeAsync(FriendCodes::Pretty(code)));
    EXPECT_EQ(asked.State, FriendState::OutgoingRequest);
    EXPECT_EQ(asked.Code, code);
    EXPECT_EQ(Entry(asked.PlayerId), asked);
    EXPECT_GT(changes, 0);

    realm->AnswerRequests();
    Get(Friends().RefreshAsync());
    const FriendInfo made = Entry(asked.PlayerId);
    EXPECT_EQ(made.State, FriendState::Friend);
    EXPECT_EQ(made.Presence, Presence::Online);
    // The time may move on when the request is accepted, but never back.
    EXPECT_GE(made.SinceUtc, asked.SinceUtc);

    Get(Friends().RemoveAsync(made.PlayerId));
    EXPECT_TRUE(Friends().All().empty());
    Get(Friends().RemoveAsync(made.PlayerId)); // removing a friend twice does no harm
    Get(Friends().RefreshAsync());
    EXPECT_TRUE(Friends().All().empty());
}

TEST_P(FriendSuite, ARequestFromAStrangerCanBeAccepted) {
    // An existing friend shows that accepting a stranger changes only that stranger's entry.
    const std::string first = Befriend().PlayerId;
    realm->AskForFriendship();
    Get(Friends().RefreshAsync());
    const auto request = std::ranges::find(Friends().All(), FriendState::IncomingRequest, &FriendInfo::State);
    ASSERT_NE(request, Friends().All().end());
    // Copied before accepting, which may change the list that the iterator points into.
    const std::string stranger = request->PlayerId;
    Get(Friends().AcceptAsync(stranger));
    EXPECT_EQ(Entry(stranger).State, FriendState::Friend);
    EXPECT_EQ(Entry(first).State, FriendState::Friend);
}

TEST_P(FriendSuite, RefusesInvalidRequests) {
    using enum BackendErrorCode;
    const std::string code = realm->FriendCode();
    Get(Friends().AddByCodeAsync(code));
    // A request that is still open already counts as existing.
    EXPECT_EQ(Code(Friends().AddByCodeAsync(code)), AlreadyExists);
    EXPECT_EQ(Code(Friends().AddByCodeAsync("NORBLE-0000-0000")), InvalidInput);
    // Players cannot add themselves.
    EXPECT_EQ(Code(Friends().AddByCodeAsync(Auth().Account()->FriendCode)), InvalidInput);
    // Spaces do not count towards the length, so " a " is a single letter and too short, here as
    // in the search below.
    EXPECT_EQ(Code(Friends().AddByNameAsync(" a ")), InvalidInput);
    EXPECT_EQ(Code(Friends().AddByIdAsync("")), InvalidInput);
    EXPECT_EQ(Code(Friends().AcceptAsync("nobody")), NotFound);
    EXPECT_EQ(Code(Friends().SearchPlayersAsync(" a ")), InvalidInput);
    // Only the first request is on the list; the refused ones left no entry.
    EXPECT_EQ(Friends().All().size(), 1u);
}

TEST_P(FriendSuite, TheListHoldsFiftyFriends) {
    // The test never has the requests answered, so open requests take up places too. Fifty fit and
    // the next one is refused.
    for (int count = 0; count < 50; ++count) Get(Friends().AddByCodeAsync(realm->FriendCode()));
    EXPECT_EQ(Code(Friends().AddByCodeAsync(realm->FriendCode())), BackendErrorCode::Full);
    EXPECT_EQ(Friends().All().size(), 50u);
}

TEST_P(FriendSuite, SearchFindsFriendsByTheirNames) {
    const FriendInfo somebody = Befriend();
    const std::vector<PlayerSearchResult> found = Get(Friends().SearchPlayersAsync(somebody.Name));
    const auto hit = std::ranges::find(found, somebody.PlayerId, &PlayerSearchResult::PlayerId);
    ASSERT_NE(hit, found.end());
    EXPECT_TRUE(hit->IsFriend);
    EXPECT_EQ(hit->Name, somebody.Name);
    EXPECT_EQ(hit->Code, somebody.Code);
}
