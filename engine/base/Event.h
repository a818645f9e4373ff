#pragma once

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
#include <vector>

// Listeners run in the order they were added, inside the call that raises the event.
// They may add and remove listeners, themselves included; what is added meanwhile hears the next
// raise, what is removed hears nothing more. One that throws is logged and does not stop the others.
template <class... Args> class Event {
public:
    using Listener = std::function<void(Args...)>;

    // Returns what Remove takes.
    int Add(Listener listener) { return Append(std::move(listener), std::nullopt); }
    // The subscription ends with its owner.
    int Add(Ref<const Referable> owner, Listener listener) { return Append(std::move(listener), std::move(owner)); }

    void Remove(int id) {
        for (auto& entry : entries)
            if (entry->Id == id) entry->Gone = true;
        Tidy();
    }
    void Clear() {
        for (auto& entry : entries) entry->Gone = true;
        Tidy();
    }
    bool HasListeners() const {
        return std::any_of(entries.begin(), entries.end(), [](const auto& entry) { return entry->Hears(); });
    }

    void operator()(Args... args) {
        if (entries.empty()) return;
        ++raising;
        const std::size_t count = entries.size();
        for (std::size_t index = 0; index < count; ++index) {
            Entry& entry = *entries[index];
            if (!entry.Hears()) continue;
            try {
                entry.Call(args...);
            } catch (...) {
                Log::Exception("[Event]");
            }
        }
        --raising;
        Tidy();
    }

private:
    struct Entry {
        int Id;
        Listener Call;
        std::optional<Ref<const Referable>> Owner;
        bool Gone = false;

        bool Hears() const { return !Gone && (!Owner || *Owner); }
    };

    int Append(Listener listener, std::optional<Ref<const Referable>> owner) {
        if (entries.size() == entries.capacity()) Tidy(); // else those whose owners are gone would pile up
        entries.push_back(std::make_unique<Entry>(++lastId, std::move(listener), std::move(owner)));
        return lastId;
    }
    void Tidy() {
        if (raising > 0) return;
        auto end = entries.begin();
        for (auto& entry : entries)
            if (entry->Hears()) std::swap(*end++, entry);
        // Freed after the list is in order: what a listener holds may come back here on its way out.
        const std::vector<std::unique_ptr<Entry>> gone(std::move_iterator(end), std::move_iterator(entries.end()));
        entries.erase(end, entries.end());
    }

    std::vector<std::unique_ptr<Entry>> entries;
    int lastId = 0;
    int raising = 0;
};
