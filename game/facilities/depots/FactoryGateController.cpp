#include "game/facilities/depots/FactoryGateController.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(TriggerChecker)
COMPONENT_CODE(FactoryGateController)

void TriggerChecker::Initialize(Ref<SceneObject> target) {
    _target = target;
    StopRoutine(_checking);
    _checking = StartRoutine(Check());
}

Routine TriggerChecker::Check() {
    for (;;) {
        co_await Seconds(1);
        const bool isNear = _target && Distance(GetObject().GetPosition(), _target->GetPosition()) < _radius;
        if (_target && isNear != isInside) {
            isInside = isNear;
            (isNear ? OnEnter : OnExit).Raise();
        }
    }
}

void FactoryGateController::Initialize(Ref<SceneObject> vehicle) {
    for (std::size_t i = 0; i < factoryGates.size(); ++i) {
        const Ref<TriggerChecker>& checker = factoryGates[i].triggerChecker;
        if (!checker) {
            continue;
        }
        const bool movesAll = i == 0 && !hasEntryAndExitGates;
        const auto move = [this, i, movesAll](bool toOpen) { movesAll ? MoveAll(toOpen) : MoveGroup(i, toOpen); };
        checker->OnEnter.Add(this, [move] { move(true); });
        checker->OnExit.Add(this, [move] { move(false); });
        checker->Initialize(vehicle);
    }
}

void FactoryGateController::MoveAll(bool toOpen) {
    for (std::size_t i = 0; i < factoryGates.size(); ++i) {
        MoveGroup(i, toOpen);
    }
}

void FactoryGateController::MoveGroup(std::size_t group, bool toOpen) {
    for (const GateItem& gate : factoryGates[group].gateItems) {
        if (gate.factoryGate) {
            RoutineRef& running = _runningAnimations[gate.factoryGate];
            StopRoutine(running);
            running = StartRoutine(Turn(gate, toOpen));
        }
    }
}

Routine FactoryGateController::Turn(GateItem gate, bool toOpen) {
    co_await Seconds(gateAnimationDelay);
    const Quaternion from = gate.factoryGate->GetLocalRotation();
    const Quaternion to = Quaternion::Euler(toOpen ? gate.openedRotation : gate.closedRotation);
    for (float t = 0.0f; t < 1.0f && gate.factoryGate;) {
        t = gateAnimationCoroutine > 0.0f ? std::min(t + Time::GetDelta() / gateAnimationCoroutine, 1.0f) : 1.0f;
        gate.factoryGate->SetLocalRotation(Slerp(from, to, SmoothStep(0, 1, t)));
        co_await NextFrame();
    }
}

} // namespace facilities
