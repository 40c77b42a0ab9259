#include "game/facilities/events/RoadEventWarning.h"

#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/brain/LanesBeside.h"
#include "game/facilities/stops/MapMark.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/ui/messages/Toast.h"

#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(RoadEventWarning)

static const char* GetText(RoadEventType type) {
    switch (type) {
    case RoadEventType::PoliceCheck:
    case RoadEventType::PoliceCheckPost:
        return "Police check ahead: take the right lane";
    case RoadEventType::Breakdown:
        return "Breakdown ahead: take the right lane";
    case RoadEventType::Barricade:
    case RoadEventType::TrafficRegulatorBarricade:
        return "Left lane closed ahead: take the right one";
    }
}

void RoadEventWarning::Attach(SceneObject& event, RoadEventType type) {
    event.AddComponent<RoadEventWarning>()._text = GetText(type);
    MapMark::Add(event, MapMarkKind::Warning);
}

// People wait for him before it, on the left: he is told once he has been there, or has passed them.
bool RoadEventWarning::IsHaltBefore(float bus) const {
    constexpr float passed = 20.0f; // metres behind them: he may halt anywhere in their box
    const Ref<MapMark> people = MapMark::FindNext(MapMarkKind::People);
    const float along = people ? GetObject().InverseTransformPoint(people->GetPlace()).z : infinity;
    return along + passed > bus && along < 0.0f;
}

// On a road with one lane for each way, the one on his right isn't for him.
static bool IsNextLaneForOthers(Vector3 bus) {
    constexpr float reach = 10.0f; // metres
    const Ref<traffic::RuntimePathMergeSystem> graph = traffic::RuntimePathMergeSystem::TryGetInstance();
    const Ref<traffic::IPathQueryService> roads = graph ? graph->GetPathQuery() : nullptr;
    int lane = traffic::noWaypoint;
    return roads && roads->TryGetNearestWaypoint(bus, reach, lane, traffic::WaypointType::Vehicle) &&
           ai_vehicles::FindOncomingWidth(*roads, lane) > 0.0f;
}

// Whoever comes towards it on its side of the road. A bus that stands may be at a pump or in a wash, whose panel the
// words would cover: its driver reads them when it goes on.
void RoadEventWarning::EachFrame() {
    const Ref<VehicleController> bus = VehicleController::GetActive();
    if (_isTold || !bus) {
        return;
    }
    constexpr float firstCone = -30.0f, ahead = 220.0f, road = 20.0f; // metres; before the way leads aside
    constexpr float rolling = 1.0f;                                   // m/s
    const Vector3 place = GetObject().InverseTransformPoint(bus->GetObject().GetPosition());
    const bool isComing = bus->GetSpeed() > rolling && place.z < firstCone && place.z > firstCone - ahead &&
                          std::abs(place.x) < road - 0.5f * place.z && // it may bend
                          Dot(bus->GetObject().GetForward(), GetObject().GetForward()) > 0.5f;
    if (isComing && !IsHaltBefore(place.z) && !IsNextLaneForOthers(bus->GetObject().GetPosition())) {
        _isTold = true;
        ui::ShowToast(_text);
    }
}

} // namespace facilities
