// Fireworks, birds and festive lights.

#include "game/weatherfx/skylife/FestiveDressing.h"
#include "game/weatherfx/skylife/FireworkPointSet.h"
#include "game/weatherfx/skylife/FireworksDirector.h"
#include "game/weatherfx/skylife/SkyBirds.h"

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/weather/EnvironmentDirector.h"

#include "game/weatherfx/skylife/FestiveCalendar.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace weatherfx {
namespace {

// Checks when and where fireworks are shown, how birds come and go, and which days and switches
// turn on festive lights. The fixture provides a camera tagged MainCamera, 3 m above the origin,
// which the birds are installed for and the fireworks are projected through. Fireworks depend on
// the hour in EnvironmentDirector::Current, the bus, the points in reach and the weather, while
// the birds ask the sky. Because the hour and the switch for decorations are static, TearDown
// resets both before it clears the world.
class SkyLifeTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject& eye = SceneObject::Create("Eye");
        eye.SetTag("MainCamera");
        eye.SetPosition({0, 3, 0});
        camera = &eye.AddComponent<Camera>();
    }

    void TearDown() override {
        weather::EnvironmentDirector::Current = {};
        FestiveDressing::ResetStatics();
        World::Clear();
    }

    Ref<Camera> camera;
};

TEST_F(SkyLifeTest, FireworksBurstAtNightOverTownsInReachAndStayOnTheScreen) {
    auto& director = FireworksDirector::Add(SceneObject::Create("Ride"));
    director.bus = &SceneObject::Create("Bus");
    auto& points = SceneObject::Create("Town").AddComponent<FireworkPointSet>();
    points.Scatter(1, {0, 0}, {100, 100}, 1); // straight above the object
    // The only point is right above the town's object and the bus is at the origin, so the z set
    // here is the distance along the ground.
    const auto isShownFrom = [&](float distance, float hour) {
        points.GetObject().SetPosition({0, 0, distance});
        weather::EnvironmentDirector::Current.Hour = hour;
        return director.TryPickPoint().has_value();
    };
    // Night includes 18.0 and ends just before 6.0, so the span runs across midnight.
    for (const auto& [hour, isNight] : {std::pair{18.0f, true},
                                        {23.9f, true},
                                        {0.0f, true},
                                        {5.99f, true},
                                        {6.0f, false},
                                        {12.0f, false},
                                        {17.99f, false}}) {
        EXPECT_EQ(isShownFrom(500, hour), isNight) << hour;
    }
    EXPECT_FALSE(isShownFrom(199, 20));
    // The reach includes both its ends, 200 and 900.
    EXPECT_TRUE(isShownFrom(200, 20));
    EXPECT_TRUE(isShownFrom(900, 20));
    EXPECT_FALSE(isShownFrom(901, 20));
    // 4.35 degrees is a ratio of about 0.076.
    EXPECT_NEAR(std::atan(director.GetRadiusRatio(550)) * radiansToDegrees, 4.35f, 0.01f);

    int onScreen = 0;
    for (int i = 0; i < 200; ++i) {
        // Distances run from 210 to 807, inside the reach, and the hour is still 20 from the last
        // call of isShownFrom, so there is a point to dereference each time.
        points.GetObject().SetPosition({0, 0, 210.0f + 3.0f * static_cast<float>(i)});
        const Vector3 place = camera->WorldToViewport(*director.TryPickPoint());
        // A z above 0 means in front of the camera; the place must be in the upper half of the
        // picture and away from its sides. More than 160 of 200 have to pass, which leaves some
        // room for chance.
        onScreen += place.z > 0 && place.x > 0.05f && place.x < 0.95f && place.y > 0.5f && place.y < 1.0f;
    }
    EXPECT_GT(onScreen, 160);

    // Until here there was no sky, and the director has to work without one too; with the same
    // hour and no rain the answer stays the same.
    sky::AddSky(SceneObject::Create("Sky"), {.hour = 20});
    EXPECT_TRUE(isShownFrom(500, 20));
    sky::WeatherBridge::ChangeWeather("Rain", true);
    World::StepFor(0.1);
    EXPECT_FALSE(isShownFrom(500, 20)) << "in the rain";
    director.bus = nullptr;
    EXPECT_FALSE(isShownFrom(500, 20));
}

TEST_F(SkyLifeTest, ARocketClimbsBurstsAndBurnsOut) {
    LogRecorder log;
    auto& director = FireworksDirector::Add(SceneObject::Create("Ride"));
    World::StepFor(0.1);
    director.Fire({0, 120, 400});
    EXPECT_TRUE(log.Contains("[Fireworks] "));
    const Ref<FireworkShell> shell = director.GetObject().GetComponentInChildren<FireworkShell>();
    // Checks the rocket 0.5 s, 1.5 s and 5.5 s after Fire: climbing, burst, burnt out. The shell
    // has to outlive its sparks, as it is still read at the end.
    World::StepFor(0.5);
    EXPECT_FALSE(shell->HasBurst());
    World::StepFor(1);
    ASSERT_TRUE(shell->HasBurst());
    EXPECT_GE(shell->GetHeads()->GetCount(), 48u);
    World::StepFor(4);
    EXPECT_EQ(shell->GetHeads()->GetCount(), 0u);
}

TEST_F(SkyLifeTest, MoreBirdsFlyWhereTheMachineIsStrong) {
    using foundation::DeviceTierManager, foundation::QualityPreset;
    // Device facts are global and TearDown doesn't restore them, so they are kept here and put
    // back at the end.
    const DeviceFacts device = Device::Get();
    DeviceFacts good = device;
    good.memoryMegabytes = 8192;
    Device::Override(good);
    // Init follows each Override, so that the tiers are worked out from the new facts.
    DeviceTierManager::Init();
    const auto findLargestFlock = [&](QualityPreset preset) {
        DeviceTierManager::OnPresetChanged(preset);
        // The preset is changed before the birds are installed, so that the new flock takes its
        // size from it.
        SkyBirds& birds = SkyBirds::Install(camera);
        int largest = 0;
        for (int i = 0; i < 200; ++i) {
            // A new group replaces the old one, so the count doesn't add up; 200 tries make it all
            // but certain that the largest size turns up.
            birds.SpawnGroup();
            largest = std::max(largest, birds.GetCount());
        }
        // Install returns a flock that already exists, so this one must go at once or the next
        // preset would be measured with it.
        birds.GetObject().DestroyNow();
        return largest;
    };
    EXPECT_EQ(findLargestFlock(QualityPreset::Low), 5);
    EXPECT_EQ(findLargestFlock(QualityPreset::Mid), 8);
    EXPECT_EQ(findLargestFlock(QualityPreset::High), 12);
    Device::Override(device);
    DeviceTierManager::Init();
}

TEST_F(SkyLifeTest, BirdsLeaveWhenCloudsGatherOrTheSunIsLow) {
    sky::AddSky(SceneObject::Create("Sky"), {.hour = 9});
    SkyBirds& birds = SkyBirds::Install(camera);
    EXPECT_EQ(&SkyBirds::Install(camera), &birds) << "one flock";
    World::StepFor(0.1);
    EXPECT_EQ(birds.GetCount(), 0) << "not at once";
    // The first group needs some time, but has to be there after about 21 s.
    World::StepFor(21);
    EXPECT_GE(birds.GetCount(), 2);
    EXPECT_FALSE(birds.IsLeaving());
    const float before = Distance(birds.GetGroupCentre(), camera->GetObject().GetPosition());
    sky::WeatherBridge::ChangeWeather("Storm", true);
    World::StepFor(20);
    EXPECT_TRUE(birds.IsLeaving());
    // Birds fly off when the weather turns and don't vanish on the spot, so the group must be over
    // 100 m farther away after 20 s.
    EXPECT_GT(Distance(birds.GetGroupCentre(), camera->GetObject().GetPosition()), before + 100);
    sky::WeatherBridge::ChangeWeather("Clear", true);
    // No step is needed here, as SkyAllows has to see an immediate change of weather at once.
    EXPECT_TRUE(birds.SkyAllows());
    sky::WeatherBridge::SetTimeOfDay(20.0f);
    World::StepFor(0.1);
    EXPECT_FALSE(birds.SkyAllows());

    // SpawnGroup works although SkyAllows has just said no. Sizes out of range are brought back
    // into it: 40 to 60 becomes MaxBirds, and 0 becomes one bird.
    birds.groupSize = {40, 60};
    birds.SpawnGroup();
    EXPECT_EQ(birds.GetCount(), SkyBirds::MaxBirds);
    birds.groupSize = {0, 0};
    birds.SpawnGroup();
    EXPECT_EQ(birds.GetCount(), 1);
    // Half a turn puts the group behind the camera, where it must be removed within 4 s.
    camera->GetObject().SetRotation(Quaternion::Euler(0, 180, 0));
    World::StepFor(4);
    EXPECT_EQ(birds.GetCount(), 0) << "nobody looks there any more";
}

// Diwali and Holi of some years, as calendars have them.
TEST_F(SkyLifeTest, StreetsAreDecoratedOnTheirDays) {
    // Two of the ordinary days fall only 9 and 12 days after a festive one of the same year, so
    // the decorations must be down again by then.
    constexpr struct {
        int year, month, day;
        bool isFestive;
    } days[] = {{2024, 10, 31, true},  {2025, 10, 20, true}, {2026, 11, 8, true},  {2025, 3, 14, true},
                {2026, 3, 3, true},    {2026, 1, 14, true},  {2026, 12, 25, true}, {2026, 5, 4, false},
                {2026, 11, 20, false}, {2025, 11, 5, false}, {2026, 3, 12, false}};
    for (const auto& each : days) {
        EXPECT_EQ(FestiveCalendar::IsFestive(DateTime::FromDate(each.year, each.month, each.day)), each.isFestive)
            << each.year << '-' << each.month << '-' << each.day;
    }
}

TEST_F(SkyLifeTest, OneSwitchIsForAllDecorations) {
    SceneObject& lights = SceneObject::Create("Lights");
    auto& dressing = SceneObject::Create("Street").AddComponent<FestiveDressing>();
    // The empty entry has to be skipped whenever the parts are switched.
    dressing._parts = {Ref(&lights), nullptr};
    dressing.SetEnabled(false);
    // Changed while the component is off, so that enabling it reads the new value; this default
    // counts only until SetGlobal has been called.
    dressing.onWhenUnset = false;
    dressing.SetEnabled(true);
    EXPECT_FALSE(lights.IsActive()) << "nobody was asked";
    FestiveDressing::SetGlobal(true);
    EXPECT_TRUE(lights.IsActive());
    dressing.SetEnabled(false);
    FestiveDressing::SetGlobal(false);
    EXPECT_TRUE(lights.IsActive()) << "it doesn't listen";
    // A disabled component misses SetGlobal, so on being enabled it has to catch up with the
    // switch as it is now.
    dressing.SetEnabled(true);
    EXPECT_FALSE(lights.IsActive());
}

} // namespace
} // namespace weatherfx
