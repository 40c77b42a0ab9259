#include "game/world/builders/BusBuilder.h"
#include "game/world/builders/GroundBuilder.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/LeafCards.h"
#include "game/world/builders/RoadBuilder.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/vehicles/VehicleKinds.h"

#include <gtest/gtest.h>

namespace world {
namespace {

using engine::MeshData;
using engine::Vector2;
using engine::Vector3;

// What would be seen from inside only, or not at all.
int CountWrongTriangles(const MeshData& mesh) {
    int wrong = 0;
    for (const std::vector<std::uint32_t>& submesh : mesh.submeshes) {
        for (std::size_t i = 0; i < submesh.size(); i += 3) {
            const engine::Vertex& a = mesh.vertices.at(submesh[i]);
            const engine::Vertex& b = mesh.vertices.at(submesh[i + 1]);
            const engine::Vertex& c = mesh.vertices.at(submesh[i + 2]);
            const Vector3 facing = Cross(b.position - a.position, c.position - a.position);
            const float agreement = Dot(facing, a.normal + b.normal + c.normal);
            wrong += std::isfinite(agreement) && agreement >= 0 ? 0 : 1;
        }
    }
    return wrong;
}

void ExpectSound(const Model& model, const Model& again) {
    ASSERT_FALSE(model.levels.empty());
    std::size_t nearer = model.levels.front().GetTriangleCount() + 1;
    for (std::size_t i = 0; i < model.levels.size(); ++i) {
        const MeshData& level = model.levels[i];
        EXPECT_EQ(CountWrongTriangles(level), 0) << "level " << i;
        EXPECT_GT(level.GetTriangleCount(), 0u);
        EXPECT_LE(level.GetTriangleCount(), nearer) << "level " << i << " is no simpler than the one before it";
        EXPECT_EQ(level.GetTriangleCount(), again.levels[i].GetTriangleCount()) << "another one from the same plan";
        nearer = level.GetTriangleCount();
    }
    // From afar it has to look as large as from near.
    const Vector3 near = model.levels.front().GetBounds().GetSize();
    const Vector3 far = model.levels.back().GetBounds().GetSize();
    EXPECT_NEAR(far.y, near.y, near.y * 0.35f);
}

TEST(Builders, HousesOfAllKindsAreSound) {
    for (HouseKind kind : engine::EnumValues<HouseKind>()) {
        for (std::uint32_t seed = 1; seed <= 12; ++seed) {
            SCOPED_TRACE(std::string(engine::ToText(kind)) + " " + std::to_string(seed));
            HousePlan plan{.kind = kind,
                           .width = 7.0f + static_cast<float>(seed % 5),
                           .seed = seed,
                           .style = static_cast<HouseStyle>(seed % engine::memberCount<HouseStyle>)};
            plan.floors = kind == HouseKind::Flats     ? 5
                          : kind == HouseKind::Cottage ? 1
                                                       : 1 + static_cast<int>(seed % 3);
            const Model house = BuildHouse(plan);
            ExpectSound(house, BuildHouse(plan));
            EXPECT_EQ(CountWrongTriangles(house.shadow), 0);
            // Neighbours stand wall to wall.
            EXPECT_LT(house.levels.front().GetBounds().GetSize().x, plan.width + 1.3f);
            EXPECT_FALSE(house.boxes.empty());
        }
    }
}

TEST(Builders, PropsAreSound) {
    const std::pair<const char*, std::function<Model()>> props[] = {
        {"pole", [] { return BuildPole({.hasLamp = true, .hasTransformer = true}); }},
        {"signal", [] { return BuildSignal(1); }},
        {"shelter", [] { return BuildBusShelter(2); }},
        {"garden wall", [] { return BuildGardenWall(14, true, 3); }},
        {"short wall", [] { return BuildGardenWall(2, true, 3); }},
        {"cart", [] { return BuildFruitCart(1); }},
        {"milestone", [] { return BuildMilestone(); }},
        {"billboard", [] { return BuildBillboard(); }},
    };
    for (const auto& [name, build] : props) {
        SCOPED_TRACE(name);
        const Model model = build();
        EXPECT_EQ(CountWrongTriangles(model.levels.front()), 0);
        EXPECT_LT(model.levels.front().GetBounds().GetMin().y, 0.2f) << "floats in the air";
    }
}

TEST(Builders, RoadVehiclesAreSoundInAllLevels) {
    for (VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        const vehicles::VehicleShape shape = vehicles::BuildVehicle(kind);
        const Vector3 size = shape.levels.front().GetBounds().GetSize();
        std::size_t nearer = 2500; // triangles; hundreds of them may be in one picture
        for (const MeshData& level : shape.levels) {
            SCOPED_TRACE(std::string(engine::ToText(kind)) + " " + std::to_string(&level - shape.levels.data()));
            EXPECT_EQ(CountWrongTriangles(level), 0);
            EXPECT_LT(level.GetTriangleCount(), nearer);
            nearer = level.GetTriangleCount() / 2;
            const engine::Bounds bounds = level.GetBounds();
            EXPECT_NEAR(bounds.GetSize().y, size.y, 0.2f * size.y) << "shrinks far away";
            EXPECT_NEAR(bounds.GetMin().y, 0, 0.25f) << "floats in the air";
        }
    }
}

TEST(Builders, TreesKeepTheirHeightAndGetSimplerFarAway) {
    for (TreeKind kind : engine::EnumValues<TreeKind>()) {
        SCOPED_TRACE(engine::ToText(kind));
        const Model tree = BuildTree({.kind = kind, .height = 8, .seed = 5});
        for (std::size_t i = 1; i < tree.levels.size(); ++i) {
            EXPECT_LT(tree.levels[i].GetTriangleCount(), tree.levels[i - 1].GetTriangleCount());
            EXPECT_NEAR(tree.levels[i].GetBounds().GetMax().y, 8, 2.4f);
        }
    }
}

// Nobody may see a leaf from its edge, or lose one because its tree is out of the picture.
TEST(Builders, LeavesFaceWhoeverLooksAndStayWithinTheBounds) {
    for (const TreeKind kind : {TreeKind::Mango, TreeKind::Column, TreeKind::Bougainvillea}) {
        const MeshData tree = BuildTree({.kind = kind, .height = 8}).levels.front();
        const engine::Bounds bounds = tree.GetBounds();
        for (const Vector3 view : {Vector3{1, 0, 0}, {0, 0, -1}, {0.6f, 0.1f, -0.7f}, {0.1f, 1, 0.1f}}) {
            const MeshData seen = SpreadLeafCards(tree, view.Normalized());
            const std::vector<std::uint32_t>& corners = seen.submeshes.front();
            for (std::size_t i = 0; i < corners.size(); i += 3) {
                if (GetCardReach(tree.vertices[corners[i]]) == 0) {
                    continue; // bark
                }
                const Vector3 a = seen.vertices[corners[i]].position, b = seen.vertices[corners[i + 1]].position,
                              c = seen.vertices[corners[i + 2]].position;
                const float facing = std::fabs(Dot(Cross(b - a, c - a).Normalized(), view.Normalized()));
                ASSERT_GT(facing, 0.8f) << engine::ToText(kind);
                ASSERT_TRUE(bounds.Contains((a + b) * 0.5f) && bounds.Contains((b + c) * 0.5f)) << engine::ToText(kind);
            }
        }
    }
}

void CheckBus(const BusDesign& design) {
    const BusModel bus = BuildBus(design);
    std::map<std::string, const BusPart*> parts;
    for (const BusPart& part : bus.parts) {
        parts[part.path] = &part;
        EXPECT_EQ(CountWrongTriangles(part.mesh), 0) << part.path;
        const std::size_t cut = part.path.rfind('/');
        EXPECT_TRUE(cut == std::string::npos || parts.count(part.path.substr(0, cut)))
            << part.path << " comes too early";
    }
    for (const char* wheel : {"Wheel Front Left", "Wheel Front Right", "Wheel Rear Left", "Wheel Rear Right"}) {
        ASSERT_TRUE(parts.count(wheel));
        const engine::Bounds rim = parts.at(std::string(wheel) + "/Rim")->mesh.GetBounds();
        EXPECT_NEAR(parts.at(wheel)->position.y + rim.GetMin().y, 0, 0.01f) << "doesn't stand on the ground";
        EXPECT_NEAR(rim.center.y, 0, 0.01f) << "would roll like an egg";
    }
    // A window between each two pillars, on its side, and looking outwards.
    for (int i = 0; i < 2 * design.windows; ++i) {
        const bool isLeft = i % 2;
        const auto part =
            parts.find(std::string("Body/Window ") + (isLeft ? "Left " : "Right ") + std::to_string(i / 2 + 1));
        ASSERT_EQ(part != parts.end(), !isLeft || i / 2 != design.doorWindow);
        if (part == parts.end()) {
            continue;
        }
        MeshData pane;
        pane.Append(part->second->mesh,
                    engine::Matrix4x4::Trs(part->second->position, engine::Quaternion::Euler(part->second->turn),
                                           Vector3::One()));
        const auto pillar = static_cast<std::size_t>(i / 2);
        EXPECT_GT(pane.GetBounds().GetMin().z, bus.measures.pillars[pillar + 1]);
        EXPECT_LT(pane.GetBounds().GetMax().z, bus.measures.pillars[pillar]);
        EXPECT_GT(pane.GetBounds().center.x * pane.vertices.front().normal.x, 1.0f);
        EXPECT_EQ(pane.vertices.front().normal.x < 0, isLeft);
    }
    const engine::Bounds leaf = parts.at("Body/Front Door/Leaf 1")->mesh.GetBounds();
    EXPECT_NEAR(leaf.GetMin().z, 0, 0.01f) << "doesn't turn at its hinge";
    EXPECT_EQ(parts.count("Body/Luggage Flap Left 1"), bus.measures.hasHold);

    const engine::Vector3 half = bus.boxes.front().size * 0.5f;
    for (Vector3 seat : bus.seats) {
        EXPECT_TRUE(half.x > std::fabs(seat.x) && half.z > std::fabs(seat.z)) << "a seat outside";
        for (const BusDoorway& doorway : bus.measures.doorways) {
            EXPECT_FALSE(seat.x < 0 && seat.z > doorway.back && seat.z < doorway.front) << "a seat in the door";
        }
    }
    for (const BusDoorway& doorway : bus.measures.doorways) {
        for (float axle : {bus.measures.frontAxle, bus.measures.rearAxle}) {
            EXPECT_TRUE(doorway.front < axle - 0.6f || doorway.back > axle + 0.6f) << doorway.name << " at a wheel";
        }
        float height = 0.29f; // of a low kerb
        for (const Vector3& tread : doorway.stairs) {
            EXPECT_NEAR(tread.y - height, 0.2f, 0.01f);
            height = tread.y;
        }
        EXPECT_NEAR(bus.measures.floor - height, 0.2f, 0.06f);
    }
}

TEST(Builders, BusesOfAllDesignsAreSound) {
    const std::pair<BusDesign, std::size_t> designs[] = {
        {{}, 30},
        {{.name = "Midi", .length = 9, .windows = 5, .doorWindow = -1}, 20},
        {{.name = "Coach", .floor = 1.26f, .doorWindow = -1, .hasStraps = false}, 40},
        {{.name = "Long Coach",
          .length = 13.5f,
          .floor = 1.26f,
          .windows = 6,
          .doorWindow = -1,
          .seatsLeft = 1,
          .seatPitch = 0.95f,
          .hasStraps = false},
         28},
        {{.name = "Sleeper",
          .length = 11.6f,
          .floor = 1.46f,
          .windows = 4,
          .doorWindow = -1,
          .seatsRight = 1,
          .seatPitch = 1.85f,
          .hasBerths = true,
          .hasStraps = false},
         30},
    };
    for (const auto& [design, seats] : designs) {
        SCOPED_TRACE(design.name);
        CheckBus(design);
        EXPECT_GE(BuildBus(design).seats.size(), seats);
    }
}

// Which parts of the boards' picture a bus shows on the sides that look along `way`.
std::vector<Vector2> ReadBoards(const BusDesign& design, Vector3 way) {
    const BusModel bus = BuildBus(design);
    std::vector<Vector2> places;
    for (const engine::Vertex& vertex : bus.parts.front().mesh.vertices) {
        if (vertex.color.a == Coat(Surface::BusBoards).a && Dot(vertex.normal, way) > 0.9f) {
            places.push_back(vertex.uv);
        }
    }
    return places;
}

TEST(Builders, BusesWearTheNumberOfTheirModelAndWhatOneSitsOn) {
    const BusDesign seater{.name = "Seater", .floor = 1.4f, .doorWindow = -1, .hasStraps = false};
    BusDesign other = seater, sleeper = seater;
    other.name = "Other";
    sleeper.seatPitch = 1.85f;
    sleeper.hasBerths = true;
    for (const Vector3 end : {Vector3::Forward(), Vector3::Back()}) {
        EXPECT_FALSE(ReadBoards(seater, end).empty());
        EXPECT_NE(ReadBoards(seater, end), ReadBoards(other, end));
        EXPECT_EQ(ReadBoards(seater, end), ReadBoards(sleeper, end));
    }
    for (const Vector3 side : {Vector3::Left(), Vector3::Right()}) {
        EXPECT_FALSE(ReadBoards(seater, side).empty());
        EXPECT_EQ(ReadBoards(seater, side), ReadBoards(other, side));
        EXPECT_NE(ReadBoards(seater, side), ReadBoards(sleeper, side));
    }
}

TEST(Builders, GroundLeavesOutWhatIsPaved) {
    GroundPlan plan;
    plan.high = {40, 40};
    plan.height = [](float x, float) { return x * 0.1f; };
    plan.clearance = [](float x, float z) { return std::fabs(x - z) - 6; }; // a road from corner to corner
    plan.cover = [](float, float) { return engine::Color::White(); };
    const MeshData ground = BuildGround(plan);
    EXPECT_EQ(CountWrongTriangles(ground), 0);
    float area = 0;
    for (std::size_t i = 0; i < ground.submeshes[0].size(); i += 3) {
        const Vector3 a = ground.vertices[ground.submeshes[0][i]].position;
        const Vector3 b = ground.vertices[ground.submeshes[0][i + 1]].position;
        const Vector3 c = ground.vertices[ground.submeshes[0][i + 2]].position;
        const Vector3 middle = (a + b + c) * (1 / 3.0f);
        EXPECT_GT(plan.clearance(middle.x, middle.z), -0.01f);
        area += Cross(b - a, c - a).y * 0.5f;
    }
    EXPECT_NEAR(area, 34 * 34, 1);
}

TEST(Builders, PavementsLieOnTheRightOfTheirPath) {
    const MeshData pavement = BuildPavement({{4, 0, 0}, {4, 0, 20}, {4, 0, 41}}, 2);
    EXPECT_EQ(CountWrongTriangles(pavement), 0);
    EXPECT_NEAR(pavement.GetBounds().GetMin().x, 3.97f, 0.01f);
    EXPECT_NEAR(pavement.GetBounds().GetMax().x, 6.12f, 0.01f);
}

} // namespace
} // namespace world
