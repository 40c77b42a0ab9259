#include "game/people/places/PlayerPositionGrid.h"

#include "game/people/places/DestinationPoint.h"
#include "game/vehicle/PlayerBus.h"

namespace people {

using engine::Ref;

COMPONENT_CODE(DestinationPoint)
COMPONENT_CODE(PlayerPositionGrid)
DATA_ASSET_CODE(PlayerPositionGridReference)

void PlayerPositionGridReference::SetPlayerPositionGrid(Ref<PlayerPositionGrid> grid, bool replaceOlder) {
    if (_playerPositionGrid && !replaceOlder) {
        return;
    }
    Disconnect();
    _playerPositionGrid = grid;
    GridData::AddUpdateData(grid, GetId(), [this](foundation::GridCell cell) { OnPlayerPositionUpdated.Raise(cell); });
    OnPlayerPositionUpdated.Raise(grid->GetWorldGridPosition());
}

void PlayerPositionGridReference::RemovePlayerPositionGrid(Ref<PlayerPositionGrid> grid) {
    if (grid == _playerPositionGrid) {
        Disconnect();
        _playerPositionGrid = nullptr;
    }
}

void PlayerPositionGridReference::Disconnect() { GridData::RemoveUpdateData(_playerPositionGrid, GetId()); }

void PlayerPositionGridReference::UpdateGridReference() {
    if (_playerPositionGrid) {
        GridData::CheckGridPositionUpdate(_playerPositionGrid);
    }
}

Ref<PlayerPositionGridReference> PlayerPositionGrid::GetPlayers() {
    static const Ref<PlayerPositionGridReference> reference =
        &engine::CreateAsset<PlayerPositionGridReference>("Player's Place");
    return reference;
}

void PlayerPositionGrid::FitPlayerBuses() {
    [[maybe_unused]] static const engine::Token once = vehicle::OnPlayerBusMade.Add(
        [](const world::Bus& bus) { bus.root->AddComponent<PlayerPositionGrid>()._gridReference = GetPlayers(); });
}

void PlayerPositionGrid::WhenEnabled() {
    EntityBase::WhenEnabled();
    if (_gridReference) {
        _gridReference->SetPlayerPositionGrid(this, true);
    }
}

void PlayerPositionGrid::WhenDisabled() {
    if (_gridReference) {
        _gridReference->RemovePlayerPositionGrid(this);
    }
    EntityBase::WhenDisabled();
}

} // namespace people
