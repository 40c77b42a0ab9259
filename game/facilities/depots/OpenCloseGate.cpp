#include "game/facilities/depots/OpenCloseGate.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/logging/GameDebug.h"

#include <utility>

using namespace engine;

namespace facilities {

COMPONENT_CODE(OpenCloseGateAnim)
COMPONENT_CODE(OpenCloseGateController)

void OpenCloseGateAnim::EachFrame() {
    constexpr float opensBelow = 20.0f, closesAbove = 21.0f; // metres
    if (!_vehicle || !_checkPoint) {
        return;
    }
    const float distance = Distance(_vehicle->GetPosition(), _checkPoint->GetPosition());
    if (distance < opensBelow && _gateOpenState == GateOpenState::Close) {
        Open();
    } else if (distance > closesAbove) {
        _gateOpenState = GateOpenState::Close;
    }
    Move();
}

void OpenCloseGateAnim::Open() {
    _gateOpenState = GateOpenState::Open;
    if (std::exchange(_isFirstTimeOpen, false)) {
        OnOpened.Raise();
    }
}

void OpenCloseGateAnim::Move() {
    const float goal = _gateOpenState == GateOpenState::Open ? 1.0f : 0.0f;
    if (_openness == goal) {
        return;
    }
    _openness = MoveTowards(_openness, goal, Time::GetDelta() / std::max(speed, 0.01f));
    const float share = SmoothStep(0, 1, _openness);
    for (const FactoryGateData& part : factoryGateDatas) {
        if (!part.gateTransform) {
            continue;
        }
        if (_factoryGateType == FactoryGateType::Gate) {
            part.gateTransform->SetLocalPosition(Lerp(part.closePosition, part.openPosition, share));
        } else { // by the angles, so that they say which way round it goes
            part.gateTransform->SetLocalRotation(Quaternion::Euler(Lerp(part.closeRotation, part.openRotation, share)));
        }
    }
}

void OpenCloseGateController::Init(Ref<SceneObject> target) {
    openCloseAnimations.clear();
    if (!_container) {
        foundation::GameDebug::LogWarning(
            "[OpenCloseGateController/Init]: _container is not assigned - no gates on this terrain.", this);
        return;
    }
    openCloseAnimations = _container->GetComponentsInChildren<OpenCloseGateAnim>(true);
    for (const Ref<OpenCloseGateAnim>& gate : openCloseAnimations) {
        gate->Initialize(target);
    }
}

} // namespace facilities
