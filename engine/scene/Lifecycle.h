#pragma once
// Lifecycle: gives components their callbacks, from WhenCreated to WhenDestroyed, and logs what these throw. World says
// when in a frame.

#include "engine/scene/Scene.h"

#include <type_traits>
#include <vector>

namespace engine {

class Lifecycle {
public:
    // For the parts of the engine that deliver callbacks: contacts, triggers, pointer events.
    template <class... Arguments>
    static void Send(SceneObject& target, const char* name, void (*Callbacks::*callback)(Component&, Arguments...),
                     std::type_identity_t<Arguments>... arguments) {
        SendWhile([] { return true; }, target, name, callback, arguments...);
    }

    // The same as long as `isValid` holds: a receiver may destroy what the next one would be told of.
    template <class IsValid, class... Arguments>
    static void SendWhile(IsValid&& isValid, SceneObject& target, const char* name,
                          void (*Callbacks::*callback)(Component&, Arguments...),
                          std::type_identity_t<Arguments>... arguments) {
        std::vector<Ref<Component>> receivers;
        for (const auto& component : target.GetAllComponents()) {
            if (component->GetType().callbacks.*callback && component->IsActiveAndEnabled()) {
                receivers.emplace_back(component.get());
            }
        }
        for (const Ref<Component>& receiver : receivers) {
            Component* component = receiver.Get();
            if (component && isValid()) {
                Call(*component, name, component->GetType().callbacks.*callback, arguments...);
            }
        }
    }

    // To every active component that has the callback.
    template <class... Arguments>
    static void SendToAll(const char* name, void (*Callbacks::*callback)(Component&, Arguments...),
                          std::type_identity_t<Arguments>... arguments) {
        for (const Ref<Component>& component : Scenes::FindAll<Component>()) {
            if (component && component->GetType().callbacks.*callback) {
                Call(*component, name, component->GetType().callbacks.*callback, arguments...);
            }
        }
    }

    // Where an exception of a callback is caught: logs it with the names of component and callback.
    static void LogFailure(const Ref<Component>& component, const char* callbackName);

    // How many components get EachFrame.
    static std::size_t GetUpdatedCount();

private:
    friend class Component;
    friend class SceneObject;
    friend class World;

    // Calls one callback of a component; what it throws is logged.
    template <class... Arguments>
    static void Call(Component& component, const char* name, void (*callback)(Component&, Arguments...),
                     std::type_identity_t<Arguments>... arguments) {
        const Ref<Component> ref(&component); // it may destroy itself
        try {
            callback(component, arguments...);
        } catch (...) {
            LogFailure(ref, name);
        }
    }

    static void BeginCallsTo(Component& component);
    static void EndCallsTo(Component& component);
    static void DestroyAtEndOfFrame(SceneObject& object);
    static void DestroyAtEndOfFrame(Component& component);

    // The parts of a frame.
    static void StartNewComponents();
    static void RunEachPhysicsStep();
    static void RunEachFrame();
    static void RunEachLateFrame();
    static void DestroyDoomed();
    static void Clear();
};

} // namespace engine
