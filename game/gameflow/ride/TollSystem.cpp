#include "game/gameflow/ride/TollSystem.h"

#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/ui/messages/Toast.h"
#include "game/world/roads/RoadSetData.h"

using namespace engine;
using facilities::TollController;

namespace gameflow {

COMPONENT_CODE(TollSystem)

void TollSystem::Bind() {
    GetRide().OnRideBootServices.Add(this, &TollSystem::HandleBusReady);
    if (_tollMenu) {
        GetRide().screen->Add(RidePanel::Toll, *_tollMenu);
        GetRide().screen->Add(RidePanel::Weighing, *_weightTollController->weightTollMenu);
    }
}

void TollSystem::Unbind() { GetRide().OnRideBootServices.Remove(this, &TollSystem::HandleBusReady); }

void TollSystem::HandleBusReady() {
    if (!_tollMenu) {
        return;
    }
    _weightTollController->OnPaid.Add(this, &TollSystem::HandlePaid);
    _weightTollController->OnPutAside.Add(this, [this](facilities::StopMarker& bridge) {
        GetRide().screen->foldedOffer->Fold("<sprite name=Ticket> Weighing", bridge);
    });
    _weightTollController->OnReapearingForWeightCheck.Add(
        this, [] { ui::ShowToast("Your bus has its certificate for this ride."); });
    Open(GetRide().assets->GetFirstTerrain()->GetObject());
}

// No time passes while the driver reads what it costs.
void TollSystem::Tick() {
    const bool isReading = _tollMenu && (_tollMenu->IsOpen() || _weightTollController->weightTollMenu->IsOpen());
    isReading ? GetRide().clock->BeginClockHold(ClockHold::Toll, 0.0f) : GetRide().clock->EndClockHold(ClockHold::Toll);
}

void TollSystem::Keep(CheckPointSaveDataItem& left) const {
    const RoadCharges& charges = GetRide()._gameData->roadCharges;
    left.moneySpentedInToll = charges.toll;
    left.moneySpentedInWeightCheck = charges.weightCheck;
    left.isTollPaid = charges.isTollPaid;
}

void TollSystem::Resume(const CheckPointSaveDataItem& left) {
    GetRide()._gameData->roadCharges = {left.moneySpentedInToll, left.moneySpentedInWeightCheck, left.isTollPaid};
    _tollMenu->amountSpentedInToll = left.moneySpentedInToll;
    _weightTollController->Resume(static_cast<float>(left.moneySpentedInWeightCheck));
    if (left.isTollPaid && !_tollControllers.empty()) {
        _tollControllers.front()->Resume();
    }
}

// The first tile comes before the bus.
void TollSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    if (_tollMenu && GetRide().bus->TruckTransform) {
        Open(roads.GetObject());
    }
}

void TollSystem::Open(SceneObject& tile) {
    _weightTollController->Initialize(tile, GetRide().bus->GetVehicleController());
    const auto reference = tile.GetComponent<facilities::TollReference>();
    if (!reference) {
        return;
    }
    reference->Initialize();
    for (const Ref<TollController>& plaza : reference->GetTollControllers()) {
        plaza->Initialize(GetRide().bus->TruckTransform, _tollMenu);
        plaza->OnPayed.Add(this, &TollSystem::HandlePaid);
        plaza->OnPassed.Add(this, &TollSystem::HandlePaid);
        _tollControllers.push_back(plaza);
    }
}

std::vector<Ref<TollController>> TollSystem::GetTollControllers() const {
    std::vector<Ref<TollController>> there;
    std::ranges::copy_if(_tollControllers, std::back_inserter(there), [](const auto& plaza) { return bool(plaza); });
    return there;
}

void TollSystem::HandlePaid() {
    RoadCharges& charges = GetRide()._gameData->roadCharges;
    charges.toll = _tollMenu->amountSpentedInToll;
    charges.weightCheck = static_cast<int>(_weightTollController->GetWeightTollPayments());
    charges.isTollPaid = std::ranges::any_of(GetTollControllers(), &TollController::IsPayed);
    GetRide().checkPoints->GetSerializer()->KeepNow();
}

} // namespace gameflow
