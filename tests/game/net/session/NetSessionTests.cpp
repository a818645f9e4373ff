/*
 * Runs the static NetSession against NetGuest peers over loopback ports and checks who is
 * admitted, what the player list and events look like, which messages get through and how sessions
 * end. The fixture turns the four session events into strings in Log, so a test can compare their
 * exact order. Operations start as tasks, and Get and NetFrames run frames until a task or
 * condition is done. All tests use the same static session: starting it again within a test
 * replaces the running one, and settings such as RequiredRoom hold until they are changed.
 */
#include "game/net/session/NetSession.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/net/LinkSimulator.h"
#include "engine/store/Resources.h"
#include "game/net/NetRecord.h"
#include "game/net/match/NetLineup.h"
#include "game/online/NameFilter.h"
#include "game/player/GuestAccount.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/NetGuest.h"
#include "tests/support/BuiltResources.h"

#include <enet/enet.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct NetSessionTest : testing::Test {
    NetSessionTest() {
        // Members are initialised before the constructor body, so Folder is already in place when
        // the account is created.
        GuestAccount::Create("Deniz");
        Watch();
    }
    void Watch() {
        // The state is read when the event fires. Changed also fires when only the player list
        // changes, so a host logs 2 again after each arrival or departure.
        NetSession::Changed.Add([this] { Log.push_back(fmt::format("{}", static_cast<int>(NetSession::State()))); });
        NetSession::PeerJoined.Add([this](const NetPeer& peer) { Log.push_back("+" + peer.Name); });
        NetSession::PeerLeft.Add([this](const NetPeer& peer) { Log.push_back("-" + peer.Name); });
        NetSession::Ended.Add([this](const std::string& reason) { Log.push_back(reason); });
    }
    // If the frames run out first, the expectation fails and the result is false. Result is read
    // only from a finished task.
    static bool Get(const Task<bool>& task) {
        EXPECT_TRUE(NetFrames([&] { return task.Done(); }));
        return task.Done() && task.Result();
    }
    // Empties Log as it returns it, so each call gives only what came in since the previous one.
    std::vector<std::string> Heard() { return std::exchange(Log, {}); }
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const NetPeer& peer : NetSession::Peers()) names.push_back(peer.Name);
        return names;
    }

    GameFolder Folder;
    int Port = FreePort();
    std::vector<std::string> Log;
};

// A message with a list of players. Each letter is a player's name, and its character code is the player's id.
NetWriter PeerList(std::string_view names) {
    // Writes the count first and then one record per player. PeerList("ABC") is the byte 3
    // followed by records with the ids 65, 66 and 67.
    NetWriter message;
    message.WriteByte(static_cast<int>(names.size()));
    for (const char name : names) {
        NetPeer peer;
        peer.ClientId = static_cast<std::uint64_t>(name);
        peer.Name = std::string(1, name);
        NetRecord::Write(message, peer);
    }
    return message;
}
} // namespace

TEST_F(NetSessionTest, AHostTellsEverybodyWhoComesAndGoes) {
    ASSERT_TRUE(Get(NetSession::HostDirectAsync(Port, 3)));
    // One start fires Changed three times, beginning with state 0.
    EXPECT_THAT(Heard(), ElementsAre("0", "1", "2"));
    EXPECT_TRUE(NetSession::IsHost());
    EXPECT_THAT(Names(), ElementsAre("Deniz"));

    NetGuest ada("Ada"), bo("Bo");
    ada.Request.Room = "ABCD12";
    ada.Request.Ticket = "signed";
    ASSERT_TRUE(ada.Join(Port));
    EXPECT_THAT(Heard(), ElementsAre("+Ada", "2"));
    ASSERT_TRUE(bo.Join(Port));
    EXPECT_THAT(Names(), ElementsAre("Deniz", "Ada", "Bo"));
    EXPECT_EQ(NetSession::RemotePeers().size(), 2u);
    // Ids follow the order of joining: Ada is 1 and Bo is 2. The ticket and room come from the
    // join request, and Bo sent no room.
    EXPECT_EQ(NetSession::TicketOf(1), "signed");
    EXPECT_EQ(NetSession::RoomOf(1), "ABCD12");
    EXPECT_EQ(NetSession::RoomOf(2), "");

    // Ada gets the list once for her own arrival and once for Bo's.
    ASSERT_TRUE(NetFrames([&] { return ada.Heard[NetSession::PeersMessage].size() == 2; }));
    EXPECT_EQ(ada.Last(NetSession::PeersMessage)->front(), 3); // the number of players in the list
    Heard();
    ada.Line.Close();
    ASSERT_TRUE(NetFrames([&] { return Names().size() == 2; }));
    EXPECT_THAT(Heard(), ElementsAre("-Ada", "2"));
    // The ticket is forgotten together with the connection, and id 1 is not given out again.
    EXPECT_EQ(NetSession::TicketOf(1), "");
    ASSERT_TRUE(ada.Join(Port));
    EXPECT_EQ(ada.Line.LocalId(), 3u); // she gets a new id when she returns

    NetSession::Kick(2);
    // The host's own id is passed as well. This must not end the session, which still has to reach
    // Ada through Stop.
    NetSession::Kick(NetSession::HostClientId);
    ASSERT_TRUE(NetFrames([&] { return bo.End.has_value(); }));
    EXPECT_EQ(bo.End, "kicked");
    NetSession::Stop();
    ASSERT_TRUE(NetFrames([&] { return ada.End.has_value(); }));
    EXPECT_EQ(ada.End, "");
    EXPECT_TRUE(Get(NetSession::HostDirectAsync(Port, 3))); // the same port can be used again
}

TEST_F(NetSessionTest, WhoMayNotJoinGetsAReason) {
    struct Case {
        const char* What;
        bool Dedicated;
        // Runs before the session starts. It can change both the guest's request and the static
        // rules of the session.
        std::function<void(NetGuest&)> Prepare;
        std::string Reason; // empty if the player is admitted
    };
    const Case cases[] = {
        {"any", false, [](NetGuest&) {}, ""},
        {"an older version", false, [](NetGuest& guest) { guest.Request.Version = 3; }, "version"},
        {"another room", false,
         [](NetGuest& guest) {
             guest.Request.Room = "ABCD13";
             NetSession::RequiredRoom = "ABCD12";
         },
         "room"},
        {"no room", true, [](NetGuest&) { NetSession::RequiredRoom = "ABCD12"; }, "room"},
        {"the room, in small letters", true,
         [](NetGuest& guest) {
             // Room codes match regardless of case, so this guest is admitted.
             guest.Request.Room = "abcd12";
             NetSession::RequiredRoom = "ABCD12";
         },
         ""},
        {"a match that is over", true, [](NetGuest& guest) { NetSession::FinishMatch(guest.Request.Match = "m1"); },
         "room_over"},
        {"a match under way", false, [](NetGuest&) { NetSession::AcceptsPeers = [] { return false; }; }, "started"},
        {"a server is always open", true, [](NetGuest&) { NetSession::AcceptsPeers = [] { return false; }; }, ""},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.What);
        // These settings are static and would carry over. Without the reset, the required room of
        // one case would turn away the guest of the next.
        NetSession::RequiredRoom.clear();
        NetSession::AcceptsPeers = nullptr;
        NetGuest guest;
        one.Prepare(guest);
        ASSERT_TRUE(Get(one.Dedicated ? NetSession::ServeDirectAsync(Port, 4) : NetSession::HostDirectAsync(Port, 4)));
        EXPECT_EQ(guest.Join(Port), one.Reason.empty());
        EXPECT_EQ(guest.End.value_or(""), one.Reason);
        // The host itself is not a remote peer, so an admitted guest makes one and a refused guest
        // leaves none.
        EXPECT_EQ(NetSession::RemotePeers().size(), one.Reason.empty() ? 1u : 0u);
    }
}

TEST_F(NetSessionTest, AFullSessionSaysSo) {
    // A server without a player of its own has room for one more.
    for (const auto& [dedicated, places] : {std::pair(false, 2u), std::pair(true, 3u)}) {
        ASSERT_TRUE(Get(dedicated ? NetSession::ServeDirectAsync(Port, 2) : NetSession::HostDirectAsync(Port, 2)));
        std::vector<std::unique_ptr<NetGuest>> guests;
        // The size grows with each emplace_back, before the join is checked. With a limit of 2, a
        // host admits two guests and refuses the third, while a server admits three and refuses
        // the fourth.
        while (guests.size() < places)
            ASSERT_TRUE(guests.emplace_back(std::make_unique<NetGuest>())->Join(Port)) << guests.size();
        NetGuest late;
        EXPECT_FALSE(late.Join(Port));
        EXPECT_EQ(late.End, "full");
    }
}

TEST_F(NetSessionTest, WhoLostTheLineComesBackInHisOwnPlace) {
    ASSERT_TRUE(Get(NetSession::HostDirectAsync(Port, 1)));
    // Ada's first connection runs through the simulator, so her line can be cut while direct joins
    // to Port still work.
    LinkSimulator line("127.0.0.1", Port, {});
    NetGuest before("Ada"), after("Ada");
    // The shared PlayerId is what marks the second guest as the same player.
    before.Request.Player.PlayerId = after.Request.Player.PlayerId = "p_ada";
    ASSERT_TRUE(before.Join(line.Port()));
    EXPECT_FALSE(after.Join(Port)); // nobody can take her place while she answers
    EXPECT_EQ(after.End, "full");
    // Losing every packet silences the line without closing it, so the host still lists her and
    // her place stays taken.
    line.Change({.Loss = 1});
    NetFrames([] { return false; }, 0.2f); // let packets on the way arrive
    // Moves ENet's millisecond clock on by 4 seconds. The host sees a long silence without the
    // test having to wait for it.
    enet_time_set(enet_time_get() + 4000);
    Heard();
    NetSession::RequiredRoom = "ABCD12";
    EXPECT_FALSE(after.Join(Port)); // a player who is refused can't end the old connection either
    EXPECT_THAT(Heard(), IsEmpty());
    NetSession::RequiredRoom.clear();
    EXPECT_TRUE(after.Join(Port));
    // The old connection is removed before the new one is added, so the single place is never
    // counted twice.
    EXPECT_THAT(Heard(), ElementsAre("-Ada", "2", "+Ada", "2"));
    EXPECT_THAT(Names(), ElementsAre("Deniz", "Ada"));
}

TEST_F(NetSessionTest, NobodyTakesThePlaceOfOneWhoIsSilentForAMoment) {
    ASSERT_TRUE(Get(NetSession::HostDirectAsync(Port, 1)));
    LinkSimulator line("127.0.0.1", Port, {}), elsewhere("127.0.0.1", Port, {}, 0, "127.0.0.2");
    NetGuest ada("Ada"), eve("Eve");
    ada.Request.Player.PlayerId = eve.Request.Player.PlayerId = "p_ada";
    ASSERT_TRUE(ada.Join(line.Port()));
    line.Change({.Loss = 1});
    NetFrames([] { return false; }, 0.2f); // let packets on the way arrive
    enet_time_set(enet_time_get() + 4000);
    EXPECT_FALSE(eve.Join(elsewhere.Port()));
    EXPECT_EQ(eve.End, "full");
    EXPECT_THAT(Names(), ElementsAre("Deniz", "Ada"));
    // This makes 10 seconds of silence in all. From another address 4 seconds are not enough,
    // although they are for a player who returns from the same one.
    enet_time_set(enet_time_get() + 6000);
    EXPECT_TRUE(eve.Join(elsewhere.Port())) << "this may be Ada, whose phone has changed networks";
}

TEST_F(NetSessionTest, AClientFollowsTheHostsList) {
    NetGuest host;
    // Here the guest plays the host and NetSession is the client. The empty Result admits the
    // client, and the decoded request is kept for the checks below.
    host.Line.Approve = [&](std::uint64_t, Transport::Bytes request) -> Result<> {
        NetReader message(request);
        host.Request = NetRecord::Read<JoinRequest>(message);
        return {};
    };
    NetSession::JoinRoom = "ABCD12";
    const std::string address = fmt::format("127.0.0.1:{}", host.Host());
    // Spaces around the address are removed before it is used and reported by RemoteAddress.
    ASSERT_TRUE(Get(NetSession::JoinDirectAsync("  " + address + " ", 6)));
    EXPECT_THAT(Heard(), ElementsAre("0", "1", "3", "4"));
    EXPECT_EQ(NetSession::RemoteAddress(), address);
    EXPECT_TRUE(NetSession::IsClient());
    EXPECT_EQ(host.Request.Player.Name, "Deniz");
    EXPECT_EQ(host.Request.Room, "ABCD12");

    host.Say(NetSession::PeersMessage, PeerList("ABC"));
    // The client compares each list with the one before and reports arrivals before departures.
    // Going from ABC to ACD gives +D, -B and one state entry.
    host.Say(NetSession::PeersMessage, PeerList("ACD"));
    NetWriter torn;
    // The message promises two players and then ends. It must change nothing and log nothing, and
    // the next list must still be read.
    torn.WriteByte(2);
    host.Say(NetSession::PeersMessage, torn);
    host.Say(NetSession::PeersMessage, PeerList("ACD"));
    // The first list gives four entries, the second three, the torn one none and the repeated one
    // only its state, which makes 8.
    ASSERT_TRUE(NetFrames([&] { return Log.size() >= 8; }));
    EXPECT_THAT(Heard(), ElementsAre("+A", "+B", "+C", "4", "+D", "-B", "4", "4"));
    EXPECT_THAT(Names(), ElementsAre("A", "C", "D"));

    host.Line.Disconnect(NetSession::LocalClientId(), "bedtime");
    ASSERT_TRUE(NetFrames([] { return !NetSession::IsClient(); }));
    // The reason is reported before the state changes. The list is emptied without a departure
    // entry for each player.
    EXPECT_THAT(Heard(), ElementsAre("bedtime", "0"));
    EXPECT_EQ(NetSession::EndReason(), "bedtime");
    EXPECT_THAT(Names(), IsEmpty());

    ASSERT_TRUE(Get(NetSession::JoinDirectAsync(address, 6)));
    host.Line.Close();
    ASSERT_TRUE(NetFrames([] { return !NetSession::IsClient(); }));
    EXPECT_EQ(NetSession::EndReason(), "host_left");
}

TEST_F(NetSessionTest, AJoinThatFailsTellsWhy) {
    NetGuest host;
    std::string refusal = "full";
    // The lambda captures refusal by reference, so the later assignment changes the answer to the
    // next join.
    host.Line.Approve = [&](std::uint64_t, Transport::Bytes) -> Result<> { return Failure{refusal}; };
    const std::string address = fmt::format("127.0.0.1:{}", host.Host());
    EXPECT_FALSE(Get(NetSession::JoinDirectAsync(address, 6)));
    EXPECT_THAT(Heard(), ElementsAre("0", "1", "3", "full", "0", "5"));
    EXPECT_EQ(NetSession::LastError(), "full");
    refusal = "payload"; // an internal reason, passed on unchanged
    EXPECT_FALSE(Get(NetSession::JoinDirectAsync(address, 6)));
    EXPECT_EQ(NetSession::LastError(), "payload");
    // LastError keeps the raw reason, while EndReason gives the general one.
    EXPECT_EQ(NetSession::EndReason(), "connection");

    const Task<bool> late = NetSession::JoinDirectAsync(fmt::format("127.0.0.1:{}", Port), 0.5f);
    ASSERT_TRUE(NetFrames([] { return NetSession::State() == NetState::Connecting; }));
    EXPECT_FALSE(Get(NetSession::HostDirectAsync(Port, 1))); // only one start at a time
    // The requested 0.5 seconds is not taken literally: the join is still waiting after 1.8
    // seconds and has failed after another 0.3.
    Clock::Advance(1.8f);
    NetFrames([] { return false; }, 0.05f);
    EXPECT_FALSE(late.Done());
    Clock::Advance(0.3f);
    EXPECT_FALSE(Get(late));
    EXPECT_EQ(NetSession::LastError(), "connect timeout");
    EXPECT_EQ(NetSession::State(), NetState::Failed);

    const Task<bool> given = NetSession::JoinDirectAsync(fmt::format("127.0.0.1:{}", Port), 6);
    ASSERT_TRUE(NetFrames([] { return NetSession::State() == NetState::Connecting; }));
    // Stopping during a connection attempt finishes the task with false and leaves the session
    // Offline rather than Failed.
    NetSession::Stop();
    EXPECT_FALSE(Get(given));
    EXPECT_EQ(NetSession::State(), NetState::Offline);

    Transport other;
    ASSERT_TRUE(other.Listen(Port));
    EXPECT_FALSE(Get(NetSession::HostDirectAsync(Port, 1)));
    EXPECT_EQ(NetSession::LastError(), fmt::format("start host: port {} is taken", Port));
}

TEST_F(NetSessionTest, MessagesAreHeardOnlyByWhomTheyAreMeantFor) {
    ASSERT_TRUE(Get(NetSession::HostDirectAsync(Port, 3)));
    std::vector<std::string> heard;
    const auto hear = [&](const std::string& name) {
        // The name is captured by value because the parameter refers to a temporary string that is
        // gone after the call, while the handler stays registered.
        NetSession::Register(name, [&heard, name](std::uint64_t sender, NetReader& message) {
            // ReadString runs before push_back, so an empty message throws here and leaves no
            // entry.
            heard.push_back(fmt::format("{} {} {}", sender, name, message.ReadString()));
        });
    };
    for (const char* name : {"qz_setup", "qz_end", "qz_act", "other"}) hear(name);
    NetGuest guest;
    ASSERT_TRUE(guest.Join(Port));
    NetWriter words;
    words.WriteString("now");
    guest.Say("qz_setup", words); // only hosts may send these three
    guest.Say("qz_end", words);
    guest.Say(NetSession::PeersMessage, PeerList("ABC"));
    guest.Say("qz_act", NetWriter()); // an empty message is dropped, and the session goes on
    guest.Say("qz_rtt", words);       // there is no handler for this message
    guest.Say("qz_act", words);
    guest.Say("other", words);
    ASSERT_TRUE(NetFrames([&] { return heard.size() >= 2; }));
    EXPECT_THAT(heard, ElementsAre("1 qz_act now", "1 other now"));
    // Host and guest are still the only two peers, so the guest's own list of three was ignored.
    EXPECT_EQ(NetSession::Peers().size(), 2u);

    NetSession::SendToClients("qz_setup", words, NetDelivery::ReliableFragmented);
    ASSERT_TRUE(NetFrames([&] { return guest.Last("qz_setup") != nullptr; }));
    EXPECT_TRUE(std::ranges::equal(*guest.Last("qz_setup"), words.Bytes()));
    EXPECT_GE(NetSession::RttMs(1), 1);

    heard.clear();
    NetGuest host;
    // Handlers stay registered for the next session.
    ASSERT_TRUE(Get(NetSession::JoinDirectAsync(fmt::format("127.0.0.1:{}", host.Host()), 6)));
    // Sent first, yet never heard: a client does not pass qz_act from its host to the handler.
    // Sender 0 in the result is the host.
    host.Say("qz_act", words);
    host.Say("qz_setup", words);
    ASSERT_TRUE(NetFrames([&] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("0 qz_setup now"));
}

TEST_F(NetSessionTest, NonsenseDoesNotFillTheLog) {
    ASSERT_TRUE(Get(NetSession::HostDirectAsync(Port, 3)));
    int heard = 0;
    NetSession::Register("qz_act", [&](std::uint64_t, NetReader& message) {
        // Counted before the read that throws, so all 200 broken messages are seen to reach the
        // handler.
        ++heard;
        message.ReadInt();
    });
    NetGuest ada("Ada");
    ASSERT_TRUE(ada.Join(Port));
    // The leading :: is needed because the fixture's member Log hides the global name.
    const ::Log::Recorder log;
    for (int message = 0; message < 200; ++message) ada.Say("qz_act", NetWriter());
    ASSERT_TRUE(NetFrames([&] { return heard == 200; }));
    EXPECT_GE(log.Count("qz_act"), 1);
    EXPECT_LT(log.Count("qz_act"), 10);
}

TEST_F(NetSessionTest, WhoComesAndGoesAllTheTimeIsSummedUpInTheLog) {
    ASSERT_TRUE(Get(NetSession::ServeDirectAsync(Port, 3)));
    NetGuest pest("Pest");
    const ::Log::Recorder log;
    for (int visit = 0; visit < 25; ++visit) {
        ASSERT_TRUE(pest.Join(Port));
        pest.Line.Close();
        ASSERT_TRUE(NetFrames([] { return NetSession::Peers().empty(); }));
    }
    // The 25 visits make 50 arrivals and departures. The first 20 get a line each, and the other
    // 30 are held back for the summary that the next visit after the pause brings.
    EXPECT_EQ(log.Count("Pest"), 20);
    Clock::Advance(11);
    ASSERT_TRUE(pest.Join(Port));
    EXPECT_EQ(log.Count("ve 30 giriş çıkış daha"), 1) << log.All();
    EXPECT_EQ(log.Count("Pest"), 21);
}

// The player's own name is filtered before it goes into a peer or a lineup entry, and a received
// name is filtered when it is displayed. An ordinary name passes unchanged.
TEST_F(NetSessionTest, AnUglyNameIsReadNowhere) {
    Resources::SetFolder(BuiltResources);
    NameFilter::ResetStatics(); // loads the list of blocked words from the new folder
    const std::string ugly = "fuck";
    GuestAccount::Current()->Name = ugly;
    EXPECT_NE(NetSession::BuildLocalPeer(0, true).Name, ugly);
    EXPECT_NE(NetLineup::LocalEntry(false).Name, ugly);
    EXPECT_NE(NetPeer{.Name = ugly}.DisplayName(), ugly); // older versions may send unfiltered names
    EXPECT_EQ(NetPeer{.Name = "Ada"}.DisplayName(), "Ada");
}

TEST_F(NetSessionTest, TextsThatOthersSendAreKeptShort) {
    NetWriter message;
    JoinRequest request{NetSession::ProtocolVersion, {}, "ABCD12", "ticket", "m1"};
    request.Player.Name = "Ada";
    NetRecord::Write(message, request);
    NetWriter forged;
    // Written field by field in the order in which JoinRequest is read. The long texts are
    // accepted but cut, so 60,000 characters become 64.
    forged.WriteUShort(NetSession::ProtocolVersion);
    forged.WriteULong(0);
    for (int text = 0; text < 4; ++text) forged.WriteString(std::string(60'000, 'x'));
    forged.WriteUShort(0);
    for (int text = 0; text < 5; ++text) forged.WriteString("");
    forged.WriteBool(true);
    NetReader reader(forged.Bytes());
    const auto read = NetRecord::Read<JoinRequest>(reader);
    EXPECT_EQ(read.Player.Name.size(), 64u);
    EXPECT_EQ(read.Player.Level, 1);
    EXPECT_EQ(read.Room, ""); // the request may end before this field

    // Damaged requests are either read completely or rejected completely.
    SeededRandom chance(3);
    int refused = 0;
    for (int round = 0; round < 20'000; ++round) {
        // Each round damages a fresh copy. One to seven bytes are overwritten from index 2 on,
        // which spares the two version bytes, and then the message is cut to a random length from
        // nothing to its full size.
        std::vector<std::uint8_t> bytes = message.ToArray();
        for (int hits = chance.Next(1, 8); hits > 0; --hits)
            bytes[static_cast<std::size_t>(chance.Next(2, static_cast<int>(bytes.size())))] =
                static_cast<std::uint8_t>(chance.Next(256));
        bytes.resize(static_cast<std::size_t>(chance.Next(static_cast<int>(bytes.size()) + 1)));
        try {
            NetReader damaged(bytes);
            const auto made = NetRecord::Read<JoinRequest>(damaged);
            EXPECT_LE(made.Player.Outfit.Skin.size(), 64u);
        } catch (const NetReadError&) {
            ++refused;
        }
    }
    // The two bounds show that both outcomes really occur. Any exception other than NetReadError
    // would fail the test.
    EXPECT_GT(refused, 1000);
    EXPECT_LT(refused, 20'000);
}
