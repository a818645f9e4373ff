#include "engine/net/Transport.h"

#include "engine/base/Random.h"
#include "engine/net/ConnectGuard.h"
#include "engine/net/LinkSimulator.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <enet/enet.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <numeric>
#include <thread>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Clock = std::chrono::steady_clock;

std::vector<std::uint8_t> Text(std::string_view text) { return {text.begin(), text.end()}; }

// One end of a connection, with a log of its events.
struct Side {
    Side() {
        Line.Connected = [this](std::uint64_t peer) { Log.push_back("+" + std::to_string(peer)); };
        Line.Disconnected = [this](std::uint64_t peer, const std::string& reason) {
            Log.push_back("-" + std::to_string(peer) + " " + reason);
        };
        Line.Received = [this](std::uint64_t, MessageName name, Transport::Bytes body) {
            if (name == "say") Log.emplace_back(body.begin(), body.end());
        };
    }
    bool Join(int port, std::string_view request = "") {
        return static_cast<bool>(Line.Connect("127.0.0.1", port, Text(request)));
    }
    void Say(std::uint64_t to, std::string_view words, NetDelivery delivery = NetDelivery::Reliable) {
        EXPECT_TRUE(Line.Send(to, "say", Text(words), delivery));
    }

    Transport Line;
    std::vector<std::string> Log;
};

void Frame() {
    Transport::ReceiveAll();
    Transport::FlushAll();
}
// Runs frames of one millisecond until the condition is true. Returns false after the given number; busy machines need
// more time per frame.
bool Until(const std::function<bool()>& condition, int most = 5000) {
    for (int frames = 0; !condition(); ++frames) {
        if (frames == most) return false;
        Frame();
        std::this_thread::sleep_for(1ms);
    }
    return true;
}
void Pass(Clock::duration time) {
    for (const auto end = Clock::now() + time; Clock::now() < end; std::this_thread::sleep_for(1ms)) Frame();
}
// Like Until, but advances ENet's clock much faster than real time.
bool UntilMuchLater(const std::function<bool()>& condition, unsigned seconds) {
    for (const auto start = enet_time_get(); !condition() && enet_time_get() - start < seconds * 1000;) {
        enet_time_set(enet_time_get() + 100);
        Frame();
        std::this_thread::sleep_for(500us);
    }
    return condition();
}

struct TransportTest : testing::Test {
    TransportTest() {
        EXPECT_TRUE(Server.Line.Listen(0));
        Port = Server.Line.Port();
    }
    void Join(Side& client) {
        client.Log.clear();
        ASSERT_TRUE(client.Join(Port));
        ASSERT_TRUE(Until([&] { return !client.Log.empty(); }));
        ASSERT_EQ(client.Log.front(), "+0");
        client.Log.clear();
    }

    Side Server;
    int Port;
};
} // namespace

TEST_F(TransportTest, BothSidesTalkOnceTheRequestIsAccepted) {
    std::string request;
    Server.Line.Approve = [&](std::uint64_t client, Transport::Bytes bytes) -> Result<> {
        EXPECT_EQ(client, 1u);
        request.assign(bytes.begin(), bytes.end());
        return {};
    };
    Side client;
    ASSERT_TRUE(client.Line.Connect("localhost", Port, Text("let me in")));
    ASSERT_TRUE(Until([&] { return !client.Log.empty() && !Server.Log.empty(); }));
    EXPECT_EQ(request, "let me in");
    EXPECT_EQ(client.Line.LocalId(), 1u);
    EXPECT_THAT(Server.Line.Clients(), ElementsAre(1));

    const std::string book(Transport::LargestMessage, 'x');
    client.Say(Transport::HostId, "hello", NetDelivery::Unreliable);
    Server.Say(1, book, NetDelivery::ReliableFragmented);
    Server.Say(1, "hello too", NetDelivery::UnreliableSequenced);
    EXPECT_FALSE(Server.Line.Send(1, "say", Text(book + "x"), NetDelivery::Reliable));
    EXPECT_FALSE(Server.Line.Send(2, "say", {}, NetDelivery::Reliable));
    ASSERT_TRUE(Until([&] { return client.Log.size() == 3 && Server.Log.size() == 2; }));
    EXPECT_THAT(Server.Log, ElementsAre("+1", "hello"));
    EXPECT_THAT(client.Log, testing::UnorderedElementsAre("+0", book, "hello too"));
    EXPECT_LT(client.Line.RoundTripTime(Transport::HostId), 100);
}

TEST_F(TransportTest, WhoIsRefusedGetsToReadWhyHoweverFullItIs) {
    std::vector<std::unique_ptr<Side>> clients;
    Server.Line.Approve = [&](std::uint64_t, Transport::Bytes) -> Result<> {
        if (Server.Line.Clients().size() == 8) return Failure{"full"};
        return {};
    };
    for (int count = 0; count < 20; ++count) ASSERT_TRUE(clients.emplace_back(std::make_unique<Side>())->Join(Port));
    ASSERT_TRUE(Until([&] { return std::ranges::none_of(clients, [](auto& client) { return client->Log.empty(); }); }));
    EXPECT_EQ(std::ranges::count_if(clients, [](auto& client) { return client->Log.back() == "+0"; }), 8);
    EXPECT_EQ(std::ranges::count_if(clients, [](auto& client) { return client->Log.back() == "-0 full"; }), 12);
    EXPECT_EQ(Server.Log.size(), 8u); // the server isn't told about refused clients
}

TEST_F(TransportTest, LastWordsArriveBeforeTheEnd) {
    Side kicked, loyal;
    Join(kicked);
    Join(loyal);
    Server.Say(1, "sorry");
    Server.Line.Disconnect(1, "rude");
    ASSERT_TRUE(Until([&] { return !kicked.Line.IsOpen() && Server.Log.size() == 3; }));
    EXPECT_THAT(kicked.Log, ElementsAre("sorry", "-0 rude"));
    EXPECT_EQ(Server.Log.back(), "-1 ");

    Join(kicked);
    EXPECT_EQ(kicked.Line.LocalId(), 3u); // a player who returns gets a new id
    Server.Line.SendToClients("say", Text("good night"), NetDelivery::Reliable);
    Transport::Finish(1);
    EXPECT_FALSE(Server.Line.IsClosing());
}

TEST_F(TransportTest, AHostThatClosesTellsEverybodyAndCanOpenAgain) {
    Side client, other;
    Join(client);
    Join(other);
    Server.Line.SendToClients("say", Text("good night"), NetDelivery::Reliable);
    Server.Line.Close();
    EXPECT_FALSE(Server.Line.Listen(Port)); // not possible while it still says goodbye to its clients
    ASSERT_TRUE(Until([&] { return !Server.Line.IsClosing() && !client.Line.IsOpen() && !other.Line.IsOpen(); }, 1000));
    EXPECT_THAT(client.Log, ElementsAre("good night", "-0 "));
    EXPECT_THAT(other.Log, ElementsAre("good night", "-0 "));
    EXPECT_THAT(Server.Log, ElementsAre("+1", "+2"));
    ASSERT_TRUE(Server.Line.Listen(Port));
    Join(client);
}

TEST_F(TransportTest, WhoVanishesIsMissedAfterTwelveSeconds) {
    auto lost = std::make_unique<Side>();
    Side loyal;
    Join(*lost);
    Join(loyal);
    lost.reset();
    EXPECT_FALSE(UntilMuchLater([&] { return Server.Log.size() > 2; }, 11));
    EXPECT_TRUE(UntilMuchLater([&] { return Server.Log.size() > 2; }, 3));
    EXPECT_EQ(Server.Log.back(), "-1 ");
    EXPECT_THAT(loyal.Log, IsEmpty());
}

TEST_F(TransportTest, AHostThatIsNotThereIsGivenUpInTheTimeThatOneWaits) {
    Server.Line.Close();
    ASSERT_TRUE(Until([&] { return !Server.Line.IsClosing(); }));
    Side client, patient;
    ASSERT_TRUE(client.Join(Port));
    ASSERT_TRUE(patient.Line.Connect("127.0.0.1", Port, {}, 20));
    EXPECT_FALSE(UntilMuchLater([&] { return !client.Log.empty(); }, 9));
    EXPECT_TRUE(UntilMuchLater([&] { return !client.Log.empty(); }, 2));
    EXPECT_THAT(client.Log, ElementsAre("-0 "));
    EXPECT_FALSE(client.Line.IsOpen());
    EXPECT_FALSE(UntilMuchLater([&] { return !patient.Log.empty(); }, 8));
    EXPECT_TRUE(UntilMuchLater([&] { return !patient.Log.empty(); }, 3));
}

TEST_F(TransportTest, ASocketThatTheSystemTookAwayIsNoticed) {
    bool failed = false;
    Server.Line.Failed = [&] { failed = true; };
    const int nothing = open("/dev/null", O_RDWR);
    for (int file = 3; file < 256; ++file) {
        ENetAddress own;
        if (enet_socket_get_address(file, &own) == 0 && own.port == Port) dup2(nothing, file);
    }
    close(nothing);
    EXPECT_TRUE(Until([&] { return failed; }, 1000));
    EXPECT_FALSE(Server.Line.IsOpen());
}

namespace {
// All addresses in 127.0.0.0/8 belong to this machine.
ENetAddress Loopback(int number, int port = 0) {
    return {.host = ENET_HOST_TO_NET_32(0x7f000001u + static_cast<std::uint32_t>(number)),
            .port = static_cast<std::uint16_t>(port)};
}

// Sends ENet's first connection packet from many forged addresses.
void Forge(int count, int port) {
    struct {
        ENetProtocolHeader Header;
        ENetProtocolConnect Connect;
    } packet{};
    packet.Header.peerID = 0xff8f;
    packet.Connect.header = {0x82, 0xff, ENET_HOST_TO_NET_16(1)};
    packet.Connect.mtu = ENET_HOST_TO_NET_32(ENET_HOST_DEFAULT_MTU);
    packet.Connect.windowSize = ENET_HOST_TO_NET_32(ENET_PROTOCOL_MAXIMUM_WINDOW_SIZE);
    packet.Connect.channelCount = ENET_HOST_TO_NET_32(3);
    const ENetAddress target = Loopback(0, port);
    for (int number = 1; number <= count; ++number) {
        packet.Connect.connectID = packet.Connect.data = static_cast<std::uint32_t>(number) * 2654435761u;
        const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
        const ENetAddress own = Loopback(number);
        enet_socket_bind(socket, &own);
        const ENetBuffer buffer{.data = &packet, .dataLength = sizeof packet};
        enet_socket_send(socket, &target, &buffer, 1);
        enet_socket_destroy(socket);
    }
}
} // namespace

TEST_F(TransportTest, ForgedConnectsDoNotKeepAPlayerOut) {
    constexpr int FrameTime = 33;  // time between two frames, in milliseconds
    constexpr int MostFrames = 30; // about one second of server time
    struct {
        int AtOnce, EachFrame; // number of forged packets
    } const floods[] = {{10'000, 0}, {0, 400}};
    for (const auto& flood : floods) {
        Forge(flood.AtOnce, Port);
        Side client;
        constexpr float Patience = 60; // seconds; a busy machine takes long to forge
        ASSERT_TRUE(client.Line.Connect("127.0.0.1", Port, {}, Patience));
        int frames = 0;
        for (; client.Log.empty() && frames < MostFrames; ++frames) {
            enet_time_set(enet_time_get() + FrameTime);
            Forge(flood.EachFrame / 2, Port);
            client.Line.Receive();
            client.Line.Flush();
            Forge(flood.EachFrame / 2, Port);
            Server.Line.Receive();
            Server.Line.Flush();
        }
        EXPECT_THAT(client.Log, ElementsAre("+0")) << flood.EachFrame;
        RecordProperty(flood.AtOnce ? "burst" : "stream", frames);
    }
}

TEST_F(TransportTest, WhoNeverSaysWhatHeWantsMakesRoomForPlayers) {
    Side first;
    Join(first);
    static ENetAddress target;
    target = Loopback(0, Port);
    std::vector<ENetHost*> silent;
    for (int number = 1; number <= 100; ++number) {
        const ENetAddress own = Loopback(number);
        ENetHost* host = silent.emplace_back(enet_host_create(&own, 1, 3, 0, 0));
        host->intercept = [](ENetHost* asking, ENetEvent*) {
            const auto cookie = ConnectGuard::ReadCookie(*asking, target);
            if (cookie) enet_host_connect(asking, &target, 3, *cookie);
            return cookie ? 1 : 0;
        };
        ConnectGuard::Ask(*host, target);
        Until([&] {
            enet_host_service(host, nullptr, 0);
            return host->peers[0].state == ENET_PEER_STATE_CONNECTION_SUCCEEDED;
        });
    }
    Side last;
    Join(last);
    EXPECT_TRUE(first.Line.IsOpen());
    EXPECT_EQ(Server.Line.Clients().size(), 2u);
    for (ENetHost* host : silent) enet_host_destroy(host);
}

// Clients that start to connect but never finish. ENet doesn't report these connections.
TEST_F(TransportTest, WhoNeverConfirmsMakesRoomForPlayers) {
    static ENetAddress target;
    static std::optional<std::uint32_t> cookie;
    target = Loopback(0, Port);
    Side first;
    Join(first);
    std::vector<ENetHost*> vanished;
    for (const int address : {0, 1, 2}) { // the first address is the one that the real players use
        for (int number = 0; number < 40; ++number) {
            const ENetAddress own = Loopback(address);
            ENetHost* host = vanished.emplace_back(enet_host_create(&own, 1, 3, 0, 0));
            host->intercept = [](ENetHost* asking, ENetEvent*) {
                cookie = ConnectGuard::ReadCookie(*asking, target);
                return 1;
            };
            cookie.reset();
            ConnectGuard::Ask(*host, target);
            ASSERT_TRUE(Until([&] {
                enet_host_service(host, nullptr, 0);
                return cookie.has_value();
            }));
            enet_host_connect(host, &target, 3, *cookie);
            enet_host_flush(host);
        }
        Side last;
        Join(last);
    }
    EXPECT_TRUE(first.Line.IsOpen());
    for (ENetHost* host : vanished) enet_host_destroy(host);
}

TEST_F(TransportTest, EachKindOfDeliveryKeepsItsPromiseOnABadLine) {
    constexpr int Count = 200;
    LinkSimulator line("127.0.0.1", Port, {.Delay = 0.02f, .Jitter = 0.02f, .Loss = 0.25f, .Duplicates = 0.1f});
    Side client;
    std::map<std::uint16_t, std::vector<int>> heard;
    client.Line.Received = [&](std::uint64_t, MessageName name, Transport::Bytes body) {
        int number;
        std::memcpy(&number, body.data(), sizeof number);
        heard[name.Id].push_back(number);
    };
    ASSERT_TRUE(client.Join(line.Port()));
    ASSERT_TRUE(Until([&] { return !client.Log.empty(); }));

    const std::pair<MessageName, NetDelivery> kinds[] = {{"any", NetDelivery::Unreliable},
                                                         {"newest", NetDelivery::UnreliableSequenced},
                                                         {"all", NetDelivery::Reliable},
                                                         {"large", NetDelivery::ReliableFragmented}};
    for (int number = 0; number < Count; ++number) {
        for (const auto& [name, delivery] : kinds) {
            std::vector<std::uint8_t> body(delivery == NetDelivery::ReliableFragmented ? 2000 : 100);
            std::memcpy(body.data(), &number, sizeof number);
            ASSERT_TRUE(Server.Line.Send(1, name, body, delivery));
        }
        Pass(10ms);
    }
    const auto& [any, newest, all, large] = std::tie(heard[MessageName("any").Id], heard[MessageName("newest").Id],
                                                     heard[MessageName("all").Id], heard[MessageName("large").Id]);
    EXPECT_TRUE(Until([&] { return all.size() >= Count && large.size() >= Count; }, 20'000));

    std::vector<int> sent(Count);
    std::iota(sent.begin(), sent.end(), 0);
    EXPECT_EQ(all, sent);
    EXPECT_EQ(large, sent);
    EXPECT_TRUE(std::ranges::is_sorted(newest, std::less_equal())); // always newer than the one before
    EXPECT_GT(newest.size(), Count * 0.3);
    std::ranges::sort(any);
    EXPECT_TRUE(std::ranges::adjacent_find(any) == any.end()); // no message arrives twice
    EXPECT_GT(any.size(), Count * 0.6);
    EXPECT_TRUE(client.Line.IsOpen());
}

TEST_F(TransportTest, EverybodyIsInSoonOnABadLine) {
    LinkSimulator line("127.0.0.1", Port, {.Loss = 0.4f});
    std::vector<std::unique_ptr<Side>> clients;
    for (int count = 0; count < 30; ++count)
        ASSERT_TRUE(clients.emplace_back(std::make_unique<Side>())->Join(line.Port()));
    EXPECT_TRUE(Until([&] { return Server.Line.Clients().size() == clients.size(); }, 7000));
}

TEST_F(TransportTest, WhoVanishedIsNotWaitedFor) {
    LinkSimulator line("127.0.0.1", Port, {});
    Side lost;
    ASSERT_TRUE(lost.Join(line.Port()));
    ASSERT_TRUE(Until([&] { return !lost.Log.empty() && !Server.Log.empty(); }));
    line.Change({.Loss = 1});
    Pass(200ms); // let packets on the way arrive
    enet_time_set(enet_time_get() + 3000);
    Server.Line.Close();
    Frame();
    Frame();
    EXPECT_FALSE(Server.Line.IsClosing());
    EXPECT_TRUE(Server.Line.Listen(Port)); // the port is free for the next match
}

TEST_F(TransportTest, DamagedAndMadeUpPacketsHarmNobodyElse) {
    LinkSimulator line("127.0.0.1", Port, {.Damage = 0.5f});
    Side healthy;
    Join(healthy);
    SeededRandom chance(5);
    const ENetSocket stranger = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    const ENetAddress target = Loopback(0, Port);
    const auto end = Clock::now() + 1s;
    for (auto client = std::make_unique<Side>(); Clock::now() < end;) {
        if (!client->Line.IsOpen()) {
            client = std::make_unique<Side>();
            ASSERT_TRUE(client->Join(line.Port()));
        }
        std::vector<std::uint8_t> noise(static_cast<std::size_t>(chance.Next(1, chance.Next(10) ? 100 : 6000)));
        for (std::uint8_t& byte : noise) byte = static_cast<std::uint8_t>(chance.Next(256));
        const ENetBuffer buffer{.data = noise.data(), .dataLength = noise.size()};
        enet_socket_send(stranger, &target, &buffer, 1);
        for (const std::uint64_t to : Server.Line.Clients())
            (void)Server.Line.Send(to, "say", noise, NetDelivery(chance.Next(4)));
        (void)client->Line.Send(Transport::HostId, "say", noise, NetDelivery(chance.Next(4)));
        Frame();
        if (chance.Next(100) == 0) client->Line.Close();
    }
    enet_socket_destroy(stranger);
    Server.Log.clear();
    healthy.Say(Transport::HostId, "still here");
    EXPECT_TRUE(Until([&] { return std::ranges::find(Server.Log, "still here") != Server.Log.end(); }));
}
