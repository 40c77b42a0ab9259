/*
 * Carries out what a villager has chosen to do: he walks to a place and, once there, has a need
 * relieved. StartAction leaves the choice of place to the SetOut of the derived class, then locks
 * the decision; UpdateAction waits for the arrival and unlocks it when the need is met. The
 * actions differ only in how SetOut finds the place.
 */
#include "game/devtools/square/VillagerActions.h"

#include "engine/maths/RandomPoints.h"
#include "game/foundation/grid/GridData.h"
#include "game/foundation/helpers/ExtensionMethods.h"

namespace devtools {

using namespace engine;
using namespace foundation;

COMPONENT_CODE(VillagerAction)
COMPONENT_CODE(Stroll)
COMPONENT_CODE(Errand)
COMPONENT_CODE(Chat)

void VillagerAction::Initialize(AIContext& context) {
    _villager = GetComponent<Villager>();
    _needs = context.TryGet<Needs>();
}

bool VillagerAction::StartAction(AIContext& context) {
    // Comes first, so that a refusal leaves the clothes and the lock as they were.
    if (!SetOut(context)) {
        return false;
    }
    _villager->SetClothes(clothes);
    context.CanSwitchAction = false; // nobody turns round on his way, or leaves his tea half-way
    return true;
}

void VillagerAction::UpdateAction(AIContext& context) {
    if (!_villager->HasArrived()) {
        return;
    }
    constexpr float relief = 0.25f; // a second
    // Without a need the action is over on arrival. Otherwise each frame relieves a little, 0.005
    // in a frame of 0.02 s, until Relieve returns true.
    if (need == Need::None || _needs->Relieve(need, relief * context.GetDeltaTime())) {
        context.CanSwitchAction = true;
        context.ResetDecisionTime();
    }
}

void VillagerAction::StopAction(AIContext&) { _villager->Stop(); }

bool Stroll::SetOut(AIContext&) {
    // The square lies around the origin: a size of 40 by 30 gives x from -20 to 20 and z from -15
    // to 15.
    const Vector2 half = squareSize * 0.5f;
    Random& random = Random::Shared();
    GetVillager().WalkTo({random.Range(-half.x, half.x), 0, random.Range(-half.y, half.y)}, 0.5f);
    return true;
}

bool Errand::SetOut(AIContext&) {
    if (places.empty()) {
        return false;
    }
    // Spreads people up to 1.6 m around the place, so that they don't all head for the same point.
    // The circle's y becomes the z of the ground.
    const Vector2 beside = InsideUnitCircle() * 1.6f;
    GetVillager().WalkTo(ExtensionMethods::GetRandomElement(places) + Vector3{beside.x, 0, beside.y}, 0.3f);
    return true;
}

bool Chat::SetOut(AIContext& context) {
    // He is a pedestrian on the grid himself, and would be his own nearest neighbour if his id
    // were not ignored.
    const NearestEntityQueryRequest request{.OriginWorldPosition = context.GetPosition(),
                                            .OriginGridPosition = GridData::WorldToGridPosition(context.GetPosition()),
                                            .RequiredTypeMask = GridEntityType::Pedestrian,
                                            .MaxRadius = 2,
                                            .IgnoreEntityId = GetObject().GetInstanceId()};
    NearestEntityQueryResult nearest;
    GridData::ScheduleNearestEntityQueries({&request, 1}, {&nearest, 1});
    if (!nearest.Found) {
        return false;
    }
    // The position is read once: he walks to where the other one is now and doesn't follow him.
    GetVillager().WalkTo(GridData::TryGetEntityById(nearest.EntityId)->GetWorldPosition(), 1.0f);
    return true;
}

} // namespace devtools
