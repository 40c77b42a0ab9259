// The road graph while a tile comes or goes, and ways over three tiles.

#include "engine/World.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/TilePaths.h"
#include "game/world/tiles/TileTemplates.h"

#include <benchmark/benchmark.h>

namespace traffic {
namespace {

using engine::SceneObject;

// Times a city tile joining and leaving the shared road graph, and a search for a way across three
// tiles. A Tile makes its object and two path assets in the world, fills them from the "city" plan
// and lines up along z by its number. Nothing is in the graph until Come registers both assets,
// and Go takes them out again. Both benchmarks clear the world before they make tiles, and let
// each tile that came go at the end, so that no placement is left for the next one.
struct Tile {
    SceneObject& root = SceneObject::Create("Tile");
    LocalPathAsset& roads = engine::CreateAsset<LocalPathAsset>("roads");
    LocalPathAsset& footpaths = engine::CreateAsset<LocalPathAsset>("footpaths");

    // The members' initializers have made the object and both assets before this body runs, so it
    // can fill them at once.
    explicit Tile(int place) {
        const auto plan = world::TileTemplates::GetPlan("city");
        TilePaths::FillRoads(*plan, roads);
        TilePaths::FillFootpaths(*plan, footpaths);
        root.SetPosition({0, 0, world::tileSize * static_cast<float>(place)});
    }
    void Come() {
        LocalPathCollection::RegisterPlacement(&roads, &root);
        LocalPathCollection::RegisterPlacement(&footpaths, &root);
    }
    // Takes the same pairs of asset and object as Come, in reverse order.
    void Go() {
        LocalPathCollection::UnregisterPlacement(&footpaths, &root);
        LocalPathCollection::UnregisterPlacement(&roads, &root);
    }
};

void CityJoinsAndLeavesRoadGraph(benchmark::State& state) {
    engine::World::Clear();
    Tile first(0), second(1), third(2);
    // Two cities stay for the whole run, so the third joins a graph that is already filled. Each
    // pass ends with its leaving, so the next begins with the same two.
    first.Come();
    second.Come();
    for ([[maybe_unused]] auto _ : state) {
        third.Come();
        third.Go();
    }
    first.Go();
    second.Go();
}
BENCHMARK(CityJoinsAndLeavesRoadGraph)->Unit(benchmark::kMillisecond);

void WayOverThreeCities(benchmark::State& state) {
    engine::World::Clear();
    Tile tiles[] = {Tile(0), Tile(1), Tile(2)};
    for (Tile& tile : tiles) {
        tile.Come();
    }
    const engine::Ref<IPathQueryService> graph = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    int from = 0, to = 0;
    // Both ends have the same x and are 3,000 units apart in z, the direction in which the tiles
    // are lined up.
    graph->TryGetNearestWaypoint({-7.25f, 0, -500}, 20, from, WaypointType::Vehicle);
    graph->TryGetNearestWaypoint({-7.25f, 0, 2500}, 20, to, WaypointType::Vehicle);
    const int gps = WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");
    // Outside the loop, so that passes share one vector and the count of steps can be read after
    // the last.
    std::vector<RoutePathStep> route;
    for ([[maybe_unused]] auto _ : state) {
        graph->TryFindPath(from, to, route, {.includeLaneChanges = true, .blockedTags = 0, .allowedTags = gps});
    }
    state.counters["steps"] = static_cast<double>(route.size());
    for (Tile& tile : tiles) {
        tile.Go();
    }
}
BENCHMARK(WayOverThreeCities)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace traffic
