/*
 * Shapes the land round the two roads and builds it as ground tiles. Look measures a point against
 * both roads; height, clearance, grass and ground cover all follow from its result, so a change
 * there also moves the plants and houses that ask for them. Build starts with one square and
 * splits it near the roads, and each finished tile samples the same methods, which keeps the
 * ground in line with what stands on it.
 */
#include "game/street/StreetLand.h"
#include "game/foundation/Layers.h"

#include "engine/maths/Noise.h"
#include "game/street/GroundPiece.h"
#include "game/world/builders/GroundBuilder.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>

namespace street {

using engine::Color;
using engine::FractalNoise;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float landReach = 1920.0f; // metres from the middle to the edges
// The full square of 3840 m halves five times to exactly this size.
constexpr float smallestTile = 120.0f;
constexpr int cellsPerTile = 10;
constexpr float overlap = 4.0f;

// Rises smoothly from 0 at from to 1 at to; the two must differ, or it divides by zero.
float SmoothRise(float from, float to, float value) { return engine::SmoothStep(0, 1, (value - from) / (to - from)); }

} // namespace

StreetLand::Nearby StreetLand::Look(float x, float z) const {
    Nearby nearby;
    nearby.clearance = engine::infinity;
    float weights = 0.0f;
    for (const world::Road* road : {&_roads.main, &_roads.side}) {
        const bool isMain = road == &_roads.main;
        const world::RoadCurve::Place place = road->curve.Find({x, 0, z});
        // Beyond an end of the road, its width, height and density are taken from that end.
        const float inside = engine::Clamp(place.distance, 0.0f, road->curve.GetLength());
        const float side = engine::Sign(place.across);
        // The first metres of a pavement lie on the ground, or there would be a gap before it.
        const bool isPaved =
            !isMain || (inside > StreetRoads::townStart + overlap && inside < StreetRoads::townEnd - overlap);
        const float across = std::fabs(place.across) - road->GetEdge(inside, side);
        const float beyond = std::fabs(place.distance - inside); // the end of the road
        // Negative on the road and its pavement. Along the road beyond is 0 and must be left out,
        // or the maximum would lift those negative values to 0. Without a pavement the clearance
        // at the road's edge is 0.15 m.
        const float clearance =
            std::max(across - (isPaved ? pavementWidth : -0.15f), beyond > 0.5f ? beyond : -engine::infinity);
        const float distance = std::max(0.0f, std::max(across, beyond));
        // Heights are blended by the inverse cube of the distance, so the nearer road wins: its
        // weight is 1 on the road and 0.001 at 9 m. The added 1 prevents a division by zero on the
        // road itself.
        const float weight = 1.0f / ((distance + 1) * (distance + 1) * (distance + 1));
        // Under a pavement the ground is raised with it; elsewhere it lies just below the asphalt,
        // so that it does not show through.
        const float rise = isPaved ? 0.12f : -0.03f;
        nearby.height += weight * (road->curve.At(inside).position.y + rise);
        weights += weight;
        nearby.clearance = std::min(nearby.clearance, clearance);
        nearby.density =
            std::max(nearby.density, isMain ? StreetRoads::GetDensity(inside) * (1 - SmoothRise(50, 160, distance))
                                            : 0.8f * (1 - SmoothRise(30, 70, distance)));
    }
    nearby.height /= weights;
    return nearby;
}

float StreetLand::GetHeight(float x, float z) const {
    const Nearby nearby = Look(x, z);
    const float away = std::max(0.0f, nearby.clearance);
    const float bumps = (FractalNoise({x * 0.02f + 50, z * 0.02f + 50}, 3) - 0.5f) * 5.0f;
    const float hills = 95.0f * std::pow(FractalNoise({x * 0.0035f + 9, z * 0.0035f + 4}, 4, 7), 1.5f);
    const float flat = 1 - SmoothRise(20, 260, away); // the town stands on the hill of its road
    // Three layers take over from each other. Up to 14 m the land follows the road alone; at 140 m
    // half the road's height is left, the bumps have their full share and the hills have not
    // begun. Density takes up to 70% off the bumps.
    return nearby.height * flat + bumps * SmoothRise(14, 70, away) * (1 - 0.7f * nearby.density) +
           hills * SmoothRise(170, 900, away);
}

float StreetLand::GetClearance(float x, float z) const { return Look(x, z).clearance; }

float StreetLand::GetGrass(float x, float z) const {
    const Nearby nearby = Look(x, z);
    const float patches = FractalNoise({x * 0.045f, z * 0.045f}, 4, 21);
    // In the densest town right at the pavement this takes off 0.45 + 0.35 = 0.8. In open country
    // it is 0, and a patch value of 0.36 then gives a grass value of 0.5.
    const float trodden = 0.45f * nearby.density + 0.35f * (1 - SmoothRise(0, 2.5f, nearby.clearance));
    return engine::Clamp01(0.5f + (patches - 0.36f) * 2.4f - trodden);
}

void StreetLand::Build(engine::SceneObject& parent) const {
    BuildTile(parent, {-landReach, -landReach}, 2 * landReach);
}

void StreetLand::BuildTile(engine::SceneObject& parent, Vector2 low, float size) const {
    const Vector2 middle = low + Vector2{size, size} * 0.5f;
    const float distance = GetClearance(middle.x, middle.y);
    // The corners lie 0.71 of the size from the middle, so 0.85 also splits tiles that a road only
    // just touches. A tile of 240 m is split when its middle is less than 204 m away.
    if (size > smallestTile && distance < size * 0.85f) {
        const float half = size * 0.5f;
        for (const Vector2 shift : {Vector2{0, 0}, Vector2{half, 0}, Vector2{0, half}, Vector2{half, half}}) {
            BuildTile(parent, low + shift, half);
        }
        return;
    }
    world::GroundPlan plan;
    plan.low = low;
    plan.high = low + Vector2{size, size};
    plan.cellSize = size / cellsPerTile;
    // Neighbours of different size do not share all the points along their seam, so coarse tiles
    // get a skirt that grows with their cells: 9.6 m for a tile of 240 m.
    plan.skirt = size > smallestTile ? plan.cellSize * 0.4f : 1.0f;
    plan.height = [this](float x, float z) { return GetHeight(x, z); };
    // Farther off no point of the tile can lie on a road, so the lookup is spared. The added 0.25
    // m moves the border in under the edge of the pavement or road.
    if (distance < size) {
        plan.clearance = [this](float x, float z) { return GetClearance(x, z) + 0.25f; };
    }
    plan.cover = [this](float x, float z) {
        const Nearby nearby = Look(x, z);
        const float woods = engine::Clamp01((FractalNoise({x * 0.006f, z * 0.006f}, 4, 33) - 0.40f) * 4);
        // Fields need open country: they are full from 40 to 320 m from the roads and gone at 620
        // m, or where the density reaches 0.15. Woods begin at 160 m and so overlap them.
        const float fields = SmoothRise(22, 40, nearby.clearance) * (1 - SmoothRise(0.0f, 0.15f, nearby.density)) *
                             (1 - SmoothRise(320, 620, nearby.clearance));
        return Color{GetGrass(x, z), woods * SmoothRise(160, 420, nearby.clearance), fields, 1};
    };
    engine::MeshData data = world::BuildGround(plan);
    // A tile without triangles would leave an empty object behind.
    if (data.GetTriangleCount() == 0) {
        return;
    }
    // Only tiles of the smallest size are solid; the larger ones lie away from the roads and are
    // just seen.
    AddGround(parent, "Ground", std::move(data), world::GetGroundMaterial(), foundation::Layer::Terrain,
              size <= smallestTile);
}

} // namespace street
