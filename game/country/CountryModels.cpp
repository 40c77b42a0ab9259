/*
 * Builds the meshes of all that stands or drives on the relief, from the plan and the land, which
 * it only reads. The country is cut into square pieces that are filled in parallel: first woods,
 * then the towns whose middle lies in the piece. Chance comes from Roll, a hash of the place, so
 * the result does not depend on which thread makes a piece, or when. Lengths are multiplied by the
 * plan's detail; the toy bus and the disc are made without it, and their user scales them. The
 * results are plain mesh data in units of the map.
 */
#include "game/country/CountryModels.h"

#include "engine/core/Workers.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Noise.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using world::TerrainType;

namespace country {

namespace {

constexpr Color walls[] = {Color::FromHex(0xF7E7C6), Color::FromHex(0xF2C9A8), Color::FromHex(0xBFDCC4),
                           Color::FromHex(0xFBF1DE), Color::FromHex(0xF0CE85), Color::FromHex(0xB9D5E2),
                           Color::FromHex(0xF0AE94), Color::FromHex(0xFFF8EA)};
constexpr Color terraces[] = {Color::FromHex(0xEBD9B8), Color::FromHex(0xE0B48E), Color::FromHex(0xD9CDB8)};
constexpr Color tiles = Color::FromHex(0xC4623E);
constexpr Color shadyLeaves = Color::FromHex(0x4F7A2C);
constexpr Color sunnyLeaves = Color::FromHex(0x8FA53C);

// A share above 1 brightens: roof tiles use 0.85 to 1.15. Alpha is kept.
Color Darken(Color color, float share) { return {color.r * share, color.g * share, color.b * share, color.a}; }

// 0..1, always the same for a place.
float Roll(Vector2 place, std::uint32_t seed) {
    // Places are told apart in steps of 1/37: x = 2.0 and x = 2.02 both become 74 and roll the
    // same. Another seed gives the same place another roll, so each trait needs its own.
    return HashNoise(static_cast<int>(place.x * 37.0f), static_cast<int>(place.y * 37.0f), seed);
}

Matrix4x4 Stand(Vector3 place, float turn, Vector3 scale) {
    return Matrix4x4::Trs(place, Quaternion::Euler(0, turn, 0), scale);
}

// --- Houses ---

struct House {
    Vector3 place;
    float turn = 0.0f; // degrees
    Vector3 size;
    bool hasTiles = false;
    Vector2 dice; // 0..1: its colour and its roof
};

void AddHouse(MeshData& mesh, const House& house, float detail) {
    const Vector3 size = house.size;
    // 7.99 and not 8, so that a roll of exactly 1 still gives the last index, 7.
    const Color wall = walls[static_cast<std::size_t>(house.dice.x * 7.99f)];
    MeshData model;
    model.AddBox({0, size.y * 0.5f, 0}, size, wall, 0, BoxSides::around);
    // A storey is about 0.42 high at a detail of 1: a wall of 1.7 gives 4.05, so 4 rows of
    // windows. This must run before the roof is added, or the roof's vertices would be changed
    // too.
    const float storeys = std::max(1.0f, std::round(size.y / 0.42f / detail));
    for (Vertex& vertex : model.vertices) { // the shader draws a window into each of these
        vertex.uv = {10.0f + vertex.uv.x * (house.dice.x > 0.5f ? 3.0f : 2.0f), vertex.uv.y * storeys};
    }
    if (house.hasTiles) {
        MeshData roof;
        // A cone of four sides is a pyramid. With 0.78 from middle to corner its sides are 1.10
        // long, so the eaves jut out by a twentieth of the house on either side. The turn by 45
        // degrees has to come before the scaling, or the roof of an oblong house would be skewed.
        roof.AddCylinder({}, 0.78f, 0.0f, 0.45f, 4, Darken(tiles, 0.85f + 0.3f * house.dice.y));
        model.Append(roof, Matrix4x4::Trs({0, size.y, 0}, Quaternion::Identity(), {size.x, size.x, size.z}) *
                               Matrix4x4::Trs({}, Quaternion::Euler(0, 45, 0), Vector3::One()));
    } else {
        model.AddBox({0, size.y, 0}, {size.x, 0.02f, size.z}, wall, 0, BoxSides::top);
        // Smaller than the roof and a little above it: a rim in the colour of the wall remains,
        // and the two faces do not flicker through each other.
        model.AddBox({0, size.y + 0.03f, 0}, {size.x * 0.8f, 0.0f, size.z * 0.8f},
                     terraces[static_cast<std::size_t>(house.dice.y * 2.99f)], 0, BoxSides::top);
        // The same roll picks the terrace's colour, so houses with the first colour, up to 0.33,
        // never have one.
        if (house.dice.y > 0.4f) { // a stairhead
            model.AddBox({size.x * 0.2f, size.y + 0.09f, size.z * 0.15f}, {size.x * 0.3f, 0.18f, size.z * 0.3f}, wall,
                         0, BoxSides::standing);
        }
    }
    mesh.Append(model, Stand(house.place, house.turn, Vector3::One()));
}

// The tower over a temple's gate, with the tank before it.
void AddTemple(MeshData& mesh, Vector3 place, float turn, float scale) {
    constexpr Color tiers[] = {Color::FromHex(0xE9A45C), Color::FromHex(0x6FB3A8), Color::FromHex(0xE57F66),
                               Color::FromHex(0xF2CF7C)};
    constexpr Color edge = Color::FromHex(0xFFF3D8);
    constexpr Color gold = Color::FromHex(0xFFC43A);
    MeshData temple;
    temple.AddBox({0, 0.12f, 0.1f}, {2.6f, 0.24f, 2.4f}, Color::FromHex(0xD9B98C), 0, BoxSides::standing);
    temple.AddBox({0, 0.25f, 0.55f}, {1.5f, 0.04f, 0.9f}, Color::FromHex(0x4FA08C), 0, BoxSides::standing);
    float height = 0.24f;
    // A tier takes 0.39: 0.34 of wall and 0.05 for the ledge. Six of them narrow from 1.5 to 0.55
    // and rise from 0.24 to 2.58, where the golden tip begins.
    for (int tier = 0; tier < 6; ++tier) {
        const float width = 1.5f - 0.19f * static_cast<float>(tier);
        temple.AddBox({0, height + 0.17f, -0.9f}, {width, 0.34f, width * 0.66f}, tiers[tier % 4], 0,
                      BoxSides::standing);
        temple.AddBox({0, height + 0.36f, -0.9f}, {width * 1.08f, 0.05f, width * 0.74f}, edge);
        height += 0.39f;
    }
    temple.AddCylinder({0, height, -0.9f}, 0.16f, 0.0f, 0.34f, 6, gold);
    mesh.Append(temple, Stand(place, turn, Vector3::One() * scale));
}

// --- Trees ---

constexpr Color treeMark = Color::White().WithAlpha(0.0f); // the shader hides those on paper

// One unit tall with its foot at 0, like the trunk of the palm, so that the scale in AddTree is
// the height. White, because AddTree multiplies the colour of the leaves in.
MeshData MakeTree() {
    constexpr Vector2 crown[] = {{0.16f, 0.0f}, {0.50f, 0.34f}, {0.34f, 0.78f}, {0.0f, 1.0f}};
    MeshData tree;
    tree.AddLathe({}, crown, 5, treeMark);
    return tree;
}

MeshData MakePalm() {
    MeshData palm;
    palm.AddCylinder({}, 0.05f, 0.035f, 1.0f, 3, Color::FromHex(0xA08A66).WithAlpha(0.0f), 0, false);
    for (int leaf = 0; leaf < 6; ++leaf) {
        const Quaternion turn = Quaternion::Euler(0, 60.0f * static_cast<float>(leaf), 0);
        palm.AddQuad({0, 1.0f, 0}, turn * Vector3{-0.13f, 1.03f, 0.25f}, turn * Vector3{0, 0.80f, 0.55f},
                     turn * Vector3{0.13f, 1.03f, 0.25f}, Color::FromHex(0x6F9A3A).WithAlpha(0.0f));
    }
    return palm;
}

} // namespace

// In units of the map and not held at 0, unlike CountryMap::GetPlace.
Vector3 CountryModels::GetGround(Vector2 place, float above) const {
    return {place.x, _land.GetHeight(place) + above, place.y};
}

// Sunk a little, so that no gap shows below it on a slope. Only the vertices from first on are
// tinted; those before belong to what the mesh already held.
void CountryModels::AddTree(MeshData& mesh, const MeshData& tree, Vector2 place, float height) const {
    const std::size_t first = mesh.vertices.size();
    mesh.Append(tree, Stand(GetGround(place, -0.05f), 360.0f * Roll(place, 7), Vector3::One() * height));
    const Color leaves = Lerp(shadyLeaves, sunnyLeaves, Roll(place, 6));
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        mesh.vertices[i].color = mesh.vertices[i].color * leaves;
    }
}

// --- Towns ---

// Beside the roads, and not in the sea.
Vector2 CountryModels::FindTemplePlace(const world::MapCity& city, float radius, float turn) const {
    // The middle of the town is tried first, then eight places around it at 0.42 of the radius, 45
    // degrees apart. If none before it is clear, the eighth is taken unchecked.
    const float clear = 2.0f * _plan.detail;
    Vector2 place = city.place;
    for (int side = 0; side < 8 && (_land.GetRoad(place) < clear || _land.GetShore(place) < clear); ++side) {
        const Vector3 away =
            Quaternion::Euler(0, turn + 45.0f * static_cast<float>(side), 0) * Vector3{0, 0, radius * 0.42f};
        place = city.place + FromAbove(away);
    }
    return place;
}

void CountryModels::AddTown(MeshData& mesh, const world::MapCity& city) const {
    // Shared by all towns. Pieces are filled on several threads, and the language makes sure that
    // a local static is initialised once.
    static const MeshData tree = MakeTree();
    const float detail = _plan.detail;
    const float radius = _plan.GetTownRadius(city);
    const float step = 1.02f * detail;
    const bool isLarge = city.size == TerrainType::CityLarge;
    const float usualTiles = city.size == TerrainType::CityInHill ? 0.95f : isLarge ? 0.30f : 0.55f;
    const float turn = 90.0f * Roll(city.place, 3);
    const Quaternion grid = Quaternion::Euler(0, turn, 0);
    const Vector2 temple = FindTemplePlace(city, radius, turn);
    AddTemple(mesh, GetGround(temple), turn, detail * (isLarge ? 1.25f : 0.95f));
    const int reach = CeilToInt(radius / step);
    for (int y = -reach; y <= reach; ++y) {
        for (int x = -reach; x <= reach; ++x) {
            // The whole-number division adds a lane of 0.18 after every second column: 2 and 3
            // stand at 2.18 and 3.18, 4 at 4.36. It rounds towards 0, so -1, 0 and 1 stand
            // together without a lane.
            const Vector3 offset =
                grid *
                (Vector3{static_cast<float>(x) + 0.18f * static_cast<float>(x / 2), 0, static_cast<float>(y)} * step);
            const Vector2 place = city.place + FromAbove(offset);
            const float away = offset.Length() / radius;
            const float road = _land.GetRoad(place) / detail;
            const float shore = _land.GetShore(place) / detail;
            const float toTemple = Distance(place, temple) / detail;
            // Moves the edge of the town in and out, so that it is no plain circle. Noise of 0.5
            // puts it just at the radius.
            const float ragged = 0.75f + 0.5f * SmoothNoise(place * (0.35f / detail), 7);
            // Gaps grow more frequent outwards: 4% of the plots in the middle, 14% at half the
            // radius, 44% at the full one.
            if (away > ragged || Roll(place, 5) < 0.04f + 0.4f * away * away || road < 0.78f || shore < 0.8f ||
                toTemple < 2.1f) {
                // Many gaps get a tree. It keeps further from road and shore than a house does,
                // but may stand closer to the temple, between 1.6 and 2.1, where no house is
                // built.
                if (away < 1.0f && road > 0.9f && shore > 0.9f && toTemple > 1.6f && Roll(place, 15) < 0.8f) {
                    AddTree(mesh, tree, place, 0.8f * detail);
                }
                continue;
            }
            const float inner = Clamp01(1.0f - away);
            // A height in units of detail, not a count; AddHouse works out the rows of windows. In
            // the middle a large city reaches up to 3.95 and others 1.55. Halfway out it is 1.70
            // and 1.25, as the large city's extra falls with the square.
            const float storeys =
                0.50f + 0.45f * Roll(place, 6) + (isLarge ? 3.0f * inner : 0.6f) * inner * Roll(place, 8);
            AddHouse(
                mesh,
                {.place = GetGround(place, -0.05f),
                 .turn = turn,
                 .size = Vector3{0.70f + 0.34f * Roll(place, 9), storeys, 0.70f + 0.34f * Roll(place, 10)} * detail,
                 .hasTiles = Roll(place, 12) < usualTiles && storeys < 1.1f,
                 .dice = {Roll(place, 13), Roll(place, 14)}},
                detail);
        }
    }
}

// --- Woods ---

bool CountryModels::HasTrees(Vector2 place) const {
    const float detail = _plan.detail;
    // Being more than 0.7 from the shore also rules out the sea, where the distance is below 0.
    // The walk through the cities comes last, so it is spared where a cheaper test fails.
    return _land.GetShore(place) > 0.7f * detail && _land.GetRoad(place) > 0.7f * detail &&
           _land.GetRiver(place) > 0.5f * detail && std::ranges::none_of(_plan.cities, [&](const world::MapCity& city) {
               return Distance(city.place, place) < _plan.GetTownRadius(city) * 0.95f;
           });
}

void CountryModels::AddWoods(MeshData& mesh, const Rect& area) const {
    static const MeshData tree = MakeTree();
    static const MeshData palm = MakePalm();
    const float detail = _plan.detail;
    const float step = 1.05f * detail;
    for (float y = area.min.y; y < area.max.y; y += step) {
        for (float x = area.min.x; x < area.max.x; x += step) {
            const Vector2 cell{x, y};
            // Moves the tree by up to half a step either way, so that the grid does not show. It
            // may end up just outside the area, which does no harm, as the pieces only divide the
            // work.
            const Vector2 place = cell + Vector2{Roll(cell, 1) - 0.5f, Roll(cell, 2) - 0.5f} * step;
            // One roll for two questions: below 0.30 it makes a palm near the shore, below 0.05 a
            // small lone tree on open land.
            const float dice = Roll(cell, 3);
            const bool isPalm = dice < 0.30f && _land.GetShore(place) < 3.2f * detail;
            const bool isWood = _land.GetWoods(place) > 0.36f + 0.25f * Roll(cell, 4);
            if ((!isPalm && !isWood && dice > 0.05f) || !HasTrees(place)) {
                continue;
            }
            const world::StateID state = _land.GetState(place);
            if (std::ranges::count(_plan.cities, state, &world::MapCity::state) == 0) {
                continue; // stays paper for good
            }
            const float height = isPalm ? 1.3f : isWood ? 0.85f + 0.5f * Roll(cell, 5) : 0.65f;
            AddTree(mesh, isPalm ? palm : tree, place, height * detail);
        }
    }
}

std::vector<MeshData> CountryModels::MakeTownsAndWoods() const {
    const Rect area = _land.GetArea();
    const float size = 170.0f * _plan.detail;
    // Rounded up, so the last pieces may reach past the area: 400 units at a detail of 1 need 3
    // columns of 170.
    const int columns = CeilToInt(area.GetSize().x / size);
    const int rows = CeilToInt(area.GetSize().y / size);
    std::vector<MeshData> pieces(static_cast<std::size_t>(columns * rows));
    // Each index is written by one worker alone, so no lock is needed. A town goes whole into the
    // piece that holds its middle, even where its houses cross the edge.
    ParallelFor(pieces.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            const auto column = static_cast<float>(static_cast<int>(i) % columns);
            const auto row = static_cast<float>(static_cast<int>(i) / columns);
            const Vector2 corner = area.min + Vector2{column, row} * size;
            const Rect piece{corner, corner + Vector2{size, size}};
            AddWoods(pieces[i], piece);
            for (const world::MapCity& city : _plan.cities) {
                if (piece.Contains(city.place)) {
                    AddTown(pieces[i], city);
                }
            }
        }
    });
    // Only after all workers are done, since erasing moves the pieces to other indices.
    std::erase_if(pieces, [](const MeshData& piece) { return piece.vertices.empty(); });
    return pieces;
}

// --- Ways and what drives on them ---

MeshData CountryModels::MakeRibbon(const Line& way, Color color, float from, float to) const {
    // Half the width of the coloured band; the white casing reaches 1.45 times as far.
    const float width = 0.52f * _plan.detail;
    const int last = static_cast<int>(way.size()) - 1;
    // Past either end the end point is repeated, so the first and last directions come from a
    // single segment. The way must not be empty.
    const auto get = [&way, last](int at) { return way[static_cast<std::size_t>(Clamp(at, 0, last))]; };
    std::vector<SweepFrame> frames;
    // Shares count points, not length, and are rounded outwards: with 11 points, 0.25 to 0.61
    // covers points 2 to 7.
    const int end = CeilToInt(to * static_cast<float>(last));
    for (int i = FloorToInt(from * static_cast<float>(last)); i <= end; ++i) {
        const Vector2 along = (get(i + 1) - get(i - 1)).Normalized();
        const Vector2 side = Vector2{along.y, -along.x} * (width * 1.4f);
        float height = 0.0f; // over all of the ground below it
        // The highest of 15 samples, from two points back to two ahead and out to nearly the
        // casing's edge, so that hills do not poke through between frames. Starting from 0 keeps
        // it above the sea.
        for (int near = -2; near <= 2; ++near) {
            for (const float share : {-1.0f, 0.0f, 1.0f}) {
                height = std::max(height, _land.GetHeight(get(i + near) + side * share));
            }
        }
        frames.push_back({.position = {get(i).x, height + 0.2f * _plan.detail, get(i).y},
                          .right = {along.y, 0, -along.x},
                          .distance = static_cast<float>(i)});
    }
    MeshData ribbon;
    const Vector2 casing[] = {{-width * 1.45f, -0.05f}, {width * 1.45f, -0.05f}};
    const Vector2 core[] = {{-width, 0.0f}, {width, 0.0f}};
    ribbon.AddSweep(casing, frames, Color::White());
    ribbon.AddSweep(core, frames, color);
    return ribbon;
}

MeshData CountryModels::MakeToyBus(Color color) {
    constexpr Color pane = Color::FromHex(0x2B3A55);
    constexpr Color cream = Color::FromHex(0xFFF6E6);
    MeshData bus;
    bus.AddBevelledBox({0, 0.95f, 0}, {2.2f, 0.95f, 6.0f}, 0.16f, color);
    bus.AddBox({0, 1.72f, 0}, {2.06f, 0.70f, 5.8f}, pane, 0, BoxSides::around);
    // The posts stand 0.04 out from the glass on either side and so divide the one dark band into
    // windows.
    for (int post = 0; post < 6; ++post) {
        bus.AddBox({0, 1.72f, -2.72f + 1.06f * static_cast<float>(post)}, {2.14f, 0.70f, 0.16f}, cream, 0,
                   BoxSides::around);
    }
    bus.AddBevelledBox({0, 2.20f, 0}, {2.2f, 0.36f, 6.0f}, 0.14f, cream);
    bus.AddBevelledBox({0, 2.46f, -0.6f}, {1.3f, 0.22f, 2.6f}, 0.08f, Darken(color, 0.9f));
    bus.AddBox({0, 1.28f, 0}, {2.24f, 0.14f, 5.9f}, Color::FromHex(0xFFC94A), 0, BoxSides::around);
    MeshData wheel;
    wheel.AddCylinder({}, 0.52f, 0.52f, 0.36f, 10, Color::FromHex(0x2A2A30));
    wheel.AddCylinder({0, 0.36f, 0}, 0.26f, 0.24f, 0.03f, 8, Color::FromHex(0xD9D6CF));
    for (const float side : {-1.0f, 1.0f}) {
        bus.AddBox({side * 0.72f, 0.82f, 3.02f}, {0.36f, 0.26f, 0.06f}, Color::FromHex(0xFFF3C0));
        // The wheel is built upright along y. The turn points it outwards on its own side, from
        // 0.80 to 1.16, just past the body's 1.1. Its middle is as high as its radius, 0.52, so
        // the bus stands on 0.
        for (const float axle : {-1.75f, 1.85f}) {
            bus.Append(wheel, Matrix4x4::Trs({side * 0.80f, 0.52f, axle}, Quaternion::Euler(0, 0, -90.0f * side),
                                             Vector3::One()));
        }
    }
    return bus;
}

MeshData CountryModels::MakeDisc(Color color) {
    MeshData disc;
    // A white plate 0.30 thick, with the coloured one on top and narrower, so that a white rim
    // shows around it.
    disc.AddCylinder({}, 1.75f, 1.75f, 0.30f, 24, Color::White());
    disc.AddCylinder({0, 0.30f, 0}, 1.28f, 1.20f, 0.14f, 24, color);
    return disc;
}

} // namespace country
