#pragma once
// PedSensorManager: looks around for all pedestrians, a few of them in each frame: who is near, where the player is,
// and which places there are to go to. It also warns those to whom the player's bus comes too near.

#include "engine/scene/SceneObject.h"

#include <unordered_map>
#include <vector>

namespace people {

// Waypoints of the nearest place of each kind, or -1.
struct PedSensorResult {
    bool HasNearbyNPC = false;
    engine::Ref<engine::SceneObject> NearestNPCTransform;
    bool IsPlayerNearby = false;
    engine::Vector3 PlayerPosition;
    int NearbyBenchWaypointId = -1;
    int NearbyWallWaypointId = -1;
    int FoodSourceWaypointId = -1;
    int DrinkSourceWaypointId = -1;
    int ShopWaypointId = -1;
    int HidingSpotWaypointId = -1;
    bool HasInterestObject = false;
    engine::Vector3 InterestObjectPosition;

    static PedSensorResult Empty() { return {}; }
};

class IPedSensorTarget {
public:
    virtual int GetMoverId() const = 0;
    virtual void SetDistanceToPlayerSqr(float squaredDistance) = 0;
    virtual engine::Vector3 GetSensorPosition() const = 0;
    virtual engine::SceneObject& GetSensorTransform() const = 0;
    virtual void OnSensorUpdate(const PedSensorResult& result) = 0;
    // How dangerous something is to him, 0..1, and where it will be nearest.
    virtual void OnThreat(float level, engine::Vector3 position) = 0;

protected:
    ~IPedSensorTarget() = default;
};

class PedSensorManager : public engine::Component {
    COMPONENT(PedSensorManager, Component)

public:
    static constexpr int executionOrder = -50;

    float _npcSenseRadius = 8.0f; // metres, as all of these
    float _poiSenseRadius = 15.0f;
    float _playerSenseRadius = 12.0f;
    float _cullDistance = 80.0f; // from the player; beyond it nobody sees anything, and 0 is no end
    int _batchSize = 8;          // in each frame
    FIELDS(_npcSenseRadius, _poiSenseRadius, _playerSenseRadius, _cullDistance, _batchSize)

    static engine::Ref<PedSensorManager> GetInstance() { return Instance; }

    void SetPlayerTransform(engine::Ref<engine::SceneObject> player) { _playerTransform = player; }
    engine::Ref<engine::SceneObject> GetPlayerTransform() const { return _playerTransform; }
    void Register(engine::Ref<IPedSensorTarget> target);
    void Unregister(int moverId);
    int GetActiveCount() const { return static_cast<int>(_targets.size()); }
    double GetLastBatchMs() const { return _lastBatchMs; }

    // How dangerous a vehicle is to somebody at this place, 0..1.
    static float JudgeDanger(engine::Vector3 person, engine::Vector3 vehicle, engine::Vector3 velocity);

private:
    void WhenCreated();
    void WhenDestroyed();
    void EachFrame();
    void Sense(IPedSensorTarget& target) const;
    void FindNearestPedestrian(const IPedSensorTarget& target, PedSensorResult& result) const;
    void WarnOfPlayer() const;

    engine::Ref<engine::SceneObject> _playerTransform;
    std::vector<engine::Ref<IPedSensorTarget>> _targets;
    std::unordered_map<int, std::size_t> _places; // in these, by mover
    std::size_t _next = 0;
    double _lastBatchMs = 0.0;

    static inline engine::Ref<PedSensorManager> Instance;
};

} // namespace people
