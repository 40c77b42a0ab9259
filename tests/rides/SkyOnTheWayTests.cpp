// What the sky does while somebody drives.

#include "engine/core/Console.h"
#include "engine/render/LitRoom.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/PhotoMode.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/sky/plan/WeatherDirector.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/vehicle/wipers/WiperRotation.h"
#include "game/weather/EnvironmentDirector.h"
#include "game/weather/EnvironmentWeatherData.h"
#include "game/weatherfx/reflections/ScreenSpaceReflections.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class SkyOnTheWay : public WholeRide {
protected:
    SkyOnTheWay() { ++ShaderProgram::edition; } // none is there from the tests before

    // Whose shader the window would wait for now; empty when it waits for none.
    static std::string FindAwaitedShader() {
        ShaderRehearsal::TakeOver();
        const int before = ShaderProgram::madeCount;
        const ShaderRehearsal::Patience leavesOut(false);
        Renderer::TakePicture(64, 36, 1);
        return ShaderProgram::madeCount == before ? "" : ShaderProgram::lastMade;
    }

    static void Choose(foundation::QualityPreset quality) {
        foundation::SettingsSaveData::Change(
            [quality](foundation::SettingsSaveData& settings) { settings.graphicsSaveData.Preset = quality; });
    }
};

TEST_F(SkyOnTheWay, TurningWeatherMakesNoShaderAfterTheLoadingScreen) {
    StartGame();
    TakeJob();
    Boot();
    FindAwaitedShader(); // behind the loading screen
    for (const char* kind : {"Cloudy", "Cloudy 2", "Rain", "Clear", "Storm", "Cloudy 4", "Clear", "Foggy"}) {
        for (const float atHour : {5.8f, 12.0f, 18.4f, 22.0f}) {
            sky::WeatherBridge::ChangeWeather(kind, false);
            sky::WeatherBridge::SetTimeOfDay(atHour);
            for (int i = 0; i < 3; ++i) { // in the middle, and when it is there
                sky::SkyWeatherSystem::Active->Tick(0.2f);
                sky::SkyWeatherSystem::Active->weather.Tick(7);
                if (sky::SkyWeatherSystem::Active->weather.GetState().rain > 0.0f && i == 1) {
                    sky::SkyWeatherSystem::Active->effects.lightning.Strike(1);
                }
                Wait(0.05f);
                EXPECT_EQ(FindAwaitedShader(), "") << kind << " at " << atHour << ", " << i;
            }
        }
    }
    for (const char* kind : {"Clear", "Storm"}) {
        sky::WeatherBridge::ChangeWeather(kind, true);
        weatherfx::ScreenSpaceReflections::SetEnabled(true);
        EXPECT_EQ(FindAwaitedShader(), "") << kind << " in glass";
        weatherfx::ScreenSpaceReflections::SetEnabled(false);
        for (const float cabin : {1.0f, 0.0f}) {
            LitRoom::Get().brightness = cabin;
            EXPECT_EQ(FindAwaitedShader(), "") << kind << " with the cabin lit " << cabin;
        }
    }
}

// Over woods, hills and water.
TEST_F(SkyOnTheWay, NoPlaceMakesAShaderAfterTheLoadingScreen) {
    StartGame();
    std::string answer;
    ASSERT_TRUE(Console::Run("ride.curated 5", answer)) << answer;
    Boot();
    FindAwaitedShader(); // behind the loading screen
    const int tiles = static_cast<int>(Ride().route->GetFullRoute().size());
    for (int tile = 0; tile < tiles; ++tile) {
        ASSERT_TRUE(Console::Run(Format("ride.visit Tile {0}", tile), answer)) << answer;
        Await("the bus is on the tile", 60, [tile] { return Ride().checkPoints->GetTerrainIDIndex() == tile; });
        Wait(2);
        EXPECT_EQ(FindAwaitedShader(), "") << "on tile " << tile;
    }
}

TEST_F(SkyOnTheWay, NoOtherQualityMakesAShaderAfterTheLoadingScreen) {
    using foundation::QualityPreset;
    for (const QualityPreset first : EnumValues<QualityPreset>()) {
        BeginNewGame(3);
        Choose(first);
        ++ShaderProgram::edition;
        StartGame();
        TakeJob();
        Boot();
        FindAwaitedShader(); // behind the loading screen
        for (const char* kind : {"Clear", "Cloudy 4", "Storm", "After Rain"}) {
            for (const float hour : {12.0f, 22.0f}) {
                sky::WeatherBridge::ChangeWeather(kind, true);
                sky::WeatherBridge::SetTimeOfDay(hour);
                for (const QualityPreset next : EnumValues<QualityPreset>()) {
                    Choose(next);
                    sky::SkyWeatherSystem::Active->SnapToCurrentWeather();
                    Wait(0.5f);
                    EXPECT_EQ(FindAwaitedShader(), "")
                        << kind << " at " << hour << ", from " << ToText(first) << " to " << ToText(next);
                }
            }
        }
    }
}

TEST_F(SkyOnTheWay, NeitherViewsNorSwitchesMakeAShaderAfterTheLoadingScreen) {
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    FindAwaitedShader(); // behind the loading screen
    cameras::SimCameraDirector& director = *Ride().rideCamera->GetDirector();
    for (const float hour : {12.0f, 22.0f}) {
        sky::WeatherBridge::SetTimeOfDay(hour);
        for (const cameras::SimViewId view : EnumValues<cameras::SimViewId>()) {
            director.SetView(view);
            Wait(0.6f);
            EXPECT_EQ(FindAwaitedShader(), "") << ToText(view) << " at " << hour;
        }
        director.SetView(cameras::SimViewId::Chase);
        for (const Key key : {Key::L, Key::L, Key::N, Key::C, Key::J}) {
            Input::InjectKey(key, true);
            Wait(0.1f);
            Input::InjectKey(key, false);
            Wait(0.6f);
            EXPECT_EQ(FindAwaitedShader(), "") << "key " << static_cast<int>(key) << " at " << hour;
        }
        gameflow::PhotoMode& photo = *Scenes::FindFirst<gameflow::PhotoMode>();
        photo.Open();
        Wait(0.6f);
        EXPECT_TRUE(photo.IsOpen());
        EXPECT_EQ(FindAwaitedShader(), "") << "photo mode at " << hour;
        photo.Close();
    }
}

TEST_F(SkyOnTheWay, TheClockWaitsAnHourForTheEngineAndStandsStillAtAPump) {
    StartGame();
    TakeJob();
    Boot();
    gameflow::RideClock& clock = *Ride().clock;
    const float begin = clock.GetHour();
    clock._idleClockSpeedKmh = 20'000.0f; // some hours in a second
    Wait(3);
    EXPECT_NEAR(clock.GetHour(), begin + 1.0f, 0.05f);
    clock._idleClockSpeedKmh = 1000.0f;
    StartEngine();
    Wait(1);
    EXPECT_GT(clock.GetHour(), begin + 1.05f);
    Ride().attention->Take(gameflow::Distraction::Pump);
    Wait(0.1f);
    const float atPump = clock.GetHour();
    Wait(2);
    EXPECT_EQ(clock.GetHour(), atPump);
    Ride().attention->Release(gameflow::Distraction::Pump);
    Wait(1);
    EXPECT_GT(clock.GetHour(), atPump);
}

TEST_F(SkyOnTheWay, ABusThatDrivesItselfLightsItsWayWipesItsWindscreenAndLeavesThePlayersLampsOn) {
    StartGame();
    TakeJob();
    Boot();
    StartEngine();
    LightGroup& lamps = Ride().bus->GetVehicleController()->GetComponent<VehicleLights>()->lowBeams;
    const auto isLitAt = [&lamps](float hour, const char* sky) {
        sky::WeatherBridge::SetTimeOfDay(hour);
        Ride().weather->SetWeather(weather::EnvironmentWeatherData::FindSky(sky));
        Wait(0.5);
        return lamps.IsOn();
    };
    EXPECT_FALSE(isLitAt(22, "Clear")) << "the player drives";
    gameflow::RideDriver::TakeWheel();
    EXPECT_TRUE(isLitAt(22, "Clear"));
    EXPECT_FALSE(isLitAt(10, "Clear"));
    EXPECT_TRUE(isLitAt(10, "Storm"));
    EXPECT_FALSE(isLitAt(10, "Clear"));
    EXPECT_TRUE(isLitAt(10, "Foggy"));
    EXPECT_FALSE(isLitAt(10, "Clear"));
    lamps.SetOn(true);
    EXPECT_TRUE(isLitAt(22, "Clear"));
    EXPECT_TRUE(isLitAt(10, "Clear")) << "the player had them on";

    const vehicle::WiperController& wipers = *Ride().hudController->GetComponent<vehicle::WiperController>();
    const auto isWipedIn = [&wipers](const char* sky) {
        Ride().weather->SetWeather(weather::EnvironmentWeatherData::FindSky(sky));
        Wait(0.5);
        return wipers.GetIsWiperOn();
    };
    EXPECT_FALSE(isWipedIn("Clear"));
    EXPECT_TRUE(isWipedIn("Storm"));
    gameflow::RideDriver::TakeWheel().GiveBack();
    Wait(0.5);
    EXPECT_TRUE(wipers.GetIsWiperOn()) << "the player sees nothing";
}

TEST_F(SkyOnTheWay, ANewcomersFirstRideKeepsItsWeather) {
    career::PlayerData::Instance()->isFirstTime = true;
    gameflow::GameData& ride = *gameflow::GameData::Load();
    StartGame();
    ASSERT_TRUE(gameflow::JobHandOver::DescribeTutorial(ride));
    gameflow::BundleSceneLoader::GetInstance()->LoadSingleScene(static_cast<int>(gameflow::SceneIndex::Ride));
    Boot();
    EXPECT_NEAR(Ride().clock->GetHour(), 17.0f, 0.1f);
    EXPECT_FALSE(Scenes::FindFirst<sky::WeatherDirector>()->IsDriving());
    EXPECT_EQ(sky::SkyWeatherSystem::Active->weather.GetCurrent()->GetName(), "Clear");
}

TEST_F(SkyOnTheWay, OnlyTheWeatherThatThePlayerChoseHimselfStays) {
    StartGame();
    TakeJob();
    Boot();
    gameflow::GameData& ride = *Ride()._gameData;
    const auto countTurns = [&ride] {
        int turns = 0;
        for (int i = 0; i < 20; ++i) {
            ride.rideEnvironmentPlan =
                weather::RideEnvironmentPlan::FromDeparture({.timeInHours = 6}, "sky " + std::to_string(i));
            Ride().weather->BeginWeatherRide();
            turns += Scenes::FindFirst<sky::WeatherDirector>()->GetPlayer()->GetTimeline().GetChangeCount();
        }
        return turns;
    };
    EXPECT_GT(countTurns(), 0);
    ride.gameType = gameflow::GameType::Custom;
    EXPECT_EQ(countTurns(), 0);
}

TEST_F(SkyOnTheWay, WhoLeavesInAStormAtNightComesBackToIt) {
    foundation::SettingsSaveData::Change([](foundation::SettingsSaveData& settings) {
        settings.graphicsSaveData.Preset = foundation::QualityPreset::High; // roads stay dry in the lowest quality
    });
    StartGame();
    TakeJob();
    Boot();
    const sky::WeatherDirector& director = *Scenes::FindFirst<sky::WeatherDirector>();
    gameflow::GameData& ride = *Ride()._gameData;
    const auto findStorm = [&director]() -> const sky::WeatherStep* {
        const auto& steps = director.GetPlayer()->GetTimeline().steps;
        const auto found = std::ranges::find(steps, "Storm", [](const auto& step) { return step.weather->GetName(); });
        return found != steps.end() ? &*found : nullptr;
    };
    for (int i = 0; i < 200 && !findStorm(); ++i) { // each job has a weather of its own
        ride.job->id = "storm " + std::to_string(i);
        ride.job->weatherAndTime = {.weatherType = weather::WeatherType::Cloudy2, .timeInHours = 0};
        ride.rideEnvironmentPlan = weather::RideEnvironmentPlan::FromDeparture(*ride.job->weatherAndTime, ride.job->id);
        Ride().weather->BeginWeatherRide();
    }
    ASSERT_TRUE(findStorm());
    StartEngine();
    Board(gameflow::RideDriver::TakeWheel());
    const auto getWeather = [] { return sky::SkyWeatherSystem::Active->weather.GetCurrent()->GetName(); };
    Await("the storm has come", 600, [&] { return getWeather() == "Storm"; });
    Wait(15);
    const float hour = Ride().clock->GetHour(), seconds = director.GetPlayer()->GetRideSeconds();
    const std::string timeline = director.GetPlayer()->GetTimeline().Describe();
    EXPECT_TRUE(weather::EnvironmentDirector::IsNight()) << hour;
    LeaveRide();
    Tap("Back to your ride");
    Boot();
    EXPECT_TRUE(Bus().GetComponent<VehicleLights>()->lowBeams.IsOn()) << "he left with his lamps on";
    EXPECT_TRUE(Bus().GetComponent<vehicle::PlayerVehicleManager>()->wiperReference->IsOn()) << "and with his wipers";
    const sky::WeatherDirector& again = *Scenes::FindFirst<sky::WeatherDirector>();
    EXPECT_EQ(again.GetPlayer()->GetTimeline().Describe(), timeline);
    EXPECT_NEAR(again.GetPlayer()->GetRideSeconds(), seconds, 6.0f) << "since the last checkpoint";
    EXPECT_EQ(getWeather(), "Storm");
    EXPECT_NEAR(Ride().clock->GetHour(), hour, 0.1f);
    Wait(1); // the hour is looked at now and then
    EXPECT_TRUE(weather::EnvironmentDirector::IsNight());
    EXPECT_GT(SceneLighting::Get().wetness, 0.9f) << "the road has dried meanwhile";
}

} // namespace
} // namespace rides
