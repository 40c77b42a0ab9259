// Small pictures of small worlds, looked at pixel by pixel.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugLines.h"
#include "engine/render/InterfaceDrawing.h"
#include "engine/render/LampShadow.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Renderer.h"
#include "engine/render/Ribbon.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"
#include "engine/render/ShadowShapes.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <functional>

namespace engine {
namespace {

constexpr int pictureSize = 65; // odd, so that there is a pixel in the middle
constexpr Color red{1, 0, 0, 1};
constexpr Color green{0, 1, 0, 1};
constexpr Color blue{0, 0, 1, 1};
constexpr Color grey{0.3f, 0.3f, 0.3f, 1};

const std::shared_ptr<Mesh>& GetBox() {
    static const std::shared_ptr<Mesh> mesh = [] {
        MeshData data;
        data.AddBox({}, Vector3::One());
        return Mesh::Create(std::move(data), "Box");
    }();
    return mesh;
}

std::shared_ptr<Material> Paint(Color color, const char* shader = "unlit") {
    const std::shared_ptr<Material> material = Material::Create(shader, "Paint");
    material->values.SetColor("_Color", color);
    return material;
}

MeshRenderer& AddBox(Vector3 position, Vector3 size, const std::shared_ptr<Material>& material) {
    SceneObject& object = SceneObject::Create("Box");
    object.SetPosition(position);
    object.SetLocalScale(size);
    MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(GetBox(), material);
    return renderer;
}

// Headlamps throw shadows meanwhile.
struct SwitchedOn {
    SwitchedOn() {
        LampShadow::isOn = true;
        SetNight(1.0f);
    }
    ~SwitchedOn() {
        LampShadow::isOn = false;
        SetNight(0.0f);
    }
    static void SetNight(float night) { ShaderGlobals::Get().SetFloat("_Night", night); }
};

// "red", "green" or "blue" for a colour that is clearly one of them, else "none".
std::string NameOf(Color color) {
    if (color.r > color.g + color.b + 0.2f) {
        return "red";
    }
    if (color.g > color.r + color.b + 0.2f) {
        return "green";
    }
    return color.b > color.r + color.g + 0.2f ? "blue" : "none";
}

// A camera that looks along +z from 10 m before the middle of the world, at 5.4 m of it.
class RendererTest : public testing::Test {
protected:
    void SetUp() override {
        Window::SetSize(pictureSize, pictureSize);
        SceneLighting::Get() = {};
        camera = &SceneObject::Create("Camera").AddComponent<Camera>();
        camera->GetObject().SetPosition({0, 0, -10});
        camera->clear = CameraClear::Color;
        camera->fieldOfView = 30.0f;
    }

    void TearDown() override {
        World::Clear();
        SceneLighting::Get() = {};
    }

    static Picture Look() { return Renderer::TakePicture(pictureSize, pictureSize); }

    // x and y from -1 to 1.
    static Color ColorAt(const Picture& picture, float x, float y) {
        const auto toPixel = [&](float place, int size) {
            return static_cast<int>((place * 0.5f + 0.5f) * static_cast<float>(size));
        };
        return picture.GetPixel(toPixel(x, picture.width), toPixel(y, picture.height));
    }

    static std::string LookAtMiddle() { return NameOf(ColorAt(Look(), 0, 0)); }

    Camera* camera = nullptr;
};

TEST_F(RendererTest, RightIsRightAndUpIsUpAndNearHidesFar) {
    AddBox({1.5f, 0, 0}, Vector3::One(), Paint(red));
    AddBox({0, 1.5f, 0}, Vector3::One(), Paint(green));
    AddBox({0, 0, 20}, Vector3::One(), Paint(red));
    AddBox({0, 0, 0}, Vector3::One(), Paint(blue));
    const Picture picture = Look();
    EXPECT_EQ(NameOf(ColorAt(picture, 0.55f, 0)), "red");
    EXPECT_EQ(NameOf(ColorAt(picture, 0, 0.55f)), "green");
    EXPECT_EQ(NameOf(ColorAt(picture, 0, 0)), "blue");
    EXPECT_EQ(NameOf(ColorAt(picture, -0.55f, -0.55f)), "none");

    const Vector3 onScreen = camera->WorldToViewport({1.5f, 0, 0});
    EXPECT_NEAR(onScreen.x, 0.5f + 0.5f * 1.5f / (10 * std::tan(15 * degreesToRadians)), 0.001f);
    EXPECT_NEAR(onScreen.z, 10, 0.001f);
    const Ray ray = camera->ViewportToRay({onScreen.x, onScreen.y});
    EXPECT_NEAR(ray.GetPoint(-ray.origin.z / ray.direction.z).x, 1.5f, 0.001f);
}

// --- What has no program yet ---

// As the window does: until other threads have drawn with all that the picture needs.
Picture LookUntilWhole(const std::function<void(const Picture&)>& meanwhile) {
    const ShaderRehearsal::Patience leavesOut(false);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (std::chrono::steady_clock::now() < end) {
        ShaderRehearsal::TakeOver();
        const ShaderRehearsal::Patience ofThisOne(false);
        Picture picture = Renderer::TakePicture(pictureSize, pictureSize);
        if (!ofThisOne.HasLeftOut()) {
            return picture;
        }
        meanwhile(picture);
    }
    ADD_FAILURE() << "something was left out for a minute";
    return Renderer::TakePicture(pictureSize, pictureSize);
}

TEST_F(RendererTest, NobodyWaitsForAShaderThatOtherThreadsRehearse) {
    ++ShaderProgram::edition; // none is there from the tests before
    SceneLighting::Get().sunDirection = {0, 1, -1};
    AddBox({0, 0, 0}, Vector3::One(), Paint(red, "lit"));
    int incomplete = 0;
    const Picture first = LookUntilWhole([&](const Picture& picture) {
        if (++incomplete == 1) { // others may only lack the shadow
            EXPECT_EQ(NameOf(ColorAt(picture, 0, 0)), "none") << "there is no program for the box";
        }
    });
    EXPECT_GT(incomplete, 0);
    EXPECT_EQ(first.rgba, Look().rgba) << "as if somebody had waited for it";

    SceneLighting::Get().wetness = 1.0f;
    incomplete = 0;
    const Picture wet = LookUntilWhole([&](const Picture& picture) {
        ++incomplete;
        EXPECT_EQ(NameOf(ColorAt(picture, 0, 0)), "red") << "it has the program for dry weather";
    });
    EXPECT_GT(incomplete, 0);
    EXPECT_EQ(wet.rgba, Look().rgba);
}

// Nobody takes over what was rehearsed meanwhile, so that it stays missing.
TEST_F(RendererTest, WhatLacksItsShaderHidesNothingElse) {
    ++ShaderProgram::edition;
    AddBox({}, Vector3::One(), Paint(red));
    const Picture usual = Look();
    const ShaderRehearsal::Patience leavesOut(false);
    camera->clear = CameraClear::Sky;
    EXPECT_EQ(LookAtMiddle(), "red") << "before a sky that isn't there yet";
    camera->clear = CameraClear::Color;
    EXPECT_EQ(Look().rgba, usual.rgba) << "after it";

    const std::shared_ptr<Material> pattern = Material::Create("copy");
    camera->OnHook(RenderHook::BeforeTransparent).Add([&pattern](RenderContext& context) {
        const std::shared_ptr<Texture> target = context.GetTemporary(8, 8, context.color->GetSettings());
        EXPECT_FALSE(context.DrawFullScreen(*pattern, target));
        EXPECT_FALSE(context.DrawFullScreen(*pattern));
        ShaderGlobals::Get().SetTexture("_Pattern", target);
    });
    EXPECT_EQ(Look().rgba, usual.rgba) << "below a pattern, and beside one that it doesn't read";
    ShaderGlobals::Get().Remove("_Pattern");

    PostEffects::Get().bloom = 0.5f;
    EXPECT_EQ(Look().rgba, usual.rgba) << "without its glare";
    PostEffects::Get().bloom = 0.0f;
    EXPECT_EQ(NameOf(ColorAt(Renderer::TakePicture(64, 64), 0, 0)), "red") << "drivers make other programs for it";
}

TEST_F(RendererTest, EffectsReadTheWorldWhileItsSkyIsOnTheWay) {
    ++ShaderProgram::edition;
    Look();
    const std::shared_ptr<Material> effect = Material::Create("copy");
    bool isThere = false;
    camera->OnHook(RenderHook::BeforeTransparent).Add([&](RenderContext& context) {
        const ShaderRehearsal::Patience waits(true);
        effect->values.SetTexture("_MainTex", context.color);
        isThere = context.DrawFullScreen(*effect, context.GetTemporary(8, 8, context.color->GetSettings()));
    });
    camera->clear = CameraClear::Sky;
    const ShaderRehearsal::Patience leavesOut(false);
    Look();
    EXPECT_TRUE(isThere);
}

TEST_F(RendererTest, ThingsShadeWhatLiesBehindThemFromTheSun) {
    SceneLighting::Get().sunDirection = {0, 1, 0.0001f};
    camera->GetObject().SetPose({0, 8, -8}, Quaternion::Euler(45, 0, 0));
    AddBox({0, -0.5f, 0}, {20, 1, 20}, Paint(grey, "lit"));
    MeshRenderer& roof = AddBox({0, 3, 0}, {2, 0.1f, 2}, Paint(grey, "lit"));
    roof.shadowCasting = ShadowCasting::ShadowsOnly;
    const Picture shaded = Look();
    EXPECT_LT(ColorAt(shaded, 0, 0).g, ColorAt(shaded, 0.8f, 0).g * 0.8f);
    roof.isForcedOff = true;
    const Picture lit = Look();
    EXPECT_NEAR(ColorAt(lit, 0, 0).g, ColorAt(lit, 0.8f, 0).g, 0.05f);
}

TEST_F(RendererTest, ASimplerMeshCastsTheShadowWhileItIsThere) {
    SceneLighting::Get().sunDirection = {0, 1, 0.0001f};
    camera->GetObject().SetPose({0, 8, -8}, Quaternion::Euler(45, 0, 0));
    AddBox({0, -0.5f, 0}, {20, 1, 20}, Paint(grey, "lit"));
    const auto makeMesh = [](float size) {
        MeshData data;
        data.AddBox({}, Vector3::One() * size);
        return Mesh::Create(std::move(data), "Roof");
    };
    const std::shared_ptr<Mesh> detailed = makeMesh(1.0f);
    std::shared_ptr<Mesh> simpler = makeMesh(0.01f);
    MeshRenderer& roof = AddBox({0, 3, 0}, {2, 0.1f, 2}, Paint(grey, "lit"));
    roof.mesh = detailed;
    roof.shadowCasting = ShadowCasting::ShadowsOnly;
    const auto lookAtShadow = [] { return ColorAt(Look(), 0, 0).g; };
    const float shaded = lookAtShadow();
    ShadowShapes::Set(*detailed, *simpler);
    EXPECT_LT(shaded, lookAtShadow() * 0.8f);
    simpler.reset();
    EXPECT_EQ(shaded, lookAtShadow());
}

TEST_F(RendererTest, WhatStandsBehindAHouseIsNotDrawnButStillShades) {
    SceneLighting::Get().sunDirection = {-1, 1, 0};
    camera->GetObject().SetPosition({0, 1, -10});
    AddBox({0, -0.5f, 0}, {40, 1, 40}, Paint(grey, "lit"));
    MeshData data;
    data.AddBox({}, Vector3::One());
    data.core = data.GetBounds();
    AddBox({0, 1, 0}, {2, 2, 1}, Paint(grey, "lit")).mesh = Mesh::Create(std::move(data), "House");
    MeshRenderer& tree = AddBox({0, 1, 5}, {1, 2, 6}, Paint(grey, "lit"));
    const auto lookAtShadow = [] { return ColorAt(Look(), 0.59f, -0.27f).g; };
    const float shaded = lookAtShadow();
    EXPECT_EQ(Renderer::GetCounters().instances, 5) << "ground and house, and the three for their shadows";
    tree.isForcedOff = true;
    EXPECT_LT(shaded, lookAtShadow() * 0.8f);
    tree.isForcedOff = false;
    tree.GetObject().SetPosition({0, 2, 5});
    Look();
    EXPECT_EQ(Renderer::GetCounters().instances, 6) << "it looks over the roof now";
}

// A dial with a thin needle before the driver's eyes, lit by sun and lamp, on a floor with shadows.
TEST_F(RendererTest, ThingsLookAlikeFarFromTheMiddleOfTheWorld) {
    SceneObject& cab = SceneObject::Create("Cab");
    const auto add = [&cab](Vector3 position, Vector3 size, Color color) {
        SceneObject& part = AddBox({}, size, Paint(color, "lit")).GetObject();
        part.SetParent(&cab, false);
        part.SetLocalPosition(position);
    };
    add({0, 0, 0.8f}, {0.3f, 0.3f, 0.01f}, grey);
    add({0.02f, 0.02f, 0.793f}, {0.01f, 0.2f, 0.001f}, red); // 2 mm before the dial
    add({0, -0.5f, 1}, {3, 0.1f, 3}, green);
    SceneObject& lamp = cab.AddChild("Lamp");
    lamp.SetLocalPosition({0.3f, 0.3f, 0.3f});
    lamp.AddComponent<Light>().range = 3;
    camera->GetObject().SetParent(&cab, false);
    camera->GetObject().ResetLocalPose();
    camera->nearClip = 0.05f;
    cab.SetRotation(Quaternion::Euler(4, 30, 2));
    const Picture near = Look();
    EXPECT_EQ(NameOf(ColorAt(near, 0.1f, 0.1f)), "red");
    cab.SetPosition({12000.3f, 7.7f, -12000.9f});
    const Picture far = Look();
    int wrong = 0;
    for (int y = 0; y < pictureSize; ++y) {
        for (int x = 0; x < pictureSize; ++x) {
            const Color a = near.GetPixel(x, y);
            const Color b = far.GetPixel(x, y);
            wrong += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 0.15f;
        }
    }
    EXPECT_LT(wrong, pictureSize * pictureSize / 100);
}

TEST_F(RendererTest, LampsLightWhatIsInTheirReach) {
    SceneLighting::Get().sunIntensity = 0;
    SceneLighting::Get().ambientIntensity = 0;
    SceneLighting::Get().hasFog = false;
    AddBox({0, 0, 0.5f}, {20, 20, 1}, Paint(grey, "lit"));
    Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
    lamp.GetObject().SetPosition({0, 0, -4});
    lamp.intensity = 20;
    lamp.kind = LightKind::Spot;
    lamp.spotAngle = 12;
    const Picture spot = Look();
    EXPECT_GT(ColorAt(spot, 0, 0).g, 0.2f);
    EXPECT_LT(ColorAt(spot, 0.6f, 0).g, 0.02f);
    lamp.isDipped = true;
    const Picture dipped = Look();
    EXPECT_LT(ColorAt(dipped, 0, 0.3f).g, 0.6f * ColorAt(dipped, 0, -0.3f).g);
    lamp.kind = LightKind::Point;
    EXPECT_GT(ColorAt(Look(), 0.6f, 0).g, 0.1f);
    lamp.range = 3;
    EXPECT_LT(ColorAt(Look(), 0, 0).g, 0.02f);
}

TEST_F(RendererTest, HeadlampsShadeWhatLiesBehindThings) {
    SceneLighting::Get().sunIntensity = 0;
    SceneLighting::Get().ambientIntensity = 0;
    SceneLighting::Get().hasFog = false;
    const SwitchedOn shadows;
    AddBox({0, 0, 10}, {40, 10, 1}, Paint({0.8f, 0.8f, 0.8f, 1}, "lit")); // a wall
    AddBox({0, 0, 5}, {0.4f, 10, 0.4f}, Paint(Color::Black()));           // and a post before it
    Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
    lamp.GetObject().SetPosition({-4, 0, -2}); // so that the camera sees what the post shades
    lamp.kind = LightKind::Spot;
    lamp.spotAngle = 90;
    lamp.range = 200;
    lamp.intensity = 20;
    const std::shared_ptr<Material> neon = Paint(Color::Black(), "lit");
    neon->values.SetColor("_EmissionColor", {4, 4, 4, 1}); // outshines the lamp
    AddBox({0, 2.6f, 9.4f}, {40, 1, 0.1f}, neon);          // along the wall
    constexpr float shaded = 0.49f, besideIt = 0.9f, atNeon = 0.5f;
    const Picture picture = Look();
    EXPECT_LT(ColorAt(picture, shaded, 0).g, 0.1f);
    EXPECT_GT(ColorAt(picture, besideIt, 0).g, 0.3f);
    EXPECT_NEAR(ColorAt(picture, shaded, atNeon).g, ColorAt(picture, besideIt, atNeon).g, 0.1f) << "it glows by itself";
    SwitchedOn::SetNight(0.0f);
    EXPECT_GT(ColorAt(Look(), shaded, 0).g, 0.3f) << "by day";
    SwitchedOn::SetNight(1.0f);
    lamp.GetObject().SetPosition({-20, 0, -35});
    EXPECT_GT(ColorAt(Look(), 0.43f, 0).g, 0.3f) << "too far away from the camera";
}

TEST_F(RendererTest, ThingsWithoutDepthOrTurnedInsideOutAreDrawnLikeOthers) {
    SceneLighting::Get().sunDirection = Vector3{0.3f, 0.3f, -1}.Normalized(); // behind the camera
    const auto look = [&](Vector3 scale) {
        MeshRenderer& box = AddBox({0, 0, 0}, scale, Paint(grey, "lit"));
        const float brightness = ColorAt(Look(), 0, 0).g;
        box.GetObject().DestroyNow();
        return brightness;
    };
    const float usual = look({2, 2, 0.1f});
    EXPECT_GT(usual, 0.2f);
    EXPECT_NEAR(look({2, 2, 0}), usual, 0.02f);
    EXPECT_NEAR(look({-2, 2, 0.1f}), usual, 0.02f);
}

TEST_F(RendererTest, ValuesComeFromTheSlotTheRendererTheMaterialAndTheGlobalsInThisOrder) {
    const std::shared_ptr<Shader> shader = Shader::FromSource("flag", R"(
        #include "surface.glsl"
        uniform vec4 _Flag;
        #ifdef FRAGMENT
        void DescribeSurface(inout Surface surface) {
            surface.color = vec3(0.0);
            surface.emission = _Flag.rgb;
        #ifdef DARK
            surface.emission = vec3(0.0);
        #endif
        }
        #endif
    )");
    const auto material = std::make_shared<Material>(shader);
    MeshRenderer& box = AddBox({}, Vector3::One(), material);
    MeshRenderer& other = AddBox({1.5f, 0, 0}, Vector3::One(), material);
    EXPECT_TRUE(material->HasProperty("_Flag"));
    EXPECT_EQ(LookAtMiddle(), "none");

    ShaderGlobals::Get().SetColor("_Flag", red);
    EXPECT_EQ(LookAtMiddle(), "red");
    EXPECT_EQ(ShaderGlobals::Get().GetColor("_Flag"), red);
    material->values.SetColor("_Flag", green);
    EXPECT_EQ(LookAtMiddle(), "green");
    box.GetOverrides().SetColor("_Flag", blue);
    box.GetOverrides().SetFloat("_Unused", 1);
    const Picture both = Look();
    EXPECT_EQ(NameOf(ColorAt(both, 0, 0)), "blue");
    EXPECT_EQ(NameOf(ColorAt(both, 0.55f, 0)), "green");
    box.GetOverrides(0).SetColor("_Flag", red);
    EXPECT_EQ(LookAtMiddle(), "red");

    // Painting its own material leaves the other's alone.
    box.ClearOverrides();
    box.MakeOwnMaterial().values.SetColor("_Flag", blue);
    EXPECT_EQ(LookAtMiddle(), "blue");
    EXPECT_EQ(other.materials[0]->values.GetColor("_Flag"), green);

    ShaderGlobals::SetKeyword("DARK", true);
    EXPECT_EQ(LookAtMiddle(), "none");
    ShaderGlobals::SetKeyword("DARK", false);
    ShaderGlobals::Get().Remove("_Flag");
}

TEST_F(RendererTest, PosedVerticesAreSeenAndShadeWhereTheyAreLaid) {
    const std::shared_ptr<Shader> shader = Shader::FromSource("posed", R"(
        #define POSES_VERTICES
        #include "surface.glsl"
        #ifdef VERTEX
        void PoseVertex(inout vec3 position, inout vec3 normal) { position.x += instanceTint.x; }
        #endif
        #ifdef FRAGMENT
        void DescribeSurface(inout Surface surface) {
            surface.color = vec3(0.0);
            surface.emission = vec3(0.0, 0.0, 1.0);
        }
        #endif
    )");
    SceneLighting::Get().sunDirection = {0, 1, 0.0001f};
    camera->GetObject().SetPose({0, 8, -8}, Quaternion::Euler(45, 0, 0));
    AddBox({0, -0.5f, 0}, {20, 1, 20}, Paint(grey, "lit"));
    AddBox({-1.5f, 1.0f, 0}, Vector3::One(), std::make_shared<Material>(shader)).tint = {3.0f, 0, 0, 1};
    const Picture picture = Look();
    EXPECT_EQ(NameOf(ColorAt(picture, 0.5f, 0.25f)), "blue");
    EXPECT_EQ(NameOf(ColorAt(picture, -0.5f, 0.25f)), "none");
    EXPECT_LT(ColorAt(picture, 0.5f, -0.05f).g, ColorAt(picture, -0.5f, -0.05f).g * 0.8f) << "its shadow";
}

TEST_F(RendererTest, BrokenShadersAreNamedWithFileAndLineAndShowInMagenta) {
    LogRecorder log;
    AddBox({}, Vector3::One(), std::make_shared<Material>(Shader::FromSource("faulty", R"(#include "surface.glsl"
        #ifdef FRAGMENT
        void DescribeSurface(inout Surface surface) { surface.color = vec2(1.0); }
        #endif
    )")));
    AddBox({1.5f, 0, 0}, Vector3::One(), Material::Create("no such shader"));
    const Picture picture = Look();
    for (const float x : {0.0f, 0.55f}) {
        const Color color = ColorAt(picture, x, 0);
        EXPECT_GT(std::min(color.r, color.b), color.g + 0.5f);
    }
    EXPECT_TRUE(log.Contains("faulty.glsl:3"));
    EXPECT_TRUE(log.Contains("no such shader"));
    const int errors = log.CountErrors();
    Look();
    EXPECT_EQ(log.CountErrors(), errors) << "each is named once";
}

TEST_F(RendererTest, CamerasDrawTheirLayersInTheirOrderIntoTheirTargets) {
    AddBox({}, Vector3::One(), Paint(red)).GetObject().SetLayer(3);
    AddBox({0, 0, 1}, {3, 1, 1}, Paint(green)).GetObject().SetLayer(4);
    camera->cullingMask = 1u << 3;
    Camera& other = SceneObject::Create("Other").AddComponent<Camera>();
    other.GetObject().SetPosition({0, 0, -10});
    other.fieldOfView = 30;
    other.cullingMask = 1u << 4;
    other.clear = CameraClear::DepthOnly;
    other.order = 1;
    const Picture onTop = Look();
    EXPECT_EQ(NameOf(ColorAt(onTop, 0, 0)), "green");
    other.order = -1;
    EXPECT_EQ(LookAtMiddle(), "red");

    // Into a texture, on demand and while it is off.
    other.target = Texture::Create(32, 32, {.hasMips = false, .isTarget = true});
    other.clear = CameraClear::Color;
    other.SetEnabled(false);
    other.RenderNow();
    EXPECT_EQ(NameOf(ColorAt(other.target->Read(), 0, 0)), "green");
    EXPECT_EQ(LookAtMiddle(), "red");
    other.cullingMask = 0;
    other.RenderNow();
    EXPECT_EQ(NameOf(ColorAt(other.target->Read(), 0, 0)), "none");

    // Before another picture it may be drawn, from within one it is refused; neither harms that picture.
    other.cullingMask = 1u << 4;
    const Token before = Camera::OnBeforeAny.Add([&](Camera& next) {
        if (&next == camera) {
            other.RenderNow();
        }
    });
    EXPECT_EQ(LookAtMiddle(), "red");
    Camera::OnBeforeAny.Remove(before);
    LogRecorder log;
    camera->OnHook(RenderHook::BeforeOpaque).Add([&](RenderContext&) { other.RenderNow(); });
    EXPECT_EQ(LookAtMiddle(), "red");
    EXPECT_EQ(log.CountErrors(), 1);
}

TEST_F(RendererTest, MirrorsShowTheColoursOfTheWorld) {
    SceneLighting::Get().hasFog = false; // there would be twice as much of it
    const Color orange{0.8f, 0.45f, 0.2f, 1};
    MeshRenderer& thing = AddBox({}, {2, 2, 2}, Paint(orange));
    const Color seen = ColorAt(Look(), 0, 0);

    Camera& back = SceneObject::Create("Mirror Camera").AddComponent<Camera>();
    back.GetObject().SetPosition({0, 0, -10});
    back.fieldOfView = 10;
    back.hasPostEffects = false; // the picture that the mirror is in has them
    back.target = Texture::Create(64, 64, {.hasMips = false, .isTarget = true});
    back.RenderNow();
    const std::shared_ptr<Material> mirror = Paint(Color::White());
    mirror->values.SetTexture("_MainTex", back.target);
    thing.materials[0] = mirror;
    const Color mirrored = ColorAt(Look(), 0, 0);
    EXPECT_NEAR(mirrored.r, seen.r, 0.02f);
    EXPECT_NEAR(mirrored.g, seen.g, 0.02f);
    EXPECT_NEAR(mirrored.b, seen.b, 0.02f);
}

TEST_F(RendererTest, HooksComeInTheirOrderAndDrawIntoThePicture) {
    AddBox({}, {0.5f, 0.5f, 0.5f}, Paint(red));
    std::string calls;
    for (const RenderHook hook : EnumValues<RenderHook>()) {
        camera->OnHook(hook).Add([&calls, hook](RenderContext&) { calls += std::string(ToText(hook)) + " "; });
    }
    const std::shared_ptr<Shader> swap = Shader::FromSource("swap", R"(
        #include "fullscreen.glsl"
        uniform sampler2D _Source;
        #ifdef FRAGMENT
        layout(location = 0) out vec4 pixel;
        void main() { pixel = texture(_Source, uv).gbra; }
        #endif
    )");
    const Token token = camera->OnHook(RenderHook::AfterPostEffects).Add([&](RenderContext& context) {
        Material material(swap);
        material.values.SetTexture("_Source", context.CopyColor());
        context.DrawFullScreen(material);
    });
    EXPECT_EQ(LookAtMiddle(), "blue"); // what was red
    EXPECT_EQ(calls, "BeforeOpaque BeforeTransparent AfterPostEffects ");
    camera->OnHook(RenderHook::AfterPostEffects).Remove(token);

    LogRecorder log;
    camera->OnHook(RenderHook::BeforeOpaque).Add([](RenderContext&) { Ref<Camera>()->order = 1; });
    EXPECT_EQ(LookAtMiddle(), "red") << "a hook that fails doesn't spoil the picture";
    EXPECT_EQ(log.CountErrors(), 1);
}

TEST_F(RendererTest, WhatWaterMirrorsIsAddedByItsShareAlone) {
    Material ground(Shader::FromSource("ground", R"(
        #include "fullscreen.glsl"
        #ifdef FRAGMENT
        layout(location = 0) out vec4 pixel;
        void main() { pixel = vec4(0.5, 0.0, 0.0, uv.x < 0.5 ? 1.0 : 2.0); }
        #endif
    )"));
    Material mirror(Shader::FromSource("mirror", R"(
        #include "fullscreen.glsl"
        #ifdef FRAGMENT
        layout(location = 0) out vec4 pixel;
        void main() { pixel = vec4(0.0, 4.0, 0.0, 0.0); }
        #endif
    )"));
    mirror.renderQueue = RenderQueue::transparent;
    camera->OnHook(RenderHook::BeforeTransparent).Add([&](RenderContext& context) {
        context.DrawFullScreen(ground);
        context.DrawFullScreen(mirror, nullptr, Blending::OnWater);
    });
    const Picture picture = Look();
    EXPECT_EQ(NameOf(ColorAt(picture, -0.5f, 0)), "red") << "dry";
    EXPECT_EQ(NameOf(ColorAt(picture, 0.5f, 0)), "green") << "wet";
}

TEST_F(RendererTest, AskedDrawsAreForOnePictureAndOneCamera) {
    const Matrix4x4 places[] = {Matrix4x4::Trs({-1.5f, 0, 0}, {}, Vector3::One()),
                                Matrix4x4::Trs({1.5f, 0, 0}, {}, Vector3::One())};
    const Vector4 tints[] = {{1, 0, 0, 1}, {0, 0, 1, 1}};
    InstancedDraw draw{.mesh = GetBox(),
                       .material = Paint(Color::White()),
                       .places = places,
                       .tints = tints,
                       .bounds = {{}, {3, 1, 1}},
                       .onlyCamera = camera};
    Renderer::Draw(draw);
    const Picture picture = Look();
    EXPECT_EQ(NameOf(ColorAt(picture, -0.55f, 0)), "red");
    EXPECT_EQ(NameOf(ColorAt(picture, 0.55f, 0)), "blue");
    EXPECT_EQ(Renderer::GetCounters().instances, 2 * 2) << "once seen, once in the shadow";
    EXPECT_EQ(NameOf(ColorAt(Look(), 0.55f, 0)), "none");

    Camera& other = SceneObject::Create("Other").AddComponent<Camera>();
    draw.onlyCamera = &other;
    other.SetEnabled(false);
    Renderer::Draw(draw);
    EXPECT_EQ(NameOf(ColorAt(Look(), 0.55f, 0)), "none");
    draw.places = {};
    EXPECT_THROW(Renderer::Draw(draw), std::invalid_argument);
}

TEST_F(RendererTest, LinesAndRibbonsAreSeenFromAfar) {
    camera->GetObject().SetPose({0, 300, 0}, Quaternion::Euler(90, 0, 0)); // 80 m each way
    SceneLighting::Get().hasFog = false;
    DebugLines::Add({-70, 1, 60}, {70, 1, 60}, red);
    Ribbon& route = SceneObject::Create("Route").AddComponent<Ribbon>();
    route.SetWidth(20);
    route.SetColor(blue);
    route.SetPoints({{-40, 0, -60}, {-40, 0, -60}, {-40, 0, 0}, {40, 0, 0}}); // round a corner
    const Picture first = Look();
    EXPECT_EQ(NameOf(ColorAt(first, 0, 0.75f)), "red");
    EXPECT_EQ(NameOf(ColorAt(first, -0.5f, -0.4f)), "blue");
    EXPECT_EQ(NameOf(ColorAt(first, -0.58f, 0.08f)), "blue") << "the corner's outside";
    EXPECT_EQ(NameOf(ColorAt(first, 0.3f, 0)), "blue");
    EXPECT_EQ(NameOf(ColorAt(first, 0.3f, -0.3f)), "none");

    route.SetPoints({});
    World::Step();
    const Picture second = Look();
    EXPECT_EQ(NameOf(ColorAt(second, 0, 0.75f)), "none") << "a line is for one frame";
    EXPECT_EQ(NameOf(ColorAt(second, 0.3f, 0)), "none");
}

TEST_F(RendererTest, DetailsGoWhereTheirLevelEnds) {
    MeshRenderer& near = AddBox({}, Vector3::One(), Paint(red));
    MeshRenderer& far = AddBox({}, Vector3::One(), Paint(green));
    SceneObject& thing = SceneObject::Create("Thing");
    LodGroup& group = thing.AddComponent<LodGroup>();
    group.SetLevels({{0.1f, {&near}}, {0.05f, {&far}}});
    const float farEnd = 0.5f / 0.05f / std::tan(15 * degreesToRadians); // 1 m * 0.5 / height / tan(15°)
    const float nearEnd = farEnd / 2;
    struct Case {
        float distance;
        const char* seen;
    };
    for (const Case& c : {Case{nearEnd - 0.1f, "red"}, Case{nearEnd + 0.1f, "green"}, Case{farEnd - 0.1f, "green"},
                          Case{farEnd + 0.1f, "none"}}) {
        camera->GetObject().SetPosition({0, 0, -c.distance});
        EXPECT_EQ(LookAtMiddle(), c.seen) << c.distance << " m";
    }

    camera->target = Texture::Create(pictureSize, pictureSize, {.isTarget = true});
    const auto lookSmall = [this](float distance) {
        camera->GetObject().SetPosition({0, 0, -distance});
        Renderer::DrawNow(*camera);
        return NameOf(ColorAt(camera->target->Read(), 0, 0));
    };
    EXPECT_EQ(lookSmall(nearEnd / 2 + 0.1f), "green") << "while the game goes on, few pixels need fewer details";
    EXPECT_EQ(lookSmall(farEnd - 0.1f), "green") << "but nothing goes earlier";
    camera->target = nullptr;
    group.SetEnabled(false);
    EXPECT_NE(LookAtMiddle(), "none") << "a group that is off hides nothing";
}

TEST_F(RendererTest, TheInterfaceLiesOnTopOfAllInItsOwnColours) {
    struct Corner {
        float x, y, u, v;
        std::uint32_t color;
    };
    AddBox({}, {3, 3, 3}, Paint(red));
    const float half = pictureSize / 2.0f;
    const Corner corners[] = {{0, 0, 0, 0, 0xFF336699},
                              {0, half, 0, 1, 0xFF336699},
                              {half, half, 1, 1, 0xFF336699},
                              {half, 0, 1, 0, 0xFF336699}};
    QuadBuffer quads;
    quads.Set(std::span<const Corner>(corners));
    const Token token = InterfaceDrawing::OnScreen.Add(
        [&](InterfaceDrawing& drawing) { drawing.Draw({.quads = &quads, .clip = Vector4{0, 0, half, half / 2}}); });
    const Picture picture = Renderer::TakePicture(pictureSize, pictureSize, 2);
    InterfaceDrawing::OnScreen.Remove(token);
    const Color shown = ColorAt(picture, -0.5f, -0.75f);
    EXPECT_NEAR(shown.r, 0x99 / 255.0f, 0.005f);
    EXPECT_NEAR(shown.g, 0x66 / 255.0f, 0.005f);
    EXPECT_NEAR(shown.b, 0x33 / 255.0f, 0.005f);
    EXPECT_EQ(NameOf(ColorAt(picture, -0.5f, -0.25f)), "red") << "above the clip";
    EXPECT_EQ(NameOf(ColorAt(picture, 0.5f, 0.5f)), "red");
}

TEST_F(RendererTest, AWorldWithFewerPixelsStillHidesWhatTheInterfaceHasBehindIt) {
    struct Corner {
        float x, y, u, v;
        std::uint32_t color;
    };
    AddBox({-1, 0, 0}, {2, 6, 1}, Paint(red));
    const Corner corners[] = {
        {-3, -1, 0, 0, 0xFF00FF00}, {-3, 1, 0, 1, 0xFF00FF00}, {3, 1, 1, 1, 0xFF00FF00}, {3, -1, 1, 0, 0xFF00FF00}};
    QuadBuffer quads;
    quads.Set(std::span<const Corner>(corners));
    const Matrix4x4 behind = Matrix4x4::Trs({0, 0, 5}, Quaternion::Identity(), Vector3::One());
    const Token token = InterfaceDrawing::OnWorld.Add(
        [&](InterfaceDrawing& drawing, Camera&) { drawing.Draw({.quads = &quads, .place = behind}); });
    for (const float scale : {1.0f, 0.5f}) {
        Renderer::renderScale = scale;
        const Picture picture = Look();
        EXPECT_EQ(NameOf(ColorAt(picture, -0.3f, 0)), "red") << scale;
        EXPECT_EQ(NameOf(ColorAt(picture, 0.3f, 0)), "green") << scale;
        EXPECT_EQ(NameOf(ColorAt(picture, 0.3f, 0.8f)), "none") << scale;
    }
    Renderer::renderScale = 1.0f;
    InterfaceDrawing::OnWorld.Remove(token);
}

// Its camera stands where the last frame has seen the body.
TEST_F(RendererTest, AStillShowsMovingBodiesBetweenTheirSteps) {
    Body& body = SceneObject::Create("Bus").AddComponent<Body>();
    body.usesGravity = false;
    body.SetVelocity({0, 0, 20});
    World::Step(0.05);
    float shown = 0;
    const Token token = Camera::OnBeforeAny.Add([&](Camera&) { shown = body.GetObject().GetPosition().z; });
    Look();
    Camera::OnBeforeAny.Remove(token);
    EXPECT_NEAR(shown, body.GetSmoothPosition().z, 1e-4f);
    EXPECT_GT(body.GetObject().GetPosition().z, shown + 0.1f);
}

TEST_F(RendererTest, AStillIsTheSameHoweverLittleTheWindowShows) {
    SceneLighting::Get().sunDirection = {0.3f, 1, -0.2f};
    camera->GetObject().SetPosition({0, 4, -8});
    camera->GetObject().LookAt({});
    AddBox({0, -1, 0}, {20, 1, 20}, Paint(grey, "lit"));
    AddBox({0, 1, 0}, Vector3::One(), Paint(red, "lit"));
    const Picture usual = Look();
    Renderer::mostFrameScale = 0.5f;
    Renderer::softensShadows = false;
    const Picture onSlowMachine = Look();
    Renderer::mostFrameScale = 1.0f;
    Renderer::softensShadows = true;
    EXPECT_EQ(onSlowMachine.rgba, usual.rgba);
}

TEST_F(RendererTest, APictureThatIsTooLargeIsRefused) {
    EXPECT_THROW(Renderer::TakePicture(30'000, 16, 4), std::runtime_error);
    EXPECT_EQ(Look().width, pictureSize);
}

} // namespace
} // namespace engine
