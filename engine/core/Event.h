#pragma once
// Event<Args...>: a list of listeners that are called in the order in which they were added.
//
//   Event<const Stop&> OnStopReached;
//   stops->OnStopReached.Add(this, &Hud::ShowStop);       // a method of a component or other Object
//   Token token = door->OnOpened.Add(this, [this] { ... });  // a lambda; goes by its token
//   OnStopReached.Raise(stop);
//
// Each listener has an owner and is skipped once that is destroyed. A raise sees the list as it was when it began:
// listeners may add, remove, raise again, or destroy the event. Adding twice calls twice; removing takes one away and
// is harmless when there is none. A listener that throws ends the raise, and the raiser gets the exception.
// An Event is 8 bytes and can be copied, combined and written back like any value.

#include "engine/core/Object.h"

#include <bit>
#include <utility>

namespace engine {

// Names a lambda among the listeners of one event. 0 is none.
using Token = std::uint32_t;

namespace detail {

using AnyMethod = void (Object::*)();
using AnyFunction = void (*)();

// What a lambda listener captured; shared by the copies of the list that it stands in.
struct Closure {
    int users = 0;
    void (*destroy)(Closure*) = nullptr;
};

struct Listener {
    Object* target = nullptr;
    ObjectId owner = 0;
    Token token = 0; // 0 for methods
    AnyMethod method = nullptr;
    Closure* closure = nullptr;
    AnyFunction invoke = nullptr;
    bool authored = false;
};

struct ListenerBlock;

// The part of an event that doesn't depend on its arguments.
class ListenerList {
public:
    constexpr ListenerList() noexcept = default; // static events are ready before the first static constructor runs
    ListenerList(const ListenerList& other) noexcept;

    ListenerList(ListenerList&& other) noexcept : _block(std::exchange(other._block, nullptr)) {}

    ListenerList& operator=(ListenerList other) noexcept;
    ~ListenerList();

    bool Remove(Token token);

    // Removes the listeners added while the game runs; those that a scene or template was built with stay.
    void Clear();

    // Drops the listeners whose owner is gone and returns how many those were.
    std::size_t Prune();

    std::size_t GetCount() const noexcept;
    explicit operator bool() const noexcept { return GetCount() > 0; }

    // The same listeners in the same order. So an event with one listener can stand for it in lists of other kinds.
    bool operator==(const ListenerList& other) const noexcept;

    // For cloning: takes over the authored methods of `original`. `counterpartOf` may name another object to call; null
    // keeps the one that was.
    void CopyAuthored(const ListenerList& original, const std::function<Object*(ObjectId)>& counterpartOf);

protected:
    // Keeps the listeners of a raise as they were at its start.
    class Snapshot {
    public:
        explicit Snapshot(ListenerBlock* block) noexcept;
        ~Snapshot();
        Snapshot(const Snapshot&) = delete;
        Snapshot& operator=(const Snapshot&) = delete;
        const Listener* begin() const noexcept;
        const Listener* end() const noexcept;
        void ReportGoneOwner() noexcept;

    private:
        ListenerBlock* _block;
    };

    Token AddListener(const Listener& listener);
    bool RemoveMethod(ObjectId owner, AnyMethod method);

    ListenerBlock* _block = nullptr;

private:
    ListenerBlock* MakeOwn();
};

// The owner of listeners that nobody owns.
ObjectId GetAlwaysAliveId() noexcept;

// Small values are handed over as they are, others by reference.
template <class T>
constexpr bool isSmall = std::is_trivially_copyable_v<T> && sizeof(T) <= 16;

template <class T>
struct ParameterOf {
    using type = std::conditional_t<isSmall<T>, T, const T&>;
};

template <class T>
struct ParameterOf<T&> {
    using type = T&;
};

template <class T>
using Parameter = typename ParameterOf<T>::type;

} // namespace detail

template <class... Args>
class Event : public detail::ListenerList {
    using Invoke = void (*)(const detail::Listener&, detail::Parameter<Args>...);

public:
    // Calls `method` on `owner` at each raise. The same method of the same object is the same listener.
    template <class Owner, class Class, class Result, class... Parameters>
    void Add(Owner* owner, Result (Class::*method)(Parameters...)) {
        AddMethod(owner, method, false);
    }

    // As Add, but part of what a scene or template is built with: Clear keeps it and clones of a template get it.
    template <class Owner, class Class, class Result, class... Parameters>
    void AddAuthored(Owner* owner, Result (Class::*method)(Parameters...)) {
        AddMethod(owner, method, true);
    }

    template <class Owner, class Class, class Result, class... Parameters>
    bool Remove(Owner* owner, Result (Class::*method)(Parameters...)) {
        return RemoveMethod(owner->Object::GetId(), Erase<Owner>(method));
    }

    // Calls `function` at each raise for as long as `owner` exists.
    template <class Function>
        requires(!std::is_member_pointer_v<Function> && std::is_invocable_v<Function&, detail::Parameter<Args>...>)
    Token Add(Object* owner, Function function) {
        return AddClosure(owner, owner->GetId(), std::move(function));
    }

    // Calls `function` at each raise until it is removed by its token.
    template <class Function>
        requires(!std::is_member_pointer_v<Function> && std::is_invocable_v<Function&, detail::Parameter<Args>...>)
    Token Add(Function function) {
        return AddClosure(nullptr, detail::GetAlwaysAliveId(), std::move(function));
    }

    using ListenerList::Remove;

    void Raise(detail::Parameter<Args>... args) const {
        if (!_block) {
            return;
        }
        Snapshot listeners(_block);
        for (const detail::Listener& listener : listeners) {
            if (detail::IsAlive(listener.owner)) [[likely]] {
                reinterpret_cast<Invoke>(listener.invoke)(listener, args...);
            } else {
                listeners.ReportGoneOwner();
            }
        }
    }

private:
    // Methods are kept as methods of Object: two words that can be compared.
    template <class Owner, class Class, class Result, class... Parameters>
    static detail::AnyMethod Erase(Result (Class::*method)(Parameters...)) noexcept {
        using OwnersMethod = Result (Owner::*)(Parameters...);
        using ObjectsMethod = Result (Object::*)(Parameters...);
        return std::bit_cast<detail::AnyMethod>(static_cast<ObjectsMethod>(static_cast<OwnersMethod>(method)));
    }

    template <class Owner, class Class, class Result, class... Parameters>
    void AddMethod(Owner* owner, Result (Class::*method)(Parameters...), bool authored) {
        using ObjectsMethod = Result (Object::*)(Parameters...);
        const Invoke invoke = [](const detail::Listener& listener, detail::Parameter<Args>... args) {
            const auto original = std::bit_cast<ObjectsMethod>(listener.method);
            (listener.target->*original)(args...);
        };
        detail::Listener listener;
        listener.target = owner;
        listener.owner = owner->Object::GetId();
        listener.method = Erase<Owner>(method);
        listener.invoke = reinterpret_cast<detail::AnyFunction>(invoke);
        listener.authored = authored;
        AddListener(listener);
    }

    template <class Function>
    Token AddClosure(Object* owner, ObjectId ownerId, Function function) {
        struct Captured : detail::Closure {
            explicit Captured(Function&& f) : function(std::move(f)) {}

            Function function;
        };

        auto* captured = new Captured(std::move(function));
        captured->destroy = [](detail::Closure* closure) { delete static_cast<Captured*>(closure); };
        const Invoke invoke = [](const detail::Listener& listener, detail::Parameter<Args>... args) {
            static_cast<Captured*>(listener.closure)->function(args...);
        };
        detail::Listener listener;
        listener.target = owner;
        listener.owner = ownerId;
        listener.closure = captured;
        listener.invoke = reinterpret_cast<detail::AnyFunction>(invoke);
        return AddListener(listener);
    }
};

} // namespace engine
