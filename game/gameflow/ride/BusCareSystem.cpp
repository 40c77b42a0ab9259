#include "game/gameflow/ride/BusCareSystem.h"

#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/vehicle/hud/HUDController.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(BusCareSystem)

// --- Condition ---

void BusCareSystem::WatchBus() {
    const GameData& ride = *GetRide()._gameData;
    garage::BusConditionTracker& tracker = GetRide().bus->TruckTransform->AddComponent<garage::BusConditionTracker>();
    PlayerBusConditionTracker = &tracker;
    tracker.OnConditionChanged.Add(this, &BusCareSystem::HandleConditionChanged);
    tracker.OnCollisionHit.Add(this, &BusCareSystem::HandleHit);
    const auto& build = ride.vehicleSpawnData.truckBuildSaveData;
    tracker.Initialize(ride.vehicleSpawnData.uniqueID, build ? build->truckID : garage::VehicleID::None);
    if (!tracker.HasSaveEntry() && ride.quickJobStartCondition > 0.0f) {
        tracker.SetCondition(tracker.GetCapacity() * std::min(ride.quickJobStartCondition, 100.0f) / 100.0f);
    }
}

void BusCareSystem::HandleConditionChanged(float condition, float /*capacity*/) {
    if (GetRide().hudController) {
        GetRide().hudController->SetCondition(Clamp01(condition / 100.0f));
    }
}

void BusCareSystem::HandleHit() {
    if (GetRide().hudController) {
        GetRide().hudController->FlashCondition();
    }
}

} // namespace gameflow
