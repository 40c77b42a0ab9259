#pragma once
// DepotGateTriggerPoint: gates at the ends of a yard. They turn open for vehicles that come into its trigger, and close
// when the last one has left it.

#include "engine/core/Event.h"
#include "engine/maths/Quaternion.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Routine.h"

namespace facilities {

struct GateItem {
    engine::Ref<engine::SceneObject> factoryGate;
    engine::Vector3 closedRotation; // degrees, in its parent's space
    engine::Vector3 openedRotation;
    RECORD(GateItem, factoryGate, closedRotation, openedRotation)
};

class DepotGateTriggerPoint : public engine::Component {
    COMPONENT(DepotGateTriggerPoint, Component)

public:
    std::vector<GateItem> gates;
    float rotationSpeed = 2.0f; // turns a second
    float closesAfter = 0.0f;   // seconds, for whoever comes up behind the last one
    FIELDS(gates, rotationSpeed, closesAfter)

    engine::Event<engine::Collider&> OnEntered; // by each vehicle

    // Every bus stand gets booms at both of its ends from now on. Nobody can run into them.
    static void FitStands();

private:
    void WhenCreated();
    void WhenTriggerEntered(engine::Collider& other);
    void WhenTriggerLeft(engine::Collider& other);
    void StartGateRoutine(bool open);
    bool IsPlayerNext() const;
    engine::Routine RotateGates(bool open);

    std::vector<engine::Ref<engine::Collider>> colliders; // of the vehicles that are there
    std::vector<GateItem> activeGates;
    std::vector<engine::Quaternion> startRotations; // of the turn that goes on
    engine::RoutineRef gateRoutine;
};

} // namespace facilities
