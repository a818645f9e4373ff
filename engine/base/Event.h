#pragma once

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
#include <vector>

// An event calls its listeners in the order they were added, at the moment it is raised. Listeners may add and remove
// listeners, themselves included: a new listener is first called by the next raise, a removed one is not called any
// more. An exception in a listener is logged and does not stop the others.
template <class... Args> class Event {
public:
    using Listener = std::function<void(Args...)>;

    // Adds a listener. Returns its id for Remove.
    int Add(Listener listener) { return Append(std::move(listener), std::nullopt); }
    // Adds a listener that is removed when its owner is destroyed.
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
        if (entries.size() == entries.capacity()) Tidy(); // before the list grows, drop listeners whose owners are gone
        entries.push_back(std::make_unique<Entry>(++lastId, std::move(listener), std::move(owner)));
        return lastId;
    }
    void Tidy() {
        if (raising > 0) return;
        auto end = entries.begin();
        for (auto& entry : entries)
            if (entry->Hears()) std::swap(*end++, entry);
        // Destroy removed listeners only after the list is in order: their destructors may call this event again.
        const std::vector<std::unique_ptr<Entry>> gone(std::move_iterator(end), std::move_iterator(entries.end()));
        entries.erase(end, entries.end());
    }

    std::vector<std::unique_ptr<Entry>> entries;
    int lastId = 0;
    int raising = 0;
};
