#include "engine/render/DrawList.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(DrawList, DropsShareTheirDrawsUnlessTheirQueueSaysWhatLiesOnTop) {
    MeshData spot;
    spot.AddQuad({0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0});
    const std::shared_ptr<Mesh> mesh = Mesh::Create(std::move(spot));
    Material onTop(nullptr), mist(nullptr), spray(nullptr);
    mist.renderQueue = spray.renderQueue = RenderQueue::transparent;
    onTop.renderQueue = RenderQueue::transparent + 1;
    DrawList list;
    for (const float distance : {1.0f, 2.0f, 3.0f}) {
        for (const Material* material : {&onTop, &mist, &spray}) {
            list.Add({.mesh = mesh.get(), .material = material}, Instance(), distance);
        }
    }
    std::vector<Instance> instances;
    list.GatherTransparent(instances);
    ASSERT_EQ(list.GetBatches().size(), 3U) << "one draw for each material";
    EXPECT_EQ(list.GetBatches().back().look.material, &onTop);
    EXPECT_EQ(instances.size(), 9U);
}

} // namespace
