/*
 * Covers how a match on the network is set up: who gets a seat, what others learn about a player,
 * and how the setup travels. NetLineup turns the connected peers and the wish for bots into a
 * NetMatchSetup, whose entries are the seats in order. NetRecord then carries that setup to the
 * clients, where every device still decides for itself which names to show. The tests build
 * lineups directly, except for the one about names, which needs a host and clients that talk to
 * each other.
 */
#include "game/core/BotRoster.h"
#include "game/net/match/NetLineup.h"
#include "game/net/match/NetProtocol.h"
#include "game/net/session/NetPeer.h"
#include "game/online/PlayerSafety.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/NetMatchBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// Guests get the numbers from 1 on, and the host is 0. The host is added last, so its first seat
// must come from the lineup and not from the order of the peers.
std::vector<NetPeer> Connected(int guests, bool withHost) {
    std::vector<NetPeer> peers;
    for (int guest = 1; guest <= guests; ++guest)
        peers.push_back({.ClientId = static_cast<std::uint64_t>(guest), .Name = fmt::format("Guest {}", guest)});
    if (withHost) peers.push_back({.ClientId = 0, .Name = "Host", .IsHost = true, .IsLocal = true});
    return peers;
}

TEST(NetLineup, SeatsTheHostThenOthersThenBots) {
    const GameFolder folder;
    GuestAccount::Create("Deniz");
    struct {
        // Bots of -1 fills the mode's seats, and a mode with 0 players counts as eight. A number
        // from 0 up asks for that many bots, but there are at least two seats and at most twelve:
        // a host, eight guests and eight bots would be 17, so only three bots get in.
        int ModePlayers, Guests, Bots;
        bool Dedicated;
        std::string Seats; // expected seats: h for the host, g for a guest, b for a bot
    } const cases[] = {
        {4, 1, -1, false, "hgbb"},
        {4, 4, -1, false, "hggg"}, // the fourth guest only watches
        {8, 0, 0, false, "hb"},
        {8, 1, 0, false, "hg"},
        {8, 1, 0, true, "gb"},
        {8, 3, 1, true, "gggb"},
        {0, 2, -1, true, "ggbbbbbb"},
        {8, 8, 8, false, "hggggggggbbb"},
        {40, 0, -1, false, "hbbbbbbbbbbb"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Seats);
        ModeDef mode = ModeCatalog::Modes().front();
        mode.Players = each.ModePlayers;
        const NetMatchSetup setup =
            NetLineup::Build(mode, 0, each.Bots, Connected(each.Guests, !each.Dedicated), each.Dedicated);
        std::string seats;
        for (const NetLineupEntry& entry : setup.Entries) seats += entry.IsBot ? 'b' : entry.ClientId == 0 ? 'h' : 'g';
        EXPECT_EQ(seats, each.Seats);
        EXPECT_NE(setup.Seed, 0);
        // A dedicated server has no player of its own, so client 0 has no seat there.
        EXPECT_EQ(setup.IndexOfClient(0), each.Dedicated ? -1 : 0);
    }
}

TEST(NetLineup, KnowsOthersByTheirLevel) {
    // The look rises by one every six levels and stops at 9: level 5 gives 1 + 0 = 1, level 47
    // gives 1 + 7 = 8, and level 48 reaches 9. With equal strength the level itself is 1, but the
    // look is kept. An unknown style becomes jelly, and a missing name Norble.
    for (const auto& [level, look] : {std::pair{0, 1}, {5, 1}, {6, 2}, {47, 8}, {48, 9}, {60000, 9}}) {
        const NetPeer peer{.Style = "nothing known", .Color = "neither", .Level = level};
        const NetLineupEntry free = NetLineup::EntryOf(peer, false), equal = NetLineup::EntryOf(peer, true);
        EXPECT_EQ(free.Level, look);
        EXPECT_EQ(equal.Level, 1);
        EXPECT_EQ(equal.LookLevel, look);
        EXPECT_EQ(free.Name, "Norble");
        EXPECT_EQ(free.Style, "jelly");
    }
}

// Each device decides which names its player sees. A host also can't use text keys of the game as names.
TEST(NetLineup, ShowsNamesAsEachDeviceWantsThem) {
    const GameFolder folder;
    GuestAccount::Create("Deniz");
    NetMatchBench net({.Clients = 2, .Delay = 0, .Jitter = 0, .Loss = 0});
    net.Peers[1].PlayerId = "p_2";
    // The block concerns the identity p_2, so it has to match the PlayerId given to the peer
    // above.
    PlayerSafety::Block("p_2", "Player 2");
    auto bot = std::ranges::find_if(net.Lineup.Entries, &NetLineupEntry::IsBot);
    bot->Name = "menu.play";
    net.OpenHost();
    net.Run(0.1f);
    const auto name = [&](int seat) { return net.Client(0).Body(seat).NameKey; };
    EXPECT_EQ(name(net.SeatOf(0)), "name.you");
    EXPECT_NE(name(net.SeatOf(1)), "=Player 2");
    // The equals sign marks a literal name. Without it, menu.play would be looked up as a text of
    // the game.
    EXPECT_EQ(name(static_cast<int>(bot - net.Lineup.Entries.begin())), "=menu.play");
}

TEST(NetMatchSetup, TravelsWithinItsRanges) {
    NetMatchSetup setup{.ModeId = "race", .Seed = -5, .Generation = 3, .Match = "m1"};
    setup.Entries = {{.IsBot = true, .Name = "bot.lav", .Level = 0, .LookLevel = 300, .Skill = 1.3f},
                     {.ClientId = 0, .Name = std::string(5000, 'x'), .Outfit = {.Eyes = "stars"}}};
    NetWriter message;
    NetRecord::Write(message, setup);
    const std::vector<std::uint8_t> bytes = message.ToArray();
    NetReader reader(bytes);
    const auto read = NetRecord::Read<NetMatchSetup>(reader);
    EXPECT_TRUE(reader.AtEnd());
    EXPECT_EQ(read.Seed, -5);
    EXPECT_EQ(read.Match, "m1");
    // The entries come back within their ranges: level 0 becomes 1, look 300 becomes 255 and skill
    // 1.3 becomes 1.
    EXPECT_EQ(read.Entries[0].Level, 1);
    EXPECT_EQ(read.Entries[0].LookLevel, 255);
    EXPECT_EQ(read.Entries[0].Skill, 1);
    EXPECT_LT(read.Entries[1].Name.size(), 100u);
    EXPECT_EQ(read.Entries[1].Outfit, setup.Entries[1].Outfit);
    // The bot in front is passed over, so the host is found at the second entry.
    EXPECT_EQ(read.IndexOfClient(0), 1);
    EXPECT_EQ(read.IndexOfClient(7), -1);

    NetReader older(bytes, 0, static_cast<int>(bytes.size()) - 4); // an older version's message, without Match
    EXPECT_EQ(NetRecord::Read<NetMatchSetup>(older).Match, "");
    // Match takes the last four bytes, two for its length and two for m1. One byte less cuts into
    // the field before it, and that is an error rather than an older format.
    NetReader torn(bytes, 0, static_cast<int>(bytes.size()) - 5);
    EXPECT_THROW(NetRecord::Read<NetMatchSetup>(torn), NetReadError);

    setup.Entries.resize(13);
    NetWriter crowded;
    NetRecord::Write(crowded, setup);
    std::vector<std::uint8_t> lie = crowded.ToArray();
    // The number of entries stands at byte 14, after the mode's name with its length (2 + 4), Seed
    // (4) and Generation (4). A claim of 13 is one more than a match can seat.
    lie[2 + 4 + 4 + 4] = 13;
    NetReader crowd(lie);
    EXPECT_THROW(NetRecord::Read<NetMatchSetup>(crowd), NetReadError);
}
} // namespace
