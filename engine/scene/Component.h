#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class SceneObject;

// Base class for the behaviour of scene objects. SceneObject::Add creates a component, and its object owns it. Hooks
// such as Update run on the main thread, in the order in which the components were created.
class Component : public Referable, public Tasks::Host {
public:
    Component();
    virtual ~Component();

    SceneObject& Object() const { return *object; }
    // True when the component is enabled, and its object and all ancestors are switched on.
    bool IsActive() const { return active; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    // Removes this component from its object. References to it become null at once.
    void Destroy();

    virtual void Start() {}      // called once, before the component's first active frame
    virtual void Update() {}     // called every frame while the component is active
    virtual void LateUpdate() {} // called every frame, after all updates and routines
    virtual void Enabled() {}    // called when the component becomes active; at once when added to an active object
    virtual void Disabled() {}   // called when the component becomes inactive or is about to be destroyed
    virtual void Destroyed() {}  // the last call; references to the component still work
    // Called when its object, or an ancestor, got another parent or place among its siblings.
    virtual void HierarchyChanged() {}

private:
    friend class SceneObject;
    friend class Scene;

    void Refresh();                       // calls Enabled or Disabled if the active state changed
    void Call(void (Component::*hook)()); // calls a hook and logs its exceptions
    void Leave();                         // calls the component's last hooks while references to it still work
    void Gone();

    SceneObject* object;
    std::size_t place = 0; // the component's position in the order of creation
    bool enabled = true, active = false, started = false, leaving = false;
    bool runs = false, updates = true, updatesLate = true;
};
