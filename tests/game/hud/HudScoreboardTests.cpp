/*
 * Tests the scoreboard of the HUD with a stub game whose ranking, scoring form and goals are plain
 * fields. A test changes those fields, calls Configure or Refresh, lets the stage run frames where
 * something is animated, and reads the rows back from the scene as text. The fixture's Configure
 * refreshes by itself, so a test calls Refresh only after a later change to the game.
 */
#include "engine/base/HeapCounter.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "game/core/NorbleBody.h"
#include "game/ui/UiKit.h"
#include "tests/game/hud/HudStage.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// A game whose ranking is set by the test.
struct ListedGame final : Minigame {
    MinigameScoring Rules = MinigameScoring::Score;
    UiIcon Icon = UiIcon::Drop;
    NorbleList Ranking;
    // One entry for each of the two teams in team scoring, so TeamScore takes only 0 or 1 here.
    std::array<int, 2> Goals{};

    std::string TitleKey() const override { return "mode.drops"; }
    float RoundDuration() const override { return 60; }
    MinigameScoring Scoring() const override { return Rules; }
    UiIcon ScoreIcon() const override { return Icon; }
    int TeamCount() const override { return Rules == MinigameScoring::Team ? 2 : 0; }
    std::string TeamNameKey(int team) const override { return team == 0 ? "soccer.blue" : "soccer.red"; }
    int TeamScore(int team) const override { return Goals[static_cast<std::size_t>(team)]; }
    void Build() override {}
    Vec2 GetSpawnPoint(int, int) const override { return Vec2(0.0f); }
    void ResetLevel() override {}
    void Tick(float, const NorbleList&) override {}
    std::string ScoreText(const NorbleBody& norble) const override { return fmt::format("{}", norble.Mass); }
    void BuildRanking(const NorbleList&, const NorbleList&, NorbleList& ranking) const override { ranking = Ranking; }
};

// The eight norbles start in ranking order, so the place of bodies[n] is n + 1 until a test
// changes the ranking: bodies[5] is sixth.
struct Scoreboard : testing::Test {
    HudStage stage;
    ListedGame& game = SceneObject::Create("Game").Add<ListedGame>();
    NorbleList bodies;

    Scoreboard() {
        for (int number = 0; number < 8; ++number) {
            NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
            // The rows show this name without the equals sign.
            body.SetupHeadless(fmt::format("=Norble {}", number));
            bodies.push_back(&body);
        }
        // The ranking is a copy, so a test can reorder or shorten it while bodies[n] remains the
        // same norble.
        game.Ranking = bodies;
        stage.Run(0.2f);
    }
    void Configure(NorbleBody* player) {
        stage.Hud.Scores().Configure(game, bodies, player);
        Refresh();
    }
    void Refresh() { stage.Hud.Scores().Refresh(game, bodies, {}); }

    // Returns "1 Norble 0 @0" for each row from the top: place, name, points and position. The player's row is in
    // brackets.
    std::vector<std::string> Rows() {
        std::vector<std::pair<float, std::string>> rows;
        for (int number = 0; number < HudScoreboard::MaxRows; ++number) {
            SceneObject& row = stage.Find(fmt::format("Row{}", number));
            if (!row.IsActive()) continue;
            const auto textOf = [&](const char* name) { return row.Find(name)->Get<Label>()->Text(); };
            // Rows further down have a smaller y. With the sign flipped, -51 is reported as 51 and
            // an ascending sort puts the top row first.
            const float place = row.Get<RectTransform>()->Position().y;
            // Only the player's row has gold art, so the colour tells which row the scoreboard
            // takes for the player's.
            const bool isGold = UiKit::ColorOfSprite(row.Find("Art")->Get<Image>()->Art()) == "Gold";
            const std::string text = fmt::format("{} {} @{}", textOf("Rank"), textOf("Name"), RoundToInt(-place));
            rows.emplace_back(-place, isGold ? "[" + text + "]" : text);
        }
        std::ranges::sort(rows);
        std::vector<std::string> texts;
        for (auto& [place, text] : rows) texts.push_back(std::move(text));
        return texts;
    }
};
using Lines = std::vector<std::string>;

TEST_F(Scoreboard, ShowsTheBestFourAndThePlayerBelowThem) {
    Configure(bodies[5]);
    // Rows are 51 apart, so a fifth one in sequence would be at 204. The player's row below the
    // best four is at 214, which leaves a gap of 10.
    EXPECT_EQ(Rows(), (Lines{"1 Norble 0 @0", "2 Norble 1 @51", "3 Norble 2 @102", "4 Norble 3 @153", "[6 You @214]"}));
    Configure(bodies[1]);
    EXPECT_EQ(Rows(), (Lines{"1 Norble 0 @0", "[2 You @51]", "3 Norble 2 @102", "4 Norble 3 @153"}));
    Configure(nullptr); // the player only watches
    EXPECT_EQ(Rows().size(), 4u);
    // No frame runs after this, so rows without a norble must go in the refresh itself.
    game.Ranking.resize(2);
    Refresh();
    EXPECT_EQ(Rows(), (Lines{"1 Norble 0 @0", "2 Norble 1 @51"}));
}

TEST_F(Scoreboard, RowsSlideToTheirNewPlaces) {
    Configure(bodies[5]);
    // The norble that was third falls to sixth. It is neither among the best four nor the player,
    // so five rows become four.
    std::swap(game.Ranking[5], game.Ranking[2]); // the player rises to third place
    Refresh();
    stage.Frame();
    const Lines sliding = Rows();
    EXPECT_EQ(sliding.size(), 4u) << "who was third has lost his row";
    // After one frame the text already has the new place, but the row is still the lowest one.
    EXPECT_TRUE(sliding.back().starts_with("[3 You @")) << sliding.back() << ": still on its way up";
    stage.Run(2);
    EXPECT_EQ(Rows(), (Lines{"1 Norble 0 @0", "2 Norble 1 @51", "[3 You @102]", "4 Norble 3 @153"}));
}

TEST_F(Scoreboard, ClimbingRowsPassInFrontOfAFaintOne) {
    Configure(nullptr);
    stage.Run(1);
    // The rows are looked up before the swap, while Row1 shows the second and Row2 the third. Each
    // keeps its norble and moves with it.
    SceneObject &climbing = stage.Find("Row2"), &passed = stage.Find("Row1");
    std::swap(game.Ranking[1], game.Ranking[2]);
    Refresh();
    EXPECT_GT(climbing.SiblingIndex(), passed.SiblingIndex());
    float faintest = 1;
    for (int frame = 0; frame < 60; ++frame) {
        stage.Frame();
        faintest = std::min(faintest, passed.Get<CanvasGroup>()->Alpha());
        EXPECT_EQ(climbing.Get<CanvasGroup>()->Alpha(), 1);
    }
    // The passed row fades and recovers within the 60 frames, so its final opacity alone would not
    // show the dip.
    EXPECT_LT(faintest, 0.4f);
    EXPECT_EQ(passed.Get<CanvasGroup>()->Alpha(), 1) << "it has its own place again";
}

TEST_F(Scoreboard, TakesNoMemoryWithoutChanges) {
    Configure(bodies[5]);
    stage.Run(1);
    // Whatever this refresh allocates is not counted. The next one finds the same ranking and must
    // take nothing.
    Refresh();
    const std::int64_t before = HeapCounter::Total();
    Refresh();
    stage.Frame();
    EXPECT_EQ(HeapCounter::Total() - before, 0);
}

TEST_F(Scoreboard, ShowsOnlyThePartsThatTheModeNeeds) {
    // Team scoring comes twice, after different forms, so a part that was hidden must also come
    // back when it is needed again.
    struct {
        MinigameScoring Rules;
        bool List, Teams, Remaining;
    } const forms[] = {{MinigameScoring::Score, true, false, false},
                       {MinigameScoring::Team, false, true, false},
                       {MinigameScoring::Race, true, false, true},
                       {MinigameScoring::Team, false, true, false},
                       {MinigameScoring::LastStanding, false, false, true}};
    for (const auto& form : forms) {
        game.Rules = form.Rules;
        Configure(bodies[0]);
        stage.Frame();
        EXPECT_EQ(stage.Shows("List"), form.List);
        EXPECT_EQ(stage.Shows("TeamScore"), form.Teams);
        EXPECT_EQ(stage.Shows("Remaining"), form.Remaining);
    }
}

TEST_F(Scoreboard, OnlyAGoalShakesTheTeamScore) {
    game.Rules = MinigameScoring::Team;
    game.Goals = {2, 1};
    // Returns whether the score of the first team changed its scale within 30 frames. The extra
    // second lets a shake end before the next call.
    const auto moves = [&] {
        bool any = false;
        for (int frame = 0; frame < 30; ++frame) {
            stage.Frame();
            any |= stage.PlaceOf("Team0").Scale().x != 1;
        }
        stage.Run(1);
        return any;
    };
    Configure(bodies[0]);
    EXPECT_FALSE(moves()) << "its first score is no goal";
    game.Goals[0] = 3;
    Refresh();
    EXPECT_TRUE(moves());
    // The score falls from 3 to 0, as at a restart. The text must follow, but only a rise counts
    // as a goal.
    game.Goals[0] = 0;
    Refresh();
    EXPECT_FALSE(moves());
    EXPECT_EQ(stage.Find("Team0").Find("Score")->Get<Label>()->Text(), "0");
}
} // namespace
