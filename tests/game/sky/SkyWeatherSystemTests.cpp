// The sky as a whole: its modules, its quality, and what it tells shaders and the game.

#include "game/sky/SkyWeatherSystem.h"

#include "game/sky/PlainSky.h"
#include "game/sky/WeatherBridge.h"
#include "game/sky/plan/WeatherRuleSet.h"

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/FrameTimer.h"
#include "engine/device/Device.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

using namespace engine;

namespace sky {
namespace {

// Builds a whole sky in the engine's world and checks what comes out of it. A typical test calls
// AddSky, sets a weather, an hour or a quality, lets the sky work by World::Step or Refresh, and
// reads the result from SceneLighting, which outlives the sky. Counter is a module that writes
// down its callbacks and counts its ticks. The tests of profiles, damaged weathers and quality
// tiers need no sky and ask Resources or QualityController directly. The world, device facts,
// frame times, shader globals and BUSGAME_CONTENT belong to the whole process, so a test has to
// leave them as the next one expects them.
class Counter : public SkyWeatherModule {
    COMPONENT(Counter, SkyWeatherModule)

public:
    float time = 0; // all made at run time
    int ticks = 0;
    std::string life;

private:
    void OnModuleStart() override { life += "start "; }
    void OnModuleStop() override { life += "stop "; }
    void OnTierChanged(const QualityTier&, int) override { life += "tier "; }
    void OnModuleTick(float deltaTime) override {
        time += deltaTime;
        ++ticks;
    }
};

COMPONENT_CODE(Counter)

TEST(SkyWeatherSystemTest, ModulesFindTheirSkyAndRunWhileTheQualityAllowsIt) {
    // With no sky to find yet, the module has to be picked up by the one that AddSky makes next.
    auto& counter = SceneObject::Create("Early").AddComponent<Counter>(); // before there is a sky
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    EXPECT_TRUE(sky.GetModule<Counter>());
    counter.SetTickStride(3);
    counter.SetMinimumTier(3);
    // Tier 2 is below the module's minimum of 3 and tier 7 is cut to the highest, so it is stopped
    // and started once before the counting begins.
    sky.quality.SetTier(2);
    sky.quality.SetTier(7); // the highest
    counter.life.clear();
    counter.time = 0;
    counter.ticks = 0;
    for (int i = 0; i < 60; ++i) {
        World::Step(1 / 60.0f);
    }
    // One tick in three steps makes 20 of 60, and each has to hand over the time of all three: 20
    // * 3/60 s = 1 s. Passing on just the last step's time would give a third of that.
    EXPECT_EQ(counter.ticks, 20);
    EXPECT_NEAR(counter.time, 1.0f, 0.05f);
    sky.quality.SetTier(2);
    sky.quality.SetTier(3);
    // Tier 2 stops the module and isn't reported to it. Tier 3 starts it first and tells it the
    // tier afterwards.
    EXPECT_EQ(counter.life, "stop start tier ");
    int changes = 0;
    sky.weather.OnWeatherChanged.Add(&counter, [&changes](Ref<WeatherType>, Ref<WeatherType>) { ++changes; });
    sky.GetObject().SetActive(false);
    EXPECT_FALSE(counter.IsRunning());
    // Counted from here, so that just the announcement made by switching on again is seen. Two
    // would mean that the listener had been added twice, none that it was lost.
    changes = 0;
    sky.GetObject().SetActive(true);
    EXPECT_TRUE(counter.IsRunning());
    EXPECT_EQ(changes, 1) << "who listens still does after the sky was switched off";
    sky.GetObject().DestroyNow();
    EXPECT_FALSE(counter.IsRunning());
    EXPECT_FALSE(WeatherBridge::IsAvailable());
    World::Clear();
}

TEST(SkyWeatherSystemTest, SendsShadersOnlyWhatHasChanged) {
    ShaderGlobals::SetSnow(0); // whatever sky there was before
    ShaderGlobals::SetWetness(0);
    ShaderGlobals::MarkAllDirty();
    // Publish returns how many values it sent: all 21 after MarkAllDirty, and none when nothing
    // was set in between.
    EXPECT_EQ(ShaderGlobals::Publish(), 21);
    EXPECT_EQ(ShaderGlobals::Publish(), 0);
    ShaderGlobals::SetSnow(0.5f);
    ShaderGlobals::SetSnow(0.5f);
    ShaderGlobals::SetWetness(0);
    // Snow went from 0 to 0.5 once, its second setting changed nothing, and wetness was 0 already.
    // That leaves one value to send.
    EXPECT_EQ(ShaderGlobals::Publish(), 1);
    EXPECT_EQ(engine::ShaderGlobals::Get().GetFloat("_SW_Snow"), 0.5f);
    ShaderGlobals::SetSnow(0);
}

TEST(SkyWeatherSystemTest, WindInTreesComesInGustsAndStopsWithTheSky) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    sky.weather.SetWeatherInstant(Resources::Load<WeatherType>("Sky/Weather/Storm"));
    // Both start beyond what is expected, so that the first reading replaces them.
    float least = 10, most = 0;
    // 600 steps of 0.05 s are 30 s of storm, time for lulls as well as gusts.
    for (int i = 0; i < 600; ++i) {
        World::Step(0.05);
        const float wind = SceneLighting::Get().treeWind.w;
        least = std::min(least, wind);
        most = std::max(most, wind);
    }
    EXPECT_GT(least, 0.3f);
    EXPECT_GT(most, 1.6f * least);
    sky.wind.SetStrength(5);
    // Too great a strength is cut to the limit, not refused.
    EXPECT_EQ(sky.wind.GetStrength(), WindDriver::strongest);
    sky.wind.SetDirection(Vector3::Up());
    // Straight up has no part along the ground that trees could bend to, so the wind has to end up
    // with a usable direction.
    EXPECT_EQ(sky.wind.GetDirection(), Vector3::Forward());
    sky.GetObject().DestroyNow();
    // SceneLighting remains when the sky is gone, so the sky has to take its wind back or the
    // trees would go on swaying.
    EXPECT_EQ(SceneLighting::Get().treeWind.w, 0);
    World::Clear();
}

// Neither black nor white, and without a jump: shadows, lamps and eyes would tell.
void ExpectSteadyLight(SkyWeatherSystem& sky, const std::string& name) {
    // Negative means that there is no earlier reading yet, so the first hour is compared with
    // nothing.
    float before = -1;
    // Steps of 0.1 hours are six minutes of the day, and the limit of 0.2 below is for one such
    // step.
    for (float hour = 0; hour < 24; hour += 0.1f) {
        sky.time.SetTimeOfDay(hour);
        sky.Refresh();
        const SceneLighting& light = SceneLighting::Get();
        // A rough measure of what reaches the eye: green stands for the sky's light, as eyes are
        // most sensitive to it. With exposure 1, sun 1, ambient 1 and a linear green of 0.2 it is
        // 0.3 + 0.2 = 0.5, well within the limits.
        const float brightness =
            light.exposure * (light.sunIntensity * 0.3f + light.ambientIntensity * light.ambientSky.ToLinear().g);
        EXPECT_GT(brightness, 0.04f) << name << " at " << hour;
        EXPECT_LT(brightness, 1.6f) << name << " at " << hour;
        if (before > 0) {
            EXPECT_LT(std::fabs(brightness - before), 0.2f) << name << " at " << hour;
        }
        before = brightness;
    }
}

TEST(SkyWeatherSystemTest, LightFollowsTheHourInAllWeathers) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    const std::vector<Ref<WeatherType>> weathers = Resources::LoadAll<WeatherType>("Sky/Weather");
    // Checked before the loop, which would pass just as well with fewer weathers.
    EXPECT_EQ(weathers.size(), 10u);
    for (const Ref<WeatherType>& weather : weathers) {
        sky.weather.SetWeatherInstant(weather);
        ExpectSteadyLight(sky, weather->weatherName);
    }
    sky.sky.profile = &GetPlainSky();
    ExpectSteadyLight(sky, "a plain sky");
    World::Clear();
}

TEST(SkyWeatherSystemTest, DoesWithLessWhenPicturesTakeTooLongButNotForASlowScreen) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    sky.quality.budgetDegrade = true;
    sky.quality.warmupSeconds = 0;
    sky.quality.framesOverBudget = 10;
    sky.quality.SetTier(3);
    const auto drawSlowFrames = [](double graphicsCard) {
        // 15 frames are enough for one drop after 10 slow ones, but not for two. So tier 3 has to
        // become 2, not 1. A frame lasts 1/30 s in both rounds; the graphics card's time alone
        // differs.
        for (int i = 0; i < 15; ++i) {
            FrameTimer::SetGraphicsCardTime(graphicsCard);
            World::Step(1 / 30.0f);
        }
    };
    drawSlowFrames(5);
    EXPECT_EQ(sky.quality.GetCurrentTierIndex(), 3) << "30 pictures a second are all that this screen shows";
    drawSlowFrames(40);
    EXPECT_EQ(sky.quality.GetCurrentTierIndex(), 2);
    // The frame timer is shared, and a slow time left in it would reach later tests.
    FrameTimer::SetGraphicsCardTime(0);
    World::Clear();
}

TEST(SkyWeatherSystemTest, WeatherTintsTheSkyAndItsClouds) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    const Color usual = SceneLighting::Get().skyHorizon;
    auto& dusty = CreateAsset<WeatherType>("Dusty");
    // Red keeps its full share and green gets half, so one horizon colour shows both that the tint
    // works and that it works by channel.
    dusty.skyTint = {1.0f, 0.5f, 0.25f};
    sky.weather.SetWeatherInstant(&dusty);
    sky.Refresh();
    EXPECT_NEAR(SceneLighting::Get().skyHorizon.g, 0.5f * usual.g, 0.01f);
    EXPECT_NEAR(SceneLighting::Get().skyHorizon.r, usual.r, 0.01f);
    // With a white tint the exponent acts alone: a green of 0.6 becomes 0.6 * 0.6 = 0.36.
    dusty.skyTint = Color::White();
    dusty.skyExponent = 2.0f;
    // Setting the same weather again has to take up the values changed in it since.
    sky.weather.SetWeatherInstant(&dusty);
    sky.Refresh();
    EXPECT_NEAR(SceneLighting::Get().skyHorizon.g, usual.g * usual.g, 0.01f);
    // Read while the exponent is still 2, so that rain is the one difference between this value
    // and the next.
    const float clouds = SceneLighting::Get().cloudLightIntensity;
    dusty.rain = 1.0f;
    sky.weather.SetWeatherInstant(&dusty);
    sky.Refresh();
    EXPECT_NEAR(SceneLighting::Get().cloudLightIntensity, clouds * sky.sky.profile->cloudRainBrightness, 0.01f);
    World::Clear();
}

TEST(SkyWeatherSystemTest, TheSameSunIsPalerInTheMorningThanInTheEvening) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"));
    // Returns a copy of SceneLighting. With references, morning, evening and noon would all show
    // the hour set last.
    const auto getLight = [&sky](float hour) {
        sky.time.SetTimeOfDay(hour);
        sky.SnapToCurrentWeather();
        return SceneLighting::Get();
    };
    const SceneLighting morning = getLight(6.5f), evening = getLight(18.0f), noon = getLight(12.25f);
    // 6.5 and 18 lie 5.75 hours on either side of 12.25, so the sun is equally high. What differs
    // below comes from the time of day, not from the sun's height.
    EXPECT_NEAR(morning.sunDirection.y, evening.sunDirection.y, 0.02f);
    EXPECT_GT(morning.sunColor.b, evening.sunColor.b + 0.1f);
    EXPECT_GT(morning.fogTint.a, evening.fogTint.a) << "mist has a colour of its own";
    EXPECT_GT(evening.ambientIntensity, noon.ambientIntensity);
    World::Clear();
}

TEST(SkyProfileTest, RefusesWhatWouldBeBlackOrWhite) {
    const std::filesystem::path folder = Files::GetDataFolder() / "content";
    // Read before BUSGAME_CONTENT sends Resources to the test's own folder.
    const std::optional<std::string> real = Files::Read(Files::GetContentFolder() / "Sky/Profile.json");
    setenv("BUSGAME_CONTENT", folder.c_str(), 1);
    int number = 0;
    const auto load = [&](const std::string& change) {
        std::string text = *real, error;
        // Put in before the last closing brace, which is why a change begins with a comma: {"a":
        // 1} becomes {"a": 1, "skyIntensity": -3}.
        text.insert(text.rfind('}'), change);
        // A new name for every try, so that none can be given what an earlier one loaded.
        const std::string path = "Sky/Changed " + std::to_string(++number);
        EXPECT_TRUE(Files::WriteSafely(folder / (path + ".json"), text, error)) << error;
        return Resources::Load<SkyProfile>(path);
    };
    // The unchanged copy has to load, or the refusals below would prove nothing about the changes.
    EXPECT_TRUE(load(""));
    for (const char* nonsense :
         {R"(, "skyIntensity": -3)", R"(, "skyIntensity": 1e9)", R"(, "ambientIntensity": {"keys": []})",
          R"(, "skyIntensityCurve": {"keys": [{"time": 0.5, "value": 1}, {"time": 0.6}]})"}) {
        EXPECT_FALSE(load(nonsense)) << nonsense;
    }
    unsetenv("BUSGAME_CONTENT");
}

TEST(SkyWeatherSystemTest, ADamagedWeatherIsAClearSkyAndTakesNoRulesAlong) {
    const std::filesystem::path folder = Files::GetDataFolder() / "content/Sky";
    const std::string storm = Files::Read(Files::GetContentFolder() / "Sky/Weather/Storm.json").value();
    setenv("BUSGAME_CONTENT", folder.parent_path().c_str(), 1);
    // No text means that no file is written at all, which is not the same as the empty file after
    // it.
    const std::pair<std::string, std::optional<std::string>> damages[] = {
        {"Lost", std::nullopt},
        {"Empty", ""},
        {"Cut", storm.substr(0, storm.size() / 2)},
        {"Nonsense", R"({"type": "WeatherType", "rain": "cats and dogs"})"}};
    for (const auto& [name, text] : damages) {
        std::string error;
        // For the lost weather the check ends at !text, so the missing text is not read.
        EXPECT_TRUE(!text || Files::WriteSafely(folder / ("Weather/" + name + ".json"), *text, error)) << error;
        const std::string rules = R"({"type": "WeatherRuleSet", "rules": [{"weather": "Sky/Weather/)" + name + "\"}]}";
        EXPECT_TRUE(Files::WriteSafely(folder / ("Rules of " + name + ".json"), rules, error)) << error;
        const Ref<WeatherRuleSet> read = Resources::Load<WeatherRuleSet>("Sky/Rules of " + name);
        ASSERT_TRUE(read) << name;
        ASSERT_TRUE(read->rules[0].weather) << name;
        // The rule keeps a weather that can be used, and a dry one, even where the file promised a
        // storm.
        EXPECT_EQ(read->rules[0].weather->rain, 0.0f) << name;
    }
    unsetenv("BUSGAME_CONTENT");
}

// A ride shows all weathers behind its loading screen, and then goes back to the one that it began with.
TEST(SkyWeatherSystemTest, WithoutAFileForItsWeatherItIsDry) {
    SkyWeatherSystem& sky = AddSky(SceneObject::Create("Sky"), {.weather = "Lost"});
    const Ref<WeatherType> start = sky.weather.GetCurrent();
    ASSERT_TRUE(start);
    EXPECT_TRUE(WeatherBridge::ChangeWeather("Heavy Rain", true));
    EXPECT_TRUE(WeatherBridge::ChangeWeather(start, true));
    // No time passes between the two changes, so going back has to take away the wetness of the
    // heavy rain itself and can't leave it to drying.
    EXPECT_EQ(sky.weather.GetState().wetness, 0.0f);
    World::Clear();
}

TEST(QualityControllerTest, KnowsWhatAMachineIsWorth) {
    struct Case {
        const char* graphics;
        int memory;
        bool hasCompute;
        int expected;
    };
    // The first three rows differ in memory or compute shaders alone, and lacking either costs a
    // tier. An unknown name is judged by its memory: tier 1 with 4096 MB, tier 2 with 8192.
    constexpr Case cases[] = {{"Adreno (TM) 640", 6144, true, 2},
                              {"Adreno (TM) 640", 2900, true, 1},
                              {"Adreno (TM) 640", 6144, false, 1},
                              {"Mali-T880", 4096, true, 0},
                              {"Mali-G78 MC4", 4096, true, 2},
                              {"Mali-G710", 8192, true, 2},
                              {"Apple A12 GPU", 4096, true, 2},
                              {"Apple A9 GPU", 4096, true, 0},
                              {"Nobody's", 4096, true, 1},
                              {"Nobody's", 8192, true, 2},
                              {"", 2048, true, 0}};
    const DeviceFacts before = Device::Get();
    for (const Case& each : cases) {
        DeviceFacts facts;
        facts.graphicsName = each.graphics;
        facts.memoryMegabytes = each.memory;
        facts.hasComputeShaders = each.hasCompute;
        Device::Override(facts);
        EXPECT_EQ(QualityController::DetectTierIndex(false), each.expected) << each.graphics << ' ' << each.memory;
    }
    Device::Override(before);
    // The score of a graphics chip is not its tier: this one scores 3, yet the table above expects
    // tier 2 for it.
    EXPECT_EQ(QualityController::ScoreMobileGpu("Mali-G710"), 3);
    EXPECT_EQ(QualityController::MapEngineQualityLevel(1, 3), 2);
}

TEST(QualityControllerTest, FallsBackToTheNextLowerTier) {
    QualityController quality;
    EXPECT_FALSE(quality.GetTierAt(1));
    const Ref<QualityTier> low = Resources::Load<QualityTier>("Sky/Quality/Low");
    const Ref<QualityTier> high = Resources::Load<QualityTier>("Sky/Quality/High");
    // Index 3 falls back to High at 2. Index 0 has nothing below it, so the search has to turn
    // upwards and find Low.
    quality.tiers = {nullptr, low, high, nullptr};
    EXPECT_TRUE(quality.GetTierAt(0) == low);
    EXPECT_TRUE(quality.GetTierAt(3) == high);
}

} // namespace
} // namespace sky
