#pragma once
// CountryModels: towns, trees, buses and ways as they stand on the map of the country, larger than life. Any thread may
// make them.

#include "engine/render/Mesh.h"
#include "game/country/CountryLand.h"

#include <vector>

namespace country {

class CountryModels {
public:
    CountryModels(const CountryPlan& plan, const CountryLand& land) : _plan(plan), _land(land) {}

    // All towns and trees, in pieces of which the camera sees a few.
    std::vector<engine::MeshData> MakeTownsAndWoods() const;

    // A ribbon over the land, between two shares of the way.
    engine::MeshData MakeRibbon(const Line& way, engine::Color color, float from, float to) const;
    static engine::MeshData MakeToyBus(engine::Color color);
    static engine::MeshData MakeDisc(engine::Color color); // where a way ends

private:
    void AddTown(engine::MeshData& mesh, const world::MapCity& city) const;
    void AddWoods(engine::MeshData& mesh, const engine::Rect& area) const;
    engine::Vector2 FindTemplePlace(const world::MapCity& city, float radius, float turn) const;
    void AddTree(engine::MeshData& mesh, const engine::MeshData& tree, engine::Vector2 place, float height) const;
    engine::Vector3 GetGround(engine::Vector2 place, float above = 0.0f) const;
    bool HasTrees(engine::Vector2 place) const;

    const CountryPlan& _plan;
    const CountryLand& _land;
};

} // namespace country
