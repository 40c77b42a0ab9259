#pragma once
// World: steps the game, frame by frame, with or without a window.
//
// A frame, in this order: what other threads posted and finished loads; WhenStarted; physics steps of exactly 0.02 s,
// none or more; input and pointer events; WhenStarted of new objects; EachFrame by execution order; tweens; routines,
// then tasks; EachLateFrame; virtual cameras; interface layout; drawing; routines that wait for the frame's end;
// destruction.

#include "engine/core/Event.h"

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

    // Passes what happened at the window since the last frame on to the player's devices and to the game, and waits
    // while the window is hidden: nobody plays then. False when the player closed it or the system ends the game.
    static bool PollWindow();

private:
    // In a still, bodies stand where the last frame has shown them to its cameras.
    static const Token _stillsGlide[2];

    static void MakePhysicsSteps();
};

} // namespace engine
