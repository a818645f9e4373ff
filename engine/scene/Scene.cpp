#include "engine/scene/Scene.h"

#include "engine/base/Log.h"
#include "engine/base/Statics.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <glm/gtc/matrix_transform.hpp>

namespace {
struct World {
    std::vector<std::unique_ptr<SceneObject>> Roots;
    std::vector<Component*> Running; // components in order of creation; null where one was destroyed
    std::vector<std::unique_ptr<SceneObject>> GoneObjects;
    std::vector<std::unique_ptr<Component>> GoneComponents;
    SceneObject* AddingTo = nullptr;
    std::uint32_t LastNumber = 0;
    bool Gaps = false;
    bool Beginners = false; // true when a component became active and has not started yet
};
World& live = *new World; // never freed: at exit, services that the objects need may be gone already

// Walks through a list as it was at the start, because hooks add, remove and reorder objects. Objects destroyed
// meanwhile stay in memory until the end of the frame.
template <class T> class Walk {
public:
    explicit Walk(const std::vector<std::unique_ptr<T>>& list) : first(steps.size()), count(list.size()) {
        for (const auto& item : list) steps.push_back(item.get());
    }
    ~Walk() { steps.resize(first); }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;

    template <class Visit> void Each(Visit visit) const {
        for (std::size_t index = first; index < first + count; ++index) visit(*steps[index]);
    }

private:
    static inline std::vector<T*> steps; // the items of all walks in progress, the outermost walk first
    std::size_t first, count;
};

// Scrambles a number: similar numbers become very different, and no two become the same.
std::uint32_t Mix(std::uint32_t number) {
    number ^= number >> 16;
    number *= 0x7feb352dU;
    number ^= number >> 15;
    number *= 0x846ca68bU;
    return number ^ (number >> 16);
}

const Statics::Entry reset{&Scene::Clear};
} // namespace

// Functions of Component

Component::Component() : object(live.AddingTo) {}
Component::~Component() = default;

void Component::Call(void (Component::*hook)()) {
    try {
        (this->*hook)();
    } catch (...) {
        Log::Exception(fmt::format("[Scene] {}:", object->Name()));
    }
}

void Component::Refresh() {
    const bool now = enabled && !leaving && object->active;
    if (now == active) return;
    active = now;
    if (now && !started) live.Beginners = true;
    Call(now ? &Component::Enabled : &Component::Disabled);
}

void Component::SetEnabled(bool on) {
    enabled = on;
    Refresh();
}

void Component::Leave() {
    if (leaving) return;
    leaving = true;
    Refresh();
    Call(&Component::Destroyed);
    EndTasks();
}

void Component::Gone() {
    Forget();
    if (!runs) return;
    live.Running[place] = nullptr;
    live.Gaps = true;
}

void Component::Destroy() {
    if (leaving) return;
    Leave();
    if (object->leaving) return; // the component is destroyed together with its object
    Gone();
    auto& siblings = object->components;
    const auto self = std::find_if(siblings.begin(), siblings.end(), [this](const auto& c) { return c.get() == this; });
    if (self == siblings.end()) return;
    live.GoneComponents.push_back(std::move(*self));
    siblings.erase(self);
}

// Functions of SceneObject

SceneObject::Adding::Adding(SceneObject& owner) : Outer(live.AddingTo) { live.AddingTo = &owner; }
SceneObject::Adding::~Adding() { live.AddingTo = Outer; }

SceneObject::SceneObject(std::string givenName) : name(std::move(givenName)), id(Mix(++live.LastNumber)) {}
SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    auto& siblings = parent ? parent->children : live.Roots;
    siblings.push_back(std::unique_ptr<SceneObject>(new SceneObject(std::move(name))));
    SceneObject& made = *siblings.back();
    made.parent = parent;
    made.active = !parent || parent->active;
    made.leaving = parent && parent->leaving; // the parent is being destroyed: nothing on the new object ever runs
    made.worldStale = true;
    return made;
}

void SceneObject::Adopt(std::unique_ptr<Component> component, bool updates, bool updatesLate) {
    Component& added = *component;
    added.updates = updates;
    added.updatesLate = updatesLate;
    components.push_back(std::move(component));
    if (leaving) { // the object is being destroyed: the new component never runs
        added.leaving = true;
        added.EndTasks();
        return;
    }
    added.runs = true;
    added.place = live.Running.size();
    live.Running.push_back(&added);
    added.Refresh();
}

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() const {
    return parent ? parent->children : live.Roots;
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = Siblings();
    const auto self = std::find_if(siblings.begin(), siblings.end(), [this](const auto& s) { return s.get() == this; });
    return static_cast<int>(self - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (Forgotten()) return; // the object was already removed from its siblings
    auto& siblings = Siblings();
    const int from = SiblingIndex();
    const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from == to) return;
    const auto begin = siblings.begin();
    if (from < to)
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
        std::rotate(begin + to, begin + from, begin + from + 1);
    TellMoved();
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    for (const SceneObject* at = this; at; at = at->parent)
        if (at == &ancestor) return true;
    return false;
}

void SceneObject::SetParent(SceneObject* newParent) {
    if (newParent == parent || leaving || (newParent && newParent->IsBelow(*this))) return;
    if (newParent && newParent->leaving) return Destroy(); // the object would be destroyed with the new parent
    auto& old = Siblings();
    const auto self = old.begin() + SiblingIndex();
    auto owned = std::move(*self);
    old.erase(self);
    parent = newParent;
    Siblings().push_back(std::move(owned));
    PlaceChanged();
    RefreshActive();
    TellMoved();
}

void SceneObject::TellMoved() {
    Walk(components).Each([](Component& component) {
        if (!component.leaving) component.Call(&Component::HierarchyChanged);
    });
    Walk(children).Each([this](SceneObject& child) {
        if (child.parent == this) child.TellMoved();
    });
}

void SceneObject::SetActive(bool on) {
    switchedOn = on;
    RefreshActive();
}

void SceneObject::RefreshActive() {
    const bool now = switchedOn && !leaving && (!parent || parent->active);
    if (now == active) return;
    active = now;
    // Components and children that are added or moved meanwhile are already up to date.
    Walk(components).Each([](Component& component) { component.Refresh(); });
    Walk(children).Each([](SceneObject& child) { child.RefreshActive(); });
}

void SceneObject::PlaceChanged() {
    ++placeVersion;
    if (worldStale) return; // then all objects below are out of date too
    worldStale = true;
    for (const auto& child : children) child->PlaceChanged();
}

void SceneObject::SetPosition(Vec3 local) {
    if (local == position) return;
    position = local;
    PlaceChanged();
}

void SceneObject::SetRotation(Quat local) {
    if (local == rotation) return;
    rotation = local;
    PlaceChanged();
}

void SceneObject::SetScale(Vec3 local) {
    if (local == scale) return;
    scale = local;
    PlaceChanged();
}

const Mat4& SceneObject::WorldMatrix() const {
    if (worldStale) {
        Mat4 local = glm::mat4_cast(rotation);
        local[0] *= scale.x;
        local[1] *= scale.y;
        local[2] *= scale.z;
        local[3] = Vec4(position, 1.0f);
        world = parent ? parent->WorldMatrix() * local : local;
        worldStale = false;
    }
    return world;
}

Quat SceneObject::WorldRotation() const { return parent ? parent->WorldRotation() * rotation : rotation; }

void SceneObject::SetWorldPosition(Vec3 place) {
    if (!parent) return SetPosition(place);
    const Vec3 local = Vec3(glm::inverse(parent->WorldMatrix()) * Vec4(place, 1.0f));
    // A parent scaled to zero, as at the start of a pop animation, puts all its children in one spot.
    if (std::isfinite(local.x + local.y + local.z)) SetPosition(local);
}

std::uint32_t SceneObject::PlaceVersion() const {
    WorldMatrix(); // objects that are out of date don't notice further changes, so update first
    return placeVersion;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindDeep(std::string_view wanted) {
    if (name == wanted) return this;
    for (const auto& child : children)
        if (SceneObject* found = child->FindDeep(wanted)) return found;
    return nullptr;
}

void SceneObject::Leave() {
    // A hook of an object below may have destroyed this one. Then the other objects below get their last hooks now.
    leaving = true;
    active = false;
    Walk(components).Each([](Component& component) { component.Leave(); });
    Walk(children).Each([this](SceneObject& child) {
        if (child.parent == this) child.Leave();
    });
}

void SceneObject::Gone() {
    Forget();
    for (const auto& component : components) component->Gone();
    for (const auto& child : children) child->Gone();
}

void SceneObject::Destroy() {
    if (leaving) return;
    Leave();
    if (parent && parent->leaving) return; // the object is destroyed together with its parent
    Gone();
    auto& siblings = Siblings();
    const auto self = siblings.begin() + SiblingIndex();
    if (self == siblings.end()) return;
    live.GoneObjects.push_back(std::move(*self));
    siblings.erase(self);
}

// Functions of Scene

const std::vector<Component*>& Scene::Running() { return live.Running; }
const std::vector<std::unique_ptr<SceneObject>>& Scene::Roots() { return live.Roots; }

void Scene::Step() {
    while (std::exchange(live.Beginners, false)) {
        for (std::size_t index = 0; index < live.Running.size(); ++index) {
            Component* component = live.Running[index];
            if (!component || !component->active || component->started) continue;
            component->started = true;
            component->Call(&Component::Start);
        }
    }

    const auto runAll = [](void (Component::*hook)(), bool Component::* wanted) {
        const std::size_t count = live.Running.size(); // components created meanwhile start with the next frame
        for (std::size_t index = 0; index < count; ++index) {
            Component* component = live.Running[index];
            if (component && component->active && component->started && component->*wanted) component->Call(hook);
        }
    };
    runAll(&Component::Update, &Component::updates);
    Tasks::Run();
    runAll(&Component::LateUpdate, &Component::updatesLate);
}

void Scene::EndFrame() {
    if (live.Gaps) {
        std::erase(live.Running, nullptr);
        for (std::size_t place = 0; place < live.Running.size(); ++place) live.Running[place]->place = place;
        live.Gaps = false;
    }
    // What these destructors destroy in turn is freed in the next frame.
    const auto objects = std::exchange(live.GoneObjects, {});
    const auto components = std::exchange(live.GoneComponents, {});
}

SceneObject* Scene::Find(std::string_view path) {
    const std::size_t slash = path.find('/');
    for (const auto& root : live.Roots) {
        if (root->Name() != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return root.get();
        if (SceneObject* found = root->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Scene::Clear() {
    while (!live.Roots.empty()) live.Roots.back()->Destroy();
    EndFrame();
    EndFrame();
}
