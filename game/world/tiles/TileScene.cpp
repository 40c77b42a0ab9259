#include "game/world/tiles/TileScene.h"

#include "engine/core/Console.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Scene.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/lamps/StreetLightManager.h"
#include "game/world/roads/ResourceFactoryItem.h"
#include "game/world/tiles/TileChecker.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <span>
#include <stdexcept>

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

struct Cell {
    int x, z;
    const char* tile;
    int turns;
};

// From the city over two kinds of highway to smaller towns, and round a bend to the hills.
constexpr Cell laid[] = {
    {0, 0, "city", 0},  {0, 1, "highway", 0},     {0, 2, "rest-bend", 2}, {-1, 2, "toll-road", 1}, {-2, 2, "town", 1},
    {0, -1, "rest", 0}, {0, -2, "small-town", 0}, {1, 0, "bend", 2},      {1, -1, "hill-town", 0},
};

// Those that one remembers, one behind the other.
constexpr Cell remembered[] = {
    {0, -5, "pass-rest", 0}, {0, -4, "ghat", 0}, {0, -3, "river", 0},    {0, -2, "village", 0}, {0, -1, "coast", 0},
    {0, 0, "forest", 0},     {0, 1, "lake", 0},  {0, 2, "wind-farm", 0}, {0, 3, "viaduct", 0},
};

std::span<const Cell> laidNow = laid;

Vector3 GetOrigin(const Cell& cell) {
    return {static_cast<float>(cell.x) * tileSize, 0, static_cast<float>(cell.z) * tileSize};
}

Quaternion GetTurn(const Cell& cell) { return Quaternion::Euler(0, 90.0f * static_cast<float>(cell.turns), 0); }

SceneObject& Lay(SceneObject& parent, const Cell& cell) {
    SceneObject& tile = engine::Instantiate(TileTemplates::Prepare(cell.tile), GetOrigin(cell), GetTurn(cell), &parent);
    tile.SetName(cell.tile);
    return tile;
}

// Buses to look at: in the bays of stands, and one on the way.
void AddBuses(SceneObject& tile, const TilePlan& plan) {
    const auto stand = [&](int waypoint) {
        const LaneWaypoint& place = plan.lanes.At(waypoint);
        AddBus(tile, "Bus").root->SetLocalPose(place.position, Quaternion::LookRotation(place.forward));
    };
    for (const PlannedForecourt& court : plan.forecourts) {
        if (court.kind == ForecourtKind::BusStand && court.side < 0) {
            stand(court.bays[0].waypoint);
            stand(court.bays[3].waypoint);
        }
    }
    if (plan.description.name == "highway") {
        stand(plan.exits[0].in[1] + 40);
    }
}

void BuildWith(engine::Scene& scene, std::span<const Cell> cells) {
    laidNow = cells;
    const auto [left, right] = std::ranges::minmax(cells, {}, &Cell::x);
    const auto [low, high] = std::ranges::minmax(cells, {}, &Cell::z);
    SceneObject& root = scene.AddObject("Tiles");
    for (int z = low.z - 1; z <= high.z + 1; ++z) {
        for (int x = left.x - 1; x <= right.x + 1; ++x) {
            const auto cell = std::ranges::find_if(cells, [&](const Cell& each) { return each.x == x && each.z == z; });
            const bool isLaid = cell != cells.end();
            const bool isSea = x > right.x && z >= -2 && z <= 0 && cells.data() == remembered;
            const bool isHigh = z <= -4 && cells.data() == remembered;
            const char* around = isSea ? "sea" : isHigh ? "mountains" : "land";
            SceneObject& tile = Lay(root, isLaid ? *cell : Cell{x, z, around, isSea ? 0 : (x * 7 + z * 3 + 40) % 4});
            if (isLaid) {
                AddBuses(tile, *tile.GetComponent<PlannedTile>()->plan);
            }
        }
    }
    SceneObject& view = scene.AddObject("Tile View");
    view.SetTag("MainCamera");
    auto& camera = view.AddComponent<engine::Camera>();
    camera.fieldOfView = 55;
    camera.nearClip = 0.15f;
    camera.farClip = 3600;
    view.SetPose({-6, 3, 420}, Quaternion::Identity());
    scene.AddObject("Street Lights").AddComponent<StreetLightManager>();
    sky::AddSky(scene.AddObject("Sky"), {.hour = 16.2f});
}

// The tile that a command names first.
const Cell& FindCell(const std::vector<std::string>& arguments) {
    const auto cell = std::ranges::find_if(
        laidNow, [&](const Cell& each) { return !arguments.empty() && each.tile == arguments[0]; });
    if (cell == laidNow.end() || !engine::Scenes::FindObject("Tile View")) {
        throw std::invalid_argument("needs the scene \"tiles\", and a tile that lies there.");
    }
    return *cell;
}

void LookFrom(Vector3 eye, Vector3 target) {
    engine::Scenes::FindObject("Tile View")->SetPose(eye, Quaternion::LookRotation(target - eye));
}

// Places are those of the tile, as its plan has them; their heights count from the road.
std::string ChangeView(const std::vector<std::string>& arguments) {
    const Cell& cell = FindCell(arguments);
    const auto place = [&](std::size_t first) {
        const auto read = [&](std::size_t i) { return engine::ReadNumber<float>(arguments, first + i); };
        const Vector3 inTile{read(0), read(1), read(2)};
        const float road = TileTemplates::GetPlan(cell.tile)->GetRoadHeight(FromAbove(inTile));
        return GetOrigin(cell) + GetTurn(cell) * (inTile + Vector3{0, road, 0});
    };
    LookFrom(place(1), place(4));
    if (place(1).y > 60) {
        LookFromTheAir();
    }
    return "";
}

// As a driver does who comes that far along the tile's road.
std::string ChangeViewToDriver(const std::vector<std::string>& arguments) {
    const Cell& cell = FindCell(arguments);
    const std::shared_ptr<const TilePlan> plan = TileTemplates::GetPlan(cell.tile);
    const PlannedRoad& road = plan->GetRoad(0);
    const auto height = engine::ReadNumber<float>(arguments, 2, 2.5f);
    const auto place = [&](float distance) {
        return GetOrigin(cell) + GetTurn(cell) * plan->Beside(0, distance, -road.GetLane(distance, 1));
    };
    const auto at = engine::ReadNumber<float>(arguments, 1);
    LookFrom(place(at) + Vector3{0, height, 0}, place(at + 24) + Vector3{0, height * 0.75f, 0});
    return "";
}

std::string ListFaults(const std::vector<std::string>&) {
    std::string lines;
    for (const std::string& fault : CheckTileCatalogue()) {
        lines += fault + "\n";
    }
    return lines.empty() ? "All tiles are sound." : lines;
}

} // namespace

void LookFromTheAir() {
    engine::Renderer::lodBias = 5;
    engine::SceneLighting::Get().shadowDistance = 1300;
    if (sky::SkyWeatherSystem::Active) {
        sky::SkyWeatherSystem::Active->fog.clearDensity = 0.00012f;
    }
}

void RegisterTileScene() {
    engine::Scenes::Register(
        {.buildIndex = 97, .name = "tiles", .build = [](engine::Scene& scene) { BuildWith(scene, laid); }});
    engine::Scenes::Register(
        {.buildIndex = 85, .name = "landmarks", .build = [](engine::Scene& scene) { BuildWith(scene, remembered); }});
    engine::Console::Add("tiles.view", "TILE X Y Z X Y Z: looks from one place of a tile to another", ChangeView);
    engine::Console::Add("tiles.drive", "TILE METRES [HEIGHT]: looks along its road from there", ChangeViewToDriver);
    engine::Console::Add("tiles.hour", "HOUR: changes the light to that of an hour, 0 to 24",
                         [](const std::vector<std::string>& arguments) {
                             sky::WeatherBridge::SetTimeOfDay(engine::ReadNumber<float>(arguments, 0));
                             return std::string();
                         });
    engine::Console::Add("tiles.state", "STATE: writes all boards in its script, as on a ride there",
                         [](const std::vector<std::string>& arguments) {
                             ShowStateBoards(engine::FromText<StateID>(arguments.at(0)).value());
                             return std::string();
                         });
    engine::Console::Add("tiles.check", "lists what doesn't fit on any tile", ListFaults);
    ResourceFactoryItem::AddCommand();
}

} // namespace world
