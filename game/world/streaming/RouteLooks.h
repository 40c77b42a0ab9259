#pragma once
// RouteLooks: what tells one stretch of a route from another although both are laid with the same tiles: which cities
// the boards name, in which script shops have their signs, and the mountains far away.

#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/world/content/Roadsides.h"

#include <cstddef>
#include <memory>
#include <span>
#include <vector>

namespace world {

class AssignedTerrainInfo;

class RouteLooks {
public:
    // For a new route, behind the loading screen: paints the boards of all its cities.
    void Begin(std::vector<engine::Ref<AssignedTerrainInfo>> tiles);

    // Names the cities on the boards of a tile that was just laid.
    void NameBoards(engine::SceneObject& root, const AssignedTerrainInfo& tile) const;

    // Each frame, with the tile that the player is on. Nothing happens for one that isn't of the route.
    void Follow(int tile);

    // Takes the mountains out of the sky again.
    static void End();

private:
    bool IsCity(int tile) const;
    // The first city from this tile on, in steps of `step`; Default when there is none.
    CityID FindCity(int tile, int step) const;
    StateID FindState(int tile) const;
    const FarMountains& FindMountains(int tile) const;
    // Where the roads lead that the route doesn't take.
    std::vector<CityID> FindOtherNeighbours(CityID city, std::span<const CityID> named) const;

    std::vector<engine::Ref<AssignedTerrainInfo>> _tiles;
    FarMountains _mountains; // that the sky shows
    std::vector<std::shared_ptr<engine::Material>>
        _boards; // of its cities, so that they are there when they are needed
};

} // namespace world
