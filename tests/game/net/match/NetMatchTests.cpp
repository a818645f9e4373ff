/*
 * Plays whole matches between a server and several clients over a simulated connection with delay
 * and loss, and compares what the sides show. The tests for each room mode look at results,
 * positions and traffic; the others cover one rule each, such as waiting for slow clients,
 * stopping silent ones, counting statistics and replacing players who leave. Each side has its own
 * world with its own bodies, so bodies are matched by their seat, which is the same everywhere.
 * Changes made on the server reach a client only after the bench has run for a while.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/core/NorbleAbility.h"
#include "game/core/Plane.h"
#include "game/online/rooms/RoomSession.h"
#include "game/player/GuestAccount.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/NetMatchBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// Turns bodies into seat numbers in the order of the second list. Pointers from two sides could
// not be compared, but seat numbers can.
std::vector<int> Seats(const NorbleList& all, const NorbleList& some) {
    std::vector<int> seats;
    for (const NorbleBody* body : some) seats.push_back(static_cast<int>(std::ranges::find(all, body) - all.begin()));
    return seats;
}

// Measures how far a client's creatures are from the server's, and counts jumps that only the client shows.
struct Closeness {
    double Distance = 0, Samples = 0;
    int Jumps = 0;
    std::vector<Vec2> ShownBefore, RealBefore;

    // Has to be called after each frame, since a jump is measured against the position at the
    // previous call. Frames in which the client is not playing yet are left out.
    void Look(const NetMatchBench& net) {
        const NetMatchBench::Side& client = net.Client(0);
        if (!client.Net || client.Round().Phase() != RoundPhase::Playing) return;
        const std::size_t count = client.Played->Norbles.size();
        ShownBefore.resize(count);
        RealBefore.resize(count);
        for (std::size_t seat = 0; seat < count; ++seat) {
            const NorbleBody &shown = *client.Played->Norbles[seat], &real = *net.Server.Played->Norbles[seat];
            // A jump on the server is subtracted, so a respawn that both sides show cancels out,
            // even if the client shows it some frames later. This comes before the check below,
            // because the stored positions must also be updated for falling creatures.
            Jumps += Jumped(shown, ShownBefore[seat]) - Jumped(real, RealBefore[seat]);
            if (!shown.Collides() || !real.Collides()) continue;
            Distance += Plane::Distance(shown.Position, real.Position);
            ++Samples;
        }
    }
    static bool Jumped(const NorbleBody& body, Vec2& before) {
        constexpr float FastestStep = 0.5f; // longest normal movement, in units per frame
        // The exchange stores the new position and hands back the old one, so a second call in the
        // same frame would measure no movement.
        const float step = Plane::Distance(std::exchange(before, body.Position), body.Position);
        return body.Collides() && step > FastestStep; // falling creatures may jump
    }
};

class NetMatch : public testing::TestWithParam<std::string> {};

TEST_P(NetMatch, EndsForAllWithTheSameWinner) {
    NetMatchBench net({.Mode = GetParam(), .Clients = 3});
    Closeness closeness;
    float seconds = 0;
    while (seconds < 400 && net.Server.Round().Phase() != RoundPhase::Results) {
        net.Frame();
        closeness.Look(net);
        seconds += 1 / 60.0f;
    }
    // The loop ends when the server reaches the results. The clients get five more seconds to hear
    // of them.
    ASSERT_TRUE(net.RunToResults(5));
    const NorbleList& real = net.Server.Played->Norbles;
    for (const auto& client : net.Clients) {
        EXPECT_EQ(Seats(client->Played->Norbles, client->Round().Winners()), Seats(real, net.Server.Round().Winners()));
        EXPECT_EQ(Seats(client->Played->Norbles, client->Round().Ranking()), Seats(real, net.Server.Round().Ranking()));
        for (std::size_t seat = 0; seat < real.size(); ++seat)
            EXPECT_EQ(client->Played->Game()->Score(*client->Played->Norbles[seat]),
                      net.Server.Played->Game()->Score(*real[seat]));
    }
    const double distance = closeness.Distance / closeness.Samples;
    EXPECT_LT(distance, 0.6);
    EXPECT_LE(closeness.Jumps, 3);
    const double heard = net.Client(0).Link.BytesHeard / seconds / 1000;
    EXPECT_LT(heard, 8) << "kilobytes a second";
}

INSTANTIATE_TEST_SUITE_P(Modes, NetMatch, testing::ValuesIn(RoomSession::RoomModeIds()));

TEST_P(NetMatch, BeginsAnewForAll) {
    NetMatchBench net({.Mode = GetParam(), .Clients = 2});
    net.Run(20); // in the middle of the first round
    // Only the server starts the new round. The clients have to forget eliminated bodies,
    // positions and scores because of what it sends.
    net.Server.Round().StartRound();
    net.Run(1);
    const NorbleList& real = net.Server.Played->Norbles;
    for (const auto& client : net.Clients) {
        EXPECT_EQ(client->Round().Phase(), RoundPhase::Countdown);
        EXPECT_TRUE(client->Round().Eliminated().empty());
        for (std::size_t seat = 0; seat < real.size(); ++seat) {
            const NorbleBody& shown = *client->Played->Norbles[seat];
            EXPECT_TRUE(shown.Collides());
            EXPECT_LT(Plane::Distance(shown.Position, real[seat]->Position), 0.1f);
            EXPECT_EQ(client->Played->Game()->Score(shown), net.Server.Played->Game()->Score(*real[seat]));
        }
    }
    ASSERT_TRUE(net.RunToResults());
    for (const auto& client : net.Clients)
        EXPECT_EQ(Seats(client->Played->Norbles, client->Round().Winners()), Seats(real, net.Server.Round().Winners()));
}

constexpr float CountdownSeconds = 3;

TEST(NetMatchHost, WaitsForAllWhoBuild) {
    // The setup needs one second to reach the client and the answer another one to return. The
    // countdown is thus still held at 1.9 seconds and released by 2.1.
    NetMatchBench late({.Delay = 1, .Jitter = 0, .Loss = 0});
    late.Run(1.9f);
    EXPECT_TRUE(late.Server.Round().HoldCountdown);
    late.Run(0.2f); // time for the setup and the client's answer to arrive
    EXPECT_FALSE(late.Server.Round().HoldCountdown);

    NetMatchBench silent({.Clients = 1});
    // Without this handler the client never learns of the match and never reports that it is
    // ready. The server must start without it once BuildWait is over.
    silent.Client(0).Link.Unregister(NetProtocol::Setup);
    silent.Run(NetProtocol::BuildWait - 0.2f);
    EXPECT_EQ(silent.Server.Round().PhaseTime(), 0);
    silent.Run(0.4f + CountdownSeconds);
    EXPECT_TRUE(silent.Server.Round().IsPlaying());
}

TEST(NetMatchHost, StopsWhoFallsSilent) {
    NetMatchBench net({.Clients = 1, .Bots = 1, .Loss = 0, .ClientsPlay = false});
    net.Run(0.5f + CountdownSeconds);
    NorbleBody& body = net.Server.Body(net.SeatOf(0));
    // Delivers an input as if client 1 had sent it, and applies it with a very short step so that
    // the timeout hardly advances.
    const auto steer = [&](std::vector<std::uint8_t> input) {
        net.Server.Link.Hear(1, NetProtocol::Input, input);
        net.Host->ApplyInputs(0.01f);
    };
    // Stops the real client, whose own inputs would otherwise mix with the ones made by hand.
    net.Client(0).Net.reset();
    // The first two bytes number the input, low byte first: 0x4000 here, then the older 0x000A,
    // then 0x4001. Two signed bytes for the direction follow, and both being at their lowest would
    // make a vector longer than 1, so it is shortened to -0.7071 each. The last byte asks for
    // thin.
    steer({0x00, 0x40, 0x80, 0x80, 1});
    EXPECT_NEAR(body.MoveInput.x, -0.7071f, 0.001f);
    EXPECT_TRUE(body.WantsThin);
    steer({0x0A, 0x00, 127, 0, 0}); // an outdated input is ignored
    EXPECT_LT(body.MoveInput.x, 0);
    steer({0x01, 0x40, 127, 0, 0});
    EXPECT_EQ(body.MoveInput, Vec2(1, 0));
    // Nothing new arrives for 1.5 seconds, so the body must stop instead of running on in its last
    // direction.
    net.Host->ApplyInputs(1.5f);
    EXPECT_EQ(body.MoveInput, Vec2(0, 0));
}

TEST(NetMatchClient, CountsWhatItsPlayerDoes) {
    const GameFolder folder;
    GuestAccount::Create("Deniz");
    NetMatchBench net({.Clients = 1, .Bots = 1, .Loss = 0, .ClientsPlay = false});
    net.Run(1 + CountdownSeconds);
    NorbleBody& player = *net.Client(0).Played->Player();
    // The player acts on the client, and the wait gives the server time to hear of it and answer.
    // The dash must then be counted exactly once.
    player.TryDash({0, 1});
    net.Run(0.3f);
    EXPECT_EQ(PlayerStats::Get(Stat::Dashes), 1);
    player.TryAbility({0, -1});
    net.Run(0.3f);
    EXPECT_EQ(PlayerStats::Get(Stat::Abilities), 1);
}

TEST(NetMatchClient, IsCreditedOnceForAHit) {
    const GameFolder folder;
    GuestAccount::Create("Deniz");
    NetMatchBench net({.Mode = "race", .Clients = 1, .Bots = 1, .Loss = 0, .ClientsPlay = false});
    net.Run(1 + CountdownSeconds);
    const int seat = net.SeatOf(0);
    // There are just two seats, 0 and 1, so the other one is 1 - seat.
    NorbleBody& victim = net.Server.Body(1 - seat);
    victim.LastHitter = net.Server.Body(seat);
    victim.LastHitTime = Clock::Time();
    // The hit is recorded once and the victim falls twice. Only the first fall may count as a
    // knockout.
    for (int fall = 0; fall < 2; ++fall) {
        net.Server.Round().FallAndRespawn(&victim, 0);
        net.Run(1);
    }
    EXPECT_EQ(PlayerStats::Get(Stat::Knockouts), 1);
}

TEST(NetMatchHost, GivesLeaversToBots) {
    NetMatchBench net({.Clients = 2});
    net.Run(1);
    NorbleBody& left = net.Server.Body(net.SeatOf(0));
    const std::size_t bots = net.Server.Played->Bots.size();
    net.Server.Link.Hear(1, NetProtocol::Leave, {0, 0, 0, 0}); // belongs to an earlier match, so it is ignored
    EXPECT_TRUE(left.Remote);
    // Unlike the message above, this one belongs to the current match, so a bot takes over the
    // body.
    net.Client(0).Net->SendLeave();
    net.Run(0.5f);
    EXPECT_FALSE(left.Remote);
    EXPECT_EQ(net.Server.Played->Bots.size(), bots + 1);
    net.HangUp(0); // the session also reports that the player left
    net.Run(0.1f);
    // The leave message and the lost connection concern the same player, so the second report must
    // not add another bot.
    EXPECT_EQ(net.Server.Played->Bots.size(), bots + 1);
    EXPECT_EQ(net.Host->RemoteCount(), 1);
    EXPECT_TRUE(net.RunToResults());
}

TEST(NetMatchHost, LetsLeaversForfeitWhereThatIsTheRule) {
    NetMatchBench net({.Clients = 3, .Bots = 0});
    // With this rule a leaver is out of the round instead of being replaced by a bot.
    net.Host->ForfeitOnLeave = true;
    net.Run(1);
    net.HangUp(0);
    net.Run(0.1f);
    EXPECT_TRUE(net.Server.Round().IsForfeited(&net.Server.Body(net.SeatOf(0))));
    // The second loss leaves one player, which ends the round. That player must also see itself as
    // the winner on its own device.
    net.HangUp(1);
    ASSERT_TRUE(net.RunToResults(10));
    EXPECT_EQ(net.Client(2).Round().Winner(), &net.Client(2).Body(net.SeatOf(2)));
    EXPECT_TRUE(net.Client(2).Round().Winner()->IsPlayer);
}

// A player can be lost between the lineup and the start of the match, while the island is being built.
TEST(NetMatchHost, NoticesWhoWasLostMeanwhile) {
    NetMatchBench net({.Clients = 2});
    net.HangUp(0);
    net.OpenHost();
    // Taken after opening and before the first frame, because it is in that frame that the host
    // notices the missing client and adds a bot.
    const std::size_t bots = net.Server.Played->Bots.size();
    net.Frame();
    EXPECT_EQ(net.Server.Played->Bots.size(), bots + 1);
    EXPECT_EQ(net.Host->RemoteCount(), 1);
}
} // namespace
