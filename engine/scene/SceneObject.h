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

// A named thing in the scene with a place, children in order, and components.
// Its parent owns it, or the scene when it has none.
class SceneObject final : public Referable {
public:
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject();

    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    // Well mixed: idle motions take their phase from it.
    std::uint32_t Id() const { return id; }

    SceneObject* Parent() const { return parent; }
    // Keeps its local placement and becomes the last child.
    void SetParent(SceneObject* newParent);
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject& Child(int index) const { return *children[static_cast<std::size_t>(index)]; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFront() { SetSiblingIndex(1 << 30); } // last among its siblings: drawn on top
    void MoveToBack() { SetSiblingIndex(0); }
    bool IsBelow(const SceneObject& ancestor) const; // itself included

    bool IsSwitchedOn() const { return switchedOn; }
    bool IsActive() const { return active; } // and all ancestors are switched on too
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
    // Changes whenever the world matrix may have.
    std::uint32_t PlaceVersion() const;

    // "Action" is a child, "Card/Content/Action" a child's child's child; inactive ones count.
    SceneObject* Find(std::string_view path) const;
    // The first of that name at any depth, depth first, itself included.
    SceneObject* FindDeep(std::string_view wanted);

    template <class T, class... Args> T& Add(Args&&... args) {
        const Adding adding(*this);
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        T& component = *made;
        Adopt(std::move(made), Overrides<T>(&Component::Update), OverridesLate<T>(&Component::LateUpdate));
        return component;
    }
    // The first component of that kind; a base class or an interface counts as a kind.
    template <class T> T* Get() const {
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()); found && !component->Forgotten()) return found;
        return nullptr;
    }
    template <class T> T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // Upward, itself first.
    template <class T> T* GetInParents() const {
        for (const SceneObject* at = this; at; at = at->parent)
            if (T* found = at->Get<T>()) return found;
        return nullptr;
    }
    // Downward in order, itself first.
    template <class T> void Collect(std::vector<T*>& into, bool inactiveToo = false) const {
        if (!active && !inactiveToo) return;
        for (const auto& component : components)
            if (T* found = dynamic_cast<T*>(component.get()); found && !component->leaving) into.push_back(found);
        for (const auto& child : children) child->Collect(into, inactiveToo);
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // Runs the last hooks of everything below it, parents first; then every reference reads as none.
    // The memory goes at the end of the frame, so code that still runs inside stays safe.
    void Destroy();

private:
    friend class Component;
    friend class Scene;

    struct Adding {
        explicit Adding(SceneObject& owner);
        ~Adding();
        SceneObject* Outer;
    };

    // True unless T leaves the hook as Component has it.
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
