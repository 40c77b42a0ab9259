#pragma once
// Time: the clocks of the game. All stand still within a frame.
//
// Scaled time follows the time scale (0 holds the world, 100 skips through it) and drives physics, waits and tweens.
// Unscaled time goes on while the world is held. Both advance by at most 0.15 s a frame, so that a hiccup doesn't throw
// the bus off the road; real time does not. The wall clock is in DateTime.h.

#include <cstdint>

namespace engine {

class Time {
public:
    static constexpr float physicsStep = 0.02f;  // seconds
    static constexpr float longestFrame = 0.15f; // seconds

    static float GetDelta() { return _delta; }
    static float GetUnscaledDelta() { return _unscaledDelta; }

    // Seconds since the game started.
    static double GetNow() { return _now; }
    static double GetUnscaledNow() { return _unscaledNow; }
    static double GetRealNow();

    // Scaled time at the physics step that is being made.
    static double GetPhysicsNow() { return _physicsNow; }
    static float GetScale() { return _scale; }
    static void SetScale(float scale); // 0..100
    static std::int64_t GetFrameCount() { return _frameCount; }
    static bool IsInPhysicsStep() { return _isInPhysicsStep; }
    // How far the frame has gone beyond the last physics step, 0..1 of a step: what is drawn glides by it.
    static float GetPhysicsStepShare() { return static_cast<float>(_unsteppedTime / physicsStep); }

    // Without a player the real clock follows the frames, so that tests say what happened when.
    static void UseRealClock(bool use);

private:
    friend class World;

    static void BeginFrame(double seconds);
    static void Reset();

    static inline float _delta = 0.0f;
    static inline float _unscaledDelta = 0.0f;
    static inline double _now = 0.0;
    static inline double _unscaledNow = 0.0;
    static inline double _physicsNow = 0.0;
    static inline double _unsteppedTime = 0.0; // scaled seconds that no physics step has covered yet
    static inline float _scale = 1.0f;
    static inline std::int64_t _frameCount = 0;
    static inline bool _isInPhysicsStep = false;
};

} // namespace engine
