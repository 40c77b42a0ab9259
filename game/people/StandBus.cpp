#include "game/people/StandBus.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

namespace people {

using vehicle::BusState;

COMPONENT_CODE(StandBus)

void StandBus::SetDoorOpen(bool open) {
    if (open) {
        AddBusState(BusState::DoorOpened);
    } else {
        RemoveBusState(BusState::DoorOpened);
    }
}

engine::Ref<SittingRow> StandBus::TryGetRandomSittingPoint() {
    std::vector<engine::Ref<SittingRow>> rows = GetObject().GetComponentsInChildren<SittingRow>();
    std::erase_if(rows, [](const engine::Ref<SittingRow>& row) { return !row->IsAvailable(); });
    const int count = static_cast<int>(rows.size());
    return count > 0 ? rows[static_cast<std::size_t>(engine::Random::Shared().Range(0, count))] : nullptr;
}

void StandBus::EachFrame() {
    constexpr float seconds = 1.3f;
    const float target = HasState(BusState::DoorOpened) ? 1.0f : 0.0f;
    _opening = engine::MoveTowards(_opening, target, engine::Time::GetDelta() / seconds);
    const float angle = 82 * engine::SmoothStep(0, 1, _opening);
    TurnLeaf("Body/Front Door/Leaf 1", angle);
    TurnLeaf("Body/Front Door/Leaf 2", 180 - angle);
}

void StandBus::TurnLeaf(const char* path, float degrees) {
    if (engine::SceneObject* leaf = GetObject().FindChild(path)) {
        leaf->SetLocalRotation(engine::Quaternion::Euler(0, degrees, 0));
    }
}

} // namespace people
