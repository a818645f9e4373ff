/*
 * Follows the start of a room's match onto the network, over connections within this machine, and
 * into a match with bots when nobody can be reached. SetUp puts the player into a room. Each test
 * then hands a RoomStart from StartAt to RoomSession::StartHandler, while NetGuest objects act as
 * the server, the host or another guest. Until draws frames while it waits, which lets the game
 * get on with connecting.
 */
#include "game/director/NetFlow.h"
#include "game/director/RoomFlow.h"
#include "game/menu/MainMenu.h"
#include "game/net/match/NetMatchHost.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"
#include "game/net/session/NetSession.h"
#include "game/online/rooms/RoomMember.h"
#include "game/online/rooms/RoomSession.h"
#include "game/online/rooms/RoomStart.h"
#include "tests/game/support/NetGuest.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/WaitFor.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
using Flow = GameBootstrap::Flow;

// A player in a room. The match is hosted by another device or by the player's own.
struct RoomNet : testing::Test {
    RunningGame Game{{"-offline", "-mockworld", "-fastmock"}, RunningGame::Beginning::Menu};
    NetFlow& Net = Game.Director().Net();

    void SetUp() override {
        const Task<bool> made = RoomSession::CreateAsync();
        ASSERT_TRUE(Until([&] { return made.Done() && RoomSession::InRoom(); }));
    }
    bool Until(const std::function<bool()>& condition) {
        return WaitFor(condition, [this] { Game.Screen.Frame(); });
    }
    bool Until(Flow flow) {
        return Until([&] { return Game.Director().CurrentFlow() == flow; });
    }
    static RoomStart StartAt(std::string_view net, int port, std::string match = "m1") {
        return {.ModeId = "sumo",
                .Members = {{.Name = "Deniz"}, {.Name = "Momo"}},
                .Lineup = {{.NameKey = "=Momo", .Style = "water"}},
                .Net = std::string(net),
                .Address = fmt::format("127.0.0.1:{}", port),
                .RoomCode = "ABCD12",
                .Bots = 1,
                .Match = std::move(match)};
    }
    // Sends what a host sends to begin a match. The first entry carries this game's own client id,
    // by which it can find its seat, and the match id has to be the one that the room's start
    // named.
    static void Invite(NetGuest& host, std::string match) {
        NetMatchSetup setup{.ModeId = "sumo", .Seed = 1, .Generation = 1, .Match = std::move(match)};
        setup.Entries = {{.ClientId = NetSession::LocalClientId(), .Name = "Deniz", .Style = "jelly"},
                         {.IsBot = true, .Name = "bot.lav", .Style = "lava"}};
        NetWriter message;
        NetRecord::Write(message, setup);
        host.Say(NetProtocol::Setup, message, NetDelivery::ReliableFragmented);
    }
    // The wait comes first, so the other checks see a match that is running. It must be offline,
    // with no session left open, and somebody must play under the friend's name.
    bool PlaysWithStandIns() {
        return Until(Flow::Match) && !Game.Director().IsOnlineMatch() && !NetSession::IsActive()
               && std::ranges::any_of(Game.Director().Matches().Current()->Norbles,
                                      [](const NorbleBody* body) { return body->DisplayName() == "Momo"; });
    }
};

TEST_F(RoomNet, LeadsToTheRoomsMatchAndHome) {
    NetGuest host;
    JoinRequest request;
    // Keeps the join request for the checks below. An empty result lets the client in.
    host.Line.Approve = [&](std::uint64_t, Transport::Bytes bytes) -> Result<> {
        NetReader message(bytes);
        request = NetRecord::Read<JoinRequest>(message);
        return {};
    };
    ASSERT_TRUE(RoomSession::StartHandler(StartAt("server", host.Host())));
    ASSERT_TRUE(Until([&] { return host.Clients.size() == 1 && NetSession::IsClient(); }));
    EXPECT_EQ(request.Room, "ABCD12");
    EXPECT_EQ(request.Match, "m1");
    // Being connected is not enough: the match begins only with this message.
    Invite(host, "m1");
    ASSERT_TRUE(Until(Flow::Match));
    EXPECT_TRUE(Net.IsClient());
    EXPECT_TRUE(RoomSession::PlayedOnServer);
    Game.Director().Matches().ReturnToMenu();
    ASSERT_TRUE(Until(Flow::Menu));
    // Going home ends the session and the mark of the server, but the player stays in the room.
    EXPECT_FALSE(NetSession::IsActive());
    EXPECT_FALSE(RoomSession::PlayedOnServer);
    EXPECT_EQ(MainMenu::Instance()->AuditState(), "page:CustomRoomPage");
}

TEST_F(RoomNet, HostsForThoseWhoCame) {
    const int port = FreePort();
    // Set before hosting begins, and the guest below names the same code. The test ends by
    // checking that going home clears it.
    NetSession::RequiredRoom = "ABCD12";
    const Task<bool> hosting = NetSession::HostDirectAsync(port, 3);
    ASSERT_TRUE(Until([&] { return hosting.Done() && NetSession::IsHost(); }));
    RoomStart start = StartAt("direct", port);
    start.IsHost = true;
    // This member never connects, and the match must start without waiting for them forever. The 3
    // bodies fit the player, Momo and the one bot.
    start.Members.push_back({.Name = "Too late"});
    ASSERT_TRUE(RoomSession::StartHandler(start));
    NetGuest momo("Momo");
    momo.Request.Room = "ABCD12";
    ASSERT_TRUE(momo.Join(port));
    ASSERT_TRUE(Until(Flow::Match));
    ASSERT_TRUE(Net.Host());
    EXPECT_EQ(Net.Host()->Setup().Match, "m1");
    ASSERT_EQ(Game.Round().Norbles().size(), 3u);
    momo.Line.Close();
    // The player is at index 0 and Momo at 1. A guest whose connection closes forfeits.
    EXPECT_TRUE(Until([&] { return Game.Round().IsForfeited(Game.Round().Norbles()[1]); }));
    Game.Director().Matches().ReturnToMenu();
    ASSERT_TRUE(Until(Flow::Menu));
    EXPECT_FALSE(NetSession::IsActive());
    EXPECT_EQ(NetSession::RequiredRoom, "");
}

TEST_F(RoomNet, BotsStepInWhereNobodyIsReached) {
    NetGuest silent; // never starts a match
    const int port = FreePort();
    // Each row is another way to be left alone. Nobody listens on the free port, unless the game
    // itself hosts there and no guest comes. The silent host can be reached but never sends a
    // setup.
    struct {
        const char* Net;
        int Port;
        bool Hosts;
    } const roads[] = {{"server", port, false},          {"direct", port, false},
                       {"direct", port, true},           {"local", port, false},
                       {"server", silent.Host(), false}, {"direct", silent.Line.Port(), false}};
    for (const auto& road : roads) {
        SCOPED_TRACE(fmt::format("{} {} {}", road.Net, road.Port == port ? "nobody" : "silent", road.Hosts));
        if (road.Hosts) {
            const Task<bool> hosting = NetSession::HostDirectAsync(port, 3);
            ASSERT_TRUE(Until([&] { return hosting.Done(); }));
        }
        RoomStart start = StartAt(road.Net, road.Port);
        start.IsHost = road.Hosts;
        // Asked again in each frame, because a start is refused while the game is not ready for
        // one, as it may be just after the previous row.
        ASSERT_TRUE(Until([&] { return RoomSession::StartHandler(start); }));
        EXPECT_TRUE(PlaysWithStandIns());
        Game.Director().Matches().ReturnToMenu();
        ASSERT_TRUE(Until(Flow::Menu));
    }
}

TEST_F(RoomNet, AMatchThatIsOverIsNotPlayed) {
    NetGuest server;
    // A failure turns the client away, and its text arrives there as the last error.
    server.Line.Approve = [](std::uint64_t, Transport::Bytes) -> Result<> { return Failure{"room_over"}; };
    ASSERT_TRUE(RoomSession::StartHandler(StartAt("server", server.Host())));
    ASSERT_TRUE(Until([] { return NetSession::LastError() == "room_over"; }));
    // Unlike a host who can't be reached, this answer must not lead to a match with bots. The
    // frames leave time for one to begin by mistake.
    Game.Screen.Frame(60);
    EXPECT_TRUE(Game.Director().InMenu());
    EXPECT_FALSE(Net.Room.Awaited);
}

TEST_F(RoomNet, OnlyTheLastStartCountsAndNoneForWhoLeaves) {
    NetGuest first("First"), second("Second");
    ASSERT_TRUE(RoomSession::StartHandler(StartAt("server", first.Host(), "m1")));
    ASSERT_TRUE(Until([] { return NetSession::IsClient(); }));
    // The first connection stands but no match has begun, so a newer start may still replace it.
    // It is a direct one, which also takes back PlayedOnServer.
    ASSERT_TRUE(RoomSession::StartHandler(StartAt("direct", second.Host(), "m2")));
    ASSERT_TRUE(Until([&] { return second.Clients.size() == 1 && NetSession::IsClient(); }));
    EXPECT_FALSE(RoomSession::PlayedOnServer);
    EXPECT_EQ(Net.Room.Match, "m2");

    RoomSession::LeaveAsync().Detach();
    // These 3600 frames give a late fallback to bots plenty of time to show up. Leaving the room
    // must have called it off.
    Game.Screen.Frame(60 * 60);
    EXPECT_TRUE(Game.Director().InMenu());
    EXPECT_FALSE(NetSession::IsActive());
    EXPECT_FALSE(Net.Room.Awaited) << "quick play is free again";
}
} // namespace
