/*
 * Runs every deed inside every hook and checks that the other components still get the hooks they
 * are due. A Counter tallies its hooks in a Counts record, which the global list owns, so the
 * tally survives the component. One counter of the actor carries the deed and performs it once,
 * the first time its chosen hook runs. The test then moves, hides and destroys the family. After
 * each step ExpectEveryoneServed plays two frames and compares all tallies with the state of the
 * scene.
 */
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

// Hooks may change the scene while they run. All other components must still get exactly the hooks they expect.
namespace {
// The order must match HookNames, and HookCount must stay last. It sizes the arrays and also
// serves as a hook that never comes.
enum Hook { Enabled, Start, Update, LateUpdate, Moved, Disabled, Destroyed, HookCount };
constexpr const char* HookNames[HookCount] = {"Enabled", "Start",    "Update",   "LateUpdate",
                                              "Moved",   "Disabled", "Destroyed"};

struct Counts {
    std::string Name;
    Ref<Component> Who;
    int Of[HookCount] = {};
    int InLastFrame[HookCount] = {};
};
// Counters keep plain pointers to their records. The records are allocated one by one, so they
// stay in place when the list grows in the middle of a hook.
std::vector<std::unique_ptr<Counts>> everyone;

struct Counter : Component {
    using Deed = std::function<void(SceneObject&)>;

    explicit Counter(Hook when = HookCount, Deed deed = nullptr) : When(when), Act(std::move(deed)) {
        everyone.push_back(std::make_unique<Counts>(Object().Name(), this));
        Own = everyone.back().get();
    }
    // The leading colons pick the enumerator, since inside the class the plain name means the
    // method.
    void Start() override { Count(::Start); }
    void Update() override { Count(::Update); }
    void LateUpdate() override { Count(::LateUpdate); }
    void Enabled() override { Count(::Enabled); }
    void Disabled() override { Count(::Disabled); }
    void Destroyed() override { Count(::Destroyed); }
    void HierarchyChanged() override { Count(::Moved); }

    void Count(Hook hook) {
        ++Own->Of[hook];
        ++Own->InLastFrame[hook];
        // The deed is moved out before it is called. That way hooks which it causes on the same
        // counter do not start it again, and the function stays alive even if the deed destroys
        // the component.
        if (hook == When && Act) std::exchange(Act, nullptr)(Object());
    }

    Hook When;
    Deed Act;
    Counts* Own;
};

void Build(const char* name, SceneObject* parent = nullptr) { SceneObject::Create(name, parent).Add<Counter>(); }

// Returns null for a root or when no sibling has that name, for instance because an earlier deed
// destroyed it.
SceneObject* Sibling(SceneObject& of, const char* name) { return of.Parent() ? of.Parent()->Find(name) : nullptr; }

struct Deed {
    const char* Name;
    Counter::Deed Do;
};
const Deed Deeds[] = {
    {"adds a component", [](SceneObject& self) { self.Add<Counter>(); }},
    {"adds a child", [](SceneObject& self) { Build("New child", &self); }},
    {"adds a root", [](SceneObject&) { Build("New root"); }},
    {"destroys its component", [](SceneObject& self) { self.Get<Counter>()->Destroy(); }},
    {"destroys itself", [](SceneObject& self) { self.Destroy(); }},
    {"destroys its parent",
     [](SceneObject& self) {
         if (self.Parent()) self.Parent()->Destroy();
     }},
    {"destroys the one before",
     [](SceneObject& self) {
         if (SceneObject* before = Sibling(self, "Before")) before->Destroy();
     }},
    {"destroys the one after",
     [](SceneObject& self) {
         if (SceneObject* after = Sibling(self, "After")) after->Destroy();
     }},
    {"hides itself", [](SceneObject& self) { self.SetActive(false); }},
    {"switches its parent",
     [](SceneObject& self) {
         if (!self.Parent()) return;
         // Two flips leave the switch as it was, but everything active below gets Disabled and
         // Enabled in between. IsSwitchedOn reads the parent's own switch, whatever its ancestors
         // do.
         self.Parent()->SetActive(!self.Parent()->IsSwitchedOn());
         self.Parent()->SetActive(!self.Parent()->IsSwitchedOn());
     }},
    {"leaves its parent", [](SceneObject& self) { self.SetParent(nullptr); }},
    {"moves to the front", [](SceneObject& self) { self.MoveToFront(); }},
    {"frees the one after",
     [](SceneObject& self) {
         if (SceneObject* after = Sibling(self, "After")) after->SetParent(nullptr);
     }},
    {"takes in the one before",
     [](SceneObject& self) {
         if (SceneObject* before = Sibling(self, "Before")) before->SetParent(&self);
     }},
    {"destroys itself and goes on building",
     [](SceneObject& self) {
         // From here on the object counts as destroyed, yet the calls below must still work on it.
         // What is added to it or moved into it has to keep consistent tallies as well.
         self.Destroy();
         self.Add<Counter>().SetEnabled(true);
         Build("Too late", &self);
         Build("Moved in too late");
         Scene::Find("Moved in too late")->SetParent(&self);
         self.MoveToFront();
         self.SetParent(nullptr);
         self.SetActive(true);
     }},
};

void Frame() {
    // Cleared before the step, so the tallies cover just the frame that follows.
    for (const auto& counts : everyone) std::fill(std::begin(counts->InLastFrame), std::end(counts->InLastFrame), 0);
    Clock::Advance(0.02f);
    Scene::Step();
    Scene::EndFrame();
}

void ExpectEveryoneServed() {
    // A component made during an update gets its Start one frame later. The first frame lets such
    // latecomers catch up, and the second is the one that is measured.
    Frame();
    Frame();
    for (const auto& counts : everyone) {
        SCOPED_TRACE(counts->Name);
        const Component* who = counts->Who.Get();
        const bool active = who && who->IsActive();
        if (who) {
            const SceneObject& object = who->Object();
            // An object is active if its own switch and those of all its ancestors are on.
            EXPECT_EQ(object.IsActive(), object.IsSwitchedOn() && (!object.Parent() || object.Parent()->IsActive()));
            EXPECT_EQ(active, who->IsEnabled() && object.IsActive());
            EXPECT_EQ(counts->Of[Destroyed], 0);
        } else {
            EXPECT_LE(counts->Of[Destroyed], 1);
            // A component that was ever enabled must have heard Destroyed exactly once. One that
            // never was may have heard it or not.
            EXPECT_GE(counts->Of[Destroyed], std::min(counts->Of[Enabled], 1));
        }
        // As a number, active is 1 or 0. Enabled and Disabled must alternate, so a component
        // enabled twice and disabled once is active: 2 - 1 = 1.
        EXPECT_EQ(counts->Of[Enabled] - counts->Of[Disabled], active);
        EXPECT_LE(counts->Of[Start], 1);
        // An active component has started exactly once. An inactive one may have started earlier
        // or not at all.
        EXPECT_GE(counts->Of[Start], active);
        EXPECT_EQ(counts->InLastFrame[Update], active);
        EXPECT_EQ(counts->InLastFrame[LateUpdate], active);
    }
}

class Upheaval : public testing::TestWithParam<int> {
protected:
    ~Upheaval() override {
        // The reset comes first, because hooks that it runs still write to the records through
        // Own.
        Statics::ResetAll();
        everyone.clear();
    }
};
} // namespace

TEST_P(Upheaval, InAnyHookDoesNotDisturbOtherComponents) {
    const Hook hook = static_cast<Hook>(GetParam());
    for (const Deed& deed : Deeds) {
        SCOPED_TRACE(deed.Name);
        everyone.clear();
        SceneObject& built = SceneObject::Create("Parent");
        // A deed may destroy the parent, so the later steps ask this reference before they use it.
        const Ref<SceneObject> parent = built;
        // The family is built while hidden, so no Enabled runs until every sibling that a deed may
        // look for exists.
        built.SetActive(false);
        built.Add<Counter>();
        Build("Before", &built);
        SceneObject& actor = SceneObject::Create("Actor", &built);
        actor.Add<Counter>(hook, deed.Do);
        // A second counter on the same object shows whether a deed disturbs its direct neighbour.
        actor.Add<Counter>();
        Build("Below", &actor);
        Build("After", &built);
        Build("Last", &built);

        built.SetActive(true);
        ExpectEveryoneServed();
        if (parent) {
            // Deeds may add components during the move. Those come after this index and need not
            // have heard of it.
            const std::size_t present = everyone.size();
            parent->SetParent(&SceneObject::Create("Elsewhere"));
            for (std::size_t index = 0; index < present; ++index)
                if (everyone[index]->Who && everyone[index]->Who->Object().IsBelow(built))
                    EXPECT_GE(everyone[index]->Of[Moved], 1) << everyone[index]->Name;
            ExpectEveryoneServed();
        }
        // The move itself may have triggered a deed that destroyed the parent, so it is checked
        // again here and below.
        if (parent) parent->SetActive(false);
        ExpectEveryoneServed();
        if (parent) parent->Destroy();
        ExpectEveryoneServed();
        // What is left goes while its records still exist. The list is emptied at the start of the
        // next round.
        Scene::Clear();
    }
}

// The range leaves out its end, so HookCount itself is not tested.
INSTANTIATE_TEST_SUITE_P(Hooks, Upheaval, testing::Range(0, static_cast<int>(HookCount)),
                         [](const auto& info) { return std::string(HookNames[info.param]); });
