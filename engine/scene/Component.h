#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class SceneObject;

// Behaviour of a scene object. It is made by SceneObject::Add and owned by its object.
// Hooks run on the main thread; those of one kind in the order in which the components were made.
class Component : public Referable, public Tasks::Host {
public:
    Component();
    virtual ~Component();

    SceneObject& Object() const { return *object; }
    // On, and its object and all ancestors are too.
    bool IsActive() const { return active; }
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    // Takes this component off its object. References read as none at once.
    void Destroy();

    virtual void Start() {}      // once, before the first frame in which it is active
    virtual void Update() {}     // every frame while active
    virtual void LateUpdate() {} // after all updates and routines
    virtual void Enabled() {}    // became active; at once when added to an active object
    virtual void Disabled() {}   // became inactive, or is about to be destroyed
    virtual void Destroyed() {}  // references still answer
    virtual void Moved() {}      // its object, or an ancestor, got another parent or place among its siblings

private:
    friend class SceneObject;
    friend class Scene;

    void Refresh();                       // calls Enabled or Disabled when that changed
    void Call(void (Component::*hook)()); // what it throws is logged
    void Leave();                         // the last hooks, before references go
    void Gone();

    SceneObject* object;
    std::size_t place = 0; // in the order of creation
    bool enabled = true, active = false, started = false, leaving = false;
    bool runs = false, updates = true, updatesLate = true;
};
