/*
 * Lets a real game join a simulated host over the local network and checks how it follows, loses
 * and leaves that host. The host is a plain transport in the same process: its messages are
 * written by the tests, and the names of all messages that come back are recorded. Both sides
 * advance while the tests wait, because waiting runs frames of the game. A test first invites the
 * game to a match, then sends round states or a winner, and finally ends the match with a message
 * or by closing the connection.
 */
#include "engine/net/Transport.h"
#include "game/director/NetFlow.h"
#include "game/hud/PausePopup.h"
#include "game/net/match/NetEvents.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"
#include "game/net/session/NetSession.h"
#include "game/net/session/PeerBook.h"
#include "game/online/OnlineServices.h"
#include "game/player/GuestAccount.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"
#include "tests/support/WaitFor.h"
#include "tools/apiserver/ApiServer.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
using Flow = GameBootstrap::Flow;

// A game that has joined a host. The host is simulated: it sends only what the test tells it to.
class JoinedGame {
public:
    explicit JoinedGame(std::vector<std::string> options = {"-autoplay"})
        : Game(std::move(options), RunningGame::Beginning::Menu) {
        // Keeps the name of each message for Heard, but reads the body only of inputs, whose
        // latest direction ends up in Steered.
        host.Received = [this](std::uint64_t, MessageName name, Transport::Bytes body) {
            heard.push_back(name);
            if (name != NetProtocol::Input) return;
            NetReader message(body);
            Steered = NetRecord::Read<NetInput>(message).Move;
        };
        // Port 0 lets the system pick a free port, so the host has to listen before its address
        // can be put together.
        EXPECT_TRUE(host.Listen(0));
        const Task<bool> joining = NetSession::JoinDirectAsync(fmt::format("127.0.0.1:{}", host.Port()), 5);
        EXPECT_TRUE(RunUntil([] { return NetSession::IsClient(); }));
    }

    RunningGame Game;
    Vec2 Steered{0.0f}; // the player's latest input

    bool RunUntil(const std::function<bool()>& condition) {
        return WaitFor(condition, [this] { Game.Screen.Frame(); });
    }
    bool RunUntil(Flow flow) {
        return RunUntil([&] { return Game.Director().CurrentFlow() == flow; });
    }

    void Invite(int generation, std::string room = {}) { Seat(generation, NetSession::LocalClientId(), room); }
    // Sends a setup with two entries: seat 0 for the given client and seat 1 for a bot. With the
    // id of another client, the player gets no seat.
    void Seat(int generation, std::uint64_t client, std::string room = {}) {
        NetMatchSetup setup{.ModeId = "sumo", .Seed = 1, .Generation = generation, .Match = std::move(room)};
        setup.Entries = {{.ClientId = client, .Name = "Deniz", .Style = "jelly"},
                         {.IsBot = true, .Name = "bot.lav", .Style = "lava"}};
        NetWriter message;
        NetRecord::Write(message, setup);
        Tell(NetProtocol::Setup, message);
    }
    void TellPlayers() { // a friend who hosts and plays, and the player
        PeerBook players;
        players.Add({.Name = "Ada", .IsHost = true});
        players.Add({.ClientId = NetSession::LocalClientId(), .Name = "Deniz"});
        NetWriter message;
        NetRecord::Write(message, players);
        Tell(NetSession::PeersMessage, message);
    }
    // Sends only the state of the round, without the messages that a real host would add.
    void TellRound(RoundPhase phase) {
        NetWriter message;
        // The generation is fixed, so this reaches only a match that was invited with number 1.
        // The same holds for TellWinner.
        NetRecord::Write(message, NetRoundState{.Generation = 1, .Phase = phase});
        Tell(NetProtocol::Round, message);
    }
    void TellWinner(int seat) {
        // The order is part of the message: first the generation, then the kind of event, then its
        // content.
        NetWriter message;
        message.WriteInt(1);
        message.WriteByte(static_cast<int>(NetProtocol::Ev::Ending));
        NetRecord::Write(message, NetEvents::Ending{.Ranking = {seat}, .Winners = {seat}});
        Tell(NetProtocol::Event, message);
    }
    void End(int generation) {
        NetWriter message;
        message.WriteInt(generation);
        Tell(NetProtocol::End, message);
    }
    // Closes the connection without a word, unlike End, which tells the game that the match is
    // over.
    void Vanish() { host.Close(); }
    // Counts since the connection began, so a test about later messages must compare with an
    // earlier count.
    int Heard(MessageName name) const { return static_cast<int>(std::ranges::count(heard, name)); }

private:
    void Tell(MessageName name, const NetWriter& message) {
        EXPECT_TRUE(host.SendToClients(name, message.Bytes(), NetDelivery::ReliableFragmented));
    }

    Transport host;
    std::vector<MessageName> heard;
};

TEST(NetFlow, FollowsItsHostIntoAMatchAndTheNextOne) {
    JoinedGame joined;
    const NetFlow& net = joined.Game.Director().Net();
    joined.Invite(1);
    ASSERT_TRUE(joined.RunUntil(Flow::Match));
    EXPECT_TRUE(net.IsClient());
    EXPECT_TRUE(joined.RunUntil([&] { return joined.Heard(NetProtocol::Input) > 2; }));
    EXPECT_EQ(joined.Heard(NetProtocol::Ready), 1);
    EXPECT_FALSE(joined.Game.Director().Matches().Restart()); // only the host can restart a match

    // Arrives while the first match is still running. The game must leave that one, which is the
    // single Leave counted below, and report Ready for the new one.
    joined.Invite(2);
    EXPECT_TRUE(joined.RunUntil([&] { return joined.Heard(NetProtocol::Ready) == 2; }));
    EXPECT_EQ(joined.Heard(NetProtocol::Leave), 1);
    EXPECT_TRUE(joined.RunUntil(Flow::Match));
    joined.End(1); // about a match that is already over
    joined.End(2);
    EXPECT_TRUE(joined.RunUntil(Flow::Menu));
    EXPECT_EQ(joined.Heard(NetProtocol::Leave), 1); // the host is gone, so no goodbye is sent
    EXPECT_FALSE(net.IsOnline());
}

TEST(NetFlow, LeavesAHostThatIsGoneBeforeTheMatchIsBuilt) {
    for (const bool saysSo : {true, false}) {
        SCOPED_TRACE(saysSo);
        JoinedGame joined;
        joined.Invite(1);
        // The host has to go while the match is still being prepared. The game then finishes
        // building it and only afterwards returns to the menu.
        ASSERT_TRUE(joined.RunUntil(Flow::Transition));
        saysSo ? joined.End(1) : joined.Vanish();
        ASSERT_TRUE(joined.RunUntil(Flow::Match));
        EXPECT_TRUE(joined.RunUntil(Flow::Menu));
        EXPECT_EQ(UiPopups::AnyOpen(), !saysSo); // only a lost connection is explained by a popup
    }
}

TEST(NetFlow, PaysForAMatchWhoseHostIsGoneBeforeTheResults) {
    for (const bool saysSo : {true, false}) {
        SCOPED_TRACE(saysSo);
        JoinedGame joined;
        joined.Invite(1);
        ASSERT_TRUE(joined.RunUntil(Flow::Match));
        joined.TellRound(RoundPhase::Playing);
        // Seat 0 is the player, so the account must show one match and one win although the phase
        // of the results never comes.
        joined.TellWinner(0);
        ASSERT_TRUE(joined.RunUntil([&] { return joined.Game.Round().Phase() == RoundPhase::Ending; }));
        saysSo ? joined.End(1) : joined.Vanish();
        ASSERT_TRUE(joined.RunUntil(Flow::Menu));
        EXPECT_EQ(GuestAccount::Current()->Matches, 1);
        EXPECT_EQ(GuestAccount::Current()->Wins, 1);
    }
}

TEST(NetFlow, ReportsAMatchWhoseHostIsGoneToTheLeaderboards) {
    // Declared before the game, which needs its address to start and is destroyed first.
    ApiServer api;
    JoinedGame joined({"-autoplay", "-noconsent", "-api", api.Address()});
    ASSERT_TRUE(joined.RunUntil(&OnlineServices::IsOnline));
    joined.TellPlayers();
    joined.Invite(1);
    ASSERT_TRUE(joined.RunUntil(Flow::Match));
    joined.TellRound(RoundPhase::Playing);
    joined.TellWinner(0);
    ASSERT_TRUE(joined.RunUntil([&] { return joined.Game.Round().Phase() == RoundPhase::Ending; }));
    joined.Vanish();
    EXPECT_TRUE(joined.RunUntil([&] { return !api.Received("POST /api/matches/solo").empty(); }));
}

TEST(NetFlow, RestartsARoundWithItsHost) {
    JoinedGame joined;
    joined.Invite(1);
    ASSERT_TRUE(joined.RunUntil(Flow::Match));
    joined.TellRound(RoundPhase::Playing);
    ASSERT_TRUE(joined.RunUntil([&] { return joined.Game.Round().IsPlaying(); }));
    // Waits until the player is really being steered, which shows that the round is running for
    // this seat.
    EXPECT_TRUE(joined.RunUntil([&] { return glm::length(joined.Steered) > 0.5f; }));
    const MatchFlow& matches = joined.Game.Director().Matches();
    // The time must first pass one second. Otherwise a value below half a second would not prove
    // that the restart has reset it.
    ASSERT_TRUE(joined.RunUntil([&] { return matches.Seconds() > 1; }));
    joined.TellRound(RoundPhase::Countdown);
    EXPECT_TRUE(joined.RunUntil([&] { return matches.Seconds() < 0.5f; })) << "the length that is reported";
}

TEST(NetFlow, APlayerWithoutASeatWatches) {
    JoinedGame joined;
    // An id that differs from the player's own leaves the player without a seat.
    joined.Seat(1, NetSession::LocalClientId() + 1);
    ASSERT_TRUE(joined.RunUntil(Flow::Match));
    EXPECT_FALSE(joined.Game.Director().Player());
    joined.TellRound(RoundPhase::Playing);
    ASSERT_TRUE(joined.RunUntil([&] { return joined.Game.Round().IsPlaying(); }));
    EXPECT_EQ(joined.Heard(NetProtocol::Input), 0);
    joined.Game.Director().Matches().ReturnToMenu();
    EXPECT_TRUE(joined.RunUntil(Flow::Menu));
}

TEST(NetFlow, PausingDoesNotStopAnOnlineMatch) {
    JoinedGame joined;
    joined.Invite(1);
    ASSERT_TRUE(joined.RunUntil(Flow::Match));
    joined.Game.Director().OpenPause();
    ASSERT_TRUE(PausePopup::IsOpen());
    // Counted after the pause has opened, because earlier inputs would prove nothing. At least six
    // more must follow.
    const int inputs = joined.Heard(NetProtocol::Input);
    EXPECT_TRUE(joined.RunUntil([&] { return joined.Heard(NetProtocol::Input) > inputs + 5; }));
}

TEST(NetFlow, PlaysOnlyTheMatchOfItsRoom) {
    JoinedGame joined;
    NetFlow& net = joined.Game.Director().Net();
    // The game waits for one certain match. An invitation to another must end the connection and
    // the waiting, and leave the game in the menu.
    net.Room = {.Awaited = true, .Match = "ours"};
    joined.Invite(1, "theirs");
    EXPECT_TRUE(joined.RunUntil([] { return !NetSession::IsActive(); }));
    EXPECT_TRUE(joined.Game.Director().InMenu());
    EXPECT_FALSE(net.Room.Awaited);
}
} // namespace
