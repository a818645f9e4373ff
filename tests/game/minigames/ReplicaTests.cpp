/*
 * Checks that a client's copy of a match agrees with the host. Most tests run a host and a replica
 * side by side in a ReplicaBench, which passes states on with a delay, and move both along with
 * Frame. The functions at the top turn what a mode's rules hold into text, and the bench collects
 * the differences between these texts, so anything a function leaves out is not compared there.
 * The last test has no host: it feeds fixed bytes to a match, compares texts and messages, and
 * expects the match to write the same state bytes again.
 */
#include "game/core/Pushable.h"
#include "game/minigames/drops/DropGrabGame.h"
#include "game/minigames/hexfall/HexFallGame.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/minigames/koth/KingHillGame.h"
#include "game/minigames/race/RaceGame.h"
#include "game/minigames/race/RaceTrack.h"
#include "game/minigames/soccer/SoccerGame.h"
#include "game/minigames/sumo/SumoArena.h"
#include "game/net/NetCodec.h"
#include "game/player/GuestAccount.h"
#include "tests/game/GameFolder.h"
#include "tests/game/support/ReplicaBench.h"

#include <algorithm>
#include <array>
#include <deque>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sstream>

namespace {
// The cast to a reference throws if the game has another kind of arena, instead of giving a wrong
// text.
std::string Edge(Minigame& game) {
    const auto& arena = dynamic_cast<const SumoArena&>(*game.Arena());
    return fmt::format("ring {}, warning {}, sudden death {}", arena.OuterRing(), arena.IsWarning(),
                       arena.InSuddenDeath());
}

// Lists the number and value of every visible drop.
std::string Drops(Minigame& game) {
    std::vector<std::string> lines;
    for (const DropField::Drop& drop : dynamic_cast<DropGrabGame&>(game).Field().Drops())
        if (drop.State != DropState::Gone && drop.State != DropState::Collected)
            lines.push_back(fmt::format("{} worth {}", drop.Id, drop.Value));
    // Sorted as text, so that the order in which a side stores its drops does not matter. "10
    // worth 1" comes before "9 worth 1", which does no harm as both sides sort alike.
    std::sort(lines.begin(), lines.end());
    return fmt::format("{}", fmt::join(lines, ", "));
}

std::string Bombs(Minigame& game) {
    std::string text;
    // Keeps the bombs in their stored order, so the same bomb in another slot gives another text.
    for (const HotPotatoGame::Bomb& bomb : dynamic_cast<HotPotatoGame&>(game).Bombs())
        text += bomb.Lit ? fmt::format("{} holds one. ", bomb.Holder ? bomb.Holder->NameKey : "nobody") : "One waits. ";
    return text;
}

std::string Hill(Minigame& game) {
    const auto& hill = dynamic_cast<KingHillGame&>(game);
    return fmt::format("spot {}, then {}, announced {}, owner {}, contested {}", hill.Zone().Spot, hill.Zone().NextSpot,
                       hill.Zone().Announced, hill.Owner() ? hill.Owner()->NameKey : "nobody", hill.Contested());
}

std::string Stones(Minigame& game) {
    const HexTiles& floor = dynamic_cast<HexFallGame&>(game).Floor();
    std::string text = floor.Collapsing ? "collapsing " : "";
    // One digit per stone in the order of All, so a single stone in another state changes a single
    // character.
    for (const HexTile& tile : floor.All()) text += std::to_string(static_cast<int>(tile.State));
    return text;
}

// Lists who has finished, and the last checkpoint of everyone.
std::string Course(Minigame& game) {
    auto& race = dynamic_cast<RaceGame&>(game);
    std::string text = "through:";
    for (const NorbleBody* norble : race.FinishOrder()) text += " " + norble->NameKey;
    text += ", checkpoints:";
    for (const NorbleBody* norble : race.Round()->Norbles()) text += fmt::format(" {}", race.CheckpointOf(*norble));
    return text;
}

std::string Play(Minigame& game) {
    auto& soccer = dynamic_cast<SoccerGame&>(game);
    std::string text = fmt::format("{} to {}, {}, touches:", soccer.TeamScore(0), soccer.TeamScore(1),
                                   soccer.Paused() ? "paused" : "playing");
    for (const NorbleBody* norble : soccer.Round()->Norbles()) text += fmt::format(" {}", soccer.Touches(*norble));
    return text;
}

TEST(Replica, ShowsTheSameMatchAsTheHostAfterADelay) {
    struct {
        GameModeKind Mode;
        ReplicaBench::Describe Describe;
    } const cases[] = {{GameModeKind::Sumo, Edge},       {GameModeKind::DropGrab, Drops},
                       {GameModeKind::HotPotato, Bombs}, {GameModeKind::KingOfHill, Hill},
                       {GameModeKind::HexFall, Stones},  {GameModeKind::Race, Course},
                       {GameModeKind::Soccer, Play}};
    for (const auto& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.Mode));
        for (const std::uint32_t seed : {1u, 2u, 3u}) {
            MatchBench host({.Mode = each.Mode, .Seed = seed});
            ReplicaBench replica(host, 0.15f, each.Describe);
            while (replica.Frame()) {
            }
            EXPECT_EQ(replica.Differences, std::vector<std::string>());
            // Without enough states, an empty list of differences would prove little.
            EXPECT_GT(replica.States, 30);
            ASSERT_FALSE(replica.Round().Ranking().empty());
            // Host and replica have bodies of their own, so ranks are compared by name key and not
            // by pointer.
            for (std::size_t place = 0; place < host.Norbles.size(); ++place)
                EXPECT_EQ(replica.Round().Ranking()[place]->NameKey, host.Round().Ranking()[place]->NameKey);
        }
    }
}

// Host and client move these by themselves. The client corrects its own when they drift apart.
TEST(Replica, KeepsSweepersAndDoorsInTime) {
    MatchBench host({.Mode = GameModeKind::Race});
    std::deque<std::array<float, 3>> told; // clock and angles from the states that are still on their way
    ReplicaBench replica(host, 0.15f, [&told](Minigame& game) {
        const RaceTrack& track = dynamic_cast<RaceGame&>(game).Track();
        const std::array now{track.Time, track.Sweepers()[0].Angle, track.Sweepers()[1].Angle};
        // The host's call stores its values and the replica's call compares with the oldest ones,
        // which belong to the state that has just arrived. This relies on one host call for each
        // replica call, made earlier; without it the queue would be empty at front. Both calls
        // return the same text, so the bench itself finds no difference.
        if (!game.Replica) {
            told.push_back(now);
            return std::string();
        }
        EXPECT_NEAR(now[0], told.front()[0], 0.121f);
        for (const std::size_t angle : {1u, 2u}) EXPECT_NEAR(now[angle], told.front()[angle], Radians(4.1f));
        told.pop_front();
        return std::string();
    });
    while (replica.Frame()) {
    }
}

TEST(Replica, ShowsTheWarningBeforeTheBoulder) {
    MatchBench host({.Mode = GameModeKind::Race});
    ReplicaBench replica(host, 0.1f);
    const auto& shown = replica.GameAs<RaceGame>().Track().Boulders();
    std::array<bool, RaceTrack::BoulderCount> announced{};
    int boulders = 0;
    while (replica.Frame() && boulders < 10)
        for (std::size_t index = 0; index < shown.size(); ++index) {
            if (shown[index].Warning > 0) announced[index] = true;
            if (!shown[index].Ball->Active || std::abs(shown[index].Ball->Position.x) < 4) continue;
            // Taking the flag back counts each warning once: a ball at x = 5 is checked in the
            // first frame, and in the next, at 4.9, the flag is already false. A ball without a
            // noticed warning does not count towards the 10.
            if (!std::exchange(announced[index], false)) continue;
            EXPECT_NEAR(shown[index].Ball->Position.y, shown[index].Lane, 0.3f);
            EXPECT_GT(shown[index].Ball->Position.x * shown[index].Side, 0);
            ++boulders;
        }
    EXPECT_EQ(boulders, 10);
}

TEST(Replica, LosesTheSameRingsAsTheHost) {
    MatchBench host({.Players = 3, .WithBots = false});
    ReplicaBench replica(host, 0.3f, Edge);
    while (replica.Frame())
        for (NorbleBody* body : host.Norbles) // keeps them alive in the very middle
            if (body->Collides()) body->Position = Vec2(0.0f);
    EXPECT_EQ(replica.Differences, std::vector<std::string>());
    const IArenaInfo& own = *replica.Game().Arena();
    EXPECT_NEAR(own.CurrentRadius(), host.Game().Arena()->CurrentRadius(), 0.1f);
    // Shows that the rings really were lost, not merely that both sides kept the same floor.
    EXPECT_LT(own.CurrentRadius(), 1);
}

TEST(Replica, DoesNotWarnOfAFallingRingAfterTheRound) {
    const auto warns = [](Minigame& game) { return dynamic_cast<const SumoArena&>(*game.Arena()).IsWarning(); };
    MatchBench host({.Players = 2, .WithBots = false});
    ReplicaBench replica(host, 0.3f, Edge);
    while (replica.Frame()) {
        // With two creatures, putting one out leaves a single one and ends the round while the
        // warning is still on its way to the client. The replica learns of both late and must not
        // warn once it is in the Ending phase.
        if (warns(host.Game()))
            host.Body(1).Position = {30, 0}; // before the next state tells the client of the warning
        if (replica.Round().Phase() == RoundPhase::Ending) ASSERT_FALSE(warns(replica.Game()));
    }
    EXPECT_EQ(replica.Differences, std::vector<std::string>());
}

std::vector<std::uint8_t> Bytes(const std::string& hex) {
    std::istringstream digits(hex);
    std::vector<std::uint8_t> bytes;
    // Reading stops at the end of the text, and any run of spaces parts two bytes, so the double
    // spaces in the tables below only group them. "2C 01" becomes 44 and 1.
    for (int byte; digits >> std::hex >> byte;) bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

std::string StonesAfter(const std::string& first, const std::string& rest) {
    std::string all = first;
    // The first text ends with the first two stones, and the loop from 2 to 90 adds 89 more, which
    // makes 91. It builds both the bytes, three per stone, and the expected digits, one per stone.
    for (int tile = 2; tile < 91; ++tile) all += rest;
    return all;
}

// Everything that the match has told the player: messages, the feed, texts over bodies, and counters.
std::string Heard(const MatchRecorder& told) {
    // Lists one kind after another, not in the order of telling. The amount of a counter is left
    // out.
    std::vector<std::string> all = told.Messages;
    all.insert(all.end(), told.Feed.begin(), told.Feed.end());
    all.insert(all.end(), told.Pops.begin(), told.Pops.end());
    for (const auto& [counter, amount] : told.Counted) all.push_back(counter);
    return fmt::format("{}", fmt::join(all, ", "));
}

// Hosts and clients may have different versions of the game, so the meaning of these bytes must never change.
TEST(Replica, ReadsTheBytesOfOtherVersions) {
    const GameFolder folder; // has no texts, so the keys are shown
    GuestAccount::Create("Deniz");
    struct {
        GameModeKind Mode;
        ReplicaBench::Describe Describe;
        std::string State, Shown;
        struct Event {
            std::string Bytes, Shown, Heard;
        };
        // Applied in order to the same match, so each Shown builds on the one before: the second
        // drop event still lists the drops 263 and 264 that came with the first.
        std::vector<Event> Events;
    } const cases[] = {
        {GameModeKind::Sumo, Edge, "03 01 00  00 00 68 42", "ring 3, warning true, sudden death false", {}},
        {GameModeKind::DropGrab,
         Drops,
         "01  03 02 00 07  02  05 01 00 03 96 00 1F FF FF  06 01 00 01 00 00 0A 00 FF",
         "261 worth 3, 262 worth 1",
         {{"01 01 00 05 02  07 01 03 80 2C 01 58 02  08 01 01 BF 2C 01 58 02",
           "261 worth 3, 262 worth 1, 263 worth 3, 264 worth 1", "-5"},
          {"02 00 03", "261 worth 3, 262 worth 1, 263 worth 3, 264 worth 1", "drops.you_lost, -3"}}},
        {GameModeKind::HotPotato,
         Bombs,
         "00 00 00 00  02  00 FF 00 00 00 00 00 00 00 00  01 02 00 00 E0 40 00 00 40 41",
         "One waits. bot.lav holds one. ",
         {{"02 01 02 01", "One waits. bot.zozu holds one. ", "hotpotato.passed"},
          {"03 01 01 96 00 1F FF", "One waits. One waits. ", ""},
          {"01 01 00 02 00 00 30 41", "bot.lav holds one. One waits. ", "hotpotato.lit"},
          {"04", "bot.lav holds one. One waits. ", "hotpotato.next"}}},
        {GameModeKind::KingOfHill,
         Hill,
         "02 04 01 01 00  03 69 00 00 00 21 00",
         "spot 2, then 4, announced true, owner bot.zozu, contested false",
         {}},
        {GameModeKind::HexFall,
         Stones,
         StonesAfter("01 5B  83 A6 FF  04 2C 01", " 00 00 00"),
         StonesAfter("collapsing 34", "0"),
         {}},
        {GameModeKind::Race,
         Course,
         "00 00 48 41  00 00 F2 41  02 00 00 C0 3F 00 00 00 C0"
         "  03 A0 0F 02 00 00 00  44 25 05 01 2C 01  00 00 00 00 00 00  01 01",
         "through: bot.zozu, checkpoints: 2 5 0",
         {{"01 02 02", "through: bot.zozu bot.lav, checkpoints: 2 5 0", "race.finish_feed"}}},
        {GameModeKind::Soccer,
         Play,
         "02 01  00 00 C0 3F  00 00 00 00  01 00 00 A4 41  00 01  03 01 05 00 02 FF 00",
         "2 to 1, paused, touches: 5 2 0",
         {{"01 01 00 00 96 00 1F FF", "2 to 1, paused, touches: 5 2 0", "soccer.goal, soccer.goal_feed, goals"},
          {"02", "2 to 1, paused, touches: 5 2 0", "soccer.kickoff"}}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.Mode));
        MatchBench match({.Mode = each.Mode, .Players = 3, .WithPlayer = true, .WithBots = false});
        // Turns a plain match into a client's copy before it reads anything; no host takes part
        // here.
        match.Game().Replica = match.Round().Replica = true;
        const auto state = Bytes(each.State);
        NetReader reader(state);
        match.Game().NetRead(reader);
        EXPECT_EQ(each.Describe(match.Game()), each.Shown);
        // Writing the state back must give the same bytes, which also covers fields that Describe
        // leaves out. No frame runs between reading and writing, and the events come later,
        // because both could change the state.
        NetWriter own;
        match.Game().NetWrite(own);
        EXPECT_EQ(own.ToArray(), state);
        for (const auto& event : each.Events) {
            // Drops what earlier events told, so that Heard returns only the effects of this one.
            match.Told.Forget();
            const auto bytes = Bytes(event.Bytes);
            NetReader told(bytes);
            match.Game().NetEvent(told);
            EXPECT_EQ(each.Describe(match.Game()), event.Shown);
            EXPECT_EQ(Heard(match.Told), event.Heard);
        }
    }
}
} // namespace
