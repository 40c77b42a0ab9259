#pragma once
// StreetSite: what those who build on the street share: roads, land, and which ground is taken.

#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/street/StreetLand.h"

#include <vector>

namespace street {

struct StreetSite {
    explicit StreetSite(std::uint64_t seed) : roads(StreetRoads::Make()), land(roads), random(seed) {}
    StreetSite(const StreetSite&) = delete;

    StreetRoads roads;
    StreetLand land;
    engine::Random random;

    bool IsFree(engine::Vector3 center, float radius) const;
    void Take(engine::Vector3 center, float radius) { _taken.push_back({center, radius}); }

private:
    struct Circle {
        engine::Vector3 center;
        float radius;
    };

    std::vector<Circle> _taken;
};

// A place beside a road, seen from it.
struct RoadSide {
    engine::Vector3 position; // at the outer edge of the pavement, or of the asphalt where there is none
    engine::Vector3 away;     // from the road, level
    engine::Vector3 forward;  // along the road

    engine::Quaternion LookAtRoad() const { return engine::Quaternion::LookRotation(-away); }
    engine::Quaternion LookAlong() const { return engine::Quaternion::LookRotation(forward); }
};

RoadSide FindRoadSide(const world::Road& road, float distance, float side, float pavement);

// In this order: each looks for the ground that the ones before it have left.
void BuildRoads(engine::SceneObject& parent, StreetSite& site);
void BuildFurniture(engine::SceneObject& parent, StreetSite& site);
void BuildHouses(engine::SceneObject& parent, StreetSite& site);
void BuildGreen(engine::SceneObject& parent, StreetSite& site);

} // namespace street
