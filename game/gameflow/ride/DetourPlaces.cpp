#include "game/gameflow/ride/DetourPlaces.h"

#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/ui/messages/Toast.h"

#include <algorithm>

using namespace engine;

namespace gameflow {

template <class Station>
static std::vector<Vector3> ListBoxes(const std::vector<Ref<Station>>& stations) {
    std::vector<Vector3> places;
    for (const Ref<Station>& station : stations) {
        places.push_back(station->stopMarker->GetObject().GetPosition());
    }
    return places;
}

std::vector<Vector3> DetourPlaces::Get(DetourType detour) const {
    return detour == DetourType::RestStop ? GetRide().rest->GetPlaces()
           : detour == DetourType::Wash   ? ListBoxes(GetRide().stations->GetWashBays())
                                          : ListBoxes(GetRide().stations->GetPetrolBunkItems());
}

float DetourPlaces::MeasureToNearest(DetourType detour) const {
    float least = infinity;
    for (const Vector3 place : Get(detour)) {
        least = std::min(least, GetRide().gps->MeasureWay(place));
    }
    return least;
}

float DetourPlaces::MeasureToLaterStation() const {
    return GetRide().gps->way->GetGuide().MeasureToFuelStation(GetRide().checkPoints->GetTerrainIDIndex() + 1);
}

// From the wrong side of the road, or out of a field, no way leads to those ahead either, nor to where the ride ends.
bool DetourPlaces::ArePassed(const std::vector<Vector3>& places) const {
    const int end = FindLane(GetRide().destination->GetRouteEnd());
    const int lane = FindLaneTowards(GetRide().bus->TruckTransform->GetPosition(), end);
    const auto isAhead = [lane](int place) { return BusWay::Find(lane, place).length < infinity; };
    return isAhead(end) && std::ranges::none_of(places, [&](Vector3 place) { return isAhead(FindLane(place)); });
}

bool DetourPlaces::IsAnyLeft(DetourType station) const {
    return MeasureToNearest(station) < infinity || !ArePassed(Get(station)) || MeasureToLaterStation() < infinity;
}

// Whoever still sees one wouldn't believe that there is none.
void DetourPlaces::TellNoneLeft(DetourType station) const {
    const bool isWash = station == DetourType::Wash;
    if (IsPastEntryOf(station)) {
        ui::ShowToast(isWash ? "You have passed the turn to this wash."
                             : "You have passed the turn to this fuel station.");
    } else {
        ui::ShowToast(isWash ? "No wash is left on your way." : "No fuel station is left on your way.");
    }
}

bool DetourPlaces::IsPastEntryOf(DetourType station) const {
    constexpr float inSight = 90.0f, beside = 30.0f; // metres
    const SceneObject& bus = *GetRide().bus->TruckTransform;
    std::vector<Vector3> places = Get(station);
    std::erase_if(places, [&](Vector3 place) {
        const Vector3 seen = bus.InverseTransformPoint(place);
        return seen.z < 0.0f || seen.z > inSight || seen.x > 0.0f || seen.x < -beside;
    });
    return !places.empty() &&
           std::ranges::none_of(places, [this](Vector3 place) { return GetRide().gps->MeasureWay(place) < infinity; });
}

bool DetourPlaces::CanPlanBreak() const {
    return !GetRide().destination->GetNeedToVisitRestStop() && !GetRide().rest->IsBusAtOne() &&
           (GetRide().rest->FindLaterTile() || MeasureToNearest(DetourType::RestStop) < infinity);
}

bool DetourPlaces::IsBeyondRestStop(Vector3 place) const {
    const std::vector<Vector3> stops = GetRide().rest->GetPlaces();
    return GetRide().destination->GetNeedToVisitRestStop() && !stops.empty() &&
           std::ranges::none_of(stops, [lane = FindLane(place)](Vector3 stop) {
               return BusWay::Find(lane, FindLane(stop)).length < infinity;
           });
}

} // namespace gameflow
