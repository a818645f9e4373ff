/*
 * Checks when and in what order the hooks of components run. A Witness writes its name and the
 * hook to the shared list of notes, and may then run a deed that changes the scene from inside
 * that hook. Frame plays one whole frame, and Take hands over the notes and empties the list, so a
 * comparison covers what happened since the last Take. Start, Update and LateUpdate wait for a
 * frame, while Enabled, Disabled and Destroyed run inside the call that causes them.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
using Strings = std::vector<std::string>;

Strings notes;

// Records every hook that is called on it, then runs the test's code for that hook.
struct Witness : Component {
    using Deed = std::function<void(Witness&, std::string_view hook)>;

    explicit Witness(std::string name, Deed deed = nullptr) : Name(std::move(name)), Act(std::move(deed)) {}

    void Start() override { Note("Start"); }
    void Update() override { Note("Update"); }
    void LateUpdate() override { Note("LateUpdate"); }
    void Enabled() override { Note("Enabled"); }
    void Disabled() override { Note("Disabled"); }
    void Destroyed() override { Note("Destroyed"); }
    void HierarchyChanged() override { Note("HierarchyChanged"); }

    // The note is written before the deed runs, so it stays even if the deed throws, and hooks
    // caused by the deed are listed after their cause.
    void Note(std::string_view hook) {
        notes.push_back(Name + " " + std::string(hook));
        if (Act) Act(*this, hook);
    }

    std::string Name;
    Deed Act;
};

struct Hooks : testing::Test {
    Hooks() { notes.clear(); }
    ~Hooks() override {
        // The list is cleared after the reset, so that hooks run by the reset leave no notes
        // behind.
        Statics::ResetAll();
        notes.clear();
    }

    static void Frame() {
        Clock::Advance(0.02f);
        Scene::Step();
        Scene::EndFrame();
    }
    static Strings Take() { return std::exchange(notes, {}); }
};
} // namespace

TEST_F(Hooks, RunKindByKindInOrderOfCreation) {
    SceneObject& first = SceneObject::Create("First");
    SceneObject& second = SceneObject::Create("Second");
    // The components alternate between the objects, so an order by object would put b first and
    // fail.
    second.Add<Witness>("a");
    first.Add<Witness>("b");
    second.Add<Witness>("c");
    EXPECT_EQ(Take(), (Strings{"a Enabled", "b Enabled", "c Enabled"}));
    Frame();
    EXPECT_EQ(Take(), (Strings{"a Start", "b Start", "c Start", "a Update", "b Update", "c Update", "a LateUpdate",
                               "b LateUpdate", "c LateUpdate"}));
    Frame();
    EXPECT_EQ(Take(), (Strings{"a Update", "b Update", "c Update", "a LateUpdate", "b LateUpdate", "c LateUpdate"}));
}

TEST_F(Hooks, WaitUntilTheObjectAndAllItsAncestorsAreActive) {
    SceneObject& page = SceneObject::Create("Page");
    page.SetActive(false);
    SceneObject& button = SceneObject::Create("Button", &page);
    Witness& witness = button.Add<Witness>("a");
    witness.SetEnabled(false);
    Frame();
    page.SetActive(true);
    Frame();
    // The first frame ran with both the page and the component off, the second with just the
    // component off. Either is enough to hold back every hook.
    EXPECT_EQ(Take(), Strings{});
    witness.SetEnabled(true);
    EXPECT_EQ(Take(), Strings{"a Enabled"});
    Frame();
    EXPECT_EQ(Take(), (Strings{"a Start", "a Update", "a LateUpdate"}));
    page.SetActive(false);
    page.SetActive(false);
    // The second call changes nothing, so there is just one Disabled.
    EXPECT_EQ(Take(), Strings{"a Disabled"});
    page.SetActive(true);
    Frame();
    EXPECT_EQ(Take(), (Strings{"a Enabled", "a Update", "a LateUpdate"})); // Start is not called again
}

TEST_F(Hooks, StartComponentsMadeDuringUpdatesInTheNextFrame) {
    SceneObject& object = SceneObject::Create("Spawner");
    object.Add<Witness>("a", [&](Witness& self, std::string_view hook) {
        // The deed also hears Enabled and LateUpdate, which must not add further components.
        if (hook != "Start" && hook != "Update") return;
        self.Object().Add<Witness>("made in " + std::string(hook));
        if (hook == "Update") self.Act = nullptr;
    });
    Take();
    Frame();
    // What Start adds is started in the same pass and joins this frame's updates. What Update adds
    // is enabled at once, but the starts are over, so it waits for the next frame.
    EXPECT_EQ(Take(),
              (Strings{"a Start", "made in Start Enabled", "made in Start Start", "a Update", "made in Update Enabled",
                       "made in Start Update", "a LateUpdate", "made in Start LateUpdate"}));
    Frame();
    // Starts come before updates, so the delayed one is the first note of the frame.
    EXPECT_EQ(Take()[0], "made in Update Start");
}

TEST_F(Hooks, StartAnObjectThatAnotherStartActivatesInTheSameFrame) {
    SceneObject& page = SceneObject::Create("Page");
    page.SetActive(false);
    page.Add<Witness>("page");
    SceneObject::Create("Menu").Add<Witness>("menu", [&](Witness&, std::string_view hook) {
        if (hook == "Start") page.SetActive(true);
    });
    Take();
    Frame();
    // The page became active last but was created first, so its updates run before those of the
    // menu.
    EXPECT_EQ(Take(), (Strings{"menu Start", "page Enabled", "page Start", "page Update", "menu Update",
                               "page LateUpdate", "menu LateUpdate"}));
}

TEST_F(Hooks, RunFromParentToChildrenWhenATreeIsDestroyed) {
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& child = SceneObject::Create("Child", &parent);
    // Added before the parent's component so that the deed below can capture it. Its hooks still
    // run later, because order in the tree decides here.
    const Ref<Witness> second = child.Add<Witness>("second");
    const Ref<Witness> first = parent.Add<Witness>("first", [&](Witness& self, std::string_view hook) {
        if (hook != "Destroyed") return;
        EXPECT_TRUE(second) << "references answer while hooks run";
        EXPECT_EQ(self.Object().Get<Witness>(), &self);
        EXPECT_EQ(self.Object().Find("Child"), &child);
    });
    Take();
    parent.Destroy();
    // Destroy runs these hooks before it returns. The parent's component gets both of its hooks
    // before the child's gets one.
    EXPECT_EQ(Take(), (Strings{"first Disabled", "first Destroyed", "second Disabled", "second Destroyed"}));
    EXPECT_TRUE(first.Lost() && second.Lost());
    // The frame that follows must not call hooks on what was destroyed.
    Frame();
    EXPECT_EQ(Take(), Strings{});
}

TEST_F(Hooks, ThatThrowAreLoggedAndTheRestGoesOn) {
    const Log::Recorder log;
    SceneObject& object = SceneObject::Create("Kettle");
    // The deed throws in every hook, beginning with Enabled inside this Add, which must still
    // return normally.
    object.Add<Witness>(
        "bad", [](Witness&, std::string_view hook) { throw std::runtime_error("boils over in " + std::string(hook)); });
    object.Add<Witness>("good");
    Frame();
    // This is the one change of parent, so HierarchyChanged is expected exactly once.
    object.SetParent(&SceneObject::Create("Stove"));
    object.Destroy();
    for (const std::string hook :
         {"Enabled", "Start", "Update", "LateUpdate", "HierarchyChanged", "Disabled", "Destroyed"}) {
        EXPECT_EQ(log.Count("Kettle: boils over in " + hook), 1) << hook;
        EXPECT_EQ(std::count(notes.begin(), notes.end(), "good " + hook), 1) << hook;
    }
}
