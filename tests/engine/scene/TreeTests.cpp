/*
 * Checks the tree of scene objects: the order of siblings, searches by name and path, changes of
 * parent, and places in the world. Each test builds its branches below or beside the fixture's
 * root. Order joins the names of the children into one string, so a whole order can be compared at
 * once. Changes to the tree show immediately, and no test here runs a frame.
 */
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {
std::string Order(const SceneObject& parent) {
    std::string names;
    for (int index = 0; index < parent.ChildCount(); ++index) names += parent.Child(index).Name();
    return names;
}

// Matches positions that are at most a hundredth of a millimetre away.
testing::Matcher<Vec3> Near(Vec3 expected) {
    return testing::Truly([expected](Vec3 place) { return glm::length(place - expected) < 1e-5f; });
}

struct Tree : testing::Test {
    SceneObject& root = SceneObject::Create("Root");

    ~Tree() override { Statics::ResetAll(); }
};
} // namespace

TEST_F(Tree, KeepsSiblingsInOrder) {
    for (const char* name : {"a", "b", "c", "d"}) SceneObject::Create(name, &root);
    SceneObject& b = *root.Find("b");
    // Each move starts from the order that the previous one left. An index past either end is
    // clamped: 99 puts b last and -5 puts it first.
    struct {
        int Index;
        const char* Expected;
    } const moves[] = {{2, "acbd"}, {0, "bacd"}, {99, "acdb"}, {-5, "bacd"}, {1, "abcd"}};
    for (const auto& move : moves) {
        b.SetSiblingIndex(move.Index);
        EXPECT_EQ(Order(root), move.Expected);
        // The index that b reports must also lead back to b.
        EXPECT_EQ(&root.Child(b.SiblingIndex()), &b);
    }
    // A destroyed child leaves the list at once, without waiting for the end of a frame.
    root.Find("c")->Destroy();
    EXPECT_EQ(Order(root), "abd");
}

TEST_F(Tree, FindsByNameAndPathInactiveOnesIncluded) {
    SceneObject& first = SceneObject::Create("Card", &root);
    SceneObject::Create("Title", &first);
    SceneObject& second = SceneObject::Create("Card", &root);
    SceneObject& action = SceneObject::Create("Action", &SceneObject::Create("Content", &second));
    second.SetActive(false);
    EXPECT_EQ(root.Find("Card"), &first);
    // The first card has no content, so the search must go back and try the next child of the same
    // name.
    EXPECT_EQ(root.Find("Card/Content/Action"), &action) << "it lies below the second of that name";
    EXPECT_EQ(Scene::Find("Root/Card/Content/Action"), &action);
    EXPECT_EQ(root.Find("Action"), nullptr) << "a name alone means a child";
    EXPECT_EQ(root.FindDeep("Action"), &action);
    // The slash at the end asks for a child with an empty name, and there is none.
    EXPECT_EQ(root.Find("Card/Content/"), nullptr);
    EXPECT_EQ(Scene::Find(""), nullptr);
}

TEST_F(Tree, MovesBranchesButNeverBelowThemselves) {
    SceneObject& branch = SceneObject::Create("Branch", &root);
    SceneObject& leaf = SceneObject::Create("Leaf", &branch);
    // This would close a loop, so the call has no effect and the root stays without a parent.
    root.SetParent(&leaf);
    EXPECT_EQ(root.Parent(), nullptr);

    SceneObject& hidden = SceneObject::Create("Hidden");
    hidden.SetActive(false);
    SceneObject::Create("Elder", &hidden);
    branch.SetPosition({1, 2, 3});
    branch.SetParent(&hidden);
    // A branch that moves in is placed after the children already there.
    EXPECT_EQ(Order(hidden), "ElderBranch");
    // Changing the parent keeps the local position, not the place in the world.
    EXPECT_EQ(branch.Position(), Vec3(1, 2, 3));
    EXPECT_FALSE(leaf.IsActive());
    branch.SetParent(nullptr);
    EXPECT_TRUE(leaf.IsActive());
    // Without a parent the branch becomes a root itself, placed after the others.
    EXPECT_EQ(Scene::Roots().back().get(), &branch);
}

TEST_F(Tree, MovesChildrenWithTheirAncestors) {
    SceneObject& arm = SceneObject::Create("Arm", &root);
    SceneObject& hand = SceneObject::Create("Hand", &arm);
    root.SetPosition({10, 0, 0});
    arm.SetRotation(Euler(0, 90, 0)); // its forward axis now points right
    arm.SetScale(2);
    hand.SetPosition({0, 0, 3});
    // Scale applies first: (0, 0, 3) doubles to (0, 0, 6), the rotation turns it to (6, 0, 0), and
    // the root adds 10.
    EXPECT_THAT(hand.WorldPosition(), Near({16, 0, 0}));

    // The version stays equal while nothing moves, and changes when any ancestor does, here the
    // root two levels up.
    const std::uint32_t seen = hand.PlaceVersion();
    EXPECT_EQ(hand.PlaceVersion(), seen);
    root.SetPosition({0, 5, 0});
    EXPECT_NE(hand.PlaceVersion(), seen);
    EXPECT_THAT(hand.WorldPosition(), Near({6, 5, 0}));

    // The local position is found by undoing the parents: (0, 0, -4) from the arm, turned back and
    // halved, is (2, 0, 0).
    hand.SetWorldPosition({0, 5, -4});
    EXPECT_THAT(hand.WorldPosition(), Near({0, 5, -4}));
    arm.SetScale(0);
    // With a scale of 0 no local position leads to this place, and dividing by the scale would
    // store values that are not finite. They would remain after the scale returns to 1.
    hand.SetWorldPosition({1, 1, 1});
    arm.SetScale(1);
    EXPECT_FALSE(std::isnan(hand.WorldPosition().x)) << "a parent that popped in from nothing lost its child";
}
