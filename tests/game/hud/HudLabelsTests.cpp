/*
 * Checks the short texts that float over the world: pops, which rise and fade by themselves, and
 * tags, which stay as long as they are updated. Pop and Tag hand a world point to the HUD's
 * labels, the stage runs frames, and Shown collects the labels that exist.
 */
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "tests/game/hud/HudStage.h"

#include <gtest/gtest.h>

namespace {
struct WorldTexts : testing::Test {
    HudStage stage;
    Camera& camera = SceneObject::Create("Camera").Add<Camera>(); // at the origin, looking along +z

    WorldTexts() { stage.Run(0.2f); }
    std::vector<Label*> Shown() {
        std::vector<Label*> labels;
        stage.Find("WorldLabels").Collect(labels);
        return labels;
    }
    void Pop(std::string_view text, Vec3 point = {0, 0, 10}) { stage.Hud.Labels().Pop(point, text, Color::White, 1); }
    // Uses the same id, 7, each time, so a repeated call updates one label instead of adding
    // another.
    void Tag(std::string_view text, Vec3 point = {0, 0, 10}, Color color = Color::White) {
        stage.Hud.Labels().Tag(7, point, text, color, 1);
    }
};

TEST_F(WorldTexts, PopsRiseAndFade) {
    Pop("+1");
    ASSERT_EQ(Shown().size(), 1u);
    // The point lies straight ahead of the camera.
    EXPECT_EQ(Shown()[0]->Rect().Position(), Vec2(0.0f)) << "in the middle of the picture";
    stage.Run(0.8f);
    EXPECT_GT(Shown()[0]->Rect().Position().y, 50);
    EXPECT_LT(Shown()[0]->Tint().A, 1);
    stage.Run(0.2f);
    EXPECT_TRUE(Shown().empty());
}

TEST_F(WorldTexts, FollowTheCameraAndHideBehindIt) {
    Tag("3", {0, 0, 10});
    // The camera moves right, so a point that stays in place moves left in the picture.
    camera.Object().SetPosition({1, 0, 0});
    stage.Frame();
    ASSERT_EQ(Shown().size(), 1u);
    EXPECT_LT(Shown()[0]->Rect().Position().x, -20);
    Tag("3", {0, 0, -10});
    // A label behind the camera is scaled to nothing but still exists, so it can come back.
    EXPECT_EQ(Shown()[0]->Rect().Scale(), Vec2(0.0f));
}

TEST_F(WorldTexts, ATagAboveTheScreenStaysBelowTheClock) {
    stage.Hud.HideTitle(0);
    stage.Run(1);
    Tag("3", {0, 50, 10});
    const Rect picture = stage.Find("WorldLabels").Get<RectTransform>()->ScreenRect();
    const float seen = Shown()[0]->Rect().ScreenRect().Center().y;
    EXPECT_GT(seen, picture.Center().y);
    // Y is the lower edge of a pill, and the tag's middle must lie more than 20 pixels below it.
    for (const std::string_view pill : {"Timer", "Remaining"})
        EXPECT_LT(seen + 20, stage.PlaceOf(pill).ScreenRect().Y) << pill;
}

TEST_F(WorldTexts, TagsStayWhileTheyAreUpdatedAndDuringAPause) {
    for (int frame = 0; frame < 60; ++frame) {
        Tag("3");
        stage.Frame();
    }
    EXPECT_EQ(Shown().size(), 1u);
    // With the clock stopped, a tag without updates must not age; once it runs again, three frames
    // are enough to remove it.
    Clock::SetScale(0);
    stage.Run(1);
    EXPECT_EQ(Shown().size(), 1u);
    Clock::SetScale(1);
    stage.Frame(3);
    EXPECT_TRUE(Shown().empty());
}

TEST_F(WorldTexts, NewPopsReplaceTheOldestButNeverATag) {
    Tag("tag");
    for (int number = 0; number < 30; ++number) {
        Pop(std::to_string(number));
        stage.Frame();
        // Updated in each pass, or the tag would vanish by itself and prove nothing about the
        // pool.
        Tag("tag");
    }
    const std::vector<Label*> labels = Shown();
    EXPECT_EQ(static_cast<int>(labels.size()), HudLabels::PoolSize);
    const auto has = [&](std::string_view text) {
        return std::ranges::any_of(labels, [&](const Label* label) { return label->Text() == text; });
    };
    // The newest 23 pops, 7 to 29, and the tag share the pool; 6 is the last one to be replaced.
    EXPECT_TRUE(has("tag") && has("29") && has("7"));
    EXPECT_FALSE(has("6"));
}

TEST_F(WorldTexts, ATagCanChangeItsColour) {
    Tag("3");
    const Material* white = Shown()[0]->Look();
    Tag("3", {0, 0, 10}, {1, 0.35f, 0.4f});
    // Another colour brings another material, so labels using the white one keep their look.
    EXPECT_NE(Shown()[0]->Look(), white);
    EXPECT_EQ(Shown()[0]->Gradient()->BottomLeft, Color(1, 0.35f, 0.4f));
}
} // namespace
