#include "game/gameflow/ride/WashSystem.h"

#include "engine/vehicle/VehicleController.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/CommonPopup.h"

#include <algorithm>

using namespace engine;
using facilities::WashRigAnimator;
using garage::VehicleDirt;

namespace gameflow {

COMPONENT_CODE(WashSystem)

void WashSystem::Bind() {
    if (_washAreaUI && GetRide().stations) {
        GetRide().stations->OnReachedWashBay.Add(this, &WashSystem::HandleWashBayReached);
        _washAreaUI->OnWashed.Add(this, &WashSystem::HandleWashed);
        _washAreaUI->OnClosed.Add(this, &WashSystem::HandleClosed);
    }
}

void WashSystem::Unbind() {
    if (_washAreaUI && GetRide().stations) {
        GetRide().stations->OnReachedWashBay.Remove(this, &WashSystem::HandleWashBayReached);
    }
}

void WashSystem::Resume(const CheckPointSaveDataItem& /*left*/) {
    _resumedAt = GetRide().bus->TruckTransform->GetPosition();
}

// --- Into the bay and out of it ---

void WashSystem::HandleWashBayReached(WashRigAnimator& rig) {
    constexpr float bay = 15.0f; // metres
    if (GetRide().detours->GetCurrentDetour() == DetourType::Wash) {
        OnLedHere.Raise();
    }
    GetRide().detours->Arrive(DetourType::Wash);
    if (!GetRide().attention->IsFree()) {
        return FoldOffer(rig);
    }
    SceneObject& bus = *GetRide().bus->TruckTransform;
    const Ref<VehicleDirt> dirt = bus.GetComponent<VehicleDirt>();
    if (!dirt || dirt->IsClean()) {
        if (_resumedAt && Distance(*_resumedAt, bus.GetPosition()) < bay) {
            return; // he was washed before he left the game
        }
        ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeOkay("Info", "Your bus is already clean!",
                                                                                "Ok");
        return;
    }
    _washAreaUI->_washDuration = rig.GetDuration();
    if (!_washAreaUI->Open(GetRide()._gameData->vehicleSpawnData.uniqueID, RideWallet::Get(), bus)) {
        return;
    }
    _washBay = &rig;
    dirt->WashFadeSeconds = rig.GetDuration();
    // A low tank keeps the route to the pump.
    if (!bus.GetComponent<facilities::FuelChecker>()->IsRefuelingNeeded()) {
        GetRide().detours->EndDetour(DetourType::FuelStation);
    }
    _station.Enter(GetRide(), *_washBay->busPoint, Distraction::Wash);
    _washBay->SetMarkerVisible(false);
}

// From those across the road no way leads on.
bool WashSystem::DebugArriveAtNearestWashBay() {
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    std::vector<Ref<WashRigAnimator>> bays = GetRide().stations->GetWashBays();
    const Vector3 end = GetRide().destination->GetRouteEnd();
    std::erase_if(bays, [&](const Ref<WashRigAnimator>& rig) {
        return BusWay::Find(rig->busPoint->GetPosition(), end).length == infinity;
    });
    if (!bus || bays.empty()) {
        return false;
    }
    HandleWashBayReached(**std::ranges::min_element(bays, {}, [&](const Ref<WashRigAnimator>& rig) {
        return Distance(rig->busPoint->GetPosition(), bus->GetPosition());
    }));
    return true;
}

void WashSystem::HandleClosed() {
    if (!_washing) {
        if (_washBay && _washAreaUI->GetState() == facilities::CareState::Needed) {
            FoldOffer(*_washBay);
        }
        LeaveWashBay();
        return;
    }
    if (_washBay) {
        _washBay->End(); // he has seen enough of it
    }
    GetRide().bus->TruckTransform->GetComponent<VehicleDirt>()->EndWash();
    ui::ShowToast("Your bus is clean"); // also if he takes it in the middle
}

void WashSystem::FoldOffer(const WashRigAnimator& rig) {
    GetRide().screen->foldedOffer->Fold("<sprite name=Wash> Wash", *rig.stopMarker);
}

void WashSystem::LeaveWashBay() {
    if (!_station.IsTaken()) {
        return;
    }
    if (const Ref<WashRigAnimator> rig = std::exchange(_washBay, nullptr)) {
        rig->SetMarkerVisible(true);
    }
    _station.Leave(GetRide());
    SetWashEngineOff(false);
}

// --- The wash ---

void WashSystem::HandleWashed() {
    StartRoutine(PlayWashRig());
    GetRide().checkPoints->GetSerializer()->KeepNow();
}

Routine WashSystem::PlayWashRig() {
    _washing = true;
    const GameState before = GetRide().GetState();
    GetRide().SetState(GameState::CutScene);
    SetWashEngineOff(true);
    _washBay->FitTo(GetRide().bus->bounds.GetMax().y);
    _washBay->StartRoutine(_washBay->Play());
    co_await Until([this] { return !_washBay || !_washBay->IsPlaying(); }); // its tile may go, with the bus towed away
    GetRide().SetState(before);
    _washing = false;
    if (!_washAreaUI->IsOpen()) {
        LeaveWashBay();
    }
}

// One that the player had switched off stays off.
void WashSystem::SetWashEngineOff(bool isOff) {
    VehicleEngine& motor = GetRide().bus->GetVehicleController()->engine;
    if (isOff && motor.IsRunning()) {
        _washStoppedEngine = true;
        motor.Stop();
    } else if (!isOff && std::exchange(_washStoppedEngine, false) && !motor.IsRunning()) {
        motor.Start();
    }
}

} // namespace gameflow
