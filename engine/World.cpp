/*
 * Carries the game from frame to frame and tells components and listeners when it pauses, changes
 * focus or ends. Step finishes requests first, then come physics, input, updates, tweens and
 * routines, then layout, sound and drawing, and doomed objects are destroyed last; StepFor repeats
 * it. PollWindow hands events to the input and turns those of the window into pauses and focus;
 * its false means that the game should end. Pausing and quitting are flags shared by these
 * methods, which Clear resets.
 */
#include "engine/World.h"

#include "engine/HeadlessPace.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/audio/AudioOutput.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/core/FrameTimer.h"
#include "engine/core/Guarded.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/device/EndSignals.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/MovedObjects.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"

#include <SDL.h>

namespace engine {

namespace {

bool isQuitting = false;
bool isPaused = false;

} // namespace

// The interface fits itself to the shape of the picture.
const Token World::_stillsGlide[] = {Renderer::OnBeforeStill.Add([] {
                                         Physics::BeginDrawing();
                                         Canvas::RebuildAll();
                                     }),
                                     Renderer::OnAfterStill.Add([] {
                                         Physics::EndDrawing();
                                         Canvas::RebuildAll();
                                     })};

// Whatever goes wrong in one part, the others get their turn: no fault may cost the player his ride.
void World::Step(double seconds) {
    FrameTimer::BeginFrame();
    Time::BeginFrame(seconds);
    MainThread::RunPosted();
    Resources::FinishRequests();
    Scenes::FinishRequests();

    Lifecycle::StartNewComponents();
    MakePhysicsSteps();
    Input::BeginFrame();
    Guarded("pointer events", EventSystem::Deliver);
    // A second time, for components that physics steps or clicks have just added: they are started
    // before RunEachFrame, rather than a frame later.
    Lifecycle::StartNewComponents();

    Lifecycle::RunEachFrame();
    Tweens::Update(Time::GetDelta(), Time::GetUnscaledDelta());
    Routines::ResumeInFrame();
    Lifecycle::RunEachLateFrame();
    Physics::BeginDrawing();
    Guarded("virtual cameras", CameraBrain::UpdateAll);
    Guarded("the interface's layout", Canvas::RebuildAll);
    Guarded("sound", [seconds] { AudioOutput::Update(seconds); });
    Guarded("drawing", Renderer::DrawFrame);
    Physics::EndDrawing();

    Routines::ResumeAtEndOfFrame();
    Lifecycle::DestroyDoomed();
}

void World::MakePhysicsSteps() {
    // What is left of a frame waits for the next: were a step 0.02 s and a frame 0.05 s, two steps
    // would run and 0.01 s stay over. A frame shorter than a step may run none.
    Time::_unsteppedTime += Time::GetDelta();
    while (Time::_unsteppedTime >= Time::physicsStep) {
        Time::_unsteppedTime -= Time::physicsStep;
        Physics::BeginStep();
        Time::_isInPhysicsStep = true;
        Time::_physicsNow += Time::physicsStep;
        Lifecycle::RunEachPhysicsStep();
        Guarded("physics", [] { Physics::Step(Time::physicsStep); });
        Routines::ResumeAfterPhysicsStep();
        Time::_isInPhysicsStep = false;
    }
}

bool World::StepFor(double seconds, const std::function<bool()>& isDone) {
    // Half a frame less, so that rounding can't add one: 1.5 s at 1/60 s a frame end at 1.4917 s,
    // the 90th frame begins at 1.4833 s, and a 91st would begin at 1.5 s, which is too late.
    const double end = Time::GetRealNow() + seconds - HeadlessPace::frame / 2;
    while (Time::GetRealNow() < end) {
        if (isDone && isDone()) {
            return true;
        }
        Step(HeadlessPace::frame);
    }
    // Asked once more, as the last frame may have done it; without a condition the result is
    // false.
    return isDone && isDone();
}

// --- The application ---

static void HandleWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        return World::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN:
        return World::SetPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        return World::SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
        return World::SetFocused(false);
    default:
        return;
    }
}

bool World::PollWindow() {
    SDL_Event event;
    while (Window::TakeEvent(event)) {
        const bool isClosed = event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE;
        if (isClosed || event.type == SDL_QUIT) { // which comes only with the last window, and others are hidden
            return false;
        }
        Input::Feed(event);
        if (event.type == SDL_WINDOWEVENT) {
            HandleWindowEvent(event.window);
        }
    }
    return !EndSignals::HaveCome();
}

void World::SetPaused(bool paused) {
    if (isPaused == paused) {
        return;
    }
    isPaused = paused;
    Lifecycle::SendToAll("WhenPaused", &Callbacks::WhenPaused, paused);
    Guarded("a listener of the game's pauses", [paused] { OnPaused.Raise(paused); });
    if (paused) {
        StoredSettings::Save();
    }
}

void World::SetFocused(bool focused) {
    Lifecycle::SendToAll("WhenFocused", &Callbacks::WhenFocused, focused);
    Guarded("a listener of the window's focus", [focused] { OnFocused.Raise(focused); });
}

void World::Quit() {
    if (isQuitting) {
        return;
    }
    // The pause is announced while IsQuitting is still false, and skipped if the game is paused
    // already. The save at the end also keeps what listeners change while the game quits.
    SetPaused(true);
    isQuitting = true;
    Lifecycle::SendToAll("WhenQuitting", &Callbacks::WhenQuitting);
    Guarded("a listener of the game's end", [] { OnQuitting.Raise(); });
    StoredSettings::Save();
}

bool World::IsQuitting() { return isQuitting; }

// Scenes go first, while the systems that their objects may use still hold their state. The flags
// are reset directly, so nobody is told of a resumed game.
void World::Clear() {
    Scenes::Clear();
    Input::Clear();
    EventSystem::Clear();
    Physics::Clear();
    Lifecycle::Clear();
    MovedObjects::Clear();
    Routines::Clear();
    Tweens::Clear();
    MainThread::ForgetPosted();
    AudioOutput::Clear();
    isQuitting = false;
    isPaused = false;
    Time::Reset();
}

} // namespace engine
