// In how many pixels the window shows the world, by how long frames take.

#include "engine/World.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/rendering/FramePixels.h"

#include <gtest/gtest.h>

namespace rendering {
namespace {

using engine::Renderer;

class FramePixelsTest : public testing::Test {
protected:
    FramePixelsTest() {
        engine::World::Clear();
        _pixels = &engine::SceneObject::Create("Frame Pixels").AddComponent<FramePixels>();
    }

    ~FramePixelsTest() override { Renderer::mostFrameScale = Renderer::renderScale = 1.0f; }

    // The scale after frames like these, of which the processor worked so long.
    float Play(double milliseconds, double worked, double seconds) {
        for (const double end = _now + seconds; _now < end; _now += 0.5) {
            _pixels->Evaluate(milliseconds * 1e-3, (milliseconds - worked) * 1e-3, _now);
        }
        return std::min(Renderer::mostFrameScale, Renderer::renderScale);
    }

private:
    engine::Ref<FramePixels> _pixels;
    double _now = 1.0;
};

TEST_F(FramePixelsTest, AreFewerWhileDrawingTakesTooLongAndComeBack) {
    Renderer::renderScale = 0.9f;
    EXPECT_EQ(Play(30, 10, 20), 0.9f);
    EXPECT_EQ(Play(60, 59, 20), 0.9f) << "it isn't drawing that takes so long";
    EXPECT_NEAR(Play(60, 10, 0.5), 0.85f, 1e-4f) << "nobody sees so small a step";
    EXPECT_EQ(Play(60, 10, 20), FramePixels::least);
    EXPECT_EQ(Play(30, 10, 20), FramePixels::least) << "more would be too much";
    EXPECT_NEAR(Play(20, 10, 4.5), 0.55f, 1e-4f);
    EXPECT_EQ(Play(40, 10, 0.5), FramePixels::least);
    EXPECT_EQ(Play(20, 10, 7), FramePixels::least) << "the last time that was too much";
    EXPECT_EQ(Play(20, 10, 120), 0.9f) << "as many as the quality has";
}

TEST_F(FramePixelsTest, ComeBackSoonAfterASlowStart) {
    EXPECT_LT(Play(60, 10, 4), 0.7f) << "while the game loads";
    EXPECT_NEAR(Play(20, 10, 45), 1.0f, 1e-4f);
}

} // namespace
} // namespace rendering
