#include "game/cameras/LensSight.h"

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/dressing/Roof.h"

#include <gtest/gtest.h>

using namespace engine;
using foundation::Layer;

namespace cameras {

static void AddSolid(Layer layer, Vector3 middle, Vector3 size) {
    SceneObject& thing = SceneObject::Create("Solid");
    thing.SetLayer(static_cast<int>(layer));
    thing.AddComponent<BoxCollider>().SetBox(middle, size);
}

// What nothing can touch.
static SceneObject& AddLook(Vector3 foot, Vector3 size, const std::shared_ptr<Material>& material) {
    MeshData box;
    box.AddBox({0, 0.5f * size.y, 0}, size, Color::White());
    SceneObject& thing = SceneObject::Create("Thing");
    thing.SetPosition(foot);
    MeshRenderer& renderer = thing.AddComponent<MeshRenderer>();
    renderer.SetMesh(Mesh::Create(std::move(box), "Thing"), material);
    thing.AddComponent<LodGroup>().SetLevels({{0.1f, {&renderer}}});
    return thing;
}

static void AddTree(Vector3 foot) { AddLook(foot, {8, 8, 8}, world::GetFoliageMaterial()); }

// The lens stands 16 m beside the bus.
TEST(LensSight, SeesPastPolesAndFarWiresAndNothingElse) {
    struct Case {
        const char* name;
        void (*build)();
        bool isSeen;
    };
    const Case cases[] = {
        {"an open field", [] {}, true},
        {"a pole", [] { AddSolid(Layer::Environment, {8, 4, 0}, {0.3f, 8, 0.3f}); }, true},
        {"the leg of a gantry", [] { AddSolid(Layer::Environment, {11, 4, 1.25f}, {1, 8, 1.5f}); }, false},
        {"a house", [] { AddSolid(Layer::Environment, {8, 4, 0}, {4, 8, 12}); }, false},
        {"a van that overtakes", [] { AddSolid(Layer::AIVehicle, {4, 1.5f, 0}, {2, 3, 10}); }, false},
        {"a lorry beside the lens", [] { AddSolid(Layer::AIVehicle, {18, 2, 0}, {2.5f, 4, 8}); }, false},
        {"a tree", [] { AddTree({8, -2, 0}); }, false},
        {"a tree behind the bus", [] { AddTree({-8, -2, 0}); }, true},
        {"wires", [] { AddLook({10, 2, 0}, {1.5f, 2, 30}, world::GetWireMaterial()); }, true},
        {"a roof on posts",
         [] { AddLook({8, 0, 0}, {4, 2.5f, 12}, Material::Create("lit")).AddComponent<world::Roof>(); }, false},
        {"wires before the lens", [] { AddLook({14, 2, 0}, {1.5f, 2, 30}, world::GetWireMaterial()); }, false},
    };
    const FilmedBus bus{{}, Quaternion::Identity(), Bounds::FromMinMax({-1.25f, 0, -6}, {1.25f, 3, 6})};
    for (const Case& each : cases) {
        each.build();
        World::Step();
        EXPECT_EQ(LensSight(bus.position).Sees({16, 2, 0}, bus), each.isSeen) << each.name;
        World::Clear();
    }
}

TEST(LensSight, KnowsWhatStandsRightBeforeIt) {
    struct Case {
        const char* name;
        void (*build)();
        bool isFree;
    };
    const Case cases[] = {
        {"a pole", [] { AddSolid(Layer::Environment, {13, 4, 0}, {0.2f, 8, 0.2f}); }, true},
        {"the pillar of a roof", [] { AddSolid(Layer::Environment, {14, 2, 0.4f}, {0.6f, 4, 0.6f}); }, false},
        {"a pillar beside the bus", [] { AddSolid(Layer::Environment, {4, 2, 0.4f}, {0.6f, 4, 0.6f}); }, true},
        {"a bus at its side", [] { AddSolid(Layer::AIVehicle, {14, 1.5f, 5}, {2.5f, 3, 8}); }, false},
        {"the brush of a wash", [] { AddLook({13, 0, 0}, {1, 2.5f, 1}, Material::Create("lit")); }, false},
        {"a gate's boom", [] { AddLook({15, 2, 0}, {0.2f, 0.2f, 6}, Material::Create("lit")); }, false},
        {"high grass", [] { AddLook({13, 0, 0}, {5, 2.2f, 7}, world::GetFoliageMaterial()); }, false},
        {"low grass", [] { AddLook({13, 0, 0}, {5, 0.6f, 7}, world::GetFoliageMaterial()); }, true},
    };
    for (const Case& each : cases) {
        each.build();
        World::Step();
        const float share = LensSight(Vector3::Zero()).GetForegroundShare({16, 2, 0}, Vector3::Zero());
        EXPECT_EQ(share <= LensSight::mostForeground, each.isFree) << each.name << ": " << share;
        World::Clear();
    }
}

TEST(LensSight, KnowsPillarsFromEdgeToEdgeOfThePicture) {
    for (const float aside : {-1.35f, -0.7f, 0.0f, 0.7f, 1.35f, 2.2f}) { // metres, 2 m before the lens
        AddSolid(Layer::Environment, {14, 2, aside}, {0.3f, 4, 0.3f});
        World::Step();
        const float share = LensSight(Vector3::Zero()).GetForegroundShare({16, 2, 0}, Vector3::Zero());
        EXPECT_EQ(share > LensSight::mostStaying, aside < 2) << aside << ": " << share;
        World::Clear();
    }
}

TEST(LensSight, SeesAGateOpenRightBeforeIt) {
    SceneObject& boom = AddLook({14.5f, 0.5f, 0}, {0.2f, 5, 0.2f}, Material::Create("lit"));
    boom.SetRotation(Quaternion::Euler(90, 0, 0));
    World::Step();
    const LensSight sight(Vector3::Zero());
    const auto isFree = [&] {
        return sight.GetForegroundShare({16, 2, 0.1f}, Vector3::Zero()) <= LensSight::mostForeground / 2;
    };
    EXPECT_TRUE(isFree());
    boom.SetRotation(Quaternion::Identity());
    EXPECT_FALSE(isFree());
    World::Clear();
}

} // namespace cameras
