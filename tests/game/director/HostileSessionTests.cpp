/*
 * Throws damaged messages and sudden changes of session at the game, first as a host and then as a
 * client, and afterwards checks that an honest partner can still play with it. Each test prepares
 * well-formed messages, lets Trouble repeat a random step until its time is over, brings the game
 * back to the menu and then goes through one orderly join and match start. The game and its
 * partners share the test process and talk over local connections, so waiting means stepping
 * frames while other threads get time to work.
 */
#include "game/director/NetFlow.h"
#include "game/net/NetRecord.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"
#include "game/net/session/NetSession.h"
#include "game/net/session/PeerBook.h"
#include "game/online/rooms/ServerLobby.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/support/NetGuest.h"
#include "tests/game/support/RunningGame.h"
#include "tests/game/support/Spoil.h"

#include <chrono>
#include <cstdlib>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

namespace {
using Flow = GameBootstrap::Flow;

template <class T> NetWriter Written(const T& record) {
    NetWriter message;
    NetRecord::Write(message, record);
    return message;
}
NetWriter Number(int number) {
    NetWriter message;
    message.WriteInt(number);
    return message;
}

// Joins, starts, leaves and rejoins in any order, and sends messages that a real game never sends. Each test runs for a
// second, or for QUORBEL_FUZZ_SECONDS. Run them with the sanitizers too.
struct HostileSession : testing::Test {
    RunningGame Game{{"-offline", "-autoplay"}, RunningGame::Beginning::Menu};

    void Frames(int count) {
        for (int frame = 0; frame < count; ++frame) {
            Game.Screen.Frame(1, 0.05f);
            std::this_thread::sleep_for(std::chrono::microseconds(100)); // gives other threads time to answer
        }
    }
    // Gives up after 4000 frames. The condition is asked again at the end, so it must bear being
    // called repeatedly, even after it was true.
    bool Until(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 4000 && !condition(); ++frame) Frames(1);
        return condition();
    }
    void Trouble(const std::function<void()>& step) {
        const char* wanted = std::getenv("QUORBEL_FUZZ_SECONDS");
        // The budget is real time, not game time. A value that is not a number counts as 0, and
        // then no step runs at all.
        const std::chrono::duration<double> budget(wanted ? std::atof(wanted) : 1.0);
        for (const auto start = std::chrono::steady_clock::now(); std::chrono::steady_clock::now() - start < budget;) {
            step();
            // A few frames between the steps let the game handle some of the messages, so the next
            // ones meet it in another state.
            Frames(Random::Range(1, 4));
        }
    }
    bool GoesHome() {
        return Until([&] {
            // Asks anew before each frame until the menu is there, whatever the game is in the
            // middle of.
            Game.Director().Matches().ReturnToMenu();
            return Game.Director().InMenu();
        });
    }
};

TEST_F(HostileSession, AHostIsStillThereForHonestPlayers) {
    const int port = FreePort();
    const Task<bool> hosting = NetSession::HostDirectAsync(port, 4);
    ASSERT_TRUE(Until([] { return NetSession::IsHost(); }));
    // These are well-formed and are spoiled anew for each sending, so the damage starts from bytes
    // that the game would otherwise understand.
    const std::vector<std::pair<MessageName, NetWriter>> messages = {
        {NetProtocol::Ready, Number(1)},        {NetProtocol::Input, Written(NetInput{.Number = 7, .Move = {1, 0}})},
        {NetProtocol::Act, Written(NetAct{1})}, {NetProtocol::Leave, Number(1)},
        {NetProtocol::RttProbe, NetWriter()},   {NetProtocol::Setup, Written(NetMatchSetup{.ModeId = "sumo"})}};
    {
        // The guests live only in this block. They are gone before the honest player comes, and
        // the host has to notice that by itself.
        std::array<NetGuest, 5> guests;
        Trouble([&] {
            NetGuest& guest = guests[static_cast<std::size_t>(Random::Range(0, std::ssize(guests)))];
            if (!guest.Line.IsOpen() && !guest.Line.IsClosing()) {
                // About half of the requests stay intact, so that some guests can be let in and
                // their spoiled messages come from a known peer.
                const std::vector<std::uint8_t> request = Written(guest.Request).ToArray();
                (void)guest.Line.Connect("127.0.0.1", port, Random::Chance(0.5f) ? request : Spoil(request));
            } else if (Random::Chance(0.05f)) {
                guest.Line.Close();
            }
            for (const auto& [name, message] : messages)
                (void)guest.Line.Send(Transport::HostId, name, Spoil(message.ToArray()), NetDelivery::Reliable);
            // Starts and returns are rare, about one in 33 and one in 50 steps, so that a match
            // can last long enough to receive messages.
            if (Random::Chance(0.03f)) Game.Director().Net().StartHostMatch(ModeCatalog::Modes().front());
            if (Random::Chance(0.02f)) Game.Director().Matches().ReturnToMenu();
        });
    }
    ASSERT_TRUE(GoesHome());
    // The old guests must have left the host's list before the honest one joins, so that they do
    // not disturb this check.
    ASSERT_TRUE(Until([] { return NetSession::RemotePeers().empty(); }));
    NetGuest honest("Momo");
    ASSERT_TRUE(honest.Join(port));
    Game.Director().Net().StartHostMatch(ModeCatalog::Modes().front());
    // The setup arriving at the guest shows that the connection works as well as the start of the
    // match.
    EXPECT_TRUE(Until([&] { return honest.Last(NetProtocol::Setup); }));
}

TEST_F(HostileSession, APlayerFindsBackToHonestHosts) {
    NetGuest host("Host");
    const std::string address = fmt::format("127.0.0.1:{}", host.Host());
    // Client 1 is also the one in the peer list below, and the two entries fit the two bodies of
    // the snapshot. Undamaged, these records describe one consistent match.
    NetMatchSetup setup{.ModeId = "sumo", .Seed = 1, .Generation = 1};
    setup.Entries = {{.ClientId = 1, .Name = "Deniz", .Style = "jelly"},
                     {.IsBot = true, .Name = "bot.lav", .Style = "lava"}};
    PeerBook peers;
    peers.Add({.ClientId = 1, .Name = "Deniz"});
    NetSnapshot snapshot{.Number = 1};
    snapshot.Bodies.resize(2);
    const std::vector<std::pair<MessageName, NetWriter>> messages = {
        {NetSession::PeersMessage, Written(peers)},
        {NetProtocol::Snapshot, Written(snapshot)},
        {NetProtocol::Round, Written(NetRoundState{.Generation = 1})},
        {NetProtocol::Event, Number(3)},
        {ServerLobby::Message, Written(ServerLobby())}};
    Trouble([&] {
        // Joins again after each lost session, but not while an attempt is still running. The task
        // is detached because nobody here waits for its result.
        if (!NetSession::IsActive() && !NetSession::IsBusy()) NetSession::JoinDirectAsync(address, 5).Detach();
        for (const auto& [name, message] : messages)
            (void)host.Line.SendToClients(name, Spoil(message.ToArray()), NetDelivery::Reliable);
        // An intact setup now and then can bring the game into a match, where spoiled snapshots
        // and events reach more code than in the menu.
        if (Random::Chance(0.05f)) host.Say(NetProtocol::Setup, Written(setup));
        if (Random::Chance(0.05f))
            (void)host.Line.SendToClients(NetProtocol::Setup, Spoil(Written(setup).ToArray()), NetDelivery::Reliable);
        if (Random::Chance(0.02f)) host.Say(NetProtocol::End, Number(1));
        if (Random::Chance(0.02f)) NetSession::Stop();
        if (Random::Chance(0.02f) && !host.Line.Clients().empty())
            host.Line.Disconnect(host.Line.Clients().front(), "kicked");
    });
    NetSession::Stop();
    ASSERT_TRUE(GoesHome());

    NetGuest honest("Momo");
    const Task<bool> joining = NetSession::JoinDirectAsync(fmt::format("127.0.0.1:{}", honest.Host()), 5);
    ASSERT_TRUE(Until([] { return NetSession::IsClient(); }));
    // The id is known only after joining. The entry must carry it, so that the game finds its own
    // player in the setup.
    setup.Entries.front().ClientId = NetSession::LocalClientId();
    honest.Say(NetProtocol::Setup, Written(setup));
    // Looks at both ends: the game plays as a client, and the host has received its ready message.
    EXPECT_TRUE(Until([&] { return Game.Director().Net().IsClient() && honest.Last(NetProtocol::Ready); }));
}
} // namespace
