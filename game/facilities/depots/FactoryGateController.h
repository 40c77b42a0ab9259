#pragma once
// FactoryGateController: gates in groups, at the ways into a yard and out of it. Each group turns open while a vehicle
// is near, as its TriggerChecker says.

#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "game/facilities/stops/DepotGateTriggerPoint.h"

#include <map>

namespace facilities {

// Looks once a second whether somebody is near.
class TriggerChecker : public engine::Component {
    COMPONENT(TriggerChecker, Component)

public:
    float _radius = 10.0f; // metres
    FIELDS(_radius)

    void Initialize(engine::Ref<engine::SceneObject> target);

    engine::Event<> OnEnter;
    engine::Event<> OnExit;

private:
    engine::Routine Check();

    engine::Ref<engine::SceneObject> _target;
    engine::RoutineRef _checking;
    bool isInside = false;
};

GAME_ENUM(EntranceType, int, Entrance, Exit)

struct FactoryGateDataItem {
    std::vector<GateItem> gateItems;
    EntranceType entranceType = EntranceType::Entrance;
    engine::Ref<TriggerChecker> triggerChecker;
    RECORD(FactoryGateDataItem, gateItems, entranceType, triggerChecker)
};

class FactoryGateController : public engine::Component {
    COMPONENT(FactoryGateController, Component)

public:
    bool hasEntryAndExitGates = false;   // else the first group's checker moves all gates
    float gateAnimationCoroutine = 5.0f; // seconds that a gate turns
    float gateAnimationDelay = 1.0f;     // seconds before that
    std::vector<FactoryGateDataItem> factoryGates;
    FIELDS(hasEntryAndExitGates, gateAnimationCoroutine, gateAnimationDelay, factoryGates)

    void Initialize(engine::Ref<engine::SceneObject> vehicle);

private:
    void MoveGroup(std::size_t group, bool toOpen);
    void MoveAll(bool toOpen);
    engine::Routine Turn(GateItem gate, bool toOpen);

    std::map<engine::Ref<engine::SceneObject>, engine::RoutineRef> _runningAnimations; // by gate
};

} // namespace facilities
