#pragma once
// PedPoiMarker: a place in the street that people go to: a bench, a tea stall, a shop. It binds itself to the footpath
// beside it, and knows where somebody stands or sits there, so that nobody blocks the footpath.
//
//   Vector3 place; Quaternion facing;
//   if (marker->TryTakePlace(moverId, place, facing)) ...    // until GiveBackPlace
//
// PedPoiRegistry finds the nearest ones.

#include "game/foundation/grid/EntityBase.h"
#include "game/people/street/PedTypes.h"

#include <optional>
#include <vector>

namespace people {

struct PedSensorResult;

// Seen from its marker.
struct PedPlace {
    engine::Vector3 position;
    float yaw = 0.0f; // degrees
    RECORD(PedPlace, position, yaw)
};

class PedPoiMarker : public foundation::EntityBase {
    COMPONENT(PedPoiMarker, EntityBase)

public:
    PedPoiType PoiType = PedPoiType::Bench;
    float _waypointSearchRadius = 10.0f; // metres
    std::vector<PedPlace> places;        // none: everybody stands on the footpath
    FIELDS(PoiType, _waypointSearchRadius, places)

    foundation::GridEntityType GetEntityType() const override { return foundation::GridEntityType::Interactable; }
    foundation::GridMobilityType GetMobilityType() const override { return foundation::GridMobilityType::Static; }
    engine::Vector3 GetWorldPosition() const override;

    // Of the footpath beside it; -1 until there is one.
    int GetNearestWaypointId() const { return NearestWaypointId; }

    // Any that is free. False when all are taken.
    bool TryTakePlace(int moverId, engine::Vector3& position, engine::Quaternion& facing);
    void GiveBackPlace(int moverId);

    // One with a free place that is bound to this waypoint.
    static engine::Ref<PedPoiMarker> FindAt(int waypoint, PedPoiType type);

private:
    void WhenEnabled() override;
    void WhenStarted() { Bind(); }
    void WhenDisabled() override;
    void Bind();

    int NearestWaypointId = -1;
    std::vector<int> _guests; // by place; 0 is free
};

struct PedPoiRegistry {
    // Fills in the nearest marker of each type within the radius, and leaves the others.
    static void QueryAll(engine::Vector3 position, float radius, PedSensorResult& result);
};

} // namespace people
