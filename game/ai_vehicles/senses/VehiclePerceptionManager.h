#pragma once
// VehiclePerceptionManager: looks for all vehicles with a VehicleSensor at what is around them: each 15 times a second
// near the cameras, and less often far away. It also tells who has to give way to the player's horn.

#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/grid/EntityBase.h"
#include "game/foundation/grid/GridQueries.h"
#include "game/foundation/helpers/RuntimePlayerData.h"

#include <array>
#include <memory>
#include <span>
#include <unordered_map>

namespace ai_vehicles {

class VehiclePerceptionManager : public engine::Component {
    COMPONENT(VehiclePerceptionManager, Component)

public:
    static constexpr int executionOrder = -90; // drivers think afterwards
    static constexpr int NeighbourSlots = 8;

    float senseHz = 15.0f;      // 0 looks in each frame
    float nearDistance = 45.0f; // metres from the camera up to which vehicles look each time,
    float midDistance = 110.0f; // each second time,
    float farDistance = 220.0f; // and each fourth; farther ones each eighth
    FIELDS(senseHz, nearDistance, midDistance, farDistance)

    static engine::Ref<VehiclePerceptionManager> GetInstance();    // made at first use
    static engine::Ref<VehiclePerceptionManager> TryGetInstance(); // none when nobody has needed it yet

    void Register(VehicleSensor& sensor);
    void Unregister(SensorId id);
    int GetSensorCount() const { return static_cast<int>(_sensors.size()); }

    // How many vehicles are within 75 m, the player's too; the nearest ones go into `hits`, by distance. -1 when nobody
    // has counted yet.
    int GetNeighbours(SensorId id, std::span<foundation::NearbyEntityHit> hits) const;
    // It looks each so many times; false for a sensor that isn't on.
    bool TryGetSenseStride(SensorId id, int& stride) const;

    // The player's bus; none without a ride.
    engine::Ref<engine::SceneObject> GetPlayerTransform() const;

private:
    struct Sensor {
        engine::Ref<VehicleSensor> sensor;
        int stride = 1;
        int phase = 0;
        double nextSideScan = 0.0;
        double rearArmUntil = 0.0;
        int neighbourTotal = -1;
        std::array<foundation::NearbyEntityHit, NeighbourSlots> neighbours{};
    };

    void WhenCreated();
    void WhenDestroyed();
    void EachFrame();

    const Sensor* Find(SensorId id) const;
    void TickHorn(double now);
    engine::Ref<VehicleSensor> FindWhoHearsTheHorn() const;
    void RefreshStrides();
    void Sense(Sensor& sensor, double now);
    void CountNeighbours(const std::vector<int>& active);
    void FollowPlayer(engine::Ref<engine::SceneObject> player);

    std::vector<Sensor> _sensors;
    std::unordered_map<SensorId, int> _idToIndex;
    std::int64_t _frame = 0; // times that it has looked
    float _senseTimer = 0.0f;

    engine::Ref<foundation::RuntimePlayerData> _runtimePlayerData;
    std::unique_ptr<foundation::TransformGridEntity> _playerGridEntity; // so that others find the player

    bool _hornHeld = false;
    engine::Ref<VehicleSensor> _nearestFrontVehicleOfPlayer; // has to give way
    double _giveWayUntil = 0.0;
    std::unordered_map<SensorId, double> _giveWayCooldown;

    static inline engine::Ref<VehiclePerceptionManager> _instance;
};

} // namespace ai_vehicles
