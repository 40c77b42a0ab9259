#pragma once
// AIStopSlotHandler: buses of other companies that wait at a bus stand, in bays where the player's never halts.

#include "engine/scene/Component.h"

namespace facilities {

class AIStopSlotHandler : public engine::Component {
    COMPONENT(AIStopSlotHandler, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _staticBusSpawnPoints; // middles of the buses
    FIELDS(_staticBusSpawnPoints)

    // A copy of any of these at each place. Where they stand already, nothing happens.
    void SpawnBusAtStopPoints(const std::vector<engine::Ref<engine::SceneObject>>& templates);
    bool AreBusesThere() const { return _areThere; }

private:
    bool _areThere = false;
};

} // namespace facilities
