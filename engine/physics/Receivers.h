#pragma once
// The components that hear of what happens to a collider: those on its body's object, and those on its own object when
// that is another one.

#include "engine/physics/Body.h"
#include "engine/scene/Lifecycle.h"

namespace engine {

template <class Argument>
bool HasReceiver(const SceneObject& object, void (*Callbacks::*callback)(Component&, Argument)) {
    for (const auto& component : object.GetAllComponents()) {
        if (component->GetType().callbacks.*callback) {
            return true;
        }
    }
    return false;
}

template <class Argument>
bool HasReceiver(const Collider& collider, const Ref<Body>& body, void (*Callbacks::*callback)(Component&, Argument)) {
    return HasReceiver(collider.GetObject(), callback) || (body && HasReceiver(body->GetObject(), callback));
}

// The callbacks may destroy anything: `isValid` is asked before each whether the argument still stands.
template <class Argument, class IsValid>
void SendToReceivers(const Ref<Collider>& collider, const Ref<Body>& body, const char* name,
                     void (*Callbacks::*callback)(Component&, Argument), std::type_identity_t<Argument> argument,
                     IsValid&& isValid) {
    if (body && (!collider || &body->GetObject() != &collider->GetObject())) {
        Lifecycle::SendWhile(isValid, body->GetObject(), name, callback, argument);
    }
    if (collider) {
        Lifecycle::SendWhile(isValid, collider->GetObject(), name, callback, argument);
    }
}

} // namespace engine
