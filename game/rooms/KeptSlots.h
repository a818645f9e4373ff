#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <string>
#include <vector>

// Places of a list that is told anew every few seconds. Each is built again only when it shows something else: the
// others stay under the finger that presses them.
class KeptSlots {
public:
    // Build makes a new one and returns its root.
    template <class Build> void Show(std::size_t place, std::string what, Build build) {
        if (place >= slots.size()) slots.resize(place + 1);
        Slot& slot = slots[place];
        if (slot.Root && slot.What == what) return;
        if (slot.Root) slot.Root->Object().Destroy();
        slot.What = std::move(what);
        slot.Root = build();
    }
    void Keep(std::size_t count) { // and drop what comes after them
        for (std::size_t place = count; place < slots.size(); ++place)
            if (slots[place].Root) slots[place].Root->Object().Destroy();
        if (count < slots.size()) slots.resize(count);
    }
    std::size_t Count() const { return slots.size(); }

private:
    struct Slot {
        Ref<RectTransform> Root;
        std::string What;
    };
    std::vector<Slot> slots;
};
