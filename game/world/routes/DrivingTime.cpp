#include "game/world/routes/DrivingTime.h"

#include "game/world/routes/TileWay.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <tuple>

using engine::Vector3;

namespace world {

namespace {

// A place on the way.
struct Step {
    float length = 0.0f; // metres from the place before
    float speed = 0.0f;  // m/s at which it can be passed
    float wait = 0.0f;   // seconds
};

float GetSafeSpeed(const LaneWaypoint& before, const LaneWaypoint& here) {
    constexpr float fastest = 45.0f / 3.6f; // m/s, behind the lorries of a highway
    constexpr float margin = 0.5f;          // below the limit
    constexpr float turning = 1.6f;         // m/s² to the side that passengers like
    const float length = std::max(Distance(before.position, here.position), 1.0f);
    const float bend = Angle(before.forward, here.forward) * engine::degreesToRadians / length; // in 1/m
    return std::min(
        {fastest, static_cast<float>(here.speedLimit) / 3.6f - margin, std::sqrt(turning / std::max(bend, 0.001f))});
}

// Whether the way from one place to the other leads over a zebra on which people have their turn.
bool LeadsOver(const PlannedZebra& zebra, Vector3 before, Vector3 here) {
    const auto getSide = [](Vector3 from, Vector3 to, Vector3 place) {
        return (to.x - from.x) * (place.z - from.z) - (to.z - from.z) * (place.x - from.x) > 0.0f;
    };
    return zebra.takesTurns && getSide(zebra.from, zebra.to, before) != getSide(zebra.from, zebra.to, here) &&
           getSide(before, here, zebra.from) != getSide(before, here, zebra.to);
}

// What it takes to slow down, to wait for others and to get going again, on average.
float GetWait(const TilePlan& plan, int before, int here) {
    constexpr float atSignal = 12.0f, atBooth = 20.0f, atZebra = 15.0f; // seconds
    const auto isHere = [here](const auto& place) { return place.waypoint == here; };
    const auto isBooth = [&](const PlannedToll& toll) { return std::ranges::any_of(toll.lanes, isHere); };
    const auto isOnWay = [&](const PlannedZebra& zebra) {
        return LeadsOver(zebra, plan.lanes.At(before).position, plan.lanes.At(here).position);
    };
    return (std::ranges::any_of(plan.signals, isHere) ? atSignal : 0.0f) +
           (std::ranges::any_of(plan.tolls, isBooth) ? atBooth : 0.0f) +
           (std::ranges::any_of(plan.zebras, isOnWay) ? atZebra : 0.0f);
}

std::vector<Step> FindSteps(const TerrainPrefabData& tile, TerrainMergeDirection entry, TerrainMergeDirection exit) {
    std::vector<Step> steps;
    const TileDescription* description = FindTileByID(tile.terrainPrefabID);
    if (!description) {
        return steps;
    }
    const TilePlan& plan = *TileTemplates::GetPlan(description->name);
    const TileWay way = TileWay::Find(plan, tile.rotation, entry, exit);
    for (std::size_t i = 1; i < way.waypoints.size(); ++i) {
        const LaneWaypoint& before = plan.lanes.At(way.waypoints[i - 1]);
        const LaneWaypoint& here = plan.lanes.At(way.waypoints[i]);
        steps.push_back({Distance(before.position, here.position), GetSafeSpeed(before, here),
                         GetWait(plan, way.waypoints[i - 1], way.waypoints[i])});
    }
    return steps;
}

// Found once for each way through a tile: a board asks for dozens of routes at once.
const std::vector<Step>& GetSteps(const TerrainGenData& tile) {
    using Way = std::tuple<std::string, int, TerrainMergeDirection, TerrainMergeDirection>;
    static std::map<Way, std::vector<Step>> found;
    const TerrainPrefabData& prefab = *tile.terrainPrefabData;
    const auto [steps, isNew] =
        found.try_emplace({prefab.terrainPrefabID, prefab.rotation, tile.entryDirection, tile.exitDirection});
    if (isNew) {
        steps->second = FindSteps(prefab, tile.entryDirection, tile.exitDirection);
    }
    return steps->second;
}

} // namespace

float EstimateDriving(std::span<const TerrainGenData> route) {
    constexpr float accelerating = 0.9f, braking = 1.3f; // m/s²
    std::vector<Step> steps;
    for (const TerrainGenData& tile : route) {
        if (tile.terrainPrefabData) {
            std::ranges::copy(GetSteps(tile), std::back_inserter(steps));
        }
    }
    float speed = 0.0f;
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) { // it stands at the end
        const float here = std::min(step->speed, speed);
        speed = std::sqrt(here * here + 2.0f * braking * step->length);
        step->speed = here;
    }
    float seconds = 0.0f;
    speed = 0.0f;
    for (const Step& step : steps) {
        const float next = std::min(step.speed, std::sqrt(speed * speed + 2.0f * accelerating * step.length));
        seconds += step.wait + 2.0f * step.length / std::max(speed + next, 0.5f);
        speed = next;
    }
    return seconds;
}

} // namespace world
