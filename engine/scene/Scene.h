#pragma once

#include "engine/scene/SceneObject.h"

// All objects, and the order in which their components run.
class Scene {
public:
    // Runs one frame: Start of new components, Update, coroutines, LateUpdate. The caller advances the clock before it.
    static void Step();
    // Frees the memory of destroyed objects. Called by the frame loop at the very end of a frame.
    static void EndFrame();

    // Finds an object by its path from a root object: "Menu/Page/Play".
    static SceneObject* Find(std::string_view path);
    static const std::vector<std::unique_ptr<SceneObject>>& Roots();
    // The first active component of this type, in order of creation.
    template <class T> static T* FindFirst() {
        for (Component* component : Running())
            if (component && component->IsActive())
                if (T* found = dynamic_cast<T*>(component)) return found;
        return nullptr;
    }

    // Destroys all objects and frees them at once. Must not be called from a hook.
    static void Clear();

private:
    static const std::vector<Component*>& Running();
};
