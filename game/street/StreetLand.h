#pragma once
// StreetLand: the ground around the street, from the kerb to the hills at the horizon.

#include "engine/scene/SceneObject.h"
#include "game/street/StreetRoads.h"

namespace street {

class StreetLand {
public:
    explicit StreetLand(const StreetRoads& roads) : _roads(roads) {}

    // Metres above the sea.
    float GetHeight(float x, float z) const;
    engine::Vector3 OnGround(engine::Vector3 place) const { return {place.x, GetHeight(place.x, place.z), place.z}; }

    // Metres to the nearest pavement, or to the asphalt where there is none; below 0 on it.
    float GetClearance(float x, float z) const;

    // 0 is bare soil, 1 is meadow.
    float GetGrass(float x, float z) const;

    // Makes the ground, in tiles that are the coarser the farther they are from the road.
    void Build(engine::SceneObject& parent) const;

private:
    // How the nearest roads see a place.
    struct Nearby {
        float height = 0.0f;    // of the roads, blended
        float clearance = 0.0f; // metres to what is paved
        float density = 0.0f;   // of the town
    };

    Nearby Look(float x, float z) const;
    void BuildTile(engine::SceneObject& parent, engine::Vector2 low, float size) const;

    const StreetRoads& _roads;
};

inline constexpr float pavementWidth = 2.6f; // metres, with its kerb

} // namespace street
