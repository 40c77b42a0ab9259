#include "game/facilities/stops/BusStop.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/facilities/buses/FacilityBayService.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/BusEvents.h"

#include <algorithm>

using namespace engine;
using vehicle::BusState;

namespace facilities {

COMPONENT_CODE(BusStop)
COMPONENT_CODE(DeparturePoint)
COMPONENT_CODE(TerminusPoint)

SceneObject& BusStop::GetBay() const {
    if (selectedPlayerWaypoint) {
        return *selectedPlayerWaypoint;
    }
    return _stopPointTransform.empty() ? GetObject() : *_stopPointTransform.front().playerStopPoint;
}

using Bays = std::vector<const PlayerStopPointData*>;

static const PlayerStopPointData* FindBayAt(const Bays& bays, Vector3 place) {
    constexpr float inBay = 6.0f; // metres from its middle
    const auto found = std::ranges::find_if(bays, [place](const PlayerStopPointData* bay) {
        return Distance(place, bay->playerStopPoint->GetPosition()) < inBay;
    });
    return found != bays.end() ? *found : nullptr;
}

// That in which the player's bus stands, or else where the box is already, as he may be driving up to it, or else any.
static const PlayerStopPointData& ChooseBay(const Bays& free, const Ref<StopPoint>& box) {
    const auto player = Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    const bool hasPlayer = player && player->HasPlayer();
    if (const auto* bay = hasPlayer ? FindBayAt(free, player->GetPlayer()->GetPosition()) : nullptr) {
        return *bay;
    }
    if (const auto* bay = box ? FindBayAt(free, box->GetObject().GetPosition()) : nullptr) {
        return *bay;
    }
    return *free[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(free.size())))];
}

bool BusStop::PreReservePlayerSlot() {
    if (selectedPlayerWaypoint) {
        return true;
    }
    Bays free;
    for (const PlayerStopPointData& bay : _stopPointTransform) {
        if (bay.canSelectAsStopPoint && bay.playerStopPoint && !FacilityBayService::IsReserved(bay.playerStopPoint)) {
            free.push_back(&bay);
        }
    }
    if (free.empty()) {
        foundation::GameDebug::LogWarning("[BusStop] PreReservePlayerSlot on '" + GetObject().GetName() +
                                              "': no eligible unassigned slots. Player slot was not pre-reserved.",
                                          this);
        return false;
    }
    const PlayerStopPointData& chosen = ChooseBay(free, _stopPoint);
    selectedPlayerWaypoint = chosen.playerStopPoint;
    return FacilityBayService::TryReserve(selectedPlayerWaypoint, chosen.aiBerth);
}

void BusStop::InitializeMarker(Ref<StopPoint> box) {
    if (!box) {
        return;
    }
    DeInitializeMarker();
    _stopPoint = box;
    box->OnIntersectionEnter.Add(this, &BusStop::HandleEnter);
    box->OnIntersectionUpdate.Add(this, &BusStop::HandleUpdate);
    box->OnIntersectionExit.Add(this, &BusStop::HandleExit);
    PreReservePlayerSlot();
    const SceneObject& bay = GetBay();
    box->GetObject().SetPose(bay.GetPosition(), bay.GetRotation());
    box->GetObject().SetActive(true);
    box->OnStopPointPosUpdated.Raise();
}

void BusStop::DeInitializeMarker() {
    if (const Ref<StopPoint> box = std::exchange(_stopPoint, nullptr)) {
        box->OnIntersectionEnter.Remove(this, &BusStop::HandleEnter);
        box->OnIntersectionUpdate.Remove(this, &BusStop::HandleUpdate);
        box->OnIntersectionExit.Remove(this, &BusStop::HandleExit);
        FacilityBayService::Release(std::exchange(selectedPlayerWaypoint, nullptr));
    }
}

// --- The bus ---

void BusStop::HandleEnter(SceneObject& object) {
    if (const Ref<BusPassengerBridge> bus = object.GetComponentInChildren<BusPassengerBridge>()) {
        _parkingScored = false;
        bus->AddBusState(BusState::AtStopPoint);
        bus->SetCurrentBusStop(this);
    }
}

void BusStop::HandleUpdate(SceneObject& object, float accuracy) {
    const Ref<BusPassengerBridge> bus = object.GetComponentInChildren<BusPassengerBridge>();
    if (!bus) {
        return;
    }
    if (accuracy >= StopPoint::wellParked) {
        bus->AddBusState(GetPlace());
    } else {
        bus->RemoveBusState(GetPlace() | BusState::ReadyToLeaveReststop);
    }
}

void BusStop::HandleExit(SceneObject& object) {
    if (const Ref<BusPassengerBridge> bus = object.GetComponentInChildren<BusPassengerBridge>()) {
        bus->RemoveBusState(BusState::AtStopPoint);
        bus->SetCurrentBusStop({});
    }
}

void BusStop::SetBusPosition(SceneObject& bus) const {
    if (_stopPoint) {
        const SceneObject& box = _stopPoint->GetObject();
        const Vector3 place = box.GetPosition();
        bus.SetPose({place.x, bus.GetPosition().y, place.z}, box.GetRotation());
    }
}

void BusStop::OnBusParkedDoorsOpened() {
    _stopPoint->OnParkedDoorsOpened.Raise();
    if (!std::exchange(_parkingScored, true)) {
        vehicle::BusEvents::OnBusParked.Raise(_stopPoint->GetLastParkingAccuracy());
    }
}

void BusStop::OnBusParkedDoorClosedMid() { _stopPoint->OnDoorsClosedMid.Raise(); }

void BusStop::OnAllPassengersIn() { _stopPoint->OnAllPassengersIn.Raise(); }

// --- Skipping ---

void DeparturePoint::SkipAllPassengersToBus() { GetComponent<people::PassengerSpawnSystem>()->LetAllIn(); }

} // namespace facilities
