#pragma once
// PedestrianAIController: walks somebody from marker to marker, and then again from the first, where there are no
// footpaths: life in the background. He gives way to nobody.

#include "engine/scene/Component.h"
#include "game/people/crowd/GPUAnimator.h"

namespace people {

// What he does at a marker: walks on, stands there for a while, or does his work once.
GAME_ENUM(PedestrianAnimationType, int, None, Idle, DoingAction)

struct WaypointForPedestrian {
    engine::Vector3 place; // in the frame of his parent
    PedestrianAnimationType animationType = PedestrianAnimationType::None;
    RECORD(WaypointForPedestrian, place, animationType)
};

class PedestrianAIController : public engine::Component {
    COMPONENT(PedestrianAIController, Component)

public:
    using RequiredComponents = engine::ComponentList<GPUAnimator>;

    std::vector<WaypointForPedestrian> waypoints; // none: he stays where he is
    float speed = 1.0f;                           // metres a second
    int work = 0;                                 // a switch of the animator, see Figures.h
    float idleSeconds = 9.0f;
    float workSeconds = 12.0f;
    FIELDS(waypoints, speed, work, idleSeconds, workSeconds)

private:
    void WhenStarted();
    engine::Routine AnimatePedestrian();
    void StepTowards(engine::Vector3 place);

    std::size_t _currentWaypointIndex = 0;
};

} // namespace people
