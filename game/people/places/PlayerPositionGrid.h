#pragma once
// PlayerPositionGrid: the cell that the player's bus is in. Listeners hear of a change from the asset that they share
// with the bus.

#include "engine/assets/DataAsset.h"
#include "game/people/places/GridData.h"

namespace people {

class PlayerPositionGrid;

class PlayerPositionGridReference : public engine::DataAsset {
    DATA_ASSET(PlayerPositionGridReference, DataAsset)

public:
    engine::Event<foundation::GridCell> OnPlayerPositionUpdated;

    // A bus that is there already stays, unless the new one replaces it.
    void SetPlayerPositionGrid(engine::Ref<PlayerPositionGrid> grid, bool replaceOlder);
    void RemovePlayerPositionGrid(engine::Ref<PlayerPositionGrid> grid);
    engine::Ref<PlayerPositionGrid> TryGetPlayerPositionGrid() const { return _playerPositionGrid; }
    // Each frame of a ride.
    void UpdateGridReference();

private:
    void Disconnect();

    engine::Ref<PlayerPositionGrid> _playerPositionGrid;
};

class PlayerPositionGrid : public EntityBase {
    COMPONENT(PlayerPositionGrid, EntityBase)

public:
    engine::Ref<PlayerPositionGridReference> _gridReference;
    FIELDS(_gridReference)

    // The one that all buses of the player have.
    static engine::Ref<PlayerPositionGridReference> GetPlayers();
    static void FitPlayerBuses();

protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void EachFrame() {
        if (_gridReference) {
            _gridReference->UpdateGridReference();
        }
    }
};

} // namespace people
