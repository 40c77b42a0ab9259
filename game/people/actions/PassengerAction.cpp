#include "game/people/actions/PassengerAction.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/figures/Figures.h"
#include "game/people/passengers/Movers.h"

#include <map>

namespace people {

using engine::Ref;
using foundation::GameDebug;

COMPONENT_CODE(PassengerAction)

void PassengerAction::Initialize(foundation::AIContext& context) {
    _movement = context.TryGet<MovementModule>();
    _agent = context.TryGet<CommonPassengerAgent>();
    _playerAgent = context.TryGet<PlayerPassengerAgent>();
    _npc = context.TryGet<NPCBaseElement>();
    _queue = context.TryGet<QueueElement>();
    _animation = context.TryGet<AIAnimationElement>();
    _walker = context.GetSelf().GetComponent<TripWalker>();
    const std::string start = context.GetSelf().GetName() + " Doesn't Have ";
    GameDebug::Assert(static_cast<bool>(_movement), start + "MovementModule");
    GameDebug::Assert(_agent || context.TryGet<NPCAdvancedElement>(), start + "CommonPassengerAgent");
    GameDebug::Assert(static_cast<bool>(_npc), start + "NPCBaseElement");
}

Ref<BusDoor> PassengerAction::FindDoor() const {
    return _agent && _agent->bus ? _agent->bus->TryGetBusDoor() : nullptr;
}

Ref<BusWays> PassengerAction::FindWays() const {
    return _walker && _agent->bus ? _agent->bus->GetBusTransform().GetComponent<BusWays>() : nullptr;
}

void PassengerAction::StaySeated() {
    if (_agent->GetSeat() && _animation && _animation->GetAnimator()) {
        _animation->GetAnimator()->SetBool(_agent->sittingRow->isSleeper ? animations::lie : animations::sit, true);
    }
}

void PassengerAction::GetUp() {
    if (_animation && _animation->GetAnimator()) {
        _animation->GetAnimator()->SetBool(animations::sit, false);
        _animation->GetAnimator()->SetBool(animations::lie, false);
    }
}

engine::Vector3 PassengerAction::GetSeatInBus() const {
    return _agent->bus->GetBusTransform().InverseTransformPoint(_agent->GetSeat()->point->GetPosition());
}

Ref<foundation::UtilityActionDefinition> FindActionDefinition(std::string_view actionId) {
    static std::map<std::string, Ref<foundation::UtilityActionDefinition>, std::less<>> definitions;
    const auto found = definitions.find(actionId);
    if (found != definitions.end()) {
        return found->second;
    }
    auto& definition = engine::CreateAsset<foundation::UtilityActionDefinition>(std::string(actionId));
    definition.actionId = actionId;
    return definitions[std::string(actionId)] = &definition;
}

} // namespace people
