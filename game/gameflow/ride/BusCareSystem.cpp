#include "game/gameflow/ride/BusCareSystem.h"

#include "engine/core/Format.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/facilities/care/BusConditionEmergency.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/care/RepairBayItem.h"
#include "game/facilities/care/TowServiceUI.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/garage/condition/BusConditionEffects.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/damage/DamageHandler.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/vehicle/sounds/GameAudioVolume.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/TerrainRoot.h"

#include <algorithm>

using namespace engine;
using facilities::BusConditionAnalytics;
using facilities::RepairBayItem;
using facilities::StopMarker;
using facilities::TowChoice;
using foundation::CashFormatUtility;
using foundation::GameDebug;

namespace gameflow {

COMPONENT_CODE(BusCareSystem)

static garage::DamageHandler& GetDamage(const garage::BusConditionTracker& bus) {
    return *bus.GetComponent<garage::DamageHandler>();
}

static const garage::BusConditionConfigSO& GetRules() { return garage::BusConditionConfigSO::Get(); }

void BusCareSystem::Bind() {
    if (GetRide().hudController) {
        GetRide().hudController->OnTowClicked.Add(this, &BusCareSystem::RequestTowService);
    }
    if (_repairAreaUI) {
        _repairAreaUI->OnRepaired.Add(this, [this] { GetRide().checkPoints->GetSerializer()->KeepNow(); });
        _repairAreaUI->OnClosed.Add(this, &BusCareSystem::HandleRepairClosed);
    }
    if (_towServiceUI) {
        _towServiceUI->OnChosen.Add(this, &BusCareSystem::HandleTowChosen);
        _towServiceUI->OnClosed.Add(this, &BusCareSystem::HandleTowClosed);
    }
}

// --- Condition ---

void BusCareSystem::WatchBus() {
    const GameData& ride = *GetRide()._gameData;
    SceneObject& bus = *GetRide().bus->TruckTransform;
    garage::BusConditionTracker& tracker = bus.AddComponent<garage::BusConditionTracker>();
    PlayerBusConditionTracker = &tracker;
    tracker.OnConditionChanged.Add(this, &BusCareSystem::HandleConditionChanged);
    tracker.OnCollisionHit.Add(this, &BusCareSystem::HandleHit);
    const auto& build = ride.vehicleSpawnData.truckBuildSaveData;
    tracker.Initialize(ride.vehicleSpawnData.uniqueID, build ? build->truckID : garage::VehicleID::None);
    if (!tracker.HasSaveEntry()) {
        const float condition = ride.quickJobStartCondition > 0.0f ? ride.quickJobStartCondition / 100.0f : 1.0f;
        tracker.SetCondition(tracker.GetCapacity() * std::min(condition, 1.0f));
    }
    if (ride.IsTutorial()) {
        tracker.SpareBus(); // he has never driven one
    }
    bus.AddComponent<garage::BusConditionEffects>().Initialize();
    auto& emergency = bus.AddComponent<facilities::BusConditionEmergency>();
    emergency.OnHeld.Add(this, [this](bool isHeld) { GetRide().attention->Set(Distraction::Emergency, isHeld); });
    GetRide().OnRideBootComplete.Add(this, &BusCareSystem::HandleRideBegun);
    WatchDirt();
    WatchDamage();
    for (const Ref<RepairBayItem>& bay : GetWorkshops()) {
        bay->stopMarker->Initialize(GetRide().bus->GetVehicleController());
    }
}

// Nobody is asked behind the loading screen. Whoever goes on with a ride that he left in a workshop finds its offer.
void BusCareSystem::HandleRideBegun() {
    garage::BusConditionTracker& tracker = *PlayerBusConditionTracker;
    tracker.GetComponent<facilities::BusConditionEmergency>()->Initialize(tracker);
    for (const Ref<RepairBayItem>& bay : GetWorkshops()) {
        if (bay->stopMarker->IsBusThere() && NeedsRepair()) {
            FoldOffer(*bay->stopMarker);
        }
    }
}

void BusCareSystem::WatchDirt() {
    const GameData& ride = *GetRide()._gameData;
    garage::VehicleDirt& dirt = garage::VehicleDirt::Attach(
        *GetRide().bus->TruckTransform, ride.vehicleSpawnData.uniqueID, GetRide().route->GetKilometresPerMetre());
    if (!PlayerBusConditionTracker->HasSaveEntry()) {
        dirt.SetVisibility(ride.quickJobStartCleanliness > 0.0f ? 1.0f - ride.quickJobStartCleanliness / 100.0f : 0.0f);
    }
}

// Beginners may learn without leaving marks.
void BusCareSystem::WatchDamage() {
    constexpr int learning = 2; // levels
    garage::DamageHandler& damage =
        garage::DamageHandler::Attach(*GetRide().bus->TruckTransform, PlayerBusConditionTracker->GetUniqueID());
    if (career::PlayerData::Instance()->gameLevel > learning) {
        damage.Enable();
    }
}

// What is being washed is paid for.
void BusCareSystem::Keep(CheckPointSaveDataItem& left) const {
    const garage::BusConditionTracker& tracker = *PlayerBusConditionTracker;
    left.soFar.bus.condition = tracker.GetCondition() / tracker.GetCapacity();
    left.soFar.bus.dirt = GetRide().wash->IsWashing() ? 0.0f : tracker.GetComponent<garage::VehicleDirt>()->GetDust();
    left.soFar.bus.damages = GetDamage(tracker).GetDamages();
    GetDamage(tracker).Store();
}

// The player's own bus has a record of its own.
void BusCareSystem::Resume(const CheckPointSaveDataItem& left) {
    garage::BusConditionTracker& tracker = *PlayerBusConditionTracker;
    const BusSoFar& bus = left.soFar.bus;
    if (!tracker.HasSaveEntry() && bus.condition >= 0.0f) {
        tracker.SetCondition(tracker.GetCapacity() * std::min(bus.condition, 1.0f));
        tracker.GetComponent<garage::VehicleDirt>()->SetVisibility(bus.dirt);
        GetDamage(tracker).SetDamages(bus.damages);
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

// --- Repair bays ---

const std::vector<Ref<RepairBayItem>>& BusCareSystem::GetWorkshops() const {
    return GetRide().stations->GetWorkshops();
}

void BusCareSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    for (const Ref<RepairBayItem>& bay : roads.GetObject().GetComponentsInChildren<RepairBayItem>()) {
        bay->stopMarker->OnStoppedAtMarker.Add(this, &BusCareSystem::HandleRepairBayReached);
        if (PlayerBusConditionTracker) {
            bay->stopMarker->Initialize(GetRide().bus->GetVehicleController());
        }
    }
}

void BusCareSystem::HandleRepairBayReached(StopMarker& marker) {
    const bool isComing = GetRide().HasRideStarted(); // else he goes on with a ride that he left here
    if (!isComing || _isTowing) {                     // the end of towing brings the offer
        return;
    }
    const bool hasDrivenIn = GetRide().checkPoints->HasHadTime(); // else he was put there on his way to the pumps
    const bool isWanted = hasDrivenIn || GetRide().screen->foldedOffer->IsAskedFor(marker);
    if (isWanted && GetRide().attention->IsFree()) {
        OfferRepairAtStation(marker);
    } else {
        FoldOffer(marker);
    }
}

void BusCareSystem::FoldOffer(StopMarker& workshop) {
    GetRide().screen->foldedOffer->Fold("<sprite name=Wrench> Repair", workshop);
}

// In a workshop, and where it was towed to. The bus stands in the middle of the box until the screen is closed.
void BusCareSystem::OfferRepairAtStation(StopMarker& place) {
    facilities::BusConditionStatus status;
    const auto tracker = PlayerBusConditionTracker;
    if (!GetRules().offerRepairAtStations || !_repairAreaUI || !tracker->IsTracking() ||
        !GetRide().attention->IsFree() || !facilities::BusRepairService::TryGetStatus(tracker->GetUniqueID(), status)) {
        return;
    }
    tracker->Flush();
    if (!status.repair.needsRepair) {
        ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeOkay(
            "BUS IN GOOD CONDITION", Format("Bus condition is {0}%.\nNo repair needed.", status.displayPercent),
            "Okay");
        return;
    }
    SceneObject& bus = *GetRide().bus->TruckTransform;
    _repairPlace = &place;
    _station.Enter(GetRide(), place.GetObject(), Distraction::Repair);
    place.paint->SetEnabled(false);
    _repairAreaUI->Open(tracker->GetUniqueID(), RideWallet::Get(), bus);
}

void BusCareSystem::HandleRepairClosed() {
    _station.Leave(GetRide());
    const Ref<StopMarker> place = std::exchange(_repairPlace, nullptr);
    if (!place) {
        return;
    }
    place->paint->SetEnabled(true);
    const bool isWorkshop =
        std::ranges::any_of(GetWorkshops(), [&](const Ref<RepairBayItem>& bay) { return bay->stopMarker == place; });
    if (isWorkshop && _repairAreaUI->GetState() == facilities::CareState::Needed) {
        FoldOffer(*place);
    }
}

// --- The tow service ---

// On the tile of the bus, as others may go at any time, and where the way leads on to the ride's end. Nobody is towed
// to where he stands.
std::optional<BusCareSystem::Station> BusCareSystem::FindNearest(const std::vector<Station>& stations) const {
    const Ref<SceneObject> tile = GetRide().checkPoints->GetSerializer()->GetCurrentTerrain()->GetCurrentTerrainRoot();
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const Vector3 end = GetRide().destination->GetRouteEnd();
    const bool isAheadAllowed = GetRules().towRecoverNearestAnyDirection;
    std::optional<Station> nearest;
    std::pair least(true, infinity); // rather one from which he still gets to his rest stop
    for (const Station& station : stations) {
        const SceneObject& place = station.marker->GetObject();
        const Vector3 offset = place.GetPosition() - bus.GetPosition();
        const bool isAhead = Dot(offset, bus.GetForward()) > GetRules().towAheadToleranceMeters;
        if (!tile || !place.IsChildOf(*tile) || station.marker->IsBusThere() || (isAhead && !isAheadAllowed)) {
            continue;
        }
        const std::pair away(GetRide().detours->IsBeyondRestStop(place.GetPosition()), offset.Length());
        if (away < least && BusWay::Find(place.GetPosition(), end).length < infinity) {
            least = away;
            nearest = station;
        }
    }
    return nearest;
}

bool BusCareSystem::WantsFuel() const {
    return GetRide().detours->GetCurrentDetour() == DetourType::FuelStation ||
           GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>()->IsRefuelingNeeded();
}

bool BusCareSystem::NeedsRepair() const {
    facilities::BusConditionStatus status;
    return !facilities::BusRepairService::TryGetStatus(PlayerBusConditionTracker->GetUniqueID(), status) ||
           status.repair.needsRepair;
}

// Rather to a workshop, unless there is nothing to mend.
std::optional<BusCareSystem::Station> BusCareSystem::TryFindRecoverTarget() const {
    std::vector<Station> first, others;
    for (const Ref<RepairBayItem>& bay : GetWorkshops()) {
        first.push_back({bay->stopMarker, true});
    }
    for (const auto& pump : GetRide().stations->GetPetrolBunkItems()) {
        others.push_back({pump->stopMarker, false});
    }
    if (NeedsOnlyFuel()) {
        std::swap(first, others);
    }
    const std::optional<Station> wanted = FindNearest(first);
    return wanted ? wanted : FindNearest(others);
}

std::string BusCareSystem::FindRecoverRefusal() const {
    constexpr float fullTank = 0.95f;
    if (!GetRide().destination->IsSourceBoardingDone()) {
        return DestinationSystem::passengersFirst;
    }
    if (!NeedsRepair() && !WantsFuel() &&
        GetRide().bus->TruckTransform->GetComponent<FuelTank>()->GetShare() > fullTank) {
        return "Your bus is in good order, and its tank is full.";
    }
    if (TryFindRecoverTarget()) {
        return "";
    }
    float way = infinity; // to the first one on a later tile
    const auto look = [&](const auto& stations) {
        for (const auto& station : stations) {
            way = std::min(way, GetRide().gps->MeasureWay(station->stopMarker->GetObject().GetPosition()));
        }
    };
    look(GetWorkshops());
    look(GetRide().stations->GetPetrolBunkItems());
    return way < infinity ? Format("The next station is {0} ahead, too far to tow.", GetRide().gps->DescribeWay(way))
                          : "No station nearby.";
}

// The nearest one may lie behind him: he drives the way from there again. Beside the road it may be either.
std::string BusCareSystem::DescribeStation(const Station& station) const {
    const Vector3 place = station.marker->GetObject().GetPosition();
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const GpsSystem& gps = *GetRide().gps;
    const float ahead = gps.MeasureWay(place);
    const float back = BusWay::Find(FindLane(place), FindLane(bus.GetPosition(), bus.GetForward())).length;
    const char* side = GetRide().detours->IsBeyondRestStop(place) ? " ahead, beyond the rest stop" : " ahead";
    return ahead < infinity  ? gps.DescribeWay(ahead) + side
           : back < infinity ? gps.DescribeWay(-back) + " back on your way"
                             : gps.DescribeWay(Distance(place, bus.GetPosition())) + " away";
}

void BusCareSystem::RequestTowService() {
    const GameState state = GetRide().GetState();
    if (!_towServiceUI || !PlayerBusConditionTracker || !GetRide().attention->IsFree() || _isTowing ||
        state < GameState::Playing || state == GameState::RideCompleted || !GetRide().checkPoints->IsDoorClosed()) {
        return;
    }
    if (!GetRide().HasRideStarted()) {
        return; // stations don't see the bus yet: he would pay to be towed to where he stands
    }
    const bool canRespawn = GetRide().checkPoints->CanReposition();
    const std::string refusal = FindRecoverRefusal();
    OnTowOffered.Raise();
    vehicle::SlideInOptionsUI::CloseAny(); // it has the button for this
    BusConditionAnalytics::LogTowOffered(canRespawn, refusal.empty(), GetRide().stops->GetSecondsIntoRide());
    _towServiceUI->Open(
        {.canRespawn = canRespawn,
         .recoverRefusal = refusal,
         .station = refusal.empty() ? DescribeStation(*TryFindRecoverTarget()) : "",
         .respawnCost = GetRules().towRespawnCost,
         .recoverCost = GetRules().towRecoverCost,
         .recoverAdAvailable = GetRules().towRecoverAdAvailable && services::AdController::Instance()->hasAds});
    GetRide().attention->Take(Distraction::Tow);
}

void BusCareSystem::HandleTowClosed() {
    GetRide().attention->Release(Distraction::Tow);
    BusConditionAnalytics::LogTowCancelled(GetRide().stops->GetSecondsIntoRide());
}

void BusCareSystem::HandleTowChosen(TowChoice choice) {
    GetRide().attention->Release(Distraction::Tow);
    switch (choice) {
    case TowChoice::Respawn:
        return TowRespawn();
    case TowChoice::RecoverCash:
        return TowRecover();
    case TowChoice::RecoverAd:
        return TowRecoverByAd();
    }
}

void BusCareSystem::SellTow(int cost, const char* option, const std::function<void()>& tow) {
    RideWallet::Get().TrySell(career::ItemBuyValueData::Cash(std::max(0, cost)),
                              career::ResourceArg::ItemTypeAndID("Tow", option), tow,
                              {.context = "tow", .purpose = "tow the bus"});
}

void BusCareSystem::TowRespawn() {
    if (!GetRide().checkPoints->CanReposition()) {
        return;
    }
    const int cost = GetRules().towRespawnCost;
    SellTow(cost, "respawn", [=, this] {
        OnTowed.Raise();
        BusConditionAnalytics::LogTowTaken("respawn", cost, false, GetRide().stops->GetSecondsIntoRide());
        GetRide().detours->PutBusBack();
    });
}

void BusCareSystem::TowRecover() {
    const std::optional<Station> station = TryFindRecoverTarget();
    if (!station) {
        return;
    }
    const int cost = GetRules().towRecoverCost;
    SellTow(cost, "recover", [&] {
        OnTowed.Raise();
        BusConditionAnalytics::LogTowTaken("recover_cash", cost, station->isRepairBay,
                                           GetRide().stops->GetSecondsIntoRide());
        StartRoutine(TowToStation(*station, CashFormatUtility::ToCashFormat(cost)));
    });
}

// The station is looked for when the advertisement has been seen: until then it may have gone with its tile.
void BusCareSystem::TowRecoverByAd() {
    const auto whenSeen = [care = Ref<BusCareSystem>(this)](services::RewardGiven) {
        const std::optional<Station> station = care ? care->TryFindRecoverTarget() : std::nullopt;
        if (!station) {
            GameDebug::LogWarning("[Tow] RECOVER — ad watched but no station is reachable any more; bus left in "
                                  "place.");
            return;
        }
        care->OnTowed.Raise();
        BusConditionAnalytics::LogTowTaken("recover_ad", 0, station->isRepairBay,
                                           care->GetRide().stops->GetSecondsIntoRide());
        care->StartRoutine(care->TowToStation(*station, "by ad"));
    };
    const auto whenNone = [] { GameDebug::Log("[Tow] RECOVER — no ad available; the bus is left where it is."); };
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::BusTowRecover, whenSeen, whenNone);
}

Routine BusCareSystem::TowToStation(Station station, std::string payment) {
    const SceneObject& place = station.marker->GetObject();
    const Ref<facilities::PetrolBunkController> pumps = GetRide().stations;
    GameDebug::Log(Format("[Tow] RECOVER — paid {0}, towing to {1} at '{2}'.", payment,
                          station.isRepairBay ? "the repair bay"
                          : NeedsOnlyFuel()   ? "the pumps"
                                              : "the pumps (station has no repair bay)",
                          place.GetName()));
    _isTowing = pumps->areArrivalsIgnored = true;
    GetRide().checkPoints->TowTo(place.GetPosition(), place.GetRotation());
    co_await Seconds(1.5);
    _isTowing = pumps->areArrivalsIgnored = false;
    if (station.isRepairBay || !NeedsOnlyFuel()) {
        OfferRepairAtStation(*station.marker);
    }
    if (!station.isRepairBay && WantsFuel()) {
        while (!GetRide().attention->IsFree()) {
            co_await NextFrame();
        }
        station.marker->Reset(); // now it may have fuel, too
    }
}

} // namespace gameflow
