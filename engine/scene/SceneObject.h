#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// A named object in the scene with a position, ordered children and components. It is owned by its parent, or by the
// scene when it has none.
class SceneObject final : public Referable {
public:
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject();

    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    // A scrambled number, different for every object. Idle animations use it to start at different phases.
    std::uint32_t Id() const { return id; }

    SceneObject* Parent() const { return parent; }
    // Moves the object to a new parent, as its last child. It keeps its position relative to the parent.
    void SetParent(SceneObject* newParent);
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject& Child(int index) const { return *children[static_cast<std::size_t>(index)]; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    // Makes the object the last among its siblings, which is drawn on top.
    void MoveToFront() { SetSiblingIndex(1 << 30); }
    void MoveToBack() { SetSiblingIndex(0); }
    bool IsBelow(const SceneObject& ancestor) const; // true for the ancestor itself too

    bool IsSwitchedOn() const { return switchedOn; }
    bool IsActive() const { return active; } // true when the object and all its ancestors are switched on
    void SetActive(bool on);

    Vec3 Position() const { return position; }
    Quat Rotation() const { return rotation; }
    Vec3 Scale() const { return scale; }
    void SetPosition(Vec3 local);
    void SetRotation(Quat local);
    void SetScale(Vec3 local);
    void SetScale(float all) { SetScale(Vec3(all)); }
    const Mat4& WorldMatrix() const;
    Vec3 WorldPosition() const { return Vec3(WorldMatrix()[3]); }
    Quat WorldRotation() const;
    void SetWorldPosition(Vec3 world);
    // A number that changes whenever the world matrix may have changed.
    std::uint32_t PlaceVersion() const;

    // Finds an object by its path: "Action" is a child, "Card/Content/Action" lies three levels below. Includes
    // inactive ones.
    SceneObject* Find(std::string_view path) const;
    // Finds the first object of this name at any depth, including this object. Searches depth first.
    SceneObject* FindDeep(std::string_view wanted);

    template <class T, class... Args> T& Add(Args&&... args) {
        const Adding adding(*this);
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        T& component = *made;
        Adopt(std::move(made), Overrides<T>(&Component::Update), OverridesLate<T>(&Component::LateUpdate));
        return component;
    }
    // The first component of this type, which may also be a base class or an interface.
    template <class T> T* Get() const {
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()); found && !component->Forgotten()) return found;
        return nullptr;
    }
    template <class T> T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // The first component of this type on this object, or else on its nearest parent with one.
    template <class T> T* GetInParents() const {
        for (const SceneObject* at = this; at; at = at->parent)
            if (T* found = at->Get<T>()) return found;
        return nullptr;
    }
    // Collects the components of this type on this object and everything below it, in order.
    template <class T> void Collect(std::vector<T*>& into, bool inactiveToo = false) const {
        if (!active && !inactiveToo) return;
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()); found && !component->leaving) into.push_back(found);
        for (const auto& child : children) child->Collect(into, inactiveToo);
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // Calls the last hooks of this object and everything below it, parents first. Then all references become null. The
    // memory is freed at the end of the frame, so that code still running inside stays safe.
    void Destroy();

private:
    friend class Component;
    friend class Scene;

    struct Adding {
        explicit Adding(SceneObject& owner);
        ~Adding();
        SceneObject* Outer;
    };

    // False when T inherits the hook unchanged from Component, so that it need not be called.
    template <class T> static constexpr bool Overrides(void (Component::*)()) {
        if constexpr (requires { &T::Update; })
            return !std::is_same_v<decltype(&T::Update), void (Component::*)()>;
        else
            return true;
    }
    template <class T> static constexpr bool OverridesLate(void (Component::*)()) {
        if constexpr (requires { &T::LateUpdate; })
            return !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>;
        else
            return true;
    }

    explicit SceneObject(std::string givenName);
    void Adopt(std::unique_ptr<Component> component, bool updates, bool updatesLate);
    std::vector<std::unique_ptr<SceneObject>>& Siblings() const;
    void RefreshActive();
    void PlaceChanged();
    void TellMoved();
    void Leave();
    void Gone();

    std::string name;
    std::uint32_t id;
    SceneObject* parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children;
    std::vector<std::unique_ptr<Component>> components;
    bool switchedOn = true, active = true, leaving = false;

    Vec3 position{0.0f}, scale{1.0f};
    Quat rotation{1.0f, 0.0f, 0.0f, 0.0f};
    mutable Mat4 world{1.0f};
    mutable bool worldStale = false;
    std::uint32_t placeVersion = 0;
};
