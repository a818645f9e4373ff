#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <string>
#include <vector>

// Rows of a list that is refreshed every few seconds. A row is rebuilt only if its content has changed, so that a
// refresh doesn't interrupt a button press.
class KeptSlots {
public:
    // Shows row `place`. `what` describes its content; if that has changed, `build` creates the new row and returns its
    // root.
    template <class Build> void Show(std::size_t place, std::string what, Build build) {
        if (place >= slots.size()) slots.resize(place + 1);
        Slot& slot = slots[place];
        if (slot.Root && slot.What == what) return;
        if (slot.Root) slot.Root->Object().Destroy();
        slot.What = std::move(what);
        slot.Root = build();
    }
    void Keep(std::size_t count) { // keeps the first `count` rows and deletes the others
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
