/*
 * Keeps a list of clients in step with a hash grid and refreshes both from one endless routine.
 * Initialize adds clients and starts that routine, which wakes every quarter second. A round drops
 * destroyed clients, then gives the others their neighbours and files them anew, where their flags
 * ask for it.
 */
#include "game/foundation/grid/SpatialGridManager.h"

#include <algorithm>

namespace foundation {

using engine::Ref;

COMPONENT_CODE(SpatialGridManager)

void SpatialGridManager::Initialize(const std::vector<Ref<GridClient>>& gridClients) {
    for (const Ref<GridClient>& client : gridClients) {
        AddClient(*client);
    }
    if (!_updating) {
        _updating = StartRoutine(KeepUpdating());
    }
}

void SpatialGridManager::AddClient(GridClient& gridClient) {
    if (std::ranges::find(_gridClients, Ref(&gridClient)) != _gridClients.end()) {
        return;
    }
    // UpdateClient comes before filing, because the grid files a client under the box that it
    // reports at that moment.
    gridClient.UpdateClient();
    _spatialHashGrid.InsertItem(gridClient);
    _gridClients.emplace_back(&gridClient);
}

void SpatialGridManager::RemoveClient(GridClient& gridClient) {
    _spatialHashGrid.RemoveItem(gridClient);
    std::erase(_gridClients, Ref(&gridClient));
}

engine::Routine SpatialGridManager::KeepUpdating() {
    for (;;) {
        co_await engine::Seconds(0.25);
        UpdateClients();
    }
}

void SpatialGridManager::UpdateClients() {
    std::erase(_gridClients, nullptr); // destroyed without leaving
    for (const Ref<GridClient>& client : _gridClients) {
        // The search runs before the client itself is refiled, so neighbours earlier in the list
        // are already at their new place and later ones still at their last.
        if (client->shouldUpdateNearbyClients) {
            client->nearByClients =
                _spatialHashGrid.FindNearByObjects(*client, client->GetSearchMin(), client->GetSearchMax());
        }
        if (client->shouldUpdateSelf) {
            _spatialHashGrid.UpdateItem(*client);
        }
    }
}

} // namespace foundation
