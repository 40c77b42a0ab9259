// What a ride gives up on a machine that can't bear it, and gets back.

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/render/HiddenSpace.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Renderer.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/device/PostFxTierController.h"
#include "game/rendering/AdaptivePerformanceController.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "game/rendering/instancing/InstanceDrawer.h"
#include "game/rendering/instancing/VegetationInstancingSettings.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "tests/game/career/CareerTest.h"

namespace rendering {
namespace {

using namespace engine;
using foundation::PipelineFx;
using foundation::PostFxTier;
using traffic::TrafficSpawnSystem;

class RideQuality : public career::CareerTest {
protected:
    RideQuality() {
        SceneObject& object = SceneObject::Create("Ride");
        object.SetActive(false);
        controller = &object.AddComponent<AdaptivePerformanceController>();
        vehicles = AddSpawner("Vehicles", 53);
        people = AddSpawner("People", 35);
        controller->_vehicleSpawnSystem = vehicles;
        controller->_pedSpawnSystem = people;
        object.SetActive(true);
    }

    static Ref<TrafficSpawnSystem> AddSpawner(const char* name, int most) {
        SceneObject& object = SceneObject::Create(name);
        object.SetActive(false);
        auto& spawner = object.AddComponent<TrafficSpawnSystem>();
        spawner._maxAgents = most;
        return &spawner;
    }

    // The level after frames like these, evaluated every two seconds.
    int Drive(float milliseconds, double seconds, bool isGpuBound = false) {
        for (const double end = now + seconds; now < end; now += 2.0) {
            controller->Evaluate(milliseconds / 1000.0f, now, isGpuBound);
        }
        return controller->GetLevel();
    }

    Ref<AdaptivePerformanceController> controller;
    Ref<TrafficSpawnSystem> vehicles;
    Ref<TrafficSpawnSystem> people;
    double now = Time::GetRealNow() + 100.0;
};

TEST_F(RideQuality, TrafficThinsWhileFramesAreTooLongAndComesBack) {
    EXPECT_EQ(Drive(37, 20), 0) << "a little late";
    EXPECT_EQ(Drive(60, 20, true), 0) << "fewer people wouldn't help the graphics card";
    EXPECT_EQ(Drive(60, 4), 2);
    EXPECT_EQ(vehicles->_maxAgents, 37);
    EXPECT_EQ(people->_maxAgents, 18);
    EXPECT_EQ(vehicles->_spawnInterval, 1.0f);
    EXPECT_EQ(Drive(60, 20), 3);
    EXPECT_EQ(Drive(20, 18), 3);
    EXPECT_EQ(Drive(20, 4), 2);
    EXPECT_EQ(Drive(60, 2), 3) << "that was too much";
    EXPECT_EQ(Drive(20, 38), 3) << "so that it takes twice as long to try again";
    EXPECT_EQ(Drive(20, 4), 2);
    EXPECT_EQ(Drive(20, 90), 0);
    EXPECT_EQ(vehicles->_maxAgents, 53);
    EXPECT_EQ(people->_maxAgents, 35);
    EXPECT_EQ(vehicles->_spawnInterval, 0.5f);
}

TEST_F(RideQuality, AHotMachineDrawsLessUntilItHasCooled) {
    const float detail = Renderer::lodBias;
    now = Time::GetRealNow();
    AdaptivePerformanceController::OnThermalEvent.Raise(ThermalWarning::Throttling);
    EXPECT_EQ(controller->GetLevel(), 2);
    EXPECT_LT(Renderer::lodBias, PerformanceBootstrap::LodBias(foundation::DeviceTierManager::GetCurrentPreset()));
    EXPECT_EQ(Drive(10, 30), 2);
    EXPECT_EQ(Drive(10, 6), 3) << "it lasts";
    AdaptivePerformanceController::OnThermalEvent.Raise(ThermalWarning::NoWarning);
    EXPECT_EQ(Drive(10, 300), 0);
    EXPECT_EQ(Renderer::lodBias, PerformanceBootstrap::LodBias(foundation::DeviceTierManager::GetCurrentPreset()));
    Renderer::lodBias = detail;
}

TEST_F(RideQuality, LensAndFilmFollowTheQuality) {
    SceneObject& object = SceneObject::Create("Lens");
    auto& volume = object.AddComponent<foundation::PostFxVolume>();
    volume.profile = std::make_shared<foundation::PostFxProfile>();
    volume.profile->effects = {{PipelineFx::Bloom, {.strength = 0.5f}}, {PipelineFx::FilmGrain, {.strength = 0.2f}}};
    SceneObject& second = SceneObject::Create("Second");
    auto& controllerOfEffects = object.AddComponent<foundation::PostFxTierController>();
    controllerOfEffects.pipelineVolume = &volume;
    controllerOfEffects.secondaryVolume = &second.AddComponent<foundation::PostFxVolume>();
    controllerOfEffects.pipelineGates = {{PipelineFx::Bloom, PostFxTier::Medium},
                                         {PipelineFx::FilmGrain, PostFxTier::High},
                                         {PipelineFx::Vignette, PostFxTier::Low}};
    const struct {
        PostFxTier tier;
        float bloom;
        float filmGrain;
    } tiers[] = {{PostFxTier::Low, 0, 0}, {PostFxTier::Medium, 0.5f, 0}, {PostFxTier::High, 0.5f, 0.2f}};
    for (const auto& [tier, bloom, filmGrain] : tiers) {
        controllerOfEffects.Apply(tier);
        EXPECT_EQ(PostEffects::Get().bloom, bloom);
        EXPECT_EQ(PostEffects::Get().filmGrain, filmGrain);
        EXPECT_EQ(second.IsActive(), tier == PostFxTier::High);
    }
    volume.SetEnabled(false);
    EXPECT_EQ(PostEffects::Get().bloom, 0.0f) << "the next scene has no lens";
}

TEST_F(RideQuality, AFileTunesWhatIsDrawnOnADevice) {
    const HiddenSpaceSettings before = HiddenSpaceSettings::Get();
    const auto write = [](const char* text) {
        std::string error;
        Files::WriteSafely(Files::GetDataFolder() / "instancing_ab.txt", text, error);
        VegetationInstancingSettings::PollDeviceOverrides();
        return HiddenSpaceSettings::Get();
    };
    const HiddenSpaceSettings tuned = write("# maxOccluders = 1\n maxOccluders = 12 \noccluderMinScreen=0.5\n"
                                            "occlusionCulling = no\n= 4\ntiers = 3\nnothing = 1\nmaxOccluders = x");
    EXPECT_EQ(tuned.mostBlocks, 12);
    EXPECT_EQ(tuned.leastHeight, 0.5f);
    EXPECT_FALSE(tuned.isOn);
    EXPECT_EQ(write("").mostBlocks, 128) << "as it was made";
    HiddenSpaceSettings::Get() = before;
}

TEST_F(RideQuality, GrassEndsFartherAwayInBetterQualities) {
    auto& eye = SceneObject::Create("Camera").AddComponent<Camera>();
    eye.hasShadows = false;
    const auto sees = [](float metres) {
        const world::ModelAsset& grass = world::DressingModels::Get().Find("Grass/Verge").front();
        SceneObject& field = SceneObject::Create("Field");
        Renderer::TakePicture(32, 32);
        const int without = Renderer::GetCounters().instances;
        grass.PlaceWithoutColliders(field, {0, 0, metres}, Quaternion::Identity());
        Renderer::TakePicture(32, 32);
        const bool isSeen = Renderer::GetCounters().instances > without;
        field.DestroyNow();
        return isSeen;
    };
    const struct {
        QualityPreset preset;
        float reach;
    } qualities[] = {{QualityPreset::Low, 100}, {QualityPreset::High, 135}, {QualityPreset::Ultra, 150}};
    for (const auto& [preset, reach] : qualities) {
        PerformanceBootstrap::Apply(foundation::DeviceCategory::Ultra, preset);
        EXPECT_TRUE(sees(reach - 5)) << reach;
        EXPECT_FALSE(sees(reach + 5)) << reach;
    }
    PerformanceBootstrap::Boot();
}

TEST_F(RideQuality, CopiesOfATemplateAreDrawnWithoutObjects) {
    SceneObject& tree = SceneObject::Create("Tree");
    MeshData data;
    data.AddBox({}, Vector3::One());
    tree.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(data), "Box"), Material::Create("unlit", "Leaf"));
    tree.SetActive(false);
    auto& eye = SceneObject::Create("Camera").AddComponent<Camera>();
    eye.farClip = 100.0f;
    eye.hasShadows = false;
    const auto look = [] {
        Renderer::TakePicture(32, 32);
        return InstanceDrawer::GetLastInstances();
    };
    const int without = look();
    const auto prototype = InstanceDrawer::GetInstance()->GetPrefabPrototype(&tree);
    const auto at = [](float z) { return Matrix4x4::Trs({0, 0, z}, Quaternion::Identity(), Vector3::One()); };
    prototype->Add(this, {at(10), at(20), at(150)}); // the last one is too far away
    EXPECT_EQ(look(), without + 2);
    EXPECT_TRUE(prototype->Remove(this));
    EXPECT_FALSE(prototype->Remove(this));
    EXPECT_EQ(look(), without);
}

} // namespace
} // namespace rendering
