#pragma once

#include "engine/scene/SceneObject.h"

// All objects, and the order in which their components run.
class Scene {
public:
    // One frame: Start of the new ones, Update, routines, LateUpdate. The caller moves the clock before it.
    static void Step();
    // Frees what was destroyed. The frame loop calls it at the very end of the frame.
    static void EndFrame();

    // From the roots: "Menu/Page/Play".
    static SceneObject* Find(std::string_view path);
    static const std::vector<std::unique_ptr<SceneObject>>& Roots();
    // The first active component of that kind, in order of creation.
    template <class T> static T* FindFirst() {
        for (Component* component : Running())
            if (component && component->IsActive())
                if (T* found = dynamic_cast<T*>(component)) return found;
        return nullptr;
    }

    // Destroys everything and frees it at once: not for use inside a hook.
    static void Clear();

private:
    static const std::vector<Component*>& Running();
};
