// Bridges, and ground that water and landmarks take.

#include "game/world/builders/Landmarks.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <cmath>

namespace world {

float GetLandmarkRoom(LandmarkKind kind) {
    switch (kind) {
    case LandmarkKind::Ghats:
        return 27.0f;
    case LandmarkKind::TempleTower:
    case LandmarkKind::WaterTemple:
        return 12.0f;
    case LandmarkKind::Lighthouse:
        return 10.0f;
    case LandmarkKind::WindTurbine:
    case LandmarkKind::Viaduct:
    case LandmarkKind::Pavilion:
        return 6.0f;
    default:
        return 2.0f;
    }
}

void PlanBridges(TilePlan& plan) {
    constexpr float beyond = 10.0f, step = 2.0f; // metres
    if (plan.description.waters.empty()) {
        return;
    }
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        const TileCurve& curve = plan.GetRoad(road).curve;
        float from = -1;
        for (float distance = 0; distance < curve.GetLength(); distance += step) {
            const bool isOnWater = plan.GetShoreDistance(curve.At(distance).place) < 0;
            if (isOnWater && from < 0) {
                from = distance;
            } else if (!isOnWater && from >= 0) {
                plan.bridges.push_back({road, from - beyond, distance + beyond});
                from = -1;
            }
        }
    }
}

void TakeWatersAndLandmarks(const TilePlan& plan, TakenGround& taken) {
    constexpr float spacing = 12.0f;
    for (float z = -tileReach; !plan.description.waters.empty() && z < tileReach; z += spacing) {
        for (float x = -tileReach; x < tileReach; x += spacing) {
            if (plan.GetShoreDistance({x, z}) < 5) {
                taken.Take({x, z}, spacing * 0.75f);
            }
        }
    }
    for (const TileLandmark& landmark : plan.description.landmarks) {
        taken.Take(landmark.place, GetLandmarkRoom(landmark.kind) * landmark.scale);
        if (landmark.kind == LandmarkKind::SteelBridge) { // on the banks
            const float turn = landmark.turn * engine::degreesToRadians;
            const engine::Vector2 toEnd = engine::Vector2{std::sin(turn), std::cos(turn)} * (steelBridgeLength * 0.5f);
            taken.Take(landmark.place - toEnd, 16);
            taken.Take(landmark.place + toEnd, 16);
        }
    }
}

} // namespace world
