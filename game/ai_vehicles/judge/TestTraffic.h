#pragma once
// TestTraffic: as many AI vehicles as were asked for, on all roads of the scene and for as long as it runs, whoever
// looks at them. Those that come to the end of the roads begin again somewhere else.

#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/world/vehicles/VehicleClasses.h"

namespace ai_vehicles {

class TestTraffic : public engine::Component {
    COMPONENT(TestTraffic, Component)

public:
    int vehicles = 60;
    int queue = 0; // of them, that stand behind the player's bus at the beginning
    std::vector<world::VehicleKind> kinds = engine::EnumValues<world::VehicleKind>();
    FIELDS(vehicles, queue, kinds)

private:
    using Driver = engine::Ref<BehaviourTreeVehicleBrain>;

    void WhenStarted();
    void EachFrame();

    void AddVehicle();
    void StandBehindBus();
    static bool LeavesRoads(const BehaviourTreeVehicleBrain& driver);
    bool TryPlace(BehaviourTreeVehicleBrain& driver);
    void Place(BehaviourTreeVehicleBrain& driver, const traffic::RuntimeWaypoint& waypoint, float speed);
    bool IsFree(const traffic::RuntimeWaypoint& waypoint, const BehaviourTreeVehicleBrain& driver) const;

    engine::Ref<foundation::RuntimePlayerData> _player;
    std::vector<Driver> _drivers;
    std::vector<int> _entries; // waypoints at which somebody may begin
};

} // namespace ai_vehicles
