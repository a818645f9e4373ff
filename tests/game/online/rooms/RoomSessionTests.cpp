/*
 * Plays through the life of an online room, from creating, joining and starting to resetting and
 * leaving, against a test server. The local player acts through the static RoomSession, while
 * other players are plain accounts whose requests go to the server with their own tokens. A start
 * reaches the test through RoomSession::StartHandler, whose result says whether the game takes the
 * match. Tasks are completed with game.Get, and changes that arrive later from the server are
 * awaited with game.Until. Some tests hold a task unfinished on purpose, to overlap it with
 * another call.
 */
#include "game/online/rooms/RoomSession.h"

#include "engine/base/Crypto.h"
#include "engine/store/Resources.h"
#include "game/net/session/NetSession.h"
#include "game/online/PlayerSafety.h"
#include "game/online/rooms/RoomInvites.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomStart.h"
#include "game/online/rooms/StartWatch.h"
#include "tests/game/online/OnlineGame.h"
#include "tests/support/BuiltResources.h"

#include <fmt/format.h>

namespace {
struct Rooms : testing::Test {
    Rooms() { game.Start(); }

    // Another player with an account on the server.
    struct Player {
        std::string Id, Token;
    };
    // Signs in with a fresh GUID as the device secret, so two calls do not end up sharing an
    // account.
    Player NewPlayer() {
        const ApiAnswer session =
            game.Server.Ask("POST", "/api/auth/guest", JsonValue::Object{{"deviceSecret", Crypto::Guid()}});
        return {session["accountId"].Text(), session["accessToken"].Text()};
    }
    // A refused request is recorded as a failure but does not stop the test, so the caller may
    // still receive a body without the fields it reads.
    JsonValue Ask(const Player& player, std::string_view path, JsonValue body = JsonValue::Object()) {
        const ApiAnswer answer = game.Server.Ask("POST", path, std::move(body), player.Token);
        EXPECT_TRUE(answer.Ok()) << path << ": " << answer.Reason();
        return answer.Body;
    }
    // Needs a current room, because the code comes from RoomSession. The guest joins as ready, so
    // a test can go straight on to waiting for AllReady.
    void JoinMine(const Player& guest) {
        Ask(guest, "/api/rooms/join",
            JsonValue::Object{{"code", RoomSession::Code()},
                              {"member", JsonValue::Object{{"name", "Pamuk"}, {"ready", "1"}}}});
    }
    // Returns the "room" part of the answer, from which the tests take "code" for joining and "id"
    // for starting or inviting.
    JsonValue Open(const Player& host) {
        return Ask(host, "/api/rooms",
                   JsonValue::Object{{"name", "Lokum"},
                                     {"maxPlayers", 8},
                                     {"data", JsonValue::Object{{"mode", "sumo"}, {"state", "waiting"}}},
                                     {"member", JsonValue::Object{{"name", "Lokum"}, {"ready", "1"}}}})["room"];
    }

    OnlineGame game{true};
};
} // namespace

TEST_F(Rooms, AStartIsOfferedUntilItIsAcceptedOnce) {
    ASSERT_TRUE(game.Get(RoomSession::CreateAsync()));
    EXPECT_TRUE(RoomSession::IsHost());
    EXPECT_FALSE(RoomSession::IsPublic());
    EXPECT_FALSE(RoomSession::AllReady()); // there is nobody to play with yet
    EXPECT_FALSE(game.Get(RoomSession::StartAsync()));
    // A bot counts as a competitor: the host and the bot make two, which is enough for the start
    // below.
    ASSERT_TRUE(game.Get(RoomSession::SetSeatAsync(3, "bot")));
    EXPECT_EQ(RoomSession::Competitors(), 2);

    int offered = 0, taken = 0;
    RoomSession::StartHandler = [&](const RoomStart& start) {
        EXPECT_EQ(start.ModeId, "sumo");
        EXPECT_EQ(start.Bots, 1);
        EXPECT_TRUE(start.IsHost);
        // Refuses offers 1 and 2, where the second operand is not evaluated and taken stays 0.
        // Offer 3 raises taken to 1 and accepts. An offer after that would raise it to 2 and fail
        // the check below.
        return ++offered > 2 && ++taken;
    };
    ASSERT_TRUE(game.Get(RoomSession::StartAsync()));
    EXPECT_TRUE(game.Until([&] {
        RoomSession::Tick();
        return taken > 0;
    }));
    game.Get(RoomSession::SetReadyAsync(true)); // causes another update about the same start
    EXPECT_EQ(taken, 1);
    game.Server.Fail({.Where = "POST /api/rooms/*/data", .Status = 503, .Count = 1});
    // Repeated after an error; otherwise the room could never start another match.
    game.Get(RoomSession::ResetAfterMatchAsync());
    EXPECT_FALSE(RoomSession::IsStarting());
    ASSERT_TRUE(game.Get(RoomSession::StartAsync()));
    EXPECT_TRUE(RoomSession::IsStarting());
    // Nobody calls ResetAfterMatchAsync for this second match, so marking it as missed has to be
    // enough to end the starting state.
    RoomSession::MarkMissed(); // the server has reported that this match is over
    EXPECT_TRUE(game.Until([] { return !RoomSession::IsStarting(); }));
}

TEST_F(Rooms, ALateRepetitionDoesNotOpenTheRoomDuringTheNextMatch) {
    ASSERT_TRUE(game.Get(RoomSession::CreateAsync()));
    ASSERT_TRUE(game.Get(RoomSession::SetSeatAsync(3, "bot")));
    RoomSession::StartHandler = [](const RoomStart&) { return true; };
    ASSERT_TRUE(game.Get(RoomSession::StartAsync()));
    // The connection is cut although the server has carried out the request. The session cannot
    // tell this from a lost request, so the reset is sent again.
    game.Server.Fail({.Where = "POST /api/rooms/*/data", .Kind = ApiTrouble::Cut, .Count = 1, .Acts = true});
    // The task is kept instead of awaited, so the next start happens while the reset is still
    // under way.
    const Task<> reset = RoomSession::ResetAfterMatchAsync();
    ASSERT_TRUE(game.Until([] { return !RoomSession::IsStarting(); }));
    ASSERT_TRUE(game.Get(RoomSession::StartAsync()));
    game.Get(reset);
    // If the repeated reset overwrote the new start with the waiting state, this would be false.
    EXPECT_TRUE(RoomSession::IsStarting());
}

TEST_F(Rooms, AGuestWhoReturnsFirstDoesNotRejoinTheSameMatch) {
    const Player host = NewPlayer();
    const JsonValue room = Open(host);
    ASSERT_TRUE(game.Get(RoomSession::JoinAsync(room["code"].Text())));
    ASSERT_TRUE(game.Get(RoomSession::SetReadyAsync(true)));
    bool plays = false;
    // The assignment also yields true, so the start is accepted at the first offer.
    RoomSession::StartHandler = [&](const RoomStart&) { return plays = true; };
    Ask(host, fmt::format("/api/rooms/{}/start", room["id"].Text()));
    ASSERT_TRUE(game.Until([&] { return plays; }));
    EXPECT_FALSE(RoomSession::MissedStart());
    // A guest's reset does not reopen the room, so the start it has already played stays visible.
    // It now counts as missed, whereas during the match it did not.
    game.Get(RoomSession::ResetAfterMatchAsync());
    EXPECT_TRUE(RoomSession::IsStarting()) << "the host still looks at the results";
    EXPECT_TRUE(RoomSession::MissedStart());
}

TEST_F(Rooms, PlayOnTheHostsDeviceWhenNoServerIsFree) {
    Resources::SetFolder(BuiltResources); // contains the settings for finding the own network address
    ASSERT_TRUE(game.Get(RoomSession::CreateAsync()));
    JoinMine(NewPlayer());
    ASSERT_TRUE(game.Until([] { return RoomSession::AllReady(); }));
    // With 409 as the answer to the start, StartAsync has to fail and also close whatever it
    // opened on the way.
    game.Server.Fail({.Where = "POST /api/rooms/*/start", .Status = 409, .Count = 0});
    EXPECT_FALSE(game.Get(RoomSession::StartAsync()));
    EXPECT_FALSE(NetSession::IsActive()); // a session that stays open would block the next start
    game.Server.Heal();

    std::string address;
    RoomSession::StartHandler = [&](const RoomStart& start) {
        address = start.Address;
        return true;
    };
    ASSERT_TRUE(game.Get(RoomSession::StartAsync()));
    EXPECT_EQ(NetSession::IsHost(), !address.empty()); // without a network, everybody plays alone
    // The hosted session is tied to the code of the room. Leaving has to clear that code along
    // with the session, as checked below.
    if (NetSession::IsHost()) {
        EXPECT_EQ(NetSession::RequiredRoom, RoomSession::Code());
    }
    game.Get(RoomSession::LeaveAsync());
    EXPECT_FALSE(NetSession::IsActive());
    EXPECT_EQ(NetSession::RequiredRoom, "");
}

TEST_F(Rooms, APlayerWhoJoinsDuringAMatchWaitsForTheNext) {
    // Builds lobbies that differ in nothing but the name of the match, so the name alone decides
    // the outcomes below.
    const auto starting = [](const char* match) {
        return LobbyInfo{.Data = {{"state", "starting"}, {"match", match}, {"seed", "7"}}};
    };
    const auto take = [](const RoomStart&) { return true; };
    StartWatch watch;
    // Skipping m1 makes it a match that the player found already running: seeing it afterwards
    // offers nothing, and it counts as missed. The handler would accept any start, so an outcome
    // of Nothing comes from the watch itself.
    watch.Skip(starting("m1"));
    watch.See(starting("m1"));
    EXPECT_EQ(watch.Offer(starting("m1"), take), StartWatch::Outcome::Nothing);
    EXPECT_TRUE(watch.IsMissed(starting("m1")));
    watch.See(starting("m2"));
    // This start has been replaced by another one.
    EXPECT_EQ(watch.Offer(starting("m3"), take), StartWatch::Outcome::Nothing);
    watch.See(starting("m3"));
    EXPECT_EQ(watch.Offer(starting("m3"), take), StartWatch::Outcome::Taken);
    EXPECT_FALSE(watch.IsMissed(starting("m3")));
}

TEST_F(Rooms, KeepBlockedPlayersOut) {
    ASSERT_TRUE(game.Get(RoomSession::CreateAsync()));
    const Player pest = NewPlayer();
    JoinMine(pest);
    // The join was made directly on the server, so the session learns of the new member a little
    // later.
    ASSERT_TRUE(game.Until([] { return RoomSession::Members().size() == 2; }));
    EXPECT_TRUE(RoomSession::Members().front().IsMe);
    EXPECT_EQ(RoomSession::Members().back().Name, "Pamuk");
    // Blocking goes by the account id. The test makes no further call, so the host's session has
    // to remove the member by itself.
    PlayerSafety::Block(pest.Id, "Pamuk");
    EXPECT_TRUE(game.Until([] { return RoomSession::Members().size() == 1; }));
}

TEST_F(Rooms, AnInviteMovesThePlayerToAnotherRoom) {
    ASSERT_TRUE(game.Get(RoomSession::CreateAsync()));
    std::string left;
    RoomSession::Left.Add([&](std::string_view why) { left = why; });
    const Player host = NewPlayer();
    const JsonValue room = Open(host);
    std::vector<RoomInvite> arrived;
    RoomInvites::Arrived.Add([&](const RoomInvite& invite) { arrived.push_back(invite); });
    Ask(host, fmt::format("/api/rooms/{}/invite", room["id"].Text()),
        JsonValue::Object{{"id", OnlineServices::PlayerId()}, {"playerId", OnlineServices::PlayerId()}, {"seat", 1}});
    RoomInvites::Tick(5, false);
    EXPECT_TRUE(game.Until([&] {
        // Invites are fetched by polling, so each round asks for an early poll before it ticks.
        RoomInvites::PollSoon();
        RoomInvites::Tick(0.1f, true);
        return !arrived.empty();
    }));
    ASSERT_EQ(arrived.size(), 1);
    // Accepting consists of leaving one room and joining another. It is left running here so that
    // CreateAsync falls in between and must be refused.
    const Task<bool> accepted = RoomInvites::AcceptAsync(arrived.front());
    EXPECT_FALSE(game.Get(RoomSession::CreateAsync())) << "the old room is not left yet";
    EXPECT_TRUE(game.Get(accepted));
    // The old room reports its reason before the new one counts as current: afterwards the code is
    // the host's and the local player is a guest.
    EXPECT_EQ(left, "left");
    EXPECT_EQ(RoomSession::Code(), room["code"].Text());
    EXPECT_FALSE(RoomSession::IsHost());
    EXPECT_TRUE(RoomInvites::Pending().empty());
}
