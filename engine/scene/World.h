#pragma once
// World: steps the game, frame by frame, with or without a window.
//
// A frame, in this order: what other threads posted and finished loads; WhenStarted; physics steps of exactly 0.02 s,
// none or more; input and pointer events; WhenStarted of new objects; EachFrame by execution order; tweens; routines,
// then tasks; EachLateFrame; virtual cameras; interface layout; drawing; routines that wait for the frame's end;
// destruction.

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

#include <functional>

namespace engine {

class World {
public:
    static constexpr double headlessFrame = 1.0 / 60.0; // seconds

    // Makes one frame of this many real seconds.
    static void Step(double seconds = headlessFrame);
    // Makes frames until this much real time has gone by, or `isDone` says so; returns whether it did.
    static bool StepFor(double seconds, const std::function<bool()>& isDone = {});

    // Ends the game after this frame. Every live component gets WhenQuitting once.
    static void Quit();
    static bool IsQuitting();

    // The window was hidden or shown again; nobody plays while it is hidden. Also sent before quitting.
    static void SetPaused(bool paused);
    static void SetFocused(bool focused);

    // The same for what is no component.
    static inline Event<bool> OnPaused;
    static inline Event<bool> OnFocused;
    static inline Event<> OnQuitting;

    // Destroys every object, stops every routine and sets the clocks to zero: each test begins with it.
    static void Clear();

    // How far the time of the frame has gone beyond the last physics step, 0..1 of a step: what is drawn glides by it.
    static float GetPhysicsStepShare();

    // How many components get EachFrame.
    static std::size_t GetUpdatedCount();

private:
    friend class Component;
    friend class SceneObject;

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
    static void NoticeMoved(SceneObject& object);
    static std::vector<Ref<SceneObject>> TakeMoved();
    static bool AreMovesWaiting();
    template <class... Arguments>
    static void SendToAll(const char* name, void (*Callbacks::*callback)(Component&, Arguments...),
                          std::type_identity_t<Arguments>... arguments);
    static void StartNewComponents();
    static void MakePhysicsSteps();
    static void DestroyDoomed();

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

    // Where an exception of a callback is caught: logs it with the names of component and callback.
    static void LogFailure(const Ref<Component>& component, const char* callbackName);
};

} // namespace engine
