/*
 * Closes the exits of a tile: each gets a row of barriers and, nearer the road's end, a bank of
 * earth with bushes. AddRoadBlocks gathers them under one parent, a child for each exit with a
 * RoadBlock that holds its side, and gives the parent to a RoadBlocksController on the tile. The
 * models of bank and barrier are built at first use and shared by all tiles after that.
 */
#include "game/world/roads/RoadBlockBuilder.h"

#include "engine/core/Random.h"
#include "engine/maths/Noise.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/dressing/DressingModels.h"

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

static constexpr float inset = 14.0f;   // metres from the tile's edge
static constexpr float spacing = 2.07f; // from one barrier to the next

// A bank of earth over the end of a road: behind it there is only land.
static constexpr float bankInset = 4.0f; // of its middle
// Half the size of the bank, across and along the road. On a straight road it runs from 2 m beyond
// the end to 10 m before it, which leaves 4 m free up to the barriers at 14.
static const Vector2 bankReach{trunkSection.GetEdge() + 5.0f, 6.0f};

// Takes a place relative to the bank's middle. The sixth power keeps the top nearly level across
// the road (still 98% halfway out) and drops it steeply at the sides, while the square rounds it
// along the road.
static float GetBankHeight(Vector2 place) {
    const Vector2 share{place.x / bankReach.x, place.y / bankReach.y};
    const float side = 1.0f - std::pow(std::fabs(share.x), 6.0f), slope = 1.0f - share.y * share.y;
    const float height = 1.1f + 1.3f * engine::SmoothNoise(place * 0.35f, 5);
    // Both factors are held at 0 before they are multiplied; beyond a corner two negative ones
    // would otherwise raise a new hill. The last term sinks the rim 0.06 below the ground, so that
    // no edge shows.
    return std::max(0.0f, side) * std::max(0.0f, slope) * height - 0.06f;
}

static engine::MeshData BuildBankSurface(int columns, int rows) {
    engine::MeshData mesh;
    const auto add = [&](int column, int row, Surface surface) {
        const Vector2 place{bankReach.x * (2.0f * static_cast<float>(column) / static_cast<float>(columns) - 1.0f),
                            bankReach.y * (2.0f * static_cast<float>(row) / static_cast<float>(rows) - 1.0f)};
        constexpr float step = 0.4f;
        const auto fall = [&](Vector2 way) { return GetBankHeight(place - way) - GetBankHeight(place + way); };
        // The slope is taken from the heights 0.4 to either side, hence 2 * step upwards: level
        // ground gives 0, 0.8, 0, which normalizes to straight up. It comes from the height
        // function and not from the triangles, so cells that meet, and both levels of detail,
        // agree on it.
        const Vector3 normal{fall({step, 0}), 2 * step, fall({0, step})};
        return mesh.AddVertex(
            {{place.x, GetBankHeight(place), place.y}, normal.Normalized(), place * 0.25f, Coat(surface)});
    };
    for (int row = 0; row < rows; ++row) {
        const Surface surface = row == 0 || row == rows - 1 ? Surface::Soil : Surface::Turf;
        for (int column = 0; column < columns; ++column) {
            // Each cell has four vertices of its own, so that soil can change to turf at a sharp
            // line between rows. The finer level has 28 * 8 * 4 = 896 vertices, the coarser 160.
            const auto a = add(column, row, surface), b = add(column, row + 1, surface);
            const auto c = add(column + 1, row + 1, surface), d = add(column + 1, row, surface);
            mesh.AddTriangle(a, b, c);
            mesh.AddTriangle(a, c, d);
        }
    }
    return mesh;
}

static const ModelAsset& GetBank() {
    static const ModelAsset bank = [] {
        Model model;
        model.levels = {BuildBankSurface(28, 8), BuildBankSurface(10, 4)};
        model.boxes.push_back({{0, 0.4f, 0}, {2 * bankReach.x - 4.0f, 0.8f, 4.0f}});
        return ModelAsset::Make("Bank", std::move(model), GetTownMaterial(), {90, 900});
    }();
    return bank;
}

static void AddBank(SceneObject& block, const TilePlan& plan, const PlannedExit& exit) {
    const PlannedRoad& road = plan.GetRoad(exit.road);
    // A road may start or end at the exit, so the distance is measured from whichever end lies
    // there.
    const CurvePoint point = road.curve.At(exit.isAtEnd ? road.curve.GetLength() - bankInset : bankInset);
    SceneObject& bank = GetBank().Place(block, plan.Lift(point.place),
                                        Quaternion::LookRotation({point.forward.x, 0.0f, point.forward.y}));
    const ModelAssets& bushes = DressingModels::Get().Find("Bushes/Bush");
    // Seeded by the side alone, so an exit on the same side gets the same bushes each time a tile
    // is built.
    engine::Random random(static_cast<std::uint32_t>(exit.side) + 1);
    for (int i = 0; i < 6; ++i) {
        // Spreads the six from -0.75 to 0.75 of the half width, each shifted by up to a metre.
        const Vector2 place{bankReach.x * (0.3f * static_cast<float>(i) - 0.75f) + random.Range(-1.0f, 1.0f),
                            random.Range(-2.0f, 2.0f)};
        // Placed as a child of the bank, so the height function gives the ground directly; 0.1
        // lower, the foot doesn't float on a slope.
        bushes[static_cast<std::size_t>(i) % bushes.size()].PlaceWithoutColliders(
            bank, {place.x, GetBankHeight(place) - 0.1f, place.y}, Quaternion::Euler(0, random.Range(0.0f, 360.0f), 0),
            random.Range(0.8f, 1.5f));
    }
}

static const ModelAsset& GetBarrier() {
    static const ModelAsset barrier = ModelAsset::Make("Barrier", BuildBarrier(), GetTownMaterial(), {60, 150, 400});
    return barrier;
}

// On both carriageways, from the median to the end of the asphalt.
static void AddRow(SceneObject& block, const TilePlan& plan, const PlannedExit& exit) {
    const PlannedRoad& road = plan.GetRoad(exit.road);
    const float distance = exit.isAtEnd ? road.curve.GetLength() - inset : inset;
    const CurvePoint point = road.curve.At(distance);
    const Quaternion across = Quaternion::LookRotation({point.forward.x, 0.0f, point.forward.y});
    const RoadSection& section = road.road.section;
    // Places are centres of barriers, so the first stands half a spacing from the median. With a
    // median of 1 and an edge at 10 they come at 2.035, 4.105, 6.175 and 8.245, mirrored on the
    // other side: eight in all.
    for (float place = section.median + 0.5f * spacing; place < section.GetEdge(); place += spacing) {
        GetBarrier().Place(block, plan.Lift(point.Beside(place)), across);
        GetBarrier().Place(block, plan.Lift(point.Beside(-place)), across);
    }
}

void AddRoadBlocks(SceneObject& tile, const TilePlan& plan) {
    // A tile without exits gets neither the parent nor a RoadBlocksController, so code that looks
    // for one has to expect none.
    if (plan.exits.empty()) {
        return;
    }
    SceneObject& parent = tile.AddChild("Road Blocks");
    tile.AddComponent<RoadBlocksController>()._roadBlocksParent = &parent;
    for (const PlannedExit& exit : plan.exits) {
        SceneObject& block = parent.AddChild(std::string(engine::ToText(exit.side)));
        block.AddComponent<RoadBlock>()._direction = exit.side;
        AddRow(block, plan, exit);
        AddBank(block, plan, exit);
        // Blocks start switched off, so an exit is open until its block is made active.
        block.SetActive(false);
    }
}

} // namespace world
