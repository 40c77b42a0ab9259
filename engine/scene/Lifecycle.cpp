/*
 * Takes components through their life: BeginCallsTo creates them, switches them on and enters them
 * in the frame lists, StartNewComponents starts them later, and EndCallsTo takes them out again.
 * Destruction is only noted when asked for and carried out by DestroyDoomed. The lists and queues
 * are shared by the whole program and have no lock. Since nearly any callback may destroy or
 * switch components, flags are set before calls and references are tested after them.
 */
#include "engine/scene/Lifecycle.h"

#include "engine/core/Log.h"
#include "engine/scene/FrameList.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

FrameList physicsStepList;
FrameList frameList;
FrameList lateFrameList;

std::vector<Ref<Component>> notStarted;
std::vector<Ref<SceneObject>> doomedObjects;
std::vector<Ref<Component>> doomedComponents;

// Rises with each switching on and goes on through Clear. FrameList::Remove relies on new entries
// arriving in rising order.
std::uint32_t lastSequence = 0;

} // namespace

// Must be called from within a catch block, as it reads the exception being handled.
void Lifecycle::LogFailure(const Ref<Component>& component, const char* callbackName) {
    const std::string name = component ? component->Describe() : "a destroyed component";
    Log::Exception(name + ", " + callbackName, std::current_exception());
}

void Lifecycle::BeginCallsTo(Component& component) {
    if (component._isEnded) {
        return;
    }
    const Ref<Component> ref(&component);
    const Callbacks& callbacks = component.GetType().callbacks;
    // The reference is tested first, as WhenCreated may have destroyed the component and nothing
    // of it may be read then.
    const auto mayGoOn = [&] { return ref && !component._isBeingDestroyed && component.GetObject().IsActive(); };

    if (!component._isCreated) {
        component._isCreated = true;
        if (callbacks.WhenCreated) {
            Call(component, "WhenCreated", callbacks.WhenCreated);
        }
    }
    // A disabled component gets WhenCreated but stops here. WhenCreated may itself have led to a
    // nested call that switched the component on, so _isOn is tested only now.
    if (!mayGoOn() || component.GetObject().IsBeingDestroyed() || !component._isEnabled || component._isOn) {
        return;
    }
    // Set before WhenEnabled runs: if that switches the component off again, EndCallsTo must find
    // it on to take it out of the lists.
    component._isOn = true;
    component._frameSequence = ++lastSequence;
    if (callbacks.EachPhysicsStep) {
        physicsStepList.Add(component, callbacks.EachPhysicsStep, component._frameSequence);
    }
    if (callbacks.EachFrame) {
        frameList.Add(component, callbacks.EachFrame, component._frameSequence);
    }
    if (callbacks.EachLateFrame) {
        lateFrameList.Add(component, callbacks.EachLateFrame, component._frameSequence);
    }
    // Switching on, off and on again before the start enters a component twice. The second entry
    // is passed over because _isStarted is set by then.
    if (!component._isStarted) {
        notStarted.push_back(ref);
    }
    if (callbacks.WhenEnabled) {
        Call(component, "WhenEnabled", callbacks.WhenEnabled);
    }
}

void Lifecycle::EndCallsTo(Component& component) {
    if (!component._isOn) {
        return;
    }
    // Cleared first, so that a WhenDisabled that ends up here again returns at once.
    component._isOn = false;
    const Callbacks& callbacks = component.GetType().callbacks;
    if (callbacks.EachPhysicsStep) {
        physicsStepList.Remove(component, component._frameSequence);
    }
    if (callbacks.EachFrame) {
        frameList.Remove(component, component._frameSequence);
    }
    if (callbacks.EachLateFrame) {
        lateFrameList.Remove(component, component._frameSequence);
    }
    if (callbacks.WhenDisabled) {
        Call(component, "WhenDisabled", callbacks.WhenDisabled);
    }
}

void Lifecycle::StartNewComponents() {
    while (!notStarted.empty()) { // those that a start brings along start in the same frame
        std::vector<Ref<Component>> starting = std::exchange(notStarted, {});
        // Stable, so equal orders keep the order of switching on: 5, 0, 5 becomes 0, 5, 5 with the
        // first 5 still ahead. Destroyed ones count as 0 and are skipped below.
        std::ranges::stable_sort(starting, {}, [](const Ref<Component>& component) {
            return component ? component->GetType().executionOrder : 0;
        });
        for (const Ref<Component>& component : starting) {
            if (!component || component->_isStarted || !component->_isOn) {
                continue; // switched off again: it starts when it is switched on
            }
            // Set before the call, so a WhenStarted that throws is not tried again.
            component->_isStarted = true;
            if (const auto whenStarted = component->GetType().callbacks.WhenStarted) {
                Call(*component, "WhenStarted", whenStarted);
            }
        }
    }
}

void Lifecycle::RunEachPhysicsStep() { physicsStepList.Run("EachPhysicsStep"); }
void Lifecycle::RunEachFrame() { frameList.Run("EachFrame"); }
void Lifecycle::RunEachLateFrame() { lateFrameList.Run("EachLateFrame"); }

std::size_t Lifecycle::GetUpdatedCount() { return frameList.GetCount(); }

// --- Destruction ---

void Lifecycle::DestroyAtEndOfFrame(SceneObject& object) {
    // The flag lets an object into the queue once, however often its destruction is asked for.
    if (!object._isBeingDestroyed) {
        object._isBeingDestroyed = true;
        doomedObjects.emplace_back(&object);
        if (object._parent) {
            object._parent->NoticeChildrenChanged();
        }
    }
}

void Lifecycle::DestroyAtEndOfFrame(Component& component) {
    if (!component._isBeingDestroyed) {
        component._isBeingDestroyed = true;
        doomedComponents.emplace_back(&component);
    }
}

void Lifecycle::DestroyDoomed() {
    while (!doomedComponents.empty() || !doomedObjects.empty()) { // callbacks may doom more
        // The queue is emptied before the loop, so what callbacks doom goes into a fresh one and
        // waits for the next round.
        for (const Ref<Component>& component : std::exchange(doomedComponents, {})) {
            if (component) {
                component->GetObject().Remove(*component);
            }
        }
        for (const Ref<SceneObject>& object : std::exchange(doomedObjects, {})) {
            // Destroying an earlier entry may already have taken this one along.
            if (object) {
                object->Kill();
            }
        }
    }
}

void Lifecycle::Clear() {
    doomedObjects.clear();
    doomedComponents.clear();
    physicsStepList.Clear();
    frameList.Clear();
    lateFrameList.Clear();
    notStarted.clear();
}

} // namespace engine
