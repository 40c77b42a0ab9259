#pragma once
// Component: a piece of behaviour on a scene object. The engine calls those of its callbacks that the class has:
//
//   // Door.h
//   class Door : public engine::Component {
//       COMPONENT(Door, Component)
//   public:
//       static constexpr int executionOrder = -50;     // smaller comes first; 0 when left out
//       float openTime = 0.25f;                        // seconds
//       FIELDS(openTime)
//   private:
//       void WhenCreated();                            // plain methods, found by their names
//       void EachFrame();
//   };
//   // Door.cpp
//   COMPONENT_CODE(Door)
//
// Callbacks, in the order of a life:
//   WhenCreated      once, when the object is active for the first time, inside the call that made it so
//   WhenEnabled      right after, and whenever object and component are both switched on again
//   WhenStarted      once, before the first frame callback; may be a Routine
//   EachPhysicsStep, EachFrame, EachLateFrame
//   WhenDisabled, WhenDestroyed
// and of the application: WhenPaused(bool), WhenFocused(bool), WhenQuitting(). The lists below have the rest.
//
// An exception that leaves a callback is logged with the names of object and callback, and the frame goes on. A class
// that is meant as a base declares its callbacks `protected: virtual`.

#include "engine/core/TypeInfo.h"
#include "engine/scene/Routine.h"

namespace engine {

class Collider;
struct Contact;
struct PointerEvent;
class SceneObject;

// Adding a line here gives the callback to every class that has such a method.
#define ENGINE_CALLBACKS(X)                                                                                            \
    X(WhenCreated)                                                                                                     \
    X(WhenEnabled)                                                                                                     \
    X(WhenStarted)                                                                                                     \
    X(EachPhysicsStep)                                                                                                 \
    X(EachFrame)                                                                                                       \
    X(EachLateFrame)                                                                                                   \
    X(WhenDisabled)                                                                                                    \
    X(WhenDestroyed)                                                                                                   \
    X(WhenQuitting)                                                                                                    \
    X(WhenChildrenChanged)                                                                                             \
    X(WhenRectChanged)

#define ENGINE_CALLBACKS_WITH_ARGUMENT(X)                                                                              \
    X(WhenPaused, bool)                                                                                                \
    X(WhenFocused, bool)                                                                                               \
    X(WhenTriggerEntered, Collider&)                                                                                   \
    X(WhileInTrigger, Collider&)                                                                                       \
    X(WhenTriggerLeft, Collider&)                                                                                      \
    X(WhenTouched, const Contact&)                                                                                     \
    X(WhileTouching, const Contact&)                                                                                   \
    X(WhenTouchEnded, const Contact&)                                                                                  \
    X(WhenPointerDown, PointerEvent&)                                                                                  \
    X(WhenPointerUp, PointerEvent&)                                                                                    \
    X(WhenPointerClicked, PointerEvent&)                                                                               \
    X(WhenPointerEntered, PointerEvent&)                                                                               \
    X(WhenPointerLeft, PointerEvent&)                                                                                  \
    X(WhenDragStarted, PointerEvent&)                                                                                  \
    X(WhenDragged, PointerEvent&)                                                                                      \
    X(WhenDragEnded, PointerEvent&)                                                                                    \
    X(WhenScrolled, PointerEvent&)

class Component;

// The callbacks that a class has; null for the others.
struct Callbacks {
#define X(name) void (*name)(Component&) = nullptr;
    ENGINE_CALLBACKS(X)
#undef X
#define X(name, Argument) void (*name)(Component&, Argument) = nullptr;
    ENGINE_CALLBACKS_WITH_ARGUMENT(X)
#undef X
};

struct ComponentType : TypeInfo {
    int executionOrder = 0;
    bool isOnePerObject = false;
    Callbacks callbacks;
    void (*addRequired)(SceneObject&) = nullptr;
};

// `using RequiredComponents = ComponentList<AudioSource, BoxCollider>;` in a class adds those that are missing with it.
template <class... Components>
struct ComponentList {};

class Component : public Object {
    friend class SceneObject;
    friend class Lifecycle;
    friend struct ComponentAccess;
    friend struct Cloner;

public:
    using Self = Component;
    static constexpr int executionOrder = 0;
    static constexpr bool isOnePerObject = false;

    SceneObject& GetObject() const { return *_object; }

    // The component's own switch. Without it there are no frame callbacks, but its routines go on.
    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const;

    // Removes the component from its object at the end of the frame.
    void Destroy();
    bool IsBeingDestroyed() const { return _isBeingDestroyed; }

    // Short for the same questions to the object. Inactive objects are looked at only when `withInactive` says so.
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    Ref<T> GetComponentInChildren(bool withInactive = false) const;
    template <class T>
    Ref<T> GetComponentInParents(bool withInactive = false) const;

    // Runs the routine up to its first wait and then each frame, until it ends, is stopped, or the object is
    // deactivated or destroyed. None when the object is inactive, which is logged.
    RoutineRef StartRoutine(Routine routine);
    void StopRoutine(RoutineRef routine);
    void StopAllRoutines();
    virtual const ComponentType& GetType() const { return GetStaticType(); }
    static const ComponentType& GetStaticType();

    // "Door on Main Gate"
    std::string Describe() const;
    std::string_view GetDisplayName() const override;

protected:
    Component() = default;

    // For the engine's own components: this one was added, or its object got another parent. Called at once, also for
    // inactive objects and templates. `keepsPose` says that the object is to stay in the pose that it has now.
    virtual void HandleNewParent(bool /*keepsPose*/) {}

private:
    SceneObject* _object = nullptr;
    std::uint32_t _frameSequence = 0;
    bool _isEnabled = true;
    bool _isCreated = false;
    bool _isOn = false; // between WhenEnabled and WhenDisabled
    bool _isStarted = false;
    bool _isBeingDestroyed = false;
    bool _isEnded = false; // WhenDestroyed was sent
    bool _hasRoutines = false;
};

// Finds the callbacks of a class by their names, private and inherited ones too.
struct ComponentAccess : Access {
#define X(name)                                                                                                        \
    template <class T>                                                                                                 \
    static constexpr bool has##name = requires(T& component) { component.name(); };                                    \
    template <class T>                                                                                                 \
    static constexpr bool names##name = requires { &T::name; };
    ENGINE_CALLBACKS(X)
#undef X
#define X(name, Argument)                                                                                              \
    template <class T>                                                                                                 \
    static constexpr bool has##name = requires(T& component, Argument argument) { component.name(argument); };         \
    template <class T>                                                                                                 \
    static constexpr bool names##name = requires { &T::name; };
    ENGINE_CALLBACKS_WITH_ARGUMENT(X)
#undef X

    template <class T>
    static constexpr Callbacks FindCallbacks() {
        Callbacks found;
#define X(name)                                                                                                        \
    if constexpr (has##name<T>) {                                                                                      \
        found.name = [](Component& component) {                                                                        \
            T& self = static_cast<T&>(component);                                                                      \
            if constexpr (std::is_same_v<decltype(self.name()), Routine>) {                                            \
                component.StartRoutine(self.name());                                                                   \
            } else {                                                                                                   \
                self.name();                                                                                           \
            }                                                                                                          \
        };                                                                                                             \
    } else {                                                                                                           \
        static_assert(!names##name<T>, #name " takes no arguments");                                                   \
    }
        ENGINE_CALLBACKS(X)
#undef X
#define X(name, Argument)                                                                                              \
    if constexpr (has##name<T>) {                                                                                      \
        found.name = [](Component& component, Argument argument) { static_cast<T&>(component).name(argument); };       \
    } else {                                                                                                           \
        static_assert(!names##name<T>, #name " takes (" #Argument ")");                                                \
    }
        ENGINE_CALLBACKS_WITH_ARGUMENT(X)
#undef X
        return found;
    }

    template <class T>
    static ComponentType MakeComponentType(std::string_view name) {
        ComponentType type;
        static_cast<TypeInfo&>(type) = MakeTypeInfo<T>(name);
        type.executionOrder = T::executionOrder;
        type.isOnePerObject = T::isOnePerObject;
        type.callbacks = FindCallbacks<T>();
        if constexpr (requires { typename T::RequiredComponents; }) {
            type.addRequired = [](SceneObject& object) { AddMissing(object, typename T::RequiredComponents()); };
        }
        return type;
    }

    template <class... Required>
    static void AddMissing(SceneObject& object, ComponentList<Required...>);
};

} // namespace engine

// On top of the class.
#define COMPONENT(Class, Base)                                                                                         \
    friend struct ::engine::Access;                                                                                    \
    friend struct ::engine::ComponentAccess;                                                                           \
                                                                                                                       \
public:                                                                                                                \
    using Self = Class;                                                                                                \
    using Super = Base;                                                                                                \
    static const ::engine::ComponentType& GetStaticType();                                                             \
    const ::engine::ComponentType& GetType() const override { return GetStaticType(); }                                \
                                                                                                                       \
private:

// In its source file, inside its namespace.
#define COMPONENT_CODE(Class)                                                                                          \
    const ::engine::ComponentType& Class::GetStaticType() {                                                            \
        static const ::engine::ComponentType& type = []() -> const ::engine::ComponentType& {                          \
            static ::engine::ComponentType made = ::engine::ComponentAccess::MakeComponentType<Class>(#Class);         \
            ::engine::TypeInfo::Register(made);                                                                        \
            return made;                                                                                               \
        }();                                                                                                           \
        return type;                                                                                                   \
    }                                                                                                                  \
    [[maybe_unused]] static const ::engine::ComponentType& registered##Class = Class::GetStaticType();

#include "engine/scene/SceneObject.h"
