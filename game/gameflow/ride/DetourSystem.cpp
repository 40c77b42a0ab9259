#include "game/gameflow/ride/DetourSystem.h"

#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RoundMap.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/TerrainRoot.h"

#include <utility>

using engine::Ref;

namespace gameflow {

COMPONENT_CODE(DetourSystem)

void DetourSystem::Bind() {
    GetRide().OnGameStateChanged.Add(this, &DetourSystem::HandleStateChanged);
    GetRide().gps->OnChoosingPlace.Add(this, &DetourSystem::ChoosePlace);
    GetRide().rest->OnBreakEnded.Add(this, &DetourSystem::HandleBreakEnded);
    if (_reRouteUI) {
        _reRouteUI->OnReRoute.Add(this, [this](facilities::ReRouteType way) { _questions.Answer(way); });
        _reRouteUI->OnCancel.Add(this, [this] { _questions.CallOff(); });
        _questions.AddToScreen();
    }
    if (GetRide().stations) {
        BindStations();
    }
}

void DetourSystem::BindStations() {
    facilities::PetrolBunkController& stations = *GetRide().stations;
    stations.OnReachedPetrolBunk.Add(this, &DetourSystem::HandlePumpReached);
    stations.OnServing.Add(this, [this](bool isServed) { _pump.SetServed(isServed); });
    stations.OnRefuelled.Add(this, [this] { _pump.KeepFuel(); });
    stations.OnPutAside.Add(this, [this](facilities::StopMarker& pump) {
        GetRide().screen->foldedOffer->Fold("<sprite name=Fuel> Fuel", pump);
    });
}

void DetourSystem::Unbind() {
    GetRide().OnGameStateChanged.Remove(this, &DetourSystem::HandleStateChanged);
    GetRide().gps->OnChoosingPlace.Remove(this, &DetourSystem::ChoosePlace);
    GetRide().rest->OnBreakEnded.Remove(this, &DetourSystem::HandleBreakEnded);
}

void DetourSystem::WatchBus() {
    const auto fuel = GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>();
    fuel->WhenLow(this, &DetourSystem::HandleLowFuel);
    const Ref<vehicle::HUDController> hud = GetRide().hudController;
    const auto seekFuel = [this] { _questions.Seek(DetourType::FuelStation); };
    hud->GetComponentInChildren<vehicle::RoundMap>(true)->button->OnClicked.Add(this, seekFuel);
    hud->OnFuelClicked.Add(this, seekFuel);
    hud->OnWashClicked.Add(this, [this] { _questions.Seek(DetourType::Wash); });
    const bool isQuickJob = GetRide()._gameData->jobType == jobs::JobType::Quick;
    GetRide().stations->InitializeFuelChecker(fuel, RideWallet::Get(), isQuickJob);
}

void DetourSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    if (GetRide().stations) {
        GetRide().stations->AddPetrolPunkItems(roads.GetObject());
    }
}

void DetourSystem::TileGone(world::AssignedTerrainInfo& /*info*/, world::TerrainRoot& root) {
    if (GetRide().stations) {
        GetRide().stations->RemovePetrolPunkItems(root.GetObject());
    }
}

void DetourSystem::HandleStateChanged(GameState /*previous*/, GameState current) {
    if (current == GameState::RideCompleted) {
        _questions.WithdrawAll();
    }
}

void DetourSystem::Tick() {
    _pump.TakeLatePress();
    TakeUpWay();
    _questions.AskNext();
    _way.Follow();
    _toRestStop.Follow();
    _way.Show();
}

void DetourSystem::HandlePumpReached(facilities::PetrolBunkItem& pump) {
    _pump.Arrive(pump);
    _reRouteUI->Close();
    Arrive(DetourType::FuelStation);
}

void DetourSystem::Arrive(DetourType detour) {
    _questions.Withdraw(detour);
    _way.Arrive(detour);
}

void DetourSystem::PutBusBack() {
    if (_goal.PutBusBack()) {
        _toRestStop.Plan(); // perhaps he wanted fuel next, and was led there
    }
}

// --- After the ride was left ---

void DetourSystem::Keep(CheckPointSaveDataItem& left) const {
    left.soFar.fuelCost = GetRide().stations->GetMoneySpentedInFuel();
    left.soFar.detour = _leftDetour != DetourType::None ? _leftDetour
                        : _goal.IsStation()             ? _goal.GetKind()
                                                        : _way.GetNext();
    left.soFar.isBreakPlanned = _hadPlannedBreak || GetRide().rest->IsBreakPlanned();
    left.soFar.offers = _questions.ListOpen();
}

void DetourSystem::Resume(const CheckPointSaveDataItem& left) {
    GetRide().stations->Resume(left.soFar.fuelCost);
    _leftDetour = left.soFar.detour;
    _hadPlannedBreak = left.soFar.isBreakPlanned;
    _offers.SetAll(left.soFar.offers);
}

void DetourSystem::TakeUpWay() {
    if (!_questions.CanChooseWay()) {
        return;
    }
    if (std::exchange(_hadPlannedBreak, false) &&
        (GetRide().destination->GetNeedToVisitRestStop() || GetRide().rest->IsBusAtOne() || CanPlanBreak())) {
        _toRestStop.Plan();
    }
    if (const DetourType station = std::exchange(_leftDetour, DetourType::None); station != DetourType::None) {
        _offers.Drop(station);
        BeginDetour(station);
    }
}

} // namespace gameflow
