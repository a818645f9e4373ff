#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/BotRoster.h"
#include "tests/game/support/Arena.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace {
// The center is the origin, so the length of a position is its distance from the center.
struct RoundFloor final : IArenaInfo {
    float Radius = 7.5f;
    Vec2 Center() const override { return Vec2(0.0f); }
    float CurrentRadius() const override { return Radius; }
    float SafeRadius() const override { return Radius; }
};

// A floor of 8 by 8 with a hole of 1.5 by 1.5 in its middle. For bots, the hole is slightly larger.
struct HoledFloor final : Minigame {
    std::string TitleKey() const override { return ""; }
    float RoundDuration() const override { return 0; }
    void Build() override {}
    Vec2 GetSpawnPoint(int, int) const override { return {3, 3}; }
    void ResetLevel() override {}
    void Tick(float, const NorbleList&) override {}
    // With this margin, ground for bots lies between 1 and 3.75 from the middle, while the real
    // floor reaches from 0.75 to 4.
    bool IsGround(Vec2 point) const override { return Carries(point, 0.25f); }
    static bool Carries(Vec2 point, float margin) {
        // Folding all quarters into one leaves a single comparison with the larger coordinate:
        // (-3, 0.2) gives 3 and is floor, (0.6, 0) gives 0.6 and is in the hole.
        const Vec2 from = glm::abs(point);
        return std::max(from.x, from.y) < 4 - margin && std::max(from.x, from.y) > 0.75f + margin;
    }
};

// Heads for its goal at full speed, whatever is in the way.
struct Headstrong final : IBotPlanner {
    Vec2 Goal{0.0f};
    int Thoughts = 0;
    void Think(BotBrain&) override { ++Thoughts; }
    void Steer(BotBrain& bot, float) override { bot.GoTo(Goal, 1); }
};

void Drive(Arena& arena, std::vector<std::unique_ptr<BotBrain>>& bots, float seconds) {
    // Rounded, because a product such as 1.35 * 100 may end up just below the whole number and
    // lose a step.
    for (int frames = RoundToInt(seconds * 100); frames > 0; --frames) {
        // Bots choose their input before the frame that uses it.
        for (const auto& bot : bots) bot->Drive(0.01f);
        arena.Frame();
    }
}

TEST(Bot, WaitsBeforeItsFirstAttackThenPushesRivalsOut) {
    int attacks = 0, victims = 0;
    for (std::uint32_t seed = 1; seed <= 20; ++seed) {
        Arena arena;
        // Twenty fixed seeds give different rounds that are the same in each run.
        Random::Seed(seed);
        RoundFloor floor;
        NorbleBody &body = arena.Spawn({0, 0}), &dummy = arena.Spawn({3, 0});
        std::vector<std::unique_ptr<BotBrain>> bots;
        bots.push_back(std::make_unique<BotBrain>(body, arena.World, &floor, BotMode::Sumo, 0.8f));
        body.DashStarted.Add([&](NorbleBody&, Vec2) { ++attacks; });
        // The grace period ends 0.05 seconds after the first check, so no attack may have started
        // by then.
        BotBrain::OpeningGraceUntil = Clock::Time() + 1.4;
        Drive(arena, bots, 1.35f);
        EXPECT_EQ(attacks, 0);
        Drive(arena, bots, 12);
        victims += glm::length(dummy.Position) > floor.Radius;
        // The bot itself must stay on the floor in each round, but it may fail to push the rival
        // out in two of the twenty.
        EXPECT_LT(glm::length(body.Position), floor.Radius);
        attacks = 0;
    }
    EXPECT_GE(victims, 18);
}

TEST(Bot, SavesItselfFromTheEdge) {
    Arena arena;
    RoundFloor floor;
    NorbleBody& body = arena.Spawn({5, 0});
    std::vector<std::unique_ptr<BotBrain>> bots;
    bots.push_back(std::make_unique<BotBrain>(body, arena.World, &floor, BotMode::Sumo, 1.0f));
    Drive(arena, bots, 0.5f);
    // The bot is 2.1 from the edge and would cross it in 0.42 seconds at this speed, so it has to
    // brake in time.
    body.Position = {5.4f, 0};
    body.Velocity = {5, 0};
    Drive(arena, bots, 1);
    EXPECT_LT(glm::length(body.Position), 7.5f);
}

TEST(Bot, NeverWalksIntoAHoleWhateverItsPlan) {
    for (const float skill : {0.0f, 1.0f}) {
        Arena arena;
        HoledFloor& floor = SceneObject::Create("Floor").Add<HoledFloor>();
        NorbleBody& body = arena.Spawn({3, 0.2f});
        auto made = std::make_unique<Headstrong>();
        Headstrong& planner = *made;
        std::vector<std::unique_ptr<BotBrain>> bots;
        bots.push_back(std::make_unique<BotBrain>(body, arena.World, &floor, std::move(made), skill));
        bool safe = true;
        // The first goal lies straight across the hole, the next two are off the floor, and the
        // last is in the hole. The bot gets two seconds for each.
        for (const Vec2 goal : {Vec2(-3, 0), Vec2(9, 9), Vec2(0, -9), Vec2(0, 0)}) {
            planner.Goal = goal;
            for (int step = 0; step < 40; ++step) {
                Drive(arena, bots, 0.05f);
                // Measured on the real floor without a margin, and after each short step, so that
                // a brief slip is noticed too.
                safe = safe && HoledFloor::Carries(body.Position, 0);
            }
        }
        EXPECT_TRUE(safe);
        // Skilled bots think every 0.096 to 0.156 s, unskilled ones every 0.304 to 0.494 s.
        EXPECT_NEAR(planner.Thoughts, skill > 0 ? 63 : 20, skill > 0 ? 8 : 4);

        body.Position = {0.6f, 0}; // inside the hole: the bot must leave it by the shortest way
        body.MoveInput = {0, 0};
        body.Velocity = {0, 0};
        // The goal is on the other side, so a bot that follows its plan instead of saving itself
        // would move the wrong way.
        planner.Goal = {-3, 0};
        Drive(arena, bots, 0.5f);
        EXPECT_GT(body.Position.x, 1);
    }
}

TEST(Bot, UsesItsAbilityWhenItHelps) {
    struct {
        const char* Class;
        Vec2 Rival;
        bool Threatened, Uses;
    } const cases[] = {
        {"jelly", {2, 0}, false, false},   {"jelly", {2, 0}, true, true},   {"chrome", {2, 0}, false, false},
        {"chrome", {2, 0}, true, true},    {"galaxy", {3, 0}, false, true}, {"galaxy", {9, 0}, false, false},
        {"lava", {1.5f, 0}, false, false}, {"lava", {4, 0}, false, true},   {"gold", {2, 0}, false, true},
        {"ink", {2, 0}, false, true},      {"ink", {3, 0}, false, false},   {"water", {2, 0}, true, true},
    };
    // Several classes appear twice with one thing changed, the threat or the distance: galaxy is
    // used at 3 but not at 9, and lava not at 1.5 but at 4.
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.Class) + " at " + std::to_string(each.Rival.x));
        Arena arena;
        // At one in ten, twenty attempts would still all fail about one time in eight. The fixed
        // seed keeps the outcome the same.
        Random::Seed(3);
        NorbleBody &body = arena.Spawn({0, 0}, each.Class), &rival = arena.Spawn(each.Rival);
        BotBrain bot(body, arena.World, nullptr, BotMode::Passive, 1);
        bool used = false; // bots take only one in ten chances
        for (int attempt = 0; attempt < 20 && !used; ++attempt) used = bot.UseAbility(&rival, {0, 0}, each.Threatened);
        EXPECT_EQ(used, each.Uses);
    }
}

TEST(Bot, StandsStillWithoutControl) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    BotBrain bot(body, arena.World, nullptr, BotMode::Passive, 0.5f);
    // Input left over from before control was lost. The bot must clear it, or the body would keep
    // walking.
    body.MoveInput = {1, 0};
    body.WantsThin = true;
    body.ControlEnabled = false;
    bot.Drive(0.01f);
    EXPECT_EQ(body.MoveInput, Vec2(0.0f));
    EXPECT_FALSE(body.WantsThin);
}

TEST(BotRoster, PlaysTheLineupThatWasShown) {
    const auto names = [](const std::vector<BotProfile>& lineup) {
        std::vector<std::string> keys;
        for (const BotProfile& bot : lineup) keys.push_back(bot.NameKey);
        return keys;
    };
    const auto shown = names(BotRoster::DrawLineup(7));
    EXPECT_EQ(std::set(shown.begin(), shown.end()).size(), 7u);
    // The lineup that was shown wins over the number asked for: all seven come back, not five.
    EXPECT_EQ(names(BotRoster::TakeLineup(5)), shown);
    // The shown lineup is used up now, so this is a new one. Its names repeat after nine: entries
    // 9 to 11 are the first three again.
    const auto many = names(BotRoster::TakeLineup(12));
    ASSERT_EQ(many.size(), 12u);
    EXPECT_TRUE(std::equal(many.begin(), many.begin() + 3, many.begin() + 9));
    EXPECT_TRUE(BotRoster::TakeLineup(0).empty());
    EXPECT_EQ(BotRoster::OutfitOf("bot.bal").Accessory, "acc.heart_glasses");
    // An unknown name gets the plain look instead of an error.
    EXPECT_EQ(BotRoster::OutfitOf("bot.nobody"), CosmeticLook::None());
}
} // namespace
