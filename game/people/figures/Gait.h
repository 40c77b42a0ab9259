#pragma once
// Gait: how people walk and run. What touches the ground goes back evenly, so that feet stand still under a body that
// moves at GetSpeed.

#include "game/people/figures/Poser.h"

namespace people {

struct Gait {
    float stride;         // metres for two steps, of a leg of 0.9 m
    float period;         // seconds for two steps
    float stance = 0.61f; // share of the time that a foot stands
    float lift = 0.05f;   // metres that a foot is raised
    float heel = 17;      // degrees at which the heel lands
    float toe = 42;       // degrees at which the toes leave
    float rise = 0.62f;   // share of what the legs allow that the hips rise over them while walking
    float bob = 0.0f;     // metres that the body goes up and down while running
    float lean = 3;       // degrees
    float swing = 22;     // degrees of the arms
    float elbow = 16;     // degrees
    float crouch = 0.0f;  // metres
    bool isRun = false;

    float GetStride(const Body& body) const { return stride * body.legs * body.step; }
    float GetSpeed(const Body& body) const { return GetStride(body) / period; } // metres a second
};

inline constexpr Gait walking{.stride = 1.28f, .period = 1.02f};
inline constexpr Gait running{.stride = 2.5f,
                              .period = 0.70f,
                              .stance = 0.36f,
                              .lift = 0.20f,
                              .heel = 6,
                              .toe = 45,
                              .bob = 0.03f,
                              .lean = 11,
                              .swing = 34,
                              .elbow = 84,
                              .crouch = 0.02f,
                              .isRun = true};

// The phase is a share of two steps; the left heel lands at 0. A figure that carries something keeps the right arm
// still.
void PoseGait(Poser& poser, const Gait& gait, float phase, bool isCarrying = false);

} // namespace people
