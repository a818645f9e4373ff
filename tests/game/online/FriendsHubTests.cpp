/*
 * Runs the friend list against a test server on which the other players are created by plain
 * requests. A test acts for the player through FriendsHub, and for somebody else through
 * Server.Ask with the token that NewPlayer returned. The hub works on its own list of rows, so the
 * tests refresh it, or wait, before they expect to see what the other side did. Start has to come
 * before whatever needs the server to answer the hub.
 */
#include "game/online/FriendsHub.h"

#include "game/backend/FriendCodes.h"
#include "game/backend/IFriendsService.h"
#include "game/online/FriendRow.h"
#include "game/online/PlayerSafety.h"
#include "game/online/PublicLook.h"
#include "tests/game/online/OnlineGame.h"

#include "engine/base/Crypto.h"

namespace {
struct Friends : testing::Test {
    // Another player with an account on the server.
    struct Player {
        std::string Id, Token, Code;
    };
    Player NewPlayer(const std::string& name) {
        // A new secret for each call leads to a separate guest account.
        const ApiAnswer session =
            game.Server.Ask("POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", Crypto::Guid()}});
        Player player{session["accountId"].Text(), session["accessToken"].Text(), {}};
        // The code is computed from the id, so it needs no request.
        player.Code = FriendCodes::Pretty(FriendCodes::FromPlayerId(player.Id));
        game.Server.Ask("PUT", "/api/me/name", JsonValue::Object{{"name", name}}, player.Token);
        return player;
    }
    void Start() {
        game.Start();
        // Being online does not mean that the first list has arrived, and the tests compare its
        // rows.
        ASSERT_TRUE(game.Until([] { return FriendsHub::Loaded() && !FriendsHub::Busy(); }));
    }
    FriendAddResult Add(const std::string& input) { return game.Get(FriendsHub::AddAsync(input)); }

    OnlineGame game{true};
};
} // namespace

TEST_F(Friends, AreFoundByCodeAndAccepted) {
    EXPECT_EQ(Add("NORBLE-7ZHT-5GEL"), FriendAddResult::Offline);
    Start();
    const Player pamuk = NewPlayer("Pamuk"), minik = NewPlayer("Minik");
    EXPECT_EQ(Add("  "), FriendAddResult::Invalid);
    // The blanks are trimmed before the comparison. Otherwise the player's own code would not be
    // recognised.
    EXPECT_EQ(Add(" " + FriendsHub::MyCode() + " "), FriendAddResult::Self);
    EXPECT_EQ(Add("nobody_here"), FriendAddResult::NotFound);
    EXPECT_EQ(Add(pamuk.Code), FriendAddResult::Added);
    EXPECT_EQ(Add(pamuk.Code), FriendAddResult::Duplicate);

    const JsonValue me = JsonValue::Object{{"id", OnlineServices::PlayerId()}};
    ASSERT_TRUE(game.Server.Ask("POST", "/api/friends", me, minik.Token).Ok());
    // Minik's request went straight to the server, so the hub learns of it by asking again.
    game.Get(FriendsHub::RefreshAsync());
    ASSERT_EQ(FriendsHub::Rows().size(), 2);
    EXPECT_EQ(FriendsHub::Rows().front().Name, "Minik"); // requests to the player come first
    for (const FriendRow& row : FriendsHub::Rows())
        EXPECT_EQ(row.Color, PublicLook::ColorOf(row.PlayerId)) << "as among those to invite";
    EXPECT_TRUE(game.Get(FriendsHub::AcceptAsync(FriendsHub::Rows().front())));
    // Minik is a friend now, while Pamuk has not answered and still counts as outgoing.
    EXPECT_EQ(FriendsHub::FriendCount(), 1);
    EXPECT_EQ(FriendsHub::OutgoingCount(), 1);
    EXPECT_TRUE(game.Get(FriendsHub::RemoveAsync(*FriendsHub::Find(pamuk.Id))));
    EXPECT_EQ(FriendsHub::Rows().size(), 1);
}

TEST_F(Friends, DisappearWhenTheyWithdrawTheirRequest) {
    Start();
    const Player shy = NewPlayer("Shy");
    game.Server.Ask("POST", "/api/friends", JsonValue::Object{{"id", OnlineServices::PlayerId()}}, shy.Token);
    game.Get(FriendsHub::RefreshAsync());
    ASSERT_EQ(FriendsHub::IncomingCount(), 1);
    game.Server.Ask("DELETE", "/api/friends/" + OnlineServices::PlayerId(), {}, shy.Token);
    // The hub still shows the withdrawn request, because nothing has refreshed it. Accepting it
    // fails, and the stale row then goes away without a call to RefreshAsync.
    EXPECT_FALSE(game.Get(FriendsHub::AcceptAsync(FriendsHub::Rows().front())));
    EXPECT_TRUE(game.Until([] { return FriendsHub::Rows().empty(); }));
}

TEST_F(Friends, AreRemovedWhenBlocked) {
    Start();
    const Player pest = NewPlayer("Pest");
    ASSERT_EQ(Add(pest.Code), FriendAddResult::Added);
    PlayerSafety::Block(pest.Id, "Pest");
    // Blocking somebody twice, oneself or a bot adds no entry, so the four calls leave a list of
    // one.
    PlayerSafety::Block(pest.Id, "Pest");
    PlayerSafety::Block(OnlineServices::PlayerId(), "me");
    PlayerSafety::Block("m_bot_bot.fistik", "a bot");
    EXPECT_EQ(PlayerSafety::Blocked().size(), 1);
    EXPECT_TRUE(FriendsHub::Rows().empty());
    EXPECT_NE(PlayerSafety::DisplayName("Pest", pest.Id), "Pest");
    // The hub drops its row at once, but the list of the backend needs some frames to follow.
    EXPECT_TRUE(game.Until([] { return Backend::Friends().All().empty(); }));
    EXPECT_TRUE(game.Until([&] { // the server refuses new requests from a blocked player
        const JsonValue me = JsonValue::Object{{"id", OnlineServices::PlayerId()}};
        // The block reaches the server some frames later, so the request is repeated until it is
        // refused.
        return game.Server.Ask("POST", "/api/friends", me, pest.Token).Status == 404;
    }));
    PlayerSafety::Unblock(PlayerSafety::Blocked().front().PlayerId);
    EXPECT_EQ(PlayerSafety::DisplayName("Pest", pest.Id), "Pest");
}

TEST_F(Friends, OfOldVersionsAreImportedDespiteAnOutage) {
    const Player old = NewPlayer("Eski");
    GuestAccount::Current()->Friends.push_back({.Code = FriendCodes::FromPlayerId(old.Id)});
    // The import during the start cannot succeed while this lasts. The old entry has to be kept,
    // so that RefreshAsync can try it again after Heal().
    game.Server.Fail({.Where = "POST /api/friends", .Count = 0});
    Start();
    EXPECT_TRUE(FriendsHub::Rows().empty());
    game.Server.Heal();
    game.Get(FriendsHub::RefreshAsync());
    ASSERT_TRUE(FriendsHub::Find(old.Id));

    game.Get(FriendsHub::RemoveAsync(*FriendsHub::Find(old.Id)));
    game.Get(FriendsHub::RefreshAsync());
    EXPECT_FALSE(FriendsHub::Find(old.Id)); // friends from old versions are imported only once
}
