/*
 * Opens a test scene with a way between two cities, laid and dressed place by place. A console
 * command keeps the two cities and opens the scene, Build puts the loaders and the route's stage
 * together, and OlderRoads takes over when the scene starts. It lays the way, lets the fillers
 * follow from its tiles, and dresses each tile as it loads. To the land it acts as one loader for
 * both kinds of tiles.
 */
#include "game/older/roads/OlderRoadsScene.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/scene/Scene.h"
#include "game/career/places/BusPlaces.h"
#include "game/devtools/route/RouteRide.h"
#include "game/devtools/route/RouteScene.h"
#include "game/devtools/testground/TestGround.h"
#include "game/older/roads/DummyTerrainLoader.h"
#include "game/older/roads/FactoryModifer.h"
#include "game/older/roads/MapModifier.h"
#include "game/older/roads/TerrainAdDisplayManager.h"
#include "game/older/roads/TerrainLoader.h"
#include "game/older/roads/TerrainLoadingUI.h"
#include "game/world/map/WorldMap.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/tiles/dressing/DressingModels.h"

#include <array>
#include <stdexcept>

using devtools::BuildRouteStage;
using devtools::OpenRoads;
using devtools::RouteStage;
using devtools::RunCommand;
using devtools::TestBase;
using devtools::TestPages;
using engine::Ref;
using world::TerrainID;

namespace older {

namespace {

constexpr const char* sceneName = "older roads";

struct Choice {
    TerrainID from = TerrainID::Chennai;
    TerrainID to = TerrainID::Madurai;
};

// Outlives a scene: Start sets it before the scene opens, and Build and WhenStarted read it. Until
// the command is used, it holds the two cities set above.
Choice choice;

// Lays the way once the map stands, lets its side roads go on, and dresses what comes.
class OlderRoads : public engine::Component, public world::ITerrainLoader {
    COMPONENT(OlderRoads, Component)

public:
    Ref<TerrainLoader> way;
    Ref<DummyTerrainLoader> fillers;
    Ref<world::RouteInfo> map;
    Ref<world::CustomBounds> reach;
    FIELDS(way, fillers, map, reach)

    // With the fillers.
    const std::vector<world::BoundsAndTerrainInfo>& GetBoundsAndTerrainInfos() const override { return _tiles; }
    std::shared_ptr<const world::GOModifierInputData> TryGetModifierInputData(
        std::string_view generatedTerrainID) const override {
        // The way's own data comes first. The fillers are asked for ids it has nothing for, and
        // the result is null if they have nothing either.
        const auto data = way->TryGetModifierInputData(generatedTerrainID);
        return data ? data : fillers->TryGetModifierInputData(generatedTerrainID);
    }

private:
    engine::Routine WhenStarted() {
        const auto tellLand = [this](world::AssignedTerrainInfo& tile) { OnTerrainWaking.Raise(tile); };
        way->OnTerrainWaking.Add(this, tellLand);
        fillers->OnTerrainWaking.Add(this, tellLand);
        way->OnTerrainLoad.Add(this, &OlderRoads::DressTile);
        fillers->OnTerrainLoad.Add(this, &OlderRoads::DressFiller);
        way->terrainLoadingUI->Open(); // while all tiles are prepared
        map->Init();
        map->InitializePath(choice.from, choice.to);
        // Leaves a frame for the loading screen before the long work below.
        co_await engine::NextFrame();
        world::DressingModels::Get(); // is made now, not when the first houses are to be seen
        way->Initialize(map->GetFullRoute(), reach, {});
        // The way has to be laid first: fillers keep out of its cells, and they are made from its
        // tiles.
        fillers->Initialize(way, reach);
        _tiles = way->GetBoundsAndTerrainInfos();
        for (const world::BoundsAndTerrainInfo& tile : _tiles) {
            fillers->InitializeDummyTerrain(*tile.assignedTerrainInfo);
        }
        const std::vector<world::BoundsAndTerrainInfo>& beside = fillers->GetBoundsAndTerrainInfos();
        _tiles.insert(_tiles.end(), beside.begin(), beside.end());
        // Comes last, because FindOpenSides asks for the fillers when a tile is dressed, and they
        // have to be complete by then.
        way->SetUpdateBool();
        fillers->SetUpdateBool();
    }

    void DressTile(world::AssignedTerrainInfo& tile, world::TerrainRoot& root) {
        root.GetComponent<world::RoadBlocksController>()->BlockDirectionsOtherThan(FindOpenSides(tile));
        Dress(tile, root);
    }

    void DressFiller(world::AssignedTerrainInfo& tile, world::TerrainRoot& root) {
        // The way lies on the filler's entry side, so that is the one side handed on as open.
        OpenRoads(tile, root, std::array{tile.entryDirection});
        Dress(tile, root);
    }

    void Dress(const world::AssignedTerrainInfo& tile, const world::TerrainRoot& root) {
        MapModifier& modifier = MapModifier::Add(root.GetObject());
        // Init starts the routine that raises the event, so the listener goes on first. No stand
        // is asked for below, which leaves each yard to the record or the town.
        modifier.OnBuildingsCreated.Add(this, &OlderRoads::DressStands);
        modifier.Init({tile.generatedTerrainID, TryGetModifierInputData(tile.generatedTerrainID), &reach->GetObject()});
    }

    // Each as the one that it is.
    void DressStands(MapModifier& tile) {
        auto& modifier = tile.GetObject().AddComponent<FactoryModifer>();
        // The buildings are done by now, so the stands bear their ids. Each round passes over
        // stands with other ids, and one whose id isn't in the list gets no banner.
        for (const auto& stand : engine::Resources::Load<career::FactoryInfo>("Career/Factories")->factoryDatas) {
            modifier.Initialize(*stand);
        }
    }

    // Beyond which a tile lies.
    std::vector<world::TerrainMergeDirection> FindOpenSides(const world::AssignedTerrainInfo& tile) const {
        std::vector<world::TerrainMergeDirection> open{tile.entryDirection, tile.exitDirection};
        for (const world::BoundsAndTerrainInfo& filler : fillers->GetBoundsAndTerrainInfos()) {
            const engine::Vector3 way =
                filler.assignedTerrainInfo->GetObject().GetPosition() - tile.GetObject().GetPosition();
            const world::TerrainMergeDirection entry = filler.assignedTerrainInfo->entryDirection;
            const world::TerrainMergeDirection side = world::TerrainMergeDirectionsHelper::GetOppositeDirection(entry);
            // A filler's entry faces the tile it was made for, so that tile's open side is the
            // opposite one. If the filler lies one tile size to the east, its entry is on its
            // west, and east is opened. Fillers of other tiles fail the comparison, as their
            // distance or direction differs.
            if (way == world::TerrainMergeDirectionsHelper::GetDirectionVector(side) * world::tileSize) {
                open.push_back(side);
            }
        }
        return open;
    }

    std::vector<world::BoundsAndTerrainInfo> _tiles;
};

COMPONENT_CODE(OlderRoads)

void Build(engine::Scene& scene) {
    engine::SceneObject& roads = scene.AddObject("Roads");
    auto& way = roads.AddComponent<TerrainLoader>();
    way.terrainLoadingUI = &TerrainLoadingUI::Add(scene);
    way.terrainAdDisplayManager = &roads.AddComponent<TerrainAdDisplayManager>();
    auto& fillers = roads.AddComponent<DummyTerrainLoader>();
    fillers.dummyRoadDatas = {{world::ConnectingRoadType::FourLane, "Vertical"}};
    const RouteStage stage = BuildRouteStage(scene, &way, choice.from, choice.to);
    auto& older = roads.AddComponent<OlderRoads>();
    older.way = &way;
    older.fillers = &fillers;
    older.map = stage.map;
    older.reach = stage.reach;
    // The stage was built with the bare way; from here on the land asks OlderRoads, and so learns
    // of the fillers, too.
    stage.land->loader = &older;
}

std::string Start(const std::vector<std::string>& arguments) {
    if (arguments.size() != 2) {
        throw std::invalid_argument("it needs two cities, as: roads.older Chennai Madurai");
    }
    choice = {world::WorldMap::FindCity(arguments[0]), world::WorldMap::FindCity(arguments[1])};
    return RunCommand(std::string("test.open ") + sceneName); // which tiles lie there is none of the player's records
}

const TestPages pages = {
    {sceneName, TestBase::Roads, "the way between two cities, laid place by place", [](engine::SceneObject&) {}}};

} // namespace

void RegisterOlderRoadsScene() {
    // Without this template the marks at the stands would find no banner to put there.
    FactoryModifer::Register();
    engine::Scenes::Register({.buildIndex = 112, .name = sceneName, .build = Build});
    engine::Console::Add("roads.older", "FROM TO: lays the way between two cities as older versions did", Start);
}

} // namespace older
