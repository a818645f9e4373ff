#pragma once

#include "engine/scene/Component.h"

#include <algorithm>
#include <vector>

// Base for components of which only one takes effect at a time: the one that was enabled first.
template <class T> class CurrentComponent : public Component {
public:
    static T* Current() { return active().empty() ? nullptr : active().front(); }

    void Enabled() override { active().push_back(static_cast<T*>(this)); }
    void Disabled() override { std::erase(active(), static_cast<T*>(this)); }

private:
    static std::vector<T*>& active() {
        static std::vector<T*> components;
        return components;
    }
};
