#pragma once
// PassengerSpawnSystem: the people who wait at a stop, for one bus or for whichever comes. It says when the last of
// them has got in.

#include "game/people/passengers/Luggage.h"
#include "game/people/passengers/NPCObjectPool.h"
#include "game/people/places/PlayerPositionGrid.h"

namespace people {

class PassengerSpawnSystem : public engine::Component {
    COMPONENT(PassengerSpawnSystem, Component)

public:
    using Agent = engine::Ref<CommonPassengerAgent>;

    engine::Ref<NPCPoolData> _poolData;
    engine::Ref<LuggagePoolData> _luggagePoolData; // none for no luggage
    std::vector<engine::Ref<engine::SceneObject>> _spawnpoints;
    float _luggageSpawnRate = 0.5f; // share of the people
    float _spawnSpread = 2.5f;      // metres around a spawn point
    // An open bus that nobody has got into for so many seconds gets one of them at once: nobody keeps it for ever.
    float _longestStandstill = 45.0f;
    FIELDS(_poolData, _luggagePoolData, _spawnpoints, _luggageSpawnRate, _spawnSpread, _longestStandstill)

    engine::Event<> OnAllPassengerOnBoarded;
    // One of them stands at the door and waits for his answer: nobody is stuck. Made at run time.
    bool isDriverAsked = false;

    const std::vector<engine::Ref<engine::SceneObject>>& GetSpawnPoints() const { return _spawnpoints; }
    void SetSpawnPointsExternal(std::vector<engine::Ref<engine::SceneObject>> points) {
        _spawnpoints = std::move(points);
    }
    // Those who haven't got in yet.
    const std::vector<Agent>& GetSpawnedPassengers() const { return _spawnedPassengers; }

    // Without a bus they wait until somebody gives them one.
    void SpawnPassengers(engine::Ref<vehicle::IBus> bus, int count, bool boardOnSpawn = false);
    // All who still wait sit in the bus at once.
    void LetAllIn();
    // He doesn't wait any more, for whatever reason.
    void RemovePassenger(Agent agent);
    // All who still wait go back to their pools.
    void DespawnPassengers();

private:
    void EachFrame();
    bool SpawnPassenger(const engine::Ref<vehicle::IBus>& bus, bool boardOnSpawn, int& luggageBudget);
    engine::Vector3 DrawPlace() const; // near any spawn point
    void GiveLuggage(const NPCBase& npc, int& luggageBudget);
    void HandleBoarded(const PassengerParam& param) { RemovePassenger(param.passengerAgent); }
    void LetIn(Agent agent);
    void LetNearestIn(const std::vector<Agent>& boarding);

    std::vector<Agent> _spawnedPassengers;
    engine::Ref<engine::SceneObject> _npcParent;
    bool _areForOneBus = false;
    float _standstill = 0.0f; // seconds
};

// People who are just there, while the player's bus is near.
class NonPassengerSpawnSystem : public EntityBase {
    COMPONENT(NonPassengerSpawnSystem, EntityBase)

public:
    engine::Ref<NPCPoolData> _poolData;
    int _gridCheckRadius = 3; // cells at which they come; they go three further away
    int _maxNPCCount = 5;
    std::vector<engine::Ref<engine::SceneObject>> _spawnpoints;
    engine::Ref<PlayerPositionGridReference> _playerPositionGridReference;
    FIELDS(_poolData, _gridCheckRadius, _maxNPCCount, _spawnpoints, _playerPositionGridReference)

    void SpawnNPCs();
    void DespawnNPCs();

protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void HandlePlayerMoved(foundation::GridCell cell);

    std::vector<engine::Ref<NPCBase>> _spawnedNPCs;
    bool _isActive = false;
    engine::Ref<engine::SceneObject> _npcParent;
};

} // namespace people
