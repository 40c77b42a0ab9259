#include "game/cameras/LensSight.h"

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/Foliage.h"

#include <gtest/gtest.h>

using namespace engine;
using foundation::Layer;

namespace cameras {

static void AddSolid(Layer layer, Vector3 middle, Vector3 size) {
    SceneObject& thing = SceneObject::Create("Solid");
    thing.SetLayer(static_cast<int>(layer));
    thing.AddComponent<BoxCollider>().SetBox(middle, size);
}

// Leaves that nothing can touch.
static void AddTree(Vector3 foot) {
    MeshData leaves;
    leaves.AddBox({0, 4, 0}, {8, 8, 8}, Color::White());
    SceneObject& tree = SceneObject::Create("Tree");
    tree.SetPosition(foot);
    MeshRenderer& renderer = tree.AddComponent<MeshRenderer>();
    renderer.SetMesh(Mesh::Create(std::move(leaves), "Tree"), world::GetFoliageMaterial());
    tree.AddComponent<LodGroup>().SetLevels({{0.1f, {&renderer}}});
}

// The lens stands 16 m beside the bus.
TEST(LensSight, SeesPastPolesAndNothingElse) {
    struct Case {
        const char* name;
        void (*build)();
        bool isSeen;
    };
    const Case cases[] = {
        {"an open field", [] {}, true},
        {"a pole", [] { AddSolid(Layer::Environment, {8, 4, 0}, {0.3f, 8, 0.3f}); }, true},
        {"a house", [] { AddSolid(Layer::Environment, {8, 4, 0}, {4, 8, 12}); }, false},
        {"a van that overtakes", [] { AddSolid(Layer::AIVehicle, {4, 1.5f, 0}, {2, 3, 10}); }, false},
        {"a lorry beside the lens", [] { AddSolid(Layer::AIVehicle, {18, 2, 0}, {2.5f, 4, 8}); }, false},
        {"a tree", [] { AddTree({8, -2, 0}); }, false},
        {"a tree behind the bus", [] { AddTree({-8, -2, 0}); }, true},
    };
    const FilmedBus bus{{}, Quaternion::Identity(), Bounds::FromMinMax({-1.25f, 0, -6}, {1.25f, 3, 6})};
    for (const Case& each : cases) {
        each.build();
        World::Step();
        EXPECT_EQ(LensSight(bus.position).Sees({16, 2, 0}, bus), each.isSeen) << each.name;
        World::Clear();
    }
}

} // namespace cameras
