#include "game/people/places/GridData.h"

#include "engine/assets/FullTypeName.h"

#include <algorithm>

namespace people {

using foundation::GridCell;

COMPONENT_CODE_AS(EntityBase, "people.EntityBase")

bool GridData::CheckGridPositionUpdate(const Entity& entity) {
    if (!entity) {
        return false;
    }
    const GridCell before = entity->GetWorldGridPosition();
    const GridCell now = foundation::GridMath::WorldToGrid(entity->GetWorldPosition(), GRID_SIZE);
    if (now == before) {
        return false;
    }
    TakeOutOf(before, entity);
    _gridEntityDataDict[now].push_back(entity);
    entity->OnGridPositionChanged(now);
    const auto listeners = _gridEntityUpdateData.find(entity->GetEntityId());
    if (listeners != _gridEntityUpdateData.end()) {
        for (const Listener& listener : std::vector(listeners->second)) {
            listener.callback(now);
        }
    }
    return true;
}

// Also what stands in the cell that a new entity believes to be in is found.
void GridData::AddGridObject(const Entity& entity) {
    if (!entity || CheckGridPositionUpdate(entity)) {
        return;
    }
    std::vector<Entity>& cell = _gridEntityDataDict[entity->GetWorldGridPosition()];
    if (std::ranges::find(cell, entity) == cell.end()) {
        cell.push_back(entity);
    }
}

void GridData::RemoveGridObject(const Entity& entity) {
    if (entity) {
        TakeOutOf(entity->GetWorldGridPosition(), entity);
    }
}

// Cells that nobody is in go, too: a company's buses see thousands of them.
void GridData::TakeOutOf(GridCell cell, const Entity& entity) {
    const auto found = _gridEntityDataDict.find(cell);
    if (found != _gridEntityDataDict.end() && std::erase(found->second, entity) > 0 && found->second.empty()) {
        _gridEntityDataDict.erase(found);
    }
}

void GridData::UpdateAllGridEntity() {
    for (const auto& [cell, entities] : std::map(_gridEntityDataDict)) {
        for (const Entity& entity : entities) {
            CheckGridPositionUpdate(entity);
        }
    }
}

void GridData::AddUpdateData(const Entity& entity, engine::Token token, CellCallback callback) {
    if (entity && callback) {
        _gridEntityUpdateData[entity->GetEntityId()].push_back({token, std::move(callback)});
    }
}

void GridData::RemoveUpdateData(const Entity& entity, engine::Token token) {
    const auto found = entity ? _gridEntityUpdateData.find(entity->GetEntityId()) : _gridEntityUpdateData.end();
    if (found == _gridEntityUpdateData.end()) {
        return;
    }
    std::erase_if(found->second, [token](const Listener& listener) { return listener.token == token; });
    if (found->second.empty()) {
        _gridEntityUpdateData.erase(found);
    }
}

void GridData::FindNearest(GridCell center, engine::Vector3 position, int radius,
                           const std::function<bool(const Entity&)>& isWanted,
                           const std::function<void(const Entity&)>& take) {
    float least = engine::infinity;
    for (int ring = 0; ring < radius && least == engine::infinity; ++ring) {
        for (int x = -ring; x <= ring; ++x) {
            for (int y = -ring; y <= ring; ++y) {
                const auto cell = _gridEntityDataDict.find({center.x + x, center.y + y});
                if (cell == _gridEntityDataDict.end()) {
                    continue;
                }
                for (const Entity& entity : cell->second) {
                    if (!entity) {
                        continue;
                    }
                    const float distance = (entity->GetWorldPosition() - position).SquareLength();
                    if (distance < least && isWanted(entity)) {
                        least = distance;
                        take(entity);
                    }
                }
            }
        }
    }
}

void GridData::Dispose() {
    _gridEntityDataDict.clear();
    _gridEntityUpdateData.clear();
}

} // namespace people
