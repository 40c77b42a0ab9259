/*
 * Sends a figure round a ring of markers in one endless routine that moves him a step each frame
 * and sets the animator's switches to match. AnimatePedestrian decides when he walks and when he
 * pauses, StepTowards does the moving.
 */
#include "game/people/figures/PedestrianAIController.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Routine.h"
#include "game/people/figures/Figures.h"

namespace people {

using engine::Vector3;

COMPONENT_CODE(PedestrianAIController)

void PedestrianAIController::WhenStarted() {
    // With no markers the routine would index an empty list and take a remainder by zero.
    if (!waypoints.empty()) {
        StartRoutine(AnimatePedestrian());
    }
}

engine::Routine PedestrianAIController::AnimatePedestrian() {
    constexpr float near = 0.5f; // metres at which he is there
    GPUAnimator& animator = *GetComponent<GPUAnimator>();
    for (;; _currentWaypointIndex = (_currentWaypointIndex + 1) % waypoints.size()) {
        // Hands over a frame in each round: with markers closer than `near` that ask for no pause,
        // the loop would otherwise spin without end.
        co_await engine::NextFrame();
        const WaypointForPedestrian& marker = waypoints[_currentWaypointIndex];
        animator.SetFloat(animations::locomotion, 1.0f);
        while (Distance(GetObject().GetLocalPosition(), marker.place) > near) {
            StepTowards(marker.place);
            co_await engine::NextFrame();
        }
        if (marker.animationType == PedestrianAnimationType::None) {
            continue;
        }
        animator.SetFloat(animations::locomotion, 0.0f);
        const bool isWork = marker.animationType == PedestrianAnimationType::DoingAction;
        animator.SetBool(animations::custom, isWork);
        animator.SetBool(work, isWork);
        co_await engine::Seconds(isWork ? workSeconds : idleSeconds);
        animator.SetBool(work, false);
    }
}

void PedestrianAIController::StepTowards(Vector3 place) {
    constexpr float turning = 2.0f; // shares of the way round, a second
    engine::SceneObject& self = GetObject();
    const Vector3 here = self.GetLocalPosition();
    const float delta = engine::Time::GetDelta();
    // The caller comes here only from more than 0.5 m away, so `place - here` has a direction. At
    // 0.05 s a frame he turns a tenth of what is left; from 0.5 s on, the clamp holds the share at
    // 1.
    self.SetLocalPose(engine::MoveTowards(here, place, speed * delta),
                      Slerp(self.GetLocalRotation(), engine::Quaternion::LookRotation(place - here),
                            engine::Clamp01(turning * delta)));
}

} // namespace people
