/*
 * Checks how copies of a mesh are laid along a spline, first by a direct call and then through the
 * scheduler that builds them frame by frame. The first tests hand channels to
 * SplineMeshBuild::Make and read the places of the pieces back from the merged vertices. The
 * scheduler tests put rails into a world with a main camera, step it, and note in `built` whose
 * OnBuildMesh came when. The worker switch is static and the world is global, so TearDown resets
 * both for the next test.
 */
#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/roads/splines/SplineBuildScheduler.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace world;

// A box of 1 m, from z = 0 to 1.
static std::shared_ptr<Mesh> MakeBox() {
    MeshData box;
    box.AddBox({0, 0.5f, 0.5f}, {1, 1, 1});
    return Mesh::Create(std::move(box));
}

static SplineMeshChannel MakeChannel(SplineChannelType type, int count, float spacing) {
    SplineMeshChannel channel;
    channel.type = type;
    channel.mesh = MakeBox();
    channel.count = count;
    channel.spacing = spacing;
    return channel;
}

static std::vector<float> GetStarts(const SplineMeshBuild& build) {
    // Pieces lie one after the other in the merged mesh and each has as many vertices as the box,
    // so steps of that size cut the list back into pieces.
    const std::size_t each = MakeBox()->GetData()->vertices.size();
    std::vector<float> starts;
    for (std::size_t first = 0; first < build.mesh.vertices.size(); first += each) {
        float start = infinity;
        for (std::size_t i = first; i < first + each; ++i) {
            start = std::min(start, build.mesh.vertices[i].position.z);
        }
        // Rounded to centimetres, so that starts can be compared with literals such as 2.5 by ==.
        starts.push_back(std::round(start * 100.0f) / 100.0f);
    }
    return starts;
}

TEST(SplineMesh, BendsAndPlacesPiecesAlongTheLine) {
    // On this 10 m line four extruded pieces get 2.5 m each. With a spacing of 0.2, two pieces
    // share it by 5 m, of which 1 m stays free, and each starts half of that in, at 0.5 and 5.5.
    // Placing every 4 m gives 0, 4 and 8, and one more piece closes the line at 10; after 9.5 no
    // further one is added.
    const Spline line({{0, 0, 0}, {0, 0, 5}, {0, 0, 10}});
    const struct {
        SplineMeshChannel channel;
        double from, to;
        std::vector<float> starts;
        const char* fault;
    } cases[] = {
        {MakeChannel(SplineChannelType::Extrude, 4, 0), 0, 1, {0, 2.5f, 5, 7.5f}, ""},
        {MakeChannel(SplineChannelType::Extrude, 2, 0.2f), 0, 1, {0.5f, 5.5f}, ""},
        {MakeChannel(SplineChannelType::Extrude, 1, 0), 0.5, 1, {5}, ""},
        {MakeChannel(SplineChannelType::Place, 1, 4), 0, 1, {0, 4, 8, 10}, ""},
        {MakeChannel(SplineChannelType::Place, 1, 40), 0, 1, {0, 10}, ""},
        {MakeChannel(SplineChannelType::Place, 1, 4.75f), 0, 1, {0, 4.75f, 9.5f}, ""}, // close enough to the end
        {MakeChannel(SplineChannelType::Place, 1, 0), 0, 1, {0}, "must be > 0"},
        {MakeChannel(SplineChannelType::Extrude, 2, 0), -0.2, 1.3, {0, 5}, "outside [0,1]"},
        {MakeChannel(SplineChannelType::Extrude, 1, 0), std::nan(""), 1, {0}, "outside [0,1]"},
    };
    // Taken by value, because the clip range is written into a channel that comes from a const
    // table.
    for (auto [channel, from, to, starts, fault] : cases) {
        channel.clipFrom = from;
        channel.clipTo = to;
        const SplineMeshBuild build = SplineMeshBuild::Make(&line, std::span(&channel, 1));
        EXPECT_EQ(GetStarts(build), starts) << channel.spacing << fault;
        // The number of faults is checked by itself, since the next line is also content with an
        // empty list.
        ASSERT_EQ(build.faults.size(), *fault ? 1u : 0u);
        EXPECT_TRUE(build.faults.empty() || build.faults[0].reason.find(fault) != std::string::npos);
    }
    const SplineMeshChannel channel = MakeChannel(SplineChannelType::Place, 1, 1);
    EXPECT_EQ(SplineMeshBuild::Make(nullptr, std::span(&channel, 1)).faults.size(), 1u);
}

TEST(SplineMesh, ABendKeepsTheWidthOfWhatFollowsIt) {
    std::vector<Vector3> arc;
    for (int i = 0; i <= 18; ++i) {
        // A quarter circle of 50 m radius around (50, 0, 0), in steps of 5 degrees. Straight
        // chords between its points would run up to 5 cm inside it, more than the 2 cm allowed
        // below.
        const float angle = static_cast<float>(i) * 5.0f * degreesToRadians;
        arc.push_back({50.0f - 50.0f * std::cos(angle), 0, 50.0f * std::sin(angle)});
    }
    const Spline line(arc);
    const SplineMeshChannel channel = MakeChannel(SplineChannelType::Extrude, 20, 0);
    for (const Vertex& vertex : SplineMeshBuild::Make(&line, std::span(&channel, 1)).mesh.vertices) {
        // Height is left out, so a corner of the 1 m wide box has to be 49.5 or 50.5 m from the
        // centre.
        const float radius = Distance({vertex.position.x, 0, vertex.position.z}, {50, 0, 0});
        EXPECT_NEAR(std::abs(radius - 50.0f), 0.5f, 0.02f);
    }
}

class SplineSchedulerTest : public testing::Test {
protected:
    void SetUp() override {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.GetObject().SetTag("MainCamera");
    }
    void TearDown() override {
        SplineBuildScheduler::UseWorkerThreads = true;
        World::Clear();
    }

    CustomSplineMesh& Add(float x) {
        SceneObject& object = SceneObject::Create("Rail");
        // Inactive until spline and channel are set, as switching it on is what queues the build.
        object.SetActive(false);
        object.SetPosition({x, 0, 0});
        object.AddComponent<MeshRenderer>();
        CustomSplineMesh& mesh = object.AddComponent<CustomSplineMesh>();
        mesh.spline = std::make_shared<const Spline>(std::vector<Vector3>{{0, 0, 0}, {0, 0, 10}});
        mesh.AddChannel(MakeBox(), "Box");
        mesh.OnBuildMesh.Add(&mesh, [this, x] { built.push_back(x); });
        object.SetActive(true);
        return mesh;
    }

    std::vector<float> built;
};

TEST_F(SplineSchedulerTest, BuildsTheNearestFirstAndOneAFrame) {
    for (const float x : {60.0f, 20.0f, 50.0f, 10.0f, 40.0f, 30.0f}) {
        Add(x);
    }
    CustomSplineMesh& gone = Add(5);
    // The nearest rail is gone before its turn. Its entry still counts among the seven that are
    // pending, but it must not show up in `built`.
    gone.GetObject().DestroyNow();
    EXPECT_EQ(SplineBuildScheduler::GetPending(), 7u);
    for (std::size_t frame = 0; frame < 12; ++frame) {
        World::Step(0.02f);
        // Nothing may be built by the first step, and at most one rail by each later one on
        // average: after the third step, with frame 2, there are two at most.
        EXPECT_LE(built.size(), frame);
    }
    EXPECT_EQ(built, (std::vector<float>{10, 20, 30, 40, 50, 60}));
    EXPECT_EQ(SplineBuildScheduler::GetPending(), 0u);
}

TEST_F(SplineSchedulerTest, WhoAsksWhileItIsBuiltGetsOneMoreBuild) {
    for (const bool usesWorkers : {true, false}) {
        SplineBuildScheduler::UseWorkerThreads = usesWorkers;
        built.clear();
        CustomSplineMesh& mesh = Add(1);
        mesh.Rebuild(); // it waits already
        const Ref<MeshRenderer> renderer = mesh.GetComponent<MeshRenderer>();
        World::Step(0.02f);
        World::Step(0.02f);
        // Channel 0 is the only one, so index 1 is refused. However far the first build has got by
        // now, this change and the two requests after it may lead to just one more, two in all.
        EXPECT_TRUE(mesh.TrySetChannelMesh(0, nullptr));
        EXPECT_FALSE(mesh.TrySetChannelMesh(1, nullptr));
        mesh.Rebuild();
        mesh.Rebuild();
        for (int frame = 0; frame < 8; ++frame) {
            World::Step(0.02f);
        }
        EXPECT_EQ(built.size(), 2u);
        EXPECT_FALSE(renderer->mesh) << "its only channel is empty now";
    }
}
