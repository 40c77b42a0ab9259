#pragma once
// RideSystem: one of the systems of the ride controller, as a component beside it. What happens to all of them is told
// to each by the controller, in its order, so that they needn't listen to each other.

#include "engine/scene/Component.h"

namespace world {
class AssignedTerrainInfo;
class RoadSetData;
class TerrainRoot;
} // namespace world

namespace gameflow {

struct CheckPointSaveDataItem;
class GameManager;

class RideSystem : public engine::Component {
    COMPONENT(RideSystem, Component)
    friend class GameManager;

public:
    GameManager& GetRide() const { return *_ride; }

protected:
    // The controller was enabled: listen to others. Their objects stand, but may not have woken yet.
    virtual void Bind() {}
    virtual void Unbind() {}
    virtual void Tick() {} // each frame

    // A tile of the route stands, and its roads are joined to the others. The first one comes before the bus.
    virtual void TileReady(world::RoadSetData& /*roads*/, world::AssignedTerrainInfo& /*info*/) {}
    virtual void TileGone(world::AssignedTerrainInfo& /*info*/, world::TerrainRoot& /*root*/) {}

    // Writes down what it must know when the ride is left now and gone on with later.
    virtual void Keep(CheckPointSaveDataItem& /*left*/) const {}
    // Goes on with such a ride. Its bus stands where it was left, with all who were in it, behind the loading screen.
    virtual void Resume(const CheckPointSaveDataItem& /*left*/) {}

private:
    engine::Ref<GameManager> _ride;
};

} // namespace gameflow
