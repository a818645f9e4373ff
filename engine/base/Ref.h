#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <utility>

// Base class of everything a Ref can point to: scene objects, components, textures, clips. Its owner holds it by value
// or by std::unique_ptr.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

protected:
    ~Referable() { Forget(); }
    // Turns every Ref to this object into null, even if the object's memory is kept for a while.
    void Forget();
    bool Forgotten() const { return forgotten; }

private:
    template <class T> friend class Ref;

    struct Tag {
        std::atomic<int> Holders{1};
        std::atomic<bool> Alive{true};
    };
    Tag* Hold() const;
    static void Release(Tag* tag);

    mutable Tag* tag = nullptr;
    bool forgotten = false;
};

// A non-owning pointer that becomes null when its object is destroyed. It may be copied and destroyed on any thread,
// but used on the main thread only.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : target(object), tag(object ? static_cast<const Referable*>(object)->Hold() : nullptr) {}
    Ref(T& object) : Ref(&object) {}
    Ref(const Ref& other) : target(other.target), tag(Share(other.tag)) {}
    Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), tag(std::exchange(other.tag, nullptr)) {}
    template <class U>
        requires(std::convertible_to<U*, T*> && !std::same_as<U, T>)
    Ref(const Ref<U>& other) : target(other.target), tag(Share(other.tag)) {}
    ~Ref() { Referable::Release(tag); }

    Ref& operator=(Ref other) noexcept {
        std::swap(target, other.target);
        std::swap(tag, other.tag);
        return *this;
    }

    T* Get() const { return tag && tag->Alive.load(std::memory_order_relaxed) ? target : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    // True when the Ref pointed to an object that is gone now; false when it never pointed to one.
    bool Lost() const { return tag && !Get(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    template <class U> friend class Ref;
    static Referable::Tag* Share(Referable::Tag* tag) {
        if (tag) tag->Holders.fetch_add(1, std::memory_order_relaxed);
        return tag;
    }

    T* target = nullptr;
    Referable::Tag* tag = nullptr;
};
