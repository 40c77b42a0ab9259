#pragma once
// RuntimePlayerData: the data asset through which the ride tells everyone which bus is the player's.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace foundation {

class RuntimePlayerData : public engine::DataAsset {
    DATA_ASSET(RuntimePlayerData, DataAsset)

public:
    float Speed = 0.0f;         // for the map's camera, as the asset says
    int lastWaypointIndex = -1; // made at run time

    FIELDS(Speed)

    bool HasPlayer() const { return static_cast<bool>(_player); }
    engine::Ref<engine::SceneObject> GetPlayer() const { return _player; }
    // None when the bus is gone.
    void SetPlayer(engine::Ref<engine::SceneObject> player);
    void ResetData();

    engine::Event<engine::Ref<engine::SceneObject>> OnPlayerUpdated;

private:
    engine::Ref<engine::SceneObject> _player;
};

// Makes an object of the scene the player's.
class RuntimePlayerDataInjector : public engine::Component {
    COMPONENT(RuntimePlayerDataInjector, Component)

public:
    engine::Ref<RuntimePlayerData> runtimePlayerData;
    engine::Ref<engine::SceneObject> playerObj;

    FIELDS(runtimePlayerData, playerObj)

private:
    void WhenCreated() { runtimePlayerData->SetPlayer(playerObj); }
};

} // namespace foundation
