/*
 * Checks how a lit bomb is dealt, passed by touch and explodes, and how a client reads its state.
 * Most tests ask who holds the first bomb, put that body and another at exact distances, and run
 * the match until the bomb passes or goes off. Fuse lengths are set before the countdown is
 * skipped, so that the first bomb already uses them. The tests for the number of bombs and for
 * messages build their own matches, because they vary the players or the seed.
 */
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/net/NetCodec.h"
#include "tests/game/player/PlayerTest.h"
#include "tests/game/support/MatchBench.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace {
constexpr Vec2 Near{0, 1.85f}; // close enough to touch a body in the middle

// All bodies stand still and apart until a test moves them.
class HotPotato : public PlayerTest {
protected:
    MatchBench match{{.Mode = GameModeKind::HotPotato, .Players = 5, .WithPlayer = true, .WithBots = false}};
    HotPotatoGame& game = match.GameAs<HotPotatoGame>();

    // Looks at the first bomb alone, which is enough for five players. The result is null while
    // that bomb is not lit, as in the break between waves.
    NorbleBody* Holder() const { return game.Bombs().front().Lit ? game.Bombs().front().Holder.Get() : nullptr; }
    // Finds the first body that is neither the player nor in the list. At least one such body has
    // to remain, because the result is used without a check.
    NorbleBody& Other(std::initializer_list<const NorbleBody*> but) const {
        return **std::find_if(match.Norbles.begin(), match.Norbles.end(), [&](const NorbleBody* body) {
            return !body->IsPlayer && std::find(but.begin(), but.end(), body) == but.end();
        });
    }
    void Put(NorbleBody& body, Vec2 place) {
        body.Position = place;
        body.Velocity = Vec2(0.0f);
    }
};

TEST_F(HotPotato, PassesByTouchAfterAMoment) {
    match.SkipCountdown();
    NorbleBody &giver = *Holder(), &receiver = Other({&giver});
    Put(giver, {0, 0});
    // Bodies touch somewhere between 1.91 and 1.93 apart.
    Put(receiver, {0, 1.93f});
    match.Run(1);
    EXPECT_EQ(Holder(), &giver) << "not quite in touch";

    Put(receiver, {0, 1.91f});
    match.Run(0.02f);
    ASSERT_EQ(Holder(), &receiver);
    // The bomb may go back to its last holder only after 0.72 s to 0.87 s.
    match.Run(0.7f);
    EXPECT_EQ(Holder(), &receiver) << "not straight back";
    match.Run(0.15f);
    EXPECT_EQ(Holder(), &giver);

    NorbleBody& third = Other({&giver, &receiver});
    Put(third, {0, -1.91f});
    // The receiver still touches the giver here, but its wait is longer, so the third body gets
    // the bomb first, between 0.3 s and 0.4 s.
    match.Run(0.3f);
    EXPECT_EQ(Holder(), &giver);
    match.Run(0.1f);
    EXPECT_EQ(Holder(), &third) << "a third one takes it sooner";
}

TEST_F(HotPotato, CanBePassedInTheLastMoment) {
    game.FuseMin = game.FuseMax = 2;
    match.SkipCountdown();
    NorbleBody &giver = *Holder(), &receiver = Other({&giver});
    // The loop leaves at most one frame on the fuse. The next frame has to handle the touch before
    // the explosion, so the receiver is the one who goes.
    Put(giver, {0, 0});
    while (game.FuseOf(giver) > 1.0f / 60) match.Frame();
    Put(receiver, Near);
    match.Frame();
    EXPECT_EQ(receiver.State, NorbleState::Gone);
    EXPECT_TRUE(giver.Collides());
    EXPECT_EQ(match.Told.Heard(SfxId::FuseTick), 1) << "one second before";
}

TEST_F(HotPotato, TheExplosionThrowsNearBodies) {
    game.FuseMin = game.FuseMax = 1;
    match.SkipCountdown();
    NorbleBody& victim = *Holder();
    NorbleBody &near = Other({&victim}), &far = Other({&victim, &near});
    Put(victim, {0, 0});
    Put(near, {0, 3.59f});
    Put(far, {0, -5.5f}); // the rock protects this body
    while (victim.Collides()) match.Frame();
    // The push points away from the explosion, here straight up the y axis.
    EXPECT_NEAR(near.Velocity.y, 5, 0.1f);
    EXPECT_GT(near.StunTimer, 0.4f);
    EXPECT_LT(glm::length(far.Velocity), 0.1f);
    EXPECT_EQ(match.Round().Eliminated(), NorbleList{&victim});

    match.Run(0.1f);
    EXPECT_EQ(match.Told.Said("hotpotato.next"), 1);
    EXPECT_NEAR(match.Told.Timer, 2.1f, 0.05f) << "the break";
    match.Run(2.2f);
    EXPECT_TRUE(Holder()) << "the next wave";
}

TEST_F(HotPotato, ThePlayersPassesVibrateAndCount) {
    match.SkipCountdown();
    NorbleBody &giver = *Holder(), &player = match.Body(0);
    // The player must not start with the bomb, or there would be no pass to receive.
    ASSERT_FALSE(giver.IsPlayer);
    Put(giver, {0, 0});
    Put(player, Near);
    match.Run(0.4f);
    ASSERT_EQ(Holder(), &player);
    EXPECT_EQ(match.Told.Said("hotpotato.you_have"), 1);
    // Getting the bomb is not a pass by the player; handing it on below is.
    EXPECT_EQ(match.Told.Count("potato_pass"), 0);
    EXPECT_EQ(match.Told.Effects.back(), "danger");

    // The old giver moves out of reach, so the bomb can only go on to the new body.
    Put(giver, {0, -5.5f});
    Put(Other({&giver}), {0, 0});
    match.Run(0.4f);
    EXPECT_NE(Holder(), &player);
    EXPECT_EQ(match.Told.Count("potato_pass"), 1);
    EXPECT_EQ(match.Told.Feed.size(), 2u);
}

TEST(HotPotatoWave, HasTwoBombsForSixOrMorePlayers) {
    // The first pair sets the type of the list, so the others can be plain braces.
    for (const auto& [players, bombs] : {std::pair(2, 1), {5, 1}, {6, 2}, {8, 2}}) {
        MatchBench match({.Mode = GameModeKind::HotPotato, .Players = players, .WithBots = false});
        match.SkipCountdown();
        const auto& game = match.GameAs<HotPotatoGame>();
        EXPECT_EQ(std::count_if(match.Norbles.begin(), match.Norbles.end(),
                                [&](const NorbleBody* body) { return game.Holds(*body); }),
                  bombs);
    }
}

// Each message replaces the one before, so the player only reads the last one.
class HotPotatoMessages : public PlayerTest {};

TEST_F(HotPotatoMessages, TellThePlayerAboutTheirOwnBomb) {
    int dealt = 0;
    for (unsigned seed = 1; seed <= 8; ++seed) {
        MatchBench match(
            {.Mode = GameModeKind::HotPotato, .Players = 3, .Seed = seed, .WithPlayer = true, .WithBots = false});
        match.SkipCountdown();
        const bool mine = match.GameAs<HotPotatoGame>().Holds(match.Body(0));
        EXPECT_EQ(match.Told.Messages.back(), mine ? "hotpotato.you_have" : "hotpotato.lit") << seed;
        dealt += mine ? 1 : 0;
    }
    // Makes sure that at least one seed dealt the bomb to the player, or that message would go
    // untested.
    EXPECT_GT(dealt, 0);
}

TEST_F(HotPotato, AClientShowsTheRightFuseOfTwoBombs) {
    game.Replica = match.Round().Replica = true;
    NetWriter state;
    // The order has to match what NetRead expects: one float, the number of bombs, then for each
    // bomb whether it is lit, its holder and two floats. The first of those two is the fuse.
    state.WriteFloat(0);
    state.WriteByte(2);
    for (const int holder : {-1, 3}) {
        state.WriteBool(holder >= 0);
        state.WriteSByte(holder);
        state.WriteFloat(7);
        state.WriteFloat(12);
    }
    NetReader reader(state.Bytes());
    game.NetRead(reader);
    ASSERT_EQ(game.Bombs().size(), 2u);
    EXPECT_FALSE(game.Bombs()[0].Lit);
    EXPECT_EQ(game.FuseOf(match.Body(3)), 7);
}
} // namespace
