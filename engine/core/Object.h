#pragma once
// Object: the base of everything that can be referred to and can go away. Ref<T>: a reference that knows when it has.
//
// A Ref to a destroyed object reads as none for good, because ids are never given twice. Using one throws, and the
// engine catches that around every callback that it makes, logs it and goes on: a missing reference never crashes.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <type_traits>

namespace engine {

// 0 is no object; the others are given in order, from 1 on, and never again.
using ObjectId = std::uint32_t;

namespace detail {

// One bit for every id there can be. 256 MB of address space, of which only touched pages take memory.
extern std::uint64_t aliveBits[1u << 25];

inline bool IsAlive(ObjectId id) noexcept {
    return __atomic_load_n(&aliveBits[id >> 6], __ATOMIC_RELAXED) >> (id & 63) & 1;
}

// Gives back the pages of which all objects have gone: a day of rides makes hundreds of millions of them.
void ForgetGoneObjects();

[[noreturn, gnu::cold]] void ThrowMissing(const char* functionName, ObjectId id);

} // namespace detail

// What using a missing or destroyed reference throws.
struct MissingReferenceError : std::runtime_error {
    using runtime_error::runtime_error;
};

class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    ObjectId GetId() const noexcept { return _id; }

    // The id that game code sees and compares: above 0, never given twice, and well mixed, so that "id & 7" spreads
    // objects that were made one after the other.
    std::int32_t GetInstanceId() const noexcept;

    // What the log calls this object.
    virtual std::string_view GetDisplayName() const { return {}; }

    // Makes every reference to this object read as none now; its memory may go later.
    void MarkGone() noexcept;

private:
    ObjectId _id;
};

template <class T>
class Ref {
public:
    constexpr Ref() noexcept = default;
    constexpr Ref(std::nullptr_t) noexcept {}
    Ref(T* target) noexcept : _target(target), _id(IdOf(target)) {}
    Ref(T* target, ObjectId id) noexcept : _target(target), _id(id) {}

    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) noexcept : _target(other ? static_cast<T*>(other._target) : nullptr), _id(other._id) {}

    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(U* target) noexcept : _target(target), _id(Ref<U>::IdOf(target)) {}

    // True while the object exists.
    explicit operator bool() const noexcept { return detail::IsAlive(_id); }

    // The object, or null when there is none any more.
    T* Get() const noexcept { return detail::IsAlive(_id) ? _target : nullptr; }

    T* operator->() const {
        if (!detail::IsAlive(_id)) [[unlikely]] {
            detail::ThrowMissing(__PRETTY_FUNCTION__, _id);
        }
        return _target;
    }

    T& operator*() const { return *operator->(); }

    // Stays the same after the object is gone: the key for maps and sets.
    ObjectId GetId() const noexcept { return _id; }

    // The same object as another of its types, or none when it isn't one.
    template <class U>
    Ref<U> As() const {
        U* target = dynamic_cast<U*>(Get());
        return target ? Ref<U>(target, _id) : Ref<U>();
    }

    friend bool operator==(const Ref& a, std::nullptr_t) noexcept { return !a; }

    // All missing objects are equal, whatever they were.
    friend bool operator==(const Ref& a, const Ref& b) noexcept { return a._id == b._id || (!a && !b); }

private:
    template <class>
    friend class Ref;

    static ObjectId IdOf(const T* target) noexcept {
        if (!target) {
            return 0;
        }
        if constexpr (std::is_base_of_v<Object, T>) {
            return target->Object::GetId();
        } else {
            static_assert(std::is_abstract_v<T>, "only an engine::Object can be referred to");
            const auto* object = dynamic_cast<const Object*>(target);
            return object ? object->GetId() : 0;
        }
    }

    T* _target = nullptr;
    ObjectId _id = 0;
};

} // namespace engine

// Containers go by the id, so that a key keeps its place when its object is destroyed.
template <class T>
struct std::hash<engine::Ref<T>> {
    std::size_t operator()(const engine::Ref<T>& ref) const noexcept {
        return static_cast<std::size_t>(ref.GetId() * 0x9E3779B97F4A7C15ull >> 20);
    }
};

template <class T>
struct std::equal_to<engine::Ref<T>> {
    bool operator()(const engine::Ref<T>& a, const engine::Ref<T>& b) const noexcept { return a.GetId() == b.GetId(); }
};

template <class T>
struct std::less<engine::Ref<T>> {
    bool operator()(const engine::Ref<T>& a, const engine::Ref<T>& b) const noexcept { return a.GetId() < b.GetId(); }
};
