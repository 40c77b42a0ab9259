/*
 * Drives the game one frame at a time and decides which component gets which callback when.
 * BeginCallsTo puts a component on the lists for its callbacks and queues it for its start,
 * StartNewComponents works that queue off, and EndCallsTo takes the component off the lists again.
 * Destruction is put off: objects and components are marked and queued during the frame, and Step
 * removes them as its last act. The state stands in variables of this file, so there is one world,
 * which Clear empties for the next game.
 */
#include "engine/scene/World.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/audio/AudioOutput.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/core/Guarded.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/FrameList.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"

#include <algorithm>
#include <atomic>

namespace engine {

namespace {

FrameList physicsStepList;
FrameList frameList;
FrameList lateFrameList;

// These hold Refs because an entry may be gone before its list is worked off; whoever takes one
// out tests it first.
std::vector<Ref<Component>> notStarted;
std::vector<Ref<SceneObject>> doomedObjects;
std::vector<Ref<Component>> doomedComponents;
std::vector<Ref<SceneObject>> movedObjects;
// Lets AreMovesWaiting answer without touching the vector.
std::atomic<bool> areMovesWaiting = false;

// Goes up whenever a component is switched on, and Clear leaves it alone. One that was off and
// comes on again therefore gets a later number than those that stayed on.
std::uint32_t lastSequence = 0;
double unsteppedTime = 0.0; // scaled seconds that no physics step has covered yet
bool isQuitting = false;
bool isPaused = false;

} // namespace

// Whatever goes wrong in one part, the others get their turn: no fault may cost the player his ride.
void World::Step(double seconds) {
    // Comes first, because the physics steps and tweens below read the time it sets.
    Time::BeginFrame(seconds);
    MainThread::RunPosted();
    Resources::FinishRequests();
    Scenes::FinishRequests();

    StartNewComponents();
    MakePhysicsSteps();
    Input::BeginFrame();
    Guarded("pointer events", EventSystem::Deliver);
    // Physics and pointer callbacks may have switched on further components; they start before
    // EachFrame runs.
    StartNewComponents();

    frameList.Run("EachFrame");
    Tweens::Update(Time::GetDelta(), Time::GetUnscaledDelta());
    Routines::ResumeInFrame();
    lateFrameList.Run("EachLateFrame");
    // Cameras, layout, sound and drawing stand between BeginDrawing and EndDrawing. Each is
    // guarded, so that a failure in one doesn't keep EndDrawing from being reached.
    Physics::BeginDrawing();
    Guarded("virtual cameras", CameraBrain::UpdateAll);
    Guarded("the interface's layout", Canvas::RebuildAll);
    Guarded("sound", [seconds] { AudioOutput::Update(seconds); });
    Guarded("drawing", Renderer::DrawFrame);
    Physics::EndDrawing();

    Routines::ResumeAtEndOfFrame();
    DestroyDoomed();
}

void World::MakePhysicsSteps() {
    // With steps of 0.02 s, a frame of 0.05 s makes two steps and leaves about 0.01 s for the next
    // frame. A frame shorter than a step may make none.
    unsteppedTime += Time::GetDelta();
    while (unsteppedTime >= Time::physicsStep) {
        unsteppedTime -= Time::physicsStep;
        Physics::BeginStep();
        // Flag and clock are set before the callbacks, which so see the time at the end of this
        // step. The flag holds until the routines that waited for the step have run too.
        Time::_isInPhysicsStep = true;
        Time::_physicsNow += Time::physicsStep;
        physicsStepList.Run("EachPhysicsStep");
        Guarded("physics", [] { Physics::Step(Time::physicsStep); });
        Routines::ResumeAfterPhysicsStep();
        Time::_isInPhysicsStep = false;
    }
}

bool World::StepFor(double seconds, const std::function<bool()>& isDone) {
    // Half a frame is taken off so that rounding can't add a frame: for one second the end is at
    // 0.9917, which 59 frames (0.9833) don't reach and 60 do.
    const double end = Time::GetRealNow() + seconds - headlessFrame / 2;
    while (Time::GetRealNow() < end) {
        if (isDone && isDone()) {
            return true;
        }
        Step();
    }
    // Asked once more, because the last frame may have brought it about. Without a condition the
    // answer is false.
    return isDone && isDone();
}

// --- Callbacks ---

void World::LogFailure(const Ref<Component>& component, const char* callbackName) {
    const std::string name = component ? component->Describe() : "a destroyed component";
    // Works only inside a catch block: elsewhere std::current_exception has nothing to give.
    Log::Exception(name + ", " + callbackName, std::current_exception());
}

void World::BeginCallsTo(Component& component) {
    if (component._isEnded) {
        return;
    }
    const Ref<Component> ref(&component);
    const Callbacks& callbacks = component.GetType().callbacks;
    // The Ref is tested first, since WhenCreated may have destroyed the component and `component`
    // would then refer to nothing.
    const auto mayGoOn = [&] { return ref && !component._isBeingDestroyed && component.GetObject().IsActive(); };

    // This comes before the test of _isEnabled, so a component that is switched off gets
    // WhenCreated too. The flag is set before the call, so that a callback leading back here
    // doesn't get it twice.
    if (!component._isCreated) {
        component._isCreated = true;
        if (callbacks.WhenCreated) {
            Call(component, "WhenCreated", callbacks.WhenCreated);
        }
    }
    if (!mayGoOn() || component.GetObject().IsBeingDestroyed() || !component._isEnabled || component._isOn) {
        return;
    }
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
    // One that goes off and on again before its start is queued twice; StartNewComponents skips
    // the second entry.
    if (!component._isStarted) {
        notStarted.push_back(ref);
    }
    // Stays last: if the callback switches the component off, EndCallsTo finds _isOn set and the
    // lists filled, and can undo both.
    if (callbacks.WhenEnabled) {
        Call(component, "WhenEnabled", callbacks.WhenEnabled);
    }
}

void World::EndCallsTo(Component& component) {
    if (!component._isOn) {
        return;
    }
    // Cleared before WhenDisabled, so that a callback leading back here returns at once. The
    // notStarted queue isn't searched: StartNewComponents passes over what is off.
    component._isOn = false;
    const Callbacks& callbacks = component.GetType().callbacks;
    if (callbacks.EachPhysicsStep) {
        // The number must be the one given to Add, so _frameSequence may not change while the
        // component is on.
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

void World::StartNewComponents() {
    while (!notStarted.empty()) { // those that a start brings along start in the same frame
        std::vector<Ref<Component>> starting = std::exchange(notStarted, {});
        // Stable, so components of equal order start in the order they were switched on: orders 5,
        // 0, 5 give the 0, then the first 5, then the second. Sorting covers one round only; what
        // a start adds waits for the next round, however low its order.
        std::ranges::stable_sort(starting, {}, [](const Ref<Component>& component) {
            return component ? component->GetType().executionOrder : 0;
        });
        for (const Ref<Component>& component : starting) {
            if (!component || component->_isStarted || !component->_isOn) {
                continue; // switched off again: it starts when it is switched on
            }
            // Set before the call, so a start that throws isn't tried again.
            component->_isStarted = true;
            if (const auto whenStarted = component->GetType().callbacks.WhenStarted) {
                Call(*component, "WhenStarted", whenStarted);
            }
        }
    }
}

template <class... Arguments>
void World::SendToAll(const char* name, void (*Callbacks::*callback)(Component&, Arguments...),
                      std::type_identity_t<Arguments>... arguments) {
    // Doesn't ask whether a component is switched on. Each Ref is tested just before its call,
    // because an earlier receiver may have destroyed it.
    for (const Ref<Component>& component : Scenes::FindAll<Component>()) {
        if (component && component->GetType().callbacks.*callback) {
            Call(*component, name, component->GetType().callbacks.*callback, arguments...);
        }
    }
}

// --- The application ---

void World::SetPaused(bool paused) {
    if (isPaused == paused) {
        return;
    }
    isPaused = paused;
    SendToAll("WhenPaused", &Callbacks::WhenPaused, paused);
    Guarded("a listener of the game's pauses", [paused] { OnPaused.Raise(paused); });
    // Saved after the callbacks and listeners, so that what they store goes along.
    if (paused) {
        StoredSettings::Save();
    }
}

void World::SetFocused(bool focused) {
    SendToAll("WhenFocused", &Callbacks::WhenFocused, focused);
    Guarded("a listener of the window's focus", [focused] { OnFocused.Raise(focused); });
}

void World::Quit() {
    if (isQuitting) {
        return;
    }
    SetPaused(true);
    // Set before WhenQuitting goes out: a receiver that calls Quit again returns at once. During
    // the pause sent above, IsQuitting still says false.
    isQuitting = true;
    SendToAll("WhenQuitting", &Callbacks::WhenQuitting);
    Guarded("a listener of the game's end", [] { OnQuitting.Raise(); });
    StoredSettings::Save();
}

bool World::IsQuitting() { return isQuitting; }

// --- Destruction ---

void World::DestroyAtEndOfFrame(SceneObject& object) {
    // The mark keeps an object from being queued twice. Its parent is told now, not when the
    // object goes at the end of the frame.
    if (!object._isBeingDestroyed) {
        object._isBeingDestroyed = true;
        doomedObjects.emplace_back(&object);
        if (object._parent) {
            object._parent->NoticeChildrenChanged();
        }
    }
}

void World::DestroyAtEndOfFrame(Component& component) {
    if (!component._isBeingDestroyed) {
        component._isBeingDestroyed = true;
        doomedComponents.emplace_back(&component);
    }
}

void World::DestroyDoomed() {
    while (!doomedComponents.empty() || !doomedObjects.empty()) { // callbacks may doom more
        // The exchange empties the list before the loop, so callbacks can queue more without
        // disturbing it; the outer loop picks those up. A Ref is null here if something else took
        // the component first.
        for (const Ref<Component>& component : std::exchange(doomedComponents, {})) {
            if (component) {
                component->GetObject().Remove(*component);
            }
        }
        for (const Ref<SceneObject>& object : std::exchange(doomedObjects, {})) {
            if (object) {
                object->Kill();
            }
        }
    }
}

void World::Clear() {
    // The scenes go before the lists, so whatever their end still puts on these is dropped below.
    Scenes::Clear();
    Input::Clear();
    EventSystem::Clear();
    Physics::Clear();
    doomedObjects.clear();
    doomedComponents.clear();
    Routines::Clear();
    Tweens::Clear();
    AudioOutput::Clear();
    physicsStepList.Clear();
    frameList.Clear();
    lateFrameList.Clear();
    notStarted.clear();
    movedObjects.clear();
    areMovesWaiting = false;
    unsteppedTime = 0.0;
    isQuitting = false;
    isPaused = false;
    Time::Reset();
}

// Outside MakePhysicsSteps the remainder is less than a step: 0.015 s of 0.02 s gives 0.75.
float World::GetPhysicsStepShare() { return static_cast<float>(unsteppedTime / Time::physicsStep); }

std::size_t World::GetUpdatedCount() { return frameList.GetCount(); }

// --- Moves ---

void World::NoticeMoved(SceneObject& object) {
    movedObjects.emplace_back(&object);
    // Relaxed order doesn't hand the list over to another thread; it only tells that something
    // waits.
    areMovesWaiting.store(true, std::memory_order_relaxed);
}

bool World::AreMovesWaiting() { return areMovesWaiting.load(); }

std::vector<Ref<SceneObject>> World::TakeMoved() {
    areMovesWaiting = false;
    std::vector<Ref<SceneObject>> moved = std::exchange(movedObjects, {});
    // Must come before the loop, which uses each Ref untested. The result may thus be empty
    // although moves were waiting.
    std::erase_if(moved, [](const Ref<SceneObject>& object) { return !object; });
    for (const Ref<SceneObject>& object : moved) {
        object->GetLocalToWorld(); // its next move is noticed again only from a known pose
    }
    return moved;
}

} // namespace engine
