// Rain on the windscreen: drops land and run, and wipers take them away.

#include "game/weatherfx/glass/WindshieldRainRig.h"

#include "engine/World.h"
#include "engine/physics/Collider.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerBus.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/weatherfx/glass/WindshieldRainProfiles.h"
#include "game/weatherfx/wet/WeatherFxIntegration.h"
#include "game/world/dressing/Roof.h"

#include <gtest/gtest.h>

using namespace engine;

namespace weatherfx {
namespace {

TEST(WiperMaskTest, KnowsWayToBladeAndForgetsIt) {
    MobileRainWiperMask mask;
    mask.Reset({200, 200}, {2, 2});
    // From upright to flat, about the middle of the pane.
    MobileWiper blade{.origin = {1, 1}, .start = {1, 1}, .end = {2, 1}, .prevStart = {1, 1}, .prevEnd = {1, 2}};
    const std::array blades{blade};
    mask.Update(blades, 1.0f);
    EXPECT_EQ(mask.Sample({1.5f, 1.5f}).z, 0.0f) << "one update late";
    mask.Update({}, 0.95f);
    const Vector3 swept = mask.Sample({1.5f, 1.5f});
    EXPECT_NEAR(swept.x, 0.2071f, 1e-3f);
    EXPECT_NEAR(swept.y, -0.5f, 1e-3f);
    EXPECT_EQ(swept.z, 1.0f);
    EXPECT_EQ(mask.Sample({0.5f, 1.5f}).z, 0.0f) << "the other side of the hinge";
    EXPECT_EQ(mask.Sample({1.9f, 1.9f}).z, 0.0f) << "farther than the tip";
    EXPECT_EQ(mask.Sample({5, -3}).z, 0.0f) << "beyond the pane";
    mask.Update({}, 0.95f);
    EXPECT_NEAR(mask.Sample({1.5f, 1.5f}).z, 0.95f, 1e-5f);
    for (int i = 0; i < 100; ++i) {
        mask.Update({}, 0.95f);
    }
    EXPECT_EQ(mask.Sample({1.5f, 1.5f}).z, 0.0f);
}

// A blade that doesn't reach to its hinge sweeps a band, whichever way it goes.
TEST(WiperMaskTest, SweepsABandBothWays) {
    const auto at = [](float degrees, float reach) {
        const float angle = degrees * degreesToRadians;
        return Vector2{1.0f + reach * std::sin(angle), reach * std::cos(angle)};
    };
    for (const auto& [from, to] : {std::pair{-30.0f, 10.0f}, std::pair{10.0f, -30.0f}}) {
        MobileRainWiperMask mask;
        mask.Reset({256, 128}, {2, 1});
        const std::array blades{MobileWiper{.origin = {1, 0},
                                            .start = at(to, 0.3f),
                                            .end = at(to, 0.9f),
                                            .prevStart = at(from, 0.3f),
                                            .prevEnd = at(from, 0.9f)}};
        mask.Update(blades, 1.0f);
        mask.Update({}, 1.0f);
        for (const float degrees : {-50.0f, -25.0f, -10.0f, 5.0f, 30.0f}) {
            for (const float reach : {0.2f, 0.4f, 0.8f}) {
                const bool isSwept = degrees > -30.0f && degrees < 10.0f && reach > 0.3f;
                EXPECT_EQ(mask.Sample(at(degrees, reach)).z > 0.0f, isSwept) << degrees << " " << reach;
            }
        }
    }
}

TEST(RainSimulationTest, DropsLandRunDownAndLeaveRoomForNoMoreThanFit) {
    MobileRainSimulation::Settings settings;
    settings.plane = {1, 0.5f};
    settings.m_GridDimensions = {20, 10};
    settings.m_SpawnAmount = 20.0f;
    MobileRainSimulation rain, again;
    rain.Reset(settings);
    again.Reset(settings);
    for (int i = 0; i < 200; ++i) {
        const float time = 0.05f * static_cast<float>(i);
        rain.Step(time, 0.05f, settings);
        again.Step(time, 0.05f, settings);
        EXPECT_LE(rain.CountDrops(), 600);
    }
    EXPECT_GT(rain.CountDrops(), 500);
    EXPECT_EQ(rain.CountDrops(), again.CountDrops());
    EXPECT_EQ(rain.GetDrops()[0].position.x, again.GetDrops()[0].position.x) << "the same each time";

    settings.m_SpawnAmount = 0.0f;
    settings.m_Movement = {0, -1};
    for (int i = 200; i < 600; ++i) {
        rain.Step(0.05f * static_cast<float>(i), 0.05f, settings);
    }
    EXPECT_EQ(rain.CountDrops(), 0) << "all have run off";

    settings.m_GridDimensions = {500, 500}; // counts with the next reset only
    settings.m_MaxDropletsInCell = 90;
    settings.m_SpawnAmount = 100.0f;
    rain.Step(31.0f, 0.05f, settings);
    EXPECT_LE(rain.CountDrops(), 200);
}

class WindshieldRainRigTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject::Create("Ground").AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {100, 1, 100});
        sky::AddSky(SceneObject::Create("Sky"));
        sky::SkyWeatherSystem::Active->quality.SetTier(2);
        WeatherFxIntegration::EnsureInstalled();
        foundation::SettingsSaveData::Change([](foundation::SettingsSaveData& settings) {
            settings.graphicsSaveData.Preset = foundation::QualityPreset::High;
            settings.graphicsSaveData.SavedDeviceCategory = foundation::DeviceCategory::Mid;
        });
        bus = &vehicle::MakePlayerBus(world::AddBus(SceneObject::Create("Street"), "Bus")).busController->GetObject();
        rig = WindshieldRainRig::Install(*bus);
        ASSERT_TRUE(rig);
        ChangeWeather("Storm");
    }

    void TearDown() override {
        sky::SkyWeatherSystem::InteriorView = false;
        World::Clear();
    }

    static void ChangeWeather(const char* name) {
        sky::WeatherBridge::ChangeWeather(name, true);
        sky::SkyWeatherSystem::Active->SnapToCurrentWeather();
    }

    // Over the middle of what the left blade sweeps.
    int CountSwept() const {
        const MobileRainSimulation& rain = rig->GetRain()->GetSimulation();
        const Vector2 hinge = rig->GetRain()->WorldPosToWindshieldPos(bus->FindChild("Body/Wiper Left")->GetPosition());
        int count = 0;
        for (const Vector4& drop : MobileRainDropRenderer::PackDrops(rain)) {
            const Vector2 away = Vector2{drop.x, drop.y} - hinge;
            const float angle = std::atan2(away.x, away.y) * radiansToDegrees;
            count += away.Length() > 0.35f && away.Length() < 0.85f && angle > 10.0f && angle < 60.0f;
        }
        return count;
    }

    Ref<SceneObject> bus;
    Ref<WindshieldRainRig> rig;
};

TEST_F(WindshieldRainRigTest, WipersKeepThePaneClearWhileSomebodyLooksThrough) {
    World::StepFor(2);
    EXPECT_FALSE(rig->GetRain()) << "nobody looks";
    sky::SkyWeatherSystem::InteriorView = true;
    World::StepFor(1);
    ASSERT_TRUE(rig->GetRain());
    const int soaked = CountSwept();
    EXPECT_GT(soaked, 40) << "it has rained before";
    auto& wipers = *bus->GetComponentInChildren<vehicle::WiperReference>();
    wipers.SwitchOn(true);
    World::StepFor(6);
    EXPECT_LT(CountSwept(), soaked / 8);
    wipers.SwitchOn(false);
    World::StepFor(20);
    EXPECT_GT(CountSwept(), soaked / 4);

    ChangeWeather("Clear");
    World::StepFor(25);
    EXPECT_FALSE(rig->GetRain()) << "dry";
}

TEST_F(WindshieldRainRigTest, NoDropsLandBelowARoof) {
    sky::SkyWeatherSystem::InteriorView = true;
    World::StepFor(1);
    world::Roof& roof = SceneObject::Create("Roof").AddComponent<world::Roof>();
    roof.bounds = {{0, 5, 0}, {8, 3, 20}};
    World::StepFor(0.1);
    const int before = rig->GetRain()->GetSimulation().CountDrops();
    EXPECT_EQ(rig->GetRain()->settings.m_SpawnAmount, 0.0f);
    World::StepFor(12);
    EXPECT_LT(rig->GetRain()->GetSimulation().CountDrops(), before) << "some have run off";
    roof.GetObject().SetPosition({0, 0, 200});
    World::StepFor(0.1);
    EXPECT_GT(rig->GetRain()->settings.m_SpawnAmount, 0.0f);
}

TEST(WindshieldRainProfilesTest, SmallMachinesGetTheSameShape) {
    using Resolution = MobileRainWiperMask::Resolution;
    EXPECT_EQ(WindshieldRainProfiles::Limit({1024, 600}, 512), (Resolution{512, 300}));
    EXPECT_EQ(WindshieldRainProfiles::Limit({1024, 3}, 512), (Resolution{512, 2}));
    EXPECT_EQ(WindshieldRainProfiles::Limit({300, 200}, 512), (Resolution{300, 200}));
}

} // namespace
} // namespace weatherfx
