// Water that wheels throw up.

#include "game/weatherfx/spray/WheelSplashDriver.h"

#include "engine/World.h"
#include "engine/render/ShaderValues.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/sky/SkyWeatherSystem.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace weatherfx {
namespace {

class WheelSprayTest : public testing::Test {
protected:
    void SetUp() override {
        VehicleWheelSplash::UseTier(2);
        SetWetness(1);
        SceneObject& eye = SceneObject::Create("Eye");
        eye.SetTag("MainCamera");
        eye.AddComponent<Camera>();
        sky::AddSky(SceneObject::Create("Sky"));
    }

    void TearDown() override {
        VehicleWheelSplash::ShipInBuilds = true;
        SetWetness(0);
        World::Clear();
    }

    static void SetWetness(float wetness) { engine::ShaderGlobals::Get().SetFloat("_Wetness", wetness); }

    // Four wheels that nobody simulates.
    static SceneObject& AddCar(float ahead) {
        SceneObject& car = SceneObject::Create("Car");
        car.SetActive(false);
        car.SetPosition({0, 0, ahead});
        car.AddComponent<Body>().SetKinematic(true);
        auto& controller = car.AddComponent<ai_vehicles::PhysicsVehicleController>();
        for (const float x : {-0.8f, 0.8f}) {
            controller.wheels.push_back({.mount = {x, 0.4f, 1.3f}, .wheelRadius = 0.4f});
            controller.wheels.push_back({.mount = {x, 0.4f, -1.3f}, .wheelRadius = 0.4f});
        }
        controller.SetEnabled(false);
        car.SetActive(true);
        WheelSplashDriver::Attach(&car);
        return car;
    }

    static std::size_t Drive(SceneObject& car, float speed, float seconds) {
        const auto splash = car.GetComponent<VehicleWheelSplash>();
        for (float time = 0; time < seconds; time += 0.02f) {
            car.SetPosition(car.GetPosition() + Vector3{0, 0, speed * 0.02f});
            World::Step(0.02);
            splash->Tick(nullptr);
        }
        return splash->CountParticles();
    }
};

TEST_F(WheelSprayTest, FollowsSpeedAndRainUnlessItIsSwitchedOff) {
    SceneObject& car = AddCar(5);
    EXPECT_EQ(Drive(car, 2, 1), 0u) << "too slow";
    const std::size_t slow = Drive(car, 12, 2), fast = Drive(car, 30, 2);
    EXPECT_GT(fast, slow);
    EXPECT_GT(slow, 0u);
    SetWetness(0);
    EXPECT_EQ(Drive(car, 30, 3), 0u) << "a dry road";
    SetWetness(1);
    VehicleWheelSplash::UseTier(0);
    EXPECT_EQ(Drive(car, 30, 1), 0u) << "the lowest quality has none";

    VehicleWheelSplash::ShipInBuilds = false;
    auto& other = SceneObject::Create("Other");
    WheelSplashDriver::Attach(&other);
    EXPECT_FALSE(other.GetComponent<VehicleWheelSplash>());
    EXPECT_FALSE(other.AddComponent<VehicleWheelSplash>().IsEnabled());
}

TEST_F(WheelSprayTest, SheetsOfWaterStandWhereWaterDoes) {
    ShaderValues& globals = ShaderGlobals::Get();
    globals.SetFloat("_PuddleStyleRoad", static_cast<float>(PuddleStyle::UniformSheet));
    SceneObject& car = AddCar(5);
    const auto countSheets = [&car] {
        Drive(car, 20, 1);
        const auto layers = car.GetComponentsInChildren<Particles>();
        const auto sheets = std::ranges::find(layers, true, [](const Ref<Particles>& each) { return each->isFan; });
        return (*sheets)->GetCount();
    };
    globals.SetFloat("_PuddleAmount", 0);
    const std::size_t damp = countSheets();
    globals.SetFloat("_PuddleAmount", 1);
    EXPECT_GT(countSheets(), damp);
    globals.SetFloat("_PuddleAmount", 0);
    globals.SetFloat("_PuddleStyleRoad", 0);
}

TEST_F(WheelSprayTest, APuddleSplashesOverTheRoadWhenWheelsRunIntoIt) {
    ShaderValues& globals = ShaderGlobals::Get();
    globals.SetFloat("_PuddleStyleRoad", static_cast<float>(PuddleStyle::UniformSheet));
    SceneObject& car = AddCar(5);
    const auto countFlat = [&car](float puddles) {
        ShaderGlobals::Get().SetFloat("_PuddleAmount", puddles);
        Drive(car, 25, 0.24f);
        const auto layers = car.GetComponentsInChildren<Particles>();
        return (*std::ranges::find(layers, true, [](const Ref<Particles>& each) { return each->isFlat; }))->GetCount();
    };
    Drive(car, 25, 1);
    const std::size_t before = countFlat(0);
    const std::size_t splash = countFlat(1);
    EXPECT_GT(splash, before + 4);
    Drive(car, 25, 1);
    EXPECT_LT(countFlat(1), splash) << "only when they run into it";
    globals.SetFloat("_PuddleAmount", 0);
    globals.SetFloat("_PuddleStyleRoad", 0);
}

TEST_F(WheelSprayTest, OnlyTheNearestOfTrafficMaySpray) {
    const Ref<Camera> camera = Camera::GetMain();
    EXPECT_EQ(WheelSplashDriver::GetAiCutoff(camera), 40.0f);
    for (const float ahead : {-5.0f, 10.0f, 20.0f, 30.0f}) {
        AddCar(ahead);
    }
    EXPECT_EQ(WheelSplashDriver::GetAiCutoff(camera), 40.0f) << "three are ahead, and three may";
    VehicleWheelSplash::UseTier(1);
    EXPECT_NEAR(WheelSplashDriver::GetAiCutoff(camera), 10.0f, 0.01f);
    EXPECT_LT(WheelSplashDriver::GetAiCutoff(nullptr), 0.0f);
}

} // namespace
} // namespace weatherfx
