#pragma once
// Ref<T>: a weak handle to an object. It becomes empty when the object is destroyed, and using an empty
// handle throws instead of crashing. Store a Ref instead of a pointer wherever you keep an object for longer
// than a call; copying it is cheap.

#include <atomic>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

// Thrown when an empty handle is used.
class EmptyReference : public std::logic_error {
public:
    using std::logic_error::logic_error;
};
[[noreturn]] void ThrowEmptyReference(bool wasThere);

// Base of everything a Ref can point to.
class Referable {
public:
    using ObjectId = std::uint64_t;  // slot and generation; 0 for no object

    Referable();
    virtual ~Referable();
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    ObjectId GetObjectId() const { return objectId; }
    static bool IsAlive(ObjectId objectId) {
        return objectId != 0 &&
               std::atomic_ref(generations[objectId >> 32]).load(std::memory_order_relaxed) ==
                   std::uint32_t(objectId);
    }

    // Makes all handles to this object empty, but doesn't free its memory. The scene calls it when it
    // destroys an object, so that methods that are still running can finish.
    void InvalidateRefs();

private:
    // The generation of each slot: odd while an object has the slot. The table is large, but only pages that
    // are used take up memory.
    static constexpr std::uint32_t MAX_OBJECTS = 1u << 21;
    static std::uint32_t generations[MAX_OBJECTS];

    ObjectId objectId;
};

// True if a U* converts to a T*. Compiles much faster than std::is_convertible.
template <class U, class T>
concept KindOf = requires(U* from, T* to) { to = from; };

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : object(target), objectId(ObjectIdOf(target)) {}
    template <KindOf<T> U>
    Ref(const Ref<U>& other) : object(other.Get()), objectId(object ? other.GetObjectId() : 0) {}

    // Returns the object, or null if it has been destroyed. Don't store the pointer: it isn't cleared when
    // the object is destroyed.
    T* Get() const { return Referable::IsAlive(objectId) ? object : nullptr; }
    explicit operator bool() const { return Referable::IsAlive(objectId); }
    T* operator->() const { return Checked(); }
    T& operator*() const { return *Checked(); }

    Referable::ObjectId GetObjectId() const { return objectId; }

    // The same object cast to another type; empty if it isn't of that type.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    static Referable::ObjectId ObjectIdOf(T* target) {
        if (!target) return 0;
        if constexpr (std::is_base_of_v<Referable, T>)
            return target->GetObjectId();
        else
            return dynamic_cast<const Referable&>(*target).GetObjectId();  // T is an interface of components
    }
    T* Checked() const {
        if (T* alive = Get()) return alive;
        ThrowEmptyReference(objectId != 0);
    }

    T* object = nullptr;
    Referable::ObjectId objectId = 0;
};

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const { return std::hash<std::uint64_t>()(ref.GetObjectId()); }
};
