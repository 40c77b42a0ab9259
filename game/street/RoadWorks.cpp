// Asphalt, kerbs and pavements, in stretches short enough to be left out when nobody sees them.

#include "game/foundation/Layers.h"
#include "game/street/GroundPiece.h"
#include "game/street/StreetSite.h"
#include "game/world/builders/Surfaces.h"

namespace street {

using engine::MeshData;
using foundation::Layer;

namespace {

constexpr float stretch = 80.0f; // metres

void AddAsphalt(engine::SceneObject& parent, const world::Road& road) {
    const float length = road.curve.GetLength();
    for (float from = 0; from < length; from += stretch) {
        AddGround(parent, "Asphalt", world::BuildRoadSurface(road, from, std::min(from + stretch, length)),
                  world::GetRoadMaterial(), foundation::Layer::Road);
    }
}

void AddPavement(engine::SceneObject& parent, const world::EdgePath& path) {
    constexpr std::size_t points = 20;
    for (std::size_t first = 0; first + 1 < path.size(); first += points) {
        const auto end = path.begin() + static_cast<std::ptrdiff_t>(std::min(first + points + 1, path.size()));
        const world::EdgePath piece(path.begin() + static_cast<std::ptrdiff_t>(first), end);
        AddGround(parent, "Pavement", world::BuildPavement(piece, pavementWidth), world::GetTownMaterial(),
                  foundation::Layer::Road);
    }
}

// Joins two edges round a corner into one path, and fills the corner with asphalt.
world::EdgePath Join(world::EdgePath path, const world::EdgePath& next, MeshData& asphalt) {
    const world::RoundedCorner corner = world::MakeCorner(path, next);
    world::AddCornerAsphalt(asphalt, corner);
    path.insert(path.end(), corner.bend.begin() + 1, corner.bend.end() - 1);
    path.insert(path.end(), next.begin(), next.end());
    return path;
}

} // namespace

void BuildRoads(engine::SceneObject& parent, StreetSite& site) {
    const world::Road& main = site.roads.main;
    const world::Road& side = site.roads.side;
    AddAsphalt(parent, main);
    AddAsphalt(parent, side);

    constexpr float radius = 6.0f; // of the corners
    const float mouth = side.curve.At(0).width * 0.5f + radius;
    const float end = side.curve.GetLength();
    AddPavement(parent, world::FollowEdge(main, 1, StreetRoads::townStart, StreetRoads::townEnd));
    // On the left both paths run against the main road: past the side street's far edge, then out of it again.
    MeshData corners;
    AddPavement(parent, Join(world::FollowEdge(main, -1, StreetRoads::junction + mouth, StreetRoads::townEnd),
                             world::FollowEdge(side, 1, radius, end), corners));
    AddPavement(parent,
                Join(world::FollowEdge(side, -1, radius, end),
                     world::FollowEdge(main, -1, StreetRoads::townStart, StreetRoads::junction - mouth), corners));
    AddGround(parent, "Corners", std::move(corners), world::GetRoadMaterial(), foundation::Layer::Road);
}

} // namespace street
