#include "game/gameflow/ride/DetourSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/FoldedOffer.h"
#include "game/facilities/stops/MapDistances.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/Toast.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/RoundMap.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/routes/DrivingTime.h"
#include "game/world/streaming/TerrainRoot.h"

#include <array>

using namespace engine;
using facilities::PetrolBunkItem;
using facilities::ReRouteType;

namespace gameflow {

COMPONENT_CODE(DetourSystem)

void DetourSystem::Bind() {
    GetRide().OnGameStateChanged.Add(this, &DetourSystem::HandleStateChanged);
    GetRide().gps->OnChoosingPlace.Add(this, &DetourSystem::ChoosePlace);
    GetRide().rest->OnBreakEnded.Add(this, &DetourSystem::HandleBreakEnded);
    if (_reRouteUI) {
        _reRouteUI->OnReRoute.Add(this, &DetourSystem::HandleRerouteRequested);
        _reRouteUI->OnCancel.Add(this, &DetourSystem::HandleRerouteCancelled);
        AddToScreen();
    }
    if (_petrolBunkController) {
        _petrolBunkController->OnReachedPetrolBunk.Add(this, &DetourSystem::HandleFuelStationReached);
        _petrolBunkController->OnServing.Add(this, &DetourSystem::HandleServing);
        _petrolBunkController->OnRefuelled.Add(this, &DetourSystem::KeepFuel);
        _petrolBunkController->OnPutAside.Add(
            this, [this](facilities::StopMarker& pump) { foldedOffer->Fold("<sprite name=Fuel> Fuel", pump); });
    }
}

// The question counts for more than the way that can be called off, and covers it.
void DetourSystem::AddToScreen() {
    const auto add = [this](RidePanel panel, bool isQuestion) {
        GetRide().screen->Add(
            panel, [=, this] { return isQuestion ? _reRouteUI->IsAsking() : _reRouteUI->IsLeading(); },
            [=, this](bool isHidden) {
                if (_reRouteUI->IsAsking() == isQuestion) {
                    _reRouteUI->SetHidden(isHidden);
                }
            });
    };
    add(RidePanel::Question, true);
    add(RidePanel::Detour, false);
    GetRide().screen->Add(RidePanel::FoldedOffer, *foldedOffer);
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
    hud->GetComponentInChildren<vehicle::RoundMap>(true)->button->OnClicked.Add(
        this, [this] { SeekStation(DetourType::FuelStation); });
    hud->OnFuelClicked.Add(this, [this] { SeekStation(DetourType::FuelStation); });
    hud->OnWashClicked.Add(this, [this] { SeekStation(DetourType::Wash); });
    const bool isQuickJob = GetRide()._gameData->jobType == jobs::JobType::Quick;
    _petrolBunkController->InitializeFuelChecker(fuel, RideWallet::Get(), isQuickJob);
}

void DetourSystem::TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& /*info*/) {
    if (_petrolBunkController) {
        _petrolBunkController->AddPetrolPunkItems(roads.GetObject());
    }
}

void DetourSystem::TileGone(world::AssignedTerrainInfo& /*info*/, world::TerrainRoot& root) {
    if (_petrolBunkController) {
        _petrolBunkController->RemovePetrolPunkItems(root.GetObject());
    }
}

// --- Offers ---

void DetourSystem::HandleLowFuel() {
    ui::GamePlayNotification::OnGamePlayNotification.Raise(
        Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/LowFuel"), false);
    const bool isLedPastPumps = _currentDetour == DetourType::Wash && GetRide().attention->IsDriving();
    isLedPastPumps && !IsAsking() ? AskFor(DetourType::FuelStation) : Offer(DetourType::FuelStation);
}

// One way at a time, and none before his passengers are in.
bool DetourSystem::CanChooseWay() const {
    return GetRide().GetState() == GameState::Playing && GetRide().attention->IsDriving();
}

// Nobody has to wait until his tank is low, or until he has rested.
void DetourSystem::SeekStation(DetourType station) {
    vehicle::SlideInOptionsUI::CloseAny(); // the drawer leads here, too, and would hide the question
    if (IsAsking()) {
        return;
    }
    if (!GetRide().destination->IsUnderWay()) {
        TellPassengersFirst();
    } else if (!CanChooseWay() && (_currentDetour == DetourType::None || !GetRide().attention->IsDriving())) {
        return;
    } else if (station == _currentDetour) {
        HandleRerouteCancelled(); // a second press takes the first one back
    } else if (station == DetourType::Wash && IsBusClean()) {
        ui::ShowToast("Your bus is clean.");
    } else if (station == _next) {
        TellOrder();
    } else if (station == DetourType::Wash && _currentDetour == DetourType::FuelStation) {
        ui::ShowToast("The fuel station comes first.");
        Offer(DetourType::Wash);
        if (_place) { // from there he may not get to one
            _place = FindUsefulPump(*_place);
            GetRide().gps->RefreshDestinationAndExtendRoute();
        }
    } else {
        AskOrTellNoneLeft(station);
    }
}

void DetourSystem::Offer(DetourType detour) {
    if (std::ranges::count(_offers, detour) == 0) {
        _offers.push_back(detour);
    }
}

bool DetourSystem::IsAsking() const { return _reRouteUI && _reRouteUI->IsAsking(); }

void DetourSystem::AskNext() {
    if (_offers.empty() || !CanChooseWay() || !_reRouteUI || IsAsking()) {
        return;
    }
    const DetourType detour = _offers.front();
    _offers.erase(_offers.begin());
    if (detour == DetourType::RestStop ? !CanPlanBreak() : detour == DetourType::Wash && IsBusClean()) {
        return; // that came to nothing meanwhile
    }
    detour == DetourType::Wash ? AskOrTellNoneLeft(detour) : AskFor(detour);
}

void DetourSystem::AskOrTellNoneLeft(DetourType station) {
    IsAnyLeft(station) ? AskFor(station) : TellNoneLeft(station);
}

void DetourSystem::AskFor(DetourType detour) {
    std::erase(_offers, detour);
    if (detour == DetourType::RestStop) {
        Ask(ReRouteType::RestStop, "Go To The Nearest Rest Stop");
    } else if (detour == DetourType::Wash) {
        Ask(ReRouteType::Wash, "Go To The Nearest Wash" + DescribeWayToWash());
    } else {
        Ask(ReRouteType::FuelStation, "Go To The Nearest Fuel Station");
    }
}

// His map tells how far it is to fuel and to a rest, but not this. Nothing where no way is known yet.
std::string DetourSystem::DescribeWayToWash() const {
    const float toNearest = MeasureToNearest(GetPlaces(DetourType::Wash));
    const float way = toNearest < infinity ? toNearest : MeasureToLaterStation();
    return way < infinity ? "\n" + DescribeWay(way) : "";
}

std::string DetourSystem::DescribeWay(float metres) const {
    return facilities::MapDistances::Describe(
        GetRide().hudController->GetComponent<vehicle::BusHUDController>()->ToJourney(metres));
}

// No time passes while he halts, but the way there and back takes some.
bool DetourSystem::IsTimeShort() const {
    constexpr float thereAndBack = 30.0f; // seconds
    const float onTheWay =
        (1.0f - GetRide().gps->way->GetProgress()) * world::EstimateDriving(GetRide().route->GetFullRoute());
    return GetRide()._gameData->rideDuration > 0.0f &&
           GetRide().hudController->GetComponent<vehicle::BusHUDController>()->GetTimeLeft() < onTheWay + thereAndBack;
}

// His passengers' seats lie there as long as he looks at them.
void DetourSystem::Ask(ReRouteType type, const std::string& question) {
    GetRide().hudController->GetComponent<vehicle::BusHUDController>()->_passengerDetailsController->SetOpen(false);
    _reRouteUI->Initialize(type, question + (IsTimeShort() ? " (You may come late)" : ""));
}

void DetourSystem::HandleStateChanged(GameState /*previous*/, GameState current) {
    if (current == GameState::RideCompleted && _reRouteUI) {
        _offers.clear();
        _reRouteUI->Close();
        _reRouteUI->ShowWay(ReRouteType::None);
    }
}

void DetourSystem::TellPassengersFirst() const { ui::ShowToast("Pick up your passengers first."); }

static DetourType ToDetour(ReRouteType way) {
    return way == ReRouteType::RestStop      ? DetourType::RestStop
           : way == ReRouteType::Wash        ? DetourType::Wash
           : way == ReRouteType::FuelStation ? DetourType::FuelStation
                                             : DetourType::None;
}

void DetourSystem::HandleRerouteRequested(ReRouteType type) {
    _sinceRestLook = lookInterval; // a rest stop may come before it: he is told so at once
    if (type == ReRouteType::RestStop) {
        return PlanBreak();
    }
    const DetourType station = ToDetour(type);
    if (IsPastEntryOf(station) && IsAnyLeft(station)) {
        ui::ShowToast("Too late to turn off here: your way leads to the next one.");
    }
    BeginDetour(station);
    _sinceLook = lookInterval;
}

// Only what the button stands for: a driver who wants no fuel may still want to rest.
void DetourSystem::HandleRerouteCancelled() {
    if (!EndDetour(DetourType::FuelStation) && !EndDetour(DetourType::Wash)) {
        GetRide().rest->CancelBreak();
    }
}

void DetourSystem::ShowChosenWay() {
    if (_reRouteUI) {
        _reRouteUI->ShowWay(_currentDetour == DetourType::FuelStation ? ReRouteType::FuelStation
                            : _currentDetour == DetourType::Wash      ? ReRouteType::Wash
                            : GetRide().rest->IsBreakPlanned()        ? ReRouteType::RestStop
                                                                      : ReRouteType::None);
    }
}

// --- There and back ---

void DetourSystem::BeginDetour(DetourType detour) {
    if (detour == DetourType::None) {
        return;
    }
    if (_currentDetour == DetourType::None) {
        _stateBeforeDetour = GetRide().GetState();
    }
    const bool wantsWash = _currentDetour == DetourType::Wash || _next == DetourType::Wash;
    _next = detour == DetourType::RestStop && IsLedToStation() ? _currentDetour : DetourType::None;
    if (detour == DetourType::FuelStation && wantsWash) {
        Offer(DetourType::Wash); // he still wants it after that
    }
    _currentDetour = detour;
    _place.reset();
    _missedPlace.reset();
    _fuelMisses = 0;
    ShowChosenWay();
    if (detour == DetourType::FuelStation) {
        _petrolBunkController->ExpectBus();
        _knowsMechanic = false;
    } else if (detour == DetourType::Wash) {
        _petrolBunkController->ExpectBusAtWash();
    }
    GetRide().SetState(IsLedToStation() ? GameState::NavigateToFuelStation : GameState::NavigateToRestStop);
    foundation::GameDebug::Log(Format("[GameManager.FacilitySystem] Detour → {0} (return to {1})", ToText(detour),
                                      ToText(_stateBeforeDetour)));
    GetRide().gps->RefreshDestinationAndExtendRoute();
}

bool DetourSystem::EndDetour(DetourType detour) {
    if (detour == DetourType::None || detour != _currentDetour) {
        return false;
    }
    _currentDetour = DetourType::None;
    _place.reset();
    _missedPlace.reset();
    GetRide().SetState(_stateBeforeDetour);
    foundation::GameDebug::Log(Format("[GameManager.FacilitySystem] Detour ended → {0}, restored {1}", ToText(detour),
                                      ToText(_stateBeforeDetour)));
    GetRide().hudController->GetComponent<vehicle::BusHUDController>()->LeadToEnd();
    GetRide().gps->RefreshDestinationAndExtendRoute();
    ShowChosenWay();
    BeginDetour(std::exchange(_next, DetourType::None));
    return true;
}

void DetourSystem::Arrive(DetourType detour) {
    std::erase(_offers, detour);
    if (detour == DetourType::Wash && _reRouteUI && _reRouteUI->GetQuestion() == ReRouteType::Wash) {
        _reRouteUI->Close();
    }
    if (_next == detour) {
        _next = DetourType::None;
    }
    EndDetour(detour);
}

static Vector3 GetPlace(const Ref<PetrolBunkItem>& pump) { return pump->stopMarker->GetObject().GetPosition(); }

std::vector<Vector3> DetourSystem::GetPlaces(DetourType detour) const {
    if (detour == DetourType::RestStop) {
        return GetRide().rest->GetPlaces();
    }
    std::vector<Vector3> places;
    if (detour == DetourType::Wash) {
        std::ranges::transform(_petrolBunkController->GetWashBays(), std::back_inserter(places),
                               [](const auto& rig) { return rig->stopMarker->GetObject().GetPosition(); });
        return places;
    }
    std::ranges::transform(_petrolBunkController->GetPetrolBunkItems(), std::back_inserter(places), &GetPlace);
    return places;
}

bool DetourSystem::IsBusClean() const {
    const auto dirt = GetRide().bus->TruckTransform->GetComponent<garage::VehicleDirt>();
    return !dirt || dirt->IsClean();
}

// A bus that is lent he gives back as it is.
bool DetourSystem::IsOwnBusDirty() const {
    constexpr float dusty = 0.26f; // share, from which a wash calls it that
    const auto dirt = GetRide().bus->TruckTransform->GetComponent<garage::VehicleDirt>();
    return dirt && dirt->GetVisibility() > dusty && !GetRide()._gameData->vehicleSpawnData.uniqueID.empty();
}

bool DetourSystem::IsOwnBusWorn() const {
    constexpr float sound = 0.6f; // share of its points
    const auto tracker = GetRide().bus->TruckTransform->GetComponent<garage::BusConditionTracker>();
    return tracker && tracker->HasSaveEntry() && tracker->GetCondition() < sound * tracker->GetCapacity();
}

// The pump of the same station from which he gets to the wash, too, or at which he comes by the mechanic, if his bus
// needs that: no lane has both. What he has asked for comes first.
Vector3 DetourSystem::FindUsefulPump(Vector3 nearest) {
    constexpr float station = 60.0f, fromMechanic = 60.0f; // metres
    const bool wantsWash = std::ranges::count(_offers, DetourType::Wash) > 0;
    const bool isWorn = !wantsWash && IsOwnBusWorn();
    if (!isWorn && !wantsWash && !IsOwnBusDirty()) {
        return nearest;
    }
    const float farthest = MeasureWay(nearest) + station;
    const std::vector<Ref<PetrolBunkItem>>& pumps = _petrolBunkController->GetPetrolBunkItems();
    const auto found = std::ranges::find_if(pumps, [&](const Ref<PetrolBunkItem>& pump) {
        const bool isUseful =
            isWorn ? _petrolBunkController->IsBehindWorkshop(*pump) : _petrolBunkController->IsBeforeWash(*pump);
        return isUseful && MeasureWay(GetPlace(pump)) < farthest;
    });
    if (found == pumps.end()) {
        return nearest;
    }
    if (isWorn && MeasureWay(GetPlace(*found)) > fromMechanic && !std::exchange(_knowsMechanic, true)) {
        ui::ShowToast("Your bus is worn. The mechanic is on the way, right before the pump.");
    }
    return GetPlace(*found);
}

// 0 inside the box: the road would lead round the block. And from beside all lanes he may only have to roll on.
float DetourSystem::MeasureWay(Vector3 place) const {
    constexpr float halfBox = 8.0f, inSight = 100.0f, straight = 5.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    const Vector3 here = bus.GetPosition();
    const float distance = Distance(here, place);
    if (distance < halfBox) {
        return 0.0f;
    }
    const Vector3 seen = bus.InverseTransformPoint(place);
    const float way = BusWay::FindAhead(here, bus.GetForward(), FindLane(place)).length;
    return way == infinity && distance < inSight && seen.z > 0.0f && std::abs(seen.x) < straight ? distance : way;
}

float DetourSystem::MeasureToNearest(const std::vector<Vector3>& places) const {
    float least = infinity;
    for (const Vector3 place : places) {
        least = std::min(least, MeasureWay(place));
    }
    return least;
}

// From the wrong side of the road, or out of a field, no way leads to those ahead either, nor to where the ride ends.
bool DetourSystem::ArePassed(const std::vector<Vector3>& places) const {
    const int end = FindLane(GetRide().destination->GetRouteEnd());
    const int lane = FindLaneTowards(GetRide().bus->TruckTransform->GetPosition(), end);
    const auto isAhead = [lane](int place) { return BusWay::Find(lane, place).length < infinity; };
    return isAhead(end) && std::ranges::none_of(places, [&](Vector3 place) { return isAhead(FindLane(place)); });
}

// Of the stations on his way, those included whose tile hasn't come yet.
bool DetourSystem::IsAnyLeft(DetourType station) const {
    const std::vector<Vector3> places = GetPlaces(station);
    const bool isAnyAhead = std::ranges::any_of(places, [this](Vector3 place) { return MeasureWay(place) < infinity; });
    return isAnyAhead || !ArePassed(places) || MeasureToLaterStation() < infinity;
}

void DetourSystem::TellNoneLeft(DetourType station) const {
    ui::ShowToast(station == DetourType::Wash ? "No wash is left on your way."
                                              : "No fuel station is left on your way.");
}

// He sees one right ahead, on his side of the road, and would take it for the nearest.
bool DetourSystem::IsPastEntryOf(DetourType station) const {
    constexpr float inSight = 90.0f, beside = 30.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    std::vector<Vector3> places = GetPlaces(station);
    std::erase_if(places, [&](Vector3 place) {
        const Vector3 seen = bus.InverseTransformPoint(place);
        return seen.z < 0.0f || seen.z > inSight || seen.x > 0.0f || seen.x < -beside;
    });
    return !places.empty() &&
           std::ranges::none_of(places, [this](Vector3 place) { return MeasureWay(place) < infinity; });
}

float DetourSystem::MeasureToLaterStation() const {
    return GetRide().gps->way->GetGuide().MeasureToFuelStation(GetRide().checkPoints->GetTerrainIDIndex() + 1);
}

static constexpr float nearby = 200.0f; // metres

// The way counts: a station across the median is out of reach, and one that was passed, too.
std::optional<Vector3> DetourSystem::FindPlace() {
    if (_currentDetour == DetourType::None || !GetRide().bus->TruckTransform) {
        return {};
    }
    const std::vector<Vector3> places = GetPlaces(_currentDetour);
    if (std::ranges::count(places, _place) == 0) {
        _place.reset(); // its tile has gone
    }
    if (_place && (MeasureWay(*_place) < infinity || !ArePassed({*_place}))) {
        return _place;
    }
    bool isMissed = false;
    if (_place) {
        _missedPlace = std::exchange(_place, {});
        _missedFrom = GetRide().bus->TruckTransform->GetPosition();
        _missedDetour = _currentDetour;
        isMissed = IsLedToStation() && IsAnyLeft(_currentDetour);
    }
    float least = infinity;
    for (const Vector3 place : places) {
        if (const float length = MeasureWay(place); length < least) {
            least = length;
            _place = place;
        }
    }
    if (isMissed && least > nearby) { // nearer, it is another pump of the same station
        ui::ShowToast("You are past the entry: your way leads to the next one.");
    }
    if (_place && _currentDetour == DetourType::RestStop) {
        GetRide().rest->Expect(*_place);
    } else if (_place && _currentDetour == DetourType::FuelStation) {
        _place = FindUsefulPump(*_place);
    }
    return _place;
}

// He hasn't driven on: also where a tow truck has set him down far behind it.
bool DetourSystem::CanGoBackToMissedPlace() const {
    return _missedPlace && Distance(_missedFrom, GetRide().bus->TruckTransform->GetPosition()) < nearby;
}

void DetourSystem::PutBusBack() {
    if (!CanGoBackToMissedPlace()) {
        GetRide().checkPoints->RepositionToLastCheckpoint();
        return;
    }
    GetRide().destination->DestinationPosition = *_missedPlace;
    const bool isFarAway = Distance(*_missedPlace, GetRide().bus->TruckTransform->GetPosition()) > nearby;
    isFarAway ? GetRide().checkPoints->RepositionNear(*_missedPlace)
              : GetRide().checkPoints->RepositionToLastCheckpoint();
    const std::optional<Vector3> place = std::exchange(_missedPlace, {});
    if (_missedDetour != _currentDetour) { // a rest stop that was given up, perhaps for fuel that he wanted next
        PlanBreak();
    } else {
        _place = place;
        if (_currentDetour == DetourType::RestStop) {
            GetRide().rest->Expect(*place); // it has been waiting for him at the next one since
        }
        GetRide().gps->RefreshDestinationAndExtendRoute();
    }
}

std::optional<Vector3> DetourSystem::UpdatePlace() {
    if (const std::optional<Vector3> before = _place; FindPlace() != before) {
        GetRide().gps->RefreshDestinationAndExtendRoute();
    }
    return _place;
}

void DetourSystem::TakeUpWay() {
    if (!CanChooseWay()) {
        return;
    }
    if (std::exchange(_hadPlannedBreak, false) &&
        (GetRide().destination->GetNeedToVisitRestStop() || GetRide().rest->IsBusAtOne() || CanPlanBreak())) {
        PlanBreak();
    }
    if (const DetourType station = std::exchange(_leftDetour, DetourType::None); station != DetourType::None) {
        std::erase(_offers, station);
        BeginDetour(station);
    }
}

void DetourSystem::Tick() {
    TakeLatePress();
    TakeUpWay();
    AskNext();
    _sinceLook += Time::GetDelta();
    if (_currentDetour != DetourType::None && _sinceLook >= lookInterval &&
        !GetRide().attention->IsTakenBy(Distraction::Wash)) {
        _sinceLook = 0.0f;
        UpdatePlace();
        LeadToLaterStation();
    }
    LookForRestStop();
    ShowWay();
    MeasureNextMark();
    HoldClockInQueue();
}

static bool IsBayOfStationAhead() {
    using facilities::MapMarkKind;
    constexpr float throughYard = 120.0f; // metres
    return std::ranges::any_of(std::array{MapMarkKind::Repair, MapMarkKind::Fuel, MapMarkKind::Wash}, [](auto kind) {
        const Ref<facilities::MapMark> next = facilities::MapMark::FindNext(kind);
        return next && next->GetWay() < throughYard;
    });
}

// No time passes while he waits for his turn behind others, whether he was led there or has turned off by himself.
void DetourSystem::HoldClockInQueue() {
    constexpr float standstill = 0.3f; // m/s
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    const bool isWaiting = bus && bus->GetSpeed() < standstill && IsBayOfStationAhead() &&
                           IsInYard(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(),
                                    FindLane(bus->GetObject().GetPosition()));
    isWaiting ? GetRide().clock->BeginClockHold(ClockHold::Queue, 0.0f)
              : GetRide().clock->EndClockHold(ClockHold::Queue);
}

bool DetourSystem::IsLedToStation() const {
    return _currentDetour == DetourType::FuelStation || _currentDetour == DetourType::Wash;
}

static const char* GetName(DetourType detour) {
    return detour == DetourType::Wash ? "Wash" : detour == DetourType::RestStop ? "Rest Stop" : "Fuel Station";
}

// He reads where he is led, though its tile hasn't come yet. One that he has driven past, or across the median, doesn't
// count.
void DetourSystem::LeadToLaterStation() {
    if (_place || !IsLedToStation() || !GetRide().gps->way) {
        return;
    }
    const float way = MeasureToLaterStation();
    _fuelMisses = way < infinity ? 0 : _fuelMisses + 1;
    if (way < infinity) {
        ShowStop(GetName(_currentDetour), way);
    } else if (_fuelMisses >= mostMisses) {
        TellNoneLeft(_currentDetour);
        EndDetour(_currentDetour);
    }
}

// One at a time, as that takes a look at all roads: his map tells the way to them, and shows none that he can't get to.
// One that has just come waits for its turn: as the crow flies it would seem to be the next.
void DetourSystem::MeasureNextMark() {
    constexpr float interval = 0.25f; // seconds
    if (!GetRide().bus->TruckTransform) {
        return;
    }
    const std::vector<Ref<facilities::MapMark>>& marks = facilities::MapMark::GetAll();
    for (const Ref<facilities::MapMark>& mark : marks) {
        if (mark->IsForHalts() && !mark->IsWayKnown()) {
            mark->SetWay(infinity);
        }
    }
    _sinceMark += Time::GetDelta();
    if (_sinceMark < interval || marks.empty()) {
        return;
    }
    _sinceMark = 0.0f;
    facilities::MapMark& mark = *marks[++_nextMark % marks.size()];
    if (mark.IsForHalts()) {
        mark.SetWay(MeasureWay(mark.GetObject().GetParent()->GetPosition()));
    }
}

void DetourSystem::ShowWay() {
    if (!_place || !GetRide().gps->way) {
        return;
    }
    ShowStop(GetName(_currentDetour), GetRide().gps->GetDistanceTo(*_place));
}

void DetourSystem::ShowStop(const char* name, float way) const {
    auto& hud = *GetRide().hudController->GetComponent<vehicle::BusHUDController>();
    hud.UpdateStop(name);
    hud.SetDistanceToStop(hud.ToJourney(way));
}

// --- At a pump ---

void DetourSystem::HandleFuelStationReached(PetrolBunkItem& pump) {
    _isWashNext = IsOwnBusDirty() && _petrolBunkController->IsBeforeWash(pump);
    _reRouteUI->Close();
    Arrive(DetourType::FuelStation);
}

// What told of little fuel, and had to wait meanwhile, is no longer true once he has some.
void DetourSystem::HandleServing(bool isServing) {
    if (!isServing && std::exchange(_hasFilled, false)) {
        _servedAt = Time::GetRealNow();
    }
    GetRide().attention->Set(Distraction::Pump, isServing);
    if (!isServing && std::exchange(_isWashNext, false)) {
        ui::ShowToast("Your bus needs a wash. It is right ahead.");
    }
    const auto fuel = GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>();
    if (!isServing && !fuel->IsRefuelingNeeded()) {
        std::erase(_offers, DetourType::FuelStation);
        ui::GamePlayNotification::OnGamePlayNotification.Raise({}, false);
    }
}

void DetourSystem::Keep(CheckPointSaveDataItem& left) const {
    left.soFar.fuelCost = _petrolBunkController->GetMoneySpentedInFuel();
    left.soFar.detour = _leftDetour != DetourType::None ? _leftDetour : IsLedToStation() ? _currentDetour : _next;
    left.soFar.isBreakPlanned = _hadPlannedBreak || GetRide().rest->IsBreakPlanned();
    left.soFar.offers = _offers;
    if (IsAsking()) { // he hasn't answered
        left.soFar.offers.insert(left.soFar.offers.begin(), ToDetour(_reRouteUI->GetQuestion()));
    }
}

void DetourSystem::Resume(const CheckPointSaveDataItem& left) {
    _petrolBunkController->Resume(left.soFar.fuelCost);
    _leftDetour = left.soFar.detour;
    _hadPlannedBreak = left.soFar.isBreakPlanned;
    _offers = left.soFar.offers;
}

// Once the tank is full the screen closes by itself: whoever was about to close it means no other view.
void DetourSystem::TakeLatePress() const {
    constexpr double late = 1.5; // seconds
    if (Time::GetRealNow() - _servedAt < late && GetRide().attention->IsFree()) {
        Input::TakePress(GamepadButton::East);
    }
}

// Stores paid fuel at once: a player who then gives up his ride keeps it.
void DetourSystem::KeepFuel() {
    _hasFilled = true;
    std::erase(_offers, DetourType::FuelStation);
    const auto fuel = GetRide().bus->TruckTransform->GetComponent<facilities::FuelChecker>();
    garage::GarageSaveData::SetNormalizedFuelPercent(GetRide()._gameData->vehicleSpawnData.uniqueID,
                                                     fuel->GetNormalizedFuelRemainingPercent());
    GetRide().checkPoints->GetSerializer()->KeepNow();
}

} // namespace gameflow
