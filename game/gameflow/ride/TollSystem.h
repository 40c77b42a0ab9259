#pragma once
// TollSystem: what the road itself costs: the toll plazas and weighbridges on the tiles of the ride. What is paid there
// is in the ride's description, and with it in the checkpoint: a player who goes on with a ride neither pays twice nor
// gets away with it.

#include "game/gameflow/ride/RideSystem.h"

#include <vector>

namespace facilities {
class TollController;
class TollMenu;
class WeightTollController;
} // namespace facilities

namespace gameflow {

class TollSystem : public RideSystem {
    COMPONENT(TollSystem, RideSystem)

public:
    engine::Ref<facilities::TollMenu> _tollMenu;
    engine::Ref<facilities::WeightTollController> _weightTollController;
    FIELDS(_tollMenu, _weightTollController)

    // Those on the tiles that are there.
    std::vector<engine::Ref<facilities::TollController>> GetTollControllers() const;

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void HandleBusReady();
    void Open(engine::SceneObject& tile);
    void HandlePaid();

    std::vector<engine::Ref<facilities::TollController>> _tollControllers;
};

} // namespace gameflow
