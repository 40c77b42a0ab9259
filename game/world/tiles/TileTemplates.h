#pragma once
// TileTemplates: each tile of the catalogue, planned and built once. A tile's scene holds a copy of its template.
//
//   TileTemplates::Prepare("city");                          // behind a loading screen: some tenths of a second
//   engine::Scenes::Load(GetTileSceneIndex("city"), engine::SceneLoadMode::Additive);

#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <memory>
#include <string_view>

namespace world {

class TileTemplates {
public:
    // Makes the templates and scenes of all tiles known.
    static void Register();

    // Made at first use, on any thread, and kept. Throws std::invalid_argument for a tile that isn't in the catalogue.
    static std::shared_ptr<const TilePlan> GetPlan(std::string_view name);

    // The template, built at first use.
    static engine::SceneObject& Prepare(std::string_view name);
    // Prepares the scene of a tile for which that hasn't been done yet. False if there is none.
    static bool PrepareAnotherScene();
};

// On the root of each laid tile: what it was made from, in the root's frame.
class PlannedTile : public engine::Component {
    COMPONENT(PlannedTile, Component)

public:
    std::shared_ptr<const TilePlan> plan;

    FIELDS(plan)
};

} // namespace world
