// Small pictures of small worlds, looked at pixel by pixel.

#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

constexpr int pictureSize = 65; // odd, so that there is a pixel in the middle

// A camera that looks along +z from 10 m before the middle of the world.
class RendererTest : public testing::Test {
protected:
    void SetUp() override {
        World::Clear();
        SceneLighting::Get() = {};
        SceneLighting::Get().cloudCover = 0.0f;
        SceneObject& eye = SceneObject::Create("Camera");
        eye.SetPosition({0, 0, -10});
        camera = &eye.AddComponent<Camera>();
        camera->clear = CameraClear::Color;
        camera->fieldOfView = 30.0f;
    }

    void TearDown() override {
        World::Clear();
        SceneLighting::Get() = {};
    }

    static MeshRenderer& AddBox(Vector3 position, Vector3 size, Color color, const char* shader = "unlit") {
        static const std::shared_ptr<Mesh> mesh = [] {
            MeshData data;
            data.AddBox({}, Vector3::One());
            return Mesh::Create(std::move(data), "Box");
        }();
        SceneObject& object = SceneObject::Create("Box");
        object.SetPosition(position);
        object.SetLocalScale(size);
        MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
        renderer.SetMesh(mesh, Material::Create(shader, "Paint"));
        renderer.materials[0]->values.SetColor("_Color", color);
        return renderer;
    }

    static Picture Look() { return Renderer::TakePicture(pictureSize, pictureSize); }

    // x and y from -1 to 1.
    static Color ColorAt(const Picture& picture, float x, float y) {
        const auto toPixel = [](float place) { return static_cast<int>((place * 0.5f + 0.5f) * pictureSize); };
        return picture.GetPixel(toPixel(x), toPixel(y));
    }

    Camera* camera = nullptr;
};

TEST_F(RendererTest, RightIsRightAndUpIsUpAndNearHidesFar) {
    AddBox({1.5f, 0, 0}, Vector3::One(), {1, 0, 0, 1});
    AddBox({0, 1.5f, 0}, Vector3::One(), {0, 1, 0, 1});
    AddBox({0, 0, 20}, {1, 1, 1}, {1, 1, 0, 1});
    AddBox({0, 0, 0}, {1, 1, 1}, {0, 0, 1, 1});
    const Picture picture = Look();
    const Color right = ColorAt(picture, 0.55f, 0);
    const Color above = ColorAt(picture, 0, 0.55f);
    const Color middle = ColorAt(picture, 0, 0);
    EXPECT_GT(right.r, right.g + right.b + 0.3f);
    EXPECT_GT(above.g, above.r + above.b + 0.3f);
    EXPECT_GT(middle.b, middle.r + middle.g + 0.3f);
    EXPECT_LT(ColorAt(picture, -0.55f, -0.55f).r, 0.05f);
}

TEST_F(RendererTest, ThingsShadeWhatLiesBehindThemFromTheSun) {
    SceneLighting::Get().sunDirection = {0, 1, 0.0001f};
    camera->GetObject().SetPose({0, 8, -8}, Quaternion::Euler(45, 0, 0));
    AddBox({0, -0.5f, 0}, {20, 1, 20}, {0.3f, 0.3f, 0.3f, 1}, "lit");
    MeshRenderer& roof = AddBox({0, 3, 0}, {2, 0.1f, 2}, Color::White(), "lit");
    roof.shadowCasting = ShadowCasting::ShadowsOnly;
    const Picture shaded = Look();
    EXPECT_LT(ColorAt(shaded, 0, 0).g, ColorAt(shaded, 0.8f, 0).g * 0.8f);
    roof.shadowCasting = ShadowCasting::Off;
    roof.isForcedOff = true;
    const Picture lit = Look();
    EXPECT_NEAR(ColorAt(lit, 0, 0).g, ColorAt(lit, 0.8f, 0).g, 0.05f);
}

} // namespace
} // namespace engine
