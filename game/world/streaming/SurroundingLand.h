#pragma once
// SurroundingLand: lays land without roads around the tiles of the route, so that the world doesn't end beside the
// road. A cell has land until a tile of the route comes into it. The same trees grow there as on the nearest tile, and
// mountains stand where that lies in the hills, but not where the road leads on.

#include "game/world/streaming/ITerrainLoader.h"

#include <map>
#include <optional>

namespace world {

class SurroundingLand : public engine::Component {
    COMPONENT(SurroundingLand, Component)

public:
    engine::Ref<ITerrainLoader> loader;
    FIELDS(loader)

    int GetCount() const { return static_cast<int>(_land.size()); }

private:
    using Cell = std::pair<int, int>;

    void WhenStarted();
    engine::Routine Keep();
    std::optional<Cell> FindBareCell() const;
    bool IsNearRoute(Cell cell) const;
    bool IsSea(Cell cell) const;   // beyond a coast
    bool IsTaken(Cell cell) const; // by a tile of the route that is there or on its way
    std::string ChooseTile(Cell cell, TerrainPresetType landscape) const;
    std::shared_ptr<const GOModifierInputData> FindDressing(Cell cell) const;
    void RemoveFar();

    engine::Ref<engine::SceneObject> _unfinished; // above land that isn't to be seen yet
    std::map<Cell, engine::Ref<engine::SceneObject>> _land;
};

} // namespace world
