#include "game/gameflow/ride/PumpVisit.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DetourOffers.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideKeys.h"

#include <algorithm>
#include <utility>

using namespace engine;
using facilities::PetrolBunkItem;

namespace gameflow {

void PumpVisit::Expect(DetourType station) {
    if (station == DetourType::FuelStation) {
        GetRide().stations->ExpectBus();
        _knowsMechanic = false;
    } else if (station == DetourType::Wash) {
        GetRide().stations->ExpectBusAtWash();
    }
}

// --- Which one ---

// A bus that is lent he gives back as it is.
bool PumpVisit::IsOwnBusDirty() const {
    constexpr float dusty = 0.26f; // share, from which a wash calls it that
    const auto dirt = GetRide().bus->TruckTransform->GetComponent<garage::VehicleDirt>();
    return dirt && dirt->GetVisibility() > dusty && !GetRide()._gameData->vehicleSpawnData.uniqueID.empty();
}

bool PumpVisit::IsOwnBusWorn() const {
    constexpr float sound = 0.6f; // share of its points
    const auto tracker = GetRide().bus->TruckTransform->GetComponent<garage::BusConditionTracker>();
    return tracker && tracker->HasSaveEntry() && tracker->GetCondition() < sound * tracker->GetCapacity();
}

static Vector3 GetPlace(const Ref<PetrolBunkItem>& pump) { return pump->stopMarker->GetObject().GetPosition(); }

Vector3 PumpVisit::FindUseful(Vector3 nearest) {
    constexpr float wholeStation = 60.0f, fromMechanic = 60.0f; // metres
    const bool wantsWash = _offers.Has(DetourType::Wash);
    const bool isWorn = !wantsWash && IsOwnBusWorn();
    if (!isWorn && !wantsWash && !IsOwnBusDirty()) {
        return nearest;
    }
    const float farthest = GetRide().gps->MeasureWay(nearest) + wholeStation;
    const facilities::PetrolBunkController& stations = *GetRide().stations;
    const std::vector<Ref<PetrolBunkItem>>& pumps = stations.GetPetrolBunkItems();
    const auto found = std::ranges::find_if(pumps, [&](const Ref<PetrolBunkItem>& pump) {
        const bool isUseful = isWorn ? stations.IsBehindWorkshop(*pump) : stations.IsBeforeWash(*pump);
        return isUseful && GetRide().gps->MeasureWay(GetPlace(pump)) < farthest;
    });
    if (found == pumps.end()) {
        return nearest;
    }
    const Vector3 place = GetPlace(*found);
    if (isWorn && GetRide().gps->MeasureWay(place) > fromMechanic && !std::exchange(_knowsMechanic, true)) {
        ui::ShowToast("Your bus is worn. The mechanic is on the way, right before the pump.");
    }
    return place;
}

// --- There ---

void PumpVisit::Arrive(const PetrolBunkItem& pump) {
    _isWashNext = IsOwnBusDirty() && GetRide().stations->IsBeforeWash(pump);
}

void PumpVisit::SetServed(bool isServed) {
    GetRide().attention->Set(Distraction::Pump, isServed);
    if (!isServed) {
        Leave();
    } else if (HasLentBusEnough()) {
        GetRide().stations->_petrolBunkUI->TellEnough();
    }
}

// What is left in its tank he would only give away.
bool PumpVisit::HasLentBusEnough() const {
    constexpr float spare = 1.3f; // hills take more, and so does a driver in a hurry
    const SpawnData& bus = GetRide()._gameData->vehicleSpawnData;
    Ref<garage::VehicleSO> model;
    if (!bus.uniqueID.empty() || !bus.truckBuildSaveData ||
        !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus.truckBuildSaveData->truckID, model)) {
        return false;
    }
    const float left = (1.0f - GetRide().gps->way->GetProgress()) * GetRide().route->GetDistance(); // metres
    const float share = GetRide().bus->TruckTransform->GetComponent<FuelTank>()->GetShare();
    return share * model->fuel.fuelRangeKM * 1000.0f > spare * left;
}

// What told of little fuel, and had to wait meanwhile, is no longer true once he has some.
void PumpVisit::Leave() {
    if (std::exchange(_hasFilled, false)) {
        _filledAt = Time::GetRealNow();
    }
    if (std::exchange(_isWashNext, false)) {
        ui::ShowToast("Your bus needs a wash. It is right ahead.");
    }
    if (!GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>()->IsRefuelingNeeded()) {
        _offers.Drop(DetourType::FuelStation);
        ui::GamePlayNotification::OnGamePlayNotification.Raise({}, false);
    }
}

// Stores paid fuel at once: a player who then gives up his ride keeps it.
void PumpVisit::KeepFuel() {
    _hasFilled = true;
    _offers.Drop(DetourType::FuelStation);
    const auto fuel = GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>();
    garage::GarageSaveData::SetNormalizedFuelPercent(GetRide()._gameData->vehicleSpawnData.uniqueID,
                                                     fuel->GetNormalizedFuelRemainingPercent());
    GetRide().checkPoints->GetSerializer()->KeepNow();
}

// Once the tank is full the screen closes by itself: whoever was about to close it means no other view.
void PumpVisit::TakeLatePress() const {
    constexpr double late = 1.5; // seconds
    if (Time::GetRealNow() - _filledAt < late && GetRide().attention->IsFree()) {
        Input::TakePress(*ui::GetPlan(ui::RideKey::Close).button);
    }
}

} // namespace gameflow
